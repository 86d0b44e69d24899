/*
 * Carries out the records that the input side returns: it changes the model, moves the caret, sets
 * state or passes a request on to another handler or the host. handleResult deals with lists and
 * the end of a composition itself and sends all else through apply inside a batched update. What
 * apply returns decides whether the event is cancelled there or has been seen to by the branch.
 * Some requests, such as that for an image, come back later with a new result that takes the same
 * path.
 */
import { editAreaDom } from "../../editor-view/editAreaDom.ts";
import { EditorHandler } from "../../editor-view/editor/EditorHandler.ts";
import type { HandledResults } from "../../editor-view/editor/handlers.ts";
import type {
  ChangeInfo,
  CursorPosition,
  KeyHandledResult,
  SelectionInfo,
  ViewElement,
} from "../../editor-view/types.ts";
import { appEnvironment } from "../../model/environment/appEnvironment.ts";
import { asyncUtils } from "../../model/environment/asyncUtils.ts";
import { laterPrintSettings } from "../../model/records/laterPrintSettings.ts";
import { modelQueries } from "../../model/records/modelQueries.ts";
import type { CursorRoute, EditorModel } from "../../model/records/types.ts";
import { batchedUpdates } from "../../ui/dom/batchedUpdates.ts";
import { getController } from "../editorContainerController.ts";

/** The event that a result answers, the browser's or React's. */
type AnsweredEvent = Pick<Event, "preventDefault" | "stopPropagation">;

/**
 * The part of an editor view that selectPosition calls. The view is cast to it, so the compiler
 * won't notice when the real method changes.
 */
interface SelectableArea {
  select(position: CursorPosition, info?: SelectionInfo): void;
}

/**
 * The one place where results of the input side reach the editor. Each is applied in one update, so
 * the page is drawn once; the parts of a list follow each other, each on what the last one left.
 */
export class KeyHandledResultDispatcher extends EditorHandler {
  /**
   * Gives undefined only for "StopComposition"; an empty result counts as done and leaves the
   * event alone.
   */
  handleResult(
    result: HandledResults,
    event?: AnsweredEvent,
    info?: ChangeInfo,
  ): Promise<void> | undefined {
    if (!result) return Promise.resolve();
    if (isList(result)) {
      // The promise returned below doesn't wait for the parts, and an error in one of them is only
      // logged. A caller can't tell from it when the list is finished.
      asyncUtils
        .eachSeries(result, (single) => this.handleResult(single, event, info))
        .catch((error) => console.error(error));
      return Promise.resolve();
    }
    if (result.action === "StopComposition") {
      // Moves the focus, whose events must not run inside an update.
      this.target.forceStopCompositionOrReserve();
      return undefined;
    }
    // What the caller passes goes before what the record says: a preventScroll in info replaces
    // the one that selectAll sets.
    const changeInfo = { ...result.changeInfo, ...info };
    batchedUpdates.in(() => {
      if (this.apply({ ...result, changeInfo }, event) !== "leave-event") cancel(event);
    });
    return Promise.resolve();
  }

  /** Most actions take the event away from the browser; the others see to it themselves. */
  private apply(
    result: KeyHandledResult,
    event: AnsweredEvent | undefined,
  ): "leave-event" | undefined {
    const { target } = this;
    const { changeInfo } = result;
    switch (result.action) {
      case "DataOrCursorSelectedInfoChanged":
        this.applyChange(result, event);
        return "leave-event";
      case "UndoRedo":
        this.restore(result);
        return undefined;
      case "ModelCursorPosition": {
        const { toSelected, selection } = result.data;
        if (selection) target.extendSelection(toSelected, changeInfo);
        else target.setSelected(toSelected, changeInfo);
        // Only the browser's own action is stopped; unlike with cancel, the event still travels on
        // to outer listeners.
        event?.preventDefault();
        return "leave-event";
      }
      case "CursorChagnedFromCharId":
        this.selectPosition(result);
        return result.keyInfo?.noPreventDefault ? "leave-event" : undefined;
      case "Selection": {
        const { fromSelected, toSelected } = result.data;
        target.setSelection(fromSelected, toSelected, changeInfo);
        return undefined;
      }
      case "SetSelected":
        target.setSelected(result.data, changeInfo);
        return undefined;
      case "StepOut": {
        // Only the caret is moved. The model in the record isn't applied, and without a caret
        // nothing happens, though the event is still cancelled.
        const selected = result.editorChangeInfo?.selected;
        if (selected) target.setSelected(selected, changeInfo);
        return undefined;
      }
      case "SetStyle":
        // Plain text takes no styles, so the record is dropped and the key stays with the browser.
        if (target.isPlainTextOnly()) return "leave-event";
        target.change({
          ...changeInfo,
          model: result.data,
          isOneLineChanged: result.isOneLineChanged,
        });
        return undefined;
      case "SetLineStyle":
        if (target.isPlainTextOnly()) return "leave-event";
        target.change({
          ...changeInfo,
          model: result.data,
          selected: result.clearSelectedBullets ? this.findCaretWithoutBullets() : undefined,
        });
        return undefined;
      case "SetTemporarySelectedBlockStyle":
        target.hidenInputFocus(appEnvironment.isIos());
        // The model stays as it is; the style is only remembered in the state.
        this.setState({ temporarySelectedBlockStyle: result.data });
        return undefined;
      case "ConfirmDelete":
        this.confirmDelete(result.data);
        return undefined;
      case "InsertRowColumnIndication":
        // Where the editor lacks this handler nothing is shown, but the event is cancelled all the
        // same. The same holds for the host's undo and redo below.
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
      // handleResult returns before apply for this action, so this case only completes the switch.
      case "StopComposition":
        return "leave-event";
      // A record without an action still says something about the key, and takeKey acts on that.
      case null:
      case undefined:
        this.takeKey(result, event);
        return "leave-event";
    }
  }

