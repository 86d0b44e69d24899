import type { Block } from "../../../renderer/model/types.ts";
import type { ConversionOps, DumpNode, PartialConversionOps, ResultVocabulary } from "./types.ts";

/** Reads what SymPy answered: a dump in, the blocks of one line of math out. */
export function createP2m(_vocabulary: ResultVocabulary) {
  return {
    convert(_dump: DumpNode, _ops?: PartialConversionOps): readonly Block[] {
      throw new Error("not yet");
    },
    mergeWithDefault,
  };
}

export const defaultOps: ConversionOps = {
  add: { flatten: true, order: true },
  float: { decimalSeprator: "period" },
  frac: {
    combineAdd: true,
    combineMul: true,
    combineLogFrac: true,
    combineNumAndDenoSamePow: true,
    extractMinus: true,
  },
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
