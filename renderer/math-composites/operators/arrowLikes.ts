// The arrows that grow with the labels over and under them.

/** Left end, repeated piece, right end: in the glyph slots of the fonts without glyph data. */
type Pieces = readonly [start: string, repeat: string, end: string];

export interface ArrowLikeKind {
  readonly glyph: string;
  /** In LaTeX; with labels an "x" stands before the name. */
  readonly latex: string;
  readonly pieces: Pieces;
  /** Two lines, which take more room between the labels. */
  readonly isTall?: boolean;
  /** Where the head is, when only one end has it: labels are centred over the shaft. */
  readonly head?: "left" | "right";
  readonly aliases?: readonly string[];
  /** What LaTeX calls it with labels. Lists don't show the name, and find it. */
  readonly latexAlias?: string;
  readonly description?: string;
  readonly shortcut?: string;
}

const kind = (glyph: string, latex: string, codes: readonly number[]): ArrowLikeKind => ({
  glyph,
  latex: `\\${latex}`,
  pieces: codes.map((code) => (code ? String.fromCharCode(code) : "")) as unknown as Pieces,
});

export const arrowLikes: Readonly<Record<string, ArrowLikeKind>> = {
  "\\leftarrow": {
    ...kind("←", "leftarrow", [0x23ee, 0x23ed, 0]),
    head: "left",
    latexAlias: "\\xleftarrow",
    description: "similar to: \\gets ",
    shortcut: "<-",
  },
  "\\rightarrow": {
    ...kind("→", "rightarrow", [0, 0x23ea, 0x23eb]),
    aliases: ["\\to"],
    latexAlias: "\\xrightarrow",
    shortcut: "->",
  },
  "\\xleftrightarrow": kind("↔", "leftrightarrow", [0x23ee, 0x23ed, 0x23eb]),
  "\\xRightarrow": {
    ...kind("⇒", "Rightarrow", [0, 0x2426, 0x2425]),
    isTall: true,
    head: "right",
  },
  "\\xLeftarrow": { ...kind("⇐", "Leftarrow", [0x2424, 0x2426, 0]), isTall: true, head: "left" },
  "\\xLeftrightarrow": {
    ...kind("⇔", "Leftrightarrow", [0x2424, 0x2426, 0x2425]),
    isTall: true,
  },
  "\\xleftrightarrows": {
    ...kind("⇆", "leftrightarrows", [0x2429, 0x242b, 0x242a]),
    isTall: true,
  },
  "\\xrightleftarrows": {
    ...kind("⇄", "rightleftarrows", [0x2427, 0x242b, 0x2428]),
    isTall: true,
  },
  "\\xlongequal": kind("=", "longequal", [0, 0x242c, 0]),
  "\\xhookleftarrow": kind("↩", "hookleftarrow", [0x242d, 0x2431, 0x242e]),
  "\\xhookrightarrow": kind("↪", "hookrightarrow", [0x242f, 0x2431, 0x2430]),
  "\\xmapsto": kind("↦", "mapsto", [0x2432, 0x2434, 0x2433]),
  "\\xleftharpoondown": kind("↽", "leftharpoondown", [0x2435, 0x2437, 0]),
  "\\xrightharpoondown": kind("⇁", "rightharpoondown", [0, 0x2437, 0x2436]),
  "\\xleftharpoonup": kind("↼", "leftharpoonup", [0x2438, 0x243a, 0]),
  "\\xrightharpoonup": kind("⇀", "rightharpoonup", [0, 0x243a, 0x2439]),
  "\\xleftrightharpoons": {
    ...kind("⇋", "leftrightharpoons", [0x243b, 0x243f, 0x243c]),
    isTall: true,
  },
  "\\xrightleftharpoons": {
    ...kind("⇌", "rightleftharpoons", [0x243d, 0x243f, 0x243e]),
    isTall: true,
  },
};
