import { editAreaDom } from "../../editor-view/editAreaDom.ts";
import { EditorHandler } from "../../editor-view/editor/EditorHandler.ts";
import type { HandledResults } from "../../editor-view/editor/handlers.ts";
import type { CursorPosition, KeyHandledResult, ViewElement } from "../../editor-view/types.ts";
import { appEnvironment } from "../../model/environment/appEnvironment.ts";
import { asyncUtils } from "../../model/environment/asyncUtils.ts";
import { modelQueries } from "../../model/records/modelQueries.ts";
import type { CursorRoute, EditorModel } from "../../model/records/types.ts";
import { batchedUpdates } from "../../ui/dom/batchedUpdates.ts";
import { getController } from "../editorContainerController.ts";

/** The event that a result answers, the browser's or React's. */
type AnsweredEvent = Pick<Event, "preventDefault" | "stopPropagation">;

interface SelectableArea {
  select(position: CursorPosition, extend: boolean): void;
}

/**
 * The one place where results of the input side reach the editor. Each is applied in one update, so
 * the page is drawn once; the parts of a list follow each other, each on what the last one left.
 */
export class KeyHandledResultDispatcher extends EditorHandler {
  handleResult(result: HandledResults, event?: AnsweredEvent): Promise<void> | undefined {
    if (!result) return Promise.resolve();
    if (isList(result)) {
      asyncUtils
        .eachSeries(result, (single) => this.handleResult(single, event))
        .catch((error) => console.error(error));
      return Promise.resolve();
    }
    if (result.action === "StopComposition") {
      // Moves the focus, whose events must not run inside an update.
      this.target.forceStopCompositionOrReserve();
      return undefined;
    }
    batchedUpdates.in(() => this.apply(result, event));
    return Promise.resolve();
  }

  private apply(result: KeyHandledResult, event: AnsweredEvent | undefined): void {
    const { target } = this;
    if (result.domElementRectCache) target.notifyDomElementRectCache(result.domElementRectCache);
    if (this.applyAction(result, event) !== "leave-event") cancel(event);
  }

  /** Most actions take the event away from the browser; the others see to it themselves. */
  private applyAction(
    result: KeyHandledResult,
    event: AnsweredEvent | undefined,
  ): "leave-event" | undefined {
    const { target } = this;
    switch (result.action) {
      case "DataOrCursorSelectedInfoChanged":
        this.applyChange(result, event);
        return "leave-event";
      case "UndoRedo":
        this.changeModel(result);
        return undefined;
      case "ModelCursorPosition": {
        const { toSelected, selection } = result.data;
        if (selection) target.extendSelection(toSelected);
        else target.setSelected(toSelected);
        event?.preventDefault();
        return "leave-event";
      }
      case "CursorChagnedFromCharId":
        this.selectPosition(result);
        return result.keyInfo?.noPreventDefault ? "leave-event" : undefined;
      case "Selection": {
        const { fromSelected, toSelected } = result.data;
        if (result.surpressScrollToCursor) target.setPreventScroll(true);
        target.setSelection(fromSelected, toSelected);
        return undefined;
      }
      case "SetSelected":
        target.setSelected(result.data);
        return undefined;
      case "StepOut": {
        const selected = result.editorChangeInfo?.selected;
        if (selected) target.setSelected(selected);
        return undefined;
      }
      case "SetStyle":
        if (target.isPlainTextOnly()) return "leave-event";
        target.setIsOneLineChanged(Boolean(result.isOneLineChanged));
        target.changeModel(result.data, false);
        return undefined;
      case "SetLineStyle":
        if (target.isPlainTextOnly()) return "leave-event";
        this.applyLineStyle(result.data, result.clearSelectedBullets);
        return undefined;
      case "SetTemporarySelectedBlockStyle":
        target.hidenInputFocus(appEnvironment.isIos());
        this.setState({ temporarySelectedBlockStyle: result.data });
        return undefined;
      case "ConfirmDelete":
        this.confirmDelete(result.data);
        return undefined;
      case "InsertRowColumnIndication":
        target.handlers.rowColumnInsertionHandler?.show();
        return undefined;
      case "RequestImageLibrary":
        this.requestImage(result.data.isInlineImage);
        return undefined;
      case "ExternalUndoRequest":
        target.props.onUndoRequest?.();
        return undefined;
      case "ExternalRedoRequest":
        target.props.onRedoRequest?.();
        return undefined;
      case "StopComposition":
        return "leave-event";
      case null:
      case undefined:
        this.takeKey(result, event);
        return "leave-event";
    }
  }

