/*
 * Uses rectangles two units high around the given middles, seen from height 0. At -1 and 1,
 * equally near, the earlier one comes first.
 */
import { expect, test } from "vitest";
import { nearestFirstOrder } from "./nearestFirstOrder.ts";

test("from the nearest item outwards, the one behind first when both are as near", () => {
  const order = (...middles: readonly number[]) =>
    nearestFirstOrder(middles, 0, (middle) => ({ top: middle - 1, bottom: middle + 1 }));
  expect(order(-5, -3, -1, 1, 4)).toEqual([-1, 1, -3, 4, -5]);
  expect(order(2, 4, 7)).toEqual([2, 4, 7]);
  expect(order(-7, -2)).toEqual([-2, -7]);
  expect(order()).toEqual([]);
});
