/*
 * Checks the size rules with a picture four times as wide as high, shown in a square. A side that
 * follows thus differs clearly from one that stays. The table calls imageSizes while it is built,
 * and each test only compares the result.
 */
import { expect, test } from "vitest";
import { modelFactory } from "../../model/records/modelFactory.ts";
import type { ImageBlock, ImageSize, ScaleOption } from "./imageRecords.ts";
import { imageSizes } from "./imageSizes.ts";

/**
 * The default size equals shown, so a case changes only what it is about.
 */
const image = (scaleOption: ScaleOption, width = 300, height = 300): ImageBlock => ({
  ...modelFactory.createComposite("\\image-container"),
  scaleOption,
  imageSize: { width, height },
});
const natural: ImageSize = { width: 400, height: 100 };
const shown: ImageSize = { width: 300, height: 300 };

test.each<[string, ImageBlock, ImageSize]>([
  [
    "a width",
    imageSizes.withWidth(image("width"), 200, shown, natural),
    { width: 200, height: 50 },
  ],
  [
    "a free width",
    imageSizes.withWidth(image("both"), 200, shown, natural),
    { width: 200, height: 300 },
  ],
  [
    "a height",
    imageSizes.withHeight(image("height"), 50, shown, natural),
    { width: 200, height: 50 },
  ],
  [
    "a loaded picture",
    imageSizes.fitBlock(image("width"), shown, "width", natural),
    { width: 300, height: 75 },
  ],
  ["an opened lock", imageSizes.fitBlock(image("width"), shown, "both", natural), shown],
])("%s", (_name, { imageSize }, expected) => expect(imageSize).toEqual(expected));

test("a size that is right to hundredths is not written again", () => {
  // The width leads, so the requested height of 9 is ignored and 300 * 100 / 400 gives 75. The
  // stored 75.004 rounds to the same, and toBe demands the same object.
  const block = image("width", 300, 75.004);
  expect(imageSizes.fitBlock(block, { width: 300, height: 9 }, "width", natural)).toBe(block);
});
