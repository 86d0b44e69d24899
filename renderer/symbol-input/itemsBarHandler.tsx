/*
 * Connects the editor with an items bar that the host draws elsewhere. Rendering yields an outlet
 * that passes the bar element to the host's callback, and the ref that comes back lets later calls
 * reach the mounted bar. From then on the editor pushes enabled states and block bars into it,
 * while clicks return as item keys and become insertions or calls to other handlers. Updates and
 * block requests go through schedulers, so the bar may be absent when they run.
 */
import { Component, type ReactNode } from "react";
import { getController } from "../editor-input/editorContainerController.ts";
import type { ContainerModel } from "../editor-view/editor/ContainerModel.ts";
import { EditorHandler } from "../editor-view/editor/EditorHandler.ts";
import type { MathTypeFuncs } from "../editor-view/types.ts";
import { appEnvironment } from "../model/environment/appEnvironment.ts";
import { scheduler } from "../model/environment/scheduler.ts";
import { modelQueries } from "../model/records/modelQueries.ts";
import { placeRules } from "../model/records/placeRules.ts";
import { symbolRegistry } from "../symbols/symbolRegistry.ts";
import { type BlockBarOptions, type ItemKey, ItemsBar, type ItemsBarProps } from "./ItemsBar.tsx";
import type { TableSize } from "./TableSizeChooser.tsx";

/** Gives the host the bar of items to insert, and lights up those that the caret's place takes. */
export class ItemsBarHandler extends EditorHandler {
  override readonly isForReaders = false;
  private itemsBar: ItemsBar | null = null;
  /** Of a block that was selected before the host has drawn the bar. */
  private earlyRequest: (() => void) | undefined;
  /**
   * A field rather than an inline function, so React sees the same ref on every render and doesn't
   * detach and attach the bar again. The bar is stored before the waiting request runs, because
   * that request reads it from the field.
   */
  private readonly setItemsBar = (itemsBar: ItemsBar | null) => {
    this.itemsBar = itemsBar;
    if (!itemsBar) return;
    this.earlyRequest?.();
    this.earlyRequest = undefined;
  };
  private readonly enabling = scheduler.createLaterRunObject("latest", 50);
  private readonly blockRequest = scheduler.createLaterRunObject("latest", 10);

  /** Part of the editor's own elements: it draws nothing there. */
  renderItemsBar(): ReactNode {
    const { target } = this;
    const { itemsBarEnabled, requestRenderItemsBar } = target.props;
    // The host's flag shows the bar even in a restricted or read-only editor; without it, both
    // must be false.
    const isShown = itemsBarEnabled || (!target.isRestrictedView() && !target.isReadOnly());
    if (this.deactivated || !isShown || !requestRenderItemsBar) return null;
    return (
      <ItemsBarOutlet
        hide={this.isHidden()}
        onRender={() =>
          requestRenderItemsBar(<ItemsBar ref={this.setItemsBar} {...this.getBarProps()} />)
        }
      />
    );
  }

  private isHidden(): boolean {
    const isReadOnTouch = appEnvironment.isMobileOrTablet() && this.target.isSelectOnly();
    return isReadOnTouch || Boolean(this.target.props.itemsBarHide);
  }

  private getBarProps(): ItemsBarProps {
    const { props } = this.target;
    const { onItemsBarHide } = props;
    return {
      notesEnabled: this.target.canAddDocumentNote(),
      itemsBarEnabled: props.itemsBarEnabled,
      hide: this.isHidden(),
      onHide: onItemsBarHide && (() => onItemsBarHide(true)),
      onRequestItem: this.handleRequestItem,
    };
  }

  updateItemsBar(): void {
    if (this.deactivated || this.target.isReadOnly()) return;
    this.enabling.later(() => this.enableItems());
  }

