/*
 * Lays out the matrix from its shape and the measured size of its texts, then writes frames first
 * and arrows after them as TikZ commands. A diagram without a shape gives a picture part with no
 * commands.
 */
import type { DiagramBlock } from "../diagram/types.ts";
import { measureText } from "../diagram-shapes/xymatrix/measureText.ts";
import { drawXyMatrix } from "../diagram-shapes/xymatrix/xyMatrixDrawing.ts";
import { xyMatrixService } from "../diagram-shapes/xymatrix/xyMatrixService.ts";
import type { ConvertOptions } from "../symbols/types.ts";
import { getBezierArrow, getStraightArrow } from "./tikzArrows.ts";
import { pathsTikz } from "./tikzPaths.ts";
import { type TikzShape, toTikzName } from "./tikzShapes.ts";
import { drawWithD } from "./tikzStyles.ts";

/** The frames and arrows of a commutative diagram; its texts are nodes as all labels are. */
export function writeXyMatrix(
  diagram: DiagramBlock,
  id: string,
  { mathTypeHtml }: ConvertOptions,
): TikzShape {
  const regionDescription = "Commutative diagram";
  const shape = xyMatrixService.getShape(diagram, id);
  if (!shape) return { regionDescription, commands: [] };
  // Sizes come from the rendered editor of each label, found in the given HTML by its id; escaping
  // keeps an id with quotes from breaking the selector.
  const measure = (labelId: string) =>
    measureText(
      mathTypeHtml?.querySelector<HTMLElement>(
        `dg-editor-container[data-editor-id="${CSS.escape(labelId)}"] > editarea`,
      ),
    );
  const { arrows, frames } = drawXyMatrix(shape, diagram.elements, measure);
  const name = toTikzName(id);
  return {
    regionDescription,
    commands: [
      ...frames.map(({ lines, strokeType }) => drawWithD(pathsTikz(lines), { strokeType }, name)),
      ...arrows.flatMap((arrow) => {
        // The empty style leaves colour and width to the picture; an arrow that is neither cubic
        // nor straight adds no command.
        const look = { look: arrow.look, style: {}, name };
        if (arrow.type === "cubic") return getBezierArrow(arrow.data, look);
        return arrow.type === "straight" ? getStraightArrow(arrow.data, look) : [];
      }),
    ],
  };
}
