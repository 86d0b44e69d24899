/*
 * Converts between a shortcut's stored line and the editor model that a MathEditor needs. The
 * functions wrap and read are opposites and must get the same mode, because in math mode the line
 * goes through mathFieldModel instead of lying directly in the document.
 */
import { mathFieldModel } from "../../fields/mathFieldModel.ts";
import { modelFactory } from "../../model/records/modelFactory.ts";
import { modelQueries } from "../../model/records/modelQueries.ts";
import type {
  CursorRoute,
  EditorModel,
  LineModel,
  PageSettings,
} from "../../model/records/types.ts";

export type ShortcutMode = "text" | "math";

const pageSettings: PageSettings = { fontSize: 14, mathFontSize: 15 };

/** A shortcut's line as the document of the small editor that shows it. */
export const shortcutLineModel = {
  // A missing line gives a model made from an empty list.
  wrap(line: LineModel | undefined, mode: ShortcutMode): EditorModel {
    const lines = line ? [line] : [];
    const model =
      mode === "math" ? mathFieldModel.wrap(lines) : modelFactory.createEditorWith(lines);
    return { ...model, pageSettings };
  },

  /** Nothing when the line is empty. */
  read(model: EditorModel, mode: ShortcutMode): LineModel | undefined {
    const [line] = mode === "math" ? mathFieldModel.read(model) : model.lines;
    return line && line.blocks.length > 0 ? line : undefined;
  },

  findEnd(model: EditorModel, mode: ShortcutMode): CursorRoute {
    const blocks = shortcutLineModel.read(model, mode)?.blocks ?? [];
    const end = { lineIndex: 0, charIndex: modelQueries.getTotalChar(blocks) };
    return mode === "math" ? { lineIndex: 0, charIndex: 0, key: "mathValue", selected: end } : end;
  },
};
