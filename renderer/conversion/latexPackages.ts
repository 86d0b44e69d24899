/** What exported LaTeX may need; the last one has to come last. */
const packages =
  "[T1]{fontenc} lmodern [notrig]{physics} amsmath amsthm tikz graphicx mathdots yhmath cancel color siunitx " +
  "array multirow amssymb gensymb tabularx extarrows booktabs mathtools [normalem]{ulem} makecell capt-of [export]{adjustbox} upgreek " +
  "[hidelinks]{hyperref}";
const tikzLibraries = "fadings patterns shadows.blur shapes calc";

/** For pictures with tips and frames of TikZ's own. */
const editableLibraries = `${tikzLibraries} arrows.meta shapes.geometric`;

/** "physics" takes three signs for others; LaTeX has double-struck and script capitals only. */
const corrections = String.raw`\let\div\divisionsymbol
\let\Re\real
\let\Im\imaginary
${declareAlphabet("mathbbm", "stix-mathbb")}
${declareAlphabet("mathscr", "stix-mathscr")}`;

function declareAlphabet(name: string, font: string): string {
  return [
    `\\DeclareFontFamily{U}{${name}}{}`,
    `\\DeclareFontShape{U}{${name}}{m}{n}{<-> ${font}}{}`,
    `\\DeclareMathAlphabet{\\${name}}{U}{${name}}{m}{n}`,
  ].join("\n");
}

/** The files of pictures don't come with a copied text, which has to do without them, too. */
const missingPictures = String.raw`\usepackage{xstring}
\let\includefile\includegraphics
\RenewDocumentCommand{\includegraphics}{O{}m}{\IfFileExists{#2}{\includefile[#1]{#2}}{%
  \IfBeginWith{#2}{images/image-}{\framebox{\detokenize{#2}}}{\includefile[#1]{#2}}}}`;

/** What only some documents need, by what they hold. */
const others: readonly (readonly [sign: RegExp, lines: string])[] = [
  [/\\begin\{(?:schema|axdef|gendef|zed)\}/, "\\usepackage{zed-csp}"],
  [/\{images\/image-/, missingPictures],
  [/\p{Script=Cyrillic}/u, "\\usepackage[T1,T2A]{fontenc}"],
  [/\p{Script=Greek}/u, "\\usepackage{textalpha}"],
  [/\p{Script=Hangul}/u, includeCjk("mj")],
  [/[\p{Script=Hiragana}\p{Script=Katakana}]/u, includeCjk("min")],
  [/\p{Script=Han}/u, includeCjk("gbsn")],
];

function includeCjk(font: string): string {
  return `\\usepackage{CJKutf8}
\\AtBeginDocument{\\begin{CJK}{UTF8}{${font}}}
\\AtEndDocument{\\end{CJK}}`;
}

/** The lines of a preamble that a text needs. */
export function buildPackageIncludes(latex: string, editable = false): string {
  const include = (command: string, names: string) =>
    names.split(" ").map((name) => `\\${command}${name.startsWith("[") ? name : `{${name}}`}`);
  const lines = [
    ...include("usepackage", packages),
    ...include("usetikzlibrary", editable ? editableLibraries : tikzLibraries),
    corrections,
    ...others.flatMap(([sign, needed]) => (sign.test(latex) ? needed : [])),
  ];
  return `${lines.join("\n")}\n\n\n`;
}