  private applyChange(
    { changeInfo, editorChangeInfo, isOneLineChanged, keyInfo, message }: KeyHandledResult,
    event: AnsweredEvent | undefined,
  ): void {
    // Falsy when the record has no change or the editor didn't accept it. The message is then not
    // shown and the event travels on, but the browser's action is still stopped unless keyInfo
    // objects.
    const isTaken =
      editorChangeInfo &&
      this.target.change({ ...changeInfo, ...editorChangeInfo, isOneLineChanged });
    if (isTaken && message) this.target.showMessage(message, "info", true);
    if (!keyInfo?.noPreventDefault) {
      event?.preventDefault();
      if (isTaken) event?.stopPropagation();
    }
  }

  private restore({ changeInfo, editorChangeInfo: former }: KeyHandledResult): void {
    if (!former) return;
    const model = this.keepPrintSettings(former.model);
    // The order counts: the adjusted model has to replace the one in former, and the undo mark
    // comes last so that nothing spread before can replace it.
    this.target.change({ ...changeInfo, ...former, model, undo: "restored" });
  }

  /**
   * Going back in the history doesn't lose the printed page size: if the former model had none,
   * the present one is carried over. With none in either, both are undefined and the model is
   * returned as the same object.
   */
  private keepPrintSettings(model: EditorModel): EditorModel {
    const former = model.pageSettings?.printedPageSize;
    const present = this.target.getModel().pageSettings?.printedPageSize;
    const printedPageSize = former ? laterPrintSettings.restore(former, present) : present;
    if (former === printedPageSize) return model;
    return { ...model, pageSettings: { ...model.pageSettings, printedPageSize } };
  }

  private selectPosition({ changeInfo, cursorPos, keyInfo }: KeyHandledResult): void {
    // The position may lie in an editor nested in this one, so the nearest editor around its line
    // does the selecting. Without a position or such an editor nothing is selected.
    const area = cursorPos && editAreaDom.closestEditor(cursorPos.line);
    const view = (area as ViewElement<SelectableArea> | undefined)?.componentInstance;
    const info = { ...changeInfo, isExtendingSelection: keyInfo?.selection };
    if (cursorPos) view?.select(cursorPos, info);
  }

  private findCaretWithoutBullets(): CursorRoute | undefined {
    // Only the innermost part of the route is changed, so the caret stays at its place in nested
    // editors. Without a caret there is nothing to clear.
    const { mainSelected: route } = this.getState();
    const noBullets = { controlled: undefined, listTypeSelect: undefined };
    return route && modelQueries.changeLeafSelected(route, noBullets);
  }

  /** The one block of a formula or code editor is not offered for removal. */
  private confirmDelete(route: CursorRoute): void {
    const isRootBlock = !route.selected && route.lineIndex === 0 && route.charIndex === 0;
    const mustStay = this.target.isMathOnly() || this.target.isCodeSectionOnly();
    if (!isRootBlock || !mustStay) this.setState({ confirmDeleted: route });
  }

  private requestImage(isInlineImage: boolean): void {
    const { target } = this;
    // The choice comes later, so the container model is read inside the callback: the image goes
    // to where the caret is by then. No event is passed on, as there is none left to cancel.
    target.handlers.imageLibraryHandler?.requestImageSelection(undefined, (imageUrl) => {
      const cm = target.getContainerModel();
      const image = { imageUrl, isInlineImage };
      this.handleResult(getController(target).insertImageContainer(cm, image));
    });
  }

  /** Nothing to apply: a move that leads nowhere still ends the selection. */
  private takeKey({ keyInfo, message }: KeyHandledResult, event: AnsweredEvent | undefined): void {
    if (message) this.target.showMessage(message, "info", true);
    // A key that extends the selection keeps it even if it leads nowhere, and so does a record
    // without keyInfo.
    if (keyInfo && !keyInfo.selection && this.target.getSafeExtendedSelected()) {
      this.target.clearSelection();
    }
    // The event kept in the record goes before the one that was passed in.
    if (!keyInfo?.noPreventDefault) cancel(keyInfo?.event ?? event);
  }
}

/**
 * Array.isArray alone doesn't narrow a union with a readonly array properly, so the type is stated
 * here.
 */
function isList(result: HandledResults): result is readonly KeyHandledResult[] {
  return Array.isArray(result);
}

/**
 * Results also come without an event, as after choosing an image; then this does nothing.
 */
function cancel(event: AnsweredEvent | undefined): void {
  event?.preventDefault();
  event?.stopPropagation();
}
