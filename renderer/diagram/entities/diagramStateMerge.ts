/*
 * Applies the changes of a drag to a newer version of the same diagram. The diff is taken between
 * the diagram at the start of the drag and its dragged state, then laid over the newer one, so
 * that fields the drag didn't touch keep their newer values. Where both changed the same field,
 * the drag wins.
 */
import { logService } from "../../model/environment/logService.ts";
import type { DiagramBlock } from "../types.ts";
import { diagramStateDiff, type MapDiff, type StateDiff } from "./diagramStateDiff.ts";

type Fields = { readonly [key: string]: unknown };
type Identified = { readonly id: string };

const diagramStateMerge = {
  /** What the diagram no longer has stays away. */
  mergeStateDiffWithModel(diagram: DiagramBlock, diff: MapDiff): DiagramBlock {
    const updates = diff.updates.map((update) =>
      update.key === "elements" ? { ...update, value: keepKnown(update.value, diagram) } : update,
    );
    return apply(diagram, { ...diff, updates }) as DiagramBlock;
  },
};

export const diagramStateRebase = {
  /** Carries a drag over to a diagram that changed meanwhile; without it when that can't be done. */
  merge(newer: DiagramBlock, base: DiagramBlock, state: DiagramBlock): DiagramBlock {
    try {
      const diff = diagramStateDiff.diffModelWithState(base, state);
      return diagramStateMerge.mergeStateDiffWithModel(newer, diff);
    } catch (error) {
      logService.warn("There is some problem on diffing with state!!!");
      logService.warn(error);
      return newer;
    }
  },
};

function keepKnown(diff: StateDiff, { elements }: DiagramBlock): StateDiff {
  if (diff.type !== "map-diff") return diff;
  return { ...diff, updates: diff.updates.filter(({ key }) => elements?.[key]) };
}

function apply(target: unknown, diff: StateDiff): unknown {
  if (diff.type === "raw-data") return diff.value;
  // Gives back the same object, so a diff without updates creates no copies.
  if (diff.updates.length === 0) return target;
  if (diff.type === "map-diff") {
    const fields = (target ?? {}) as Fields;
    const changed = diff.updates.map(({ key, value }) => [key, apply(fields[key], value)]);
    return { ...fields, ...Object.fromEntries(changed) };
  }
  const items = [...((target ?? []) as readonly Identified[])];
  for (const { id, value } of diff.updates) {
    // Looked up by id, not by position, as the newer list may have gained or lost entities. A
    // missing one is logged and skipped, and the others still get their updates.
    const index = items.findIndex((item) => item?.id === id);
    if (index < 0) logService.warn(`could not found with id: ${id}`);
    else items[index] = apply(items[index], value) as Identified;
  }
  return items;
}
