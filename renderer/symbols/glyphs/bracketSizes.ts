// Size rules and names that all stretchy delimiters and horizontal braces share. Sizes are in
// pixels; names are a `DelimiterName`, "top-brace" or "bottom-brace".

interface DelimiterInfo {
  readonly latex: string;
  readonly symbol: string;
}

const sameOnBothSides: readonly (readonly [shape: string, latex: string, symbol: string])[] = [
  ["vert", "|", "|"],
  ["Vert", "\\Vert", "‖"],
  ["uparrow", "\\uparrow", "↑"],
  ["Uparrow", "\\Uparrow", "⇑"],
  ["downarrow", "\\downarrow", "↓"],
  ["Downarrow", "\\Downarrow", "⇓"],
  ["updownarrow", "\\updownarrow", "↕"],
  ["Updownarrow", "\\Updownarrow", "⇕"],
];

const delimiters: ReadonlyMap<string, DelimiterInfo> = new Map([
  ["open-brace", { latex: "\\{", symbol: "{" }],
  ["close-brace", { latex: "\\}", symbol: "}" }],
  ["open-bracket", { latex: "[", symbol: "[" }],
  ["close-bracket", { latex: "]", symbol: "]" }],
  ["open-parenthesis", { latex: "(", symbol: "(" }],
  ["close-parenthesis", { latex: ")", symbol: ")" }],
  ["open-angle", { latex: "<", symbol: "<" }],
  ["close-angle", { latex: ">", symbol: ">" }],
  ["open-ceil", { latex: "\\lceil", symbol: "⌈" }],
  ["close-ceil", { latex: "\\rceil", symbol: "⌉" }],
  ["open-floor", { latex: "\\lfloor", symbol: "⌊" }],
  ["close-floor", { latex: "\\rfloor", symbol: "⌋" }],
  ["open-slash", { latex: "/", symbol: "/" }],
  ["close-slash", { latex: "\\backslash", symbol: "\\" }],
  ...sameOnBothSides.flatMap(([shape, latex, symbol]) => [
    [`open-${shape}`, { latex, symbol }] as const,
    [`close-${shape}`, { latex, symbol }] as const,
  ]),
]);

/** Width as a part of the drawing's font size. */
const widthFactors: ReadonlyMap<string, number> = new Map([
  ["open-brace", 0.8],
  ["close-brace", 0.8],
  ["top-brace", 0.6],
  ["bottom-brace", 0.6],
  ["open-bracket", 0.43],
  ["close-bracket", 0.43],
  ["open-vert", 0.3],
  ["close-vert", 0.3],
]);

export const bracketSizes = {
  /** One plain character is still enough. */
  shouldUseSingleBracket: (height: number, fontSize: number): boolean => height <= 1.4 * fontSize,

  /** Extents around the math axis, which lies an eighth of the font size above the baseline. */
  getSymmetricBracketHeightInfo: (heightTop: number, heightBottom: number, fontSize: number) => ({
    halfTop: heightTop - fontSize / 8,
    halfBottom: heightBottom + fontSize / 8,
  }),

  fontSizeEmByHeightForBrace: (height: number, fontSize: number): number =>
    0.6 + Math.min(0.5, (height - fontSize) / 140),
  fontSizeEmByHeightForParenthesis: (height: number, fontSize: number): number =>
    0.8 + Math.min(0.2, (height - fontSize) / 250),
  fontSizeEmByHeightForBracket: (): number => 1,
  fontSizeEmByHeight(height: number, fontSize: number, name: string | undefined): number {
    switch (name) {
      case "open-brace":
      case "close-brace":
      case "top-brace":
      case "bottom-brace":
        return bracketSizes.fontSizeEmByHeightForBrace(height, fontSize);
      case "open-parenthesis":
      case "close-parenthesis":
        return bracketSizes.fontSizeEmByHeightForParenthesis(height, fontSize);
      default:
        return bracketSizes.fontSizeEmByHeightForBracket();
    }
  },

  bracketWidthFromFontSize: (size: number, _height: number, name: string): number =>
    Math.round(size * (widthFactors.get(name) ?? 0.45)),
  bracketWitdhFromHeight: (height: number, fontSize: number, name: string): number =>
    bracketSizes.shouldUseSingleBracket(height, fontSize)
      ? Math.round(fontSize / 2.6)
      : bracketSizes.bracketWidthFromFontSize(
          fontSize * bracketSizes.fontSizeEmByHeight(height, fontSize, name),
          height,
          name,
        ),

  bracketNameToLatex: (name: string): string => delimiters.get(name)?.latex ?? "none",
  bracketNameUnicodeSymbol: (name: string): string => delimiters.get(name)?.symbol ?? "none",
};
