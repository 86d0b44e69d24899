/*
 * Counts the equation tags on the rendered page and writes the texts into tags and references.
 * runTags puts the tags in reading order, gives each its number and returns the texts by tag id;
 * runTagRefs then looks up each reference through a function given to it, so it has to run after
 * the tags. The count lives only within one run, so each run starts from 1 and covers the whole
 * root.
 */
import type { ViewElement } from "../../editor-view/types.ts";
import { tagInfoVisibility } from "../../model/records/tagInfoVisibility.ts";
import type { MathTagsSettings, PageSettings, TagInfo } from "../../model/records/types.ts";
import { countTemplate } from "./countTemplate.ts";
import { SectionNumbers, type SectionPrefixLevel } from "./SectionNumbers.ts";

/** A tag on the page. */
export interface NumberedTag {
  getTagInfo(): TagInfo | undefined;
  setResolved(text: string): void;
  forceRefresh(): void;
}

/** A reference on the page. */
interface TagReference {
  getModel(): { readonly refTagId?: string | undefined };
  setResolved(text: string): void;
  setUnresolved(): void;
  forceRefresh(): void;
}

type NumberingType = NonNullable<MathTagsSettings["autoNumberingType"]>;

/**
 * How deep the section number before an equation goes. With undefined no section numbers are
 * gathered and the count runs through the document.
 */
const levels: Readonly<Record<NumberingType, SectionPrefixLevel | undefined>> = {
  normal: undefined,
  section1: 1,
  section2: 2,
  section3: 3,
};

/** Numbers the equations of a rendered document in the order in which they are read. */
export const lineTagNumbering = {
  /** Returns what each tag shows, by its id. */
  runTags(
    root: HTMLElement,
    settings: PageSettings,
    numberingType: NumberingType = "normal",
  ): ReadonlyMap<string, string> {
    const texts = new Map<string, string>();
    const level = levels[numberingType];
    const sections = level && new SectionNumbers(root, settings.pageSection);
    let prefix = "";
    let next = 1;
    for (const element of lineTagNumbering.gatherTagsInOrder(root)) {
      const tag = (element as ViewElement<NumberedTag>).componentInstance;
      const tagInfo = tag?.getTagInfo();
      // Tags that aren't shown use up no number and are missing from the result, so references to
      // them find no text.
      if (!tag || !tagInfo || !tagInfoVisibility.shouldShowTagInfoBy(tagInfo)) continue;
      if (sections) {
        const current = sections.getPrefix(element, level);
        // Another prefix means another section, where counting starts again at 1.
        if (current !== prefix) next = 1;
        prefix = current;
      }
      const { resetNumber = 1, tagId, tagName = "", type } = tagInfo;
      // With next at 2, a "custom" tag shows 2 and leaves next alone, so the "auto" tag behind it
      // is 2 as well. A "reset" to 5 then shows 5 and sets next to 6, and a "custom-in" shows 6
      // and sets it to 7.
      const shown = type === "reset" ? resetNumber : next;
      // The number that a custom tag shows can be left to the equation behind it.
      if (type === "auto" || type === "reset" || type === "custom-in") next = shown + 1;
      // Holds the prefix too, so a custom name that contains the count shows the section along
      // with it.
      const count = `${prefix}${shown}`;
      const isPlain = type === "auto" || type === "reset";
      const text = `(${isPlain ? count : countTemplate.resolve(tagName, count)})`;
      // A tag without an id is numbered and drawn like the others, but no reference can find it.
      if (tagId) texts.set(tagId, text);
      tag.setResolved(text);
    }
    return texts;
  },

  runTagRefs(root: HTMLElement, findText: (tagId?: string) => string | undefined): void {
    for (const reference of findReferences(root)) {
      const text = findText(reference.getModel().refTagId);
      // Tests for undefined alone, so an empty text would still count as resolved.
      if (text === undefined) reference.setUnresolved();
      else reference.setResolved(text);
    }
  },

  /** Down the page; aligned equations that count by columns go down each column. */
  gatherTagsInOrder(root: HTMLElement): readonly HTMLElement[] {
    // querySelectorAll gives document order, which is row by row in a grid. The grouping below
    // only has to correct that for grids counted by columns.
    const tags = Array.from(root.querySelectorAll<HTMLElement>("ref-tag.line-tag"));
    const ordered: (readonly HTMLElement[])[] = [];
    let group: HTMLElement[] = [];
    let groupId: string | undefined;
    for (const tag of tags) {
      const id = getCell(tag)?.dataset.tagGroupId;
      // A group is an unbroken run of tags with the same id. A tag without an id stands alone, and
      // the same id after an interruption opens a new group.
      if (!id || id !== groupId) {
        group = [];
        ordered.push(group);
      }
      group.push(tag);
      groupId = id;
    }
    // Sorting happens inside each group, so the groups keep their places on the page.
    return ordered.flatMap((entries) =>
      entries.length > 1 ? entries.toSorted(compareCells) : entries,
    );
  },

  /** Draws them anew for another style. */
  forceUpdateAllTagRefs(root: HTMLElement): void {
    for (const reference of findReferences(root)) reference.forceRefresh();
    for (const tag of root.querySelectorAll<ViewElement<NumberedTag>>("ref-tag.line-tag")) {
      tag.componentInstance?.forceRefresh();
    }
  },
};

function findReferences(root: HTMLElement): TagReference[] {
  return Array.from(root.querySelectorAll("tag-ref-name.tag-ref-name")).flatMap((name) => {
    // The view belongs to the direct parent of the name element. Where no component is mounted
    // there, the empty array makes flatMap leave the reference out.
    const parent = name.parentElement as ViewElement<TagReference> | null;
    return parent?.componentInstance ?? [];
  });
}

const getCell = (tag: HTMLElement): HTMLElement | null =>
  tag.closest<HTMLElement>(".tag-direction-vertical");

/**
 * Column first, and the row decides where the columns are equal. Cells met as (row 0, column 0),
 * (0, 1), (1, 0) become (0, 0), (1, 0), (0, 1). Data attributes are strings, and Number makes 10
 * follow 9.
 */
function compareCells(a: HTMLElement, b: HTMLElement): number {
  const [first, second] = [getCell(a)?.dataset, getCell(b)?.dataset];
  return (
    Number(first?.cindex) - Number(second?.cindex) || Number(first?.rindex) - Number(second?.rindex)
  );
}
