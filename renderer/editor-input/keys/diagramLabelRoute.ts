/*
 * Follows a caret's route inwards through nested composites to the outermost diagram label on it,
 * and pairs that label with a function that rebuilds the route with a new selection at the
 * diagram.
 */
import { blockKinds } from "../../model/records/blockKinds.ts";
import { idGenerator } from "../../model/records/idGenerator.ts";
import { modelQueries } from "../../model/records/modelQueries.ts";
import type { CompositeBlock, CursorRoute, EditorModel } from "../../model/records/types.ts";

/** A caret in the text of a diagram's label. */
interface LabelPlace {
  readonly diagram: CompositeBlock;
  readonly id: string;
  readonly label: EditorModel;
  /** The way to the diagram, with this in it. */
  readonly selectInDiagram: (selected: Partial<CursorRoute>) => CursorRoute;
}

export function findLabelPlace(editor: EditorModel, route: CursorRoute): LabelPlace | undefined {
  const { key: id, selected, ...level } = route;
  const block = modelQueries.getBlockFromLineCharIndex(editor, level.lineIndex, level.charIndex);
  const label = block?.type === "composite" && id !== undefined && block.elements[id];
  if (!label || !selected) return undefined;
  if (blockKinds.isDiagramBlock(block) && idGenerator.isDiagramEditorId(id)) {
    return { diagram: block, id, label, selectInDiagram: (inside) => ({ ...level, ...inside }) };
  }
  const place = findLabelPlace(label, selected);
  return (
    place && {
      ...place,
      // The levels around the diagram keep their keys.
      selectInDiagram: (inside) => ({ ...route, selected: place.selectInDiagram(inside) }),
    }
  );
}
