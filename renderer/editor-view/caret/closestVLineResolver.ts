// One caret position may be drawn at two places: at both ends of a wrap, or on both sides of a
// change of direction. The place nearer to where the user pointed, or came from, is taken: first
// the visual line counts, then the distance along it.
import { editAreaDom } from "../editAreaDom.ts";
import type { ZoomPos } from "../types.ts";
import { horizontalCursorInference } from "./horizontalCursorInference.ts";
import type { VLine } from "./lineDirectionSides.ts";
import type { IVLine, VCursor } from "./visualCursorBuilder.ts";
import type { VisualLine } from "./visualLineExtractor.ts";

export const closestVLineResolver = {
  /** One of the two lines itself; the first without a second or a position. */
  resolveClosestVLineFrom2VLines<V extends VLine>(
    first: V,
    second: V | undefined,
    pos: ZoomPos | undefined,
    visualLines: readonly VisualLine[],
  ): V {
    if (!second || !pos) return first;
    const [a, b] = [first, second].map((vline) => distance(vline, pos, visualLines));
    const [rowsA, columnsA] = a as Distance;
    const [rowsB, columnsB] = b as Distance;
    return rowsB < rowsA || (rowsB === rowsA && columnsB < columnsA) ? second : first;
  },

  /** Where the caret of a position is drawn, and at which block. */
  resolveMainPlace(
    ivline: IVLine,
    pos: ZoomPos | undefined,
    visualLines: readonly VisualLine[],
  ): { vline: VLine; element: HTMLElement } {
    const { resolveClosestVLineFrom2VLines } = closestVLineResolver;
    const placeOf = ({ vline, edgeWrapVLine }: VCursor) =>
      resolveClosestVLineFrom2VLines(vline, edgeWrapVLine, pos, visualLines);
    const { vcursor } = ivline;
    const main = { vline: placeOf(vcursor), element: vcursor.attachedElement };
    if (ivline.type === "left-overlaped") return { ...main, vline: vcursor.vline };
    if (ivline.type !== "line-wrap") return main;
    const { altVCursor } = ivline;
    // Between a word and a table the caret stands at the word.
    if (fillsRow(vcursor) !== fillsRow(altVCursor)) {
      const { attachedElement, vline } = fillsRow(vcursor) ? altVCursor : vcursor;
      return { vline, element: attachedElement };
    }
    if (vcursor.edgeWrapVLine) return main;
    const other = { vline: placeOf(altVCursor), element: altVCursor.attachedElement };
    const closest = resolveClosestVLineFrom2VLines(main.vline, other.vline, pos, visualLines);
    return closest === main.vline ? main : other;
  },
};

const fillsRow = ({ attachedElement: element }: VCursor): boolean =>
  editAreaDom.isComposite(element) && !element.classList.contains("inline");

/** Visual lines between a caret line and a point, and the distance along the line. */
type Distance = readonly [rows: number, columns: number];

function distance(vline: VLine, pos: ZoomPos, visualLines: readonly VisualLine[]): Distance {
  const { findWLine, findWLineFromGeo } = horizontalCursorInference;
  const row = visualLines.indexOf(findWLine(visualLines, vline) as VisualLine);
  const wantedRow = visualLines.indexOf(findWLineFromGeo(visualLines, pos) as VisualLine);
  return [Math.abs(row - wantedRow), Math.abs(vline.left - pos.left)];
}
