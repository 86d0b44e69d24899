// What the commands of well-known classes and packages print, for those whose words people go on writing
// with: talks, sheets of exercises, curricula, the first page of a paper. Each list counts for texts that
// have what stands before it.
import type { NamedMacro } from "../latexMacros.ts";
import { programCode } from "../programCode.ts";
import { findAuthorNotes, journalMacros } from "./journalMacros.ts";
import {
  commands,
  type Entries,
  environments,
  paragraph,
  titled,
  toMacros,
} from "./macroEntries.ts";

/**
 * Holds tables of commands and environments with what they print, and chooses those that suit a
 * text. The tables whose condition the text meets become macros, and behind them come the ones
 * drawn from the text itself: author notes, the date, paired delimiters and boxed theorems. The
 * helpers for titles, points, derivatives and lists of references write the LaTeX that the entries
 * give back. Apart from the tables, the steps of a talk are blanked in the source text without
 * changing its length.
 */
const slideTitle = (title: string): string => title && paragraph(`{\\large\\bfseries ${title}}`);
/**
 * An empty value stays empty, so a question without points gets no brackets, while "5" gives "
 * (5)".
 */
const points = (given: string): string => given && ` (${given})`;

const ordinal = new Intl.PluralRules("en", { type: "ordinal" });
/**
 * Has an entry for each category that plural rules can name, so a lookup finds an ending: 22 is
 * "two" and gives "22nd", 11 is "other" and gives "11th".
 */
const ordinals = { zero: "th", one: "st", two: "nd", few: "rd", many: "th", other: "th" };

