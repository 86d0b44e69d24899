/*
 * Turns a request into a Python program, runs it and converts the dumped result back into editor
 * blocks. Around that round trip it prepares the request, pulling variable declarations out of the
 * assumptions, and finishes the result so that it resembles the input in decimal sign, logarithm
 * name and matrix brackets. Raw code takes a shorter way without these preparations, and its
 * failures become text instead of exceptions. No state is kept between requests; the runner and
 * the converter are handed in.
 */
import type { CasBlocks, CasRawResult, CasRequest } from "../../renderer/cas/types.ts";
import { blockContents } from "../../renderer/model/records/blockContents.ts";
import { decimalComma } from "../../renderer/model/records/decimalComma.ts";
import { modelFactory } from "../../renderer/model/records/modelFactory.ts";
import type { Block } from "../../renderer/model/records/types.ts";
import { toEditorLetters } from "../typed-math/editorLetters.ts";
import type { CasConverter } from "./casConverter.ts";
import { findUnits } from "./findUnits.ts";
import { nameSides } from "./namedSides.ts";
import type { PythonRunner } from "./PythonRunner.ts";
import type { DumpNode, PartialConversionOps } from "./results/types.ts";

type WriteLog = (log: string) => void;

/** Where programs run. */
export type CasPython = Pick<PythonRunner, "run" | "runRaw" | "hasStopped">;

/** Answers the page's requests: editor mathematics to a program, its result back to blocks. */
export class CasRequestProcessor {
  private readonly pythonRunner: CasPython;
  private readonly casConverter: CasConverter;

  constructor(pythonRunner: CasPython, casConverter: CasConverter) {
    this.pythonRunner = pythonRunner;
    this.casConverter = casConverter;
  }

  async process(given: CasRequest, writeLog: WriteLog): Promise<CasBlocks> {
    // From here on the rewritten request counts, not the given one, and its restore has to run
    // over the converted blocks. The converter's method is handed over without its object, so it
    // must not depend on "this".
    const { request, restore } = nameSides(
      extractSymbolOverrides(given),
      this.casConverter.toPythonCode,
    );
    const program = this.casConverter.toPythonCode(request);
    // Written before the run, so the program stands in the log even when Python fails; the closing
    // part follows only after a success.
    writeLog(`---------------Start Log------------\n${program}`);
    const [dump, log] = await this.pythonRunner.run(program);
    writeLog(`${log}\n---------------End Log------------`);
    const blocks = restore(this.casConverter.toModel(dump, readNotation(request)));
    // Solving for x with the plain result 2 reads "x = 2". A result that is a relation already
    // stays as it is, and so does one without a named variable, apart from its matrix brackets.
    return request.type === "solve" && request.variable?.length && !saysWhatItIs(dump)
      ? [...request.variable, modelFactory.createTextBlock("="), ...blocks]
      : preserveMatrixBracket(request.expr, blocks);
  }

  /** Python's failures are text, too. */
  async processRaw(
    code: string,
    dump: boolean,
    options?: PartialConversionOps,
  ): Promise<CasRawResult> {
    const text = await this.pythonRunner.runRaw(code);
    if (!dump) return [text, undefined];
    const value = tryParseJson(text);
    if (!value) {
      return [`${text}\n\nError: Unable to parse and add result to Tolvane`, undefined];
    }
    // A result that parses but can't be converted still shows Python's text, with the reason below
    // it.
    try {
      return [text, this.casConverter.toModel(value, options)];
    } catch (error) {
      console.error(error);
      return [`${text}\n\nError: ${(error as Error).message}`, undefined];
    }
  }
}

/** The solution of an inequality or a system names its variables itself. */
function saysWhatItIs(dump: unknown): boolean {
  // Lists are searched to any depth, and one statement in them is enough. A list of the numbers 1
  // and 2 has none, nor has an empty list, so both get "x =" in front.
  const { args, func } = dump as DumpNode;
  if (func === "List" || func === "Tuple") return args?.some(saysWhatItIs) ?? false;
  return statements.has(func);
}

