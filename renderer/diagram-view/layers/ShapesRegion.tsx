/*
 * Draws the shapes of a diagram in list order, so later ones cover earlier ones, and redraws only
 * those that changed. Each entity goes through a memoized component that picks the drawing
 * function for its kind; a group renders its members through the same component, so nesting can go
 * to any depth. The props of the region travel down as one object, from which the drawing
 * functions take selection flags, styles and handlers. Presses inside a group are redirected to
 * its outermost group.
 */
import { type MouseEvent, memo, type ReactNode, type TouchEvent } from "react";
import { ArrowPath } from "../../diagram/arrows/ArrowPath.tsx";
import { compositeShapeRegistry } from "../../diagram/entities/compositeShapeRegistry.ts";
import { entityClassifier } from "../../diagram/entities/entityClassifier.ts";
import { entityStyleInfo } from "../../diagram/entities/entityStyleInfo.ts";
import type { SelectionCarrier } from "../../diagram/entities/SelectionCarrier.ts";
import { polygonRenderer } from "../../diagram/paths/polygonRenderer.tsx";
import type {
  ArrowEntity,
  CompositeShapeEntity,
  DiagramEntity,
  EntityPress,
  GroupMember,
  PolygonEntity,
  ShapeEntity,
  StyleIdContext,
  SubSelection,
} from "../../diagram/types.ts";
import type { FixedContextHandler } from "../../editor-view/types.ts";
import { geometry } from "../../model/geometry/geometry.ts";
import { annotationStyles } from "../../model/styles/annotationStyles.ts";
import { classNames } from "../../ui/dom/classNames.ts";

interface ShapesRegionProps {
  readonly shapes: readonly ShapeEntity[];
  readonly carrier: SelectionCarrier;
  readonly styleContext: StyleIdContext;
  readonly fixedContextHandler: FixedContextHandler;
  readonly onSelect: EntityPress;
  /** A double click on a line or polygon: it gets a new point there. */
  readonly onSplit: (event: MouseEvent, entity: ArrowEntity | PolygonEntity) => void;
  readonly onShapeChanged: (shape: CompositeShapeEntity) => void;
  readonly getBaseElement: () => Element | null;
  /** What shapes tell the diagram around them. */
  readonly diagramFixedCtxHandler: unknown;
}

/** Lines, polygons, shapes of the library and groups, from bottom to top. */
export const ShapesRegion = (props: ShapesRegionProps): ReactNode => (
  <g className="shapes-region" style={{ stroke: "black", fill: "none" }}>
    {props.shapes.map((shape) => (
      <Entity key={shape.id} entity={shape} onPress={props.onSelect} region={props} />
    ))}
  </g>
);

/**
 * Compares what two carriers say about one entity. This works only if a selection change brings a
 * new carrier: one changed in place would be compared with itself and look the same. The
 * sub-selection matters only for a selected entity, so moving it leaves all others alone.
 */
function isDrawnAlike(id: string, a: SelectionCarrier, b: SelectionCarrier): boolean {
  const [before, now] = [a.getFlags(id), b.getFlags(id)];
  return (
    before.isSelected === now.isSelected &&
    before.isGroupSelected === now.isGroupSelected &&
    before.remoteSelectedColor === now.remoteSelectedColor &&
    (!now.isSelected || a.getSubSelection() === b.getSubSelection())
  );
}

interface EntityProps<Shown extends GroupMember = GroupMember> {
  readonly entity: Shown;
  /** Of a group's member: selects the outermost group. */
  readonly onPress: EntityPress;
  /**
   * The region is a new object on each render, so the memo compares its styleContext and the
   * carrier's flags instead of the object. A change in another of its props alone doesn't redraw
   * an entity.
   */
  readonly region: ShapesRegionProps;
}

/** A drag draws only what it changes: the handlers stay the same, and records never change. */
const Entity = memo(
  function Entity({ entity, onPress, region }: EntityProps): ReactNode {
    const drawing = drawEntity({ entity, onPress, region });
    // Not every kind of entity has a style, hence the check. The extra group is added only if
    // there are annotations and something was drawn.
    const annotations = annotationStyles.getAnnotationClassNames(
      "style" in entity ? entity.style : undefined,
    );
    return drawing && annotations ? <g data-annotation-ids={annotations}>{drawing}</g> : drawing;
  },
  (previous, next) =>
    previous.entity === next.entity &&
    previous.region.styleContext === next.region.styleContext &&
    isDrawnAlike(next.entity.id, previous.region.carrier, next.region.carrier),
);

/**
 * The first matching kind decides. The narrowed entity is passed on in a new object so that each
 * function gets its own type, and an entity of no known kind draws nothing.
 */
