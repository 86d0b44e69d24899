// What passes between the steps of reading a result: SymPy's dump, the tree that is rewritten until
// it reads like written mathematics, and the editor blocks of one of its nodes.
import type { Block } from "../../../renderer/model/records/types.ts";

/** One node of SymPy's result, as `___tvSympyExprDump` writes it. */
export interface DumpNode {
  /** As a rule the name of the SymPy class. */
  readonly func: string;
  /** In SymPy's own order; atoms have none. */
  readonly args?: readonly DumpNode[] | undefined;
  /** Of a symbol, a function or an integral transform. */
  readonly name?: string | undefined;
  /** The text of a number, a string or a truth value. */
  readonly value?: string | undefined;
  /** The unit as LaTeX. */
  readonly latex?: string | undefined;
  /** Of a tensor's index: it stands above. */
  readonly isUp?: boolean | undefined;
  /** Of an integral transform. */
  readonly inversed?: boolean | undefined;
  /** Of a derivative: its differentials are partial. */
  readonly partial?: boolean | undefined;
  /** The terms or factors stand in the order in which people write them. */
  readonly ordered?: boolean | undefined;
  /** SymPy left the product as it was written. */
  readonly unevaluated?: boolean | undefined;
}

/** The whole reader, as the readers of single kinds see it. */
export interface NodeReader {
  readonly ops: ConversionOps;
  readonly symbolLatexNames: ResultVocabulary["symbolLatexNames"];
  c(node: DumpNode): PrNode;
  m(nodes: readonly DumpNode[]): readonly PrNode[];
}

/** How a result is written. `defaultOps` has the values. */
export interface ConversionOps {
  readonly add: { readonly flatten: boolean; readonly order: boolean };
  readonly float: {
    readonly decimalSeprator: "period" | "comma";
    /** With 3/b in place of 3.0/b, the next step would make an exact fraction. */
    readonly keepsPoint: boolean;
  };
  readonly frac: {
    readonly combineAdd: boolean;
    readonly combineMul: boolean;
    readonly combineLogFrac: boolean;
    readonly combineNumAndDenoSamePow: boolean;
    readonly extractMinus: boolean;
  };
  readonly log: { readonly natural: "log" | "ln" };
  readonly mul: { readonly flatten: boolean; readonly order: boolean };
  readonly pow: {
    readonly halfToRootSquare: boolean;
    readonly negativeIntegerToFrac: boolean;
    readonly negativeOneToFrac: boolean;
    readonly oneOfIntegerToPowOfRootSquare: boolean;
    readonly negativeOneOfIntegerToPowOfRootSquare: boolean;
  };
  readonly sqrt: { readonly combineMul: boolean };
  readonly reim: { readonly gothic: boolean };
  readonly imaginaryUnit: { readonly textStyle: boolean };
  readonly matrixSymbol: { readonly style: "plain" | "bold" };
  /** The names of what was typed upright. Units stand behind the other factors. */
  readonly upright: {
    readonly units: ReadonlySet<string>;
    readonly constants: ReadonlySet<string>;
  };
  readonly not: { readonly combineImpliesEquivalent: boolean };
}

/** What a caller sets of them. */
export type PartialConversionOps = {
  readonly [Group in keyof ConversionOps]?: Partial<ConversionOps[Group]> | undefined;
};

/** What the editor's vocabulary tells of names. */
export interface ResultVocabulary {
  /** The function names of the `CasContext`: commands of the editor and `extraFuncNames`. */
  readonly constantTextFuncSet: ReadonlySet<string>;
  /** From LaTeX names without backslash to characters. */
  readonly symbolLatexNames: Readonly<Record<string, string>>;
}

// The tree between the dump and the blocks

export type PrNode = PrLeaf | PrContainer;
type PrLeaf = PrVar | PrJsonData;
export type PrContainer =
  | PrList
  | PrPow
  | PrFrac
  | PrSqrt
  | PrIndex
  | PrMatrix
  | PrGenericFunc
  | PrOverSymbol
  | PrRelational
  | PrVarList
  | PrUnaryOp
  | PrBinaryOp
  | PrQuantity;

interface PrBase {
  /** The kind of the dump node, where a later step needs it. */
  readonly nativeType?: string | undefined;
  readonly nativeInfo?: NativeInfo | undefined;
}

interface NativeInfo {
  /** A logical formula. */
  readonly isBoolean?: boolean | undefined;
  /** An equation or inequality. */
  readonly isRelational?: boolean | undefined;
}

interface PrContainerBase extends PrBase {
  readonly kind: "Container";
}

type VarBold = true | "blackboard" | "calligraphic" | "boldsymbol" | "upright";

/** A letter, a name or a number. */
export interface PrVar extends PrBase {
  readonly type: "Var";
  readonly kind: "Leaf";
  /** A number's decimal text, with a leading "-" when it is negative. */
  readonly name: string;
  readonly bold?: VarBold | undefined;
  /** Upright text. */
  readonly normalText?: boolean | undefined;
}

/** An index that the user wrote, as stored editor lines. */
interface PrJsonData extends PrBase {
  readonly type: "JsonData";
  readonly kind: "Leaf";
  readonly data: string;
}

/** The kinds that have little but children. */
export type PrListType =
  | "Add"
  | "Mul"
  | "Binomial"
  | "PrescriptIdx"
  | "Derivative"
  | "Integral"
  | "Sum"
  | "Product"
  | "Limit"
  | "Subs"
  | "Order"
  | "Piecewise";

