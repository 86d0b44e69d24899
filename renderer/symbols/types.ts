// What a symbol definition is, what the registry knows of it, and what LaTeX and MathML
// writers hand to it and take from it.
import type { ComponentType, ReactNode } from "react";
import type { CompositeViewProps } from "../editor-view/types.ts";
import type {
  Block,
  CompositeBlock,
  EditorModel,
  LineModel,
  ModelMeta,
  PageSettings,
  SingleBlock,
  TheoremDefinition,
  TheoremInfo,
} from "../model/records/types.ts";

/** One shared instance describes a command: how its blocks look, are made, read and written. */
export interface SymbolDefinition {
  readonly isBracket?: boolean;
  readonly isOperatorName?: boolean;
  readonly isConstantText?: boolean;
  readonly isFlatten?: boolean;
  readonly isArrowLike?: boolean;
  readonly isOverSymbol?: boolean;
  /** The view is costly to build: in text it is kept when its block moves to another line. */
  readonly isHeavy?: boolean;
  /** Spacing category of the command for the block behind it. */
  readonly category?: string;

  getViewComponent?(): ComponentType<CompositeViewProps>;
  getLatextName?(): string;
  /** Tables, cases, arrays and alignments declare their name here; each name is used as written. */
  getLatexName?(): string;
  getSymbol?(): string;
  getModelMeta?(): ModelMeta;
  getModel?(info?: SymbolInfo): Block;
  getSymbolInfo(): SymbolInfo | readonly SymbolInfo[];
  /** A grid gets the rows of its environment, and behind them what the environment adds to them. */
  toModel?(
    command: string,
    optionalArgument?: readonly LineModel[] | readonly LatexRow[] | null,
    ...args: (readonly LineModel[] | string | boolean | undefined)[]
  ): Block | readonly Block[] | null;
  toLatex?(
    block: CompositeBlock | SingleBlock,
    options: ConvertOptions,
    converter: LatexWriter,
    position: WrapInfo,
  ): LatexOutput;
  /** Absent when the command has no MathML form of its own. */
  toMathml?(block: CompositeBlock | SingleBlock, generator: MathmlGenerator): MathmlNode;
  /** Reads what follows a command that has a language of its own. */
  readLatex?(source: LatexInput, formulas: FormulaReader): Block;
  isDynamicPowerIndexPosition?(block: Block): boolean;
}

/** The palette and look-up record of one command. */
export interface SymbolInfo {
  readonly type?:
    | "composite"
    | "single"
    | "template"
    | "action"
    | "settings"
    | "mathxx"
    | undefined;
  readonly names: readonly string[];
  readonly symbol?: string | undefined;
  readonly description?: string | undefined;
  readonly displayName?: string | undefined;
  readonly filterTag?: string | undefined;
  searchText?: string | undefined;
  readonly height?: number | undefined;
  readonly renderSymbol?: ((isExpanded?: boolean) => ReactNode) | undefined;
  readonly hasExpanded?: boolean | undefined;
  readonly isExpanded?: boolean | undefined;
  readonly insertInTextModeOnly?: boolean | undefined;
  readonly selectControlled?: boolean | undefined;
  readonly isHidden?: boolean | undefined;
  readonly forceCreateModel?: boolean | undefined;
  readonly shortcut?: { readonly char: string } | undefined;
  readonly noFocusOnCloseAutoComplete?: boolean | undefined;
  readonly commandBlocks?: readonly string[] | undefined;
  readonly selected?: { readonly charIndex: number } | undefined;
  /** A template of the user's own, with the lines that it inserts. */
  readonly templateDynamic?: boolean | undefined;
  readonly insertedLines?: readonly LineModel[] | undefined;
  /** For "mathxx" entries: the math alphabet that the character is set in. */
  readonly mathxxType?: string | undefined;
  readonly category?: string | undefined;
  id?: number | undefined;
  /** How often the user chose it, which orders the suggestion lists. */
  numberOfFrequency?: number | undefined;

  /** On a copy, where the name was typed as in LaTeX: what ended it, such as "x" or " x". */
  readonly endedBy?: string | undefined;

  /** LaTeX that leads on in the environment that the caret is in, and inserts nothing; "infix" takes
   * in what stands before it, "infix-group" also the brace before that, "above" the place of the
   * block that ends the line above, and "below" goes there behind the equation. "limits" and "nolimits"
   * place those of the operator before. */
  readonly step?:
    | "row"
    | "no-number"
    | "rule"
    | "booktab-rule"
    | "item"
    | "end"
    | "end-display"
    | "end-lines"
    | "end-list"
    | "end-proof"
    | "infix"
    | "infix-group"
    | "above"
    | "below"
    | "limits"
    | "nolimits"
    | undefined;

