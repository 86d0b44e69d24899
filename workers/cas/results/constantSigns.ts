/*
 * Turns the names of constants and number sets into leaf nodes by two tables. They treat a missing
 * entry differently: a constant falls back to its own name, a set throws.
 */
import { graphemeText } from "../../../renderer/model/records/graphemeText.ts";
import { prKit } from "./prKit.ts";
import type { ConversionOps, PrVar } from "./types.ts";

const numberSymbols: Readonly<Record<string, string>> = {
  Infinity: "∞",
  NegativeInfinity: "-∞",
  ComplexInfinity: "∞̃",
  Exp1: "e",
  ImaginaryUnit: "i",
  Pi: "𝜋",
  EulerGamma: "𝛾",
  GoldenRatio: "𝜙",
  HBar: "ℏ",
};

/** SymPy's constants; one without a sign is written as a word. */
export const numberSymbolMap = {
  map(kind: string, ops: ConversionOps): PrVar {
    const text = numberSymbols[kind] ?? kind;
    // The length of the string wouldn't do here, as 𝜋 takes two code units. A constant without a
    // sign, such as Catalan, becomes upright text.
    const isUpright =
      !graphemeText.isSingleChar(text) || (kind === "ImaginaryUnit" && ops.imaginaryUnit.textStyle);
    return { ...prKit.var(text, isUpright ? { normalText: true } : undefined), nativeType: kind };
  },
};

const setLetters: Readonly<Record<string, string>> = {
  Naturals: "N",
  UniversalSet: "U",
  Reals: "R",
  Integers: "Z",
  Rationals: "Q",
  Complexes: "C",
};

export const blackboardSetLetters = {
  map(kind: string): PrVar {
    const letter = setLetters[kind];
    if (!letter) throw new Error("Unsupported Blackboard bold map");
    return prKit.var(letter, { bold: "blackboard" });
  },
};
