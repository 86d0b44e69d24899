/*
 * Checks by area that the region outlines fill the frame without gaps or overlaps, and that the
 * regions within one circle add up to it.
 */
import { expect, it } from "vitest";
import { type VennPoint, vennRegionBoundary } from "./vennRegions.ts";

/**
 * Signed area: a loop running the other way counts negative, so holes are subtracted, and cuts
 * walked both ways cancel.
 */
const getArea = (outline: readonly VennPoint[]) =>
  outline.reduce((sum, [x, y], index) => {
    const [nextX, nextY] = outline[(index + 1) % outline.length] as VennPoint;
    return sum + (x * nextY - nextX * y) / 2;
  }, 0);

it.each<{ sets: number; centers: readonly VennPoint[] }>([
  {
    sets: 2,
    centers: [
      [125, 110],
      [195, 110],
    ],
  },
  {
    sets: 3,
    centers: [
      [125, 88],
      [195, 88],
      [160, 145],
    ],
  },
])("parts the frame into the regions of $sets sets", ({ centers, sets }) => {
  const areas = Array.from({ length: 2 ** sets }, (_, region) =>
    getArea(vennRegionBoundary(centers, region)),
  );
  expect(Math.min(...areas)).toBeGreaterThan(500);
  // Neighbours share the same arc points, so the sum is exact despite the straight segments.
  expect(areas.reduce((sum, area) => sum + area)).toBeCloseTo(264 * 192);
  // All regions of a set together are its circle.
  const first = areas.filter((_, region) => region & 1).reduce((sum, area) => sum + area);
  // Chords lie inside the circle, which leaves the sum about 0.1% short.
  expect(first / (Math.PI * 62 ** 2)).toBeCloseTo(1, 2);
});
