import type { ListType, PageSection, SectionLevelStyle } from "../records/types.ts";
import { romanNumerals } from "./romanNumerals.ts";

type Counters = readonly (number | undefined)[] | undefined;

/** Counted from 0. */
interface ReadMark {
  readonly marker: string;
  readonly count: number;
}

const defaultOrder: readonly string[] = ["1.", "a.", "i.", "A."];
const defaultUnOrder: readonly string[] = ["•", "–", "*", "·"];

// A marker that numbers its items holds one of these, with punctuation around it: "(a)", "I.".
const numberingMarker = /^([^\p{L}\p{N}]*)([1aAiI])([^\p{L}\p{N}]*)$/u;

/** Nobody goes further with letters. */
const firstCounts = Array.from({ length: 100 }, (_, count) => count);

/** The texts before list items and section headings, and which list types have them. */
export const listBullets = {
  defaultOrder,
  defaultUnOrder,

  /** True for lists of items, numbered or not; sections are no lists. */
  isBulletListType: (listType: ListType | undefined): boolean =>
    listType !== undefined && listType !== "none" && listType !== "section",
  isOrderListType: (listType: ListType | undefined, level: number): boolean =>
    listType === "order" || (isMarkerList(listType) && numberingMarker.test(listType[level] ?? "")),
  isUnOrderListType: (listType: ListType | undefined, level: number): boolean =>
    listType === "unorder" ||
    (isMarkerList(listType) && !numberingMarker.test(listType[level] ?? "")),

  /** A numbered list with that marker at the level. */
  numberWith: (marker: string, level: number): ListType =>
    marker === defaultOrder[level]
      ? "order"
      : defaultOrder.map((own, at) => (at === level ? marker : own)),

  getOrderNumber: (level: number, counter: number): string =>
    getMarkerText(defaultOrder[level % defaultOrder.length] ?? "1.", counter),
  getUnorderBullet: (level: number): string => defaultUnOrder[level % defaultUnOrder.length] ?? "•",
  getBuletText: (markers: readonly string[], level: number, counters: Counters): string =>
    getMarkerText(markers[level] ?? "", counters?.[level] ?? 0),
  /** What stands before the item of a list. */
  getItemText(listType: ListType | undefined, level: number, counters: Counters): string {
    if (listType === "order") return listBullets.getOrderNumber(level, counters?.[level] ?? 0);
    if (listType === "unorder") return listBullets.getUnorderBullet(level);
    return isMarkerList(listType) ? listBullets.getBuletText(listType, level, counters) : "";
  },

  /** What a written mark may count: "(i)" is the first number or the ninth letter. */
  readMark(mark: string): readonly ReadMark[] {
    const [text = ""] = /[\p{L}\p{N}]+/u.exec(mark) ?? [];
    return [..."1aAiI"].flatMap((kind) => {
      const marker = mark.replace(text, kind);
      const counts = kind === "1" ? [Number(text) - 1] : firstCounts;
      const count = counts.find((value) => value >= 0 && getNumber(kind, value) === text);
      return count !== undefined && numberingMarker.test(marker) ? [{ marker, count }] : [];
    });
  },

  /** The number of a section heading, with those of the sections around it unless switched off. */
  getSection(level: number, counters: Counters, sections: PageSection = {}): string {
    const styles = [sections.level1, sections.level2, sections.level3];
    const own = styles[level] ?? {};
    if (own.numbering === "None") return `${own.prefix ?? ""}${own.suffix ?? ""}`;
    const isNumbered = (index: number) => index === level || styles[index]?.numbering !== "None";
    const first = sections.includingUpperSection === false ? level : 0;
    const numbers: string[] = [];
    for (let index = first; index <= level; index++) {
      if (isNumbered(index)) numbers.push(getSectionNumber(styles[index], counters?.[index] ?? 0));
    }
    return `${own.prefix ?? ""}${numbers.join(".")}${own.suffix ?? "."}`;
  },
};

function isMarkerList(listType: ListType | undefined): listType is readonly string[] {
  return Array.isArray(listType);
}

function getMarkerText(marker: string, counter: number): string {
  const [, before, kind, after] = numberingMarker.exec(marker) ?? [];
  return kind ? `${before}${getNumber(kind, counter)}${after}` : marker;
}

function getSectionNumber(style: SectionLevelStyle | undefined, counter: number): string {
  return getNumber(style?.numbering ?? "1", counter);
}

function getNumber(kind: string, counter: number): string {
  const value = counter + 1;
  if (kind === "I") return romanNumerals.toRoman(value);
  if (kind === "i") return romanNumerals.toRomanLower(value);
  if (kind === "A") return toLetters(value);
  if (kind === "a") return toLetters(value).toLowerCase();
  return String(value);
}

/** A to Z, then AA, AB … */
function toLetters(value: number): string {
  let letters = "";
  for (let rest = value; rest > 0; rest = Math.floor((rest - 1) / 26)) {
    letters = String.fromCharCode(65 + ((rest - 1) % 26)) + letters;
  }
  return letters;
}
