import { prKit } from "./prKit.ts";
import type { PrNode } from "./types.ts";

/** Reads a number as Python prints it; "1.5e+20" is a product with a power of ten. */
export const floatTextParser = {
  parse(text: string): PrNode {
    if (text === "+inf") return prKit.var("∞");
    if (text === "-inf") return prKit.mul([prKit.negativeOne(), prKit.var("∞")]);
    const split = text.indexOf("e", 1);
    if (split < 0) return prKit.float(text);
    const exponent = prKit.float(text.slice(split + 1).replace(/^\+/, ""));
    return prKit.mul([prKit.float(text.slice(0, split)), prKit.pow(prKit.int(10), exponent)]);
  },
};
