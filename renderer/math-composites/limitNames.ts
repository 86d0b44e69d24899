/** The operators with limits whose sign is a word. */
interface LimitName {
  /** In palettes and for other programs. */
  readonly symbol: string;
  readonly label: string;
  /** A rule under or over the word. */
  readonly rule?: "inf" | "sup";
  /** Where limits beside the word begin, in em of the formula. */
  readonly width: number;
}

export const limitNames: Readonly<Record<string, LimitName>> = {
  "\\lim": { symbol: "lim", label: "lim", width: 1.5 },
  "\\liminf": { symbol: "liminf", label: "lim inf", width: 3.1 },
  "\\limsup": { symbol: "limsup", label: "lim sup", width: 3.5 },
  "\\sup": { symbol: "sup", label: "sup", width: 1.6 },
  "\\varliminf": { symbol: "lim", label: "lim", rule: "inf", width: 1.5 },
  "\\varlimsup": { symbol: "lim", label: "lim", rule: "sup", width: 1.5 },
};
