/*
 * Renders one diagram of a document and turns presses, drags and menu requests into new versions
 * of its block. Props carry the document's diagram and selection, and state.data carries what a
 * drag has made so far. A press is claimed, changes the selection and may start a drag; the moves
 * fill the state, and raiseDataChanged clears it and passes the result to onDataChanged. Drawing
 * goes by getModel, which prefers the state, while edits are built on the props. Layers measured
 * from mounted labels are drawn through a shared DelayUpdaterManager.
 */
import {
  type CSSProperties,
  createRef,
  type MouseEvent,
  type ReactElement,
  type ReactNode,
  type TouchEvent,
} from "react";
import { CompositeBlockView } from "../../editor-view/CompositeBlockView.tsx";
import { EditArea } from "../../editor-view/EditArea.tsx";
import type { DiagramMenuGroup, SelectedDiagram } from "../../editor-view/MathEditor.tsx";
import type { ChangeInfo, CompositeViewProps } from "../../editor-view/types.ts";
import { ZoomAwareDragTracker } from "../../editor-view/ZoomAwareDragTracker.ts";
import { zoomRectGeometry } from "../../editor-view/zoomRectGeometry.ts";
import { blockStyles } from "../../model/blockStyles.ts";
import { fontSizeResolver } from "../../model/fontSizeResolver.ts";
import { geometry } from "../../model/geometry.ts";
import { idGenerator } from "../../model/idGenerator.ts";
import type { Box, CursorRoute, Point } from "../../model/types.ts";
import { batchedUpdates } from "../../ui/batchedUpdates.ts";
import { classNames } from "../../ui/classNames.ts";
import { CursorEventInfoBuilder } from "../../ui/cursorEventInfo.ts";
import { pointerEvents } from "../../ui/pointerEvents.ts";
import { ConnectionFinder } from "../ConnectionFinder.tsx";
import { ConnectionPoints } from "../ConnectionPoints.tsx";
import type { AlignmentName } from "../calculateDeltaFromAlignment.ts";
import { diagramPlacement } from "../diagramPlacement.ts";
import { diagramStateRebase } from "../diagramStateMerge.ts";
import { getFrameBox } from "../editorFrameSnapShapes.ts";
import { alignEntities, type DistributionName } from "../entityArranging.ts";
import { entityClassifier } from "../entityClassifier.ts";
import { moveEntities } from "../entityMoving.ts";
import { entitySettings } from "../entitySettings.ts";
import { entityUpdater } from "../entityUpdater.ts";
import { group, ungroup } from "../grouping.ts";
import type {
  ArrowEntity,
  ConnectionEntity,
  DiagramBlock,
  DiagramEntity,
  GroupMember,
  LabelEditorModel,
  LabelRefMap,
  PolygonEntity,
  ShapeCreationInfo,
  ShapeEntity,
  StyleIdContext,
} from "../types.ts";
import { zOrderArranger } from "../zOrderArranger.ts";
import { ConnectionsLayer } from "./ConnectionsLayer.tsx";
import type { ControlsContext } from "./controlsContext.ts";
import { DelayedControls, DelayUpdaterManager } from "./DelayedControls.tsx";
import "./diagram.css";
import { DiagramCaption } from "./DiagramCaption.tsx";
import { DiagramControls } from "./DiagramControls.tsx";
import { DiagramItemsBar } from "./DiagramItemsBar.tsx";
import { DiagramSelectionController } from "./DiagramSelectionController.ts";
import { DiagramSizeExpander } from "./DiagramSizeExpander.tsx";
import { DiagramToolsBar } from "./DiagramToolsBar.tsx";
import { EditorFramesLayer, measureFrame } from "./EditorFramesLayer.tsx";
import "./elements.ts";
import { type EntityMove, prepareMove } from "./entityMove.ts";
import { GridLayer } from "./GridLayer.tsx";
import { addGuide, type GuideAxis, GuidesLayer } from "./GuidesLayer.tsx";
import { IntersectionMarkers } from "./IntersectionMarkers.tsx";
import { isInEditedLabel } from "./LabelEditor.tsx";
import { LabelEditorsLayer } from "./LabelEditorsLayer.tsx";
import { splitLineAt } from "./lineSplitting.ts";
import { type LabelKind, type LineKind, newEntities } from "./newEntities.ts";
import { RectangleSelectionLayer } from "./RectangleSelectionLayer.tsx";
import type { RemoteDiagramSelection, SelectionCarrier } from "./SelectionCarrier.ts";
import { ShapesRegion } from "./ShapesRegion.tsx";
import { SnapPointMarkers } from "./SnapPointMarkers.tsx";
import {
  type FramedEntities,
  getGroupBoxRect,
  type RotateFlipRequest,
  type TransformedEntities,
  transformByRequest,
} from "./selectionTransforms.ts";

