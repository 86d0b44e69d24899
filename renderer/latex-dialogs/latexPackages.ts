import { findDefinitions } from "../conversion/writing/latexSignDefinitions.ts";
import { findRareSigns, vietnameseLetter } from "../conversion/writing/latexText.ts";

/** What each exported text may use. */
const packages =
  "[T1]{fontenc} lmodern [notrig]{physics} amsmath tikz graphicx mathdots yhmath cancel " +
  "color siunitx array multirow amssymb gensymb tabularx extarrows booktabs";
const tikzLibraries = "fadings patterns shadows.blur shapes calc";

/** For pictures with tips and frames of TikZ's own. */
const editableLibraries = `${tikzLibraries} arrows.meta shapes.geometric`;

/** In tables, figures and drawings LaTeX prints the marks of footnotes only. */
const notesInFloats = [
  "\\usepackage{footnotehyper}",
  ...["tabular", "table", "figure", "tikzpicture", "adjustbox"].map(
    (environment) => `\\makesavenoteenv{${environment}}`,
  ),
].join("\n");

/** The bookmarks of headings hold plain text only. A page that ends where a link begins would write
 * its headings with the link's own "%" and "#". */
const links = String.raw`\usepackage[hidelinks]{hyperref}
\pdfstringdefDisableCommands{\let\fbox\empty\let\newline\space\let\newpage\empty
  \let\uline\empty\let\sout\empty\let\ensuremath\empty}
\AddToHook{shipout/before}{\chardef\%=37 \chardef\#=35 }`;

/** "physics" takes three signs for others. */
const corrections = String.raw`\let\div\divisionsymbol
\let\Re\real
\let\Im\imaginary`;

function declareAlphabet(name: string, font: string): string {
  return [
    `\\DeclareFontFamily{U}{${name}}{}`,
    `\\DeclareFontShape{U}{${name}}{m}{n}{<-> ${font}}{}`,
    `\\DeclareMathAlphabet{\\${name}}{U}{${name}}{m}{n}`,
  ].join("\n");
}

/** Files don't come with a copied text, which has to do without them, too. For a name without an
 * ending, TeX looks for a text, which is no picture. */
const missingFiles = String.raw`\NewDocumentCommand{\missingfile}{m}{\framebox{\ttfamily\detokenize{#1}}}
\makeatletter
\NewDocumentCommand{\ifpicture}{mmm}{%
  \IfFileExists{#1.pdf}{#2}{\IfFileExists{#1.png}{#2}{\IfFileExists{#1.jpg}{#2}{\IfFileExists{#1.jpeg}{#2}{%
  \filename@parse{#1}\ifx\filename@ext\relax#3\else\IfFileExists{#1}{#2}{#3}\fi}}}}}
\makeatother
\let\includefile\includegraphics
\RenewDocumentCommand{\includegraphics}{sO{}m}{\ifpicture{#3}{\includefile[#2]{#3}}{\missingfile{#3}}}`;
const missingTexts = String.raw`\AddToHook{begindocument/end}{\let\inputfile\input
  \RenewDocumentCommand{\input}{m}{\IfFileExists{#1}{\inputfile{#1}}{\missingfile{#1}}}
  \RenewDocumentCommand{\include}{m}{\input{#1}}}`;

/** References print the number of an item, and have to print the mark that it has instead. */
const markedItems = String.raw`\makeatletter\let\markeditem\@item
\def\@item[#1]{\if@noitemarg\else\if@nmbrlist\protected@edef\@currentlabel{#1}\fi\fi\markeditem[{#1}]}\makeatother`;

/** In a figure that was torn apart, or one of a package that isn't here. */
const looseCaptions = "\\makeatletter\\providecommand{\\@captype}{figure}\\makeatother";

/** A font that LaTeX lacks in Cyrillic is replaced by its plain letters: bold ones and headings, too. */
const writeCyrillicFont = (name: string, other: string): readonly string[] => [
  `\\DeclareFontFamily{T2A}{${name}}{}`,
  ...["m:m", "b:bx", "bx:bx"].flatMap((pair) => {
    const [series, known] = pair.split(":");
    return ["n", "it"].map(
      (shape) =>
        `\\DeclareFontShape{T2A}{${name}}{${series}}{${shape}}{<->ssub*${other}/${known}/${shape}}{}`,
    );
  }),
];

/** Its fonts have Latin letters, too, but not all of them. */
const cyrillic = [
  "\\usepackage[T1,T2A]{fontenc}",
  "\\renewcommand{\\rmdefault}{cmr}",
  "\\renewcommand{\\sfdefault}{cmss}",
  "\\renewcommand{\\ttdefault}{cmtt}",
  ...writeCyrillicFont("pcr", "cmtt"),
  ...writeCyrillicFont("ptm", "cmr"),
  ...writeCyrillicFont("helvet", "cmss"),
  ..."dh DH dj DJ ng NG th TH guilsinglleft guilsinglright quotesinglbase"
    .split(" ")
    .map((letter) => `\\DeclareTextSymbolDefault{\\${letter}}{T1}`),
].join("\n");

