/*
 * Checks that merged strip requests are compared by identity, not only by content.
 */
import { expect, test } from "vitest";
import { stripInfoCache } from "./stripInfoCache.ts";

test("equal requests are one record, so that areas are not drawn again", () => {
  const merge = () =>
    stripInfoCache.mergeWithCache({ stripUp: true, stripUpEm: -0.12 }, { stripDown: true });
  expect(merge()).toEqual({ stripUp: true, stripUpEm: -0.12, stripDown: true });
  expect(merge()).toBe(merge());
  // A false value falls through like a missing one, so both give the same empty record.
  expect(stripInfoCache.mergeWithCache(undefined, { stripUp: false })).toBe(
    stripInfoCache.mergeWithCache({}),
  );
});
