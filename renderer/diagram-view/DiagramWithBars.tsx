/*
 * Hands the editor the controls that surround a diagram, as React elements it draws outside this
 * view. afterViewRender is the entry point: it resets the hotkeys, then requests the items bar and
 * settings in select mode, and the extra controls inside the full view. Elements are kept together
 * with the values they were built from and rebuilt when one of those differs by identity, so
 * unchanged input yields the same element. Opening and closing the full view are a pair, because
 * the undo limit raised by one is released by the other.
 */
import { createRef, type ReactElement, type ReactNode } from "react";
import type { DiagramBlock } from "../diagram/types.ts";
import { DiagramSettings } from "../diagram-settings/DiagramSettings.tsx";
import type { CompositeViewProps } from "../editor-view/types.ts";
import { DiagramHotkeys } from "./DiagramHotkeys.ts";
import { DiagramItemsBar, type DiagramItemsBarProps } from "./DiagramItemsBar.tsx";
import { DiagramViewBase } from "./DiagramViewBase.tsx";
import { FullViewControls } from "./full-view/FullViewControls.tsx";
import { FullViewDialog } from "./full-view/FullViewDialog.tsx";
import { getSelectionPlace, placeSelection } from "./full-view/selectionPlace.ts";
import type { GuidesMenuProps } from "./GuidesMenu.tsx";

/** What a selected diagram has outside its canvas: items to insert, settings, and its full view. */
export abstract class DiagramWithBars extends DiagramViewBase {
  private readonly itemsBarRef = createRef<HTMLElement>();
  private readonly settingsRef = createRef<HTMLDivElement>();
  /**
   * Takes a function instead of the elements because both refs are still null when this field is
   * set up; they are filled once the editor has mounted the bars.
   */
  private readonly hotkeys = new DiagramHotkeys(() => ({
    items: this.itemsBarRef.current,
    settings: this.settingsRef.current,
  }));
  private itemsBar: ReactElement<DiagramItemsBarProps> | undefined;
  /**
   * Starts empty so that the first comparison fails on the diagram itself and the controls are
   * requested at least once.
   */
  private controlsCause: readonly unknown[] = [];
  private settings:
    | { readonly cause: readonly unknown[]; readonly component: ReactElement }
    | undefined;

  showHotkey = (): void => this.hotkeys.show();
  hideHotkey = (): void => this.hotkeys.hide();
  selectHotKey = (keyCode: number): "handled" | undefined => this.hotkeys.handle(keyCode);

  protected override afterViewRender(previous?: Readonly<CompositeViewProps<DiagramBlock>>): void {
    super.afterViewRender(previous);
    this.hotkeys.notifyDiagramChanged();
    // While the full view opened from here is showing, this view requests neither bar. Being
    // inside a full view is a separate condition, tested below regardless of select mode.
    if (this.isSelectModeOnly() && !this.state.isFullViewOpen) {
      this.renderEntityBar();
      this.renderSettings();
    }
    if (this.isInFullView()) this.renderFullViewControls();
  }

  /** An unchanged bar costs nothing: the editor knows it by its element. */
  private renderEntityBar(): void {
    const isDisabled = !this.getMtFuncs().allowEdit();
    const isDrawing = Boolean(this.state.freeDrawingInfo);
    const shown = this.itemsBar?.props;
    // On the first call there is no element, so undefined differs from either boolean and the bar
    // is built. Later, the props of the last element serve as the record of what it was built for.
    if (shown?.isDisabled !== isDisabled || shown.freeDrawingSelected !== isDrawing) {
      this.itemsBar = (
        <DiagramItemsBar
          isFullView={this.isInFullView()}
          isDisabled={isDisabled}
          freeDrawingSelected={isDrawing}
          barRef={this.itemsBarRef}
          onRequestFreeDrawing={this.toggleDrawing}
          onRequestImage={this.uploadImages && this.requestImage}
          onInsertLabel={this.insertLabel}
          onInsert={this.insert}
          figureInsertion={this.figureInsertion}
        />
      );
    }
    // Requested on every call, even with the old element; skipping the work for an unchanged one
    // is left to the editor.
    this.getMtFuncs().requestRenderItemsBarComponent(this.itemsBar ?? null, {
      requestType: "diagram",
      noWrap: this.isInFullView(),
    });
  }

