import type { Block } from "../../../renderer/model/records/types.ts";
import { BlockWriter } from "./BlockWriter.ts";
import { DumpReader } from "./DumpReader.ts";
import type { ConversionOps, DumpNode, PartialConversionOps, ResultVocabulary } from "./types.ts";

/** Reads what SymPy answered: a dump in, the blocks of one line of math out. */
export function createP2m(vocabulary: ResultVocabulary) {
  return {
    /** Fails as a whole: there are no blocks of half a result. */
    convert(dump: unknown, given?: PartialConversionOps): readonly Block[] {
      const ops = mergeWithDefault(given);
      const tree = new DumpReader(vocabulary.symbolLatexNames, ops).read(dump as DumpNode);
      return new BlockWriter(vocabulary, ops).c(tree).blocks;
    },
    mergeWithDefault,
  };
}

const defaultOps: ConversionOps = {
  add: { flatten: true, order: true },
  float: { decimalSeprator: "period", keepsPoint: false },
  frac: {
    combineAdd: true,
    combineMul: true,
    combineLogFrac: true,
    combineNumAndDenoSamePow: true,
    extractMinus: true,
  },
  log: { natural: "log" },
  mul: { flatten: true, order: true },
  pow: {
    halfToRootSquare: true,
    negativeIntegerToFrac: true,
    negativeOneToFrac: true,
    oneOfIntegerToPowOfRootSquare: true,
    negativeOneOfIntegerToPowOfRootSquare: true,
  },
  sqrt: { combineMul: true },
  reim: { gothic: false },
  imaginaryUnit: { textStyle: false },
  matrixSymbol: { style: "plain" },
  upright: { units: new Set(), constants: new Set() },
  not: { combineImpliesEquivalent: true },
};

/** A group that is given in part keeps its other defaults; unknown groups count for nothing. */
function mergeWithDefault(ops: PartialConversionOps = {}): ConversionOps {
  const groups = Object.entries(defaultOps).map(([group, defaults]) => [
    group,
    { ...defaults, ...ops[group as keyof ConversionOps] },
  ]);
  return Object.fromEntries(groups);
}