const statements: ReadonlySet<string> = new Set([
  ...["Equality", "Unequality", "StrictLessThan", "LessThan", "StrictGreaterThan", "GreaterThan"],
  ...["And", "Or", "Not", "BooleanTrue", "BooleanFalse"],
]);

/** An assumption "x = variable" is none: it makes x a variable where it would be a constant. */
function extractSymbolOverrides(request: CasRequest): CasRequest {
  // A copy, so that the caller's set stays as it was; without overrides it starts empty.
  const symbolOverrides = new Set(request.symbolOverrides);
  // The filter does two things in one pass: an override's name goes into the set, and the entry
  // itself drops out of the assumptions.
  const assumptions = request.assumptions?.filter((entry) => {
    const name = tryParseSymbolOverride(entry);
    if (name) symbolOverrides.add(name);
    return !name;
  });
  return { ...request, assumptions, symbolOverrides };
}

/**
 * Reads both shapes in which the editor may hold it: one block "x = variable", or three blocks
 * "x", "=", "variable", where an arrow may replace the sign. Blank blocks don't count.
 */
function tryParseSymbolOverride(entry: CasBlocks): string | undefined {
  const texts = entry.map(({ text }) => toEditorLetters(text.trim())).filter(Boolean);
  const [name = "", sign = "", word] = texts;
  if (texts.length === 1) return /^(.+?)\s*=\s*variable$/.exec(name)?.[1];
  const isOverride =
    texts.length === 3 && ["=", "\\to", "\\rightarrow"].includes(sign) && word === "variable";
  return isOverride ? name : undefined;
}

/** The result is written as the expression was, and what is put into it. */
function readNotation(request: CasRequest): PartialConversionOps {
  const written = [...request.expr, ...("to" in request ? request.to : [])];
  const texts: string[] = [];
  blockContents.visitBlocks(modelFactory.createEditorWithSingleLineBlocks(written), ({ text }) => {
    texts.push(text);
  });
  // Looks for the sign anywhere inside a text. If both "log" and "ln" occur, the result is written
  // with "ln".
  const has = (sign: string) => texts.some((text) => text.includes(sign));
  const upright = findUnits(request);
  return {
    float: {
      decimalSeprator: has(decimalComma) ? "comma" : "period",
      // Who puts in one number after the other isn't done yet.
      keepsPoint: request.type === "substitute" && upright.units.size === 0,
    },
    log: { natural: has("log") && !has("ln") ? "log" : "ln" },
    upright,
  };
}

/** The result of a matrix in square brackets has them, too. */
function preserveMatrixBracket(expr: CasBlocks, blocks: CasBlocks): CasBlocks {
  // The first matrix at the top level of the expression decides for all matrices at the top level
  // of the result.
  const matrix = expr.find(({ text }) => matrixBrackets.has(text));
  if (!matrix) return blocks;
  // A bracket stored in the block wins over the one that its command implies; so "\\bmatrix"
  // without a stored bracket gives "[".
  const bracket = bracketOf(matrix) ?? matrixBrackets.get(matrix.text) ?? null;
  return blocks.map((block) => (block.text === "\\matrix" ? { ...block, bracket } : block));
}

function bracketOf(block: Block): unknown {
  return "bracket" in block ? block.bracket : undefined;
}

const matrixBrackets: ReadonlyMap<string, string | null> = new Map([
  ["\\matrix", null],
  ["\\smallmatrix", null],
  ["\\pmatrix", "("],
  ["\\bmatrix", "["],
  ["\\Bmatrix", "{"],
  ["\\vmatrix", "|"],
  ["\\Vmatrix", "‖"],
]);

function tryParseJson(text: string): unknown {
  try {
    return JSON.parse(text);
  } catch (error) {
    console.error(error);
    return undefined;
  }
}
