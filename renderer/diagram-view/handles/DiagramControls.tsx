/*
 * Chooses the handles for the current selection by the number of entities and the kind of the
 * first one. Several entities, or one group, get a transform box with a handle that moves them,
 * while a single line, connection or library shape goes to a component of its own. The tests run
 * in order and the first match returns; an empty selection or an unmatched entity draws nothing.
 */
import type { ReactNode } from "react";
import { compositeShapeRegistry } from "../../diagram/entities/compositeShapeRegistry.ts";
import { entityClassifier } from "../../diagram/entities/entityClassifier.ts";
import type { DiagramBlock, DiagramEntity } from "../../diagram/types.ts";
import { ConnectionControlPoints } from "./ConnectionControlPoints.tsx";
import type { HandlePress } from "./ControlHandle.tsx";
import type { ControlsContext } from "./controlsContext.ts";
import { LineControlPoints } from "./LineControlPoints.tsx";
import { ShapeControlPoints } from "./ShapeControlPoints.tsx";
import { TransformControls } from "./TransformControls.tsx";

interface DiagramControlsProps {
  /** What is selected, as it is shown. */
  readonly entities: readonly DiagramEntity[];
  readonly allEditors: DiagramBlock["elements"];
  readonly context: ControlsContext;
  readonly onMovePress: HandlePress;
}

/** The handles of what is selected. */
export function DiagramControls(props: DiagramControlsProps): ReactNode {
  const { allEditors, context, entities, onMovePress } = props;
  const [entity, ...others] = entities;
  if (!entity) return null;
  const common = { context, allEditors };
  // No rotation or skew is passed for several entities, so TransformControls takes both as 0.
  if (others.length > 0) {
    return <TransformControls {...common} entities={entities} onMovePress={onMovePress} />;
  }
  // The members are framed, but rotation and skew come from the group's own data.
  if (entityClassifier.isGroupedEntity(entity)) {
    return (
      <TransformControls
        {...common}
        key={entity.id}
        entities={entity.entities}
        rotation={entity.data?.rotation}
        skewX={entity.data?.skewX}
        onMovePress={onMovePress}
      />
    );
  }
  if (entityClassifier.isLineOrPolygon(entity)) {
    // The key makes React mount a new component when another line is selected, and the unmount
    // cancels a drag still under way.
    return <LineControlPoints key={entity.id} entity={entity} context={context} />;
  }
  if (entityClassifier.isConnection(entity)) {
    return <ConnectionControlPoints key={entity.id} connection={entity} context={context} />;
  }
  if (entityClassifier.isCompositeShape(entity)) {
    // Only the presence of this function counts here: a shape that has it also gets a turning
    // handle.
    const { getRotationPoints } = compositeShapeRegistry.getShapeManagement(entity);
    return (
      <g key={entity.id}>
        <ShapeControlPoints shape={entity} context={context} />
        {getRotationPoints && (
          <TransformControls
            {...common}
            entities={entities}
            rotation={entity.data.rotation}
            skewX={entity.data.skewX}
            hasOutline={false}
            isResizable={false}
            isSkewable={false}
          />
        )}
      </g>
    );
  }
  if (!entityClassifier.isDiagramEditor(entity)) return null;
  // A label without a stored size can be turned and skewed, but gets no resize handles.
  const { rotation, size, skewX } = entity.shape.data;
  return (
    <TransformControls
      {...common}
      key={entity.id}
      entities={entities}
      rotation={rotation}
      skewX={skewX}
      hasOutline={false}
      isResizable={Boolean(size)}
    />
  );
}
