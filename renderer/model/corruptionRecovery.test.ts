/*
 * Checks repairs by printing the repaired document in short form and comparing the text. The
 * warning log is silenced and watched: damage has to be reported, and a sound document must pass
 * without a word. Since repairs are written into their input, each read works on a fresh clone of
 * the stored data.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { corruptionRecovery } from "./corruptionRecovery.ts";
import { show } from "./editorFixture.ts";
import { logService } from "./logService.ts";
import type { EditorModel } from "./types.ts";

beforeEach(() => {
  vi.spyOn(logService, "warn").mockImplementation(() => {});
});
afterEach(() => {
  vi.restoreAllMocks();
});

const shape = { p1: { x: 0, y: 0 }, p2: { x: 9, y: 9 } };
/**
 * Shared by many cases, so nothing may write into it; the clones see to that.
 */
const line = { id: "n0.2", blocks: [{ id: "n0.3", text: "kept" }] };

// Each row holds a name, the stored parts and the expected print, where ⏎ parts the lines. A
// missing line prints as empty and a missing block as one space.
test.each([
  ["a missing first line loses no other", { lines: [null, line] }, "⏎kept"],
  ["no lines at all", {}, ""],
  [
    "a missing line and a missing block",
    { lines: [line, null, { id: "n0.4", blocks: [null] }] },
    "kept⏎⏎ ",
  ],
  ["a line without blocks", { lines: [{ id: "n0.4" }, line] }, "⏎kept"],
  [
    "a block without command",
    { lines: [{ id: "n0.4", blocks: [{ type: "composite", elements: {} }] }] },
    " ",
  ],
  [
    "what is wrong inside a composite",
    {
      lines: [
        {
          id: "n0.4",
          blocks: [
            {
              type: "composite",
              text: "\\frac",
              elements: { value: { id: "n0.5" }, off: undefined },
            },
          ],
        },
      ],
    },
    "[\\frac value: off:]",
  ],
  [
    "labels that no diagram can show",
    {
      lines: [
        {
          id: "n0.4",
          blocks: [
            {
              type: "composite",
              text: "\\diagram",
              elements: {
                caption: { id: "n0.6" },
                de1: { id: "de1", lines: [line], shape },
                dexy_a_1: { id: "dexy_a_1", lines: [line], shape },
                de2: { id: "de2", lines: [line] },
                other: { id: "de3", lines: [line], shape },
              },
            },
          ],
        },
      ],
    },
    "[\\diagram caption: de1:kept dexy_a_1:kept]",
  ],
])("repairs %s", (_name, stored, expected) => {
  // structuredClone keeps keys whose value is undefined, such as "off" in the fraction; a round
  // trip through JSON would lose them.
  const read = () => structuredClone({ id: "n0.1", ...stored }) as unknown as EditorModel;
  const repaired = corruptionRecovery.repairDocument(read());
  expect(show(repaired)).toBe(expected);
  expect(logService.warn).toHaveBeenCalled();
  // Copies of a shared document must not part.
  expect(corruptionRecovery.repairDocument(read())).toEqual(repaired);
});

test("leaves a sound document as it is", () => {
  const editor = { id: "n0.1", lines: [line] };
  expect(corruptionRecovery.repairDocument(structuredClone(editor))).toEqual(editor);
  // Equality alone wouldn't show a repair that happened to write the same value.
  expect(logService.warn).not.toHaveBeenCalled();
});

test("labels of figures are repaired as documents are, also in groups", () => {
  // The rod has an id but no lines and can be repaired; the number can't become an editor and has
  // to go.
  const labelModels = { rod: { id: "n0.5" }, ball: 5 };
  const figure = { id: "dp0.1", type: "scientific-figure", data: { ...shape, labelModels } };
  const diagram = {
    id: "n0.2",
    type: "composite",
    text: "\\diagram",
    elements: {},
    shapes: [{ id: "dg0.1", entities: [figure] }],
  };
  const lines = [{ id: "n0.1", blocks: [diagram] }];
  // The result isn't needed: repairs happen in place, so the labels can be checked through the
  // constant above.
  corruptionRecovery.repairDocument({ id: "n0.0", lines } as unknown as EditorModel);
  expect(Object.keys(labelModels)).toEqual(["rod"]);
  expect(labelModels.rod).toHaveProperty("lines", [expect.objectContaining({ blocks: [] })]);
});
