/*
 * Turns presses, drags and double clicks on a diagram into selections and moves. A press is
 * claimed first, then changes the selection, and may then start a drag in the one tracker that all
 * moves share. The tracker's callbacks prepare the move at the first step, show each step in the
 * view's state and commit what is shown at the end. The committed diagram in the view's props
 * stays the basis throughout, so an unfinished drag leaves it untouched. Handles of the selection
 * follow the same path of showing first and committing last.
 */
import { createRef, type MouseEvent, type TouchEvent } from "react";
import type { ConnectionFinder } from "../diagram/arrows/ConnectionFinder.tsx";
import { spreadConnections } from "../diagram/arrows/connectionSpread.ts";
import { diagramPlacement } from "../diagram/diagramPlacement.ts";
import { findSelectableId } from "../diagram/diagramSelection.ts";
import { entityBounds } from "../diagram/entities/entityBounds.ts";
import { entityClassifier } from "../diagram/entities/entityClassifier.ts";
import { entityUpdater } from "../diagram/entities/entityUpdater.ts";
import { findLabelCover } from "../diagram/entities/labelCovers.ts";
import { putBack, type TransformedEntities } from "../diagram/entities/selectionTransforms.ts";
import { shapeInteriors } from "../diagram/entities/shapeInteriors.ts";
import type {
  ArrowEntity,
  ConnectionEntity,
  DiagramEntity,
  LabelEditorModel,
  PolygonEntity,
  ShapeEntity,
  SubSelection,
} from "../diagram/types.ts";
import { editAreaDom } from "../editor-view/editAreaDom.ts";
import { ZoomAwareDragTracker } from "../editor-view/ZoomAwareDragTracker.ts";
import { zoomRectGeometry } from "../editor-view/zoomRectGeometry.ts";
import { scheduler } from "../model/environment/scheduler.ts";
import { geometry } from "../model/geometry/geometry.ts";
import type { Box, Point } from "../model/records/types.ts";
import { batchedUpdates } from "../ui/dom/batchedUpdates.ts";
import { CursorEventInfoBuilder } from "../ui/dom/cursorEventInfo.ts";
import { pointerEvents } from "../ui/dom/pointerEvents.ts";
import { DoubleTap } from "./DoubleTap.ts";
import type { DiagramHost } from "./diagramHost.ts";
import { type EntityMove, moveStep, prepareMove } from "./entityMove.ts";
import { isInEditedLabel } from "./layers/LabelEditor.tsx";
import type { RectangleSelectionLayer } from "./layers/RectangleSelectionLayer.tsx";
import { splitLineAt } from "./lineSplitting.ts";

/**
 * Travels with one drag from the press to its end. The move is missing at first and is filled in
 * by the first step, so each press needs an object of its own.
 */
interface MovingData {
  move?: EntityMove | undefined;
  /** What was pressed, when the drag is to move something else. */
  readonly label?: LabelEditorModel | undefined;
  /** What the drag selects first: the shape whose text was pressed. */
  readonly shapeId?: string | undefined;
}

/**
 * What a press on a diagram does, and the drag that may follow it. A drag computes the diagram anew
 * from the committed one at each step; its end hands the last one to the document.
 */
export class DiagramGestures {
  readonly selectionLayer = createRef<RectangleSelectionLayer>();
  readonly connectionFinder = createRef<ConnectionFinder>();
  private readonly view: DiagramHost;
  /**
   * The container is asked for through a function because fields are set up before the constructor
   * body has assigned the view.
   */
  private readonly moving = new ZoomAwareDragTracker<MovingData>(undefined, () =>
    this.view.getDzContainer(),
  );
  /**
   * Written by claimPress and read by the hit tests for labels, which therefore have to run after
   * the press was claimed.
   */
  private lastPress = { left: 0, top: 0 };

