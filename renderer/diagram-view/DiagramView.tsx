import {
  type CSSProperties,
  createRef,
  type MouseEvent,
  type ReactNode,
  type TouchEvent,
} from "react";
import { ConnectionFinder } from "../diagram/arrows/ConnectionFinder.tsx";
import { ConnectionPoints } from "../diagram/arrows/ConnectionPoints.tsx";
import { diagramPlacement } from "../diagram/diagramPlacement.ts";
import { findSelectableId } from "../diagram/diagramSelection.ts";
import { entityClassifier } from "../diagram/entities/entityClassifier.ts";
import { entitySettings } from "../diagram/entities/entitySettings.ts";
import { entityUpdater } from "../diagram/entities/entityUpdater.ts";
import { findLabelCover } from "../diagram/entities/labelCovers.ts";
import { getFrameBox } from "../diagram/snapping/editorFrameSnapShapes.ts";
import type {
  ArrowEntity,
  CompositeShapeEntity,
  DiagramBlock,
  DiagramEntity,
  LabelEditorModel,
  PolygonEntity,
  ShapeEntity,
  StyleIdContext,
} from "../diagram/types.ts";
import { XyMatrixDialog } from "../diagram-settings/xymatrix/XyMatrixDialog.tsx";
import { XyMatrixLayer } from "../diagram-settings/xymatrix/XyMatrixLayer.tsx";
import { xyMatrixService } from "../diagram-shapes/xymatrix/xyMatrixService.ts";
import { BlockCaption } from "../doc-composites/captions/BlockCaption.tsx";
import { EditArea } from "../editor-view/lines/EditArea.tsx";
import type { CompositeViewProps } from "../editor-view/types.ts";
import { zoomRectGeometry } from "../editor-view/zoomRectGeometry.ts";
import { appEnvironment } from "../model/environment/appEnvironment.ts";
import { geometry } from "../model/geometry/geometry.ts";
import type { Box, Point } from "../model/records/types.ts";
import { PlotlyLayer, type PlotlyLayerAction } from "../plot/charts/PlotlyLayer.tsx";
import { FunctionPlotSettingsDialog } from "../plot/settings/FunctionPlotSettingsDialog.tsx";
import type { FunctionPlotShape } from "../plot/types.ts";
import { batchedUpdates } from "../ui/dom/batchedUpdates.ts";
import { CursorEventInfoBuilder } from "../ui/dom/cursorEventInfo.ts";
import { pointerEvents } from "../ui/dom/pointerEvents.ts";
import { ConnectionsLayer } from "./ConnectionsLayer.tsx";
import type { ControlsContext } from "./controlsContext.ts";
import { DelayedControls, DelayUpdaterManager } from "./DelayedControls.tsx";
import "./diagram.css";
import { DiagramBars } from "./DiagramBars.tsx";
import { DiagramControls } from "./DiagramControls.tsx";
import { DiagramHotkeys } from "./DiagramHotkeys.ts";
import type { DiagramItemActions } from "./DiagramItemsBar.tsx";
import { DiagramSizeExpander } from "./DiagramSizeExpander.tsx";
import { DiagramToolsBar } from "./DiagramToolsBar.tsx";
import { DiagramViewBase, type DiagramViewState } from "./DiagramViewBase.tsx";
import { DoubleTap } from "./DoubleTap.ts";
import { EditorFramesLayer, measureFrame } from "./EditorFramesLayer.tsx";
import { FullViewControls } from "./full-view/FullViewControls.tsx";
import { FullViewDialog } from "./full-view/FullViewDialog.tsx";
import { getSelectionPlace, placeSelection } from "./full-view/selectionPlace.ts";
import type { GuidesMenuProps } from "./GuidesMenu.tsx";
import "./elements.ts";
import type { SelectionCarrier } from "../diagram/entities/SelectionCarrier.ts";
import { FigureLabels } from "./FigureLabels.tsx";
import { FreeDrawingOverlay } from "./FreeDrawingOverlay.tsx";
import { GridLayer } from "./GridLayer.tsx";
import { GuidesLayer } from "./GuidesLayer.tsx";
import { IntersectionMarkers } from "./IntersectionMarkers.tsx";
import { LabelArea } from "./LabelArea.tsx";
import { isInEditedLabel } from "./LabelEditor.tsx";
import { LabelEditorsLayer } from "./LabelEditorsLayer.tsx";
import { splitLineAt } from "./lineSplitting.ts";
import { RectangleSelectionLayer } from "./RectangleSelectionLayer.tsx";
import { ShapeSettingsButton } from "./ShapeSettingsButton.tsx";
import { ShapesRegion } from "./ShapesRegion.tsx";
import { SnapPointMarkers } from "./SnapPointMarkers.tsx";