function drawEntity({ entity, onPress, region }: EntityProps): ReactNode {
  if (entityClassifier.isShapeArrow(entity)) return drawLine({ entity, onPress, region });
  if (entityClassifier.isPrimitiveShape(entity)) return drawPolygon({ entity, onPress, region });
  if (entityClassifier.isCompositeShape(entity)) return drawComposite({ entity, onPress, region });
  if (!entityClassifier.isGroupedEntity(entity)) return null;
  // An entity listed directly in the region is outermost; any other group is a member. The search
  // is by identity, so the list must hold the very object that is drawn.
  const isMember = !region.shapes.includes(entity);
  // The outermost group replaces the pressed entity by itself, and inner groups hand that handler
  // on. If group A holds group B and B holds a line, a press on the line reports A. The handler is
  // new on each render, which costs nothing because the memo doesn't compare onPress.
  const pressGroup: EntityPress = isMember ? onPress : (event) => onPress(event, entity);
  return (
    <g
      className={classNames(
        "grouped-shape",
        region.carrier.isSingleSelected(entity.id) && "selected",
      )}
    >
      {entity.entities.map((member) => (
        <Entity key={member.id} entity={member} onPress={pressGroup} region={region} />
      ))}
    </g>
  );
}

const getStyle = (
  entity: DiagramEntity,
  { fixedContextHandler, styleContext }: ShapesRegionProps,
) =>
  entityStyleInfo.getEntityHtmlStyleInfo(
    entity,
    fixedContextHandler.getDefaultBorderColor(),
    styleContext,
  );

/**
 * The entity is spread first, so the selection flags and the handlers below take precedence over
 * fields of the same name.
 */
function drawLine({ entity, onPress, region }: EntityProps<ArrowEntity>): ReactNode {
  const selection = region.carrier.getFlags(entity.id);
  const look = {
    ...entity,
    ...selection,
    thickness: entity.style?.thickness,
    htmlStyleInfo: getStyle(entity, region),
    className: getClassName("connection", selection),
    onMouseDown: (event: MouseEvent | TouchEvent) => onPress(event, entity),
    onDoubleClick: (event: MouseEvent) => region.onSplit(event, entity),
  };
  // A line without a type is straight and uses its data as it is. Others are cubic curves, whose
  // control points are stored relative and must be made absolute before they are drawn.
  if (!entity.type) return <ArrowPath {...look} type="straight" data={entity.data} />;
  const data = geometry.toAbsoluteControlPointCubics(entity.data);
  return <ArrowPath {...look} headAngleByDistance={entity.angleBy} type="cubic" data={data} />;
}

/**
 * The press handler is handed over unbound, as an EntityPress that takes the entity as its second
 * argument, whereas drawLine binds the entity beforehand. Only curves need their control points
 * converted; the corners of a plain polygon are drawn from the data directly.
 */
function drawPolygon({ entity, onPress, region }: EntityProps<PolygonEntity>): ReactNode {
  const selection = region.carrier.getFlags(entity.id);
  const view = {
    className: getClassName("shape", selection),
    styleInfo: getStyle(entity, region),
    selection,
    onMouseDown: onPress,
    onDoubleClick: (event: MouseEvent) => region.onSplit(event, entity),
  };
  return entity.type === "polygon"
    ? polygonRenderer.renderPolygon(entity, entity.data, view)
    : polygonRenderer.renderPolygonCurve(
        entity,
        geometry.toAbsoluteControlPointCubics(entity.data),
        view,
      );
}

function drawComposite({ entity, onPress, region }: EntityProps<CompositeShapeEntity>): ReactNode {
  // The registry decides which component draws the shape. It should return the same component for
  // the same kind each time, as React remounts the view, and loses its state, when the type
  // changes.
  const View = compositeShapeRegistry.getShapeManagement(entity).getComponent();
  const selection = region.carrier.getFlags(entity.id);
  // Passed only to a selected shape, which matches isDrawnAlike: an unselected one isn't redrawn
  // when the sub-selection changes, so it must not depend on it.
  const subSelection: SubSelection | undefined = selection.isSelected
    ? region.carrier.getSubSelection()
    : undefined;
  return (
    <View
      {...selection}
      shape={entity}
      className={getClassName("composite-shape", selection)}
      styleInfo={getStyle(entity, region)}
      subSelection={subSelection}
      onShapeChanged={region.onShapeChanged}
      onMouseDown={(event) => onPress(event, entity)}
      fixedContextHandler={region.fixedContextHandler}
      getBaseElement={region.getBaseElement}
      diagramFixedCtxHandler={region.diagramFixedCtxHandler}
    />
  );
}

/**
 * The two selection classes are independent, so an entity can carry both, one or neither after its
 * base name.
 */
const getClassName = (
  name: string,
  { isGroupSelected, isSelected }: ReturnType<SelectionCarrier["getFlags"]>,
): string =>
  classNames(name, isSelected && "selected", isGroupSelected && "group-selected") as string;
