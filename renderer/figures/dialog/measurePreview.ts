/*
 * Turns what the browser has laid out into boxes in the figure's own coordinates. measurePreview
 * finds the drawing and the label editors under the paper, pairs the editors with the labels of
 * the figure's geometry by editor id, and returns the labels that can be grabbed together with one
 * box around everything visible. Its layout must be the one the paper is drawn with at that
 * moment, since both the zoom and the offset are taken out with it.
 */
import { geometry } from "../../model/geometry/geometry.ts";
import type { Box, PageSettings, Point } from "../../model/records/types.ts";
import type { LabelBox } from "../labels/labelBoxes.ts";
import { figureLabelIdentity } from "../labels/labelPlacement.ts";
import { getFigureLabelEditorId, scientificLabelPrefix } from "../labels/ScientificLabelManager.ts";
import { showFigureGeometry } from "../showFigureGeometry.ts";
import type { FigureLabel, FigureShape } from "../types.ts";
import type { PreviewLayout } from "./previewLayout.ts";

/** A label that can be taken hold of. */
export interface PreviewTarget {
  readonly identity: string;
  readonly name: string;
  readonly box: LabelBox;
}

export interface MeasuredPreview {
  /** The drawing and its labels, in the figure's own diagram coordinates like the targets. */
  readonly content: LabelBox | undefined;
  readonly targets: readonly PreviewTarget[];
}

/** Reads from the page where the figure and its labels are. */
export function measurePreview(
  paper: Element,
  layout: PreviewLayout,
  shape: FigureShape,
  pageSettings: PageSettings | undefined,
): MeasuredPreview | undefined {
  const diagram = paper.querySelector("math-diagram");
  if (!diagram) return undefined;
  const origin = diagram.getBoundingClientRect();
  // Screen pixels per diagram unit. With a diagram 720 pixels wide and a layout width of 360 the
  // scale is 2, so an element 100 pixels right of the diagram's edge, at an offset of 20, lies at
  // x = 100 / 2 - 20 = 30. A diagram without width would give 0 and is measured at scale 1.
  const scale = origin.width / layout.width || 1;
  const measure = (element: Element): LabelBox => {
    const { height, left, top, width } = element.getBoundingClientRect();
    return {
      x: (left - origin.left) / scale - layout.offset.x,
      y: (top - origin.top) / scale - layout.offset.y,
      width: width / scale,
      height: height / scale,
    };
  };
  const labels = new Map(
    [...diagram.querySelectorAll<HTMLElement>("dg-editor-container[data-editor-id]")]
      .filter(({ dataset }) => dataset.editorId?.startsWith(scientificLabelPrefix))
      .map((element) => [element.dataset.editorId, measure(element)]),
  );
  const drawing = diagram.querySelector(".scientific-figure-drawing");
  const targets = showFigureGeometry(shape, pageSettings).labels.flatMap((label) => {
    const box = labels.get(getFigureLabelEditorId(label, shape));
    // A label without an editor on the page, or with an empty box, offers nothing to grab and gets
    // no target.
    if (!box || box.width <= 0 || box.height <= 0) return [];
    return [{ identity: figureLabelIdentity(label), name: getFigureLabelName(label), box }];
  });
  const boxes = [...(drawing ? [measure(drawing)] : []), ...labels.values()];
  return { content: unite(boxes), targets };
}

/** Repeated labels are told apart by their number. */
export const getFigureLabelName = ({
  instance,
  text,
}: Pick<FigureLabel, "instance" | "text">): string =>
  instance === undefined ? text : `${text} (${instance + 1})`;

function unite(boxes: readonly LabelBox[]): LabelBox | undefined {
  // One extent is enough here: a level line has no height but still counts, while a target needs
  // both.
  const visible = boxes.filter(({ height, width }) => width > 0 || height > 0);
  if (visible.length === 0) return undefined;
  const corners = visible.flatMap(({ height, width, x, y }): readonly Point[] => [
    { x, y },
    { x: x + width, y: y + height },
  ]);
  const { p1, p2 }: Box = geometry.getBoundingRectFromPoints(corners);
  return { x: p1.x, y: p1.y, width: p2.x - p1.x, height: p2.y - p1.y };
}
