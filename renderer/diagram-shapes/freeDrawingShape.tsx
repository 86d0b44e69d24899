/*
 * Draws pencil strokes and can turn them into editable curves. A stroke is stored as path pieces
 * in fractions of its box; the outline maps them onto the current box, so moving or resizing
 * changes the box and leaves the pieces alone. Rendering adjusts the style and leaves the drawing
 * to the base class. The settings panel offers the conversion, which asks the registered
 * management for the pieces as they are now placed.
 */
import type { ReactNode } from "react";
import { compositeShapeRegistry } from "../diagram/entities/compositeShapeRegistry.ts";
import type {
  CompositeShapeEntity,
  CurveEntity,
  ShapeSettingsProps,
  ShapeViewProps,
} from "../diagram/types.ts";
import type { PathSegment } from "../model/geometry/genericLines.ts";
import { geometry } from "../model/geometry/geometry.ts";
import { idGenerator } from "../model/records/idGenerator.ts";
import type { BoxFrame } from "./boxFrame.ts";
import { inkOnDarkPage } from "./inkOnDarkPage.ts";
import { OutlineShapeManagement } from "./OutlineShapeManagement.tsx";
import { PanelButton, PanelRow } from "./shapePanels.tsx";
import { defineShape } from "./shapeRow.ts";

interface Stroke {
  /** In fractions of the box. */
  readonly paths: readonly PathSegment[];
}

/** A stroke drawn by hand, which stretches and turns with its box. */
export class FreeDrawingManagement extends OutlineShapeManagement {
  /**
   * The empty paths list is the default, and it yields an outline without lines. There are no snap
   * points, so snaps answers with an empty list.
   */
  constructor() {
    super(
      defineShape({
        type: "free-drawing",
        combines: "never",
        bounds: "outline",
        styles: ["thickness", "strokeColor", "strokeType"],
        defaults: { paths: [] } as Stroke,
        outline: (box, { paths }) => ({ lines: paths.map((piece) => place(piece, box)) }),
        snaps: () => [],
        panel: FreeDrawingSettings,
      }),
    );
  }

  /** Only the pencil makes one. */
  override createShape(): CompositeShapeEntity {
    throw new Error("not implemented");
  }

  /**
   * Passes a changed copy of the props on, so the caller's style object stays as it was. A colour
   * from inkOnDarkPage wins; without one the stroke of styleInfo is kept.
   */
  protected override render(props: ShapeViewProps): ReactNode {
    const { fixedContextHandler, shape, styleInfo } = props;
    const stroke =
      inkOnDarkPage(fixedContextHandler, shape.style?.strokeColor) ?? styleInfo.style.stroke;
    // Without fill "none" an open stroke could be filled as if its ends were joined.
    const round = { strokeLinejoin: "round", strokeLinecap: "round", fill: "none" } as const;
    const style = { ...styleInfo.style, ...round, stroke };
    return super.render({ ...props, styleInfo: { ...styleInfo, style } });
  }
}

/**
 * Scales first and then shifts: x = 0.25 in a box with x0 = 100 and w = 200 lands at 150.
 */
const place = (piece: PathSegment, { h, w, x0, y0 }: BoxFrame): PathSegment =>
  geometry.mapLinePoints(piece, ({ x, y }) => ({ x: x0 + x * w, y: y0 + y * h }));

function FreeDrawingSettings({
  forManyEntities,
  onNewTypeEntityChanged,
}: ShapeSettingsProps): ReactNode {
  // The conversion is offered for a single stroke only.
  if (forManyEntities) return null;
  return (
    <PanelRow>
      <PanelButton
        title="To Curve"
        onPress={() =>
          onNewTypeEntityChanged((stroke) => toCurve(stroke) as unknown as CompositeShapeEntity)
        }
      >
        To Curve
      </PanelButton>
    </PanelRow>
  );
}

/** A line whose points can be edited, where the stroke was drawn. */
function toCurve(drawing: CompositeShapeEntity): CurveEntity {
  // A drawing without a style gives undefined for both, which the new curve then carries.
  const { strokeColor, thickness } = drawing.style ?? {};
  const management = compositeShapeRegistry.getShapeManagement(drawing);
  const pieces = management.getBreakdownInfo(drawing).data as readonly PathSegment[];
  return {
    id: idGenerator.nextDiagramArrowId(),
    type: "cubic",
    data: pieces.map(({ cp, cp2, p1, p2 }) =>
      geometry.toRelativeControlPointCubic({ p1, cp: cp ?? p1, cp2: cp2 ?? p2, p2 }),
    ),
    head: "no",
    tail: "no",
    shaft: "-",
    mVer: 1,
    settings: { isControlPointBreak: true },
    style: { thickness, strokeColor, lineJoin: "round", lineCap: "round" },
  };
}
