import { bracketSizes } from "../glyphs/bracketSizes.ts";
import type { DelimiterName } from "../glyphs/delimiterName.ts";

/** One side of one delimiter, with all names it has. */
export interface Delimiter {
  readonly isOpening: boolean;
  /** Names the pair of shapes: in the page, and by it the line recognises braces. */
  readonly kind: string;
  /** The shape that stretches; the empty delimiter has none. */
  readonly shape: DelimiterName | undefined;
  readonly command: string;
  /** Of the blocks in documents: parentheses, brackets and braces are stored as they are typed. */
  readonly blockText: string;
  readonly symbol: string;
  /** What stands on the page at normal size. */
  readonly normalText: string;
  /** What LaTeX has behind "\left" or "\right". */
  readonly latex: string;
}

const plainKinds = ["parenthesis", "bracket", "brace"];

/** The names behind "\left" and "\right". */
const rows: readonly (readonly [kind: string, left: string, right: string])[] = [
  ["parenthesis", "(", ")"],
  ["bracket", "[", "]"],
  ["brace", "{", "}"],
  ["angle", "\\angle", "\\angle"],
  ["ceil", "\\lceil", "\\rceil"],
  ["floor", "\\lfloor", "\\rfloor"],
  ["vert", "|", "|"],
  ["Vert", "\\Vert", "\\Vert"],
  ["uparrow", "\\uparrow", "\\uparrow"],
  ["downarrow", "\\downarrow", "\\downarrow"],
  ["updownarrow", "\\updownarrow", "\\updownarrow"],
  ["Uparrow", "\\Uparrow", "\\Uparrow"],
  ["Downarrow", "\\Downarrow", "\\Downarrow"],
  ["Updownarrow", "\\Updownarrow", "\\Updownarrow"],
  ["slash", "/", "\\backslash"],
  ["empty", ".", "."],
];

/** LaTeX names braces and angles in its own way. */
const latexNames: Readonly<Record<string, readonly [left: string, right: string]>> = {
  brace: ["\\{", "\\}"],
  angle: ["<", ">"],
};
const symbols: Readonly<Record<string, readonly [left: string, right: string]>> = {
  angle: ["⟨", "⟩"],
  empty: ["", ""],
};

export const delimiters: readonly Delimiter[] = rows.flatMap(([kind, left, right]) => [
  createDelimiter(kind, left, true),
  createDelimiter(kind, right, false),
]);

const byText = new Map(
  delimiters.flatMap((delimiter) => [
    [delimiter.command, delimiter],
    [delimiter.blockText, delimiter],
  ]),
);

/** By the text of a block: the command, or the character that was typed. */
export function findDelimiter(text: string): Delimiter | undefined {
  return byText.get(text);
}

function createDelimiter(kind: string, name: string, isOpening: boolean): Delimiter {
  const side = isOpening ? 0 : 1;
  const command = (isOpening ? "\\left" : "\\right") + name;
  const shape =
    kind === "empty" ? undefined : (`${isOpening ? "open" : "close"}-${kind}` as DelimiterName);
  const normalText = shape ? bracketSizes.bracketNameUnicodeSymbol(shape) : "|";
  return {
    isOpening,
    kind,
    shape,
    command,
    blockText: plainKinds.includes(kind) ? name : command,
    symbol: symbols[kind]?.[side] ?? normalText,
    normalText,
    latex: latexNames[kind]?.[side] ?? name,
  };
}
