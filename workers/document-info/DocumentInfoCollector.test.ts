/*
 * Checks the counts in two ways: single lines counted in full, each by a fresh collector, and a
 * series of edits on one collector that must remember earlier counts. Small builders make the
 * lines and blocks, so a case shows just the contents that matter.
 */
import { expect, test } from "vitest";
import { modelFactory } from "../../renderer/model/records/modelFactory.ts";
import type { Block, CompositeBlock, LineModel } from "../../renderer/model/records/types.ts";
import { DocumentInfoCollector } from "./DocumentInfoCollector.ts";

const line = (...parts: (string | Block)[]): LineModel =>
  modelFactory.createLineFromBlocks(
    parts.map((part) => (typeof part === "string" ? modelFactory.createTextBlock(part) : part)),
  );
/**
 * Each element becomes an editor of its own with a single line, which lets blocks nest to any
 * depth. What is in "more" is spread last and can add or replace fields.
 */
const composite = (
  text: string,
  elements: Record<string, string | Block>,
  more: Partial<CompositeBlock> = {},
): CompositeBlock => ({
  type: "composite",
  id: text,
  text,
  elements: Object.fromEntries(
    Object.entries(elements).map(([key, part]) => [
      key,
      modelFactory.createEditorWith([line(part)]),
    ]),
  ),
  ...more,
});
const fraction = composite("\\frac", { value: "a", sub1: "b" });
const formula = composite("\\inline-math", { mathValue: fraction });

// Spaces count in charsAll but not in chars, so "a  b" has 4 and 2. The cells add up to 9 + 3 =
// 12.
test.each<[string, LineModel, object]>([
  ["an empty line", line(), { words: 0, charsAll: 0, lineBreaks: 1, mathSections: 0 }],
  ["spaces", line("a  b"), { words: 2, chars: 2, charsAll: 4 }],
  ["a block between letters", line("a", formula, "b"), { words: 2, chars: 2, charsAll: 2 }],
  ["a no-break space", line("a\u00a0b"), { words: 1, chars: 3 }],
  ["an en space and a tab", line("a\u2002b\tc"), { words: 3, chars: 3, charsAll: 5 }],
  ["what readers take for one", line("e\u0301🇫🇷"), { words: 1, chars: 2 }],
  [
    "cells",
    line(composite("\\table", { "0_0": "two words", "0_1": "one" })),
    { words: 3, charsAll: 12 },
  ],
  ["a caption", line(composite("\\diagram", { label: "no no", caption: "a b" })), { words: 2 }],
  [
    "a footnote",
    line("a", composite("\\footnote", {}, { fnLines: [line("two words")] })),
    { words: 3 },
  ],
  [
    "a folded group",
    line(
      composite("\\text-mode-group", { value: "?" }, {
        collapsed: true,
        hiddenData: modelFactory.createEditorWith("what it holds"),
      } as Partial<CompositeBlock>),
    ),
    { words: 3 },
  ],
  [
    "a formula",
    line(formula),
    { mathSections: 1, inlineMath: 1, mathFractions: 1, mathPowers: 0, words: 0 },
  ],
  [
    "a formula on its own line",
    line(composite("\\math-container", {}, { displayMode: true })),
    { mathSections: 1, inlineMath: 0 },
  ],
  [
    "an index and a power",
    line(
      composite("\\inline-math", {
        a: composite("\\power-index", { indexValue: "1" }),
        b: composite("\\power-index", { powerValue: "2" }),
      }),
    ),
    { mathPowers: 1 },
  ],
  [
    "a formula deep in text",
    line(composite("\\theorem", { value: composite("\\table", { "0_0": formula }) })),
    { mathSections: 1 },
  ],
])("counts %s", (_what, only, expected) => {
  const model = modelFactory.createEditorWith([only]);
  // Compares only the fields a case names, so the others may have any value.
  expect(new DocumentInfoCollector().answer({ action: "full", model })).toMatchObject(expected);
});

test("an edit costs the lines that changed, as long as no other document was counted", () => {
  const collector = new DocumentInfoCollector();
  const model = modelFactory.createEditorWith([line("a"), line("two words"), line(formula)]);
  const edit = (lineIndex: number, removed: number, ...lines: LineModel[]) =>
    collector.answer({ action: "overal-incremental", counterId: "A", lineIndex, removed, lines });
  const countAll = (counterId: string) =>
    collector.answer({ action: "full-overall", counterId, model });

  // Without a full count there is nothing to update, so the answer is null and the edit leaves no
  // trace.
  expect(edit(0, 1, line("b"))).toBeNull();
  expect(countAll("A")).toEqual({ words: 3, mathSections: 1 });
  // The line with two words gives way to lines with three and two: 1 + 3 + 2 = 6. The formula's
  // line is untouched.
  expect(edit(1, 1, line("now three words"), line("and more"))).toEqual({
    words: 6,
    mathSections: 1,
  });
  // There are four lines by now, so index 3 is the formula, and removing it leaves the words as
  // they were.
  expect(edit(3, 1)).toEqual({ words: 6, mathSections: 0 });
  countAll("B");
  // Counting B has replaced what was kept for A, so an edit of A needs a new full count.
  expect(edit(0, 1)).toBeNull();
});
