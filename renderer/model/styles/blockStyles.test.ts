/*
 * Pins down how styles turn into CSS, pass from one block to another and are summed up over
 * several blocks. The cases put small style records on a text block, line or theorem and compare
 * the resulting objects. Since toEqual overlooks keys that are undefined, a key that must be
 * absent and an object that must come back unchanged are tested with stricter matchers.
 */
import { describe, expect, test } from "vitest";
import { modelFactory } from "../records/modelFactory.ts";
import type { Block, BlockStyle, CompositeBlock, TheoremInfo } from "../records/types.ts";
import { annotationStyles } from "./annotationStyles.ts";
import { blockStyles } from "./blockStyles.ts";
import { StyleAccumulator } from "./StyleAccumulator.ts";

const { annotationStyleKey } = annotationStyles;
const plain = modelFactory.createTextBlock("text");
const styled = (style: BlockStyle) => ({ ...plain, style });

describe("CSS", () => {
  const link = blockStyles.getHtmlFromBlockStyle({ hyperLink: "a.org" }, true);

  // Each row gives the block's style, the decoration inherited from around it and the CSS
  // expected. Only false and null switch an inherited underline off. The string "none" merely
  // counts as no decoration of its own, so the inherited underline comes through.
  test.each<[BlockStyle, string | undefined, object]>([
    [{}, undefined, {}],
    [{}, "underline", { textDecoration: "underline" }],
    [{ textDecoration: false }, "underline", { textDecoration: "none" }],
    [{ textDecoration: "none" }, "underline", { textDecoration: "underline" }],
    [{ textDecoration: "line-through" }, "underline", { textDecoration: "line-through" }],
    [{ hyperLink: "a.org" }, undefined, { color: link.color, textDecoration: "underline" }],
    [
      { hyperLink: "a.org", color: "red", textDecoration: null },
      undefined,
      { color: "red", textDecoration: "none" },
    ],
    [{ isBold: false, isItalic: true }, undefined, { fontWeight: "normal", fontStyle: "italic" }],
    [
      { fontSize: { value: 1.5 }, bgColor: [1, 2, 3] },
      undefined,
      { fontSize: "1.5em", backgroundColor: "rgb(1,2,3)" },
    ],
  ])("%j below %s", (style, inherited, expected) => {
    expect(blockStyles.getHtmlFromBlockStyle(style, true, inherited)).toEqual(expected);
    // Without a link colour both sides of the link row would lack it, and toEqual would still
    // pass.
    expect(link.color).toBeTruthy();
  });

  test("a colour reaches drawn symbols unless only text is asked for", () => {
    expect(blockStyles.getHtmlFromBlockStyle({ color: "red" })).toEqual({
      color: "red",
      stroke: "red",
      borderColor: "red",
      fill: "red",
    });
  });

  test("an underline is not drawn on bullets", () => {
    const line = blockStyles.addStyleForBulletLine(
      modelFactory.createEmptyLine(),
      "textDecoration",
      "underline",
    );
    expect(blockStyles.getHtmlFromStyleForBullet(line)).toEqual({});
  });

  // The blocks may differ in weight, since only the font name is read from what they share. One
  // block without a font name is enough to leave the bullet without a typeface.
  test("a bullet has the typeface that all of its text has", () => {
    const times = styled({ fontName: "ptm" });
    const bullet = (...blocks: Block[]) =>
      blockStyles.getHtmlFromStyleForBullet(modelFactory.createLineFromBlocks(blocks)).fontFamily;
    expect(bullet(times, styled({ fontName: "ptm", isBold: true }))).toContain("Times");
    expect(bullet(times, plain)).toBeUndefined();
  });
});

