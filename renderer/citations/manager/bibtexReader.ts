import { Cite, plugins, type RawBibEntry } from "@citation-js/core";
import "@citation-js/plugin-bibtex";
import type { CslObject } from "../../model/records/citationRecords.ts";
import { journalCommands } from "./journalCommands.ts";
import { replaceTexSigns } from "./texSigns.ts";

interface ReadEntry {
  readonly obj: CslObject;
  readonly source: string;
}

export interface UnreadEntry {
  readonly source: string;
  readonly reason: string;
}

interface BibtexReading {
  readonly entries: readonly ReadEntry[];
  readonly unread: readonly UnreadEntry[];
  /** Names for texts, which every entry may use. */
  readonly definitions: readonly string[];
}

/** Reads BibTeX and BibLaTeX. An entry that can't be read doesn't keep the others out. */
export function readBibtex(text: string): BibtexReading {
  const { definitions, sources } = splitEntries(text);
  try {
    return { definitions, entries: readEntries(definitions, sources), unread: [] };
  } catch {
    const problems = new Map([
      ...definitions.map((source) => [source, findProblem([source], [])] as const),
      ...sources.map((source) => [source, findProblem([], [source])] as const),
    ]);
    const isRight = (source: string) => problems.get(source) === undefined;
    const rightDefinitions = definitions.filter(isRight);
    return {
      definitions: rightDefinitions,
      entries: readEntries(rightDefinitions, sources.filter(isRight)),
      unread: [...problems].flatMap(([source, reason]) => (reason ? [{ source, reason }] : [])),
    };
  }
}

export const readBibtxt = (text: string): readonly CslObject[] =>
  toItems(plugins.input.data(text, "@bibtxt/text").filter(({ label }) => label));

