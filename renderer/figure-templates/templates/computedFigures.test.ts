/*
 * Draws figures by template name with some parameters set, then checks positions, areas or text in
 * the result against values worked out separately. Where a figure offers no label to look up, its
 * paths are picked out by style, position or number of lines, so a change to the drawing can
 * affect which paths a test sees.
 */
import { expect, it } from "vitest";
import { drawFigure } from "../drawFigure.ts";

// Figures that compute something, by what they show.

it.each([
  { title: "real", distance: 90, image: [90, 1] },
  { title: "virtual", distance: 30, image: [-90, -3] },
])("puts a $title image where the lens equation does", ({ distance, image: [v = 0, size = 0] }) => {
  const { find } = drawFigure("thin-lens", { focus: 45, distance, height: 10 });
  // The lens stands at x = 160 on an axis at y = 120. For 45 and 90, 1/v = 1/45 - 1/90 gives v =
  // 90; a distance of 30 gives -90, on the object's side.
  expect(find("image")?.x).toBeCloseTo(160 + v);
  expect(find("image")?.y).toBeCloseTo(120 + size * 10);
});

it("has the current leave the battery at its long plate", () => {
  const { paths } = drawFigure("series-circuit", {});
  // Keeps the horizontal lines in the upper left, where the battery is, and orders them from the
  // top down, so the first width is the upper plate's.
  const plates = paths
    .flatMap(({ lines }) => lines)
    .filter(({ p1, p2 }) => Math.abs(p1.y - p2.y) < 1 && (p1.x + p2.x) / 2 < 60 && p1.y < 140)
    .toSorted((a, b) => a.p1.y - b.p1.y)
    .map(({ p1, p2 }) => Math.abs(p1.x - p2.x));
  expect(plates[0]).toBeGreaterThan(plates[1] as number);
});

it("says why a lens shows no image", () => {
  expect(drawFigure("thin-lens", { focus: 45, distance: 45 }).texts).toContain("Image at infinity");
  expect(drawFigure("thin-lens", { focus: 45, distance: 50 }).texts).toContain("Image beyond view");
});

it("titrates a strong acid to pH 7, a weak one to its pKₐ on half the way", () => {
  const heightOf = (ph: number) => 177 - 10.4 * ph;
  expect(drawFigure("titration-curve", { kind: 0 }).find("equivalence")?.y).toBeCloseTo(
    heightOf(7) + 24,
  );
  expect(drawFigure("titration-curve", { pka: 5 }).find("half")?.y).toBeCloseTo(heightOf(5), 1);
});

it("gives every electron an arrow", () => {
  const count = (electrons: number) => drawFigure("orbital-boxes", { electrons }).paths.length;
  for (let electrons = 2; electrons <= 18; electrons++) {
    expect(count(electrons)).toBe(count(1) + electrons - 1);
  }
});

it.each([
  [0, 6],
  [1, -8],
  [2, 6],
])("lets example walk %i end where documents show it", (realization, position) => {
  const { paths } = drawFigure("random-walks", { realization, steps: 32 });
  // The end of the walk is found as the first filled path.
  const end = paths.find(({ style }) => style?.fill)?.lines[0]?.p1;
  expect(end?.y).toBeCloseTo(175 - (position * 190) / 18);
});
it("sweeps equal areas in equal times", () => {
  const { paths } = drawFigure("orbital-mechanics", { kind: 1, eccentricity: 0.75 });
  const [near = 0, far] = paths.filter(({ style }) => style?.fill).map(getArea);
  expect(near).toBeGreaterThan(1000);
  // A precision of -1 allows a difference below 5, since the areas come from polygons.
  expect(far).toBeCloseTo(near, -1);
});

it("draws prior and posterior with the same area", () => {
  const { paths } = drawFigure("bayesian-updating", {
    alpha: 5,
    beta: 2,
    trials: 10,
    successes: 2,
  });
  // The two curves are recognised by their 79 lines; a different sample count would leave this
  // list empty.
  const [prior = 0, posterior] = paths.filter(({ lines }) => lines.length === 79).map(getArea);
  expect(prior).toBeGreaterThan(1000);
  expect(posterior).toBeCloseTo(prior, -2);
});

type Path = ReturnType<typeof drawFigure>["paths"][number];

/** Of the polygon through the ends of its lines. */
function getArea({ lines }: Path): number {
  // The shoelace sum: its sign depends on the direction of travel, hence the absolute value.
  const twice = lines.reduce((sum, { p1, p2 }) => sum + p1.x * p2.y - p2.x * p1.y, 0);
  return Math.abs(twice) / 2;
}
