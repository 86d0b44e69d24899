// What the reader of paragraphs knows by name.
import type { BlockStyle } from "../../model/records/types.ts";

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
  ["\\thanks", "\\footnote"],
  ["\\thepage", "\\page-number"],
]);

export const aligns = { center: "center", flushright: "right", flushleft: "left" } as const;
export const lists = {
  itemize: "unorder",
  compactitem: "unorder",
  description: "unorder",
  tablenotes: "unorder",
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
  "\\quad": "\u2003",
  "\\qquad": "\u2003\u2003",
  "\\textdegree": "°",
  "\\textcelsius": "℃",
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
  ...Object.fromEntries(
    "AmS BibTeX ConTeXt LuaLaTeX LuaTeX XeLaTeX XeTeX eTeX pdfLaTeX pdfTeX"
      .split(" ")
      .map((name) => [`\\${name}`, name]),
  ),
  "\\LaTeXe": "LaTeX2ε",
  "\\textlangle": "⟨",
  "\\textrangle": "⟩",
  "\\textcopyright": "©",
  "\\textvisiblespace": "␣",
  "\\enskip": "\u2002",
  "\\enspace": "\u2002",
  "\\-": "",
  "\\noindent": "",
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

/** Behind "\\verb" and its like: code between two equal signs or in braces. */
export const verbatim =
  /\*?(?:\[[^\]\n]{0,500}\])?(?:\{([^{}\n]*)\}|([^a-zA-Z*\s{])([^\n]{0,1000}?)\2)/y;

/** Commands that only say where things stand on paper, by the number of their arguments. */
export const layoutCommands = new Map<string, number>([
  ...String.raw`\smallskip \medskip \bigskip \vfill \hfil \vfil \null \protect \frenchspacing
    \raggedright \raggedleft \sloppy \indent \normalfont \rmfamily \mdseries \upshape \appendix
    \frontmatter \mainmatter \backmatter \makeatletter \makeatother \leavevmode \ignorespaces \unboldmath
    \qedhere \break \linebreak \nolinebreak \nopagebreak \allowbreak \nobreak \relax \strut
    \endgroup \egroup \hss \vss \hrulefill \raggedbottom \samepage \twocolumn \onecolumn
    \newblock \medbreak \bigbreak \smallbreak \obeylines \obeyspaces \phantomsection \maketitle \listfiles \RaggedRight`
    .split(/\s+/)
    .map((name): [string, number] => [name, 0]),
  ...String.raw`\vspace \pagestyle \thispagestyle \bibliographystyle \pagenumbering \phantom
    \hphantom \vphantom \title \titlerunning \author \authorrunning \date \index \nocite \graphicspath
    \hyphenation \enlargethispage \selectlanguage \typeout
    \stepcounter \refstepcounter \captionsetup \hypersetup \lstset \tikzset \sisetup \tcbset \markright
    \fontencoding \fontseries \fontshape \DeclareGraphicsExtensions \documentclass \documentstyle`
    .split(/\s+/)
    .map((name): [string, number] => [name, 1]),
  ...String.raw`\numberwithin \counterwithin \setlength \addtolength \setcounter \addtocounter \rule \settowidth \markboth
    \addtocontents \pdfbookmark`
    .split(/\s+/)
    .map((name): [string, number] => [name, 2]),
  ...["\\addcontentsline", "\\definecolor"].map((name): [string, number] => [name, 3]),
]);

/** Of commands that begin with the names of colours, places or sizes, and end with text. */
export const keyCounts = new Map([
  ["\\colorbox", 1],
  ["\\fcolorbox", 2],
  ["\\hyperlink", 1],
  ["\\hypertarget", 1],
  ["\\resizebox", 2],
]);

const amount =
  /\s*=?\s*[-+]*\s*(?:[\d.,]*\s*(?:\\[a-zA-Z]+|(?:true\s*)?(?:pt|pc|in|bp|cm|mm|dd|cc|sp|em|ex|mu)(?![a-zA-Z]))|\d+)/;
const amounts = `${amount.source}(?:\\s*(?:plus|minus)${amount.source}l*)*`;
const edges = `(?:\\s*(?:width|height|depth)${amount.source})*`;

/** Those of plain TeX, whose arguments have no braces. */
export const plainLayoutCommands = new Map<string, RegExp>([
  ...String.raw`\parindent \parskip \baselineskip \lineskip \leftskip \rightskip \hsize \vsize \hoffset
    \voffset \textwidth \textheight \topmargin \oddsidemargin \evensidemargin \tabcolsep \fboxsep
    \fboxrule \unitlength \itemsep \parsep \topsep \columnsep \arrayrulewidth \tolerance \hbadness
    \vbadness \penalty \emergencystretch \raise \lower \moveleft \moveright \overfullrule`
    .split(/\s+/)
    .map((name): [string, RegExp] => [name, new RegExp(amounts, "y")]),
  ["\\advance", new RegExp(`\\s*\\\\[a-zA-Z@]+\\s*(?:by)?${amounts}`, "y")],
  ["\\catcode", /\s*(?:`\\?[\s\S]|\d+)\s*=?\s*(?:\d+|\\active(?![a-zA-Z]))/y],
  ["\\hrule", new RegExp(edges, "y")],
  ["\\vrule", new RegExp(edges, "y")],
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
