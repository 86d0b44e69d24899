/*
 * Builds short editor models in memory: one has headings at three depths, the other mixes plain
 * lines, list items and a table. The lines, headings and table cells all come from one line
 * helper, and the model factory wraps them into a model. Each call builds its model anew.
 */
import { modelFactory } from "../model/records/modelFactory.ts";
import type { CompositeBlock, EditorModel, LineModel, LineStyle } from "../model/records/types.ts";

const text =
  "Every line of this page shows what the settings make of it: how far it stands from its neighbours, and how it is numbered.";

/** Short documents on which dialogs show what their settings do. */
export function createSectionSample(): EditorModel {
  return modelFactory.createEditorWith([
    createHeading("Introduction", 0),
    createLine(text),
    createHeading("Background", 1),
    createHeading("Method", 1),
    createHeading("Measurements", 2),
    createLine(text),
    createHeading("Results", 0),
  ]);
}

export function createParagraphSample(): EditorModel {
  const item: LineStyle = { listType: "unorder" };
  return modelFactory.createEditorWith([
    createLine(text),
    createLine(text),
    createLine("A list item", item),
    createLine("Another list item", item),
    createLine("An item below it", { ...item, indentIndex: 1 }),
    createLine(text),
    modelFactory.createLineFromBlocks([createTable(createLine(text), createLine(text))]),
  ]);
}

/** Of one cell. */
function createTable(...lines: readonly LineModel[]): CompositeBlock {
  // The factory's composite is spread first so that the fields after it win. A table of 1 by 1 has
  // the single element "0_0".
  return {
    ...modelFactory.createComposite("\\table"),
    row: 1,
    column: 1,
    elements: { "0_0": modelFactory.createEditorWith(lines) },
  };
}

function createHeading(title: string, indentIndex: number): LineModel {
  return createLine(title, { listType: "section", indentIndex });
}

function createLine(content: string, style?: LineStyle): LineModel {
  // Without a style the key is left out altogether, since spreading undefined adds nothing.
  return { ...modelFactory.createPureTextLine(content), ...(style && { style }) };
}