/** Letters with two marks, and marks that Latin fonts of LaTeX don't have. */
const vietnamese = [
  "\\usepackage[T5,T1]{fontenc}",
  "\\DeclareTextAccentDefault{\\h}{T5}",
  ...["acircumflex", "abreve", "ecircumflex", "ocircumflex", "ohorn", "uhorn"]
    .flatMap((letter) => [letter, letter.toUpperCase()])
    .map((letter) => `\\DeclareTextSymbolDefault{\\${letter}}{T5}`),
].join("\n");

/** What only some documents need, by what they hold: also LaTeX that was imported and kept. Links
 * change the commands of the packages before them. */
const others: readonly (readonly [sign: RegExp, lines: string])[] = [
  [/\\newtheorem|\\theoremstyle|\\qed|\\begin\{proof\}/, "\\usepackage{amsthm}"],
  [/\$|\\ensuremath|\\\[|\\begin\{(?:align|gather|equation|multline)/, "\\usepackage{mathtools}"],
  [/\\(?:uline|uuline|uwave|sout|xout)(?![a-zA-Z])/, "\\usepackage[normalem]{ulem}"],
  [/\\(?:makecell|thead)(?![a-zA-Z])/, "\\usepackage{makecell}"],
  [/\\(?:cell|row|column)color(?![a-zA-Z])/, "\\usepackage{colortbl}"],
  [/\\captionof(?![a-zA-Z])/, "\\usepackage{capt-of}"],
  [/\[H\]/, "\\usepackage{float}"],
  [/\\begin\{adjustbox\}|max width=/, "\\usepackage[export]{adjustbox}"],
  [/\\up(?!arrow|down|harpoon|lus|shape|silon)[a-z]/, "\\usepackage{upgreek}"],
  [/\\(?:div|Re|Im)(?![a-zA-Z])/, corrections],
  // Without that, a matrix has room for ten
  [/\\begin\{\w?matrix\}/, "\\setcounter{MaxMatrixCols}{99}"],
  [/\\mathbbm(?![a-zA-Z])/, declareAlphabet("mathbbm", "stix-mathbb")],
  [/\\mathscr(?![a-zA-Z])/, declareAlphabet("mathscr", "stix-mathscr")],
  // In front of the links, which change it
  [/\\begin\{longtable\}/, "\\usepackage{longtable}"],
  [/\\(?:href|url|nolinkurl|hyper|autoref|nameref|texorpdf|phantomsection|pdfbookmark)/, links],
  [/\\begin\{(?:schema|axdef|gendef|zed)\}/, "\\usepackage{zed-csp}"],
  [/\\begin\{tikzcd\}/, "\\usepackage{tikz-cd}"],
  [/\\begin\{CD\}/, "\\usepackage{amscd}"],
  [/\\begin\{axis\}/, "\\usepackage{pgfplots}"],
  [/\\begin\{prooftree\}|\\(?:DisplayProof|AxiomC)(?![a-zA-Z])/, "\\usepackage{bussproofs}"],
  [/\\AXC?(?![a-zA-Z])/, "\\usepackage{bussproofs}\\EnableBpAbbreviations"],
  [/\\begin\{alltt\}/, "\\usepackage{alltt}"],
  // Some have theorems of that name
  [
    /^(?![\s\S]*\\newtheorem\*?\{algorithm\})[\s\S]*\\begin\{algorithm\}/,
    "\\usepackage{algorithm}",
  ],
  [/\\State\b/, "\\usepackage{algpseudocode}"],
  [/\\STATE\b/, "\\usepackage{algorithmic}"],
  [/\\begin\{wrapfigure\}/, "\\usepackage{wrapfig}"],
  [/\\begin\{subfigure\}/, "\\usepackage{subcaption}"],
  [/\\subfloat\b/, "\\usepackage{subfig}"],
  [/\\ce\{/, "\\usepackage[version=4]{mhchem}"],
  [/\\ding\{/, "\\usepackage{pifont}"],
  [/\\lstinline(?![a-zA-Z])|\\begin\{lstlisting\}/, "\\usepackage{listings}"],
  [/\\begin\{(?:B?Verbatim)\}/, "\\usepackage{fancyvrb}"],
  [/\\cite[pt]\b/, "\\usepackage[numbers]{natbib}"],
  [/\\footnote\{/, notesInFloats],
  [/\\(?:includegraphics|input|include)(?![a-zA-Z])/, missingFiles],
  [/\\(?:input|include)(?![a-zA-Z])/, missingTexts],
  [/\\caption(?![a-zA-Z])/, looseCaptions],
  [/\\item\[[^\]\n]+\].*\\label\{/, markedItems],
  [/\\[cC]ref\{/, "\\usepackage{cleveref}"],
  [/\\fontfamily\{helvet\}/, "\\DeclareFontFamilySubstitution{T1}{helvet}{phv}"],
  [vietnameseLetter, vietnamese],
  [/\p{Script=Cyrillic}/u, cyrillic],
  [/\p{Script=Greek}/u, "\\usepackage{textalpha}"],
];

const circuit = /\\begin\{circuitikz\}|\bto\s*\[\s*(?:short|open|battery|[RCLV]\b)/;

/** Of drawings that an import kept, by what stands in them. */
const libraries: readonly (readonly [sign: RegExp, names: string])[] = [
  [/=\s*[-+\w. ]*of\b/, "positioning"],
  [/Stealth|Latex\b|Triangle|\bTo\b/, "arrows.meta"],
  [/stealth'|latex'|triangle 45|angle (?:60|90)/, "arrows"],
  [/decorat(?:e|ion)/, "decorations.pathmorphing,decorations.pathreplacing,decorations.markings"],
  [/text along path/, "decorations.text"],
  [/\b(?:initial|accepting|state)\b/, "automata"],
  [/matrix of/, "matrix"],
  [/\bfit\s*=/, "fit"],
  [/on background layer|framed|show background/, "backgrounds"],
  [/name (?:path|intersections)/, "intersections"],
  [/\bangle\s*=|\bangle (?:radius|eccentricity)/, "angles"],
  [/["']\$?[^"\n]*\$?"/, "quotes"],
  [/start chain|on chain/, "chains"],
  [/mindmap/, "mindmap"],
  [/circle through/, "through"],
  [/\bspy\b/, "spy"],
  [/single arrow|double arrow/, "shapes.arrows"],
  [/rectangle split|circle split/, "shapes.multipart"],
  [/cloud|starburst|\btape\b/, "shapes.symbols"],
  [/diamond|trapezium|ellipse|cylinder|regular polygon|isosceles triangle/, "shapes.geometric"],
  [/callout/, "shapes.callouts"],
];
const drawing =
  /\\begin\{(tikzpicture|tikzcd|circuitikz)\}[\s\S]*?\\end\{\1\}|\\tikz(?![a-zA-Z])[^;]{0,2000};/g;

/** Of drawings that were kept. Without a style of another file they only look plainer. */
const missingStyles = String.raw`\pgfkeys{/errors/unknown key/.code 2 args={\PackageWarning{tikz}{No style #1}}}`;

/** The words of a text are none of its drawings. */
function findLibraries(latex: string): readonly string[] {
  const drawings = latex.match(drawing)?.join("\n");
  if (!drawings) return [];
  const found = libraries.flatMap(([sign, names]) =>
    sign.test(drawings) ? `\\usetikzlibrary{${names}}` : [],
  );
  return circuit.test(drawings) ? [...found, "\\usepackage{circuitikz}"] : found;
}

/** A document has the font of the first of them that it holds. */
const eastAsianFonts: readonly (readonly [sign: RegExp, font: string])[] = [
  [/\p{Script=Hangul}/u, "mj"],
  [/[\p{Script=Hiragana}\p{Script=Katakana}]/u, "min"],
  [/[\p{Script=Han}\u3000-\u303f\uff00-\uffef]/u, "gbsn"],
];

/** The package takes all long signs for its own and stops at those that its fonts lack. */
function includeEastAsian(latex: string): readonly string[] {
  const font = eastAsianFonts.find(([sign]) => sign.test(latex))?.[1];
  if (!font) return [];
  return [
    "\\usepackage{CJKutf8}",
    `\\AtBeginDocument{\\let\\longsign=^^f0\\begin{CJK}{UTF8}{${font}}\\let^^f0=\\longsign}`,
    "\\AtEndDocument{\\end{CJK}}",
  ];
}

/** The lines of a preamble that a text needs. */
export function buildPackageIncludes(
  latex: string,
  editable = false,
  definitions: readonly string[] = [],
): string {
  const include = (command: string, names: string) =>
    names.split(" ").map((name) => `\\${command}${name.startsWith("[") ? name : `{${name}}`}`);
  const signs = Array.from(findRareSigns(latex), declareSign);
  const all = [latex, ...signs, ...definitions].join("\n");
  const lines = [
    ...include("usepackage", packages),
    ...include("usetikzlibrary", editable ? editableLibraries : tikzLibraries),
    ...others.flatMap(([sign, needed]) => (sign.test(all) ? needed : [])),
    ...findLibraries(latex),
    ...includeEastAsian(latex),
    ...signs,
    ...(definitions.length > 0 ? [missingStyles, ...definitions] : []),
  ];
  return `${lines.join("\n")}\n\n\n`;
}

/** A sign that nothing can stand for shows its number. */
function declareSign([sign, written]: readonly [string, string | undefined]): string {
  const code = sign.codePointAt(0)?.toString(16).toUpperCase().padStart(4, "0");
  const text = written ?? `\\framebox{\\tiny ${code}}`;
  const definitions = findDefinitions(text).values();
  return [...definitions, `\\DeclareUnicodeCharacter{${code}}{${text}}`].join("\n");
}
