/*
 * Checks how a drag is carried over to a diagram that changed meanwhile: both changes survive,
 * styles merge by key, and what doesn't fit is left out. Most cases start from one shared base
 * with two lines and a label.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { logService } from "../../model/environment/logService.ts";
import { at, diagramOf, label, line } from "../diagramFixture.ts";
import type { DiagramBlock } from "../types.ts";
import { diagramStateRebase } from "./diagramStateMerge.ts";

beforeEach(() => {
  // Silences the expected warnings and records them, so that the last test can look at them.
  vi.spyOn(logService, "warn").mockImplementation(() => {});
});
afterEach(() => vi.restoreAllMocks());

const [a, b] = [line("da1", at(0, 0), at(9, 0)), line("da2", at(0, 5), at(9, 5))];
const moved = line("da1", at(1, 1), at(10, 1));
const red = { style: { strokeColor: "red" } };
const text = label("de1", at(0, 0));
const base = diagramOf({ shapes: [a, b] }, text);
const merge = (newer: DiagramBlock, state: DiagramBlock) =>
  diagramStateRebase.merge(newer, base, state);

test("a drag and what others changed meanwhile both stay", () => {
  // The others recolored the second line and emptied the label's text, while the drag moves the
  // first line and the label.
  const newer = diagramOf({ shapes: [a, { ...b, ...red }] }, { ...text, lines: [] });
  const dragged = { ...text, shape: { data: { p: at(7, 7) } } };
  const merged = merge(newer, diagramOf({ shapes: [moved, b] }, dragged));
  expect(merged.shapes).toEqual([moved, { ...b, ...red }]);
  expect(merged.elements.de1).toEqual({ ...dragged, lines: [] });
});

test("styles merge key by key, also in groups", () => {
  const wrap = (style: object) =>
    diagramOf({ shapes: [{ id: "dg1", entities: [{ ...a, style }] }] });
  // The drag left the red color as it was, so the newer blue stays and only the thickness is
  // added.
  const merged = diagramStateRebase.merge(
    wrap({ strokeColor: "blue" }),
    wrap({ strokeColor: "red" }),
    wrap({ strokeColor: "red", thickness: 2 }),
  );
  expect(merged).toMatchObject(wrap({ strokeColor: "blue", thickness: 2 }));
});

test("what is gone stays away, and a drag that doesn't fit is dropped", () => {
  const state = diagramOf({ shapes: [moved, b] }, text);
  expect(merge(diagramOf({ shapes: [b] }), state).shapes).toEqual([b]);
  expect(logService.warn).toHaveBeenCalledWith("could not found with id: da1");
  const newer = diagramOf({ shapes: [b] });
  // One shape against two in the base can't be compared, so the newer diagram itself comes back.
  expect(merge(newer, diagramOf({ shapes: [a] }, text))).toBe(newer);
  expect(logService.warn).toHaveBeenCalledWith("There is some problem on diffing with state!!!");
  // A drag without changes also gives back the same object, not a copy.
  expect(merge(newer, base)).toBe(newer);
});
