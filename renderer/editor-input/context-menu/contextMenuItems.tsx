/*
 * Decides which entries the context menu offers, from the context captured for the caret or the
 * diagram selection. One function returns a flat list of keys, whose labels and icons are looked
 * up in a table; the other returns the submenus of a diagram, whole with their entries. Both build
 * their lists by spreading constant pieces in or leaving them out, so the order of the pieces is
 * the order in the menu. No state is kept between calls.
 */
import type { ReactNode } from "react";
import type { ContainerModel } from "../../editor-view/editor/ContainerModel.ts";
import type { DiagramMenuGroup } from "../../editor-view/editor/MathEditor.tsx";
import { blockKinds } from "../../model/records/blockKinds.ts";
import { Icon } from "../../ui/icons/icons.tsx";
import { toolbarIcons } from "../../ui/icons/toolbarIcons.tsx";
import type { SubMenuEntry } from "../../ui/menus/ContextSubMenuItem.tsx";
import type { ContextMenuContext } from "./contextMenuContextCapture.ts";

/**
 * This has to stand above the tables that use it, because they call the icon functions while the
 * module loads.
 */
const iconSize = { width: 16, height: 16 };

/** The entries for the place of the caret, by key. */
export const contextItems = {
  "insert-row-above": { label: "Insert Row Above" },
  "insert-row-below": { label: "Insert Row Below" },
  "insert-column-left": { label: "Insert Column on Left" },
  "insert-column-right": { label: "Insert Column on Right" },
  "delete-row": { label: "Delete Row" },
  "delete-column": { label: "Delete Column" },
  "remove-table": { label: "Delete Table" },
  "merge-cells": { label: "Merge Cells" },
  "unmerge-cells": { label: "Unmerge Cells" },
  group: { label: "Group", icon: toolbarIcons.group(iconSize) },
  ungroup: { label: "Ungroup", icon: toolbarIcons.ungroup(iconSize) },
  "to-latex": { label: "To Latex" },
  "from-latex": { label: "From Latex" },
  "copy-image": { label: "Copy Image to Clipboard" },
  "download-image": { label: "Download Image" },
} satisfies Record<string, { readonly label: string; readonly icon?: ReactNode }>;

/**
 * The keys stay literal because the table is checked with satisfies; a Record annotation would
 * widen them to string and let misspelt keys through.
 */
export type ContextItemKey = keyof typeof contextItems;
/**
 * The separator is no key of contextItems, so whoever draws the list has to tell it apart before
 * looking up a label. Its spelling is part of the type and must match wherever it is compared.
 */
type ContextItemList = readonly (ContextItemKey | "seperator")[];

interface Possibilities {
  readonly canConvertLatex: boolean;
  readonly canStoreImages: boolean;
}

/**
 * A list that isn't empty begins with a separator, which sets it off from what stands above it in
 * the menu. An empty list adds nothing, not even that line.
 */
export function listContextItems(
  context: ContextMenuContext,
  cm: ContainerModel,
  { canConvertLatex, canStoreImages }: Possibilities,
): ContextItemList {
  if (context.type === "diagram") {
    // Each case returns. A new kind of selection needs a case here too, or control would run on to
    // the symbol contexts below, which a diagram context isn't meant for.
    switch (context.selectedType) {
      case "multiple-entities":
        return ["seperator", "group"];
      case "group-entity":
        return ["seperator", "ungroup"];
      case "default":
        return ["seperator"];
    }
  }
  // Binomials get no table entries, and plot cases only those for rows, since their columns are
  // not the user's to change.
  switch (context.symbolCtx) {
    case "binom":
      return [];
    case "plot-cases":
      return ["seperator", "insert-row-above", "insert-row-below", "delete-row"];
    case "tab-cells":
      // With cells that can be merged this gives eleven entries: a separator, four insertions, a
      // separator, three removals, a separator and the merge entry. Otherwise it ends after the
      // nine before.
      return [
        ...insertions,
        ...removals,
        ...(cm.isCellsMergable() ? (["seperator", "merge-cells"] as const) : []),
      ];
    case "at-tabular-cell-controlled":
      return listCellItems(cm);
    case "image":
      return canStoreImages ? ["seperator", "copy-image", "download-image"] : [];
    case "default": {
      // The caret may stand in ordinary text inside a cell, so the surrounding grid is looked up
      // here. Without a grid, isOpen is falsy and no cell entries follow; binomials and plot cases
      // are left out because their shape is fixed or limited.
      const grid = cm.findGridAround();
      const isOpen = grid && !blockKinds.isBinom(grid) && !blockKinds.isPlotCases(grid);
      return [
        ...(canConvertLatex ? (["seperator", "to-latex", "from-latex"] as const) : []),
        ...(isOpen ? listCellItems(cm) : []),
      ];
    }
  }
}