const noPoints: readonly Point[] = [];
const captionStyle = { width: "100%" };

/** Draws a diagram, layer upon layer, and takes the presses on them. */
export class DiagramView extends DiagramViewBase {
  private readonly selectionLayer = createRef<RectangleSelectionLayer>();
  private readonly connectionFinder = createRef<ConnectionFinder>();
  private readonly chartLayer = createRef<PlotlyLayer>();
  private readonly delayUpdaterManager = new DelayUpdaterManager(() =>
    this.getMtFuncs().getBatchUpdater(),
  );

  private readonly hotkeys = new DiagramHotkeys();

  showHotkey = (): void => this.hotkeys.show();
  hideHotkey = (): void => this.hotkeys.hide();
  selectHotKey = (keyCode: number): "handled" | undefined => this.hotkeys.handle(keyCode);

  protected override afterViewRender(
    previous?: Readonly<CompositeViewProps<DiagramBlock>>,
    previousState?: Readonly<DiagramViewState>,
  ): void {
    super.afterViewRender(previous);
    this.hotkeys.notifyDiagramChanged();
    const { data, selected } = this.props;
    const isAsBefore =
      previous?.data === data &&
      previous.selected === selected &&
      previousState?.hidesGuides === this.state.hidesGuides;
    if (this.isInFullView() && !isAsBefore) this.renderFullViewControls();
    this.chartLayer.current?.processPlotly();
  }

  private readonly notifyPlotly = (action: PlotlyLayerAction): void =>
    this.chartLayer.current?.notifyPlotly(action);
  private readonly shapeContext = { notifyPlotly: this.notifyPlotly };

  protected override editChart(plotly: CompositeShapeEntity): void {
    this.notifyPlotly({ type: "edit", plotly });
  }

  // Presses

  private readonly doubleTap = new DoubleTap();
  private lastPress = { left: 0, top: 0 };

  /** The editor leaves its caret where it is, but gets the keys. */
  private readonly claimPress = (event: MouseEvent | TouchEvent): void => {
    this.lastPress = pointerEvents.getLeftTopFromEvent(event);
    const info = CursorEventInfoBuilder.getBuilder(pointerEvents.getCustomEventInfo(event));
    pointerEvents.setCustomInfo(event, info.withHandledCursorSelected().build());
    const { isMathTypeFocused, requestMathTypeFocus } = this.getMtFuncs();
    if (!isMathTypeFocused()) requestMathTypeFocus();
  };

  private readonly pressCanvas = (event: MouseEvent | TouchEvent): void => {
    const isHandled = pointerEvents.getCustomEventInfo(event)?.handledCursorSelected;
    if (isHandled || isInEditedLabel(event.target)) return;
    this.claimPress(event);
    if (pointerEvents.isLeftButtonOrTouch(event)) {
      this.selectedOf.selectDiagram();
      this.selectionLayer.current?.setMouseDown(event);
    } else if (this.createCarrier(this.getModel()).selectedIdSet().size === 0) {
      // Its menu is that of the diagram.
      this.selectedOf.selectDiagram();
    }
  };

  private readonly pressEntity = (event: MouseEvent | TouchEvent, entity: DiagramEntity): void => {
    this.claimPress(event);
    const isLeft = pointerEvents.isLeftButtonOrTouch(event);
    // The drag that may follow moves what is selected then.
    batchedUpdates.in(() =>
      this.selectedOf.select(entity.id, { shiftKey: isLeft && event.shiftKey }),
    );
    if (isLeft) this.startMoving(event);
  };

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

