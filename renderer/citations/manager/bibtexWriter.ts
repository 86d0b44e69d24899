import { Cite, plugins, type RawBibEntry } from "@citation-js/core";
import "@citation-js/plugin-bibtex";
import { escapeText } from "../../conversion/writing/latexText.ts";
import type { CslObject } from "../../model/records/citationRecords.ts";
import { bibtexMonths } from "./bibtexReader.ts";

// Written BibTeX has to have the very keys that citations have in LaTeX. Without this "smith-2001"
// would become "smith2001", and other items be named after their author and title. Of other scripts
// than Latin the package would write nothing.
Object.assign(plugins.config.get("@bibtex").format, {
  useIdAsLabel: true,
  checkLabel: false,
  asciiOnly: false,
});

/** Writes items as BibTeX, and in the plainer form of Bib.TXT. */
export const bibtexWriter = {
  toBibTex: (items: readonly CslObject[]): string =>
    toEntries(items.map(toTex))
      .map(({ label, properties, type }) => {
        const fields = Object.entries(properties).map(
          ([name, value]) =>
            `\t${name} = ${name === "month" ? writeMonth(value) : `{${value}}`},\n`,
        );
        return `@${type}{${label},\n${fields.join("")}}`;
      })
      .join("\n\n"),

  toBibTxt: (items: readonly CslObject[]): string =>
    toEntries(items.map(toTex)).map(writeBibTxt).join("\n\n"),

  /** For reading only: without commands. */
  toPlainText: (item: CslObject): string =>
    toEntries([mapTexts(item, (text) => text.replace(tags, "")) as CslObject])
      .map(writeBibTxt)
      .join("")
      .replace(/[{}]/g, ""),
};

function writeBibTxt({ label, properties, type }: RawBibEntry): string {
  const fields = Object.entries({ ...properties, type });
  return `[${label}]\n${fields.map(([name, value]) => `\t${name}: ${value}\n`).join("")}`;
}

/** Styles have the names of the months, each as its language wants it. */
function writeMonth(value: string | number): string {
  const [month = "", day] = String(value).split(" ");
  const name = bibtexMonths[Number(month) - 1] ?? month;
  if (!bibtexMonths.includes(name)) return `{${value}}`;
  return day ? `${name} # "~${day}"` : name;
}

/** Fields that BibTeX has under another name, or as several. */
const renamed = new Set(
  "date entrysubtype institution journaltitle location organization publisher".split(" "),
);

/** BibTeX ignores what it doesn't know: what only BibLaTeX has stands there too, and comes back. */
function toEntries(items: readonly CslObject[]): readonly RawBibEntry[] {
  // Some programs give their items a second key, which BibTeX would take.
  const named = items.map(({ "citation-key": _, ...item }) => item);
  const cite = new Cite(named, { forceType: "@else/list+object", generateGraph: false });
  const extended = cite.format("biblatex", { format: "object" });
  return cite.format("bibtex", { format: "object" }).map(({ properties, ...entry }, index) => {
    const { properties: others = {}, type = entry.type } = extended[index] ?? {};
    const more = Object.entries(others).filter(([name]) => !renamed.has(name));
    const fields = Object.entries({ ...Object.fromEntries(more), ...properties });
    const own = getOthers(named[index]);
    return {
      ...entry,
      type: getType(entry.type, type, properties),
      properties: {
        ...own,
        ...Object.fromEntries(fields.map(mendField).filter(([, text]) => text !== "")),
        ...(own.howpublished && { howpublished: own.howpublished }),
        ...getDates(named[index], others),
        ...nameThesis(named[index]),
      },
    };
  });
}

/** BibTeX knows few types, and takes others for "misc". Of the parts of books it names the wrong one. */
function getType(type: string, extended: string, { booktitle }: RawBibEntry["properties"]): string {
  if (type === "misc") return otherTypes[extended] ?? extended;
  return type === "inbook" && booktitle ? "incollection" : type;
}

/**
 * The package reads songs and figures under other names than it writes them. Of a thesis, styles
 * print the kind that the entry names, but only under this type.
 */
const otherTypes: Readonly<Record<string, string | undefined>> = {
  music: "audio",
  artwork: "image",
  thesis: "phdthesis",
};

function mendField([name, value]: readonly [string, string | number]) {
  const text = String(value);
  // A date that is no date stands in a field of its own.
  if (text === "[Online; accessed undefined]") return [name, ""];
  // Of a conference's book, which may name both.
  if (name === "organization") return ["publisher", text];
  // The package copies the address of a work into it, as it stands.
  if (name === "howpublished" && text.includes("://")) return [name, escapeText(text)];
  // "2 edition" is what BibTeX would print.
  if (name === "edition" && /^\d+$/.test(text)) return [name, toOrdinal(Number(text))];
  // The package holds capitals with braces, also those that an accent stands on.
  if (name === "title" || name === "booktitle") {
    return [name, text.replace(/(\\[^a-z]|\\[a-z])\{\{(\p{Lu})\}\}/gu, "$1{$2}")];
  }
  // Not the name of somebody.
  return [name, text.replace(/ and \{others\}$/, " and others")];
}

function toOrdinal(count: number): string {
  const isTeen = Math.floor(count / 10) % 10 === 1;
  return `${count}${(!isTeen && ["th", "st", "nd", "rd"][count % 10]) || "th"}`;
}

