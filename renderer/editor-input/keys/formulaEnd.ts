import type { ContainerModel } from "../../editor-view/editor/ContainerModel.ts";
import { modelQueries } from "../../model/records/modelQueries.ts";
import type { CursorRoute, EditorModel } from "../../model/records/types.ts";

/** What stands at the end of a formula ends with it. */
const scriptKeys = new Set(["powerValue", "indexValue", "from", "to"]);

/**
 * The place behind a formula in a text, while the caret is at the end of what is written in it: also
 * in a power, an index or a limit there. Nothing from anywhere else.
 */
export function findPlaceBehindFormula(cm: ContainerModel): CursorRoute | undefined {
  const place = cm.cursorSelected && !cm.isInSelection() && find(cm.model, cm.cursorSelected);
  return place === "end" ? undefined : place || undefined;
}

function find(editor: EditorModel, route: CursorRoute): CursorRoute | "end" | undefined {
  const { charIndex, key, lineIndex, selected } = route;
  const line = editor.lines[lineIndex];
  if (!line) return undefined;
  const length = modelQueries.getTotalChar(line.blocks);
  const isLastLine = lineIndex === editor.lines.length - 1;
  if (!selected) return isLastLine && length > 0 && charIndex === length ? "end" : undefined;

  const block = modelQueries.getBlockFromLineCharIndex(editor, lineIndex, charIndex);
  const element = block?.type === "composite" && key ? block.elements[key] : undefined;
  const inner = element && find(element, selected);
  if (inner !== "end") return inner && { ...route, selected: inner };
  if (block?.text === "\\inline-math") return { lineIndex, charIndex: charIndex + 1 };
  return isLastLine && charIndex === length - 1 && scriptKeys.has(key ?? "") ? "end" : undefined;
}
