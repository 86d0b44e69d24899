/*
 * Checks where chains of steps send a point, by applying their matrix by hand, and that steps
 * without effect add nothing. Both chains are shared by the cases, which works because a step
 * returns a new chain instead of changing its own.
 */
import { expect, test } from "vitest";
import { TransformChain } from "./TransformChain.ts";

const chain = new TransformChain();
const around = new TransformChain({ x: 10, y: 10 });

function apply(transform: TransformChain, x: number, y: number) {
  const matrix = transform.transformResult();
  // Rounding to six places hides the tiny remainder of the sine and cosine; adding 0 turns a -0
  // into 0, which `toEqual` tells apart.
  if (!matrix) return undefined;
  const { a, b, c, d, e, f } = matrix;
  return [a * x + c * y + e, b * x + d * y + f].map((value) => Math.round(value * 1e6) / 1e6 + 0);
}

test.each([
  ["the last step acts first", chain.translate(10, 20).scale(2), [1, 1], [12, 22]],
  ["one factor scales both axes", chain.scale(2), [1, 1], [2, 2]],
  ["a second factor scales y", chain.scale(1, 3), [1, 1], [1, 3]],
  ["a quarter turn", chain.rotate(90), [1, 0], [0, 1]],
  ["a turn about the origin of the chain", around.rotate(90), [11, 10], [10, 11]],
  ["a translation leaves the origin out", around.translate(1, 2), [0, 0], [1, 2]],
  ["a skew", chain.skew(45), [0, 1], [1, 1]],
] as const)("%s", (_name, transform, [x, y], expected) => {
  expect(apply(transform, x, y)).toEqual(expected);
});

test("steps that change nothing leave the chain as it is", () => {
  expect(chain.rotate(0).translate(0, 0).skew(0, 0).scale(1)).toBe(chain);
  expect(chain.toCssStyle()).toBeUndefined();
  expect(chain.translate(1.5, 2).toSVG()).toBe("matrix(1,0,0,1,1.5,2)");
});
