/*
 * Draws a diagram as a stack of layers and passes on what the user does with it as changes to the
 * document. Drawing starts from getModel, which takes the drag's diagram from the state if there
 * is one and the document's from the props otherwise; a carrier made for that diagram adds what is
 * selected. Changes go through raiseDataChanged, which drops the drag's state and hands over the
 * new diagram in one batch. Gestures and insertions are left to helper objects held in class
 * fields, and some fields read earlier ones while they are set up, so their order matters.
 */
import { type CSSProperties, createRef, type ReactNode } from "react";
import { ConnectionFinder } from "../diagram/arrows/ConnectionFinder.tsx";
import { ConnectionPoints } from "../diagram/arrows/ConnectionPoints.tsx";
import { diagramNeighbours } from "../diagram/diagramNeighbours.ts";
import { compositeShapeRegistry } from "../diagram/entities/compositeShapeRegistry.ts";
import { diagramStateRebase } from "../diagram/entities/diagramStateMerge.ts";
import { entitySettings } from "../diagram/entities/entitySettings.ts";
import { entityUpdater } from "../diagram/entities/entityUpdater.ts";
import type {
  RemoteDiagramSelection,
  SelectionCarrier,
} from "../diagram/entities/SelectionCarrier.ts";
import { frameSelection, getGroupBoxRect } from "../diagram/entities/selectionTransforms.ts";
import { shapeInteriors } from "../diagram/entities/shapeInteriors.ts";
import { getFoot, growCanvas } from "../diagram/growCanvas.ts";
import { getFrameBox } from "../diagram/snapping/editorFrameSnapShapes.ts";
import type {
  CompositeShapeEntity,
  DiagramBlock,
  DiagramEntity,
  LabelEditorModel,
  LabelRefMap,
  ShapeCreationInfo,
  ShapeEntity,
  StyleIdContext,
} from "../diagram/types.ts";
import { XyMatrixLayer } from "../diagram-settings/xymatrix/XyMatrixLayer.tsx";
import { BlockCaption } from "../doc-composites/captions/BlockCaption.tsx";
import { diagramController } from "../editor-input/keys/diagramController.ts";
import { CompositeBlockView } from "../editor-view/CompositeBlockView.tsx";
import type { DiagramMenuGroup, SelectedDiagram } from "../editor-view/editor/MathEditor.tsx";
import { EditArea } from "../editor-view/lines/EditArea.tsx";
import type { ChangeInfo, CompositeViewProps } from "../editor-view/types.ts";
import { ScientificLabelManager } from "../figures/labels/ScientificLabelManager.ts";
import { appEnvironment } from "../model/environment/appEnvironment.ts";
import { scheduler } from "../model/environment/scheduler.ts";
import { geometry } from "../model/geometry/geometry.ts";
import { idGenerator } from "../model/records/idGenerator.ts";
import type { CursorRoute, Point } from "../model/records/types.ts";
import { PlotlyLayer, type PlotlyLayerAction } from "../plot/charts/PlotlyLayer.tsx";
import { batchedUpdates } from "../ui/dom/batchedUpdates.ts";
import { classNames } from "../ui/dom/classNames.ts";
import { createSettingsHost } from "./createSettingsHost.ts";
import type { ControlsContext } from "./handles/controlsContext.ts";
import { DelayedControls, DelayUpdaterManager } from "./handles/DelayedControls.tsx";
import { ConnectionsLayer } from "./layers/ConnectionsLayer.tsx";
import "./diagram.css";
import "./elements.ts";
import { DiagramBars } from "./bars/DiagramBars.tsx";
import { DiagramHotkeys } from "./bars/DiagramHotkeys.ts";
import type { DiagramItemActions } from "./bars/DiagramItemsBar.tsx";
import { DiagramToolsBar } from "./bars/DiagramToolsBar.tsx";
import { guidesMenuOf } from "./bars/guidesMenuOf.ts";
import { ShapeDialogs } from "./bars/ShapeDialogs.tsx";
import { DiagramGestures } from "./DiagramGestures.ts";
import { DiagramSelectionController } from "./DiagramSelectionController.ts";
import type { DiagramHost, DiagramViewState } from "./diagramHost.ts";
import { handleMenuRequest, isActionAllowed } from "./diagramMenu.ts";
import { DiagramFullView } from "./full-view/DiagramFullView.tsx";
import { DiagramControls } from "./handles/DiagramControls.tsx";
import { DiagramSizeExpander } from "./handles/DiagramSizeExpander.tsx";
import { DiagramInsertion } from "./insertion/DiagramInsertion.ts";
import { EditorFramesLayer, measureFrame } from "./layers/EditorFramesLayer.tsx";
import { FigureLabels } from "./layers/FigureLabels.tsx";
import { FreeDrawingOverlay } from "./layers/FreeDrawingOverlay.tsx";
import { GridLayer } from "./layers/GridLayer.tsx";
import { GuidesLayer } from "./layers/GuidesLayer.tsx";
import { IntersectionMarkers } from "./layers/IntersectionMarkers.tsx";
import { LabelArea } from "./layers/LabelArea.tsx";
import { LabelEditorsLayer } from "./layers/LabelEditorsLayer.tsx";
import { RectangleSelectionLayer } from "./layers/RectangleSelectionLayer.tsx";
import { ShapesRegion } from "./layers/ShapesRegion.tsx";
import { SnapPointMarkers } from "./layers/SnapPointMarkers.tsx";