  /** The document's kinds of theorem with those that the inserted lines bring along. */
  readonly theoremInfo?: TheoremInfo | undefined;

  /** LaTeX that inserts nothing, and names the part that the caret is in. */
  readonly label?: string | undefined;
  /** So many characters before the caret go into what is inserted. */
  readonly replaced?: number | undefined;

  // Set on a copy by the code that inserts the record, and read by the command's `getModel`
  readonly customData?: unknown;
  readonly tagId?: string | undefined;
  readonly theorem?: TheoremDefinition | undefined;
  readonly imageUrl?: string | undefined;
  readonly row?: number | undefined;
  readonly column?: number | undefined;
  readonly isInsideMathDisplayMode?: boolean | undefined;
  /** For an editor in a small field. */
  readonly restrictedView?: boolean | undefined;
  readonly document?: EditorModel | undefined;
}

// LaTeX

/**
 * What the text around formulas becomes, so that composites know what to write:
 * - "plain": it stays as it is
 * - "latex-latex": a LaTeX document
 * - "bbcode": the markup of forums
 */
export type TextType = "plain" | "latex-latex" | "bbcode";

export interface ConvertOptions {
  readonly textType?: TextType | undefined;
  readonly mathType?: "mathjax" | undefined;
  readonly convertedInfo?: ConvertedInfo | undefined;
  /** Preamble definitions by command name, in the order in which they were asked for. */
  readonly headers?: Map<string, string> | undefined;
  /** Files that the text refers to: their addresses, by the names that the text has for them. */
  readonly files?: Map<string, string | undefined> | undefined;
  /** What only a preamble can define, so that kept LaTeX compiles. */
  readonly definitions?: Set<string> | undefined;
  /** Sentences about what the text leaves out. */
  readonly omissions?: Set<string> | undefined;
  readonly inMathExpression?: boolean | undefined;
  readonly displayMode?: boolean | undefined;
  readonly theoremInfo?: TheoremInfo | undefined;
  /** What the text is part of, for its numbers: of a footnote its own record, then its document's. */
  readonly documents?: readonly EditorModel[] | undefined;
  /** Measures the labels of a drawing. */
  readonly mathTypeHtml?: HTMLElement | undefined;
  readonly pageSettings?: PageSettings | undefined;
  readonly ignoreSpace?: boolean | undefined;
  readonly usingStandardMathWrapper?: boolean | undefined;
  readonly customMappingSymbols?: readonly SymbolInfo[] | undefined;
  readonly noTagOnLineFirstLevel?: boolean | undefined;
  /** Text lines are joined by "\\", so that they can stand inside `\makecell`. Nothing is displayed
   * between them: inner forms take the place of displayed environments. */
  readonly newLineUsingBackSlash?: boolean | undefined;
  readonly tikzNode?: boolean | undefined;
  /** Inside a table, or an argument of a command, nothing floats, and no text stands as it is. */
  readonly inTable?: boolean | undefined;
}

/** Collects, over one conversion, what the output needs besides itself. */
export interface ConvertedInfo {
  readonly unSupportedLatexes: readonly string[];
  readonly preambles: readonly string[];
  readonly theoremKeys: readonly string[];
  readonly theoremInfo?: TheoremInfo | undefined;
  addUnSupportedLatex(command: string): void;
  /** LaTeX that nobody here knows; `isWhole` when no text beside it belongs to it. */
  addKept(source: string, isWhole: boolean): void;
  addPreable(text: string): void;
  addRequiredTheorem(key: string, theoremInfo: TheoremInfo | undefined): void;
  getTheoremDefinition(): string;
}

/** LaTeX on its way in. Patterns are sticky. */
export interface LatexInput {
  /** Goes on behind what the pattern finds here. */
  take(pattern: RegExp): RegExpExecArray | null;
  sees(pattern: RegExp): boolean;
  /** As `take`; fails without a match. */
  expect(pattern: RegExp): RegExpExecArray;
  /** What is being read stays in the document as it stands. */
  fail(): never;
}

/** Reads the formulas within other content. */
export interface FormulaReader {
  readLines(end: RegExp): readonly LineModel[];
  readArgument(): readonly LineModel[] | undefined;
}

/** A row in the body of an environment such as `matrix` or `array`. */
export interface LatexRow {
  readonly cells: readonly (readonly LineModel[])[];
  /** A rule stands above the row. */
  readonly firstHLine?: boolean | undefined;
  /** A rule stands below the row. */
  readonly lastHLine?: boolean | undefined;
}

export interface LatexWriter {
  toLatexFromEditor(
    editor: EditorModel | undefined,
    options: ConvertOptions,
    lineOptions?: { normalLinePrefix?: string; ignoreWrapMultiline?: boolean },
  ): string;
}

