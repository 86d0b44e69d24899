/*
 * Takes squares into the engine, combines them and reads the results back as plain path data.
 */
import { expect, test } from "vitest";
import { genericPaths } from "./genericPaths.ts";
import { loadPathEngine } from "./pathEngine.ts";

const square = (x: number, y: number) =>
  genericPaths.fromPoints(
    [
      { x, y },
      { x: x + 20, y },
      { x: x + 20, y: y + 20 },
      { x, y: y + 20 },
    ],
    true,
  );

test("outlines pass through the engine and back", async () => {
  const engine = await loadPathEngine();
  const [a, b, far] = [square(0, 0), square(10, 10), square(100, 100)].map(
    engine.toPaperPathInstance,
  );
  if (!a || !b || !far) throw new Error("The engine read no path");

  // The squares cover 0 to 20 and 10 to 30, so they share 10 to 20.
  const common = engine.paperInstanceToData(a.intersect(b, { insert: false }) as typeof a);
  const points = genericPaths.pathToLines(common).map(({ p1 }) => `${p1.x},${p1.y}`);
  // Sorted, so the corner at which the outline begins doesn't matter.
  expect(points.sort()).toEqual(["10,10", "10,20", "20,10", "20,20"]);

  // Two squares that don't touch stay two children of four sides each, 8 in all.
  const apart = engine.paperInstanceToData(a.unite(far, { insert: false }) as typeof a);
  expect(apart[0]).toBe("CompoundPath");
  expect(genericPaths.pathToLines(apart)).toHaveLength(8);
  expect(a.intersect(far, { insert: false }).isEmpty()).toBe(true);
});
