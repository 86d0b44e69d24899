// The first page of a paper. Its class prints the title, the authors and their institutes from commands that
// may stand anywhere before it.
import { findGroupEnd } from "./latexGroups.ts";
import type { NamedMacro } from "./latexMacros.ts";
import { programCode } from "./programCode.ts";

interface Argument {
  /** In brackets before it. */
  readonly option: string;
  readonly text: string;
}

const places = ["altaffiliation", "affiliation", "affil", "institute", "address", "curraddr"];

/** Of the authors. Some classes have them behind the title, and print them with it. */
const titleParts = [
  "subtitle",
  ...places,
  ...["phone", "email", "ead", "orcid", "homepage", "urladdr"],
  ...["equalcont", "collaboration", "dedicatory", "preprint", "thanks"],
];

const documentStart = /\\begin\s*\{document\}/;

/** Where the title is printed. What says only parts of it prints nothing itself. */
export function findTitle(given: string): readonly NamedMacro[] {
  const text = programCode.removeLines(given);
  const asked = text.search(/\\maketitle(?![a-zA-Z])/);
  const isAsked = asked >= 0;
  // Others print it by themselves when it stands before the document, or above the abstract
  const isAbove = isAsked
    ? /\\(?:begin\s*\{abstract\}|abstract\s*\{)/.test(text.slice(0, asked))
    : findArguments(text.slice(0, text.search(documentStart)), "title").length > 0;
  let [isBegun, isPrinted] = [false, false];
  const print = (): string | undefined => {
    if (isPrinted) return undefined;
    isPrinted = true;
    return createTitle(text);
  };
  const begin = (): string | undefined => {
    if (isBegun) return undefined;
    isBegun = true;
    return (isAbove && print()) || "";
  };
  const macros: NamedMacro[] = [
    ["begin{document}", { meaning: begin }],
    ["maketitle", { meaning: print }],
  ];
  // Without a title, these are a text by themselves
  const isPart = !isAsked && !/\\title\s*[[{]|\\begin\s*\{document\}/.test(text);
  // They stay for the reader, who leaves them out
  for (const name of isPart ? ["author", "date"] : isAsked ? [] : ["title"]) {
    macros.push([name, { meaning: () => print()?.concat(`\\${name}`) }]);
  }
  if (/\\title\s*[[{]/.test(text)) {
    for (const name of titleParts) macros.push([name, { parameters: "som", meaning: "" }]);
  }
  return macros;
}

function createTitle(text: string): string {
  const [title = "", subtitle = "", date = ""] = ["title", "subtitle", "date"].map((name) =>
    join(findArguments(text, name)),
  );
  const marks = findMarks(text);
  const authors = findArguments(text, "author").map((author) => writeMarked(author, marks));
  const isNumbered = authors.some((author) => author.includes("\\inst{"));
  const lines = [
    title && `{\\LARGE ${title}}`,
    subtitle && `{\\large ${subtitle}}`,
    (authors.join(", ") || findName(text)).replace(/\\thanks(?![a-z])/gi, "\\footnote"),
  ];
  for (const name of titleParts.slice(1)) {
    const given = findArguments(text, name)
      .map((part) => (places.includes(name) ? writePlace(part, marks, isNumbered) : part.text))
      .map((part) => (/^https?:[^\s\\{}]+$/.test(part) ? `\\url{${part}}` : part))
      // The address of an author may stand with the name
      .filter((part) => !lines.some((line) => line.includes(part)));
    const areSentences = name === "thanks";
    lines.push([...new Set(given)].join(areSentences || marks.size > 0 ? "\n\n" : ", "));
  }
  lines.push(date);
  const shown = lines
    .filter((line) => line.trim())
    .map((line) => line.replace(/\s*\\and(?![a-z])\s*/gi, ", "));
  if (shown.length === 0) return "";
  return `\\begin{center}\n${shown.join("\n\n")}\n\\end{center}\n${findSubjects(text)}`;
}

/** Those within the document are printed where they stand. */
function findSubjects(text: string): string {
  const preamble = text.slice(0, Math.max(0, text.search(documentStart)));
  const subjects = ["subjclass", "pacs", "keywords"].flatMap((name) =>
    findArguments(preamble, name).map(({ option, text: words }) =>
      option ? `\\${name}[${option}]{${words}}` : `\\${name}{${words}}`,
    ),
  );
  return subjects.join("");
}

const join = (found: readonly Argument[]): string => found.map(({ text }) => text).join(", ");

/** Which institute is whose, by the labels that the authors name: numbers, or letters in place of words. */
function findMarks(text: string): ReadonlyMap<string, string> {
  const labels = places
    .flatMap((name) => findArguments(text, name))
    .map(({ option }) => option)
    .filter(Boolean);
  const isWord = labels.some((label) => label.length > 2);
  const marks = new Map(
    labels.map((label, index) => [label, isWord ? String.fromCharCode(97 + index) : label]),
  );
  const named = findArguments(text, "author").flatMap(({ option }) => split(option));
  return named.some((label) => marks.has(label)) ? marks : new Map();
}

const split = (option: string): readonly string[] => option.split(",").map((label) => label.trim());

function writeMarked({ option, text }: Argument, marks: ReadonlyMap<string, string>): string {
  const own = split(option).flatMap((label) => marks.get(label) ?? []);
  if (own.length === 0) return text;
  // Notes have a mark of their own behind it
  const end = text.search(/\s*\\(?:corref|fnref|cormark|fnmark|thanks)(?![a-z])/);
  const notes = end < 0 ? "" : text.slice(end);
  const mark = `\\textsuperscript{${own.join(",")}${notes && ","}}`;
  return text.slice(0, text.length - notes.length) + mark + notes;
}

/** Some say by keys what its parts are. Others count all that stand in one command. */
function writePlace(
  { option, text }: Argument,
  marks: ReadonlyMap<string, string>,
  isNumbered: boolean,
): string {
  const all = text.split(/\s*\\and(?![a-z])\s*/i);
  if (isNumbered && all.length > 1 && !text.includes("\\inst{")) {
    return all.map((place, index) => `\\textsuperscript{${index + 1}}${place.trim()}`).join("\n\n");
  }
  const mark = marks.get(option);
  const parts = text
    .replace(/,?\s*\b[a-z]+\s*=\s*\{\s*\}/g, "")
    .replace(/\b(?:organization|addressline|city|postcode|state|country)\s*=\s*/g, "");
  return mark ? `\\textsuperscript{${mark}}${parts.trim()}` : parts;
}

/** Of a curriculum. */
const findName = (text: string): string =>
  /\\name\s*\{([^{}]*)\}\s*\{([^{}]*)\}/.exec(text)?.slice(1).join(" ") ?? "";

/** Some classes have one command for each author. */
export function findArguments(text: string, command: string): readonly Argument[] {
  const beginning = new RegExp(`\\\\${command}\\*?\\s*(?:\\[([^\\]]{0,500})\\]\\s*)?\\{`, "g");
  const found: Argument[] = [];
  for (let next = beginning.exec(text); next; next = beginning.exec(text)) {
    // An address may have several
    const groups: string[] = [];
    let start = beginning.lastIndex;
    do {
      const end = findGroupEnd(text, start);
      if (end === undefined) return found;
      groups.push(text.slice(start, end));
      start = end + 2;
    } while (text[start - 1] === "{");
    found.push({ option: next[1]?.trim() ?? "", text: groups.filter(Boolean).join(", ") });
    beginning.lastIndex = start - 1;
  }
  return found;
}
