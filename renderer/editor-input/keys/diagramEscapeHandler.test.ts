/*
 * Runs the Escape steps on plain route objects and compares the route each call gives back, or
 * undefined where there is nothing to leave. The second test chains two steps: the selection that
 * leaving a label's text yields is what leaving the shapes starts from.
 */
import { expect, test } from "vitest";
import { modelFactory } from "../../model/records/modelFactory.ts";
import { diagramEscapeHandler } from "./diagramEscapeHandler.ts";

test("Escape puts away the point that shapes rotate around, and nothing else", () => {
  const pressEscape = (subSelection: unknown) => {
    const info = { selectedIds: ["ds1"], ...(subSelection ? { subSelection } : {}) };
    const leaf = { lineIndex: 0, charIndex: 1, controlled: true, controlSelectedInfo: info };
    const route = { lineIndex: 2, charIndex: 0, key: "0_0", selected: leaf };
    return diagramEscapeHandler.handleEscapeForDiagram(route);
  };
  expect(pressEscape({ type: "rotation-around", point: { x: 1, y: 2 } })?.data).toEqual({
    lineIndex: 2,
    charIndex: 0,
    key: "0_0",
    selected: {
      lineIndex: 0,
      charIndex: 1,
      controlled: true,
      controlSelectedInfo: { selectedIds: ["ds1"] },
    },
  });
  expect(pressEscape({ type: "line-point", index: 0 })).toBeUndefined();
  expect(pressEscape(undefined)).toBeUndefined();
});

test("Escape leaves the text of a label for the label, and a shape for the diagram", () => {
  const diagram = { lineIndex: 2, charIndex: 0 };
  // The key puts the caret deeper than the label's own text, and one step still drops this whole
  // route.
  const text = {
    lineIndex: 0,
    charIndex: 3,
    key: "value",
    selected: { lineIndex: 0, charIndex: 0 },
  };
  const { leaveEntities, leaveLabelText } = diagramEscapeHandler;
  const elements = {
    de12: modelFactory.createEmptyEditor(),
    caption: modelFactory.createEmptyEditor(),
  };
  const block = { ...modelFactory.createComposite("\\diagram"), elements };
  const line = modelFactory.createLineFromBlocks([block]);
  const editor = { id: "n0.1", lines: [line, line, line] };
  const onLabel = { ...diagram, controlled: true, controlSelectedInfo: { selectedIds: ["de12"] } };
  const leave = (key: string) => leaveLabelText(editor, { ...diagram, key, selected: text })?.data;
  expect(leave("de12")).toEqual(onLabel);
  // This id isn't one of a diagram's labels, so the search goes on inside the empty element and
  // finds no diagram.
  expect(leave("caption")).toBeUndefined();
  // toEqual treats a key set to undefined as missing, so controlSelectedInfo may remain as a key.
  expect(leaveEntities(onLabel)?.data).toEqual({ ...diagram, controlled: true });
  expect(leaveEntities({ ...diagram, controlled: true })).toBeUndefined();
});