  constructor(view: DiagramHost) {
    this.view = view;
    // Waiting until the drag starts lets a plain click keep the text selected, while a drag takes
    // the whole shape. The move is prepared from the selection, so the shape must be selected by
    // then.
    this.moving.onMovingStarted = (_event, _point, { customData: { shapeId } }) => {
      if (shapeId) this.view.selectedOf.select(shapeId);
    };
    this.moving.onMoving = (delta, _point, { customData }, event) => {
      const { altKey, ctrlKey } = event as globalThis.MouseEvent;
      // Once there is a move it is kept, so Alt counts when the move is prepared and not when it
      // is pressed later. Ctrl is read anew at each step.
      customData.move ??= this.initDataForMoving(altKey);
      this.processShapeMoving(zoomRectGeometry.toPoint(delta), customData.move, ctrlKey);
    };
    this.moving.onMoved = ({ customData: { label }, didMove }) => {
      // A click on a label over a selected shape left the selection alone at the press, in case a
      // drag followed. Now that nothing moved, the label is selected after all.
      if (label && !didMove) this.view.selectedOf.select(label.id);
      else this.view.commitShown();
    };
  }

  /** The editor leaves its caret where it is, but gets the keys. */
  private readonly claimPress = (event: MouseEvent | TouchEvent): void => {
    this.lastPress = pointerEvents.getLeftTopFromEvent(event);
    const info = CursorEventInfoBuilder.getBuilder(pointerEvents.getCustomEventInfo(event));
    // This mark is what pressCanvas looks for. Without it a press on an entity that bubbles up to
    // the canvas would be handled there again and replace the selection.
    pointerEvents.setCustomInfo(event, info.withHandledCursorSelected().build());
    const { isMathTypeFocused, requestMathTypeFocus } = this.view.getMtFuncs();
    if (!isMathTypeFocused()) requestMathTypeFocus();
  };

  private readonly pressCanvas = (event: MouseEvent | TouchEvent): void => {
    const isHandled = pointerEvents.getCustomEventInfo(event)?.handledCursorSelected;
    if (isHandled || isInEditedLabel(event.target)) return;
    this.claimPress(event);
    const data = this.view.getModel();
    const carrier = this.view.createCarrier(data);
    const isLeft = pointerEvents.isLeftButtonOrTouch(event);
    // What is selected has the menu.
    if (!isLeft && (carrier.selectedIdSet().size > 0 || editAreaDom.isOnHighlight(event))) return;
    const shape = shapeInteriors.findShapeAround(data, this.getPlace(event));
    // A right press means whichever shape lies around it. A left press means the shape when it is
    // selected already and is no frame; otherwise it selects the shape below and can still draw a
    // selection rectangle.
    const isMeant =
      shape &&
      (!isLeft || (carrier.isAnySelected(shape.id) && !shapeInteriors.isFrame(data, shape)));
    if (isMeant) {
      this.pressEntity(event, shape);
      return;
    }
    if (shape) this.view.selectedOf.select(shape.id, event);
    else this.view.selectedOf.selectDiagram();
    // Also from inside an outline a drag frames what is there.
    if (isLeft) this.selectionLayer.current?.setMouseDown(event);
  };

  private getPlace(event: MouseEvent | TouchEvent): Point {
    // Gives the place in the canvas's own coordinates, with the zoom taken into account. The
    // canvas has to be mounted, as the cast hides a null.
    const position = zoomRectGeometry.getPosFromAbsToElement(
      pointerEvents.getLeftTopFromEvent(event),
      this.view.canvas.current as Element,
      this.view.getDzContainer(),
    );
    return zoomRectGeometry.toPoint(position);
  }