/** Of each name the last one in this order counts. */
const lists: readonly (readonly [condition: RegExp | undefined, entries: Entries])[] = [
  [
    undefined,
    {
      // Names in manuals
      cs: ["m", "\\texttt{\\textbackslash #1}"],
      marg: ["m", "\\texttt{\\{}\\meta{#1}\\texttt{\\}}"],
      meta: ["m", "\\textlangle{}\\textit{#1}\\textrangle{}"],
      oarg: ["m", "\\texttt{[}\\meta{#1}\\texttt{]}"],
      // Papers
      doi: ["m", "\\href{https://doi.org/#1}{doi:#1}"],
      MR: ["m", "MR #1"],
      bysame: "\\textemdash\\textemdash\\textemdash",
      cprime: "'",
      ...environments("acknowledgments acknowledgements acknowledgment acknowledgement acks", [
        "",
        titled("Acknowledgments"),
      ]),
      ...environments("keywords keyword IEEEkeywords", "\\par \\textbf{Keywords:} "),
      ...environments("threeparttable ruledtabular widetext adjustwidth", ""),
      keywords: [
        "m",
        (words = "") =>
          paragraph(`\\textbf{Keywords:} ${words.replace(/\s*\\and(?![a-z])\s*/g, ", ")}`),
      ],
      pacs: ["om", (kind, codes) => paragraph(`\\textbf{${kind || "PACS"}:} ${codes}`)],
      subjclass: ["om", paragraph("\\textbf{MSC:} #2")],
      ...{ appendixname: "Appendix", bibname: "Bibliography", contentsname: "Contents" },
      ...{ figurename: "Figure", refname: "References", tablename: "Table" },
      EUR: ["m", "#1\\,€"],
      // Notes beside the text, and links within it
      ...commands("marginpar marginnote sidenote", ["om", "\\footnote{#2}"]),
      footnotemark: ["o", ""],
      footnotetext: ["om", "\\footnote{#2}"],
      hyperlink: ["mm", "#2"],
      hyperref: ["om", "#2"],
      ...environments("list", ["mm", "\\begin{itemize}"], "\\end{itemize}"),
      ...environments("appendices pairs Leftside Rightside", "\\par "),
      acknowledgments: titled("Acknowledgments"),
      dedication: ["m", paragraph("\\textit{#1}")],
      rightline: ["m", "\\begin{flushright}#1\\end{flushright}"],
      nth: ["m", (number = "") => number + ordinals[ordinal.select(Number(number))]],
      textsmaller: ["om", "{\\small #2}"],
      vref: ["sm", "\\ref{#2}"],
      ...commands("cref Cref", ["sm", (_, labels) => splitReferences(labels)]),
      // Pictures
      plotone: ["m", "\\includegraphics{#1}"],
      plottwo: ["mm", "\\includegraphics{#1}\\includegraphics{#2}"],
      // Critical editions
      ...commands("pstart pend", "\\par "),
      ...commands("beginnumbering endnumbering", ""),
      ...commands("Afootnote Bfootnote footnoteA footnoteB", ["m", "\\footnote{#1}"]),
      edtext: ["mm", "#1#2"],
      epigraph: ["mm", "\\begin{flushright}\\textit{#1}\\par #2\\end{flushright}"],
      ...environments(
        "tcolorbox mdframed",
        [
          "o",
          (options) => {
            // A title in braces may contain commas, while a plain one ends at the next comma:
            // "title={A, B},colback=red" gives "A, B".
            const [, braced, plain] =
              /title\s*=\s*(?:\{([^{}]*)\}|([^,]*))/.exec(options ?? "") ?? [];
            const title = braced ?? plain;
            // The brace that opens here is closed by the "}" that the end of the environment
            // prints, so the two have to change together. Without a title, the box begins directly
            // with its content.
            return `\\boxedcontainer{${title ? `\\textbf{${title}}\\par ` : ""}`;
          },
        ],
        "}",
      ),
    },
  ],
  ...journalMacros,
  [
    /\{beamer\}|\\begin\s*\{frame\}/,
    {
      "begin{frame}": [
        "ogg",
        (_, title = "", subtitle = "") =>
          `\\par ${slideTitle(title)}${subtitle && paragraph(`\\textit{${subtitle}}`)}`,
      ],
      "end{frame}": "\\par ",
      frame: ["o", "\\par "],
      frametitle: ["om", (_, title = "") => slideTitle(title)],
      framesubtitle: ["m", paragraph("\\textit{#1}")],
      ...environments("block alertblock exampleblock", ["g", (title = "") => titled(title)]),
      ...environments("columns", ["o", "\\par "]),
      ...environments("column", ["om", "\\par "]),
      ...environments("beamercolorbox", ["om", "\\par "]),
      column: ["om", "\\par "],
      alert: ["m", "\\textcolor{red}{#1}"],
      alt: ["mm", "#1"],
      structure: ["m", "\\textbf{#1}"],
      ...commands("only onslide uncover visible invisible", ["g", "#1"]),
      ...commands("pause framebreak", ["o", ""]),
      ...commands("transboxin transboxout transdissolve transfade transglitter transwipe", [
        "o",
        "",
      ]),
      note: ["om", ""],
      inst: ["m", "\\textsuperscript{#1}"],
      ...commands("beamerbutton beamergotobutton beamerreturnbutton", ["m", "#1"]),
      ...commands("setbeamertemplate setbeamercolor setbeamerfont", ["mog", ""]),
      ...commands("beamertemplatebookbibitems beamertemplatearticlebibitems", ""),
      usebeamerfont: ["sm", ""],
      usebeamercolor: ["om", ""],
    },
  ],
  [
    /\{(?:powerdot|prosper)\}/,
    {
      ...environments("slide wideslide", ["og", (_, title = "") => slideTitle(title)]),
      pause: ["o", ""],
    },
  ],
  [
    /\{exam\}|\\begin\s*\{questions\}/,
    {
      ...environments("questions parts subparts choices", "\\begin{enumerate}", "\\end{enumerate}"),
      ...environments("checkboxes oneparchoices", "\\begin{itemize}", "\\end{itemize}"),
      ...environments("solution", ["o", "\\par \\textbf{Solution:} "]),
      ...commands("question part subpart", ["o", (given = "") => `\\item ${points(given)} `]),
      ...commands("choice CorrectChoice", "\\item "),
      titledquestion: ["mo", (title, given = "") => `\\item \\textbf{${title}}${points(given)} `],
      fillin: ["oo", "\\underline{\\hspace{2cm}}"],
    },
  ],
  [
    /\{moderncv\}/,
    {
      cventry: [
        "mmmmmm",
        (years, title, ...others) => {
          // The last of the six arguments is the description. It has to be taken off before the
          // rest are joined, or it would be printed as part of the place as well.
          const text = others.pop() ?? "";
          // Empty parts are left out, so that they leave no stray commas: "Company", "" and
          // "Grade" give "Company, Grade".
          const place = others.filter((part) => part.trim()).join(", ");
          return (
            paragraph(`${years}\\quad \\textbf{${title}}${place && `, ${place}`}`) + paragraph(text)
          );
        },
      ],
      cvitem: ["omm", paragraph("#2\\quad #3")],
      cvitemwithcomment: ["ommm", paragraph("#2\\quad \\textbf{#3}\\quad \\textit{#4}")],
      cvdoubleitem: ["ommmm", paragraph("#2\\quad #3") + paragraph("#4\\quad #5")],
      cvlistitem: ["om", paragraph("• #2")],
      cvlistdoubleitem: ["omm", paragraph("• #2") + paragraph("• #3")],
    },
  ],
  [
    /[{,]\s*physics\s*[,}]|\\p?dv\s*(?:\[\w+\])?\s*\{/,
    {
      dv: ["somg", (_, order = "", of = "", by = "") => derive("d", order, by && of, [by || of])],
      pdv: [
        "somgg",
        (_, order = "", of = "", by = "", second = "") =>
          derive("\\partial ", order || (second && "2"), by && of, [by || of, second]),
      ],
      dd: ["om", (power, name) => `\\mathrm{d}${power && `^{${power}}`}${name}`],
      ...commands("expval ev", ["mg", (of, by) => (by ? undefined : `\\langle ${of}\\rangle `)]),
      grad: "\\nabla ",
      curl: "\\nabla \\times ",
      vb: ["sm", "\\boldsymbol{#2}"],
      va: ["sm", "\\vec{\\boldsymbol{#2}}"],
    },
  ],
  [
    /french|francais/,
    {
      ier: "\\textsuperscript{er}",
      iere: "\\textsuperscript{re}",
      ieme: "\\textsuperscript{e}",
      no: "n\\textsuperscript{o}",
      No: "N\\textsuperscript{o}",
    },
  ],
  [
    /spanish|polski|russian|ukrainian/,
    Object.fromEntries(
      "sen tg ctg cotg senh tgh arcsen arctg arcctg"
        .split(" ")
        .map((name) => [name, `\\operatorname{${name}}`]),
    ),
  ],
];

/**
 * Writes a derivative as a fraction. For "\pdv[2]{f}{x}" it gets the order "2", "f" and the name
 * "x", and gives "\frac{\partial^{2} f}{\partial x^{2}}". With one argument, as in "\pdv{x}", the
 * caller passes that as the name and leaves the function empty, so nothing stands behind the upper
 * sign.
 */
function derive(sign: string, order: string, of: string, by: readonly string[]): string {
  const power = order && `^{${order}}`;
  const below = by.filter(Boolean).map((name) => `${sign}${name}`);
  // The order stands below only with a single name. "\pdv{f}{x}{y}" has the order 2 above, but its
  // two names below already show it: "\partial x \partial y".
  const behind = below.length > 1 ? "" : power;
  return `\\frac{${sign.trim()}${power}${of && ` ${of}`}}{${below.join(" ")}${behind}}`;
}

/** By the names of the package for languages. */
const languages: Readonly<Record<string, string>> = {
  ...{ french: "fr", german: "de", italian: "it", ngerman: "de", portuguese: "pt", spanish: "es" },
};

function writeToday(text: string): string {
  // Where several languages are given, the last one is the main one for babel: "[english,french]"
  // gives "french". Without options the name is empty, and a name that the table lacks falls back
  // to English.
  const name = /\[([^\]]{0,200})\]\s*\{babel\}/.exec(text)?.[1]?.split(",").at(-1)?.trim() ?? "";
  // This is the day on which the text is read, not one that is stored with it.
  return new Date().toLocaleDateString(languages[name] ?? "en", { dateStyle: "long" });
}

