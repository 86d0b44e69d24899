import { editAreaDom } from "../../editor-view/editAreaDom.ts";
import type { MathEditor } from "../../editor-view/editor/MathEditor.tsx";
import { zoomRectGeometry } from "../../editor-view/zoomRectGeometry.ts";
import { documentNotes } from "./documentNotes.ts";
import type { NoteAnchor, NoteRect } from "./notesLayout.ts";

export interface NoteGeometry {
  readonly documentWidth: number;
  readonly viewport: VisibleRange;
  readonly anchors: readonly NoteAnchor[];
  /** The marks on the content of drawings. Text has its mark from the style sheet, so that it never
   * lags behind the typing. */
  readonly rects: readonly NoteRect[];
  /** The live notes whose content is gone. */
  readonly detached: readonly string[];
}

export interface VisibleRange {
  readonly top: number;
  readonly bottom: number;
}

/** Finds on the page what the notes belong to. Nothing while the editor isn't displayed. */
export function measureNotes(
  editor: MathEditor,
  liveIds: readonly string[],
): NoteGeometry | undefined {
  const root = editor.getMathTypeHtmlElement();
  if (!root?.getClientRects().length) return undefined;
  const zc = editor.getDocZoomContainer();
  const attached = documentNotes.getAttachedNoteIds(editor.getModel());
  const live = new Set(liveIds);
  const anchors = new Map<string, NoteAnchor>();
  const rects = new Map<string, NoteRect>();

  const content = root.querySelector(":scope > math-edit-container");
  for (const element of content?.querySelectorAll("[data-annotation-ids]") ?? []) {
    const ids = (element.getAttribute("data-annotation-ids") ?? "").split(" ");
    const isMarked = element instanceof SVGElement;
    // Long notes have thousands of elements, and reading a place is what costs.
    const added = ids.filter((id) => live.has(id) && (isMarked || !anchors.has(id)));
    const [first] = added;
    if (first === undefined) continue;
    const box = toNoteRect(first, zoomRectGeometry.getBCRect(element, zc));
    for (const id of added) if (!anchors.has(id)) anchors.set(id, { ...box, id });
    // Two notes on the same content give it one mark.
    if (isMarked) rects.set([box.left, box.top, box.width, box.height].join(" "), box);
  }
  for (const id of liveIds) {
    if (!attached.has(id) || anchors.has(id)) continue;
    const anchor = estimateAnchor(editor, id);
    if (anchor) anchors.set(id, anchor);
  }
  return {
    documentWidth: zoomRectGeometry.getBCWidth(root, zc),
    viewport: measureVisibleRange(editor),
    anchors: [...anchors.values()],
    rects: [...rects.values()],
    detached: liveIds.filter((id) => !attached.has(id)),
  };
}

/** A placeholder stands for the content now: its line tells the place. */
function estimateAnchor(editor: MathEditor, id: string): NoteAnchor | undefined {
  const area = editor.getEditorHtmlElement();
  const lineIndex = documentNotes.findLineOfNote(editor.getModel(), id);
  const line = area && editAreaDom.findLineByIndex(area, lineIndex);
  if (!line) return undefined;
  const rect = zoomRectGeometry.getBCRect(line, editor.getDocZoomContainer());
  return { ...toNoteRect(id, rect), approximate: true };
}

export function measureVisibleRange(editor: MathEditor): VisibleRange {
  const zc = editor.getDocZoomContainer();
  const container = editor.getScrollSelector();
  const client =
    typeof container === "string"
      ? { top: 0, bottom: window.innerHeight }
      : editAreaDom.getElementRect(container);
  const top = zoomRectGeometry.getFromAbsPos(0, client.top, zc).top;
  const bottom = zoomRectGeometry.getFromAbsPos(0, client.bottom, zc).top;
  return { top, bottom };
}

function toNoteRect(
  id: string,
  rect: { left: number; top: number; right: number; bottom: number },
): NoteRect {
  const { left, top, right, bottom } = rect;
  return { id, left, top, width: right - left, height: bottom - top };
}