  /** In a closed shape it writes; on a figure, plot or chart it opens what that one's button opens. */
  private readonly doubleClickCanvas = (event: MouseEvent): void => {
    if (isInEditedLabel(event.target)) return;
    event.stopPropagation();
    // Writing inside a shape comes first and ends the matter. Otherwise the double click must be
    // on a shape or label, or within the box of a figure, before a settings button is looked for.
    if (this.view.writeInside(this.getPlace(event))) return;
    const isOnShape = (event.target as Element).closest(".composite-shape, dg-editor-container");
    if (!isOnShape && !this.pressFigureAround(event)) return;
    // The press has selected the shape, and its buttons may still be on their way.
    scheduler.waitALitteWhile(() => {
      // A plot button inside this canvas goes before a figure button, which may stand anywhere in
      // the page. If neither has appeared by then, nothing happens.
      const button =
        this.view.canvas.current?.querySelector<HTMLElement>(".plot-settings-icon-wrapper") ??
        document.querySelector<HTMLElement>("[data-scientific-figure-edit]");
      button?.click();
    });
  };

  /** Between its lines a figure leaves presses to the canvas. */
  private pressFigureAround({ clientX, clientY }: MouseEvent): boolean {
    const figures = this.view.canvas.current?.querySelectorAll(".scientific-figure-drawing") ?? [];
    // Where figures overlap, the last one in document order is taken. A point exactly on the
    // border of a box does not count as inside.
    const figure = [...figures].findLast((each) => {
      const { bottom, left, right, top } = each.getBoundingClientRect();
      return clientX > left && clientX < right && clientY > top && clientY < bottom;
    });
    if (!figure) return false;
    pointerEvents.triggerMouseEvent(figure, "mousedown");
    // The mousedown may start a drag, so the mouseup has to follow to end it.
    pointerEvents.triggerMouseEvent(figure, "mouseup");
    return true;
  }

  /**
   * These fields must stay below the handlers they name, since fields are set in order and would
   * otherwise hold undefined. The handlers listed after the spread win over any of the same name
   * from DoubleTap.
   */
  readonly canvasHandlers = {
    ...new DoubleTap().handlers,
    onMouseDown: this.pressCanvas,
    onTouchStart: this.pressCanvas,
    onDoubleClick: this.doubleClickCanvas,
  };

  readonly pressEntity = (event: MouseEvent | TouchEvent, entity: DiagramEntity): void => {
    this.claimPress(event);
    const isLeft = pointerEvents.isLeftButtonOrTouch(event);
    if (!isLeft && editAreaDom.isOnHighlight(event)) return;
    const isLabel = entityClassifier.isDiagramEditor(entity);
    // The selection stays as it is here, so that the drag moves the selected shape below the
    // label. With Shift the press is meant for the selection and takes the usual way.
    if (isLabel && isLeft && !event.shiftKey && this.isOnSelectedShape(entity)) {
      this.startMoving(event, { label: entity });
      return;
    }
    // Looked up before the selection changes, because a text that is already selected is to be
    // dragged by itself.
    const shapeId = isLabel && !event.shiftKey ? this.findShapeDraggedBy(entity) : undefined;
    // The drag that may follow moves what is selected then.
    batchedUpdates.in(() =>
      this.view.selectedOf.select(entity.id, { shiftKey: isLeft && event.shiftKey }),
    );
    // A right press changes the selection but starts no drag.
    if (isLeft) this.startMoving(event, { shapeId });
  };

  /** The shape whose text it is. A letter in a figure names something there and is meant itself, and so is
   * a text that was selected before. */
  private findShapeDraggedBy(text: LabelEditorModel): string | undefined {
    const data = this.view.getModel();
    if (this.view.createCarrier(data).isAnySelected(text.id)) return undefined;
    // The first shape found for the text is used; if there is none, the id is undefined and the
    // drag moves the text itself.
    const [id] = shapeInteriors.findShapeIds(data, [text.id]);
    const shape = data.shapes?.find((each) => each.id === id);
    const isInFigure =
      shape && (shapeInteriors.isFigure(shape) || this.isInLargeCircle(text, shape));
    return isInFigure ? undefined : id;
  }

