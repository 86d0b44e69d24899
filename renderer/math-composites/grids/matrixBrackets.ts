import type { DelimiterName } from "../../symbols/glyphs/delimiterName.ts";

interface MatrixBracket {
  /** The signs that choose the pair; the first one is what a matrix stores. */
  readonly pair: string;
  readonly open: DelimiterName;
  readonly close: DelimiterName;
  /** Its command in LaTeX, which has none for angles. */
  readonly command?: string;
  readonly left: string;
  readonly right: string;
}

export const bracketPairs: readonly MatrixBracket[] = [
  row("()", "parenthesis", "\\pmatrix", "(", ")"),
  row("{}", "brace", "\\Bmatrix", "\\{", "\\}"),
  row("<>", "angle", undefined, "\\langle", "\\rangle"),
  row("[]", "bracket", "\\bmatrix", "[", "]"),
  row("| |", "vert", "\\vmatrix", "|", "|"),
  row("‖ ‖", "Vert", "\\Vmatrix", "\\Vert", "\\Vert"),
];

function row(
  pair: string,
  shape: string,
  command: string | undefined,
  left: string,
  right: string,
): MatrixBracket {
  const [open, close] = [`open-${shape}`, `close-${shape}`] as [DelimiterName, DelimiterName];
  return { pair, open, close, command, left, right };
}

/** By one of the signs of the pair; nothing for a matrix without brackets. */
export function findBracketPair(sign: string | undefined): MatrixBracket | undefined {
  const [first] = sign ?? "";
  return first && first !== " " ? bracketPairs.find(({ pair }) => pair.includes(first)) : undefined;
}

/** What a matrix stores for a sign that the user gave; parentheses for one that is none. */
export function toStoredBracket(value: string): string {
  return value && ([...(findBracketPair(value)?.pair ?? "(")][0] as string);
}