/** "\DeclarePairedDelimiter{\abs}{\lvert}{\rvert}" */
const pairs =
  /\\DeclarePairedDelimiter\s*\{?\s*\\([a-zA-Z]+)\s*\}?\s*\{((?:\\.|[^{}\\])*)\}\s*\{((?:\\.|[^{}\\])*)\}/g;
/** Theorems in coloured boxes have a name and a label in braces. */
const boxedTheorems =
  /\\newtcbtheorem\s*(?:\[[^\]]{0,500}\]\s*)?\{([^{}]*)\}\s*\{[^{}]*\}\s*\{(?:[^{}]|\{[^{}]*\}){0,1000}\}\s*\{([^{}]*)\}/g;

/**
 * A declared pair takes a star, an option and its content, so the content is "#3", and "\abs{x}",
 * "\abs*{x}" and "\abs[\big]{x}" read alike. The blanks behind both delimiters matter: without
 * them, "\lvert" and a following "x" would run together into another command name. The date is
 * written once for a text, so each "\today" in it says the same.
 */
const findDeclared = (text: string): readonly NamedMacro[] => [
  ...findAuthorNotes(text),
  ["today", { meaning: writeToday(text) }],
  ...Array.from(
    text.matchAll(pairs),
    ([, name = "", left, right]): NamedMacro => [
      name,
      { parameters: "som", meaning: `\\left${left} #3\\right${right} ` },
    ],
  ),
  ...Array.from(
    text.matchAll(boxedTheorems),
    ([, name = "", prefix]): NamedMacro => [
      `begin{${name}}`,
      {
        parameters: "omm",
        isAlias: true,
        // Moves the two groups to where an ordinary theorem has them. With the prefix "th",
        // "\begin{theo}{Name}{key}" becomes "\begin{theo}[Name]\label{th:key}". An empty title or
        // label leaves its part out, and the option is dropped.
        meaning: (_, title = "", label = "") =>
          `\\begin{${name}}${title && `[${title}]`}${label && `\\label{${prefix}:${label}}`}`,
      },
    ],
  ),
];

