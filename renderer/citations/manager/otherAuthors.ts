import type { CslName, CslObject } from "../../model/records/citationRecords.ts";

/** A character that no text has. */
const mark = "\ue0a0";
/** In front of it stands what joins the last name to the others: "," or "&" or ", and". */
const and = String.raw`(?:&#?\w+;|\p{L}+)`;
const joined = new RegExp(`(?:([,;]) (?:${and} )?| ${and} )${mark}\\.?`, "gu");

/** "and others", with which BibTeX ends a list of authors. The processor would take it for a name. */
export const otherAuthors = {
  isOthers: ({ family, given }: CslName): boolean => family === "others" && !given,

  /** For the processor, whose output `write` has to see. */
  markIn: (item: CslObject): CslObject =>
    Object.fromEntries(
      Object.entries(item).map(([field, value]) => [
        field,
        Array.isArray(value) ? value.map(markName) : value,
      ]),
    ),

  write: (html: string): string => html.replace(joined, "$1 et al.").replaceAll(mark, "others"),
};

const markName = (name: CslName) => (otherAuthors.isOthers(name) ? { literal: mark } : name);