  /** Small ones are also the nodes of graphs, which go along with their text. */
  private isInLargeCircle(text: LabelEditorModel, shape: ShapeEntity): boolean {
    const outer = shape.type === "circle" && entityBounds.get(shape, {});
    const inner = entityBounds.handleForText(text, this.view.getLabelRefMap());
    // The circle must be more than four times as large as the text in both directions. Around a
    // text 20 wide and 10 high, a circle of 100 counts as large (100 > 80 and 100 > 40), but one
    // of 80 does not, as 80 > 80 fails. For other shapes outer is false, and so is the result.
    const isSmall = (getSize: (box: Box) => number) => outer && getSize(outer) > 4 * getSize(inner);
    return Boolean(isSmall(geometry.rectWidth) && isSmall(geometry.rectHeight));
  }

  /** Labels lie over all shapes. Where a selected one is below, a drag moves that; a click still means
   * the label. */
  private isOnSelectedShape(label: LabelEditorModel): boolean {
    const data = this.view.getModel();
    const carrier = this.view.createCarrier(data);
    const texts = shapeInteriors.findTexts(data, carrier.selectedIdSet());
    // The text of a selected shape counts as lying on it wherever it was pressed, unless the text
    // is selected too.
    if (texts.some(({ id }) => id === label.id) && !carrier.isAnySelected(label.id)) return true;
    const { left, top } = this.lastPress;
    const { current: canvas } = this.view.canvas;
    // All elements at the place of the press are searched, not just the topmost, because the label
    // itself covers the shape. The check with the canvas keeps out selected shapes of other
    // diagrams in the page.
    return document
      .elementsFromPoint(left, top)
      .some(
        (hit) =>
          canvas?.contains(hit) && hit.matches(":is(.selected, .group-selected) > .transparent"),
      );
  }

  readonly pressShape = (event: MouseEvent | TouchEvent, shape: DiagramEntity): void => {
    const data = this.view.getModel();
    // The place of the press goes along with the shape that received the event, and
    // findPressedShape has the last word on which entity is pressed.
    this.pressEntity(event, shapeInteriors.findPressedShape(data, shape, this.getPlace(event)));
  };

  readonly pressSelection = (event: MouseEvent | TouchEvent): void => {
    // The selection is not touched, so a group stays together and is dragged as a whole.
    this.claimPress(event);
    if (pointerEvents.isLeftButtonOrTouch(event)) this.startMoving(event);
  };

  readonly startConnection = (label: LabelEditorModel, event: MouseEvent | TouchEvent): void => {
    const finder = this.connectionFinder.current;
    // Leaving before the press is claimed keeps it open to the canvas handler.
    if (!finder || !this.view.canvas.current) return;
    this.claimPress(event);
    finder.setInfo(this.view.canvas.current);
    finder.startAt(label, event);
  };

  /** A click on a handle means the label that it lies on, unless that is selected. */
  readonly selectLabelBelow = (): boolean => {
    // The place comes from the last claimed press, so a handle has to claim its press before it
    // asks this. The result tells the handle whether the click has been used up.
    const cover = findLabelCover(this.view.canvas.current, this.lastPress);
    const id = cover?.parentElement?.dataset.editorId;
    const data = this.view.getModel();
    if (!id || this.view.createCarrier(data).isAnySelected(findSelectableId(data, id)))
      return false;
    // The cover gets a full press and release, so the label is selected by its own handlers and no
    // drag is left open.
    pointerEvents.triggerMouseEvent(cover, "mousedown");
    pointerEvents.triggerMouseEvent(cover, "mouseup");
    return true;
  };

  readonly splitLine = (event: MouseEvent, entity: ArrowEntity | PolygonEntity): void => {
    if (!this.view.canvas.current || !this.view.getMtFuncs().allowEdit()) return;
    const split = splitLineAt(entity, this.getPlace(event));
    // Getting the same object back means that nothing was split, and then no change is reported.
    if (split !== entity) this.view.onEntityChanged(split);
  };

  readonly selectInRectangle = (box: Box): void => {
    const ids = diagramPlacement.getShapeIdsIntersectWithRect(
      box,
      this.view.props.data,
      this.view.getLabelRefMap(),
      this.view.canvas.current as Element,
      this.view.getDzContainer(),
    );
    // Also when it caught nothing: Delete must not take the diagram then.
    this.view.selectedOf.selectGroup(ids);
  };

