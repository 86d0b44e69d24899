/*
 * Checks how a text is cut into runs by spacing category, and which classes operator names,
 * scripts, signs and integrals get from their neighbours. The table sends each text through
 * grapheme splitting and run building, with an optional block before it and an optional context,
 * and compares the runs as one string. The second test passes the neighbours in directly. Both
 * depend on the shared symbol registry, which is initialised once before they run.
 */
import { beforeAll, describe, expect, test } from "vitest";
import { graphemeText } from "../../model/records/graphemeText.ts";
import type { Block, TextBlock } from "../../model/records/types.ts";
import { symbolRegistry } from "../../symbols/symbolRegistry.ts";
import type { PreviousBlockInfo } from "../types.ts";
import { mathSpacingCategories } from "./mathSpacingCategories.ts";

beforeAll(() => symbolRegistry.initAll([]));

const text = (value: string): TextBlock => ({ id: "n1", text: value });
const composite = (command: string, elements = {}): Block => ({
  id: "n2",
  type: "composite",
  text: command,
  elements,
});
const single = (command: string): Block => ({ id: "n3", type: "single", text: command });

describe("a text of mathematics is cut by the kind of its signs", () => {
  // The arrow's Relation category makes a minus behind it Unary; the fraction carries no category
  // and counts as a finished term, so there the minus is Binary.
  const arrow: PreviousBlockInfo = { block: composite("\\xrightarrow"), category: "Relation" };
  const fraction: PreviousBlockInfo = { block: composite("\\frac") };
  const closing: PreviousBlockInfo = { block: single("\\right)") };

  // In |a|-|-1| the second bar follows a Normal sign and so closes, which makes the first minus
  // Binary; the third bar follows that Binary and opens, which makes the next minus Unary.
  test.each<[string, string, (PreviousBlockInfo | undefined)?, string?]>([
    ["3.14", "3.14 Normal"],
    ["a.b", "a Normal, . Punctuation, b Normal"],
    ["-x", "- Unary, x Normal"],
    ["x-y", "x Normal, - Binary, y Normal"],
    ["--", "-- Unary"],
    ["-", "- Unary", arrow],
    ["-", "- Binary", fraction],
    ["-", "- Binary", closing],
    ["=-x", "= Relation, - Unary, x Normal", fraction],
    ["|+⟩", "| Normal, + Unary, ⟩ Closing"],
    ["|a|-|-1|", "|a| Normal, - Binary, | Normal, - Unary, 1| Normal"],
    ["a:=b", "a Normal, := Relation, b Normal"],
    ["a:b", "a Normal, : Binary, b Normal"],
    ["::", ":: Binary"],
    ["a|b", "a Normal, | Binary, b Normal", undefined, "z-spec"],
  ])("%s: %s", (value, expected, previous, context) => {
    const block = text(value);
    const graphemes = graphemeText.getGraphemeString(block);
    const runs = mathSpacingCategories.getTextBlockInfo(block, graphemes, previous, context);
    expect(runs.map((run) => `${run.text} ${run.category}`).join(", ")).toBe(expected);
    // A key is the block's id and the index where the run starts, so runs of one block must
    // differ.
    expect(new Set(runs.map(({ key }) => key)).size).toBe(runs.length);
  });
});

test("signs, operators' names and integrals give up space beside their like", () => {
  const {
    buildClassForIntegral,
    buildClassForOperatorName,
    buildClassForScript,
    buildClassForSign,
  } = mathSpacingCategories;
  expect(buildClassForOperatorName(undefined, text("x"))).toBe("close-left");
  expect(buildClassForOperatorName(undefined, single("\\left("))).toBe("close-left close-right");
  expect(buildClassForOperatorName({ block: text("x") }, text("y"))).toBe("");
  // Only the edges that face the name count: the = that ends one text and the + that starts the
  // other.
  expect(buildClassForOperatorName({ block: text("x=") }, text("+"))).toBe(
    "close-left close-right",
  );
  expect(buildClassForOperatorName({ block: single(")") }, text("x"))).toBe("");
  const arrow = { block: composite("\\rightarrow"), category: "Relation" };
  expect(buildClassForOperatorName(arrow, text("f"))).toBe("close-left");
  const name = { block: composite("\\sin"), isOperatorName: true };
  expect(buildClassForScript(name, text("x"))).toBe("behind-name");
  expect(buildClassForScript(name, single("("))).toBeUndefined();
  expect(buildClassForScript({ block: text("x") }, text("x"))).toBeUndefined();
  expect(buildClassForScript({ block: text("x=") }, text("x"))).toBe("behind-relation");
  expect(buildClassForScript({ block: text("+") }, single("("))).toBe("behind-binary");
  // A closing bracket behind the script ends the check before the relation is considered.
  expect(buildClassForScript({ block: text("=") }, single(")"))).toBeUndefined();
  expect(buildClassForSign(single("("), composite("\\index"))).toBe("close-left close-right");
  expect(buildClassForSign(single(")"), single("("))).toBe("");
  expect(buildClassForIntegral({ block: composite("\\int") })).toBe("int-ml");
  // A limit counts by its presence, even as an empty object.
  expect(buildClassForIntegral({ block: composite("\\int", { from: {} }) })).toBeUndefined();
});