  /** A click on a handle means the label that it lies on, unless that is selected. */
  private readonly selectLabelBelow = (): boolean => {
    const cover = findLabelCover(this.canvas.current, this.lastPress);
    const id = cover?.parentElement?.dataset.editorId;
    const data = this.getModel();
    if (!id || this.createCarrier(data).isAnySelected(findSelectableId(data, id))) return false;
    pointerEvents.triggerMouseEvent(cover, "mousedown");
    pointerEvents.triggerMouseEvent(cover, "mouseup");
    return true;
  };

  private readonly keepFromEditor = (event: MouseEvent): void => {
    if (!isInEditedLabel(event.target)) event.stopPropagation();
  };

  private readonly splitLine = (event: MouseEvent, entity: ArrowEntity | PolygonEntity): void => {
    const { canvas } = this;
    if (!canvas.current || !this.getMtFuncs().allowEdit()) return;
    const position = zoomRectGeometry.getPosFromAbsToElement(
      pointerEvents.getLeftTopFromEvent(event),
      canvas.current,
      this.getDzContainer(),
    );
    const split = splitLineAt(entity, zoomRectGeometry.toPoint(position));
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
    // Also when it caught nothing: Delete must not take the diagram then.
    this.selectedOf.selectGroup(ids);
  };

  // Drawing

  private readonly itemActions: DiagramItemActions = {
    onRequestFreeDrawing: this.toggleDrawing,
    onRequestImage: this.uploadImages && this.requestImage,
    onInsertLabel: this.insertLabel,
    onInsert: this.insert,
    figureInsertion: this.figureInsertion,
  };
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

  private getStyleContext = (): StyleIdContext => (this.isInFullView() ? "dg-full-view" : "normal");

