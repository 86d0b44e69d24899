/*
 * Derives two short texts from a CSL object: a line for people to read and a citation key. Both
 * take names and year from the same helpers, which give an empty list or an empty string when the
 * fields are missing. The key may already be in use; parseItems has it made free.
 */
import type { CslName, CslObject } from "../../model/records/citationRecords.ts";
import { authorNames } from "./authorNames.ts";

const mostNames = 3;

/** What people know a work by: its authors, the year and the title. */
export const itemTitles = {
  toLine(item: CslObject): string {
    const names = getNames(item);
    const shown = names.filter((name) => !authorNames.isOthers(name)).slice(0, mostNames);
    const written = shown.map(writeName).join("; ");
    // Four authors give three names and "et al."; so does a shorter list with an "others" entry,
    // which is counted but not shown.
    const authors = names.length > shown.length ? `${written} et al.` : written;
    const year = getYear(item);
    const title = String(item.title ?? "").replace(/<[^<>]*>/g, "");
    const origin = [authors, year && `(${year})`].filter(Boolean).join(" ");
    return [origin, title].filter(Boolean).join(": ");
  },

  /** As people name their entries: "lee2001". LaTeX wants plain letters. */
  toKey(item: CslObject): string {
    const { family, literal } = getNames(item)[0] ?? {};
    // The first text with plain letters wins: "Müller" gives "muller", while a name in Chinese
    // characters gives nothing and leaves it to the title.
    const words = [family, literal, item.title].map((text) => toPlainLetters(String(text ?? "")));
    return (words.find(Boolean) ?? "work") + getYear(item);
  },
};

function getNames({ author, editor }: CslObject): readonly CslName[] {
  const names = author ?? editor;
  return Array.isArray(names) ? names : [];
}

function writeName({ family, given, literal, ...name }: CslName): string {
  const last = [name["non-dropping-particle"], family].filter(Boolean).join(" ");
  return literal ?? [last, given].filter(Boolean).join(", ");
}

function getYear({ issued }: CslObject): string {
  const { "date-parts": parts, literal } = (issued ?? {}) as {
    readonly "date-parts"?: readonly (readonly (number | string)[])[];
    readonly literal?: string;
  };
  return String(parts?.[0]?.[0] ?? literal ?? "");
}

const toPlainLetters = (text: string): string =>
  (/[a-z]+/.exec(
    text
      .normalize("NFD")
      .replace(/[\p{M}'’-]/gu, "")
      .toLowerCase(),
  ) ?? [""])[0];
