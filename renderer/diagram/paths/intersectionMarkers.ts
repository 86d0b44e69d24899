/*
 * Finds the points where marked shapes cross others, and describes the sign to draw at such a
 * point. The search compares each marked shape with the whole list of shapes and takes the
 * crossings of a pair from a cache where it can. The sign is plain geometry around a point and
 * knows nothing of the shapes.
 */
import type { LineData } from "../../model/geometry/genericLines.ts";
import type { Point } from "../../model/records/types.ts";
import type { IntersectionsRecord, ShapeEntity } from "../types.ts";
import { shapeHitTests } from "./shapeHitTests.ts";

/** The sign at one crossing. */
interface IntersectionMarker {
  readonly circle?: { readonly cp: Point; readonly r: number };
  readonly lines?: readonly LineData[];
}

// Entities never change, so a pair keeps its crossings as long as both records are in use.
const crossings = new WeakMap<ShapeEntity, WeakMap<ShapeEntity, readonly Point[]>>();

/** Where the entities that the record names cross others. */
export function findIntersectionPoints(
  { items }: IntersectionsRecord,
  shapes: readonly ShapeEntity[],
): readonly Point[] {
  // An item with exactly one id marks its shape, unless that shape blocks intersections.
  const marked = items.flatMap(({ entities: [id, ...others] }) =>
    others.length === 0 ? shapes.filter((shape) => shape.id === id && isOpen(shape)) : [],
  );
  const pairs = new Set<string>();
  return marked.flatMap((shape) =>
    shapes.flatMap((other) => {
      // Sorting makes the key the same from both sides. If a and b are both marked, the turn of a
      // records "a b" and the turn of b skips it, so no point comes twice.
      const pair = [shape.id, other.id].toSorted().join(" ");
      if (other === shape || !isOpen(other) || pairs.has(pair)) return [];
      pairs.add(pair);
      return getCrossings(shape, other);
    }),
  );
}

const isOpen = ({ settings }: ShapeEntity): boolean =>
  !(settings as { readonly blockIntersection?: boolean } | undefined)?.blockIntersection;

/**
 * The cache goes by object, so a changed entity, being a new object, is measured afresh. The order
 * counts too: a with b and b with a are separate entries.
 */
function getCrossings(a: ShapeEntity, b: ShapeEntity): readonly Point[] {
  const known = crossings.get(a) ?? new WeakMap<ShapeEntity, readonly Point[]>();
  const points = known.get(b) ?? shapeHitTests.getIntersects(a, b);
  crossings.set(a, known.set(b, points));
  return points;
}

export function getIntersectionMarker(
  { x, y }: Point,
  shapeType: string,
  radius: number,
): IntersectionMarker {
  const across = (dx: number, dy: number): LineData => ({
    p1: { x: x - dx, y: y - dy },
    p2: { x: x + dx, y: y + dy },
  });
  const circle = { cp: { x, y }, r: radius };
  const plus = [across(radius, 0), across(0, radius)];
  // The arms of the x reach this far both across and down: 10 for a radius of 13, which makes each
  // arm about 14 long.
  const diagonal = radius / 1.3;
  switch (shapeType) {
    case "o":
      return { circle };
    case "o+":
      return { circle, lines: plus };
    case "x":
      return { lines: [across(diagonal, diagonal), across(diagonal, -diagonal)] };
    case "+":
      return { lines: plus };
    default:
      return {};
  }
}