  /** They follow the document, not the gestures on their way. */
  private renderSettings(): void {
    const { data: diagram, selected } = this.props;
    const { freeDrawingInfo } = this.state;
    const isDisabled = !this.getMtFuncs().allowEdit();
    // Compared by position and identity, so an edit has to arrive as a new diagram object to be
    // noticed. A new freeDrawingInfo object also rebuilds the settings, whereas the items bar
    // reacts just to whether there is one.
    const cause = [diagram, selected, freeDrawingInfo, isDisabled];
    if (!this.settings || cause.some((value, index) => value !== this.settings?.cause[index])) {
      // Built from the same diagram that goes into the settings, so the selected entities belong
      // to the document shown there.
      const carrier = this.createCarrier(diagram);
      const component = (
        <DiagramSettings
          diagram={diagram}
          entities={carrier.getSelectedEntities()}
          subSelection={carrier.getSubSelection()}
          freeDrawingInfo={freeDrawingInfo}
          isDisabled={isDisabled}
          fixedContextHandler={this.context.fixedContextHandler}
          host={this.settingsHost}
          barRef={this.settingsRef}
        />
      );
      this.settings = { cause, component };
    }
    const { component } = this.settings;
    this.getMtFuncs().requestRenderToolBarComponent({
      type: "add",
      key: "DiagramSettings",
      component,
    });
  }

  protected getGuidesMenu(): GuidesMenuProps {
    // Either list may be missing, and an empty one counts as having no guides.
    const { horizontalGuides, verticalGuides } = this.getModel();
    return {
      hasAnyGuide: Boolean(verticalGuides?.length || horizontalGuides?.length),
      showGuide: !this.state.hidesGuides,
      onAddGuide: this.addGuide,
      // The state holds the opposite of what the menu reports: showing the guides stores false. An
      // unset value therefore means that they are visible.
      onGuideShow: (isShown) => this.setState({ hidesGuides: !isShown }),
    };
  }

  // The full view

  protected readonly openFullView = (): void => {
    // Raised before the dialog opens, and matched by the release event in closeFullView. A new way
    // of closing the dialog has to raise that one too.
    this.getMtFuncs().raiseMtColEvent({ type: "limit-undo-current" });
    this.selectedOf.selectDiagram();
    this.setState({ isFullViewOpen: true });
  };

  private readonly closeFullView = (): void => {
    const editor = this.getMtFuncs();
    editor.raiseMtColEvent({ type: "release-limit-undo-current" });
    // The refresh is passed as the callback of setState, so it runs after the view has rendered
    // without the dialog, not while it is still there.
    this.setState({ isFullViewOpen: false }, editor.refreshDelayRenderView);
  };

  /**
   * What the dialog stores comes back through raiseDataChanged of this view, so the outer document
   * changes by the same route as with an edit made here. The width falls back to 0 while the
   * canvas is not mounted.
   */
  protected renderFullView(): ReactNode {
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
    const { data, selected } = this.props;
    const { hidesGuides } = this.state;
    const { requestRenderDiagramExtraControls: request } = this.getMtFuncs();
    const cause = [data, selected, hidesGuides];
    // An editor may lack this request; then nothing is recorded or built. Otherwise one differing
    // value is enough to go on: toggling the guides redraws the controls although diagram and
    // selection are the same.
    if (!request || cause.every((value, index) => value === this.controlsCause[index])) return;
    this.controlsCause = cause;
    // This carrier gives the place shown now. A later change of place makes its own from the
    // diagram that the edit hands over, since that may no longer be the one rendered here.
    const carrier = this.createCarrier(data);
    request(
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
}
