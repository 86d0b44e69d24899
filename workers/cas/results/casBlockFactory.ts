/*
 * Builds the editor's blocks, lines and nested editors for results. Callers hand over texts, block
 * lists or finished editors, and a composite block turns each of them into the editor of one slot;
 * nesting comes from using such blocks as content again. Lists of blocks meet in the joining
 * function, which puts in separators and then merges neighbouring texts. The exported object can
 * name functions declared further down because function declarations are hoisted.
 */
import { blockUtils } from "../../../renderer/model/records/blockUtils.ts";
import { graphemeText } from "../../../renderer/model/records/graphemeText.ts";
import { idGenerator } from "../../../renderer/model/records/idGenerator.ts";
import { modelFactory } from "../../../renderer/model/records/modelFactory.ts";
import { modelSerializer } from "../../../renderer/model/records/modelSerializer.ts";
import type {
  Block,
  BlockStyle,
  CompositeBlock,
  EditorModel,
  SingleBlock,
  TabularBlock,
  TextBlock,
} from "../../../renderer/model/records/types.ts";
import { tabularKeys } from "../../../renderer/model/tables/tabularKeys.ts";
import { extraFuncNames } from "../../typed-math/extraFuncNames.ts";
import type { Blocks, BracketKind, PrVar, ResultVocabulary, WrittenNode } from "./types.ts";

/** A text stands for one text block of it. */
export type Content = string | Blocks | EditorModel;
/** A function makes new blocks for every gap. */
export type Separator = string | (() => Blocks);
type MatrixBlock = TabularBlock & { readonly bracket?: string | undefined };

/** Builds what the editor itself would hold had somebody typed the result. Every id is new. */
export const casBlockFactory = {
  textBlock: (text: string, style?: BlockStyle): TextBlock =>
    modelFactory.createTextBlock(text, style && { style }),
  bracketBlock: (command: string): SingleBlock => modelFactory.createSingleBlock(command),
  editorFromLines,
  storedEditor,

  compositeBlock,
  fracBlock: (numerator: Blocks, denominator: Blocks) =>
    compositeBlock("\\frac", { value: numerator, sub1: denominator }),
  /** Scripts stand behind the block that they belong to. */
  powerIndexBlock: (power?: Content, index?: Content) =>
    compositeBlock("\\power-index", {
      ...(power && { powerValue: power }),
      ...(index && { indexValue: index }),
    }),
  over: (content: Content, accent: string) => compositeBlock(`\\${accent}`, { value: content }),
  normalText: (text: string) => compositeBlock("\\text", { textValue: text }),
  operatorFuncBlock,

  // A binomial is held as a matrix of two rows and one column, with its own command and layout
  // type.
  binomBlock: (top: Blocks, bottom: Blocks): MatrixBlock & { readonly layoutType: string } => ({
    ...matrix([[top], [bottom]], "(", "\\binom"),
    layoutType: "binom",
  }),
  matrixFromTexts: matrix,

  style,

  joinBlocks,
  // The closing kind defaults to the opening one but may differ: "[" with "(" gives [ … ), since a
  // kind always stands for its pair and the closing side is taken from it. The result reports the
  // opening kind only.
  wrapBetweenBrackets: (
    blocks: Blocks,
    open: BracketKind = "(",
    close: BracketKind = open,
  ): WrittenNode => ({
    blocks: [
      modelFactory.createSingleBlock(bracketCommands[open][0]),
      ...blocks,
      modelFactory.createSingleBlock(bracketCommands[close][1]),
    ],
    prBracket: open,
  }),
};

const bracketCommands: Record<BracketKind, readonly [left: string, right: string]> = {
  "(": ["(", ")"],
  "[": ["[", "]"],
  "<": ["\\left\\angle", "\\right\\angle"],
  floor: ["\\left\\lfloor", "\\right\\rfloor"],
  ceil: ["\\left\\lceil", "\\right\\rceil"],
  "|": ["\\left|", "\\right|"],
  "{": ["\\left{", "\\right}"],
};

/**
 * Something with lines is an editor already and is passed on as it is; a bare list of blocks
 * becomes an editor of a single line.
 */
function editorFrom(content: Content): EditorModel {
  if (typeof content === "string") return modelFactory.createOneTextEditor(content);
  return "lines" in content ? content : editorFromLines([content]);
}

/**
 * Each entry becomes one line, so an empty list gives an editor without lines.
 */
function editorFromLines(lines: readonly Blocks[]): EditorModel {
  return {
    id: idGenerator.nextId(),
    lines: lines.map((blocks) => modelFactory.createLineFromBlocks(blocks)),
  };
}

