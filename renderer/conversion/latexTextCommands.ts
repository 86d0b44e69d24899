// What the reader of paragraphs knows by name.
import type { BlockStyle } from "../model/types.ts";

/** Composites of text that LaTeX has under another name. */
export const textCommands = new Map([
  ["\\boxed", "\\inline-boxed"],
  ["\\fbox", "\\inline-boxed"],
  ["\\boxedcontainer", "\\boxed-container"],
  ["\\textsuperscript", "\\super-script"],
  ["\\textsubscript", "\\sub-script"],
  ["\\tableofcontents", "\\table-of-content"],
  ["\\newpage", "\\page-break"],
  ["\\clearpage", "\\page-break"],
  ["\\cleardoublepage", "\\page-break"],
  ["\\pagebreak", "\\page-break"],
]);

export const aligns = { center: "center", flushright: "right", flushleft: "left" } as const;
export const lists = { itemize: "unorder", description: "unorder", enumerate: "order" } as const;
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
  "\\ttfamily": { fontName: "pcr" },
  "\\sffamily": { fontName: "helvet" },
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

/** Commands that only say where things stand on paper, by the number of their arguments. */
export const layoutCommands = new Map<string, number>([
  ...String.raw`\smallskip \medskip \bigskip \hfill \vfill \hfil \vfil \null \protect \frenchspacing
    \raggedright \raggedleft \sloppy \indent \normalfont \rmfamily \mdseries \upshape \appendix
    \frontmatter \mainmatter \backmatter \makeatletter \makeatother \leavevmode \ignorespaces`
    .split(/\s+/)
    .map((name): [string, number] => [name, 0]),
  ...String.raw`\vspace \vskip \pagestyle \thispagestyle \bibliographystyle \pagenumbering \phantom
    \hphantom \vphantom \title \author \date \index \nocite \graphicspath`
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
};

export const toPrinted = (text: string): string =>
  text.replace(/~|---?|``|''/g, (sign) => printed[sign] as string).replace(/`([^`']+)'/g, "‘$1’");
