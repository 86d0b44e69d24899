// Commands that stand for something though no "\newcommand" of the text says so: those of its class, of
// letters, and lengths that it sets. Where the text defines one itself, its own meaning counts.
import { findAbbreviations } from "./abbreviationMacros.ts";
import { findClassMacros } from "./classMacros.ts";
import { findGroupEnd } from "./latexGroups.ts";
import { unitMacros } from "./unitMacros.ts";

export interface Macro {
  /** Text with "#1" for the first argument. A function may say that it doesn't know this one. */
  readonly meaning: string | ((...given: readonly string[]) => string | undefined);
  /** Each by a letter: "m" must stand there, "o" may in brackets, "g" may in braces, "s" is a star. */
  readonly parameters?: string;
  /** What stands for those that aren't given, by their places. */
  readonly standards?: readonly (string | undefined)[];
  /** The older command of that name is meant, whatever the name means now. */
  readonly isAlias?: boolean;
  /** A number may stand before it. */
  readonly isLength?: boolean;
}

export type NamedMacro = readonly [name: string, macro: Macro];

/** @param text without comments and code */
export const findImpliedMacros = (text: string): readonly NamedMacro[] => [
  ...findClassMacros(text),
  ...(/\\(?:SI|si|num|ang|numprint)(?![a-zA-Z])|[{,]\s*siunitx\s*[,}]/.test(text)
    ? unitMacros
    : []),
  ...findAbbreviations(text),
  ...findLengths(text),
  ...findLetter(text),
];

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
    isSet && counts.get(name) === 1 ? [[name, { meaning, isLength: true }] as const] : [],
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
    ["begin{letter}", { meaning: `${sender}#1`, parameters: "m" }],
    ["end{letter}", { meaning: "" }],
    ["address", { meaning: "", parameters: "m" }],
    ["signature", { meaning: "", parameters: "m" }],
    ["opening", { meaning: "\n\n#2\n\n", parameters: "om" }],
    ["closing", { meaning: `\n\n#1\n\n${find("signature")}\n\n`, parameters: "m" }],
    ["ps", { meaning: "\n\n" }],
    ["cc", { meaning: "\n\ncc: #1", parameters: "m" }],
    ["encl", { meaning: "\n\nencl: #1", parameters: "m" }],
  ];
}
