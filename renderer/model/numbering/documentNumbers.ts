import type { AnchorBlock } from "../records/anchorRecords.ts";
import type { CaptionKind, CaptionResolution } from "../records/captionRecords.ts";
import { findChangedLines } from "../records/changedParts.ts";
import { theoremRules } from "../records/theoremRules.ts";
import type { EditorModel, LineModel, TagInfo } from "../records/types.ts";
import { listBullets } from "../styles/listBullets.ts";
import { mergePageSettings } from "../styles/mergePageSettings.ts";
import { CaptionCounter } from "./CaptionCounter.ts";
import { countTemplate } from "./countTemplate.ts";
import { EquationCounter, type EquationGroup } from "./EquationCounter.ts";
import { HeadingCounter, type LineNumber } from "./LineNumberingTracker.ts";
import { countAlike, findNumberedParts, type NumberedPart } from "./numberedParts.ts";
import { getSectionPrefix, type SectionPrefixLevel } from "./sectionPrefix.ts";
import { TheoremCounter } from "./TheoremCounter.ts";

/** The name and the number of a theorem as they are shown. */
interface TheoremNumber {
  readonly prefix: string;
  /** Nothing for a kind that isn't numbered. */
  readonly count: string;
}

interface CaptionNumber {
  readonly kind: CaptionKind;
  readonly resolution: CaptionResolution;
}

export interface SectionNumber {
  readonly line: LineModel;
  /** From 0 on. */
  readonly level: number;
  /** What stands before the title, such as "2.1.". */
  readonly text: string;
}

interface FootnoteNumber {
  readonly number: number;
  readonly lines: readonly LineModel[];
}

interface AnchorNumber {
  readonly settings: AnchorBlock["refSettings"];
  readonly count: number;
  /** What the anchor shows. */
  readonly text: string;
}

/**
 * What a document counts, each kind in the order in which it is read: equations by their tags and the
 * ids of these, headings by their lines, all else by the ids of its blocks.
 */
export interface DocumentNumbers {
  readonly equations: ReadonlyMap<TagInfo | string, string>;
  readonly equationGroups: ReadonlyMap<string, EquationGroup>;
  readonly theorems: ReadonlyMap<string, TheoremNumber>;
  readonly captions: ReadonlyMap<string, CaptionNumber>;
  readonly sections: ReadonlyMap<string, SectionNumber>;
  readonly footnotes: ReadonlyMap<string, FootnoteNumber>;
  readonly anchors: ReadonlyMap<string, AnchorNumber>;
  /** Only of exercises on the document's own lines. */
  readonly exercises: ReadonlyMap<string, number>;
}

/** The ids of what groups have folded away: it counts, but nothing can lead there. */
export const getFoldedParts = (document: EditorModel): ReadonlySet<string> => {
  const folded = document.lines
    .flatMap(findNumberedParts)
    .flatMap(({ id, isFolded }) => (isFolded && id ? id : []));
  return new Set(folded);
};

type NumberKey<K extends keyof DocumentNumbers> =
  DocumentNumbers[K] extends ReadonlyMap<infer Key, infer _Value> ? Key : never;
type NumberOf<K extends keyof DocumentNumbers> =
  DocumentNumbers[K] extends ReadonlyMap<infer _Key, infer Value> ? Value : never;

/** Looks for the number of a part, wherever that stands. */
export type FindNumber = <K extends keyof DocumentNumbers>(
  kind: K,
  key: NumberKey<K> | undefined,
) => NumberOf<K> | undefined;

/** @param documents for the parts of a footnote its own record, and then that of its document */
export const findNumberIn =
  (documents: readonly DocumentNumbers[]): FindNumber =>
  (kind, key) => {
    for (const numbers of documents) {
      const found = (numbers[kind] as ReadonlyMap<unknown, never>).get(key);
      if (found !== undefined) return found;
    }
    return undefined;
  };

const known = new WeakMap<EditorModel, DocumentNumbers>();
/** The document of a worksheet, by the numbers that this has of it. */
const sources = new WeakMap<DocumentNumbers, EditorModel>();

/**
 * Gives a worksheet the numbers that its document has, whatever it leaves out: every version of it has
 * the same ones, and a reference to something that was left out still says its number. They stay when
 * something in it is folded or set.
 */
export function keepNumbers(worksheet: EditorModel, document: EditorModel): EditorModel {
  known.set(worksheet, numberAsIn(document, worksheet));
  return worksheet;
}

function numberAsIn(document: EditorModel, worksheet: EditorModel): DocumentNumbers {
  const numbers = numberDocument(document);
  // They are listed below the text, so only those that it has.
  const footnotes = Array.from(count(worksheet).footnotes, ([id, note]) => {
    const { number } = numbers.footnotes.get(id) ?? note;
    return [id, { ...note, number }] as const;
  });
  const kept = { ...numbers, footnotes: new Map(footnotes) };
  sources.set(kept, document);
  return kept;
}