  private applyChange(result: KeyHandledResult, event: AnsweredEvent | undefined): void {
    const { keyInfo } = result;
    this.target.setIsOneLineChanged(Boolean(result.isOneLineChanged));
    if (keyInfo?.endsBegun) this.target.changeSessionHandler.setSessionValue("isTakenBack", true);
    const isTaken = this.changeModel(result);
    if (isTaken && result.message) this.target.showMessage(result.message, "info", true);
    if (!keyInfo?.noPreventDefault) {
      event?.preventDefault();
      if (isTaken) event?.stopPropagation();
    }
    if (keyInfo?.ingoreFocusAfterChanged) this.target.needFocusAcquire();
  }

  private changeModel({ editorChangeInfo, isUndoRedo }: KeyHandledResult): boolean {
    if (!editorChangeInfo) return false;
    const { selected, extendedSelected } = editorChangeInfo;
    const model = isUndoRedo
      ? this.keepPrintSettings(editorChangeInfo.model)
      : editorChangeInfo.model;
    return this.target.changeModel(model, Boolean(isUndoRedo), {
      mainSelected: selected,
      extendedMainSelected: extendedSelected,
    });
  }

  /** They have a dialog of their own, and changing them is no step of undo. */
  private keepPrintSettings(model: EditorModel): EditorModel {
    const { printedPageSize } = this.target.getModel().pageSettings ?? {};
    if (model.pageSettings?.printedPageSize === printedPageSize) return model;
    return { ...model, pageSettings: { ...model.pageSettings, printedPageSize } };
  }

  private selectPosition(result: KeyHandledResult): void {
    const { cursorPos, keyInfo, surpressClearCursorHistory = false } = result;
    this.target.changeSessionHandler.setSessionValue(
      "surpressClearCursorHistory",
      surpressClearCursorHistory,
    );
    const area = cursorPos && editAreaDom.closestEditor(cursorPos.line);
    const view = (area as ViewElement<SelectableArea> | undefined)?.componentInstance;
    if (cursorPos) view?.select(cursorPos, Boolean(keyInfo?.selection));
  }

  private applyLineStyle(model: EditorModel, clearSelectedBullets: boolean | undefined): void {
    const { mainSelected: route } = this.getState();
    const selection = clearSelectedBullets &&
      route && {
        mainSelected: modelQueries.changeLeafSelected(route, {
          controlled: undefined,
          listTypeSelect: undefined,
        }),
      };
    this.target.changeModel(model, false, selection || undefined);
  }

  /** The one block of a formula or code editor is not offered for removal. */
  private confirmDelete(route: CursorRoute): void {
    const isRootBlock = !route.selected && route.lineIndex === 0 && route.charIndex === 0;
    const mustStay = this.target.isMathOnly() || this.target.isCodeSectionOnly();
    if (!isRootBlock || !mustStay) this.setState({ confirmDeleted: route });
  }

  private requestImage(isInlineImage: boolean): void {
    const { target } = this;
    target.handlers.imageLibraryHandler?.requestImageSelection(undefined, (imageUrl) => {
      const cm = target.getContainerModel();
      const image = { imageUrl, isInlineImage };
      this.handleResult(getController(target).insertImageContainer(cm, image));
    });
  }

  /** Nothing to apply: a move that leads nowhere still ends the selection. */
  private takeKey({ keyInfo, message }: KeyHandledResult, event: AnsweredEvent | undefined): void {
    if (message) this.target.showMessage(message, "info", true);
    if (keyInfo && !keyInfo.selection && this.target.getSafeExtendedSelected()) {
      this.target.clearSelection();
    }
    if (!keyInfo?.noPreventDefault) cancel(keyInfo?.event ?? event);
  }
}

function isList(result: HandledResults): result is readonly KeyHandledResult[] {
  return Array.isArray(result);
}

function cancel(event: AnsweredEvent | undefined): void {
  event?.preventDefault();
  event?.stopPropagation();
}
