/*
 * Draws the frames and arrows of the xymatrix shapes in a drawing as one SVG group. Each shape
 * goes through `drawXyMatrix` together with the elements and a way to measure the rendered texts,
 * and the result is kept with the shape and its press handler. Frames of all shapes come before
 * the arrows in the group, so an arrow is painted over any frame it crosses.
 */
import type { ReactNode } from "react";
import { ArrowPath } from "../../diagram/arrows/ArrowPath.tsx";
import { entityStyles } from "../../diagram/entities/entityStyles.tsx";
import type { SelectionCarrier } from "../../diagram/entities/SelectionCarrier.ts";
import { svgPathData } from "../../diagram/paths/svgPathData.ts";
import type { DiagramBlock, EntityPress, LabelRefMap } from "../../diagram/types.ts";
import { measureText } from "../../diagram-shapes/xymatrix/measureText.ts";
import { drawXyMatrix } from "../../diagram-shapes/xymatrix/xyMatrixDrawing.ts";
import { xyMatrixService } from "../../diagram-shapes/xymatrix/xyMatrixService.ts";

interface XyMatrixLayerProps {
  readonly data: DiagramBlock;
  readonly refMap: LabelRefMap;
  readonly carrier: SelectionCarrier;
  /** Black on paper. */
  readonly color: string | undefined;
  readonly onSelect: EntityPress;
}

/** The frames and arrows of commutative diagrams, which end at the texts as they are rendered. */
export function XyMatrixLayer(props: XyMatrixLayerProps): ReactNode {
  const { carrier, color = "#111", data, onSelect, refMap } = props;
  const shapes = xyMatrixService.getShapes(data);
  if (shapes.length === 0) return null;
  // The editor is looked up through `refMap` when a text is measured; a label without a mounted
  // editor passes `undefined` on to `measureText`.
  const measure = (id: string) => measureText(refMap[id]?.editor);
  const style = { stroke: color, fill: "none" };
  const drawn = shapes.map((shape) => ({
    shape,
    ...drawXyMatrix(shape, data.elements, measure),
    // A press on a frame or an arrow reports the whole shape, not the part that was hit.
    press: (event: Parameters<EntityPress>[0]) => onSelect(event, shape),
  }));
  // Frame keys carry the shape id because the key of a frame alone need not differ between two
  // shapes.
  return (
    <g className="xymatrix-layer" fill="none">
      {drawn.flatMap(({ frames, press, shape }) =>
        frames.map(({ key, lines, strokeType }) => (
          <path
            key={`${shape.id} ${key}`}
            className="xymatrix-cell-frame"
            d={svgPathData.pathsD(lines)}
            style={{
              ...style,
              strokeDasharray: entityStyles.getStrokeDasharrayFromStrokeType(strokeType, 1),
            }}
            onMouseDown={press}
            onTouchStart={press}
          />
        )),
      )}
      {drawn.flatMap(({ arrows, press, shape }) =>
        arrows.map(({ id, look, ...path }) => (
          <ArrowPath
            key={id}
            {...look}
            {...path}
            className="xymatrix-arrow"
            htmlStyleInfo={{ style }}
            isSelected={carrier.isSingleSelected(shape.id)}
            noControlPointGuideLine
            onMouseDown={press}
          />
        )),
      )}
    </g>
  );
}
