import type { ReactNode } from "react";
import { EditorHandler } from "../../editor-view/editor/EditorHandler.ts";
import type { MathEditorState } from "../../editor-view/editor/editorProps.ts";
import type { ChangeInfo } from "../../editor-view/types.ts";
import { modelQueries } from "../../model/records/modelQueries.ts";
import type { CursorRoute } from "../../model/records/types.ts";
import { blockPlaces } from "../clipboard/blockPlaces.ts";
import { confirmedDeletion } from "../keys/confirmedDeletion.ts";
import { emptyFormula } from "./emptyFormula.ts";
import { renderedEditorFinder } from "./renderedEditorFinder.ts";
import { SelectionOverlay } from "./SelectionOverlay.tsx";
import { wordGap } from "./wordGap.ts";

/**
 * Changes the caret and the selection of an editor: the main route carries the caret, the extended
 * one is the selection's other end. The highlight follows after each change.
 */
export class SelectionHandler extends EditorHandler {
  override readonly isForReaders = false;
  private overlay: SelectionOverlay | null = null;

  // Changing the selection

  setSelected(route: CursorRoute, info?: ChangeInfo): void {
    this.setSelection(undefined, route, info);
  }

  setSelection(extended: CursorRoute | undefined, main: CursorRoute, info?: ChangeInfo): void {
    if (this.isChangeRefused() || this.shouldPreventSelect(main)) return;
    if (extended && this.shouldPreventSelect(extended)) return;
    this.move(main, extended, info);
  }

  /** Moves the main end; without a selection the caret's old place becomes the other one. */
  extendSelection(route: CursorRoute, info?: ChangeInfo): void {
    if (this.isChangeRefused() || this.shouldPreventSelect(route)) return;
    const { extendedMainSelected, mainSelected } = this.getState();
    this.change(route, extendedMainSelected ?? mainSelected, info);
  }

  clearExtendedSelected(): void {
    const { extendedMainSelected, mainSelected } = this.getState();
    if (this.isChangeRefused() || !extendedMainSelected) return;
    this.change(mainSelected, undefined);
  }

  /** Whoever has said something about the selected text goes on writing, and would replace it. */
  goBehind(): void {
    const cm = this.target.getContainerModel();
    const { cursorSelected } = blockPlaces.behindSelection(cm);
    if (cm.isInSelection() && cursorSelected) this.setSelected(cursorSelected);
  }

  /** Nothing is selected until the returned function brings back caret, selection and view. */
  setAside(): () => void {
    const { target } = this;
    if (this.isChangeRefused()) return () => {};
    const { extendedMainSelected, mainSelected } = this.getState();
    const scrollBack = target.handlers.editorScrollHandler?.keepPosition();
    this.change(target.getInitSelect(), undefined, { preventScroll: true });
    return () => {
      // Edits made meanwhile have led to the start.
      scrollBack?.();
      this.change(mainSelected, extendedMainSelected, { preventScroll: true });
    };
  }

  private move(main: CursorRoute, extended: CursorRoute | undefined, info?: ChangeInfo): void {
    const { target } = this;
    const { mainModel, mainSelected } = this.getState();
    const formula = emptyFormula.findLeft(mainModel, mainSelected, main);
    const left = formula ?? wordGap.findLeft(mainModel, mainSelected, main);
    const rest = formula
      ? confirmedDeletion.removeAt(mainModel, formula)?.editor
      : left && wordGap.removeBlank(mainModel, left);
    if (!left || !rest || target.isNotEditable()) {
      this.change(main, extended, info);
      return;
    }
    // The caret will seem to have stayed where the last step has left it.
    target.handlers.editorContainerController?.historyHandler.clearLastPushDate();
    target.change({
      ...info,
      model: rest,
      selected: emptyFormula.follow(main, left),
      extendedSelected: extended && emptyFormula.follow(extended, left),
      undo: "taken-back",
      // Left and Right can't go back into it.
      surpressClearCursorHistory: false,
    });
  }

  private change(
    main: CursorRoute | undefined,
    extended: CursorRoute | undefined,
    info?: ChangeInfo,
  ): void {
    this.target.applyState({ mainSelected: main, extendedMainSelected: extended }, info);
  }

  private isChangeRefused(): boolean {
    const { target } = this;
    const isRefused = this.deactivated || !target.isDocEnabled();
    if (isRefused) console.warn("The selection can't be changed now");
    return isRefused;
  }

  /** An editor for one formula keeps its caret inside of it. */
  private shouldPreventSelect(route: CursorRoute): boolean {
    const isInsideOnly = this.target.getInitSelect().selected !== undefined;
    return isInsideOnly && !route.selected && !route.controlled;
  }

  // Queries

  /** The drawn area that holds the end from which a selection would be extended. */
  findOtherEnd(): HTMLElement | undefined {
    const { extendedMainSelected, mainSelected } = this.getState();
    const root = this.target.getEditorHtmlElement();
    const route = extendedMainSelected ?? mainSelected;
    if (!root || !route) return undefined;
    return renderedEditorFinder.getSelectedEditor(root, route, "closest");
  }

  /** Repeated presses on a list bullet go from the whole list to one level to one item. */
  handleListItemSelected(route: CursorRoute): CursorRoute {
    const { mainSelected } = this.getState();
    const current = mainSelected && modelQueries.findLeafSelected(mainSelected);
    if (!isListItemSelected(modelQueries.findLeafSelected(route)) || !isListItemSelected(current)) {
      return route;
    }
    const listTypeSelect = current?.listTypeSelect === "all" ? "level" : "single";
    return modelQueries.changeLeafSelected(route, { listTypeSelect });
  }

  // The highlight

  handleSelectionChanged(_previous: MathEditorState, current: MathEditorState): void {
    const { mainSelected: selected, extendedMainSelected: extendSelected } = current;
    const { overlay, target } = this;
    const rootEditor = target.getEditorHtmlElement();
    const elementToCalculate = target.getMathTypeHtmlElement();
    if (!overlay) return;
    if (!selected || !rootEditor || !elementToCalculate) {
      overlay.clearInfo();
      return;
    }
    const place = {
      rootEditor,
      selected,
      elementToCalculate,
      dzContainer: target.getDocZoomContainer(),
    };
    const leafSelected = modelQueries.findLeafSelected(selected);
    if (extendSelected) {
      overlay.setTextSelectionInfo({ ...place, type: "text-selection", extendSelected });
    } else if (isListItemSelected(leafSelected)) {
      overlay.setListTypeSelectionInfo({ ...place, type: "list-type-selection", leafSelected });
    } else {
      overlay.clearInfo();
    }
  }

  getSelection = (): SelectionOverlay | null => this.overlay;
  refreshSelection = (): void => this.overlay?.refresh();

  renderSelection(): ReactNode {
    return this.deactivated ? null : (
      <SelectionOverlay ref={this.setOverlay} editor={this.target} />
    );
  }

  private readonly setOverlay = (overlay: SelectionOverlay | null): void => {
    this.overlay = overlay;
  };
}

function isListItemSelected(leaf: CursorRoute | undefined): boolean {
  return Boolean(leaf?.controlled && leaf.listTypeSelect);
}