/**
 * Shared by a controlled cell and by a caret within a cell's text. It offers to unmerge where the
 * selected cells of a table would offer to merge.
 */
const listCellItems = (cm: ContainerModel): ContextItemList => [
  ...insertions,
  ...removals,
  ...(cm.isMergedCell() ? (["seperator", "unmerge-cells"] as const) : []),
];

/**
 * The closing separator divides these from the removals, so the two lists are meant to be spread
 * one after the other.
 */
const insertions = [
  "seperator",
  "insert-row-above",
  "insert-row-below",
  "insert-column-left",
  "insert-column-right",
  "seperator",
] as const;
const removals = ["delete-row", "delete-column", "remove-table"] as const;

/**
 * An empty object among the entries has neither value nor display; it stands as a divider between
 * groups of choices.
 */
export interface DiagramSubMenu {
  readonly group: DiagramMenuGroup;
  readonly text: string;
  readonly icon?: ReactNode;
  readonly width?: number;
  readonly entries: readonly SubMenuEntry[];
}

/** @param isPointSet whether the diagram shows the point to rotate around */
export function listDiagramSubMenus(
  context: ContextMenuContext,
  isPointSet: boolean,
): readonly DiagramSubMenu[] {
  if (context.type !== "diagram") return [];
  const { allowArrange, allowRotateFlip, atLeast3EntitiesSelected, selectedType } = context;
  const areSeveral = selectedType === "multiple-entities";
  // With two shapes selected that may be arranged and rotated, this gives Arrange, Rotate, Align
  // and Combine. A third shape puts Distribute between the last two, as spacing evenly takes at
  // least three.
  return [
    ...(allowArrange ? [arrange] : []),
    ...(allowRotateFlip ? [{ ...rotate, entries: listRotations(isPointSet) }] : []),
    ...(areSeveral ? [align] : []),
    ...(atLeast3EntitiesSelected ? [distribute] : []),
    ...(areSeveral ? [combine] : []),
  ];
}

const arrange: DiagramSubMenu = {
  group: "arrange",
  text: "Arrange",
  icon: <Icon name="arrange" />,
  entries: [
    { value: "front", display: "Bring to Front" },
    { value: "forward", display: "Bring Forward" },
    { value: "backward", display: "Send Backward" },
    { value: "back", display: "Send to Back" },
  ],
};

/**
 * It has no entries of its own and so isn't a complete submenu yet; they are added for each call,
 * because some depend on the rotation point.
 */
const rotate = { group: "rotate", text: "Rotate", width: 230 } as const;

/**
 * The entry that shows the point and the two that need it are never enabled together: without a
 * point only the first can be chosen, with one only the other two.
 */
function listRotations(isPointSet: boolean): readonly SubMenuEntry[] {
  return [
    { value: "clockwise", display: "Rotate Clockwise 90" },
    // The diagram knows it by this spelling.
    { value: "couter-clockwise", display: "Rotate Counter-Clockwise 90" },
    { value: "flip-horizontally", display: "Flip Horizontally" },
    { value: "flip-vertically", display: "Flip Vertically" },
    {},
    {
      value: "show-rotate-around",
      display: "Show Rotate/Flip Around Point",
      disabled: isPointSet,
    },
    { value: "flip-to-line-through-point", display: "Flip To Point", disabled: !isPointSet },
    { value: "flip-to-point", display: "Reflect To Point", disabled: !isPointSet },
  ];
}

const align: DiagramSubMenu = {
  group: "align",
  text: "Align",
  entries: [
    { value: "top", display: "Top" },
    { value: "middle", display: "Middle" },
    { value: "bottom", display: "Bottom" },
    {},
    { value: "left", display: "Left" },
    { value: "center", display: "Center" },
    { value: "right", display: "Right" },
    {},
    { value: "central", display: "Central" },
  ],
};

/**
 * The group is the one that Align has, so its values need the prefix to stay distinct from those
 * of Align.
 */
const distribute: DiagramSubMenu = {
  group: "align",
  text: "Distribute",
  entries: [
    { value: "distribute-horizontally", display: "Horizontally" },
    { value: "distribute-vertically", display: "Vertically" },
  ],
};

const combine: DiagramSubMenu = {
  group: "combine",
  text: "Combine",
  icon: toolbarIcons.intersection(iconSize),
  entries: [
    { value: "unite", display: "Unite", icon: toolbarIcons.union(iconSize) },
    { value: "intersect", display: "Intersect", icon: toolbarIcons.intersection(iconSize) },
    { value: "subtract", display: "Subtract", icon: toolbarIcons.subtraction(iconSize) },
    { value: "exclude", display: "Exclude", icon: toolbarIcons.exclusion(iconSize) },
    { value: "divide", display: "Divide", icon: toolbarIcons.division(iconSize) },
  ],
};