export interface PrListOf<Type extends PrListType> extends PrContainerBase {
  readonly type: Type;
  readonly symbols: readonly PrNode[];
  // As in `DumpNode`
  readonly unevaluated?: boolean | undefined;
  readonly ordered?: boolean | undefined;
  readonly partial?: boolean | undefined;
}

export type PrList = { [Type in PrListType]: PrListOf<Type> }[PrListType];

export interface PrPow extends PrContainerBase {
  readonly type: "Pow";
  /** The index stands under the exponent. */
  readonly symbols: readonly [base: PrNode, exponent: PrNode, ...index: readonly PrNode[]];
  readonly preventTransform?: boolean | undefined;
}

export interface PrFrac extends PrContainerBase {
  readonly type: "Frac";
  readonly symbols: readonly [numerator: PrNode, denominator: PrNode];
}

export interface PrSqrt extends PrContainerBase {
  readonly type: "Sqrt";
  readonly symbols: readonly [radicand: PrNode, ...degree: readonly PrNode[]];
}

export interface PrIndex extends PrContainerBase {
  readonly type: "Index";
  readonly symbols: readonly [base: PrNode, index: PrNode];
}

export interface PrMatrix extends PrContainerBase {
  readonly type: "Matrix";
  /** Row by row. */
  readonly symbols: readonly PrNode[];
  readonly row: number;
  readonly column: number;
  readonly bracket?: BracketKind | undefined;
}

/** Where the scripts of a function stand: without a value right behind its name, as in sin²(x). */
type PowerIndexPos = "all-after" | "power-after" | "wrap-all";

export interface FuncLayout {
  readonly powerIndexPos?: PowerIndexPos | undefined;
  /** A power of a power of the function needs no brackets. */
  readonly allowAncesstorPowerAtEnd?: boolean | undefined;
  readonly argSeparator?: "," | "|" | ";|" | undefined;
  readonly bracket?: BracketKind | undefined;
  /** The name is an operator's also when it is one character. */
  readonly forceUsingOperatorName?: boolean | undefined;
}

export interface PrGenericFunc extends PrContainerBase, FuncLayout {
  readonly type: "GenericFunc";
  readonly func: string | PrNode;
  readonly symbols: readonly PrNode[];
}

export interface PrOverSymbol extends PrContainerBase {
  readonly type: "OverSymbol";
  readonly symbols: readonly [decorated: PrNode];
  /** The command without backslash. */
  readonly accent: string;
}

export interface PrRelational extends PrContainerBase {
  readonly type: "Relational";
  readonly symbols: readonly [left: PrNode, right: PrNode];
  /** "==" for an equation. */
  readonly op: string;
}

export interface VarListLayout {
  readonly bracket?: BracketKind | undefined;
  readonly rightBracket?: BracketKind | undefined;
  readonly separator?: string | undefined;
  readonly separatorSpacing?: "around" | undefined;
}

export interface PrVarList extends PrContainerBase, VarListLayout {
  readonly type: "VarList";
  readonly symbols: readonly PrNode[];
}

export interface PrUnaryOp extends PrContainerBase {
  readonly type: "UnaryOp";
  readonly symbols: readonly [operand: PrNode];
  readonly op: string;
  readonly position: "before" | "after";
}

export interface PrBinaryOp extends PrContainerBase {
  readonly type: "BinaryOp";
  readonly symbols: readonly PrNode[];
  /** A text, or one of the words that `BinaryOpWriter` has blocks for. */
  readonly op: string;
  /** The binding strength. */
  readonly precedentValue: number;
}

/** A unit of measurement. */
export interface PrQuantity extends PrContainerBase {
  readonly type: "Quantity";
  readonly symbols: readonly [];
  readonly pr: PrNode;
}

// Blocks

export type Blocks = readonly Block[];
export type BracketKind = "(" | "[" | "<" | "floor" | "ceil" | "|" | "{";

/** The blocks of one node, and what later decisions about brackets must know of them. */
export interface WrittenNode {
  readonly blocks: Blocks;
  readonly prMul?:
    | { readonly allInShortcutForm: boolean; readonly negativeOneRemoved: boolean }
    | undefined;
  readonly prBracket?: BracketKind | undefined;
}

/** An expression built with an operator. */
export interface OperatorInfo {
  readonly precedentValue: number;
  readonly startWithMinus: boolean;
}

/** How a node behaves beside others. */
export interface PrCheck {
  readonly prOp:
    | "unit"
    | "negative-unit"
    | "shorthand-mul"
    | "shorthand-negative-mul"
    | OperatorInfo;
  /** As a factor without a sign: "parts" needs brackets, "open-end" only before another factor. */
  readonly prShorthandMul: "unit" | "parts" | "open-end";
  /** Whether it carries a script without brackets. */
  readonly prPowerIndex: "unit" | "parts";
}

/** The whole writer, as the writers of single kinds see it. */
export interface NodeWriter {
  readonly ops: ConversionOps;
  readonly vocabulary: ResultVocabulary;
  readonly genericFunc: {
    buildGenericFunc(node: PrGenericFunc): { readonly name: Blocks; readonly args: Blocks };
  };
  c(node: PrNode): WrittenNode;
  m(nodes: readonly PrNode[]): readonly Blocks[];
}
