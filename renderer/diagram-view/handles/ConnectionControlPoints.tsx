/*
 * Draws draggable handles for the control points of a curved connection, with guide lines to them.
 * The points are stored relative to the two connected ends, so they are made absolute for drawing
 * and relative again while dragging. Each move passes a changed copy of the connection to the
 * context, and the end of the drag is reported separately.
 */
import type { ReactNode } from "react";
import { ControlPointGuides } from "../../diagram/arrows/ControlPointGuides.tsx";
import { connectionPathService } from "../../diagram/arrows/connectionPathService.ts";
import { shapeInteriors } from "../../diagram/entities/shapeInteriors.ts";
import type { ConnectionEntity } from "../../diagram/types.ts";
import { geometry } from "../../model/geometry/geometry.ts";
import type { Point } from "../../model/records/types.ts";
import { ControlHandle } from "./ControlHandle.tsx";
import type { ControlsContext } from "./controlsContext.ts";
import { DragHandle } from "./DragHandle.tsx";

interface ConnectionControlPointsProps {
  readonly connection: ConnectionEntity;
  readonly context: ControlsContext;
}

/** The control points of a curved connection; a straight one has none. */
export function ConnectionControlPoints(props: ConnectionControlPointsProps): ReactNode {
  const { connection, context } = props;
  const { data, fromEditorId, toEditorId, type } = connection;
  const labels = connectionPathService.getIdRectMap([connection], {
    editorRef: context.refMap,
    editors: context.diagramModel.elements,
    outlines: shapeInteriors.findOutlines(context.diagramModel),
  });
  // Both ends are needed as the base for the conversion; if either is not found, nothing is drawn.
  const [from, to] = [labels.get(fromEditorId)?.text.p, labels.get(toEditorId)?.text.p];
  if (!type || !from || !to) return null;
  // A quadratic curve has one control point, any other curved type two.
  const keys = type === "quadratic" ? (["cp"] as const) : (["cp", "cp2"] as const);
  // Starts from the connection that the drag hands over and replaces one key, so the other control
  // point is kept.
  const move = (moved: ConnectionEntity, key: "cp" | "cp2", point: Point) =>
    context.onEntityMoving({
      ...moved,
      data: { ...moved.data, [key]: geometry.toRelativeControlPoint(point, from, to) },
    });
  const handles = keys.flatMap((key) => {
    // A control point that isn't stored gets no handle.
    const stored = data?.[key];
    return stored ? [{ key, at: geometry.toAbsoluteConnectionControlPoint(stored, from, to) }] : [];
  });
  // What shows ends at the frames; the handles belong to the curve between the middles.
  const shown = connectionPathService.getCalculatedPosition(connection, labels);
  // With a single handle both are the same point, so the guides can treat a quadratic curve like a
  // cubic one.
  const [first, last] = [handles[0], handles.at(-1)];
  return (
    <>
      {shown && first && last && (
        <ControlPointGuides cubics={[{ p1: shown.p1, cp: first.at, cp2: last.at, p2: shown.p2 }]} />
      )}
      {handles.map(({ at, key }) => (
        <DragHandle
          key={key}
          context={context}
          start={() => connection}
          onMove={(moved, point) => move(moved, key, point)}
          onEnd={() => context.onEntityMoved()}
        >
          {(press) => (
            <ControlHandle at={at} zoomRatio={context.getDzContainer().zoomRatio} onPress={press} />
          )}
        </DragHandle>
      ))}
    </>
  );
}