/**
 * All numbers of a document, from its record alone: no page has to show it. They are kept for as long
 * as the record is the same.
 * @param former a record of the same document, whose numbers are taken over where an edit between the
 * two has changed none, which is so for nearly every letter
 */
export function numberDocument(document: EditorModel, former?: EditorModel): DocumentNumbers {
  const kept = known.get(document) ?? (former && takeOver(document, former));
  const numbers = kept ?? count(document);
  known.set(document, numbers);
  return numbers;
}

function takeOver(document: EditorModel, former: EditorModel): DocumentNumbers | undefined {
  const numbers = known.get(former);
  const source = numbers && sources.get(numbers);
  if (source) return numberAsIn(source, document);
  const isSameAround =
    document.pageSettings === former.pageSettings && document.theoremInfo === former.theoremInfo;
  if (!numbers || !isSameAround) return undefined;
  const { end, formerEnd, start } = findChangedLines(document.lines, former.lines);
  const changed = document.lines.slice(start, end);
  const replaced = former.lines.slice(start, formerEnd);
  if (!countAlike(changed.flatMap(findNumberedParts), replaced.flatMap(findNumberedParts))) {
    return undefined;
  }
  if (!changed.some(isHeading) && !replaced.some(isHeading)) return numbers;
  const isRetitled =
    changed.length === replaced.length &&
    changed.every(({ id, style }, at) => id === replaced[at]?.id && style === replaced[at]?.style);
  return isRetitled ? retitle(numbers, changed) : undefined;
}

/** Somebody types in a heading: its number stays, and references may show its title. */
function retitle(numbers: DocumentNumbers, lines: readonly LineModel[]): DocumentNumbers {
  const sections = new Map(numbers.sections);
  for (const line of lines) {
    const section = sections.get(line.id);
    if (section) sections.set(line.id, { ...section, line });
  }
  return { ...numbers, sections };
}

const isHeading = ({ style }: LineModel): boolean => style?.listType === "section";

function count(document: EditorModel): DocumentNumbers {
  const { theoremInfo } = document;
  const settings = mergePageSettings(document.pageSettings);
  const counters = {
    anchors: new Map<string, number>(),
    captions: new CaptionCounter(settings),
    equations: new EquationCounter(settings.mathTags),
    headings: new HeadingCounter(),
    theorems: new TheoremCounter(theoremInfo),
  };
  const numbers = {
    equations: new Map<TagInfo | string, string>(),
    equationGroups: counters.equations.groups,
    theorems: new Map<string, TheoremNumber>(),
    captions: new Map<string, CaptionNumber>(),
    sections: new Map<string, SectionNumber>(),
    footnotes: new Map<string, FootnoteNumber>(),
    anchors: new Map<string, AnchorNumber>(),
    exercises: new Map<string, number>(),
  };
  let section: LineNumber | undefined;
  const getPrefix = (level: SectionPrefixLevel) =>
    getSectionPrefix(section, level, settings.pageSection);

  const countPart = (part: NumberedPart): void => {
    switch (part.kind) {
      case "equation": {
        const text = counters.equations.next(part.rule, getPrefix);
        numbers.equations.set(part.rule, text);
        if (part.id) numbers.equations.set(part.id, text);
        break;
      }
      case "theorem": {
        const theorem = theoremRules.getTheoremOrDefault(part.rule, theoremInfo);
        const number = counters.theorems.next(theorem, getPrefix);
        numbers.theorems.set(part.id, { prefix: theorem.name, count: number });
        break;
      }
      case "footnote":
        numbers.footnotes.set(part.id, {
          number: numbers.footnotes.size + 1,
          lines: part.rule ?? [],
        });
        break;
      case "anchor": {
        const { display = "", name = "" } = part.rule ?? {};
        const number = (counters.anchors.get(name) ?? 0) + 1;
        counters.anchors.set(name, number);
        const text = countTemplate.resolve(display, number);
        numbers.anchors.set(part.id, { settings: part.rule, count: number, text });
        break;
      }
      case "exercise":
        numbers.exercises.set(part.id, numbers.exercises.size + 1);
        break;
      default: {
        const resolution = counters.captions.next(part.kind, part.rule, getPrefix);
        numbers.captions.set(part.id, { kind: part.kind, resolution });
      }
    }
  };

  for (const line of document.lines) {
    const heading = counters.headings.next(line);
    if (heading) {
      section = heading;
      const { indentCounters, indentIndex: level } = heading;
      const text = listBullets.getSection(level, indentCounters, settings.pageSection);
      numbers.sections.set(line.id, { line, level, text });
    }
    for (const part of findNumberedParts(line)) countPart(part);
  }
  return numbers;
}
