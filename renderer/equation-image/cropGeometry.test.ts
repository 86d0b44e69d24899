/*
 * Checks how crop edits are normalized, turned into corners and changed by dragging. Crops are
 * given as fractions of the image, while corners and drag distances are in its pixels, so the
 * tests compare both against one image of 200 by 100.
 */
import { expect, test } from "vitest";
import {
  type CropMode,
  changeCrop,
  cropGeometry,
  cropHandles,
  defaultCropEdits,
  normalizeCropEdits,
} from "./cropGeometry.ts";
import type { CropEdits } from "./types.ts";

const size = { width: 200, height: 100 };
/**
 * In pixels this runs from 50 to 150 across and from 25 to 75 down.
 */
const middle = { x: 0.25, y: 0.25, width: 0.5, height: 0.5 };
/**
 * Allows for rounding: closeTo accepts a difference below 0.005 by default.
 */
const near = (crop: CropEdits["crop"]) =>
  Object.fromEntries(Object.entries(crop).map(([key, value]) => [key, expect.closeTo(value)]));

// Turns wrap around, as 725 - 720 = 5, while skew is cut to its limit. A crop from 0.9 with width
// 0.5 would end at 1.4, so it moves back to 0.5 and keeps its width.
test.each<[string, Partial<CropEdits>, Partial<CropEdits>]>([
  ["a turn to the left", { rotation: -90, crop: middle }, { rotation: 270 }],
  ["more than a whole turn", { rotation: 725, crop: middle }, { rotation: 5 }],
  ["too much skew", { skew: -80, crop: middle }, { skew: -60 }],
  [
    "no width",
    { crop: { x: 0.5, y: 0, width: 0, height: 0.5 } },
    { crop: { x: 0.5, y: 0, width: 0.01, height: 0.5 } },
  ],
  [
    "a crop beyond the right edge",
    { crop: { ...middle, x: 0.9 } },
    { crop: { ...middle, x: 0.5 } },
  ],
])("%s is put right", (_, edits, expected) => {
  const result = normalizeCropEdits({ ...defaultCropEdits, ...edits }, size);
  expect(result).toMatchObject({
    ...expected,
    ...(expected.crop && { crop: near(expected.crop) }),
  });
});

test("a turned crop shrinks until it fits, with its proportions", () => {
  const edits = normalizeCropEdits({ ...defaultCropEdits, rotation: 45 }, size);
  expect(edits.crop.width / edits.crop.height).toBeCloseTo(1);
  for (const { x, y } of cropGeometry(edits, size).corners) {
    // The tiny tolerance is for floating-point error in corners that lie exactly on an edge.
    expect(x).toBeGreaterThanOrEqual(-1e-9);
    expect(x).toBeLessThanOrEqual(200 + 1e-9);
    expect(y).toBeGreaterThanOrEqual(-1e-9);
    expect(y).toBeLessThanOrEqual(100 + 1e-9);
  }
  expect(() => normalizeCropEdits(defaultCropEdits, { width: 0, height: 100 })).toThrow(
    "Invalid crop.",
  );
});

test("the corner across from a dragged handle stays, also in a slanted and turned crop", () => {
  const edits = { rotation: 20, skew: 10, crop: middle };
  // Corner 0 lies across from corner 2, which the "bottom right" handle moves.
  const [fixed] = cropGeometry(edits, size).corners;
  const handle = cropHandles.find(({ name }) => name === "bottom right") as CropMode;
  const from = { x: 0, y: 0 };
  const distance = { x: -12, y: 5 };
  const changed = changeCrop(handle, edits, { distance, from, to: distance }, size);
  const { corners } = cropGeometry(changed, size);
  expect(corners[0]).toEqual({ x: expect.closeTo(fixed.x), y: expect.closeTo(fixed.y) });
  const [, , corner] = cropGeometry(edits, size).corners;
  // The dragged corner must follow the pointer by the full distance in image pixels, whatever the
  // turn and skew.
  expect(corners[2]).toEqual({
    x: expect.closeTo(corner.x + distance.x),
    y: expect.closeTo(corner.y + distance.y),
  });
});

test("a side stops before it passes the other one", () => {
  const handle = cropHandles.find(({ name }) => name === "right") as CropMode;
  // The crop is 100 pixels wide, so 500 to the left would go far past its left side. That side
  // stays, and the width stops at 0.01, which is 2 pixels.
  const movement = { distance: { x: -500, y: 0 }, from: { x: 0, y: 0 }, to: { x: -500, y: 0 } };
  const { crop } = changeCrop(handle, { ...defaultCropEdits, crop: middle }, movement, size);
  expect(crop).toEqual(near({ ...middle, width: 0.01 }));
});
