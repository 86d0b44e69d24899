/*
 * Aligns or distributes the chosen entities. They are measured once, before anything moves, and
 * the box around all of them is the frame for every step. The moves are then applied one after
 * another, each to the diagram that the previous one returned, so the original diagram stays as it
 * was.
 */
import { geometry } from "../../model/geometry/geometry.ts";
import type { Box, Point } from "../../model/records/types.ts";
import {
  type AlignmentName,
  calculateDeltaFromAlignment,
} from "../snapping/calculateDeltaFromAlignment.ts";
import type { BoundsContext, DiagramBlock, DiagramEntity } from "../types.ts";
import { entityBounds } from "./entityBounds.ts";
import { entityClassifier } from "./entityClassifier.ts";
import { moveEntitiesIgnoreSnap } from "./entityMoving.ts";
import { shapeInteriors } from "./shapeInteriors.ts";

export type DistributionName = "distribute-horizontally" | "distribute-vertically";

/** Lines entities up inside the box around all of them, or spreads them over it. */
export function alignEntities(
  diagram: DiagramBlock,
  entities: readonly DiagramEntity[],
  context: BoundsContext,
  name: AlignmentName | DistributionName,
): DiagramBlock {
  // Texts go along with their shapes.
  const texts = shapeInteriors.findTexts(diagram, new Set(entities.map(({ id }) => id)));
  // A text that goes along with a chosen shape must not be moved a second time on its own.
  const free = entities.filter(({ id }) => !texts.some((text) => text.id === id));
  const items = measure(free, context);
  const group = geometry.expandByMaxRectangles(items.map(({ box }) => box));
  if (items.length === 0) return diagram;
  if (name === "distribute-horizontally") return distribute(diagram, items, group, "x");
  if (name === "distribute-vertically") return distribute(diagram, items, group, "y");
  // The boxes are those from before the first move, so the order of the entities doesn't change
  // where each one is meant to go.
  return items.reduce(
    (result, { entity, box }) =>
      moveEntitiesIgnoreSnap(result, [entity], calculateDeltaFromAlignment(group, box, name)),
    diagram,
  );
}

interface Item {
  readonly entity: DiagramEntity;
  readonly box: Box;
}

/** Connections follow their labels, so they take no part. */
const measure = (entities: readonly DiagramEntity[], context: BoundsContext): readonly Item[] =>
  entities.flatMap((entity) => {
    const box = entityClassifier.isConnection(entity)
      ? undefined
      : entityBounds.get(entity, context);
    return box ? [{ entity, box }] : [];
  });

/** The outermost two go to the edges, the others between them with equal gaps. */
function distribute(
  diagram: DiagramBlock,
  items: readonly Item[],
  group: Box,
  axis: "x" | "y",
): DiagramBlock {
  const [near, far] = [group.p1[axis], group.p2[axis]];
  const size = ({ box }: Item) => box.p2[axis] - box.p1[axis];
  // Ordered by the far edge, in a copy.
  const sorted = items.toSorted((a, b) => a.box.p2[axis] - b.box.p2[axis]);
  const [first, last] = [sorted[0], sorted.at(-1)];
  if (!first || !last || first === last) return diagram;
  const middle = sorted.slice(1, -1);

  const lead = size(first);
  const taken = middle.reduce((sum, item) => sum + size(item), 0);
  // Space that is left for gaps. With a frame from 0 to 100 and sizes 20, 10 and 30, it is 50 - 10
  // = 40, and the two gaps are 20 each. When the middle ones need more than there is, the gap is
  // negative and they overlap.
  const free = Math.max(0, far - near - lead - size(last)) - taken;
  const gap = geometry.round2(free / (middle.length + 1));

  const moveBy = (target: DiagramBlock, { entity }: Item, distance: number) => {
    const delta: Point = axis === "x" ? { x: distance, y: 0 } : { x: 0, y: distance };
    return moveEntitiesIgnoreSnap(target, [entity], delta);
  };
  // The first one ends soonest but needn't begin at the near edge, as a wider one may reach
  // further out.
  let result = moveBy(diagram, first, near - first.box.p1[axis]);
  result = moveBy(result, last, far - last.box.p2[axis]);
  // Each slot is an item with half a gap on either side. In the example the slot runs from 30 to
  // 60, its center is 45, and the item of size 10 lands on 40 to 50, which is 20 away from both
  // neighbours.
  let position = near + lead + gap / 2;
  for (const item of middle) {
    const slot = size(item) + gap;
    const distance = position + slot / 2 - geometry.getCenterPoint(item.box)[axis];
    // Keeps the item within the frame, also when the gap is negative. If it can't meet both edges,
    // the near one wins.
    const inside = Math.max(near - item.box.p1[axis], Math.min(far - item.box.p2[axis], distance));
    result = moveBy(result, item, inside);
    position += slot;
  }
  return result;
}
