/*
 * Holds the data in which the ordered and the unordered list button differ, so that one piece of
 * code can serve both. An entry gives the button's texts, the test for whether it is pressed, and
 * the markers that it offers for whole lists and for single items.
 */
import type { ListType } from "../model/records/types.ts";
import { listBullets } from "../model/styles/listBullets.ts";
import type { IconName } from "../ui/icons/icons.tsx";

/**
 * The record below is keyed by this type, so a further kind won't compile until it has an entry.
 */
export type ListKind = "order" | "unorder";

interface ListKindInfo {
  /** Of the button's icon and tooltip. */
  readonly name: IconName;
  readonly optionsTitle: string;
  /**
   * Filled with bare functions of `listBullets`, which therefore don't get that object as `this`
   * when they are called.
   */
  readonly isSelected: (listType: ListType, level: number) => boolean;
  readonly builtInMarkers: readonly string[];
  /** Markers for the four levels of a list. */
  readonly templates: readonly (readonly string[])[];
  /** Markers for single items. */
  readonly markers: readonly string[];
}

/** What the two list buttons differ in. */
export const listKinds: Readonly<Record<ListKind, ListKindInfo>> = {
  order: {
    name: "ordered-list",
    optionsTitle: "Ordered List Options",
    isSelected: listBullets.isOrderListType,
    builtInMarkers: listBullets.defaultOrder,
    templates: [
      ["1.", "a.", "i.", "A."],
      ["1)", "a)", "i)", "A)"],
      ["(1)", "(a)", "(i)", "(A)"],
      ["A.", "1.", "a.", "i."],
      ["I.", "A.", "1.", "a."],
      ["a)", "i)", "1)", "A)"],
    ],
    markers: ["1.", "a.", "i.", "A.", "I.", "1)", "a)", "i)", "(1)", "(a)", "(i)"],
  },
  unorder: {
    name: "unordered-list",
    optionsTitle: "UnOrdered List Options",
    isSelected: listBullets.isUnOrderListType,
    builtInMarkers: listBullets.defaultUnOrder,
    templates: [
      ["•", "–", "*", "·"],
      ["❖", "➢", "■", "●"],
      ["❏", "❏", "❏", "❏"],
      ["➔", "◆", "●", "○"],
      ["★", "○", "■", "●"],
      ["➢", "○", "■", "●"],
    ],
    markers: ["★", "•", "–", "*", "❖", "➢", "■", "●", "❏", "➔", "○"],
  },
};