  protected override renderComponent(): ReactNode {
    const data = this.getModel();
    const { selected } = this.props;
    const carrier = this.createCarrier(data);
    const { fixedContextHandler } = this.context;
    const look = { fixedContextHandler, styleContext: this.getStyleContext() };
    const { isFullViewOpen } = this.state;
    const hasSizeHandles = selected && !isFullViewOpen && this.getMtFuncs().allowEdit();
    const caption = !this.isInFullView() && this.renderCaption(data);
    const { freeDrawingInfo } = this.state;
    const hasAnyGuide = Boolean(data.verticalGuides?.length || data.horizontalGuides?.length);
    return (
      <>
        {data.capPos === "above" && caption}
        <div className="diagram-area">
          <math-diagram
            ref={this.canvas}
            data-amt="diagram"
            aria-hidden="true"
            className={appEnvironment.isMobileOrTablet() ? "mobile-tablet" : undefined}
            style={this.getDiagramStyle(data)}
            {...this.doubleTap.handlers}
            onMouseDown={this.pressCanvas}
            onTouchStart={this.pressCanvas}
            onDoubleClick={this.keepFromEditor}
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
                diagramFixedCtxHandler={this.shapeContext}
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
                  const measured = { ...look, data, refMap: this.getLabelRefMap() };
                  return (
                    <>
                      <ConnectionsLayer
                        {...measured}
                        carrier={carrier}
                        onSelect={this.pressEntity}
                      />
                      <EditorFramesLayer {...measured} />
                      <XyMatrixLayer
                        {...measured}
                        carrier={carrier}
                        color={fixedContextHandler.getDefaultBorderColor()}
                        onSelect={this.pressEntity}
                      />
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
              onSelectItem={this.pressEntity}
              getBaseElement={this.getCanvas}
              getMtFuncs={this.getFuncs}
              requestCycle={this.delayUpdaterManager.requestCycle}
            >
              <FigureLabels
                diagram={data}
                canvas={this.canvas}
                onPress={this.pressEntity}
                isDarkMode={fixedContextHandler.isDarkMode()}
                zoomRatio={this.getDzContainer().zoomRatio}
                getBaseElement={this.getCanvas}
                getMtFuncs={this.getFuncs}
                requestCycle={this.delayUpdaterManager.requestCycle}
              />
            </LabelEditorsLayer>
            {freeDrawingInfo && this.isSelectModeOnly() && (
              <FreeDrawingOverlay
                freeDrawingInfo={freeDrawingInfo}
                context={this.pressContext}
                requestStopDrawing={this.stopDrawing}
                onCreateEntity={this.addShape}
              />
            )}
            <RectangleSelectionLayer
              ref={this.selectionLayer}
              getDzContainer={this.getZoom}
              getBaseElement={this.getCanvas}
              onRectangleSelect={this.selectInRectangle}
            />
            {selected && hasAnyGuide && !this.state.hidesGuides && !isFullViewOpen && (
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
                onClick={this.selectLabelBelow}
              />
              <SnapPointMarkers
                points={this.state.snapPoints ?? noPoints}
                zoomRatio={this.getDzContainer().zoomRatio}
              />
            </svg>
            {this.renderPlotSettings(carrier)}
            {hasSizeHandles && this.renderSettingsButton(carrier)}
            {this.renderXyMatrixDialog()}
            {hasSizeHandles && (
              <DiagramSizeExpander
                data={this.props.data}
                context={this.pressContext}
                onDiagramChange={this.changeDiagram}
              />
            )}
          </math-diagram>
          {hasSizeHandles &&
            this.isSelectModeOnly() &&
            !freeDrawingInfo &&
            !this.isInFullView() && (
              <DiagramToolsBar
                {...this.getGuidesMenu()}
                dzContainer={this.getDzContainer()}
                onFullViewRequest={this.openFullView}
              />
            )}
          {isFullViewOpen && this.renderFullView()}
        </div>
        {data.capPos !== "above" && caption}
        {this.isSelectModeOnly() && !isFullViewOpen && (
          <DiagramBars
            diagram={this.props.data}
            selected={selected}
            freeDrawingInfo={freeDrawingInfo}
            isFullView={this.isInFullView()}
            fixedContextHandler={fixedContextHandler}
            hotkeys={this.hotkeys}
            itemActions={this.itemActions}
            settingsHost={this.settingsHost}
          />
        )}
      </>
    );
  }

  /** Of a single chart or commutative diagram. */
  private renderSettingsButton(carrier: SelectionCarrier): ReactNode {
    const [entity, ...others] = carrier.getSelectedEntities();
    if (!entity || others.length > 0 || !entityClassifier.isCompositeShape(entity)) return null;
    if (entity.type === "xymatrix") {
      const { p1 } = geometry.normalizePointTupple(entity.data);
      return <ShapeSettingsButton corner={p1} onPress={() => this.openXyMatrixDialog(entity.id)} />;
    }
    if (entity.type !== "plotly") return null;
    return <ShapeSettingsButton corner={entity.data.p1} onPress={() => this.editChart(entity)} />;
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
          selected?.controlled &&
            !selected.controlSelectedInfo?.selectedIds?.length &&
            !data.isInline,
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
    const { freeDrawingInfo, isFullViewOpen } = this.state;
    const isPassive = freeDrawingInfo || isFullViewOpen || !this.getMtFuncs().allowEdit();
    if (entities.length === 0 || isPassive) return null;
    const { elements } = this.getModel();
    const label = elements[carrier.singleEditorId() ?? ""] as LabelEditorModel | undefined;
    const frame = label && measureFrame(label, this.getLabelRefMap());
    const context: ControlsContext = {
      diagramModel: this.props.data,
      refMap: this.getLabelRefMap(),
      subSelection: carrier.getSubSelection(),
      ...this.pressContext,
      selectLabelBelow: this.selectLabelBelow,
      onEntityMoving: this.onEntityMoving,
      onEntitiesChanging: this.onEntitiesChanging,
      onEntityMoved: this.onEntityMoved,
      onSnapPoint: this.onSnapPoint,
      onSubSelectionChanged: (subSelection) => this.selectedOf.setSubSelection(subSelection),
    };
    return (
      <>
        {/* Below the other handles, which they meet at turned and at short labels. */}
        {label && frame && (
          <ConnectionPoints
            model={label}
            frameBox={getFrameBox(frame)}
            getDZContainer={this.getZoom}
            onConnectionPointMouseDown={this.startConnection}
          />
        )}
        <DiagramControls
          entities={entities}
          allEditors={elements}
          context={context}
          onMovePress={this.pressSelection}
        />
      </>
    );
  }

  /** The dialog of a selected function plot, or the button that opens it. */
  private renderPlotSettings(carrier: SelectionCarrier): ReactNode {
    const [plot, ...others] = carrier.getSelectedEntities();
    const isPlot = plot && entityClassifier.isCompositeShape(plot) && plot.type === "plot";
    if (!isPlot || others.length > 0 || !this.getMtFuncs().allowEdit()) return null;
    const open = () => this.selectedOf.setSubSelection({ type: "plot" });
    if (carrier.getSubSelection()?.type !== "plot") {
      return <ShapeSettingsButton corner={plot.data.p1} onPress={open} />;
    }
    const apply = (changed: FunctionPlotShape) =>
      this.settingsHost.edit((diagram) => entityUpdater.changeEntityInData(diagram, changed), {
        keepFocus: true,
      });
    return (
      <FunctionPlotSettingsDialog
        key={plot.id}
        plot={plot as FunctionPlotShape}
        MathTypeClss={this.getMtFuncs().getMathTypeClss()}
        fixedContextHandler={this.context.fixedContextHandler}
        onApply={apply}
        onClose={(changed) =>
          batchedUpdates.in(() => {
            if (changed) apply(changed);
            this.selectedOf.selectGroup([plot.id]);
          })
        }
      />
    );
  }

  private renderXyMatrixDialog(): ReactNode {
    const { xyMatrixDialogShapeId: id } = this.state;
    const shape = id && xyMatrixService.getShape(this.props.data, id);
    return (
      shape && (
        <XyMatrixDialog
          diagram={this.props.data}
          shape={shape}
          MathTypeClss={this.getMtFuncs().getMathTypeClss()}
          onApply={(edited) =>
            this.settingsHost.edit((diagram) => xyMatrixService.putBack(diagram, edited, id), {
              selectedIds: [id],
            })
          }
          onClose={() => this.openXyMatrixDialog(undefined)}
        />
      )
    );
  }

  private getGuidesMenu(): GuidesMenuProps {
    const { horizontalGuides, verticalGuides } = this.getModel();
    return {
      hasAnyGuide: Boolean(verticalGuides?.length || horizontalGuides?.length),
      showGuide: !this.state.hidesGuides,
      onAddGuide: this.addGuide,
      onGuideShow: (isShown) => this.setState({ hidesGuides: !isShown }),
    };
  }

  private readonly openFullView = (): void => {
    this.getMtFuncs().raiseMtColEvent({ type: "limit-undo-current" });
    this.selectedOf.selectDiagram();
    this.setState({ isFullViewOpen: true });
  };

  private readonly closeFullView = (): void => {
    const editor = this.getMtFuncs();
    editor.raiseMtColEvent({ type: "release-limit-undo-current" });
    this.setState({ isFullViewOpen: false }, editor.refreshDelayRenderView);
  };

  private renderFullView(): ReactNode {
    const editor = this.getMtFuncs();
    return (
      <FullViewDialog
        model={this.props.data}
        pageSettings={editor.getPageSettings()}
        mtSettings={editor.getMtSettings()}
        MathTypeClss={editor.getMathTypeClss()}
        mtWidth={this.canvas.current?.offsetWidth ?? 0}
        inColMode={editor.inColMode()}
        DocumentInfo={editor.requestDocumentInfoCompClss?.()}
        requestDocSave={editor.requestSave}
        onUserSettingsChange={editor.onUserSettingsChange}
        onMtColEvent={editor.raiseMtColEvent}
        onStore={(block) => this.raiseDataChanged(block, undefined, { focusAcquired: true })}
        onClose={this.closeFullView}
      />
    );
  }

  /** What stands below the diagram there. */
  private renderFullViewControls(): void {
    const { data } = this.props;
    const carrier = this.createCarrier(data);
    this.getMtFuncs().requestRenderDiagramExtraControls?.(
      <FullViewControls
        {...this.getGuidesMenu()}
        place={getSelectionPlace(data, carrier, this.getLabelRefMap())}
        onPlaceChange={(to, from) =>
          this.settingsHost.edit(
            (diagram) => placeSelection(diagram, this.createCarrier(diagram), from, to),
            { keepFocus: true },
          )
        }
      />,
    );
  }

  private readonly renderLabelArea = (label: LabelEditorModel, style: CSSProperties): ReactNode => (
    <LabelArea
      {...this.buildAreaProps(label.id, label)}
      label={label}
      style={style}
      subMathFont={this.getMtFuncs().getSubMathFont()}
    />
  );
}

const noShapes: readonly ShapeEntity[] = [];
