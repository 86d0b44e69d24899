import type { DiagramBlock, LabelEditorModel } from "./types.ts";

type Elements = DiagramBlock["elements"];

/** The labels of a diagram: all its elements but the caption. */
export const diagramEditorKeys = {
  getDiagramEditorKeys: (elements: Elements | null | undefined): readonly string[] =>
    Object.keys(elements ?? {}).filter((key) => key !== "caption" && elements?.[key]),

  getDiagramEditors: (elements: Elements | null | undefined): readonly LabelEditorModel[] =>
    diagramEditorKeys
      .getDiagramEditorKeys(elements)
      .map((key) => elements?.[key] as LabelEditorModel),
};