/** The index of a variable, which the variable's SymPy name carries as text. */
function storedEditor(data: string): EditorModel {
  // When parsing throws, the raw text becomes the content, so a name that merely contains a bar
  // still gets an index.
  try {
    return modelSerializer.parseForeignEditor(data);
  } catch {
    // In a program of the user's own a name may hold anything.
    return modelFactory.createOneTextEditor(data);
  }
}

function compositeBlock(
  command: string,
  contents: Readonly<Record<string, Content>> = {},
): CompositeBlock {
  // The keys are the slot names of the block. The result replaces `elements` as a whole, so only
  // the slots given here exist, and none at all without contents.
  const elements = Object.entries(contents).map(([key, content]) => [key, editorFrom(content)]);
  return { ...modelFactory.createComposite(command), elements: Object.fromEntries(elements) };
}

/** A command of the editor where it has one, else a letter or an upright name. */
function operatorFuncBlock(
  name: string,
  { constantTextFuncSet, symbolLatexNames }: ResultVocabulary,
  isOperatorName = false,
): Block {
  // Translation comes first because both lookups below go by the editor's name: "acot" is looked
  // up as "arccot".
  const editorName = resultFunctionNames[name] ?? name;
  // Names listed as extra functions are written out as text even if the set contains them.
  const isCommand = constantTextFuncSet.has(editorName) && !extraFuncNames.includes(editorName);
  if (isCommand) return compositeBlock(`\\${editorName}`);
  // An operator name is never exchanged for a letter and stays in its upright block even when it
  // is a single character.
  const text = (!isOperatorName && symbolLatexNames[editorName]) || editorName;
  return graphemeText.isSingleChar(text) && !isOperatorName
    ? modelFactory.createTextBlock(text)
    : compositeBlock("\\operatorname", { value: text });
}

/** SymPy's names where the editor has others. */
const resultFunctionNames: Readonly<Record<string, string>> = {
  acot: "arccot",
  asec: "arcsec",
  acsc: "arccsc",
  asinh: "arcsinh",
  acosh: "arccosh",
  atanh: "arctanh",
  acoth: "arccoth",
  asech: "arcsech",
  acsch: "arccsch",
};

function matrix(
  rows: readonly (readonly Content[])[],
  bracket?: string,
  command = "\\matrix",
): MatrixBlock {
  // Row and column are counted from zero, and together they make the key of a cell.
  const cells = rows.flatMap((cells, row) =>
    cells.map((cell, column) => [tabularKeys.getKeyFromRowCol(row, column), cell]),
  );
  // The first row alone sets the number of columns, so all rows need the same length. Without rows
  // the count is 0.
  return {
    ...compositeBlock(command, Object.fromEntries(cells)),
    row: rows.length,
    column: rows[0]?.length ?? 0,
    ...(bracket && { bracket }),
  };
}

const boldMathTypes = {
  true: "\\mathbf",
  blackboard: "\\mathbb",
  calligraphic: "\\mathcal",
  boldsymbol: "\\boldsymbol",
  upright: "\\mathrm",
};

function style({ bold }: Pick<PrVar, "bold">): BlockStyle | undefined {
  // The template string turns the boolean `true` into the key "true"; a variable that isn't bold
  // gets no style.
  return bold && { mathType: boldMathTypes[`${bold}`] };
}

/** Neighbouring texts of the same style become one, as when they are typed. */
function combineBlocks(blocks: Blocks): Blocks {
  const combined: Block[] = [];
  for (const block of blocks) {
    const last = combined.at(-1);
    // The comparison is with the last block kept, so a run of three equal formats ends as one. The
    // merged block is a copy that keeps the other fields of the first, its id included.
    if (last && blockUtils.are2TextBlockSameFormat(last, block)) {
      combined[combined.length - 1] = { ...last, text: last.text + block.text } as TextBlock;
    } else combined.push(block);
  }
  return combined;
}

function joinBlocks(lists: readonly Blocks[], separator?: Separator): Blocks {
  const gap = () =>
    typeof separator === "string"
      ? [modelFactory.createTextBlock(separator)]
      : (separator?.() ?? []);
  // Merging comes after the separators are in, so "a" and "b" with a comma can become the single
  // text "a,b". An empty list still gets its separator: "a", nothing and "b" give "a,,b". An empty
  // string as separator counts as none.
  return combineBlocks(
    lists.flatMap((blocks, index) => (separator && index > 0 ? [...gap(), ...blocks] : blocks)),
  );
}