export interface StylePair {
  readonly key: string;
  readonly value: unknown;
  /** Over a block with paragraphs or cells, which no argument of a command takes. */
  readonly isLong?: boolean | undefined;
}

export interface BlockWrap {
  readonly block: Block;
  readonly styles: readonly StylePair[];
  readonly closeBraceTotal: number;
  readonly closeStyles: readonly StylePair[];
}

/** Where a block stands while its line is written, so that it can look at its neighbours. */
export interface WrapInfo {
  readonly latexArray: readonly string[];
  readonly blockIndex: number;
  readonly wrapBlocks: readonly BlockWrap[];
}

/** The next piece of the line, or (`arrStr`) all its pieces anew. */
export type LatexOutput = string | { readonly arrStr?: readonly string[] } | null | undefined;

// MathML

export interface MathmlGenerator {
  /** The same for identifiers of another kind of letter, such as "normal" for upright ones. */
  withContextMathvariant(variant: string): MathmlGenerator;
  /** With `forceTable` each line is a row of a table, also a single one. */
  generateEditor(
    editor: EditorModel | undefined,
    options?: { readonly forceTable?: boolean },
  ): MathmlNode;
}

type MathmlFlag = boolean | "true" | "false";

/** `mathcolor` may stand on any node. */
export type MathmlNode = { readonly mathcolor?: string | undefined } & (
  | { readonly type: "math"; readonly display?: string; readonly elements: readonly MathmlNode[] }
  | {
      readonly type: "mi" | "mn";
      readonly value: string | MathmlNode;
      readonly mathvariant?: string;
    }
  | {
      readonly type: "mo";
      readonly value: string | MathmlNode;
      readonly form?: string;
      readonly fence?: MathmlFlag;
      readonly separator?: MathmlFlag;
      readonly accent?: MathmlFlag;
      readonly largeop?: MathmlFlag;
      readonly movablelimit?: MathmlFlag;
      readonly maxsize?: string;
      readonly minsize?: string;
      readonly stretchy?: MathmlFlag;
      readonly mathvariant?: string;
      readonly symmetric?: MathmlFlag;
    }
  | { readonly type: "mtext"; readonly value: string | MathmlNode }
  | { readonly type: "mspace"; readonly width?: string; readonly count?: number }
  | { readonly type: "mrow"; readonly elements: readonly MathmlNode[] }
  | { readonly type: "msqrt"; readonly base: MathmlNode }
  | { readonly type: "mroot"; readonly base: MathmlNode; readonly index: MathmlNode }
  | { readonly type: "mfrac"; readonly numerator: MathmlNode; readonly denominator: MathmlNode }
  | { readonly type: "msub"; readonly base: MathmlNode; readonly subscript: MathmlNode }
  | { readonly type: "msup"; readonly base: MathmlNode; readonly superscript: MathmlNode }
  | {
      readonly type: "msubsup";
      readonly base: MathmlNode;
      readonly subscript: MathmlNode;
      readonly superscript: MathmlNode;
    }
  | {
      readonly type: "mover";
      readonly base: MathmlNode;
      readonly overscript: MathmlNode;
      readonly accent?: MathmlFlag;
    }
  | {
      readonly type: "munder";
      readonly base: MathmlNode;
      readonly underscript: MathmlNode;
      readonly accentunder?: MathmlFlag;
    }
  | {
      readonly type: "munderover";
      readonly base: MathmlNode;
      readonly underscript: MathmlNode;
      readonly overscript: MathmlNode;
      readonly accent?: MathmlFlag;
      readonly accentunder?: MathmlFlag;
    }
  | {
      readonly type: "mstyle";
      readonly element: MathmlNode;
      readonly scriptlevel?: string | number;
      readonly displaystyle?: MathmlFlag;
    }
  | { readonly type: "menclose"; readonly element: MathmlNode; readonly notation: string }
  | MathmlTable
  | { readonly type: "none" | "empty" }
);

export interface MathmlTable {
  readonly type: "mtable";
  readonly rows: readonly { readonly type?: "mtr"; readonly cells: readonly MathmlCell[] }[];
  readonly columnwidth?: string;
  readonly width?: string;
  readonly columnspacing?: string;
  readonly rowspacing?: string;
  readonly rowlines?: string;
  readonly columnlines?: string;
  readonly rowalign?: string;
  readonly framespacing?: string;
  readonly columnalign?: string;
  /** Marks a table that stands for the lines of one editor; never written. */
  readonly mcEditorGroup?: boolean;
}

interface MathmlCell {
  readonly type?: "mtd";
  readonly element: MathmlNode;
  readonly columnalign?: string;
  /** Of the cell alone, as a style. */
  readonly borders?: string;
}
