// Places another person's caret and selection on the rendered page.
import type { FullCursorInformation } from "../../editor-view/caret/caretTypes.ts";
import type { MathEditor } from "../../editor-view/editor/MathEditor.tsx";
import type { RemoteCursor, ZoomRect } from "../../editor-view/types.ts";
import { modelQueries } from "../../model/records/modelQueries.ts";
import { caretPainter } from "./caretPainter.ts";
import { collaboratorColorPalette } from "./collaboratorColorPalette.ts";
import { cursorInformationBuilder } from "./cursorInformationBuilder.ts";
import { selectionRectsBuilder } from "./selectionRectsBuilder.ts";

export interface DrawnRemoteCursor {
  readonly siteId: number;
  readonly remoteCursor: RemoteCursor;
  /**
   * Also tells RemoteCursorHandler which diagram the caret stands in, by its attachGeoPosElement.
   */
  readonly position: FullCursorInformation;
  readonly style: ReturnType<typeof caretPainter.drawRemote>;
  readonly rects: readonly ZoomRect[];
}

/** Nothing when the page doesn't show the place. */
export function buildRemoteCursor(
  editor: MathEditor,
  remoteCursor: RemoteCursor,
): DrawnRemoteCursor | undefined {
  const { selected, siteId } = remoteCursor;
  const rootEditor = editor.getEditorHtmlElement();
  if (!rootEditor) return undefined;
  const position = cursorInformationBuilder.buildFullCursorInformation(
    rootEditor,
    selected,
    editor.getDocZoomContainer(),
    {},
    "closest",
  );
  // The caret decides for the whole cursor: without a place for it the selection isn't built
  // either, so a drawn cursor has a position in every case.
  if (position === "not-matched") return undefined;
  // RemoteCursorHandler generates the colour from the same siteId, which keeps a person's caret
  // and diagram selection alike.
  const color = collaboratorColorPalette.generate(siteId);
  return {
    siteId,
    remoteCursor,
    position,
    style: caretPainter.drawRemote(position, { color }),
    rects: buildSelection(editor, rootEditor, remoteCursor),
  };
}

/** The selection may be older than the page; then only the caret shows. */
function buildSelection(
  editor: MathEditor,
  rootEditor: HTMLElement,
  { extendedSelected: extendSelected, selected }: RemoteCursor,
): readonly ZoomRect[] {
  const elementToCalculate = editor.getMathTypeHtmlElement();
  if (!elementToCalculate) return [];
  const leafSelected = modelQueries.findLeafSelected(selected);
  const place = {
    rootEditor,
    selected,
    elementToCalculate,
    dzContainer: editor.getDocZoomContainer(),
  };
  // A selected list bullet goes before the other end of a text selection. With neither of them
  // info stays undefined, and the result is an empty list.
  const info = leafSelected.listTypeSelect
    ? { ...place, type: "list-type-selection" as const, leafSelected }
    : extendSelected && { ...place, type: "text-selection" as const, extendSelected };
  // Building throws, for example, when findLine meets a route to a bullet whose line the page
  // doesn't have. Caught here, that costs the rectangles of one person and not the caret, nor the
  // cursors of the others.
  try {
    return (info && selectionRectsBuilder.buildSelectionRectsFromEditor(info)) ?? [];
  } catch (error) {
    console.warn("The selection of another person can't be drawn", error);
    return [];
  }
}
