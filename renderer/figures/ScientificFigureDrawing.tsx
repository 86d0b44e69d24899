import { type CSSProperties, type ReactNode, useCallback, useSyncExternalStore } from "react";
import { svgPathData } from "../diagram/paths/svgPathData.ts";
import type { PageSettings } from "../model/records/types.ts";
import {
  figureLayoutKey,
  getFigureLabelLayout,
  subscribeFigureLabelLayout,
} from "./labels/figureLabelLayout.ts";
import { showFigureGeometry } from "./showFigureGeometry.ts";
import type { FigurePath, FigureShape } from "./types.ts";

interface ScientificFigureDrawingProps {
  readonly shape: FigureShape;
  readonly pageSettings?: PageSettings | undefined;
  /** The stroke of the shape. */
  readonly style?: CSSProperties | undefined;
}

/** The lines and areas of a figure. Its labels are text boxes of the diagram. */
export function ScientificFigureDrawing(props: ScientificFigureDrawingProps): ReactNode {
  const { pageSettings, shape, style } = props;
  useFigureLabelLayout(figureLayoutKey(shape, pageSettings));
  const { paths } = showFigureGeometry(shape, pageSettings);
  const base: CSSProperties = { stroke: "currentColor", strokeWidth: 1.5, ...style, fill: "none" };
  return (
    <g className="scientific-figure-drawing">
      {paths.map((path, index) => (
        <path
          // biome-ignore lint/suspicious/noArrayIndexKey: paths have a place and nothing else
          key={index}
          className="real"
          d={svgPathData.pathsD(path.lines)}
          style={getPathStyle(path, base)}
        />
      ))}
    </g>
  );
}

/** Leaders are part of the drawing, and come once the labels are measured. */
function useFigureLabelLayout(key: string): void {
  const subscribe = useCallback(
    (onLayout: () => void) => subscribeFigureLabelLayout(key, onLayout),
    [key],
  );
  useSyncExternalStore(subscribe, () => getFigureLabelLayout(key)?.version);
}

/** Areas have the colour of the lines, only lighter. */
function getPathStyle({ auxiliary, style = {} }: FigurePath, base: CSSProperties): CSSProperties {
  const { dashed, fill, fillColor = base.stroke, fillOpacity = 1, stroke } = style;
  return {
    ...base,
    ...(fill && {
      fill: fillColor,
      fillOpacity: fillOpacity * Number(base.strokeOpacity ?? 1),
    }),
    ...(stroke === false && { stroke: "none" }),
    ...((auxiliary || dashed) && { strokeDasharray: "4 3" }),
  };
}
