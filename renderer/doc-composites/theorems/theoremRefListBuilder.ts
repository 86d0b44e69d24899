/*
 * Turns each drawn theorem block into an item with its id, its name and number as prefix, and the
 * beginning of its first line.
 */
import { editAreaDom } from "../../editor-view/editAreaDom.ts";
import type { ReferenceItem } from "../references/ReferenceSelectDialog.tsx";

/**
 * The dots are included: a text of 60 signs is cut to 47 and three dots, while one of exactly 50
 * stays whole.
 */
const longestText = 50;

/** The theorems of the page as it shows them, for the user to choose from. */
export const theoremRefListBuilder = {
  build: (root: HTMLElement): readonly ReferenceItem[] =>
    Array.from(root.querySelectorAll<HTMLElement>("compositeblock.theorem"), (theorem) => {
      // `:scope >` keeps to direct children, so the name of a theorem nested inside this one isn't
      // taken for its own.
      const name = theorem.querySelector<HTMLElement>(":scope > theorem-name");
      const count = theorem.querySelector(":scope > theorem-counting")?.textContent ?? "";
      const area = theorem.querySelector<HTMLElement>(":scope > editarea");
      const text = (area && editAreaDom.getFirstEditLine(area)?.textContent) ?? "";
      return {
        id: name?.dataset.theoremId ?? "",
        prefix: `${name?.textContent ?? ""} ${count}`,
        text: text.length > longestText ? `${text.slice(0, longestText - 3)}...` : text,
      };
    }),
};
