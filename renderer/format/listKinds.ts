import { listBullets } from "../model/listBullets.ts";
import type { ListType } from "../model/types.ts";

export type ListKind = "order" | "unorder";

interface ListKindInfo {
  /** The key of the button's tooltip. */
  readonly tooltip: string;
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
    tooltip: "ordered-list",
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
    tooltip: "unordered-list",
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
