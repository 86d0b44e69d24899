import type { CubicBezierData, GenericLine } from "../../model/geometry/genericLines.ts";
import { geometry } from "../../model/geometry/geometry.ts";
import { idGenerator } from "../../model/records/idGenerator.ts";
import type { Point } from "../../model/records/types.ts";
import { entitySettings } from "../entities/entitySettings.ts";
import { shapeHitTests } from "../paths/shapeHitTests.ts";
import {
  editorFrameSnapShapes,
  type FrameShape,
  type TextRectInfo,
} from "../snapping/editorFrameSnapShapes.ts";
import type {
  BoundsContext,
  ConnectionEntity,
  ConnectionPath,
  DiagramBlock,
  TemporaryShape,
} from "../types.ts";

interface ConnectedLabel {
  readonly text: TextRectInfo;
  readonly frame: FrameShape;
  /** Of the shape that the label is the text of. */
  readonly outline: readonly GenericLine[] | undefined;
}

/** By label id; labels that aren't rendered are missing. */
export type ConnectedLabels = ReadonlyMap<string, ConnectedLabel>;

/** Where connections run: from the middle of one label to that of the other, as far as their frames. */
export const connectionPathService = {
  getIdRectMap(
    connections: readonly ConnectionEntity[],
    { editorRef, editors, outlines }: BoundsContext,
  ): ConnectedLabels {
    const ids = new Set(connections.flatMap((line) => [line.fromEditorId, line.toEditorId]));
    return new Map(
      [...ids].flatMap((id) => {
        const element = editorRef?.[id]?.editor?.parentElement;
        const label = editors?.[id];
        if (!element || !label?.shape) return [];
        const model = { ...label, shape: label.shape };
        const text = editorFrameSnapShapes.getTextRectInfo(element, model);
        const frame = editorFrameSnapShapes.getFrameShape(model, text);
        return [[id, { text, frame, outline: outlines?.get(id) }] as const];
      }),
    );
  },

  /** Nothing when a label isn't rendered, or when no line shows between the two. */
  getCalculatedPosition(
    connection: ConnectionEntity,
    labels: ConnectedLabels,
  ): ConnectionPath | undefined {
    const from = labels.get(connection.fromEditorId);
    const to = labels.get(connection.toEditorId);
    if (!from || !to) return undefined;
    const path = getPathBetweenCenters(connection, from.text.p, to.text.p);
    return path && cutToFrames(path, from, to);
  },

  createConnectionShapesTemporary: (
    connections: DiagramBlock["connections"],
    labels: ConnectedLabels,
  ): readonly TemporaryShape[] =>
    (connections ?? []).flatMap((connection) => {
      const path = connectionPathService.getCalculatedPosition(connection, labels);
      if (!path) return [];
      const id = idGenerator.nextTemporaryEntity();
      return [{ id, breakDownInfo: { data: [path] }, realId: connection.id }];
    }),
};

function getPathBetweenCenters(
  connection: ConnectionEntity,
  from: Point,
  to: Point,
): ConnectionPath | undefined {
  const { type, data } = connection;
  const aside = entitySettings.getSettings(connection, "perpendicularDistance");
  const { dx, dy } = geometry.calcTranslationExact(aside, from, to);
  const move = ({ x, y }: Point) => ({ x: x + dx, y: y + dy });
  const ends = { p1: move(from), p2: move(to) };
  if (!type) return geometry.pointEquals(from, to) ? undefined : ends;

  const [cp, cp2] = [data?.cp, data?.cp2].map(
    (stored) => stored && move(geometry.toAbsoluteConnectionControlPoint(stored, from, to)),
  );
  if (type === "quadratic") return cp ? { ...ends, cp } : ends;
  return cp && cp2 ? { ...ends, cp, cp2 } : ends;
}

function cutToFrames(
  path: ConnectionPath,
  from: ConnectedLabel,
  to: ConnectedLabel,
): ConnectionPath | undefined {
  // A connection that was moved aside may miss a small frame; it then starts beside it.
  // Shapes have lines inside, too, and the outer one counts.
  const start = Math.max(...getCrossings(path, from));
  const end = Math.min(...getCrossings(path, to));
  const leaves = Number.isFinite(start) ? start : 0;
  const arrives = Number.isFinite(end) ? end : 1;
  if (leaves >= arrives) return undefined;
  const [, rest] = geometry.splitPath(path, leaves);
  return geometry.splitPath(rest, (arrives - leaves) / (1 - leaves))[0];
}

/** The curve parameters at which the path meets the frame. */
function getCrossings(path: ConnectionPath, label: ConnectedLabel): readonly number[] {
  const outline =
    label.outline ??
    editorFrameSnapShapes.frameToTemporaryShape(label.frame).breakDownInfo?.data ??
    [];
  return shapeHitTests.getIntersectsFromPaths([path], outline).map((point) => {
    if (geometry.isLineData(path)) return geometry.ratioAlongLine(point, path.p1, path.p2);
    const cubic: CubicBezierData = geometry.isQuadraticBezierData(path)
      ? geometry.quadraticToCubic(path)
      : path;
    return geometry.nearestPointOnBezier(point, cubic).location;
  });
}
