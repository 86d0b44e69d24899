import type { ContainerModel } from "../editor-view/editor/ContainerModel.ts";
import { insertRemoveOps } from "../model/edit/insertRemoveOps.ts";
import { splitBlocksAt } from "../model/edit/lineOps.ts";
import { modelFactory } from "../model/records/modelFactory.ts";
import { modelQueries } from "../model/records/modelQueries.ts";
import { placeRules } from "../model/records/placeRules.ts";
import type { LineModel } from "../model/records/types.ts";

type Lines = readonly LineModel[];

/** Lines that come in go on with the words beside the caret. A heading and an item at their ends don't:
 * an empty line keeps them apart. */
export function onOwnLines(lines: Lines, cm: ContainerModel): Lines {
  const isText = placeRules.placeKind(cm) === "text";
  if (!isText || cm.isBlockSelected() || cm.isTabularCellsSelected()) return lines;
  const { editorModel: model = cm.model, editorSelected: route = cm.cursorSelected } =
    insertRemoveOps.removeSelection(cm) ?? {};
  const line = route && modelQueries.getSelectedLineFromRoot(model, route);
  if (!line) return lines;
  const [before, behind] = splitBlocksAt(line, modelQueries.findLeafSelected(route).charIndex);
  const separate = (words: LineModel["blocks"], end: LineModel | undefined) =>
    words.length > 0 && end?.style?.listType ? [modelFactory.createEmptyLine()] : [];
  return [...separate(before, lines[0]), ...lines, ...separate(behind, lines.at(-1))];
}