  private enableItems(): void {
    const { itemsBar, target } = this;
    // Checked here and not when scheduling, as the bar or the editor can go away during the delay.
    if (!itemsBar || target.unMounted) return;
    const cm = target.getContainerModel();
    // A diagram shows a bar of its own.
    if (cm.isDiagramSelected) return;
    const isImage = cm.isImageContainerSelected || cm.isInlineImageSelected;
    // An empty element takes the place of the items while an image is selected on a phone or
    // tablet.
    if (appEnvironment.isMobileOrTablet() && isImage) {
      itemsBar.requestRender(<span key="nothing" />, { requestType: "nothing" });
      return;
    }
    const isPlace = cm.isSelected() && !cm.isCursorControlled && !target.isSelectOnly();
    const kind = placeRules.placeKind(cm);
    // The second flag is narrower than the first: text gives true and true, math true and false,
    // plain false twice.
    itemsBar.setItemsEnable(isPlace && kind !== "plain", isPlace && kind === "text");
  }

  override readonly forBlocks: Partial<MathTypeFuncs> = {
    requestRenderItemsBarComponent: (element, options) => {
      if (this.deactivated) return;
      this.blockRequest.later(() => {
        // Looks the bar up when called, so it also works from the ref callback. Only one request
        // waits; a newer one replaces it.
        const request = () =>
          this.itemsBar?.requestRender(element, options as BlockBarOptions | undefined);
        if (this.itemsBar) request();
        else this.earlyRequest = request;
      });
    },
  };

  private readonly handleRequestItem = (key: ItemKey, size?: TableSize): void => {
    const { target } = this;
    switch (key) {
      case "autocomplete":
        target.handlers.autoCompleteHandler?.requestAutoComplete();
        return;
      case "annotation":
        target.handlers.documentNotesHandler?.addDocumentNote();
        return;
      case "image":
        target.handleResult(getController(target).insertImageContainer(target.getContainerModel()));
        return;
      case "table":
      case "checkbox": {
        const cm = target.getContainerModel();
        const isInText = placeRules.placeKind(cm) === "text" && !cm.isTabularCellsSelected();
        // Lines that are wholly selected get checkboxes themselves; otherwise a checkbox is
        // inserted like a table, by its symbol.
        if (key === "checkbox" && isInText && coversLines(cm)) {
          target.handleResult(getController(target).addCheckboxes(cm));
          return;
        }
        const info = symbolRegistry.getByName(`\\${key}`);
        // The chosen size overrides fields of a copy, so the registry's entry stays as it is;
        // without a size nothing is added.
        if (info) target.insertBySymbolInfo({ ...info, ...size });
        return;
      }
      case "drawing": {
        const info = symbolRegistry.getByName("\\diagram");
        if (info) target.insertBySymbolInfo(info);
        return;
      }
      default:
        // Every key not handled above is passed on as a kind of plot.
        target.handlers.plotSelectionHandler?.showPlotSelection(key, true);
    }
  };
}

interface ItemsBarOutletProps {
  readonly hide: boolean;
  readonly onRender: () => void;
}

/** Hands the bar over when all is mounted: a host can't change while its editor renders, and its
 * place for the bar may stand behind the editor. */
class ItemsBarOutlet extends Component<ItemsBarOutletProps> {
  override shouldComponentUpdate({ hide }: ItemsBarOutletProps): boolean {
    // The callback is a new function on each render of the editor, so comparing it too would hand
    // the bar over every time.
    return hide !== this.props.hide;
  }

  override componentDidMount(): void {
    this.handOver();
  }

  override componentDidUpdate(): void {
    this.handOver();
  }

  private handOver(): void {
    // The props are read when the task runs, so the latest callback is used.
    scheduler.nextMicro(() => this.props.onRender());
  }

  override render(): null {
    return null;
  }
}

/** Whether a whole line is selected, or more than one. */
function coversLines(cm: ContainerModel): boolean {
  const { extendedCursorSelected: other, leafCursorSelected: leaf } = cm;
  if (!other || !leaf) return false;
  const { charIndex, lineIndex } = modelQueries.findLeafSelected(other);
  const length = modelQueries.getTotalChar(cm.getSelectedLine()?.blocks ?? []);
  // Within one line the distance must equal its length, in either direction: from 12 back to 0
  // covers a line of 12 characters, from 12 to 1 doesn't. An empty line counts as covered, as both
  // are 0.
  return lineIndex !== leaf.lineIndex || Math.abs(charIndex - leaf.charIndex) === length;
}
