import type { CSSProperties, ReactNode } from "react";
import "../diagram/entities/entities.css";
import { entityStyles } from "../diagram/entities/entityStyles.tsx";
import { selectionHighlight } from "../diagram/entities/selectionHighlight.ts";
import { svgPathData } from "../diagram/paths/svgPathData.ts";
import type { CompositeShapeEntity, ShapeViewProps } from "../diagram/types.ts";
import type { ShapePart } from "./outlinePen.ts";

type AnyViewProps = Omit<ShapeViewProps<CompositeShapeEntity<object>>, "onShapeChanged">;

/** What every shape is drawn in: it takes the press that selects the shape and starts a drag. */
export function ShapeGroup({
  children,
  view: { className, onMouseDown, styleInfo },
}: {
  readonly view: AnyViewProps;
  readonly children: ReactNode;
}): ReactNode {
  return (
    <g className={className} onMouseDown={onMouseDown} onTouchStart={onMouseDown}>
      {styleInfo.defs}
      {children}
    </g>
  );
}

/** Draws the parts, and below them the invisible lines that a pointer hits and a halo shows on. */
export function ShapeParts({
  parts,
  view,
}: {
  readonly parts: readonly ShapePart[];
  readonly view: AnyViewProps;
}): ReactNode {
  const { styleInfo } = view;
  const isSelected = selectionHighlight.isAnySelection(view);
  const drawn = parts.map((part) => {
    const style = getPartStyle(part, styleInfo.style);
    return { ...part, d: svgPathData.pathsD(part.lines), style };
  });
  return (
    <>
      {drawn.map(
        ({ d, paint, style }, index) =>
          // What has a fill is hit by it.
          paint !== "fill" &&
          (isSelected || !entityStyles.hasFillColor(style)) && (
            // biome-ignore lint/suspicious/noArrayIndexKey: parts have a place and nothing else
            <HitOutline key={index} view={view} d={d} />
          ),
      )}
      {drawn.map(({ d, style }, index) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: as above
        <path key={index} className="real" d={d} style={style} />
      ))}
    </>
  );
}

/** Also carries the halo of a selected shape. */
export const HitOutline = ({ d, view }: { readonly d: string; readonly view: AnyViewProps }) => (
  <path
    className="transparent no-print"
    d={d}
    style={selectionHighlight.getSelectionStyle(view, view.shape)}
  />
);

function getPartStyle({ fillRule, paint }: ShapePart, style: CSSProperties): CSSProperties {
  if (paint === "fill") return { ...style, stroke: "none" };
  // The shadow is that of the body.
  if (paint) return { ...style, fill: "none", filter: undefined };
  return fillRule ? { ...style, fillRule } : style;
}