/**
 * A table without a condition counts for every text. The conditions written above have no "g"
 * flag, so testing them keeps no position from one text to the next; one with that flag could miss
 * a match. What the text declares itself comes last, behind table entries of the same name.
 */
export const findClassMacros = (text: string): readonly NamedMacro[] => [
  ...lists
    .filter(([condition]) => condition?.test(text) ?? true)
    .flatMap(([, entries]) => toMacros(entries)),
  ...findDeclared(text),
];

/** Several in one. */
export function splitReferences(labels = ""): string | undefined {
  // "a, b,c" becomes "\cref{a}, \cref{b} and \cref{c}". Blanks around a label are trimmed.
  const named = labels.split(",").map((label) => `\\cref{${label.trim()}}`);
  const last = named.pop();
  // A single label gives undefined, because the result would otherwise be the same "\cref" again.
  return named.length > 0 ? `${named.join(", ")} and ${last}` : undefined;
}

/**
 * The first part is a command, or the beginning of an environment with its option, and the second
 * is the steps directly behind it, as in "\item<2->" or "\begin{itemize}[<+->]". A "<" that
 * follows a blank or an ordinary word isn't taken, so comparisons written that way stay. The two
 * parts are caught separately because the first is put back and the second becomes as many blanks
 * as it had characters, four for "<2->".
 */
const overlay =
  /(\\(?:begin\s*\{[^{}\n]*\}(?:\[[^\]\n]{0,200}\])?|[a-zA-Z]+\*?))(<(?:[-\d+.,|:@]|[a-z]{3,12})+>|\[<[-\d+.]+>\])/g;

/** Which steps of a talk show something, as blanks: all of it is read, and lines keep their places. */
export const withoutOverlays = (text: string): string =>
  /\{beamer\}|\\begin\s*\{frame\}/.test(text)
    ? programCode.changeOthers(text, (prose) =>
        prose
          .replace(overlay, (_, before: string, steps: string) => before + " ".repeat(steps.length))
          .replace(/\\titlepage(?![a-zA-Z])/g, "\\maketitle"),
      )
    : text.replace(/\\makecvtitle(?![a-zA-Z])/g, "\\maketitle  ");
