/** What exported LaTeX may need; the last one has to come last. */
const packages =
  "[T1]{fontenc} lmodern [notrig]{physics} amsmath amsthm tikz graphicx mathdots yhmath cancel color siunitx " +
  "array multirow amssymb gensymb tabularx extarrows booktabs mathtools soul makecell upgreek " +
  "hyperref";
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

/** Scripts that the fonts of most documents lack, by what their letters need. */
const scripts: readonly (readonly [letters: RegExp, lines: string])[] = [
  [/\p{Script=Cyrillic}/u, "\\usepackage[T1,T2A]{fontenc}"],
  [/\p{Script=Greek}/u, "\\usepackage{textalpha}"],
  [/\p{Script=Hangul}/u, writeCjk("mj")],
  [/[\p{Script=Hiragana}\p{Script=Katakana}]/u, writeCjk("min")],
  [/\p{Script=Han}/u, writeCjk("gbsn")],
];

function writeCjk(font: string): string {
  return String.raw`\usepackage{CJKutf8}
\AtBeginDocument{\begin{CJK}{UTF8}{${font}}}
\AtEndDocument{\end{CJK}}`;
}

/** The lines of a preamble that include them. */
export function buildPackageIncludes(editable = false): string {
  const include = (command: string, names: string) =>
    names.split(" ").map((name) => `\\${command}${name.startsWith("[") ? name : `{${name}}`}`);
  const lines = [
    ...include("usepackage", packages),
    ...include("usetikzlibrary", editable ? editableLibraries : tikzLibraries),
    corrections,
  ];
  return `${lines.join("\n")}\n\n\n`;
}
