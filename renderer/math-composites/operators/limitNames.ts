/** The operators with limits whose sign is a word. */
interface LimitName {
  /** In palettes and for other programs. */
  readonly symbol: string;
  readonly label: string;
  /** A rule under or over the word. */
  readonly rule?: "inf" | "sup";
  /** Under the word. */
  readonly arrow?: "→" | "←";
}

export const limitNames: Readonly<Record<string, LimitName>> = {
  "\\lim": { symbol: "lim", label: "lim" },
  "\\liminf": { symbol: "liminf", label: "lim inf" },
  "\\limsup": { symbol: "limsup", label: "lim sup" },
  "\\sup": { symbol: "sup", label: "sup" },
  "\\injlim": { symbol: "injlim", label: "inj lim" },
  "\\projlim": { symbol: "projlim", label: "proj lim" },
  "\\varinjlim": { symbol: "lim", label: "lim", arrow: "→" },
  "\\varprojlim": { symbol: "lim", label: "lim", arrow: "←" },
  "\\varliminf": { symbol: "lim", label: "lim", rule: "inf" },
  "\\varlimsup": { symbol: "lim", label: "lim", rule: "sup" },
};
