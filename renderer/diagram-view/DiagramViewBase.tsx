/*
 * Carries out the changes of a diagram: moving, inserting, combining, and edits from the toolbar
 * or menu. Steps of a gesture go into state.data and are computed from the document's diagram in
 * the props; the end of the gesture goes through raiseDataChanged, which clears that state and
 * reports data and selection together. Toolbar edits take the same two ways through settingsHost.
 * Pictures and combinations finish later, so they check that the view is still mounted before they
 * change anything. Subclasses supply the chart editor.
 */
import { type CSSProperties, createRef, type MouseEvent, type TouchEvent } from "react";
import { spreadConnections } from "../diagram/arrows/connectionSpread.ts";
import { diagramNeighbours } from "../diagram/diagramNeighbours.ts";
import { compositeShapeRegistry } from "../diagram/entities/compositeShapeRegistry.ts";
import { diagramStateRebase } from "../diagram/entities/diagramStateMerge.ts";
import { entityBounds } from "../diagram/entities/entityBounds.ts";
import { entitySettings } from "../diagram/entities/entitySettings.ts";
import { entityUpdater } from "../diagram/entities/entityUpdater.ts";
import type { FreeDrawingInfo } from "../diagram/paths/freeDrawing.ts";
import { shapePlacement } from "../diagram/shapePlacement.ts";
import type {
  CompositeShapeEntity,
  ConnectionEntity,
  DiagramBlock,
  DiagramEntity,
  LabelEditorModel,
  LabelRefMap,
  ShapeCreationInfo,
  ShapeEntity,
} from "../diagram/types.ts";
import type { DiagramSettingsHost } from "../diagram-settings/settingsHost.ts";
import { captionStart, createCaption } from "../doc-composites/captions/AddCaption.tsx";
import { CompositeBlockView } from "../editor-view/CompositeBlockView.tsx";
import type { DiagramMenuGroup, SelectedDiagram } from "../editor-view/editor/MathEditor.tsx";
import type { ChangeInfo, CompositeViewProps } from "../editor-view/types.ts";
import { ZoomAwareDragTracker } from "../editor-view/ZoomAwareDragTracker.ts";
import { zoomRectGeometry } from "../editor-view/zoomRectGeometry.ts";
import type { FigureShape } from "../figures/types.ts";
import { logService } from "../model/environment/logService.ts";
import { scheduler } from "../model/environment/scheduler.ts";
import { geometry } from "../model/geometry/geometry.ts";
import { idGenerator } from "../model/records/idGenerator.ts";
import type { Box, CursorRoute, Point } from "../model/records/types.ts";
import { settingsOnMount } from "../symbols/settingsOnMount.ts";
import { requestTikzExport } from "../tikz/requestTikzExport.ts";
import { batchedUpdates } from "../ui/dom/batchedUpdates.ts";
import { classNames } from "../ui/dom/classNames.ts";
import "./diagram.css";
import type { BooleanOperation } from "../diagram/types.ts";
import { CombineUnsupportedError, combineShapes } from "./booleanOperations.ts";
import { DiagramSelectionController } from "./DiagramSelectionController.ts";
import { isActionAllowed, runMenuRequest } from "./diagramMenu.ts";
import { createImageShape, uploadImageShape } from "./imageShapes.ts";
import type { PaletteEntry } from "./shapePalettes.ts";
import "./elements.ts";
import type {
  RemoteDiagramSelection,
  SelectionCarrier,
} from "../diagram/entities/SelectionCarrier.ts";
import {
  frameSelection,
  getGroupBoxRect,
  putBack,
  type TransformedEntities,
} from "../diagram/entities/selectionTransforms.ts";
import { type EntityMove, moveStep, prepareMove } from "./entityMove.ts";
import { findCenterForLabel, moveToFreePlace, type NewEntity } from "./freePlace.ts";
import { addGuide, type GuideAxis } from "./GuidesLayer.tsx";
import {
  isLineKind,
  keepOnCanvas,
  type LabelKind,
  type LineKind,
  newEntities,
} from "./newEntities.ts";
import type { FigureInsertion } from "./ScientificFiguresButton.tsx";