/** BibTeX has two kinds, and the package takes some others for them. */
function nameThesis({ genre, type }: CslObject = {}): RawBibEntry["properties"] {
  const isOther =
    type === "thesis" && !/^(?:PhD|Master's) thesis$/.test(String(genre ?? "PhD thesis"));
  return isOther ? { type: String(genre) } : {};
}

const dateFields = { issued: "year", accessed: "urldate", "event-date": "eventdate" } as const;

/** The package drops dates such as "in press", and the end of a span of years. */
function getDates(
  item: CslObject = {},
  { date }: RawBibEntry["properties"],
): RawBibEntry["properties"] {
  const literals = Object.entries(dateFields).flatMap(([name, field]) => {
    const { literal } = (item[name] ?? {}) as { readonly literal?: string };
    return literal ? [[field, literal]] : [];
  });
  return { ...Object.fromEntries(literals), ...(/\//.test(String(date)) && { date }) };
}

/** Fields that an item has no place for, as they stood in its BibTeX, and one that the package drops. */
function getOthers({ custom, PMCID }: CslObject = {}): RawBibEntry["properties"] {
  const fields = Object.entries({ ...(custom as object), ...(PMCID ? { pmcid: PMCID } : {}) });
  return Object.fromEntries(
    fields.flatMap(([name, value]) => {
      const text = String(value);
      return /^[a-z][a-z\d_-]*$/.test(name) && isBalanced(text) ? [[name, text]] : [];
    }),
  );
}

function isBalanced(tex: string): boolean {
  let depth = 0;
  for (const letter of tex) {
    if (letter === "{") depth += 1;
    else if (letter === "}") depth -= 1;
    if (depth < 0) return false;
  }
  return depth === 0;
}

const toTex = (item: CslObject): CslObject =>
  Object.fromEntries(
    Object.entries(mapTexts(item, writeTex) as CslObject).map(([name, value]) => [
      name,
      Array.isArray(value) ? value.map(protectName) : value,
    ]),
  );

/** A comma would part a name, and small words would become its "von". */
function protectName(part: unknown): unknown {
  const { family } = (typeof part === "object" && part ? part : {}) as { readonly family?: string };
  return family && /,|(?:^| )\p{Ll}.* /u.test(family)
    ? { ...(part as object), family: `{${family}}` }
    : part;
}

const tags = /(<\/?(?:i|b|sc|sup|sub|span)(?: [^<>]*)?>)/g;
/** What was read as a formula and has no signs. */
const formulas = /(\$[^$]*\\[^$]*\$)/;

function writeTex(text: string): string {
  const parts = text.split(tags);
  const markup = parts.filter((_part, index) => index % 2 === 1);
  // One that isn't closed would take the rest of the entry with it.
  if (!isPaired(markup)) return writePlainText(text).replace(/</g, "\\textless{}");
  return parts.map((part, index) => (index % 2 === 0 ? writePlainText(part) : part)).join("");
}

function isPaired(markup: readonly string[]): boolean {
  const open: string[] = [];
  return (
    markup.every((tag) => {
      const [, slash, name = ""] = /^<(\/?)(\w+)/.exec(tag) ?? [];
      return slash ? open.pop() === name : open.push(name);
    }) && open.length === 0
  );
}

const writePlainText = (text: string): string =>
  text
    .split(formulas)
    .map((part, index) =>
      index % 2 === 0 ? writeLetters(writeSigns(part)).replaceAll("\u00a0", "~") : part,
    )
    .join("");

/** Upright Greek letters need a package, which not every document has. */
const writeSigns = (text: string): string =>
  escapeText(text).replace(/\\ensuremath\{\\up([a-z]+)\}/gi, "\\ensuremath{\\$1}");

const { commands, diacritics } = plugins.config.get("@bibtex").constants;
const names = (table: Readonly<Record<string, string>>) =>
  new Map(Object.entries(table).map(([name, sign]) => [sign, name]));
const [letterNames, accentNames] = [names(commands), names(diacritics)];

/** BibTeX shortens first names by bytes, and would cut an "Ö" in two. It also counts all braces. */
function writeLetters(tex: string): string {
  return tex
    .replace(/\\([{}])/g, (_all, brace) => `\\textbrace${brace === "{" ? "left" : "right"}{}`)
    .replace(/[\u00c0-\u024f\u1e00-\u1eff]/g, (letter) => {
      const name = letterNames.get(letter);
      if (name) return `{\\${name}}`;
      const [base = "", accent = "", more] = letter.normalize("NFD");
      const accentName = more ? undefined : accentNames.get(accent);
      return accentName ? `{\\${accentName}{${base}}}` : letter;
    });
}

/** Fields that TeX takes as they stand. */
const codes = new Set(["DOI", "ISBN", "ISSN", "PMCID", "PMID", "URL", "custom", "id", "type"]);

function mapTexts(value: unknown, change: (text: string) => string): unknown {
  if (typeof value === "string") return change(value);
  if (Array.isArray(value)) return value.map((part) => mapTexts(part, change));
  if (typeof value !== "object" || !value) return value;
  return Object.fromEntries(
    Object.entries(value).map(([name, part]) => [
      name,
      codes.has(name) ? part : mapTexts(part, change),
    ]),
  );
}