interface DiagramViewState {
  /** What a drag has made of the diagram so far. Its end hands it to the document. */
  readonly data?: DiagramBlock | undefined;
  /**
   * Where the drag snaps at the moment, drawn as markers. Raising a change clears them together
   * with the data.
   */
  readonly snapPoints?: readonly Point[] | undefined;
  /**
   * Hidden guides are left out of snapping too. This isn't part of the block, so it ends with the
   * view.
   */
  readonly hidesGuides?: boolean | undefined;
}

/**
 * A shared array keeps the markers' prop the same between renders that have no snap points.
 */
const noPoints: readonly Point[] = [];

/**
 * A diagram in its document. The document holds the drawing and what of it is selected; here is
 * only what a drag shows before it ends, so that each gesture is one step to undo.
 */
export class DiagramView
  extends CompositeBlockView<DiagramBlock, DiagramViewState>
  implements SelectedDiagram
{
  override state: DiagramViewState = {};
  readonly selectedOf = new DiagramSelectionController(this);
  private readonly canvas = createRef<HTMLElement>();
  private readonly selectionLayer = createRef<RectangleSelectionLayer>();
  private readonly connectionFinder = createRef<ConnectionFinder>();
  /**
   * One manager serves both DelayedControls and gives the label editors their requestCycle, so
   * that connections, frames and handles can be drawn again when labels ask for it.
   */
  private readonly delayUpdaterManager = new DelayUpdaterManager(() =>
    this.getMtFuncs().getBatchUpdater(),
  );
  /**
   * A press starts with an empty object, and the move is filled in when the dragging begins. A
   * plain click therefore prepares no move and makes no copies.
   */
  private readonly movingHandler = new ZoomAwareDragTracker<{ move?: EntityMove }>(undefined, () =>
    this.getDzContainer(),
  );
  private remoteSelections: readonly RemoteDiagramSelection[] = [];
  private itemsBar: ReactElement<{ readonly isDisabled: boolean }> | undefined;

  constructor(props: CompositeViewProps<DiagramBlock>) {
    super(props);
    // Alt is read once, at the start: pressing or releasing it later doesn't change whether copies
    // are dragged.
    this.movingHandler.onMovingStarted = (event, _point, { customData }) => {
      customData.move = this.initDataForMoving((event as globalThis.MouseEvent).altKey);
    };
    // Ctrl is read at each move instead, so snapping can be switched off and on again within one
    // drag.
    this.movingHandler.onMoving = (delta, _point, { customData }, event) =>
      this.processShapeMoving(
        zoomRectGeometry.toPoint(delta),
        customData.move,
        (event as globalThis.MouseEvent).ctrlKey,
      );
    this.movingHandler.onMoved = () => this.commitShown();
  }

  override isInlineMode = (): boolean => false;

  protected override getClassName = (): string | undefined =>
    classNames(
      "diagram no-cursor-selected",
      this.props.data.isInline && "inline-diagram",
      this.isSelected() && "role-diagram-selected role-prevent-selection",
    );

  // Lifecycle

  override componentDidMount(): void {
    super.componentDidMount();
    this.getMtFuncs().registerDiagram(this);
  }

  /**
   * The drag is cancelled so that it can't set state any more, and the editor is told to give up
   * this diagram as the selected one before it is unregistered.
   */
  override componentWillUnmount(): void {
    super.componentWillUnmount();
    this.movingHandler.cancel();
    this.getMtFuncs().registerSelectDiagramInstance(false, this);
    this.getMtFuncs().unregisterDiagram(this);
  }

  protected override afterViewRender(previous?: Readonly<CompositeViewProps<DiagramBlock>>): void {
    const isWhole = this.isSelectModeOnly();
    // Registers just when the selection of the whole diagram changes. Missing previous props count
    // as not selected, so a diagram that is selected from the start is registered at once.
    if (Boolean(previous?.selected?.controlled) !== isWhole) {
      this.getMtFuncs().registerSelectDiagramInstance(isWhole, this);
    }
    // Asked for after each such render, which is how the bar learns that the right to edit has
    // changed.
    if (isWhole) this.renderEntityBar();
  }

  /** A newer diagram came during a drag, from another person or an undo. */
  protected override afterViewRenderWhenDataChanged(
    previous?: Readonly<CompositeViewProps<DiagramBlock>>,
  ): void {
    const { data } = this.state;
    // Without a drag there is nothing of our own to keep, and the new props are shown as they are.
    if (!previous || !data) return;
    // A merge of three versions: previous.data is the one the drag was built on, this.props.data
    // the newer one, and data what the drag has made of the old one. Without it the end of the
    // drag would write the old diagram over the newer one.
    this.setState({ data: diagramStateRebase.merge(this.props.data, previous.data, data) });
  }

  // What the editor asks of a selected diagram

  /** As it is shown. */
  override getModel = (): DiagramBlock => this.state.data ?? this.props.data;
  /**
   * The zoom ratio is read while rendering and is not part of the state, so handles and markers
   * keep their old size until a redraw is forced.
   */
  refreshSelectedOnZoomChange = (): void => this.forceUpdate();

  /**
   * Kept in a field and not in the state, which is why the redraw has to be forced. The list is
   * copied, so later changes to the caller's array have no effect here.
   */
  remoteSelect(selections: readonly RemoteDiagramSelection[]): void {
    this.remoteSelections = [...selections];
    this.forceUpdate();
  }

  unsetRemote(): void {
    // Skips the redraw when no remote selection is shown.
    if (this.remoteSelections.length > 0) this.remoteSelect([]);
  }

  /**
   * One suitable entity among the selected ones is enough. A label can be turned or flipped but
   * not arranged, because arranging reorders data.shapes and labels are kept in data.elements.
   */
  allowRequestAction(action: "rotate-flip" | "arrange"): boolean {
    if (!this.getMtFuncs().allowEdit()) return false;
    const entities = this.createCarrier(this.props.data).getSelectedEntities();
    return entities.some(
      (entity) =>
        entityClassifier.isGeneralShape(entity) ||
        entityClassifier.isGroupedEntity(entity) ||
        (action === "rotate-flip" && entityClassifier.isDiagramEditor(entity)),
    );
  }

  rotateAroundPointReady = (): boolean => this.getPivot() !== undefined;

  handleMenuRequest(menu: DiagramMenuGroup, value: string): void {
    // Menu commands start from the document's diagram, not from what a drag shows.
    const { data } = this.props;
    const carrier = this.createCarrier(data);
    const ids = carrier.getSelectedDgObj();
    const entities = carrier.getSelectedEntities();
    switch (menu) {
      case "group": {
        const entity = carrier.singleEntity();
        // Any value but "group" means ungrouping, which does nothing unless the selection is a
        // single group. Either way the outcome is selected: the new group, or the members set
        // free.
        if (value === "group") {
          const { dg, groupId } = group(data, ids);
          this.raiseDataChanged(dg, [groupId]);
        } else if (entity && entityClassifier.isGroupedEntity(entity)) {
          const result = ungroup(data, entity);
          this.raiseDataChanged(result.dg, result.ids);
        }
        return;
      }
      case "align": {
        const context = { editorRef: this.getLabelRefMap(), editors: data.elements };
        const name = value as AlignmentName | DistributionName;
        this.raiseDataChanged(alignEntities(data, entities, context, name));
        return;
      }
      case "arrange": {
        // Arranging changes the order within shapes and nothing else, so the selection can stay as
        // it is.
        const shapes = zOrderArranger.arrange(value, ids, data.shapes ?? []);
        this.raiseDataChanged({ ...data, shapes });
        return;
      }
      case "rotate":
        this.rotateByRequest(value as RotateFlipRequest | "show-rotate-around", carrier);
        return;
      case "combine":
        this.getMtFuncs().showMessage("These shapes can't be combined.", "warning");
    }
  }

  /**
   * The point that "show-rotate-around" has put into the sub-selection. Any other sub-selection
   * gives undefined, and the transform then gets no pivot.
   */
  private getPivot(): Point | undefined {
    const subSelection = this.createCarrier(this.props.data).getSubSelection();
    return subSelection?.type === "rotation-around" ? (subSelection.point as Point) : undefined;
  }

  private rotateByRequest(
    request: RotateFlipRequest | "show-rotate-around",
    carrier: SelectionCarrier,
  ): void {
    const framed = this.getFramed(carrier);
    if (request === "show-rotate-around") {
      // The pivot first stands 50 to the left of the centre of the common box: a centre at (200,
      // 80) gives (150, 80). Only the sub-selection changes here; the diagram stays as it is.
      const { x, y } = geometry.getCenterPoint(getGroupBoxRect(framed));
      this.selectedOf.setSubSelection({ type: "rotation-around", point: { x: x - 50, y } });
      return;
    }
    const changed = transformByRequest(request, framed, this.getPivot());
    // A request that yields nothing raises no change, so it leaves no step to undo.
    if (changed) this.raiseDataChanged(this.putBack(changed));
  }

  private getFramed(carrier: SelectionCarrier): FramedEntities {
    // A single selected group is opened: its members are transformed within the group's rotation
    // and skew. Any other selection is taken as it is, with 0 for both. putBack makes the same
    // distinction on the way back, so the two have to agree.
    const entity = carrier.singleEntity();
    const isGroup = entity && entityClassifier.isGroupedEntity(entity);
    return {
      entities: isGroup ? entity.entities : carrier.getSelectedEntities(),
      rotation: (isGroup && entity.data?.rotation) || 0,
      skewX: (isGroup && entity.data?.skewX) || 0,
      allEditors: this.props.data.elements,
      editorRef: this.getLabelRefMap(),
    };
  }

  /** What was transformed together. A group keeps the frame that its members now stand in. */
  private putBack({ entities, linkedEditors, rect }: TransformedEntities): DiagramBlock {
    // Built on the props and not on the state, because a drag calls this at each step, and every
    // step has to replace the one before it.
    const { data } = this.props;
    const selected = this.createCarrier(data).singleEntity();
    const { rotation, skewX } = rect;
    const changed: readonly DiagramEntity[] =
      selected && entityClassifier.isGroupedEntity(selected)
        ? [
            {
              ...selected,
              entities: entities as readonly GroupMember[],
              data: { rotation, skewX },
            },
          ]
        : entities;
    // The linked editors are written back in both cases; they are not among the entities, so a
    // group doesn't bring them along.
    return entityUpdater.changeEntitiesInData(data, [...changed, ...linkedEditors]);
  }

  getShapeCreationInfo(): ShapeCreationInfo {
    // The connector is optional, and so is its view port. Without them the whole browser window
    // counts as the visible area.
    const connector = this.getMtFuncs().requestDgExternalConnector?.() as
      | { getMathViewPort?(): { readonly viewPort: ShapeCreationInfo["viewRect"] } }
      | undefined;
    // The canvas has to be mounted by now, as its position on the screen is measured here.
    return {
      dzc: this.getDzContainer(),
      diagramRect: (this.canvas.current as HTMLElement).getBoundingClientRect(),
      viewRect: connector?.getMathViewPort?.().viewPort ?? {
        left: 0,
        top: 0,
        right: window.innerWidth,
        bottom: window.innerHeight,
      },
    };
  }

  // Changes

  private raiseDataChanged(
    block: DiagramBlock,
    selectedIds?: readonly string[],
    info?: ChangeInfo,
  ): void {
    // One batch for all three steps. Otherwise a render in between could show the old diagram
    // again, with the drag already dropped and the new props not yet there. The change is raised
    // before the selection, because the ids may belong to entities that only the new block
    // contains.
    batchedUpdates.in(() => {
      this.setState({ data: undefined, snapPoints: undefined });
      this.props.onDataChanged(block, info);
      if (selectedIds) this.selectedOf.selectGroup(selectedIds);
    });
  }

  private commitShown(): void {
    // If the drag has changed nothing, no change is raised and there is no step to undo. Snap
    // points may be left over even so and are cleared.
    if (this.state.data) this.raiseDataChanged(this.state.data);
    else if (this.state.snapPoints) this.setState({ snapPoints: undefined });
  }

  /**
   * The block goes first, since the route may lead to a caption that exists in the new block only.
   */
  private readonly changeDiagram = (block: DiagramBlock, selected?: Partial<CursorRoute>): void => {
    batchedUpdates.in(() => {
      this.raiseDataChanged(block);
      if (selected) this.props.onSelectedChanged(selected);
    });
  };

  /**
   * Applied to the document's diagram each time, so the entity must come with its full new shape
   * and not with the difference from the last move.
   */
  private readonly onEntityMoving = (entity: DiagramEntity): void =>
    this.setState({ data: entityUpdater.changeEntityInData(this.props.data, entity) });

  /**
   * Given an entity, the drag ends with exactly that one. Without one, whatever the last move put
   * into the state is committed.
   */
  private readonly onEntityMoved = (entity?: DiagramEntity): void => {
    if (entity) this.onEntityChanged(entity);
    else this.commitShown();
  };

  private readonly onEntityChanged = (entity: DiagramEntity): void =>
    this.raiseDataChanged(entityUpdater.changeEntityInData(this.props.data, entity));

  private readonly onEntitiesChanging = (changed: TransformedEntities): void =>
    this.setState({ data: this.putBack(changed) });

  private readonly addConnection = (connection: ConnectionEntity): void => {
    const { data } = this.props;
    // A block without connections may lack the list altogether. The new connection is selected as
    // soon as it is added.
    const connections = [...(data.connections ?? []), connection];
    this.raiseDataChanged({ ...data, connections }, [connection.id]);
  };

  /**
   * An undefined point takes the marker away.
   */
  private readonly onSnapPoint = (point: Point | undefined): void =>
    this.setState({ snapPoints: point && [point] });

  private readonly insertLine = (kind: LineKind): void => {
    const { data } = this.props;
    const shape: ShapeEntity = newEntities.createLine(kind, this.getShapeCreationInfo());
    // The line is added as the last of the shapes and becomes the selection.
    this.raiseDataChanged({ ...data, shapes: [...(data.shapes ?? []), shape] }, [shape.id]);
  };

  private readonly addGuide = (axis: GuideAxis): void => {
    const { offsetHeight, offsetWidth } = this.canvas.current as HTMLElement;
    // The size is measured across the guide: a vertical one gets the width of the canvas, a
    // horizontal one the height.
    const size = axis === "vertical" ? offsetWidth : offsetHeight;
    // Guides hidden earlier are shown again, or the new one would not be seen.
    this.setState({ hidesGuides: false });
    this.raiseDataChanged(addGuide(this.props.data, axis, size));
  };

  /** The caret goes into it. */
  private readonly insertLabel = (kind: LabelKind): void => {
    const { data } = this.props;
    const label = newEntities.createLabel(kind, this.getShapeCreationInfo());
    // The label has to be among the elements before its id can be selected. The batch turns both
    // into one render.
    batchedUpdates.in(() => {
      this.raiseDataChanged({ ...data, elements: { ...data.elements, [label.id]: label } });
      this.selectElement(label.id);
    });
  };

  // Presses

  /** The editor leaves its caret where it is, but gets the keys. */
  private readonly claimPress = (event: MouseEvent | TouchEvent): void => {
    // The mark is written onto the event itself. When the same press bubbles up to the canvas,
    // pressCanvas finds it there and doesn't replace the selection of an entity with that of the
    // diagram.
    const info = CursorEventInfoBuilder.getBuilder(pointerEvents.getCustomEventInfo(event));
    pointerEvents.setCustomInfo(event, info.withHandledCursorSelected().build());
    const { isMathTypeFocused, requestMathTypeFocus } = this.getMtFuncs();
    if (!isMathTypeFocused()) requestMathTypeFocus();
  };

  private readonly pressCanvas = (event: MouseEvent | TouchEvent): void => {
    const isHandled = pointerEvents.getCustomEventInfo(event)?.handledCursorSelected;
    // Ignores presses that an entity or a handle has claimed, and those in a label being edited,
    // where the caret has to follow the press.
    if (isHandled || isInEditedLabel(event.target)) return;
    this.claimPress(event);
    // A left press or a touch selects the diagram and may go on to draw a rectangle. Other buttons
    // select it only if it isn't selected yet, so a context menu works on the selection that is
    // there.
    if (pointerEvents.isLeftButtonOrTouch(event)) {
      this.selectedOf.selectDiagram();
      this.selectionLayer.current?.setMouseDown(event);
    } else if (!this.isSelectModeOnly()) this.selectedOf.selectDiagram();
  };

  private readonly pressEntity = (event: MouseEvent | TouchEvent, entity: DiagramEntity): void => {
    this.claimPress(event);
    // Shift counts for a left press or a touch alone. Other buttons select the entity too, but
    // start no drag.
    const isLeft = pointerEvents.isLeftButtonOrTouch(event);
    // The drag that may follow moves what is selected then.
    batchedUpdates.in(() =>
      this.selectedOf.select(entity.id, { shiftKey: isLeft && event.shiftKey }),
    );
    if (isLeft) this.startMoving(event);
  };

  /**
   * Unlike pressEntity this leaves the selection alone, so that everything selected moves
   * together.
   */
  private readonly pressSelection = (event: MouseEvent | TouchEvent): void => {
    this.claimPress(event);
    if (pointerEvents.isLeftButtonOrTouch(event)) this.startMoving(event);
  };

  private readonly startConnection = (
    label: LabelEditorModel,
    event: MouseEvent | TouchEvent,
  ): void => {
    const finder = this.connectionFinder.current;
    if (!finder || !this.canvas.current) return;
    this.claimPress(event);
    finder.setInfo(this.canvas.current);
    finder.startAt(label, event);
  };

  /** Labels of a group are selected with it. */
  private readonly pressLabel = (event: MouseEvent | TouchEvent, label: LabelEditorModel): void => {
    // The owner is looked up in the diagram as shown. If its id leads to no entity, the press is
    // left unclaimed and bubbles on to the canvas.
    const [owner] = diagramPlacement.getIdsIfEntityInGroup([label], this.getModel());
    const entity = owner && entityClassifier.getEntityById(this.getModel(), owner);
    if (entity) this.pressEntity(event, entity);
  };

  private readonly keepFromEditor = (event: MouseEvent): void => {
    // In a label being edited the double click must still reach the editor; elsewhere in the
    // canvas it ends here.
    if (!isInEditedLabel(event.target)) event.stopPropagation();
  };

  private readonly splitLine = (event: MouseEvent, entity: ArrowEntity | PolygonEntity): void => {
    const { canvas } = this;
    if (!canvas.current || !this.getMtFuncs().allowEdit()) return;
    // The pointer's place in the window is turned into a place on the canvas, with the zoom taken
    // into account, since the split is made in the diagram's own coordinates.
    const position = zoomRectGeometry.getPosFromAbsToElement(
      pointerEvents.getLeftTopFromEvent(event),
      canvas.current,
      this.getDzContainer(),
    );
    const split = splitLineAt(entity, zoomRectGeometry.toPoint(position));
    // The same object coming back means that nothing was split. Raising it would add an empty step
    // to undo.
    if (split !== entity) this.onEntityChanged(split);
  };

  private readonly selectInRectangle = (box: Box): void => {
    const ids = diagramPlacement.getShapeIdsIntersectWithRect(
      box,
      this.props.data,
      this.getLabelRefMap(),
      this.canvas.current as Element,
      this.getDzContainer(),
    );
    // A rectangle that meets nothing leaves the diagram as a whole selected, as the press that
    // began it has done.
    if (ids.length > 0) this.selectedOf.selectGroup(ids);
  };

  // Moving what is selected

  private startMoving(event: MouseEvent | TouchEvent): void {
    // Without the right to edit, a press still selects but never becomes a drag.
    if (!this.canvas.current || !this.getMtFuncs().allowEdit()) return;
    this.movingHandler.setBaseElement(this.canvas.current);
    this.movingHandler.mouseDown(event, {});
  }

  private initDataForMoving(duplicate: boolean): EntityMove | undefined {
    const move = prepareMove(
      this.props.data,
      this.createCarrier(this.props.data),
      this.getLabelRefMap(),
      duplicate,
    );
    // For a duplicate the entities of the move are the copies. They become the selection, and the
    // originals stay where they are.
    if (move && duplicate) this.selectedOf.selectGroup(move.entities.map(({ id }) => id));
    return move;
  }

  private processShapeMoving(delta: Point, move: EntityMove | undefined, isCtrl: boolean): void {
    if (!move) return;
    const { data } = this.props;
    // Ctrl turns off snapping to shapes, grid and guides alike, whereas hiding the guides turns
    // off the guides alone.
    const ignoresGuides = isCtrl || this.state.hidesGuides;
    // Each move starts again from the undragged diagram, or from its copy with the duplicates, so
    // delta has to be the whole way since the press and not the step since the last move.
    const { diagram, snapPoints } = moveEntities(
      move.copy ?? data,
      move.entities,
      delta,
      {
        shapesToSnap: isCtrl ? [] : move.otherShapes,
        snapToGridSize: isCtrl ? 0 : move.gridSize,
        groupBox: move.groupBox,
        vGuidesToSnap: (!ignoresGuides && data.verticalGuides) || [],
        hGuidesToSnap: (!ignoresGuides && data.horizontalGuides) || [],
        editorGuideSnapInfo: { refMap: this.getLabelRefMap() },
      },
      this.getDzContainer(),
    );
    this.setState({ data: diagram, snapPoints });
  }

  // Drawing

  private getLabelRefMap(): LabelRefMap {
    // The elements are those shown when the map is made, and getData keeps reading from them. The
    // map is therefore built anew for each use and must not be stored. Editors without a diagram
    // editor id are filtered out.
    const { elements } = this.getModel();
    return Object.fromEntries(
      [...this.refMap]
        .filter(([id]) => idGenerator.isDiagramEditorId(id))
        .map(([id, { editor }]) => [
          id,
          { editor, getData: () => elements[id] as LabelEditorModel },
        ]),
    );
  }

  /**
   * A carrier belongs to the diagram it is made for: drawing passes the shown one, commands pass
   * the document's.
   */
  private createCarrier = (diagram: DiagramBlock): SelectionCarrier =>
    this.selectedOf.createCarrier(this.remoteSelections, diagram);

  /**
   * These are fields, so children receive the same functions at each render. pressContext reads
   * them while the instance is being built, so they must stay above it, or it would hold
   * undefined.
   */
  private readonly getCanvas = (): Element | null => this.canvas.current;
  private readonly getZoom = () => this.getDzContainer();
  private readonly getRefs = () => this.getLabelRefMap();
  private readonly getFuncs = () => this.getMtFuncs();
  private readonly requestEdit = (id: string): void => {
    batchedUpdates.in(() => this.selectElement(id));
  };

  /** What every handle needs. */
  private readonly pressContext = {
    claimPress: this.claimPress,
    getDzContainer: this.getZoom,
    getRootElement: this.getCanvas,
  };

  private getStyleContext = (): StyleIdContext =>
    this.getMtFuncs().getOneMode() === "diagram" ? "dg-full-view" : "normal";

  protected override renderComponent(): ReactNode {
    // Most layers draw the shown model, including an unfinished drag. The guides and the size
    // expander get the document's diagram instead.
    const data = this.getModel();
    const { selected } = this.props;
    const carrier = this.createCarrier(data);
    const { fixedContextHandler } = this.context;
    const look = { fixedContextHandler, styleContext: this.getStyleContext() };
    // A caret inside the diagram is enough for the size handles, while the tools bar also asks for
    // the diagram to be selected as a whole.
    const hasSizeHandles = selected && this.getMtFuncs().allowEdit();
    // Rendered once and placed either before or after the area. Any position but "above", a
    // missing one included, puts it below.
    const caption = this.renderCaption(data);
    const hasAnyGuide = Boolean(data.verticalGuides?.length || data.horizontalGuides?.length);
    return (
      <>
        {data.capPos === "above" && caption}
        <div className="diagram-area">
          <math-diagram
            ref={this.canvas}
            data-amt="diagram"
            aria-hidden="true"
            style={this.getDiagramStyle(data)}
            onMouseDown={this.pressCanvas}
            onTouchStart={this.pressCanvas}
            onDoubleClick={this.keepFromEditor}
          >
            <GridLayer
              data={data}
              selected={this.isSelected()}
              isDarkMode={fixedContextHandler.isDarkMode()}
            />
            <svg className="diagram-drawing" aria-hidden="true">
              <ShapesRegion
                {...look}
                shapes={data.shapes ?? noShapes}
                carrier={carrier}
                onSelect={this.pressEntity}
                onSplit={this.splitLine}
                onShapeChanged={this.onEntityChanged}
                getBaseElement={this.getCanvas}
              />
              {data.intersections && (
                <IntersectionMarkers
                  {...look}
                  intersections={data.intersections}
                  shapes={data.shapes ?? noShapes}
                  isSelected={carrier.isAnySelected(data.intersections.id)}
                  onSelect={this.pressEntity}
                />
              )}
              <DelayedControls
                manager={this.delayUpdaterManager}
                draw={() => {
                  // Collected inside draw and not outside it, because draw can run again after
                  // labels have been mounted, and a map made earlier would not know them.
                  const measured = { ...look, data, refMap: this.getLabelRefMap() };
                  return (
                    <>
                      <ConnectionsLayer
                        {...measured}
                        carrier={carrier}
                        onSelect={this.pressEntity}
                      />
                      <EditorFramesLayer {...measured} />
                    </>
                  );
                }}
              />
            </svg>
            <LabelEditorsLayer
              data={data}
              selected={selected}
              carrier={carrier}
              isDarkMode={fixedContextHandler.isDarkMode()}
              zoomRatio={this.getDzContainer().zoomRatio}
              renderEditArea={this.renderLabelArea}
              onRequestEdit={this.requestEdit}
              onSelectItem={this.pressLabel}
              getBaseElement={this.getCanvas}
              getMtFuncs={this.getFuncs}
              requestCycle={this.delayUpdaterManager.requestCycle}
            />
            <RectangleSelectionLayer
              ref={this.selectionLayer}
              getDzContainer={this.getZoom}
              getBaseElement={this.getCanvas}
              onRectangleSelect={this.selectInRectangle}
            />
            {selected && hasAnyGuide && !this.state.hidesGuides && (
              <GuidesLayer
                model={this.props.data}
                context={this.pressContext}
                getRefMap={this.getRefs}
                onSnapPointChanged={this.onSnapPoint}
                onModelChanged={this.changeDiagram}
              />
            )}
            <svg className="diagram-overlay no-print" aria-hidden="true">
              <DelayedControls
                manager={this.delayUpdaterManager}
                draw={() => this.renderControls(carrier)}
              />
              <ConnectionFinder
                ref={this.connectionFinder}
                diagramModel={data}
                refMap={this.getLabelRefMap()}
                getDocZoomContainer={this.getZoom}
                addConnection={this.addConnection}
              />
              <SnapPointMarkers
                points={this.state.snapPoints ?? noPoints}
                zoomRatio={this.getDzContainer().zoomRatio}
              />
            </svg>
            {hasSizeHandles && (
              <DiagramSizeExpander
                data={this.props.data}
                context={this.pressContext}
                onDiagramChange={this.changeDiagram}
              />
            )}
          </math-diagram>
          {hasSizeHandles && this.isSelectModeOnly() && (
            <DiagramToolsBar
              dzContainer={this.getDzContainer()}
              hasAnyGuide={hasAnyGuide}
              showGuide={!this.state.hidesGuides}
              onAddGuide={this.addGuide}
              onGuideShow={(isShown) => this.setState({ hidesGuides: !isShown })}
            />
          )}
        </div>
        {data.capPos !== "above" && caption}
      </>
    );
  }

  private renderCaption(data: DiagramBlock): ReactNode {
    // Without a caption element there is no edit area, and DiagramCaption shows its button instead
    // of the children.
    return (
      <DiagramCaption
        block={data}
        selected={this.props.selected}
        editor={this.getMtFuncs()}
        onChange={this.changeDiagram}
        onSelect={this.props.onSelectedChanged}
      >
        {data.elements.caption && (
          <EditArea
            {...this.buildMetaDataFromName("caption")}
            className="diagram-caption"
            style={{ minWidth: 50, display: "inline" }}
            isTextMode
            showBorder={false}
            showBorderOnSelected={false}
          />
        )}
      </DiagramCaption>
    );
  }

  private getDiagramStyle(data: DiagramBlock): CSSProperties {
    const { selected } = this.props;
    // A selected diagram, or one with the caret in it, is raised above the others. The width is
    // set for inline diagrams alone.
    return {
      height: entitySettings.getSettings(data, "diagramHeight"),
      zIndex: selected?.controlled || selected?.key !== undefined ? 2 : 1,
      ...(data.isInline && {
        width: entitySettings.getSettings(data, "diagramWidth"),
        display: "inline-block",
      }),
    };
  }

  private renderControls(carrier: SelectionCarrier): ReactNode {
    const entities = carrier.getSelectedEntities();
    // Nothing selected or no right to edit means no handles at all.
    if (entities.length === 0 || !this.getMtFuncs().allowEdit()) return null;
    const { elements } = this.getModel();
    // There is a label here only if the selection comes down to a single one. Connection points
    // are drawn for it once its frame can be measured.
    const label = elements[carrier.singleEditorId() ?? ""] as LabelEditorModel | undefined;
    const frame = label && measureFrame(label, this.getLabelRefMap());
    // The two callbacks for changes in progress just fill the state; onEntityMoved then writes the
    // result into the document. A handle that never calls it would leave its drag uncommitted.
    const context: ControlsContext = {
      diagramModel: this.props.data,
      refMap: this.getLabelRefMap(),
      subSelection: carrier.getSubSelection(),
      ...this.pressContext,
      onEntityMoving: this.onEntityMoving,
      onEntitiesChanging: this.onEntitiesChanging,
      onEntityMoved: this.onEntityMoved,
      onSnapPoint: this.onSnapPoint,
      onSubSelectionChanged: (subSelection) => this.selectedOf.setSubSelection(subSelection),
    };
    return (
      <>
        <DiagramControls
          entities={entities}
          allEditors={elements}
          context={context}
          onMovePress={this.pressSelection}
        />
        {label && frame && (
          <ConnectionPoints
            model={label}
            frameBox={getFrameBox(frame)}
            getDZContainer={this.getZoom}
            onConnectionPointMouseDown={this.startConnection}
          />
        )}
      </>
    );
  }

  private readonly renderLabelArea = (label: LabelEditorModel, style: CSSProperties): ReactNode => {
    const { baseMathModeFontFamily, fontSizeBase, mathFontSizeBase } = this.context;
    const { isTextMode, xyMatrixRole } = label;
    const base = isTextMode ? fontSizeBase : mathFontSizeBase;
    const size = entitySettings.getTextSetting(label, "fontSize");
    // Labels with the role "label" are set smaller than their font size says: with a base of 16
    // and a ratio of 1 they come out at 12.48.
    const ratio =
      fontSizeResolver.getFontSizeRatio(size, base) * (xyMatrixRole === "label" ? 0.78 : 1);
    const common = {
      ...this.buildMetaDataFromName(label.id),
      fontSizeRatio: ratio,
      showBorder: false,
      showBorderOnSelected: false,
    };
    if (isTextMode) {
      return (
        <EditArea
          {...common}
          isTextMode
          className="diagram-editor non-wrap"
          style={{ fontSize: base * ratio, ...style }}
        />
      );
    }
    const font = blockStyles.basicMathStyle(
      this.getMtFuncs().getSubMathFont(),
      baseMathModeFontFamily,
    ) as CSSProperties;
    // The given style is spread last, here and for text, so it wins over the font and size set in
    // this method.
    return (
      <EditArea
        {...common}
        className="diagram-editor non-wrap math-mode-font"
        style={{ ...font, fontSize: base * ratio, ...style }}
        displayMode={Boolean(label.isMathDisplayMode)}
        isFirstMathModeLevel
        noAreaContainer
      />
    );
  };

  /** An unchanged bar costs nothing: the editor knows it by its element. */
  private renderEntityBar(): void {
    const isDisabled = !this.getMtFuncs().allowEdit();
    // On the first call there is no bar yet, so the comparison with undefined builds one. The
    // handlers are fields that never change, which is why an older element goes on working.
    if (this.itemsBar?.props.isDisabled !== isDisabled) {
      this.itemsBar = (
        <DiagramItemsBar
          isDisabled={isDisabled}
          onInsertLabel={this.insertLabel}
          onInsertLine={this.insertLine}
        />
      );
    }
    // Sent even if the bar is the same as before; whether there is anything to redraw is left to
    // the editor.
    this.getMtFuncs().requestRenderItemsBarComponent(this.itemsBar, { requestType: "diagram" });
  }
}

/**
 * Stands below the class but is read only while rendering, when the module has long been
 * evaluated. One shared array also keeps the prop the same between renders.
 */
const noShapes: readonly ShapeEntity[] = [];
