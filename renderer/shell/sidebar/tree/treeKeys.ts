import type { TreeRow } from "./treeRows.ts";

interface TreeKeyAction {
  /** The directory to fold or unfold. */
  readonly toggle?: TreeRow;
  /** The row to go to, and where to look on when that one can't be chosen. */
  readonly move?: { readonly to: number; readonly step: 1 | -1 };
}

/** What an arrow key or its like does in a tree; nothing for other keys. */
export function readTreeKey(
  key: string,
  rows: readonly TreeRow[],
  index: number,
  pageLength: number,
): TreeKeyAction | undefined {
  const last = rows.length - 1;
  const row = rows[index];
  const isUnfolded = row?.type === "directory" && !row.node.collapsed;
  switch (key) {
    case "ArrowDown":
      return { move: { to: index + 1, step: 1 } };
    case "ArrowUp":
      return { move: { to: index < 0 ? last : index - 1, step: -1 } };
    case "PageDown":
      return { move: { to: Math.min(last, index + pageLength), step: -1 } };
    case "PageUp":
      return { move: { to: Math.max(0, index - pageLength), step: 1 } };
    case "Home":
      return { move: { to: 0, step: 1 } };
    case "End":
      return { move: { to: last, step: -1 } };
    case "ArrowRight":
      if (row?.type !== "directory") return {};
      if (!isUnfolded) return { toggle: row };
      return rows[index + 1]?.path.at(-1) === row.node.id
        ? { move: { to: index + 1, step: 1 } }
        : {};
    case "ArrowLeft": {
      if (isUnfolded) return { toggle: row };
      const parentId = row?.path.at(-1);
      const parent = rows.findIndex(
        ({ type, node }) => type === "directory" && node.id === parentId,
      );
      return parent < 0 ? {} : { move: { to: parent, step: -1 } };
    }
    default:
      return undefined;
  }
}