/** The diagram as a drag has made it so far, and what of it is selected. */
interface ShownDiagram {
  /**
   * Comes from getModel, so a drag in progress is included.
   */
  readonly data: DiagramBlock;
  /**
   * Made for the same data, so that the selected ids are looked up in what is drawn and not in the
   * document's older diagram.
   */
  readonly carrier: SelectionCarrier;
}

/**
 * One shared list, so that the markers get the same reference in each render without snap points.
 */
const noPoints: readonly Point[] = [];
const captionStyle = { width: "100%" };

/**
 * A diagram on the page: what it does with its document, and how it is drawn, layer upon layer. The
 * document holds the drawing and what of it is selected; here is only what a drag shows before it
 * ends, so that each gesture is one step to undo.
 */
export class DiagramView
  extends CompositeBlockView<DiagramBlock, DiagramViewState>
  implements SelectedDiagram, DiagramHost
{
  override state: DiagramViewState = {};
  readonly selectedOf = new DiagramSelectionController(this);
  readonly canvas = createRef<HTMLElement>();
  private readonly gestures = new DiagramGestures(this);
  private readonly insertion = new DiagramInsertion(this);
  private readonly hotkeys = new DiagramHotkeys();
  /**
   * Shared by FigureLabels, which shows the labels, and getDiagramStyle, which needs to know how
   * far down they reach.
   */
  private readonly figureLabels = new ScientificLabelManager();
  /**
   * Null until the layer is mounted. Calls go through ?. and are dropped before that.
   */
  private readonly chartLayer = createRef<PlotlyLayer>();
  /**
   * The updater is asked for inside a function, so getMtFuncs runs on use and not while the fields
   * are being set up.
   */
  private readonly delayUpdaterManager = new DelayUpdaterManager(() =>
    this.getMtFuncs().getBatchUpdater(),
  );
  /**
   * Kept outside the state, so whoever replaces it must also ask for a render, as remoteSelect
   * does.
   */
  private remoteSelections: readonly RemoteDiagramSelection[] = [];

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
    // Absent parts are left out before joining: "Circuit" and "Two resistors" give "Circuit: Two
    // resistors", a title alone gives "Circuit", and with neither the inherited label is used.
    return [title, description].filter(Boolean).join(": ") || super.getAriaLabel();
  }

  protected override getCompositeBlockStyle(): CSSProperties | undefined {
    const { data } = this.props;
    const style = super.getCompositeBlockStyle();
    // Only an inline diagram stands in a line of text, where vertical alignment has a meaning.
    if (!data.isInline) return style;
    const place = entitySettings.getSettings(data, "verticalAlign");
    // The setting may be a plain value or an object that wraps it: both "middle" and { value:
    // "middle" } end up as "middle".
    return { ...style, verticalAlign: typeof place === "object" ? place.value : place };
  }

  // Lifecycle

  override componentDidMount(): void {
    super.componentDidMount();
    this.getMtFuncs().registerDiagram(this);
    // Put off until the mount is over, because it reports a selection and may open a dialog. The
    // view can be gone by then, which selectNewContent checks.
    if (this.opensWithSettings()) scheduler.next(this.selectNewContent);
  }

  /** Inserted for a plot or a chart. What a plot shows at first is only a sample. */
  private readonly selectNewContent = (): void => {
    // Just the first shape counts. A diagram without shapes, or one whose shapes are not loaded
    // into the data, selects nothing.
    const [shape] = this.props.data.shapes ?? [];
    if (!shape || this.willComponentUnmount) return;
    const subSelection = shape.type === "plot" ? { type: "plot" } : undefined;
    const controlSelectedInfo = { selectedIds: [shape.id], subSelection };
    // The selection goes out before a dialog is opened, so the dialog belongs to a shape that has
    // been reported as selected.
    this.props.onSelectedChanged({ controlled: true, controlSelectedInfo });
    if (shape.type === "plotly") this.editChart(shape);
    if (shape.type === "xymatrix") this.openXyMatrixDialog(shape.id);
  };

  override componentWillUnmount(): void {
    super.componentWillUnmount();
    // A drag that is still going on must not set state or commit after the view is gone.
    this.gestures.cancel();
    // Withdrawn whether or not the diagram was selected, so that the editor keeps no reference to
    // a view that has been unmounted.
    this.getMtFuncs().registerSelectDiagramInstance(false, this);
    this.getMtFuncs().unregisterDiagram(this);
  }

  protected override afterViewRender(
    previous?: Readonly<CompositeViewProps<DiagramBlock>>,
    previousState?: Readonly<DiagramViewState>,
  ): void {
    const isWhole = this.isSelectModeOnly();
    // Registers on a change only. Without previous props the left side is false, so a diagram that
    // starts out selected is registered at once, and one that does not causes no call.
    if (Boolean(previous?.selected?.controlled) !== isWhole) {
      this.getMtFuncs().registerSelectDiagramInstance(isWhole, this);
    }
    this.hotkeys.notifyDiagramChanged();
    const { data, selected } = this.props;
    // Compared by reference. A render caused by the drag's data alone counts as unchanged, since
    // state.data is not looked at; without previous props the result is false, so the controls are
    // shown the first time.
    const isAsBefore =
      previous?.data === data &&
      previous.selected === selected &&
      previousState?.hidesGuides === this.state.hidesGuides;
    if (this.isInFullView() && !isAsBefore) this.fullView.showControls();
    // The shapes have reported their charts by now, so the layer can work through them.
    this.chartLayer.current?.processPlotly();
  }

  /** The diagram is all that its editor shows. */
  private isInFullView = (): boolean => this.getMtFuncs().getOneMode() === "diagram";

  /** A newer diagram came during a drag, from another person or an undo. */
  protected override afterViewRenderWhenDataChanged(
    previous?: Readonly<CompositeViewProps<DiagramBlock>>,
  ): void {
    const { data } = this.state;
    if (!previous || !data) return;
    // The previous document diagram serves as the common base of the new one and the drag's.
    // Without the merge, commitShown would hand over a diagram built on the old document and so
    // undo the newer change.
    this.setState({ data: diagramStateRebase.merge(this.props.data, previous.data, data) });
  }

  // What the editor asks of a selected diagram

  /** As it is shown. A cell that is typed into moves those beside it. */
  override getModel = (): DiagramBlock =>
    diagramNeighbours.normalizeDiagram(
      shapeInteriors.takeTextsAlong(this.props.data, this.state.data ?? this.props.data),
    );
  /**
   * Handles and markers depend on the zoom ratio, which is neither in the props nor in the state,
   * so a render has to be asked for.
   */
  refreshSelectedOnZoomChange = (): void => this.forceUpdate();

  showHotkey = (): void => this.hotkeys.show();
  hideHotkey = (): void => this.hotkeys.hide();
  selectHotKey = (keyCode: number): "handled" | undefined => this.hotkeys.handle(keyCode);

  /** On the screen. */
  getSelectionCenter(): Point | undefined {
    const { data } = this.props;
    // Measured on the document's diagram and not on the drag's.
    const carrier = this.createCarrier(data);
    const canvas = this.canvas.current?.getBoundingClientRect();
    // There is no centre before the canvas is mounted or while no entity is selected.
    if (!canvas || carrier.selectedIdSet().size === 0) return undefined;
    const box = getGroupBoxRect(frameSelection(data, carrier, this.getLabelRefMap()));
    const { x, y } = geometry.getCenterPoint(box);
    const { zoomRatio } = this.getDzContainer();
    // The box is in the diagram's own units and the canvas rectangle in screen pixels, so only the
    // former is scaled: with canvas.left 40, x 100 and zoom 1.5 the result is 40 + 150 = 190.
    return { x: canvas.left + x * zoomRatio, y: canvas.top + y * zoomRatio };
  }

  remoteSelect(selections: readonly RemoteDiagramSelection[]): void {
    // A copy, so that later changes to the caller's list do not show up here without a render.
    this.remoteSelections = [...selections];
    this.forceUpdate();
  }

  unsetRemote(): void {
    // With nothing to take away, the render is saved.
    if (this.remoteSelections.length > 0) this.remoteSelect([]);
  }

  allowRequestAction(action: "rotate-flip" | "arrange"): boolean {
    // Both must hold: the editor allows changes, and the action suits what is selected in the
    // document's diagram.
    const { data } = this.props;
    return this.getMtFuncs().allowEdit() && isActionAllowed(action, this.createCarrier(data));
  }

  rotateAroundPointReady = (): boolean =>
    this.createCarrier(this.props.data).getSubSelection()?.type === "rotation-around";

  handleMenuRequest = (menu: DiagramMenuGroup, value: string): void =>
    handleMenuRequest(this, menu, value);

  /** Absent while there are no shapes for pictures; the editor then says that none can come in. */
  get uploadImages(): SelectedDiagram["uploadImages"] {
    // Asked on each access, so the answer follows the registry.
    return compositeShapeRegistry.hasType("image") ? this.insertion.insertImages : undefined;
  }

  getShapeCreationInfo(): ShapeCreationInfo {
    // Every step is optional: an editor may have no connector, and a connector may have no
    // viewport to offer.
    const connector = this.getMtFuncs().requestDgExternalConnector?.() as
      | { getMathViewPort?(): { readonly viewPort: ShapeCreationInfo["viewRect"] } }
      | undefined;
    const { scrollSelector: scroller } = this.getMtFuncs().getEditorInfo();
    // The canvas has to be mounted, as the cast hides a null reference. For the visible area the
    // connector's viewport comes first; otherwise a scroller given as a string stands for the
    // whole window, and a scroller given as an element for its own rectangle.
    return {
      dzc: this.getDzContainer(),
      diagramRect: (this.canvas.current as HTMLElement).getBoundingClientRect(),
      viewRect:
        connector?.getMathViewPort?.().viewPort ??
        (typeof scroller === "string"
          ? new DOMRect(0, 0, window.innerWidth, window.innerHeight)
          : scroller.getBoundingClientRect()),
    };
  }

  // Changes

  raiseDataChanged(block: DiagramBlock, selectedIds?: readonly string[], info?: ChangeInfo): void {
    // One batch, because clearing state.data on its own would draw the old document diagram for a
    // moment and the dragged shapes would jump back.
    batchedUpdates.in(() => {
      this.setState({ data: undefined, snapPoints: undefined });
      // The same call as in getModel, so that texts end up in the document where the drag has
      // shown them.
      const changed = shapeInteriors.takeTextsAlong(this.props.data, block);
      // The caller's info is spread last, so it can replace the undo mode given here.
      this.props.onDataChanged(changed, { undo: "own-step", ...info });
      // Sent after the data, since the ids may belong to entities that exist only in the new
      // diagram. Without ids the selection stays as it is.
      if (selectedIds) this.selectedOf.selectGroup(selectedIds);
    });
  }

  commitShown(): void {
    // A press without movement leaves no state.data and thus makes no step to undo. Snap points
    // that were shown meanwhile are still cleared.
    if (this.state.data) this.raiseDataChanged(this.state.data);
    else if (this.state.snapPoints) this.setState({ snapPoints: undefined });
  }

  readonly changeDiagram = (block: DiagramBlock, selected?: Partial<CursorRoute>): void => {
    // The batch around raiseDataChanged keeps data and selection in one render, so no render sees
    // a selection inside something that is not there yet.
    batchedUpdates.in(() => {
      this.raiseDataChanged(block);
      if (selected) this.props.onSelectedChanged(selected);
    });
  };

  /**
   * Puts the entity into the document's diagram. What a drag has shown is not the base and is
   * dropped by raiseDataChanged.
   */
  readonly onEntityChanged = (entity: DiagramEntity): void =>
    this.raiseDataChanged(entityUpdater.changeEntityInData(this.props.data, entity));

  /**
   * The id opens the dialog, undefined closes it.
   */
  private readonly openXyMatrixDialog = (xyMatrixDialogShapeId: string | undefined): void =>
    this.setState({ xyMatrixDialogShapeId });

  /**
   * Has to stand before fullView, which takes it in its constructor call.
   */
  private readonly settingsHost = createSettingsHost(this);
  private readonly fullView = new DiagramFullView(this, this.settingsHost);

  private readonly toggleDrawing = (): void => {
    // Read at each toggle, so the pen takes the default colour of that moment and keeps it until
    // the drawing stops.
    const color = this.context.fixedContextHandler.getDefaultBorderColor();
    const info = { thickness: 2, strokeColor: color, defaultStrokeColor: color };
    // Selected as a whole, the diagram would go with Delete.
    this.selectedOf.selectGroup([]);
    // The function form toggles the latest state, even if another change of it is still waiting.
    this.setState(({ freeDrawingInfo }) => ({
      freeDrawingInfo: freeDrawingInfo ? undefined : info,
    }));
  };

  /** The pen stays in the hand when the user has pressed beside the diagram. */
  private readonly selectForDrawing = (): void => this.selectedOf.selectGroup([]);

  private readonly stopDrawing = (): void => this.setState({ freeDrawingInfo: undefined });

  /** The mounted labels. */
  getLabelRefMap = (): LabelRefMap => {
    // Read once per call. Each getData returns the label from this moment's model, so a map must
    // not be kept across changes; ask for a new one instead.
    const { elements } = this.getModel();
    return Object.fromEntries(
      [...this.refMap]
        .filter(([id]) => idGenerator.isDiagramEditorId(id))
        .map(([id, { editor }]) => [
          id,
          { editor, getData: () => elements[id] as LabelEditorModel },
        ]),
    );
  };

  /**
   * Adds the selections of other people to the user's own, which the controller reads from the
   * props.
   */
  createCarrier = (diagram: DiagramBlock): SelectionCarrier =>
    this.selectedOf.createCarrier(this.remoteSelections, diagram);

  // Drawing

  private readonly notifyPlotly = (action: PlotlyLayerAction): void =>
    this.chartLayer.current?.notifyPlotly(action);
  /**
   * Made once, so the shapes get the same object in each render. It reads notifyPlotly and must
   * follow it.
   */
  private readonly shapeContext = { notifyPlotly: this.notifyPlotly };

  private readonly editChart = (plotly: CompositeShapeEntity): void =>
    this.notifyPlotly({ type: "edit", plotly });

  /**
   * Set up once with the view, after toggleDrawing and insertion, which it reads. Whether a
   * picture can be requested is also settled here: an image type that is registered later does not
   * bring the action back.
   */
  private readonly itemActions: DiagramItemActions = {
    onRequestFreeDrawing: this.toggleDrawing,
    onRequestImage: this.uploadImages && this.insertion.requestImage,
    onInsertLabel: this.insertion.insertLabel,
    onInsert: this.insertion.insert,
    figureInsertion: this.insertion.figureInsertion,
  };
  readonly writeInside = (place?: Point): boolean => this.insertion.writeInside(place);
  private readonly getCanvas = (): Element | null => this.canvas.current;
  private readonly requestEdit = (id: string): void => {
    batchedUpdates.in(() => this.selectElement(id));
  };

  private getStyleContext = (): StyleIdContext => (this.isInFullView() ? "dg-full-view" : "normal");

  protected override renderComponent(): ReactNode {
    // What is drawn comes from the shown model, while the bars below get props.data, because an
    // edit made there starts from the document and not from an unfinished drag.
    const data = this.getModel();
    const { selected } = this.props;
    const { freeDrawingInfo, isFullViewOpen } = this.state;
    const isWhole = this.isSelectModeOnly();
    const hasSizeHandles = this.hasSizeHandles();
    // False in the full view, which React draws as nothing. Otherwise the same caption goes either
    // above or below the area; a missing capPos means below.
    const caption = !this.isInFullView() && this.renderCaption(data);
    return (
      <>
        {data.capPos === "above" && caption}
        <div className="diagram-area">
          {this.renderCanvas({ data, carrier: this.createCarrier(data) })}
          {hasSizeHandles && isWhole && !freeDrawingInfo && !this.isInFullView() && (
            <DiagramToolsBar
              {...guidesMenuOf(this)}
              dzContainer={this.getDzContainer()}
              isInline={Boolean(data.isInline)}
              onFullViewRequest={this.fullView.open}
            />
          )}
          {this.fullView.render()}
        </div>
        {data.capPos !== "above" && caption}
        {isWhole && !isFullViewOpen && (
          <DiagramBars
            diagram={this.props.data}
            selected={selected}
            freeDrawingInfo={freeDrawingInfo}
            isFullView={this.isInFullView()}
            fixedContextHandler={this.context.fixedContextHandler}
            hotkeys={this.hotkeys}
            itemActions={this.itemActions}
            settingsHost={this.settingsHost}
          />
        )}
      </>
    );
  }

  /**
   * Any selection inside the diagram is enough, so the diagram can also be resized while the caret
   * is in a label. A caller that needs the whole diagram to be selected tests that as well.
   */
  private hasSizeHandles = (): boolean =>
    Boolean(this.props.selected) && !this.state.isFullViewOpen && this.getMtFuncs().allowEdit();

  /** All layers, from the lowest to the topmost. */
  private renderCanvas(shown: ShownDiagram): ReactNode {
    const { carrier, data } = shown;
    const { selected } = this.props;
    const { freeDrawingInfo, hidesGuides, isFullViewOpen } = this.state;
    const { fixedContextHandler } = this.context;
    // Either list may be absent or empty, and both cases count as no guide.
    const hasAnyGuide = Boolean(data.verticalGuides?.length || data.horizontalGuides?.length);
    const hasSizeHandles = this.hasSizeHandles();
    // Later children lie above earlier ones unless the style sheet says otherwise, so moving a
    // layer changes both what covers what and what receives a press first.
    return (
      <math-diagram
        ref={this.canvas}
        data-amt="diagram"
        aria-hidden="true"
        className={appEnvironment.isMobileOrTablet() ? "mobile-tablet" : undefined}
        style={this.getDiagramStyle(data)}
        {...this.gestures.canvasHandlers}
      >
        <GridLayer
          data={data}
          selected={this.isSelected()}
          isDarkMode={fixedContextHandler.isDarkMode()}
        />
        {/* Before the shapes, which report their charts to it. */}
        <PlotlyLayer
          ref={this.chartLayer}
          isDark={fixedContextHandler.isDarkMode()}
          requestPickerSettings={this.getMtFuncs().requestColorPickerSettings}
          requestMathTypeClss={this.getMtFuncs().getMathTypeClss}
          onPlotlyChange={this.onEntityChanged}
          onCancel={this.takeBackInsertion}
        />
        {this.renderShapes(shown)}
        {this.renderLabels(shown)}
        {freeDrawingInfo && (this.isSelectModeOnly() || !selected) && !isFullViewOpen && (
          <FreeDrawingOverlay
            freeDrawingInfo={freeDrawingInfo}
            context={this.gestures.pressContext}
            requestSelect={selected ? undefined : this.selectForDrawing}
            requestStopDrawing={this.stopDrawing}
            onCreateEntity={this.insertion.addShape}
          />
        )}
        <RectangleSelectionLayer
          ref={this.gestures.selectionLayer}
          getDzContainer={this.getDzContainer}
          getBaseElement={this.getCanvas}
          onRectangleSelect={this.gestures.selectInRectangle}
        />
        {selected && hasAnyGuide && !hidesGuides && !isFullViewOpen && (
          <GuidesLayer
            model={this.props.data}
            context={this.gestures.pressContext}
            getRefMap={this.getLabelRefMap}
            onSnapPointChanged={this.gestures.onSnapPoint}
            onModelChanged={this.changeDiagram}
          />
        )}
        {this.renderHandles(shown)}
        <ShapeDialogs
          diagram={this.props.data}
          carrier={carrier}
          xyMatrixId={this.state.xyMatrixDialogShapeId}
          hasSizeHandles={hasSizeHandles}
          fixedContextHandler={fixedContextHandler}
          settingsHost={this.settingsHost}
          selectedOf={this.selectedOf}
          onEditChart={this.editChart}
          onXyMatrixChange={this.openXyMatrixDialog}
          onCancel={this.takeBackInsertion}
        />
        {hasSizeHandles && (
          <DiagramSizeExpander
            data={data}
            context={this.gestures.pressContext}
            onDiagramChange={this.changeDiagram}
          />
        )}
      </math-diagram>
    );
  }

  private renderShapes({ carrier, data }: ShownDiagram): ReactNode {
    const { fixedContextHandler } = this.context;
    // Shared by the shapes, the markers and the delayed layers, so that all of them follow the
    // same colours and style context.
    const look = { fixedContextHandler, styleContext: this.getStyleContext() };
    return (
      <svg className="diagram-drawing" aria-hidden="true">
        <ShapesRegion
          {...look}
          shapes={data.shapes ?? noShapes}
          carrier={carrier}
          onSelect={this.gestures.pressShape}
          onSplit={this.gestures.splitLine}
          onShapeChanged={this.onEntityChanged}
          getBaseElement={this.getCanvas}
          diagramFixedCtxHandler={this.shapeContext}
        />
        {data.intersections && (
          <IntersectionMarkers
            {...look}
            intersections={data.intersections}
            shapes={data.shapes ?? noShapes}
            isSelected={carrier.isAnySelected(data.intersections.id)}
            onSelect={this.gestures.pressEntity}
          />
        )}
        <DelayedControls
          manager={this.delayUpdaterManager}
          draw={() => {
            // Read when draw is called and not while renderShapes runs: labels new in this render
            // are not mounted yet at that time, so they could not be measured. The connections,
            // frames and matrix arrows depend on them.
            const measured = { ...look, data, refMap: this.getLabelRefMap() };
            return (
              <>
                <ConnectionsLayer
                  {...measured}
                  carrier={carrier}
                  onSelect={this.gestures.pressEntity}
                />
                <EditorFramesLayer {...measured} />
                <XyMatrixLayer
                  {...measured}
                  carrier={carrier}
                  color={fixedContextHandler.getDefaultBorderColor()}
                  onSelect={this.gestures.pressEntity}
                />
              </>
            );
          }}
        />
      </svg>
    );
  }

  private renderLabels({ carrier, data }: ShownDiagram): ReactNode {
    // requestCycle belongs to the manager that both DelayedControls use. It links the labels to
    // the connections and handles, which are drawn from the labels' measured boxes.
    const shared = {
      isDarkMode: this.context.fixedContextHandler.isDarkMode(),
      zoomRatio: this.getDzContainer().zoomRatio,
      getBaseElement: this.getCanvas,
      getMtFuncs: this.getMtFuncs,
      requestCycle: this.delayUpdaterManager.requestCycle,
    };
    // Both kinds of label send a press to the same handler, so figure labels are selected like
    // other entities.
    return (
      <LabelEditorsLayer
        {...shared}
        data={data}
        selected={this.props.selected}
        carrier={carrier}
        renderEditArea={this.renderLabelArea}
        onRequestEdit={this.requestEdit}
        onSelectItem={this.gestures.pressEntity}
      >
        <FigureLabels
          {...shared}
          manager={this.figureLabels}
          diagram={data}
          canvas={this.canvas}
          onPress={this.gestures.pressEntity}
        />
      </LabelEditorsLayer>
    );
  }

  private renderHandles({ carrier, data }: ShownDiagram): ReactNode {
    // A second drawing, above the labels, holds the handles, since those inside the first one
    // would be covered by the texts. It is left out in print.
    return (
      <svg className="diagram-overlay no-print" aria-hidden="true">
        <DelayedControls
          manager={this.delayUpdaterManager}
          draw={() => this.renderControls(carrier)}
        />
        <ConnectionFinder
          ref={this.gestures.connectionFinder}
          diagramModel={data}
          refMap={this.getLabelRefMap()}
          getDocZoomContainer={this.getDzContainer}
          addConnection={this.gestures.addConnection}
          onClick={this.gestures.selectLabelBelow}
        />
        <SnapPointMarkers
          points={this.state.snapPoints ?? noPoints}
          zoomRatio={this.getDzContainer().zoomRatio}
        />
      </svg>
    );
  }

  private renderCaption(data: DiagramBlock): ReactNode {
    const { selected } = this.props;
    return (
      <BlockCaption
        kind="diagram"
        block={data}
        selected={selected}
        // Below a small one the button would cover others; the toolbar has it too.
        canAdd={Boolean(
          selected?.controlled && !diagramController.isAtShapes(data, selected) && !data.isInline,
        )}
        style={captionStyle}
        editor={this.getMtFuncs()}
        onChange={this.changeDiagram}
        onSelect={this.props.onSelectedChanged}
        renderText={() => (
          <EditArea
            {...this.buildMetaDataFromName("caption")}
            className="diagram-caption"
            style={{ minWidth: 50, display: "inline" }}
            isTextMode
            showBorder={false}
            showBorderOnSelected={false}
          />
        )}
      />
    );
  }

  private getDiagramStyle(data: DiagramBlock): CSSProperties {
    const { selected } = this.props;
    // The document's letters may have become larger since there was room for them.
    const labels = this.figureLabels.getEditors(data, this.getMtFuncs().getPageSettings());
    // The 0 keeps the maximum finite when there are no labels. Feet at 180 and 240 ask for room
    // down to 240.
    const roomy = growCanvas(data, { x: 0, y: Math.max(0, ...labels.map(({ foot }) => foot)) });
    // With a height setting of 200 and content that reaches down to 260, a block diagram becomes
    // 260 high, while an inline one stays at 200. The setting is read from the grown copy, so the
    // labels' room counts in both. A selected diagram lies one level higher, which keeps its
    // neighbours from covering its handles.
    return {
      height: Math.max(
        entitySettings.getSettings(roomy, "diagramHeight"),
        data.isInline ? 0 : getFoot(data),
      ),
      zIndex: selected?.controlled || selected?.key !== undefined ? 2 : 1,
      ...(data.isInline && {
        width: entitySettings.getSettings(data, "diagramWidth"),
        display: "inline-block",
      }),
    };
  }

  private renderControls(carrier: SelectionCarrier): ReactNode {
    const entities = carrier.getSelectedEntities();
    const { freeDrawingInfo, isFullViewOpen } = this.state;
    // While the pen is in use, the full view is open or editing is not allowed, the selection
    // stays but has no handles.
    const isPassive = freeDrawingInfo || isFullViewOpen || !this.getMtFuncs().allowEdit();
    if (entities.length === 0 || isPassive) return null;
    // From the shown model, so the handles follow the label during a drag.
    const { elements } = this.getModel();
    const label = elements[carrier.singleEditorId() ?? ""] as LabelEditorModel | undefined;
    // Connection points need a measured box. If there is no single label, or it has no frame yet,
    // they are left out and the other handles are still drawn.
    const frame = label && measureFrame(label, this.getLabelRefMap());
    // The model given to the handles is the document's, so a gesture that begins on one of them
    // has the last committed diagram as its base.
    const context: ControlsContext = {
      diagramModel: this.props.data,
      refMap: this.getLabelRefMap(),
      subSelection: carrier.getSubSelection(),
      ...this.gestures.selectionHandles,
    };
    return (
      <>
        {/* Below the other handles, which they meet at turned and at short labels. */}
        {label && frame && (
          <ConnectionPoints
            model={label}
            frameBox={getFrameBox(frame)}
            getDZContainer={this.getDzContainer}
            onConnectionPointMouseDown={this.gestures.startConnection}
          />
        )}
        <DiagramControls
          entities={entities}
          allEditors={elements}
          context={context}
          onMovePress={this.gestures.pressSelection}
        />
      </>
    );
  }

  /**
   * A field and not a method, so LabelEditorsLayer gets the same function in each render.
   */
  private readonly renderLabelArea = (label: LabelEditorModel, style: CSSProperties): ReactNode => (
    <LabelArea
      {...this.buildAreaProps(label.id, label)}
      // That of the text around the drawing is none of its own.
      textDecoration={undefined}
      label={label}
      style={style}
      subMathFont={this.getMtFuncs().getSubMathFont()}
    />
  );
}

/**
 * May stand after the class, because it is read while rendering, when the module has been
 * evaluated. Sharing it keeps the shapes prop the same while a diagram has none.
 */
const noShapes: readonly ShapeEntity[] = [];