describe("giving a block another look", () => {
  const note = { [annotationStyleKey("n1")]: true };

  // Black and an explicit "no underline" are filled in because the kept link would otherwise bring
  // its own colour and line. The annotation n1 stays with the block, while n2 from the new style
  // is dropped.
  test("keeps its link and turns the text plain", () => {
    const block = blockStyles.overrideStyle(styled({ hyperLink: "a.org", isBold: true, ...note }), {
      isItalic: true,
      [annotationStyleKey("n2")]: true,
    });
    expect(block.style).toEqual({
      isItalic: true,
      color: "rgb(0, 0, 0)",
      textDecoration: false,
      hyperLink: "a.org",
      ...note,
    });
  });

  test("gives the look of a link without the link", () => {
    const { style } = blockStyles.overrideStyle(plain, { hyperLink: "a.org" });
    expect(style).toEqual({ color: expect.any(String), textDecoration: "underline" });
  });

  // The key itself has to go, which toEqual would not notice if it were left as undefined.
  test("leaves no empty style behind", () => {
    expect(blockStyles.overrideStyle(styled({ isBold: true }))).not.toHaveProperty("style");
  });
});

test("annotations become classes", () => {
  // The flags are set with y first, so the expected "x y" shows that the names are sorted.
  const [x, y] = [annotationStyleKey("x"), annotationStyleKey("y")];
  expect(annotationStyles.getAnnotationClassNames(styled({ [y]: true, [x]: true }).style)).toBe(
    "x y",
  );
});

test("a theorem hands on its style but for the size", () => {
  const theoremInfo: TheoremInfo = { theorems: [{ key: "k", name: "Fact", env: "fact" }] };
  const theorem: CompositeBlock = {
    ...modelFactory.createComposite("\\theorem"),
    theoremKey: "k",
    style: { color: "red", fontSize: "\\large" },
  };
  const merge = (style: BlockStyle) =>
    blockStyles.mergeWithAncestorBlockStyles(style, [theorem], theoremInfo);
  expect(merge({ isBold: true })).toEqual({ isBold: true, color: "red", isItalic: true });
  const complete = { color: "blue", isItalic: false };
  // An explicit isItalic of false counts as set, so the theorem has nothing to add and the very
  // same object is returned.
  expect(merge(complete)).toBe(complete);
});

describe("the style that blocks share", () => {
  const share = (styles: (BlockStyle | undefined)[], required?: string[]) => {
    const accumulator = new StyleAccumulator(required);
    for (const style of styles) accumulator.next(style);
    return accumulator.end();
  };

  // The font size is the required key, so it turns into "" when values differ. In the last row the
  // first block has no isBold: the key is marked as different at the second block and stays so,
  // although the third agrees with the second.
  test.each<[(BlockStyle | undefined)[], object]>([
    [[], {}],
    [[{ isBold: true, color: "red" }, { isBold: true }], { isBold: true }],
    [[{ color: [1, 2, 3] }, { color: [1, 2, 3] }], { color: [1, 2, 3] }],
    [[{ fontSize: { value: 2 } }, { fontSize: { value: 2 } }], { fontSize: { value: 2 } }],
    [[{ fontSize: "\\tiny" }, undefined], { fontSize: "" }],
    [[undefined, { isBold: true }, { isBold: true }], {}],
  ])("of %j is %j", (styles, expected) => {
    expect(share(styles, ["fontSize"])).toEqual(expected);
  });

  test("looks at 50 blocks at most", () => {
    const accumulator = new StyleAccumulator();
    // Calls 0 to 49 pass true and are counted; call 50 is the 51st and gets "stop" before its
    // false is read, so bold still holds for the result.
    const answers = Array.from({ length: 60 }, (_, i) => accumulator.next({ isBold: i < 50 }));
    expect(answers.indexOf("stop")).toBe(50);
    expect(accumulator.end()).toEqual({ isBold: true });
  });
});

test("a line that leaves its list keeps nothing of it but its indent", () => {
  const item = {
    ...modelFactory.createEmptyLine(),
    style: { listType: "order", indentIndex: 3, listItemResetIndex: 4, align: "right" },
  } as const;
  expect(blockStyles.setListType(item, undefined, false).style).toEqual({
    indentIndex: 3,
    align: "right",
  });
  // A section allows indents up to 2, so the 3 is cut to 2, and the reset flag clears the old
  // numbering index.
  expect(blockStyles.setListType(item, "section", true).style).toEqual({
    listType: "section",
    indentIndex: 2,
    align: "right",
  });
});
