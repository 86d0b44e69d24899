import type { CslName, CslObject } from "../../model/records/citationRecords.ts";

/** A character that no text has. */
const mark = "\ue0a0";
/** In front of it stands what joins the last name to the others: "," or "&" or ", and". */
const and = String.raw`(?:&#?\w+;|\p{L}+)`;
const joined = new RegExp(`(?:([,;]) (?:${and} )?| ${and} )${mark}\\.?`, "gu");

/** Unseen. The processor takes a name with it for one of a script with blanks. */
const spaced = "\u202c";
/** It knows these itself. */
const knownScripts =
  /[\p{sc=Latn}\p{sc=Grek}\p{sc=Cyrl}\p{sc=Hebr}\p{sc=Arab}\p{sc=Thai}\p{sc=Han}\p{sc=Hira}\p{sc=Kana}\p{sc=Hang}\p{sc=Bopo}]/u;

/** What the processor would take for other names than they are. */
export const authorNames = {
  /** "and others", with which BibTeX ends a list of authors, and some people "and et al." */
  isOthers: (name: CslName): boolean =>
    /^(?:others|et al\.?)$/.test(
      [name.given, name["non-dropping-particle"], name.family].filter(Boolean).join(" "),
    ),

  /** For the processor, whose output `write` has to see. */
  markIn: (item: CslObject): CslObject =>
    Object.fromEntries(
      Object.entries(item).map(([field, value]) => [
        field,
        Array.isArray(value) ? value.map(markName) : value,
      ]),
    ),

  write: (html: string): string =>
    html.replace(joined, "$1 et al.").replaceAll(mark, "others").replaceAll(spaced, ""),
};

function markName(name: CslName): CslName {
  if (authorNames.isOthers(name)) return { literal: mark };
  const { family, given } = name;
  const isUnknown = family && given && !knownScripts.test(family);
  return isUnknown ? { ...name, family: family + spaced } : name;
}
