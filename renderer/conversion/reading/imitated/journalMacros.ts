// What the classes of journals print for commands of their own, most of them on the first page.
import type { NamedMacro } from "../latexMacros.ts";
import { findArguments } from "../latexTitle.ts";
import { commands, type Entries, environments, paragraph, titled } from "./macroEntries.ts";

/** Each list counts for texts that have what stands before it. */
export const journalMacros: readonly (readonly [condition: RegExp, entries: Entries])[] = [
  [
    /\{(?:acmart|elsarticle|elsart|cas-[sd]c|interact|sn-jnl)\}/,
    {
      sep: "\\unskip, ",
      MSC: ["o", "\\par \\textbf{MSC:} "],
      JEL: "\\par \\textbf{JEL:} ",
      PACS: "\\par \\textbf{PACS:} ",
      ...commands("institution department city state country postcode", ["m", "#1 "]),
      authornote: ["m", "\\footnote{#1}"],
      // For those who can't see the picture
      Description: ["om", ""],
      ccsdesc: ["om", paragraph("#2")],
      received: ["om", paragraph("Received #2")],
    },
  ],
  [
    /\{sn-jnl\}/,
    {
      ...commands("fnm sur orgdiv orgname orgaddress street city state country postcode", [
        "m",
        "#1",
      ]),
      abstract: ["m", "\\begin{abstract}#1\\end{abstract}"],
      bmhead: ["m", titled("#1")],
    },
  ],
  [
    /\{(?:IEEE|ieee)[a-zA-Z]+\}/,
    {
      IEEEauthorblockA: ["m", "\\par #1\\par "],
      ...commands("IEEEauthorblockN IEEEmembership IEEEtitleabstractindextext", ["m", "#1"]),
      IEEEauthorrefmark: ["m", "\\textsuperscript{#1}"],
      IEEEPARstart: ["mm", "#1#2"],
      ...commands("IEEEpeerreviewmaketitle IEEEoverridecommandlockouts appendices", ""),
      IEEEdisplaynontitleabstractindextext: "",
      IEEEnonumber: "\\nonumber ",
      IEEEyesnumber: "",
      ...environments("IEEEproof", "\\begin{proof}", "\\end{proof}"),
      ...environments("IEEEbiography", ["om", "\\par \\textbf{#2} "]),
      ...environments("IEEEbiographynophoto", ["m", "\\par \\textbf{#1} "]),
    },
  ],
  [
    /\{revtex4(?:-[12])?\}/,
    {
      onlinecite: ["m", "\\cite{#1}"],
      colrule: "\\hline ",
      alt: "\\lesssim ",
      agt: "\\gtrsim ",
    },
  ],
  [
    /\{llncs\}/,
    {
      email: ["m", "#1"],
      inst: ["m", "\\textsuperscript{#1}"],
      orcidID: ["m", "\\textsuperscript{[#1]}"],
      ackname: "Acknowledgments",
      ...environments("credits", ""),
    },
  ],
];

/** Footnotes of authors and titles, which are written apart from their marks. */
export function findAuthorNotes(text: string): readonly NamedMacro[] {
  // All three kinds share one map from the label in brackets to the note, so a label used twice
  // keeps the note read last, in the order of the names here. "\cortext[c]{Asks for letters}"
  // gives "c" the note "Asks for letters".
  const notes = new Map(
    ["cortext", "fntext", "tnotetext"]
      .flatMap((name) => findArguments(text, name))
      .map(({ option, text: note }) => [option, note]),
  );
  // Without notes the marks have nothing to point at, so no meaning is given to them here.
  if (notes.size === 0) return [];
  // One footnote for each label between the commas, in their order. Blanks around a label don't
  // count, and a label without a note, or with an empty one, adds nothing.
  const write = (labels = "", prefix = ""): string =>
    labels
      .split(",")
      .map((label) => notes.get(prefix + label.trim()))
      .map((note) => (note ? `\\footnote{${note}}` : ""))
      .join("");
  // These name the label in full, so "\corref{c}" becomes the footnote of "c". Wrapped in a
  // function, as a second argument would otherwise pass for the prefix.
  const marks = ["corref", "fnref", "tnoteref"].map(
    (name): NamedMacro => [name, { parameters: "m", meaning: (labels) => write(labels) }],
  );
  // These give numbers only, and the prefix completes the label: "\cormark[1,2]" looks for "cor1"
  // and "cor2".
  const numbered = [
    ["cormark", "cor"],
    ["fnmark", "fn"],
    ["tnotemark", "tn"],
  ].map(
    ([name = "", prefix]): NamedMacro => [
      name,
      { parameters: "o", meaning: (labels) => write(labels, prefix) },
    ],
  );
  // A single mark of any kind, anywhere in the text, is enough.
  const isMarked = [...marks, ...numbered].some(([name]) => text.includes(`\\${name}`));
  // With marks, the notes stand in footnotes and would be printed twice if their own commands
  // wrote them as well. Without any, each becomes a paragraph where it is given, so that its words
  // aren't lost.
  const texts = ["cortext", "fntext", "tnotetext"].map(
    (name): NamedMacro => [name, { parameters: "om", meaning: isMarked ? "" : paragraph("#2") }],
  );
  return [...marks, ...numbered, ...texts];
}