/**
 * None of this is part of the document. Only data gets there, by way of commitShown.
 */
export interface DiagramViewState {
  /** What a drag has made of the diagram so far. Its end hands it to the document. */
  readonly data?: DiagramBlock | undefined;
  /**
   * Shown while something snaps, and cleared together with data when a change is raised.
   */
  readonly snapPoints?: readonly Point[] | undefined;
  readonly hidesGuides?: boolean | undefined;
  /** While the hand draws. */
  readonly freeDrawingInfo?: FreeDrawingInfo | undefined;
  /** The diagram is edited in a window of its own, and only looked at here. */
  readonly isFullViewOpen?: boolean | undefined;
  /** Of the commutative diagram whose dialog is open. */
  readonly xyMatrixDialogShapeId?: string | undefined;
}

/**
 * What a diagram does with its document. The document holds the drawing and what of it is selected;
 * here is only what a drag shows before it ends, so that each gesture is one step to undo.
 */
export abstract class DiagramViewBase
  extends CompositeBlockView<DiagramBlock, DiagramViewState>
  implements SelectedDiagram
{
  override state: DiagramViewState = {};
  readonly selectedOf = new DiagramSelectionController(this);
  protected readonly canvas = createRef<HTMLElement>();
  /**
   * Carries the prepared move from the start of a drag to its later steps as customData, so no
   * field has to be reset between drags.
   */
  private readonly movingHandler = new ZoomAwareDragTracker<{ move?: EntityMove }>(undefined, () =>
    this.getDzContainer(),
  );
  private remoteSelections: readonly RemoteDiagramSelection[] = [];

  constructor(props: CompositeViewProps<DiagramBlock>) {
    super(props);
    this.movingHandler.onMovingStarted = (event, _point, { customData }) => {
      // Prepared once, when the movement starts, so Alt decides at that moment whether a copy is
      // dragged. Ctrl is read anew at each step instead.
      customData.move = this.initDataForMoving((event as globalThis.MouseEvent).altKey);
    };
    this.movingHandler.onMoving = (delta, _point, { customData }, event) =>
      this.processShapeMoving(
        zoomRectGeometry.toPoint(delta),
        customData.move,
        (event as globalThis.MouseEvent).ctrlKey,
      );
    // The last step is already in the state, so the end just hands it over.
    this.movingHandler.onMoved = () => this.commitShown();
  }

  override isInlineMode = (): boolean => false;
  /** The caret keys stay in the text that is edited, and pass the diagram from outside. */
  shouldNotMoveOutsideEditor = (): boolean => true;

  protected override getClassName = (): string | undefined =>
    classNames(
      "diagram no-cursor-selected",
      this.props.data.isInline && "inline-diagram",
      this.isSelected() && "role-diagram-selected role-prevent-selection",
    );

  protected override getAriaLabel(): string | undefined {
    const { description, title } = this.props.data.accessibility ?? {};
    // Empty parts drop out before joining: "Graph" and "Two curves" give "Graph: Two curves", one
    // of them stands alone, and with neither the inherited label is used.
    return [title, description].filter(Boolean).join(": ") || super.getAriaLabel();
  }

  protected override getCompositeBlockStyle(): CSSProperties | undefined {
    const { data } = this.props;
    const style = super.getCompositeBlockStyle();
    if (!data.isInline) return style;
    const place = entitySettings.getSettings(data, "verticalAlign");
    // Both "top" and { value: "top" } give "top", as the setting may be wrapped in an object.
    return { ...style, verticalAlign: typeof place === "object" ? place.value : place };
  }

  // Lifecycle

  override componentDidMount(): void {
    super.componentDidMount();
    this.getMtFuncs().registerDiagram(this);
    // Taken by id, and carried out after the mount, as it reports a selection and may open a
    // dialog.
    if (settingsOnMount.take(this.props.data.id)) scheduler.next(this.selectNewContent);
  }

  /** Inserted for a plot or a chart. What a plot shows at first is only a sample. */
  private readonly selectNewContent = (): void => {
    const [shape] = this.props.data.shapes ?? [];
    if (!shape || this.willComponentUnmount) return;
    const subSelection = shape.type === "plot" ? { type: "plot" } : undefined;
    const controlSelectedInfo = { selectedIds: [shape.id], subSelection };
    this.props.onSelectedChanged({ controlled: true, controlSelectedInfo });
    if (shape.type === "plotly") this.editChart(shape);
    if (shape.type === "xymatrix") this.openXyMatrixDialog(shape.id);
  };

  override componentWillUnmount(): void {
    super.componentWillUnmount();
    // Stops a drag in progress, whose next step would otherwise set the state of an unmounted
    // view.
    this.movingHandler.cancel();
    this.getMtFuncs().registerSelectDiagramInstance(false, this);
    this.getMtFuncs().unregisterDiagram(this);
  }

  protected override afterViewRender(previous?: Readonly<CompositeViewProps<DiagramBlock>>): void {
    const isWhole = this.isSelectModeOnly();
    // Compares with the previous props so that the editor is told about changes only. With no
    // previous props, just a diagram that is already selected causes a call.
    if (Boolean(previous?.selected?.controlled) !== isWhole) {
      this.getMtFuncs().registerSelectDiagramInstance(isWhole, this);
    }
  }

  /** The diagram is all that its editor shows. */
  protected isInFullView = (): boolean => this.getMtFuncs().getOneMode() === "diagram";

  /** A newer diagram came during a drag, from another person or an undo. */
  protected override afterViewRenderWhenDataChanged(
    previous?: Readonly<CompositeViewProps<DiagramBlock>>,
  ): void {
    const { data } = this.state;
    if (!previous || !data) return;
    // Merges with the previous document diagram as the base. Otherwise the drag's end would put
    // its older copy over the change that has just come in.
    this.setState({ data: diagramStateRebase.merge(this.props.data, previous.data, data) });
  }

  // What the editor asks of a selected diagram

  /** As it is shown. A cell that is typed into moves those beside it. */
  override getModel = (): DiagramBlock =>
    diagramNeighbours.normalizeDiagram(this.state.data ?? this.props.data);
  refreshSelectedOnZoomChange = (): void => this.forceUpdate();

  /** On the screen. */
  getSelectionCenter(): Point | undefined {
    const { data } = this.props;
    const carrier = this.createCarrier(data);
    const canvas = this.canvas.current?.getBoundingClientRect();
    if (!canvas || carrier.selectedIdSet().size === 0) return undefined;
    const box = getGroupBoxRect(frameSelection(data, carrier, this.getLabelRefMap()));
    const { x, y } = geometry.getCenterPoint(box);
    const { zoomRatio } = this.getDzContainer();
    // Scales the diagram's coordinates but not the canvas offset, which is in screen pixels
    // already: top 30, y 50 and zoom 2 give 130.
    return { x: canvas.left + x * zoomRatio, y: canvas.top + y * zoomRatio };
  }

  remoteSelect(selections: readonly RemoteDiagramSelection[]): void {
    // The field is not part of the state, hence the forced render after it. The copy keeps later
    // changes to the caller's list out.
    this.remoteSelections = [...selections];
    this.forceUpdate();
  }

  unsetRemote(): void {
    if (this.remoteSelections.length > 0) this.remoteSelect([]);
  }

  allowRequestAction(action: "rotate-flip" | "arrange"): boolean {
    const { data } = this.props;
    return this.getMtFuncs().allowEdit() && isActionAllowed(action, this.createCarrier(data));
  }

  rotateAroundPointReady = (): boolean =>
    this.createCarrier(this.props.data).getSubSelection()?.type === "rotation-around";

  handleMenuRequest(menu: DiagramMenuGroup, value: string): void {
    const { data } = this.props;
    // Handled apart from the other menus, because its result comes later and cannot be returned
    // from here.
    if (menu === "combine") {
      this.combine(value as BooleanOperation);
      return;
    }
    const result = runMenuRequest(
      menu,
      value,
      data,
      this.createCarrier(data),
      this.getLabelRefMap(),
    );
    // A pivot changes the sub-selection and not the diagram; from then on rotateAroundPointReady
    // answers true.
    if (result && "pivot" in result) {
      this.selectedOf.setSubSelection({ type: "rotation-around", point: result.pivot });
    } else if (result) {
      // The same object back means that nothing was done, so no empty step to undo is made. A
      // warning can come with or without a change.
      if (result.diagram !== data) this.raiseDataChanged(result.diagram, result.selectedIds);
      if (result.warning) this.getMtFuncs().showMessage(result.warning, "warning");
    }
  }

  private async combine(operation: BooleanOperation): Promise<void> {
    const { showMessage } = this.getMtFuncs();
    // For the messages, the first letter becomes a capital: "union" would read "Union".
    const name = operation.charAt(0).toUpperCase() + operation.slice(1);
    // Kept to compare with after the wait. Another object in the props means the result was
    // computed from a diagram that is out of date, and it is dropped.
    const { data } = this.props;
    try {
      const ids = this.createCarrier(data).selectedIdSet();
      const result = await combineShapes(data, ids, operation);
      // The path engine loads on first use; what changed meanwhile stays.
      if (this.props.data !== data || this.willComponentUnmount) return;
      // An empty result leaves the diagram as it was and tells the user why nothing happened.
      if (result) this.raiseDataChanged(result.diagram, result.selectedIds);
      else showMessage(`${name} Operation yields no result`, "warning");
    } catch (error) {
      // An expected case, such as a line among the selected shapes, so the user gets a warning and
      // nothing is logged.
      if (error instanceof CombineUnsupportedError) {
        showMessage(
          "Plots, Lines, Arrows, Text,... do not support Combination operation",
          "warning",
        );
        return;
      }
      logService.warn(error);
      showMessage(`There was an error when perform ${name} Operation`, "error");
    }
  }

  /** Absent while there are no shapes for pictures; the editor then says that none can come in. */
  get uploadImages(): SelectedDiagram["uploadImages"] {
    return compositeShapeRegistry.hasType("image") ? this.insertImages : undefined;
  }

  private readonly insertImages = (
    files: readonly File[],
    dropped?: { readonly left: number; readonly top: number },
  ): void => {
    // Measured once for all the files, before the uploads start; scrolling meanwhile does not
    // change where the pictures go.
    const info = this.getShapeCreationInfo();
    for (const [index, file] of files.entries()) {
      // Each further picture lies 20 lower and to the right, so that none hides another: dropped
      // at left 100 and top 50, the third one (index 2) goes to 140 and 90.
      const aside = 20 * index;
      const place = dropped && { left: dropped.left + aside, top: dropped.top + aside };
      // Not awaited, so the uploads run side by side and the shapes are added in the order in
      // which they finish. One failure does not hold up the others.
      uploadImageShape(file, info, place).then(
        (shape) => {
          if (this.willComponentUnmount) return;
          // A dropped picture stays where it was let go, while one without a place goes where it
          // covers nothing.
          if (dropped) this.addShape(shape);
          else this.insertNew(shape);
        },
        (error) => {
          logService.warn(error);
          this.getMtFuncs().showMessage("Upload Image Failed!", "error");
        },
      );
    }
  };

  getShapeCreationInfo(): ShapeCreationInfo {
    const connector = this.getMtFuncs().requestDgExternalConnector?.() as
      | { getMathViewPort?(): { readonly viewPort: ShapeCreationInfo["viewRect"] } }
      | undefined;
    // Needs a mounted canvas, since the cast hides a null reference. Without a viewport from the
    // connector the whole window counts as visible.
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

  protected raiseDataChanged(
    block: DiagramBlock,
    selectedIds?: readonly string[],
    info?: ChangeInfo,
  ): void {
    // In one batch, since a render after the state is cleared and before the new data arrives
    // would show the shapes back at their old places.
    batchedUpdates.in(() => {
      this.setState({ data: undefined, snapPoints: undefined });
      // isOwnStep stands last, so the caller's info cannot switch it off.
      this.props.onDataChanged(block, { ...info, isOwnStep: true });
      // After the data, because the ids may name entities that the old diagram does not have.
      // Without ids the selection is left alone.
      if (selectedIds) this.selectedOf.selectGroup(selectedIds);
    });
  }

  protected commitShown(): void {
    // Nothing has moved if state.data is absent, so a mere press makes no step to undo and at most
    // clears the snap points.
    if (this.state.data) this.raiseDataChanged(this.state.data);
    else if (this.state.snapPoints) this.setState({ snapPoints: undefined });
  }

  protected readonly changeDiagram = (
    block: DiagramBlock,
    selected?: Partial<CursorRoute>,
  ): void => {
    batchedUpdates.in(() => {
      this.raiseDataChanged(block);
      if (selected) this.props.onSelectedChanged(selected);
    });
  };

  /**
   * Starts from the document's diagram at each step, so the entity passed in must hold the whole
   * change so far and not just the latest part.
   */
  protected readonly onEntityMoving = (entity: DiagramEntity): void =>
    this.setState({ data: entityUpdater.changeEntityInData(this.props.data, entity) });

  /**
   * A handle that knows its final entity passes it; without one, what was last shown is committed.
   */
  protected readonly onEntityMoved = (entity?: DiagramEntity): void => {
    if (entity) this.onEntityChanged(entity);
    else this.commitShown();
  };

  protected readonly onEntityChanged = (entity: DiagramEntity): void =>
    this.raiseDataChanged(entityUpdater.changeEntityInData(this.props.data, entity));

  protected readonly onEntitiesChanging = (changed: TransformedEntities): void => {
    const { data } = this.props;
    // Both the carrier and the base are the document's, so a step replaces the previous one
    // instead of adding to it.
    this.setState({ data: putBack(data, this.createCarrier(data), changed) });
  };

  protected readonly addConnection = (connection: ConnectionEntity): void => {
    const { data } = this.props;
    // The new connection is in the list before it is spread, as its neighbours may have to make
    // room for it.
    const connections = spreadConnections([...(data.connections ?? []), connection], connection);
    this.raiseDataChanged({ ...data, connections }, [connection.id]);
  };

  /**
   * Undefined takes the marker away; a point replaces the one shown before.
   */
  protected readonly onSnapPoint = (point: Point | undefined): void =>
    this.setState({ snapPoints: point && [point] });

  protected readonly addShape = (shape: CompositeShapeEntity<object>): void => {
    // The shape stays exactly where it was made, unlike in insertNew, which looks for a free
    // place.
    const { data } = this.props;
    const shapes = [...(data.shapes ?? []), shape as CompositeShapeEntity];
    // Some shapes bring labels along.
    const changed = diagramNeighbours.normalizeDiagram({ ...data, shapes });
    // While the hand draws, no handles get in its way.
    this.raiseDataChanged(changed, this.state.freeDrawingInfo ? undefined : [shape.id]);
  };

  protected readonly setPen = (freeDrawingInfo: FreeDrawingInfo | undefined): void =>
    this.setState({ freeDrawingInfo });
  protected readonly stopDrawing = (): void => this.setPen(undefined);

  /** What the toolbar changes, always from the document's diagram on. */
  protected readonly settingsHost: DiagramSettingsHost = {
    setPen: this.setPen,
    // A method, so it is wrapped to keep its this.
    openXyMatrixDialog: (shapeId) => this.openXyMatrixDialog(shapeId),
    // With changing set, the result is shown as a preview and the document stays as it is. The
    // next call starts from the document again, so dragging a slider from 1 to 5 applies 5 to the
    // original, and the final call without changing makes one step to undo.
    edit: (change, { changing, keepFocus, selectedIds } = {}) => {
      const data = change(this.props.data, this.getLabelRefMap());
      if (changing) this.setState({ data });
      else
        this.raiseDataChanged(data, selectedIds, keepFocus ? { focusAcquired: true } : undefined);
    },
    transform: (change, mode) =>
      this.settingsHost.edit((data, refs) => {
        // Made for the diagram that edit passes in, so frames and result refer to the same data.
        // Since the work goes through edit, previews work here too.
        const carrier = this.createCarrier(data);
        return putBack(data, carrier, change(frameSelection(data, carrier, refs)));
      }, mode),
    handleMenuRequest: (menu, value) => this.handleMenuRequest(menu, value),
    addCaption: () => {
      const { data } = this.props;
      // Spread first, so a caption that is already there would be replaced. The caret then goes to
      // the start of the new one.
      const elements = { ...data.elements, caption: createCaption() };
      this.changeDiagram({ ...data, elements }, captionStart);
    },
    getElement: () => this.canvas.current ?? undefined,
    // Exports the document's diagram, without a drag that is still going on.
    exportTikz: (toClipboard) => requestTikzExport(this.props.data, this.getMtFuncs(), toClipboard),
  };

  protected openXyMatrixDialog(xyMatrixDialogShapeId: string | undefined): void {
    this.setState({ xyMatrixDialogShapeId });
  }

  protected readonly toggleDrawing = (): void => {
    const color = this.context.fixedContextHandler.getDefaultBorderColor();
    // Both colours begin as the default border colour; the second one keeps the default after the
    // user has chosen another stroke colour.
    const info = { thickness: 2, strokeColor: color, defaultStrokeColor: color };
    // Selected as a whole, the diagram would go with Delete.
    this.selectedOf.selectGroup([]);
    // The function form decides by the latest state whether the pen is taken up or put down.
    this.setState(({ freeDrawingInfo }) => ({
      freeDrawingInfo: freeDrawingInfo ? undefined : info,
    }));
  };

  protected readonly insert = (entry: PaletteEntry): void => {
    // Line kinds have a factory of their own, while the others are looked up in the shape registry
    // by their type.
    if (isLineKind(entry.type)) this.insertLine(entry.type);
    else this.insertShape(entry);
  };

  private readonly insertShape = ({ sides, type, variant }: PaletteEntry): void => {
    const management = compositeShapeRegistry.getCompositeShapeManagementFromType(type);
    // The variant travels as customData to the shape's own createShape, which knows what to do
    // with it.
    const info = { ...this.getShapeCreationInfo(), customData: variant };
    const shape = keepOnCanvas(management.createShape(info), this.canvas.current as HTMLElement);
    // Applied after the shape has been brought onto the canvas, and only if the palette entry
    // names a number of sides.
    this.insertNew(sides ? management.changeShapeData(shape, "sides", sides) : shape);
  };

  /** Where it hides nothing, which may be beside its usual place. */
  private readonly insertNew = (
    shape: ShapeEntity | CompositeShapeEntity<object>,
    box = entityBounds.get(shape as ShapeEntity, {}) as Box,
  ): void => {
    const { data } = this.props;
    const shapes = [...(data.shapes ?? []), shape as ShapeEntity];
    // Some shapes bring labels along.
    const changed = diagramNeighbours.normalizeDiagram({ ...data, shapes });
    // Labels that the shape brings along are added first, so they are in the diagram when the free
    // place is looked for. The move happens before the data is raised, which makes insertion and
    // placing one step to undo.
    this.raiseDataChanged(this.moveToFreePlace(changed, { id: shape.id, box }), [shape.id]);
  };

  private readonly moveToFreePlace = (diagram: DiagramBlock, entity: NewEntity): DiagramBlock =>
    moveToFreePlace(
      diagram,
      entity,
      shapePlacement.extractBoundary(this.getShapeCreationInfo()),
      this.getLabelRefMap(),
    );

  protected readonly requestImage = (): void =>
    this.getMtFuncs().requestImageSelection(undefined, async (url) => {
      // Creating the shape takes time, so the view may be gone afterwards. insertNew then reads
      // the props as they are at that point and keeps changes made meanwhile.
      const shape = await createImageShape(url, this.getShapeCreationInfo());
      if (!this.willComponentUnmount) this.insertNew(shape);
    });

  protected readonly figureInsertion: FigureInsertion = {
    // Creates a figure without adding it to the diagram; that happens in insert.
    create: () =>
      compositeShapeRegistry
        .getCompositeShapeManagementFromType("scientific-figure")
        .createShape(this.getShapeCreationInfo()) as FigureShape,
    getPageSettings: () => this.getMtFuncs().getPageSettings(),
    getWidth: () => {
      const canvas = this.canvas.current as HTMLElement;
      // An inline canvas is just as wide as its drawing, so the line around it gives the room that
      // is available. If no such line is found, or the diagram is not inline, the canvas itself is
      // measured.
      const text = this.props.data.isInline && canvas.closest<HTMLElement>("line-group");
      return (text || canvas).offsetWidth;
    },
    // Passes the box of the figure as drawn, which takes the place of the one insertNew would get
    // from entityBounds.
    insert: (figure, drawn) => this.insertNew(figure, drawn),
  };

  private readonly insertLine = (kind: LineKind): void =>
    this.insertNew(newEntities.createLine(kind, this.getShapeCreationInfo()));

  protected readonly addGuide = (axis: GuideAxis): void => {
    const { offsetHeight, offsetWidth } = this.canvas.current as HTMLElement;
    // A vertical guide has its position along the width, a horizontal one along the height.
    const size = axis === "vertical" ? offsetWidth : offsetHeight;
    // Hidden guides are shown again, or the new one would not be seen.
    this.setState({ hidesGuides: false });
    this.raiseDataChanged(addGuide(this.props.data, axis, size));
  };

  /** The caret goes into it. */
  protected readonly insertLabel = (kind: LabelKind): void => {
    const { data } = this.props;
    // Depends on what is selected: a centre found there fixes the label's place, and without one
    // the label is moved to where it covers nothing.
    const center = findCenterForLabel(data, this.createCarrier(data).getSelectedEntities());
    const { box, label } = newEntities.createLabel(kind, this.getShapeCreationInfo(), center);
    const { id } = label;
    const changed = { ...data, elements: { ...data.elements, [id]: label } };
    // The label has to be in the data before the caret can go into it, and the batch keeps both in
    // one render.
    batchedUpdates.in(() => {
      this.raiseDataChanged(center ? changed : this.moveToFreePlace(changed, { id, box }));
      this.selectElement(id);
    });
  };

  // Moving what is selected

  protected startMoving(event: MouseEvent | TouchEvent): void {
    if (!this.canvas.current || !this.getMtFuncs().allowEdit()) return;
    // Set at each press and before mouseDown, as the canvas element may have been replaced since
    // the last drag.
    this.movingHandler.setBaseElement(this.canvas.current);
    // The empty object becomes customData, which is filled when the movement starts. A press that
    // does not move prepares nothing.
    this.movingHandler.mouseDown(event, {});
  }

  private initDataForMoving(duplicate: boolean): EntityMove | undefined {
    const move = prepareMove(
      this.props.data,
      this.createCarrier(this.props.data),
      this.getLabelRefMap(),
      duplicate,
    );
    // The entities to be moved become the selection, so that after Alt the handles belong to what
    // is being dragged.
    if (move && duplicate) this.selectedOf.selectGroup(move.entities.map(({ id }) => id));
    return move;
  }

  private processShapeMoving(delta: Point, move: EntityMove | undefined, isCtrl: boolean): void {
    // Nothing could be prepared for this drag, so there is nothing to show and commitShown will
    // find no change.
    if (!move) return;
    // Computed from the document's diagram and the prepared move, so the snapping of one step does
    // not carry over into the next. Hidden guides do not attract.
    const { diagram, snapPoints } = moveStep(this.props.data, move, delta, {
      isCtrl,
      ignoresGuides: Boolean(this.state.hidesGuides),
      refMap: this.getLabelRefMap(),
      zoom: this.getDzContainer(),
    });
    this.setState({ data: diagram, snapPoints });
  }

  /** The mounted labels. */
  protected getLabelRefMap(): LabelRefMap {
    // Taken once per call, so getData keeps returning this moment's labels. Fetch the map again
    // after a change instead of storing it.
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

  protected createCarrier = (diagram: DiagramBlock): SelectionCarrier =>
    this.selectedOf.createCarrier(this.remoteSelections, diagram);

  /** Opens its dialog. */
  protected abstract editChart(chart: CompositeShapeEntity): void;
}
