/*
 * Works out the next selection from the node that was picked, the keys held down and the rows now
 * visible. Nothing is stored here: the caller passes in the current selection and anchor and
 * receives a new list.
 */
import type { TreeNodeRef } from "../../../model/records/storeTypes.ts";
import { findRowIndex, holdsNode, isSameNode, refOf, type TreeRow } from "./treeRows.ts";

/** "multiple" adds or takes away one node, "list" reaches from the anchor to it. */
export type SelectMode = "single" | "multiple" | "list";

interface SelectRequest {
  readonly rows: readonly TreeRow[];
  readonly selected: readonly TreeNodeRef[];
  readonly anchor: TreeNodeRef | undefined;
  readonly isInRange: (node: TreeNodeRef) => boolean;
}

export function selectNode(
  node: TreeNodeRef,
  mode: SelectMode,
  { rows, selected, anchor, isInRange }: SelectRequest,
): readonly TreeNodeRef[] {
  switch (mode) {
    case "single":
      return [node];
    case "multiple":
      return holdsNode(selected, node)
        ? selected.filter((other) => !isSameNode(other, node))
        : [...selected, node];
    case "list": {
      const to = findRowIndex(rows, node);
      const from = findRowIndex(rows, anchor);
      // No anchor, or one whose directory has been collapsed since, leaves nothing to reach from,
      // so the node is selected alone.
      if (from < 0) return [node];
      // The range runs either way and includes both ends, hence the + 1: anchor at row 5 and node
      // at row 2 give rows 2 to 5. It replaces the earlier selection, less what isInRange turns
      // down.
      return rows
        .slice(Math.min(from, to), Math.max(from, to) + 1)
        .map(refOf)
        .filter(isInRange);
    }
  }
}

export function getSelectMode(event: {
  readonly shiftKey: boolean;
  readonly ctrlKey: boolean;
  readonly metaKey: boolean;
}): SelectMode {
  // Shift is tested first, so it wins when Ctrl or Meta is held as well.
  if (event.shiftKey) return "list";
  return event.ctrlKey || event.metaKey ? "multiple" : "single";
}
