// What the reader of paragraphs knows by name.
import type { BlockStyle } from "../model/records/types.ts";

/** Composites of text that LaTeX has under another name. */
export const textCommands = new Map([
  ["\\boxed", "\\inline-boxed"],
  ["\\fbox", "\\inline-boxed"],
  ["\\boxedcontainer", "\\boxed-container"],
  ["\\textsuperscript", "\\super-script"],
  ["\\textsubscript", "\\sub-script"],
  ["\\up", "\\super-script"],
  ["\\tableofcontents", "\\table-of-content"],
  ["\\newpage", "\\page-break"],
  ["\\clearpage", "\\page-break"],
  ["\\cleardoublepage", "\\page-break"],
  ["\\pagebreak", "\\page-break"],
]);

export const aligns = { center: "center", flushright: "right", flushleft: "left" } as const;
export const lists = {
  itemize: "unorder",
  compactitem: "unorder",
  description: "unorder",
  enumerate: "order",
  compactenum: "order",
} as const;
export const sections = ["section", "subsection", "subsubsection"];
export const signs: Readonly<Record<string, string>> = {
  "\\textasciitilde": "~",
  "\\textasciicircum": "^",
  "\\textbackslash": "\\",
  "\\$": "$",
  "\\ ": " ",
  "\\\n": " ",
  "\\/": "",
  "\\,": "\u2009",
  "\\thinspace": "\u2009",
  "\\:": " ",
  "\\;": " ",
  "\\>": " ",
  "\\!": "",
  "\\@": "",
  "\\quad": "  ",
  "\\qquad": "    ",
  "\\textdegree": "°",
  "\\textless": "<",
  "\\textgreater": ">",
  "\\textasciigrave": "`",
  "\\textbar": "|",
  "\\textregistered": "®",
  "\\textsection": "§",
  "\\textellipsis": "…",
  "\\textquotesingle": "'",
  "\\glqq": "„",
  "\\grqq": "“",
  "\\flqq": "«",
  "\\frqq": "»",
  "\\og": "«\u00a0",
  "\\fg": "\u00a0»",
  "\\~": "~",
  "\\^": "^",
  "\\TeX": "TeX",
  "\\LaTeX": "LaTeX",
  "\\-": "",
  "\\noindent": "",
  "\\centering": "",
  "\\selectfont": "",
};
export const declarations: Readonly<Record<string, BlockStyle>> = {
  "\\bfseries": { isBold: true },
  "\\bf": { isBold: true },
  "\\itshape": { isItalic: true },
  "\\it": { isItalic: true },
  "\\em": { isItalic: true },
  "\\slshape": { isItalic: true },
  "\\sl": { isItalic: true },
  "\\ttfamily": { fontName: "pcr" },
  "\\tt": { fontName: "pcr" },
  "\\sffamily": { fontName: "helvet" },
  "\\sf": { fontName: "helvet" },
  "\\scshape": {},
  "\\sc": {},
  "\\rm": {},
};

/** They only frame what stands in them; a command for their look has nothing here. */
export const frames = new Set([
  "document",
  "figure",
  "abstract",
  "minipage",
  "titlepage",
  "samepage",
]);
export const quotes = new Set(["quote", "quotation", "verse"]);
export const codes = new Set(["verbatim", "Verbatim", "lstlisting", "minted"]);

/** Environments with a language of their own. */
export const drawings = new Set(
  `algorithm algorithmic alltt asy axis circuitikz feynman filecontents forest picture
    prooftree pspicture tabbing tikzcd tikzpicture`.split(/\s+/),
);

/** Behind "\\verb" and its like: code between two equal signs or in braces. */
export const verbatim =
  /\*?(?:\[[^\]\n]{0,500}\])?(?:\{([^{}\n]*)\}|([^a-zA-Z*\s{])([^\n]{0,1000}?)\2)/y;

/** Commands that only say where things stand on paper, by the number of their arguments. */
export const layoutCommands = new Map<string, number>([
  ...String.raw`\smallskip \medskip \bigskip \hfill \vfill \hfil \vfil \null \protect \frenchspacing
    \raggedright \raggedleft \sloppy \indent \normalfont \rmfamily \mdseries \upshape \appendix
    \frontmatter \mainmatter \backmatter \makeatletter \makeatother \leavevmode \ignorespaces \unboldmath
    \qedhere \xspace \break \linebreak \nolinebreak \nopagebreak`
    .split(/\s+/)
    .map((name): [string, number] => [name, 0]),
  ...String.raw`\vspace \pagestyle \thispagestyle \bibliographystyle \pagenumbering \phantom
    \hphantom \vphantom \title \author \date \index \nocite \graphicspath
    \hyphenation`
    .split(/\s+/)
    .map((name): [string, number] => [name, 1]),
  ...["\\setlength", "\\addtolength", "\\setcounter", "\\addtocounter", "\\rule"].map(
    (name): [string, number] => [name, 2],
  ),
]);

/** Of commands that formulas can hold too, or whose arguments are no elements. */
export const argumentsInText = new Map([
  ["\\anchor-tag", 0],
  ["\\anchor-tag-ref", 0],
  ["\\footnote", 1],
  ["\\qed", 0],
  ["\\cite", 1],
  ["\\bibliography", 1],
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
    .replace(/~|---?|``|''|[?!]`/g, (sign) => printed[sign] as string)
    .replace(/`([^`']+)'/g, "‘$1’");
}
