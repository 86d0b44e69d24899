/*
 * Draws the connections between labels, with their course calculated anew at each render. The
 * rectangles of the labels are gathered first, then each connection gets its path from them, and
 * toPathData brings that into the form ArrowPath takes. The carrier tells what is selected, and a
 * press hands the connection itself to onSelect.
 */
import type { ReactNode } from "react";
import { ArrowPath, type ArrowPathData } from "../../diagram/arrows/ArrowPath.tsx";
import { connectionPathService } from "../../diagram/arrows/connectionPathService.ts";
import { entityStyleInfo } from "../../diagram/entities/entityStyleInfo.ts";
import type { SelectionCarrier } from "../../diagram/entities/SelectionCarrier.ts";
import { shapeInteriors } from "../../diagram/entities/shapeInteriors.ts";
import type {
  ConnectionPath,
  DiagramBlock,
  EntityPress,
  LabelRefMap,
  StyleIdContext,
} from "../../diagram/types.ts";
import type { FixedContextHandler } from "../../editor-view/types.ts";
import type { CubicBezierData } from "../../model/geometry/genericLines.ts";
import { geometry } from "../../model/geometry/geometry.ts";
import { annotationStyles } from "../../model/styles/annotationStyles.ts";

interface ConnectionsLayerProps {
  readonly data: DiagramBlock;
  readonly refMap: LabelRefMap;
  readonly carrier: SelectionCarrier;
  readonly styleContext: StyleIdContext;
  readonly fixedContextHandler: FixedContextHandler;
  readonly onSelect: EntityPress;
}

/** The lines between labels, from frame to frame. */
export function ConnectionsLayer(props: ConnectionsLayerProps): ReactNode {
  const { carrier, data, fixedContextHandler, onSelect, refMap, styleContext } = props;
  const { connections = [], elements } = data;
  // Outlines are looked for only when there is a connection that could need them.
  const labels = connectionPathService.getIdRectMap(connections, {
    editorRef: refMap,
    editors: elements,
    outlines: connections.length > 0 ? shapeInteriors.findOutlines(data) : undefined,
  });
  const drawn = connections.flatMap((connection) => {
    const { fromEditorId, toEditorId } = connection;
    // Both ends need a rectangle. A connection that is skipped here keeps the ___path of an
    // earlier render.
    if (!labels.has(fromEditorId) || !labels.has(toEditorId)) return [];
    const path = connectionPathService.getCalculatedPosition(connection, labels);
    // This changes the model object in place during rendering. An undefined path is stored as
    // well, so an old one doesn't remain when none can be calculated.
    connection.___path = path;
    // The empty array drops the connection, and the pair tells the type checker that the path is
    // there.
    return path ? [{ connection, path }] : [];
  });
  return (
    <g className="connections">
      {drawn.map(({ connection, path }) => {
        const { id } = connection;
        const isSelected = carrier.isSingleSelected(id);
        // The calculated type and data are spread after the connection's own and replace them. The
        // checks of connection.type further down still read the stored type, which is empty for a
        // straight connection.
        return (
          <g
            key={id}
            className="connection-group"
            data-annotation-ids={annotationStyles.getAnnotationClassNames(connection.style)}
          >
            <ArrowPath
              {...connection}
              {...toPathData(path)}
              className="connection"
              headAngleByDistance={connection.type && connection.angleBy}
              thickness={connection.style?.thickness}
              isSelected={isSelected}
              noControlPointGuideLine
              // A straight one has no handles that would show it.
              isGroupSelected={carrier.isInGroupSelected(id) || (isSelected && !connection.type)}
              htmlStyleInfo={entityStyleInfo.getEntityHtmlStyleInfo(
                connection,
                fixedContextHandler.getDefaultBorderColor(),
                styleContext,
              )}
              onMouseDown={(event) => onSelect(event, connection)}
            />
          </g>
        );
      })}
    </g>
  );
}

/**
 * The order of the tests counts: what is neither a line nor quadratic is taken for a cubic without
 * a check. Another form of path would need its own branch before the last return.
 */
function toPathData(path: ConnectionPath): ArrowPathData {
  if (geometry.isLineData(path)) return { type: "straight", data: [path.p1, path.p2] };
  return geometry.isQuadraticBezierData(path)
    ? { type: "quadratic", data: [path] }
    : { type: "cubic", data: [path as CubicBezierData] };
}