  // Moving what is selected

  cancel(): void {
    this.moving.cancel();
  }

  private startMoving(event: MouseEvent | TouchEvent, data: MovingData = {}): void {
    // Where editing is not allowed a press still selects, but no drag begins.
    if (!this.view.canvas.current || !this.view.getMtFuncs().allowEdit()) return;
    this.moving.setBaseElement(this.view.canvas.current);
    this.moving.mouseDown(event, data);
  }

  private initDataForMoving(duplicate: boolean): EntityMove | undefined {
    // Uses the committed diagram and the selection as it is at the first step, after
    // onMovingStarted may have changed it.
    const move = prepareMove(
      this.view.props.data,
      this.view.createCarrier(this.view.props.data),
      this.view.getLabelRefMap(),
      duplicate,
    );
    // When duplicating, the selection passes to the entities of the move, so that what is dragged
    // is also what is selected afterwards.
    if (move && duplicate) this.view.selectedOf.selectGroup(move.entities.map(({ id }) => id));
    return move;
  }

  private processShapeMoving(delta: Point, move: EntityMove | undefined, isCtrl: boolean): void {
    if (!move) return;
    // Each step starts from the committed diagram and not from the one on show. Otherwise the
    // distance would be added again at every step, and a snap in one step would carry over into
    // the next.
    const { diagram, snapPoints } = moveStep(this.view.props.data, move, delta, {
      isCtrl,
      ignoresGuides: Boolean(this.view.state.hidesGuides),
      refMap: this.view.getLabelRefMap(),
      zoom: this.view.getDzContainer(),
    });
    // This only shows the step; the document learns of it when onMoved calls commitShown.
    this.view.setState({ data: diagram, snapPoints });
  }

  // Handles

  private readonly onEntityMoving = (entity: DiagramEntity): void =>
    this.view.setState({ data: entityUpdater.changeEntityInData(this.view.props.data, entity) });

  /**
   * A handle that passes its final entity has that one reported. One that passes nothing, as after
   * a change of several entities, has what is on show committed.
   */
  private readonly onEntityMoved = (entity?: DiagramEntity): void => {
    if (entity) this.view.onEntityChanged(entity);
    else this.view.commitShown();
  };

  private readonly onEntitiesChanging = (changed: TransformedEntities): void => {
    const { data } = this.view.props;
    // The changed entities are put back into the committed diagram, so the steps of a resize do
    // not build on each other.
    this.view.setState({ data: putBack(data, this.view.createCarrier(data), changed) });
  };

  readonly addConnection = (connection: ConnectionEntity): void => {
    const { data } = this.view.props;
    // The new connection is added first and then named again, so that spreading can arrange it
    // together with those already there.
    const connections = spreadConnections([...(data.connections ?? []), connection], connection);
    this.view.raiseDataChanged({ ...data, connections }, [connection.id]);
  };

  readonly onSnapPoint = (point: Point | undefined): void =>
    this.view.setState({ snapPoints: point && [point] });

  /** What every handle needs. */
  readonly pressContext = {
    claimPress: this.claimPress,
    // The container and the canvas are fetched at each call, because neither the view nor the
    // mounted canvas exists yet when this object is built.
    getDzContainer: () => this.view.getDzContainer(),
    getRootElement: () => this.view.canvas.current,
  };

  /** What those of the selection need besides. */
  readonly selectionHandles = {
    ...this.pressContext,
    selectLabelBelow: this.selectLabelBelow,
    onEntityMoving: this.onEntityMoving,
    onEntitiesChanging: this.onEntitiesChanging,
    onEntityMoved: this.onEntityMoved,
    onSnapPoint: this.onSnapPoint,
    onSubSelectionChanged: (subSelection: SubSelection | undefined) =>
      this.view.selectedOf.setSubSelection(subSelection),
  };
}
