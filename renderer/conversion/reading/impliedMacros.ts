// Commands that stand for something though no "\newcommand" of the text says so: those of its class, of
// letters, and lengths that it sets. Where the text defines one itself, its own meaning counts.
import { findGroupEnd } from "./latexGroups.ts";

export interface Macro {
  readonly meaning: string;
  readonly argumentCount: number;
  /** The first argument where it isn't given in brackets. */
  readonly standard?: string | undefined;
  /** The older command of that name is meant, whatever the name means now. */
  readonly isAlias?: boolean;
  /** A number may stand before it. */
  readonly isLength?: boolean;
}

type NamedMacro = readonly [name: string, macro: Macro];

/** @param text without comments and code */
export const findImpliedMacros = (text: string): readonly NamedMacro[] => [
  ...ofClasses.map(
    ([name, meaning]): NamedMacro => [
      name,
      { meaning, argumentCount: meaning.includes("#1") ? 1 : 0 },
    ],
  ),
  ...findLengths(text),
  ...findLetter(text),
];

/** What the classes of manuals have for names in them, and those of papers in their sources. */
const ofClasses = [
  ["cs", "\\texttt{\\textbackslash #1}"],
  ["meta", "\\textlangle{}\\textit{#1}\\textrangle{}"],
  ["marg", "\\texttt{\\{}\\meta{#1}\\texttt{\\}}"],
  ["oarg", "\\texttt{[}\\meta{#1}\\texttt{]}"],
  ["doi", "\\href{https://doi.org/#1}{doi:#1}"],
  ["MR", "MR #1"],
  ["bysame", "\\textemdash\\textemdash\\textemdash"],
  ["cprime", "'"],
] as const;

/** Lengths of the text's own that it sets once. Others change on the way, and drawings declare them. */
function findLengths(text: string): readonly NamedMacro[] {
  const own = new Set(
    Array.from(text.matchAll(/\\newlength\s*\{?\s*\\([a-zA-Z]+)/g), ([, name]) => name),
  );
  const changes = [
    ...text.matchAll(
      /\\(?:(set)|[a-z]+)(?:length|towidth|toheight)\s*\{?\s*\\([a-zA-Z]+)\s*\}?\s*\{([^{}]*)\}/g,
    ),
  ].filter(([, , name]) => own.has(name));
  const counts = new Map<string | undefined, number>();
  for (const [, , name] of changes) counts.set(name, (counts.get(name) ?? 0) + 1);
  return changes.flatMap(([, isSet, name = "", meaning = ""]) =>
    isSet && counts.get(name) === 1
      ? [[name, { meaning, argumentCount: 0, isLength: true }] as const]
      : [],
  );
}

/** What those of letters print around the text. */
function findLetter(text: string): readonly NamedMacro[] {
  if (!/\\begin\s*\{letter\}/.test(text)) return [];
  const find = (command: string) => {
    const found = new RegExp(`\\\\${command}\\s*\\{`).exec(text);
    const start = found ? found.index + found[0].length : 0;
    return found ? text.slice(start, findGroupEnd(text, start) ?? start) : "";
  };
  const address = find("address");
  const sender = address && `\\begin{flushright}${address}\\end{flushright}`;
  return [
    ["begin{letter}", { meaning: `${sender}#1`, argumentCount: 1 }],
    ["end{letter}", { meaning: "", argumentCount: 0 }],
    ["address", { meaning: "", argumentCount: 1 }],
    ["signature", { meaning: "", argumentCount: 1 }],
    ["opening", { meaning: "\n\n#2\n\n", argumentCount: 2, standard: "" }],
    ["closing", { meaning: `\n\n#1\n\n${find("signature")}\n\n`, argumentCount: 1 }],
    ["ps", { meaning: "\n\n", argumentCount: 0 }],
    ["cc", { meaning: "\n\ncc: #1", argumentCount: 1 }],
    ["encl", { meaning: "\n\nencl: #1", argumentCount: 1 }],
  ];
}
