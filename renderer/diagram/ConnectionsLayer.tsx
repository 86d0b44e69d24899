/*
 * Turns the connections of a diagram block into arrows between the labels they join. The labels
 * are measured together once per drawing, then each connection gets its path from those boxes, and
 * the control points of the path decide which kind of arrow is drawn. A press is handed to the
 * owner with the connection, or with the entity that groups it.
 */
import type { MouseEvent, ReactNode, TouchEvent } from "react";
import type { FixedContextHandler } from "../editor-view/types.ts";
import { annotationStyles } from "../model/annotationStyles.ts";
import { ArrowPath, type ArrowPathData } from "./ArrowPath.tsx";
import "./connections.css";
import { connectionPathService } from "./connectionPathService.ts";
import { entityStyleInfo } from "./entityStyleInfo.ts";
import { entityStyles } from "./entityStyles.tsx";
import { linkedEntities } from "./linkedEntities.ts";
import type {
  ConnectionEntity,
  ConnectionPath,
  DiagramBlock,
  GroupEntity,
  LabelRefMap,
  StyleIdContext,
} from "./types.ts";

export interface ConnectionsLayerProps {
  readonly data: DiagramBlock;
  readonly refMap: LabelRefMap | undefined;
  readonly selectionCarrier: {
    isSingleSelected(id: string): boolean;
    isInGroupSelected(id: string): boolean;
  };
  readonly fixedContextHandler: Pick<FixedContextHandler, "getDefaultBorderColor">;
  readonly styleIdContext: StyleIdContext;
  onMouseDown(event: MouseEvent | TouchEvent, entity: ConnectionEntity | GroupEntity): void;
}

/** Draws the connections between labels. It measures the labels, so it is drawn again whenever one
 * of them may have moved or grown. */
export function ConnectionsLayer(props: ConnectionsLayerProps): ReactNode {
  const { data, refMap } = props;
  const { connections = [], elements } = data;
  if (!refMap || connections.length === 0) return null;
  const labels = connectionPathService.getIdRectMap(connections, {
    editorRef: refMap,
    editors: elements,
  });
  return connections.map((connection) => {
    // Both ends need a measured box. A connection that lacks one is left out, and the others are
    // still drawn.
    if (!labels.has(connection.fromEditorId) || !labels.has(connection.toEditorId)) return null;
    // Drawing writes to the model here: the result is kept on the connection itself, and an empty
    // result replaces an earlier path too.
    const path = connectionPathService.getCalculatedPosition(connection, labels);
    // The TikZ writer has no page to measure.
    connection.___path = path;
    return path && renderConnection(connection, path, props);
  });
}

function renderConnection(
  connection: ConnectionEntity,
  path: ConnectionPath,
  props: ConnectionsLayerProps,
): ReactNode {
  const { data, selectionCarrier, fixedContextHandler } = props;
  const isSelected = selectionCarrier.isSingleSelected(connection.id);
  const onMouseDown = (event: MouseEvent | TouchEvent) => {
    // A connection in a group is not pressed by itself; its group is looked up among the shapes.
    // When none is found, the press is dropped.
    const entity = connection.isInGroup
      ? linkedEntities.findGroupedEnityFromConnection(connection, data.shapes)
      : connection;
    if (entity) props.onMouseDown(event, entity);
  };
  // ArrowPath takes this value as headAngleByDistance, so it is kept out of the fields that are
  // spread.
  const { angleBy, ...look } = connection;
  return (
    <g
      key={connection.id}
      className="connection-group"
      data-annotation-ids={annotationStyles.getAnnotationClassNames(connection.style)}
    >
      <ArrowPath
        {...look}
        {...toArrowData(path)}
        className="connection"
        thickness={entityStyles.getEntityStyle(connection, "thickness")}
        headAngleByDistance={angleBy}
        isSelected={isSelected}
        // A curve shows its control points instead of the halo.
        isGroupSelected={
          selectionCarrier.isInGroupSelected(connection.id) || (isSelected && !connection.type)
        }
        htmlStyleInfo={entityStyleInfo.getEntityHtmlStyleInfo(
          connection,
          fixedContextHandler.getDefaultBorderColor(),
          props.styleIdContext,
        )}
        onMouseDown={onMouseDown}
      />
    </g>
  );
}

/**
 * No control point gives a line, one a quadratic curve and two a cubic one; the path itself serves
 * as the curve. The result is spread after the fields of the connection, so its type replaces
 * theirs, while the check for the halo still reads the type of the connection.
 */
function toArrowData(path: ConnectionPath): ArrowPathData {
  if (!path.cp) return { type: "straight", data: [path.p1, path.p2] };
  return path.cp2 ? { type: "cubic", data: [path] } : { type: "quadratic", data: [path] };
}
