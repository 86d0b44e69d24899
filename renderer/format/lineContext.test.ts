/*
 * Checks which kind of place and which line settings `lineContext.describe` reports for a caret
 * nested in various elements. Each row lists the elements around one fixed ordered, right-aligned
 * line. `describeInside` turns that list into a nested model with a matching cursor route, and the
 * result is compared with the row's kind and settings.
 */
import { expect, test } from "vitest";
import { ContainerModel, type ContainerModelInput } from "../editor-view/editor/ContainerModel.ts";
import { modelFactory } from "../model/records/modelFactory.ts";
import type { CursorRoute, EditorModel, LineModel } from "../model/records/types.ts";
import { type LineContext, lineContext } from "./lineContext.ts";

/** The first item of a list can't be as deep as that. */
const line: LineModel = {
  ...modelFactory.createPureTextLine("text"),
  style: { align: "right", listType: "order", indentIndex: 1 },
};

type Place = readonly [command: string, key: string];

/** The caret in the line, which stands in the named elements, outermost first. */
function describeInside(places: readonly Place[]) {
  let model: EditorModel = modelFactory.createEditorWith([line]);
  let route: CursorRoute = { lineIndex: 0, charIndex: 0 };
  // Built from the innermost place outwards: the editor made so far becomes the element `key` of a
  // new block, and the route gains the step that leads into it. For a table around inline math,
  // the math block is made first and the table last.
  for (const [command, key] of places.toReversed()) {
    const block = { ...modelFactory.createComposite(command), row: 1, column: 1 };
    model = modelFactory.createEditorWith({ ...block, elements: { [key]: model } });
    route = { lineIndex: 0, charIndex: 0, key, selected: route };
  }
  const input = { mainModel: model, mainSelected: route } as ContainerModelInput;
  return lineContext.describe(new ContainerModel(input));
}

/**
 * Both expect level 0 although the line stores 1, because the level described is the one the line
 * shows.
 */
const [all, alignment] = [
  { listType: "order", align: "right", indentIndex: 0, allowAlign: true },
  { listType: "none", align: "right", indentIndex: 0, allowAlign: true },
];
const superScript: Place = ["\\super-script", "tsuperValue"];

test.each<[LineContext["kind"], readonly Place[], object]>([
  ["root", [], all],
  ["table", [["\\table", "0_0"]], all],
  ["latex-table", [["\\latex-table", "0_0"]], { align: "center", listType: "none" }],
  ["text-mode-grouping", [["\\text-mode-group", "value"]], all],
  ["boxed-container", [["\\boxed-container", "value"]], all],
  ["exercise", [["\\exercise", "question"]], all],
  ["underline-section", [["\\underline-section", "value"]], alignment],
  ["at-caption", [["\\image-container", "caption"]], alignment],
  ["at-caption", [["\\image-container", "caption"], superScript], { allowAlign: true }],
  ["restricted-text", [["\\theorem", "theorem"]], alignment],
  ["restricted-text", [["\\theorem", "theorem"], superScript], { ...alignment, allowAlign: false }],
  [
    "none",
    [
      ["\\table", "0_0"],
      ["\\inline-math", "mathValue"],
    ],
    { allowAlign: false },
  ],
])("%s: %j", (kind, places, lineInfo) => {
  // `toMatchObject` compares just the fields that a row names, so `maxIndentIndex` and the spacing
  // aren't checked here.
  expect(describeInside(places)).toMatchObject({ kind, lineInfo });
});