function splitEntries(text: string) {
  const definitions: string[] = [];
  const sources: string[] = [];
  const start = /(?<![\w.])@\s*([a-z]+)\s*[{(]/gi;
  const braces = pairBraces(text);
  for (let found = start.exec(text); found; found = start.exec(text)) {
    const end = findClosing(text, start.lastIndex, braces) ?? findNextEntry(text, start.lastIndex);
    const source = text.slice(found.index, end).trim();
    const type = found[1]?.toLowerCase();
    if (type === "string") definitions.push(source);
    else if (type !== "comment" && type !== "preamble") sources.push(source);
    start.lastIndex = end;
  }
  return { definitions, sources };
}

/** The closing brace of each opening one that has any, found for all at once: a walk from each entry to
 * the end of the text would take seconds where many are never closed. */
function pairBraces(text: string): ReadonlyMap<number, number> {
  const pairs = new Map<number, number>();
  const open: number[] = [];
  for (let at = 0; at < text.length; at++) {
    if (text[at] === "{") open.push(at);
    const start = text[at] === "}" ? open.pop() : undefined;
    if (start !== undefined) pairs.set(start, at);
  }
  return pairs;
}

/** Behind the brace or parenthesis that closes an entry. */
function findClosing(
  text: string,
  start: number,
  braces: ReadonlyMap<number, number>,
): number | undefined {
  const brace = braces.get(start - 1);
  if (text[start - 1] === "{") return brace === undefined ? undefined : brace + 1;
  // An entry in parentheses may have others in its texts
  let isQuoted = false;
  for (let at = start; at < text.length; at++) {
    if (text[at] === ")" && !isQuoted) return at + 1;
    if (text[at] === '"') isQuoted = !isQuoted;
    else if (text[at] === "{") at = braces.get(at) ?? text.length;
  }
  return undefined;
}

/** The next line that begins one ends an entry that isn't closed. */
function findNextEntry(text: string, start: number): number {
  const next = text.slice(start).search(/^[ \t]*@\s*[a-z]+\s*[{(]/im);
  return next < 0 ? text.length : start + next;
}

function findProblem(definitions: readonly string[], sources: readonly string[]) {
  try {
    readEntries(definitions, sources);
    return undefined;
  } catch (error) {
    // Below that the parser shows the line, which stands in the dialog anyway.
    const [reason = ""] = (error as Error).message.split("\n");
    return reason.replace(/:$/, "");
  }
}

function readEntries(
  definitions: readonly string[],
  sources: readonly string[],
): readonly ReadEntry[] {
  const keyed = sources.map((source, index) =>
    source.replace(/^(@\s*\w+\s*[{(])\s*(?:,|(?=\w+\s*=))/, `$1${missingKey}${index},`),
  );
  const raw = plugins.input.data([...definitions, ...keyed].join("\n"), "@biblatex/text");
  return toItems(raw).map((obj, index) => ({ obj, source: sources[index] ?? "" }));
}

/** Begins the keys that the package gives to what has none. */
export const missingKey = "temp_id_";

function toItems(entries: readonly RawBibEntry[]): readonly CslObject[] {
  const options = { forceType: "@biblatex/entries+list", generateGraph: false } as const;
  const { data } = new Cite(entries.map(prepareEntry), options);
  return data.map((found, index) => {
    const item = mendAddress(found, entries[index]);
    const others = Object.entries(entries[index]?.properties ?? {})
      .map(([name, value]) => [name, String(value)] as const)
      .filter(([name, value]) => isOther(name, value, item));
    const custom = { ...(item.custom as object | undefined), ...Object.fromEntries(others) };
    const fields = Object.entries(nameThesis(item)).flatMap(([name, value]) =>
      isNobody(value) || isTitleAgain(name, item) ? [] : [[name, toValue(name, value)]],
    );
    return { ...Object.fromEntries(fields), ...(Object.keys(custom).length > 0 && { custom }) };
  });
}

/** The package encodes "%2F" again, and the address would lead nowhere. */
const mendAddress = ({ URL, ...item }: CslObject, entry: RawBibEntry | undefined): CslObject =>
  typeof URL === "string" && !String(entry?.properties.url).includes("%25")
    ? { ...item, URL: URL.replaceAll("%25", "%") }
    : { ...item, ...(URL !== undefined && { URL }) };

/** Books have it twice for the chapters that refer to them. */
const isTitleAgain = (name: string, { title, type, ...item }: CslObject): boolean =>
  name === "container-title" && type === "book" && item[name] === title;

const isNobody = (value: unknown): boolean =>
  Array.isArray(value) &&
  value.every((part) => typeof part === "object" && Object.values(part ?? {}).join("") === "");

function toValue(name: string, value: unknown): unknown {
  if (name === "edition") return String(value).replace(/^(\d+)(?:st|nd|rd|th)$/, "$1");
  // The parser takes the "and" in the name of a publisher for two of them.
  const isText = Array.isArray(value) && value.every((part) => typeof part === "string");
  return isText ? value.join(" and ") : value;
}

const { fieldTypes } = plugins.config.get("@bibtex").constants;
/** Their places depend on what else an entry has, or hold only a part of them. */
const unmapped = new Set(
  (
    "archiveprefix eid eprint eprintclass eprinttype isan ismn isrn iswc primaryclass " +
    "pubstate shortseries"
  ).split(" "),
);
/** Items have them in a form of their own. */
const changed = new RegExp(
  "^(?:abstract|author|bookauthor|editor|keywords|langid|language|note|pages|publisher|translator" +
    "|type|url|year|(?:book|event|issue|journal|main|orig|short)?(?:sub)?title|(?:event|orig|url)?date)$",
);
/** What programs note for themselves, paths of the user's machine among it. */
const privateField = /^(bdsk|date-|file$|local|owner|pdf$|timestamp)/;
/** The parser has put in what they lead to. */
const followed = /^(?:crossref|xdata)$/;

/**
 * What the item has no place for, such as the numbers of reviews, which some styles print, or the
 * number of a talk. It stays as it stands, in TeX.
 */
function isOther(name: string, value: string, item: CslObject): boolean {
  if (privateField.test(name) || followed.test(name) || journalCommands.has(value)) return false;
  if (unmapped.has(name) || !Object.hasOwn(fieldTypes, name)) return true;
  if (name === "month") return !hasMonth(item);
  return !changed.test(name) && !holds(item, replaceTexSigns(value));
}

function hasMonth({ issued }: CslObject): boolean {
  const { "date-parts": [[, month] = []] = [] } = (issued ?? {}) as {
    readonly "date-parts"?: readonly (readonly number[])[];
  };
  return month !== undefined;
}

function holds(item: CslObject, tex: string): boolean {
  const text = toLetters(tex);
  return Object.values(item).some((value) => toLetters(String(value)) === text);
}

const toLetters = (text: string): string => text.replace(/\\[a-z]+|<[^>]*>|[^\p{L}\p{N}]/giu, "");

function prepareEntry(entry: RawBibEntry): RawBibEntry {
  const fields = Object.entries(entry.properties).map(([name, value]) => {
    const isAddress = /uri|verbatim/.test(fieldTypes[name]?.[1] ?? "");
    if (typeof value === "number") return [name, value];
    const text = journalCommands.get(value.trim()) ?? value;
    return [name, isAddress ? toAddress(value) : replaceTexSigns(text)];
  });
  const properties = readMonth(addAddress(Object.fromEntries(fields)));
  // What refers to a book takes its authors, and the package stops where there are none.
  const isAnonymous = /^(?:mv)?book$/.test(entry.type) && !properties.author;
  return { ...entry, properties: isAnonymous ? { ...properties, author: "{}" } : properties };
}

/** The parser knows no "Sept.", and of "July--August" nothing. */
function readMonth(fields: RawBibEntry["properties"]): RawBibEntry["properties"] {
  const { month: text, ...others } = fields;
  const [, first = "", joint = "", last = ""] =
    /^(\w+)\.?(?:([-–/&~\s]+)(\w+)\.?)?$/.exec(String(text ?? "")) ?? [];
  const [month, end] = [toMonth(first), toMonth(last)];
  if (!last) return month ? { ...others, month: String(month) } : others;
  if (/^[~\s]+$/.test(joint)) {
    // "May 5", "5 May", and as BibTeX writes it: may # "~5"
    // Names of months have come in as "01" to "12"
    const isDayFirst = /\D|^0/.test(last) || Number(first) > 12;
    const [name, day] = isDayFirst ? [end, first] : [month, last];
    return name ? { ...others, month: `${bibtexMonths[name - 1]} ${day}` } : others;
  }
  const isSpan = month && end && /^\d{4}$/.test(String(others.year)) && !others.date;
  const toDate = (part: number) => `${others.year}-${String(part).padStart(2, "0")}`;
  return isSpan ? { ...others, date: `${toDate(month)}/${toDate(end)}` } : others;
}

const monthNames =
  "january february march april may june july august september october november december".split(
    " ",
  );
/** The names of BibTeX for texts that styles have. */
export const bibtexMonths = monthNames.map((name) => name.slice(0, 3));

/** 0 for what is none. */
function toMonth(text: string): number {
  if (/^\d+$/.test(text)) return Number(text) <= 12 ? Number(text) : 0;
  const start = text.toLowerCase();
  return start.length < 3 ? 0 : monthNames.findIndex((name) => name.startsWith(start)) + 1;
}

/** The address of a preprint is its number. */
function addAddress(fields: RawBibEntry["properties"]): RawBibEntry["properties"] {
  const { archiveprefix, eprint, eprinttype = archiveprefix, note, url } = fields;
  const [, accessed] = /^\[Online; accessed ([\d-]+)\]$/.exec(String(note)) ?? [];
  const preprint = /^arxiv$/i.test(String(eprinttype)) && eprint;
  const address = url || (preprint && `https://arxiv.org/abs/${eprint}`);
  // Older styles print an address only there, so it was written twice.
  const { howpublished, ...others } = fields;
  const isCopy = url !== undefined && toAddress(String(howpublished)) === String(url);
  return {
    ...(isCopy ? others : fields),
    ...(address && { url: address }),
    ...(accessed && { note: "", urldate: accessed }),
  };
}

/** BibLaTeX takes it as it stands, but most programs write it for BibTeX. */
const toAddress = (tex: string): string =>
  tex
    .replace(/^\s*(?:\\url\s*)?\{(.*)\}\s*$/, "$1")
    .replace(/\{?\\(?:textasciitilde|~)(?:\{\}|\s)?\}?/g, "~")
    .replace(/\{\\([#$%&_])\}|\\([#$%&_{}])/g, "$1$2");

/** The package leaves the names that BibLaTeX has for them. */
const genres: Readonly<Record<string, string | undefined>> = {
  phdthesis: "PhD thesis",
  mathesis: "Master's thesis",
  bathesis: "Bachelor's thesis",
  techreport: undefined,
};

function nameThesis({ genre, ...obj }: CslObject): CslObject {
  const name = typeof genre === "string" && Object.hasOwn(genres, genre) ? genres[genre] : genre;
  return name ? { ...obj, genre: name } : obj;
}
