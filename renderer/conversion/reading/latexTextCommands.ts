// What the reader of paragraphs knows by name.

export const aligns = { center: "center", flushright: "right", flushleft: "left" } as const;
export const lists = {
  itemize: "unorder",
  compactitem: "unorder",
  description: "unorder",
  tablenotes: "unorder",
  enumerate: "order",
  compactenum: "order",
} as const;
/** They only frame what stands in them; a command for their look has nothing here. */
export const frames = new Set([
  "document",
  "figure",
  "minipage",
  "titlepage",
  "samepage",
  "multicols",
  "sloppypar",
  "frontmatter",
  "subequations",
  "otherlanguage",
  ..."framed shaded snugshade leftbar landscape spacing singlespace onehalfspace doublespace".split(
    " ",
  ),
  ..."english french german ngerman greek italian latin portuguese russian spanish".split(" "),
]);
/** Of them, those with a width or a number behind the name. */
export const sizedFrames = new Set(["minipage", "multicols", "otherlanguage", "spacing"]);
export const quotes = new Set(["abstract", "quote", "quotation", "verse"]);
export const codes = new Set(["verbatim", "Verbatim", "lstlisting", "minted"]);

/** Environments with a language of their own. */
export const drawings = new Set(
  `algorithm algorithmic alltt asy axis circuitikz feynman filecontents forest picture
    prooftree pspicture tabbing tikzcd tikzpicture`.split(/\s+/),
);

/** Of commands that begin with the names of colours, places or sizes, and end with text. */
export const keyCounts = new Map([
  ["\\colorbox", 1],
  ["\\fcolorbox", 2],
  ["\\hyperlink", 1],
  ["\\hypertarget", 1],
  ["\\resizebox", 2],
]);

/** Of commands that formulas can hold too, or whose arguments are no elements. */
export const argumentsInText = new Map([
  ["\\anchor-tag", 0],
  ["\\anchor-tag-ref", 0],
  ["\\footnote", 1],
  ["\\qed", 0],
  ["\\cite", 1],
]);

/** What LaTeX prints for signs that keyboards don't have. */
const printed: Readonly<Record<string, string>> = {
  "~": "\u00a0",
  "---": "—",
  "--": "–",
  "``": "“",
  "''": "”",
  "?`": "¿",
  "!`": "¡",
  ",,": "„",
  "<<": "«",
  ">>": "»",
};

/** Behind a quote in German texts. */
const german: Readonly<Record<string, string>> = {
  ...{ a: "ä", o: "ö", u: "ü", A: "Ä", O: "Ö", U: "Ü", s: "ß", z: "ß", S: "SS" },
  ...{ "`": "„", "'": "“", "<": "«", ">": "»", "=": "-", "~": "-", "-": "", "|": "", '"': "" },
};

export function toPrinted(text: string, isGerman: boolean): string {
  const plain = isGerman
    ? text.replace(/"([aouAOUszS`'<>=~\-|"])/g, (_, sign: string) => german[sign] as string)
    : text;
  return plain
    .replace(/~|---?|,,|``|''|[?!]`|<<|>>/g, (sign) => printed[sign] as string)
    .replace(/`([^`']+)'/g, "‘$1’");
}
