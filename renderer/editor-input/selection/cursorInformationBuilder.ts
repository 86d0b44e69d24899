// From a route of the model to the record of its caret on the page.
import type { AttachedCaret, FullCursorInformation } from "../../editor-view/caret/caretTypes.ts";
import { editAreaDom } from "../../editor-view/editAreaDom.ts";
import type { CursorContext, DocZoomContainer, ZoomPos } from "../../editor-view/types.ts";
import type { CursorRoute } from "../../model/records/types.ts";
import { type CaretAnchor, cursorGeometry } from "./cursorGeometry.ts";
import { type FindMode, renderedEditorFinder } from "./renderedEditorFinder.ts";

export const cursorInformationBuilder = {
  /** "not-matched" when the page doesn't show, or not yet, what the route tells of. */
  buildFullCursorInformation(
    rootEditor: HTMLElement,
    route: CursorRoute,
    dzContainer: DocZoomContainer,
    context: CursorContext = {},
    mode: FindMode = "null",
  ): FullCursorInformation | "not-matched" {
    try {
      return editAreaDom.cacheGetElementRectWithin(
        () => build(rootEditor, route, dzContainer, context, mode) ?? "not-matched",
      );
    } catch (error) {
      console.error(error);
      return "not-matched";
    }
  },

  /** A run of moves up and down keeps the column where it began. */
  calculateMaxXAxisPosition(context: CursorContext, pos: ZoomPos): ZoomPos {
    const { direction, maxRelativeXAxisPosition: goal } = context;
    return goal && (direction === "up" || direction === "down") ? { ...pos, left: goal.left } : pos;
  },
};

function build(
  rootEditor: HTMLElement,
  route: CursorRoute,
  dzContainer: DocZoomContainer,
  context: CursorContext,
  mode: FindMode,
): FullCursorInformation | undefined {
  // The elements that the context names are no short cut: the change may have drawn them anew.
  const found = renderedEditorFinder.getSelectedEditorWithLeafSelected(rootEditor, route, mode);
  if (!found) return undefined;
  const [editor, { lineIndex, charIndex }] = found;
  const line = editAreaDom.findLineByIndex(editor, lineIndex);
  if (!line) return undefined;

  const { requestGeoPos, prevPos } = context;
  const { cursor, subCursor } = cursorGeometry.calculateGeoPos({
    line,
    charIndex,
    requestGeoPos,
    prevPos,
    dzContainer,
  });
  return {
    ...toAttachedCaret(cursor),
    lineIndex,
    charIndex,
    editor,
    line,
    isTextMode: editor.matches(".text-mode, .root-editor"),
    subSCursor: subCursor && toAttachedCaret(subCursor),
    maxRelativeXAxisPosition: cursorInformationBuilder.calculateMaxXAxisPosition(
      context,
      cursor.pos,
    ),
    mathTypeElement: dzContainer.mtElement,
    direction: context.direction,
  };
}

function toAttachedCaret({ pos, positionType, attachElement }: CaretAnchor): AttachedCaret {
  return { relativeGeoPosition: pos, attachGeoPosElement: attachElement, positionType };
}
