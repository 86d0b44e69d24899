/*
 * Turns touches into editor actions and draws the controls for them. Keys go through `run`, which
 * computes a result with the controller and hands it to the editor in the order of the key queue;
 * clipboard and suggestion keys call their handlers directly. Dragging the selection mark instead
 * translates the finger's place into a synthetic mouse move. The fields hold what must outlast one
 * event: the drag margin, the arrow timers and the flag of a touch already handled. registerEvents
 * starts the watch for a resting finger, and cleanUp ends it along with the timers.
 */
import type { ReactNode, TouchEvent as ReactTouchEvent } from "react";
import { EditorHandler } from "../../editor-view/editor/EditorHandler.ts";
import type { HandledResults } from "../../editor-view/editor/handlers.ts";
import type { MoveDirection, ZoomPos } from "../../editor-view/types.ts";
import { zoomRectGeometry } from "../../editor-view/zoomRectGeometry.ts";
import { appEnvironment } from "../../model/environment/appEnvironment.ts";
import { scheduler } from "../../model/environment/scheduler.ts";
import { symbolRegistry } from "../../symbols/symbolRegistry.ts";
import { batchedUpdates } from "../../ui/dom/batchedUpdates.ts";
import { nonPassiveListeners } from "../../ui/dom/nonPassiveListeners.ts";
import { pointerEvents } from "../../ui/dom/pointerEvents.ts";
import type { DrawnCaret } from "../selection/caretPainter.ts";
import "../elements.ts";
import { getController } from "../editorContainerController.ts";
import { keyRegionClass, OnScreenKeys, TouchKey } from "./OnScreenKeys.tsx";
import { onTouchHold } from "./touchHold.ts";

/**
 * Both are milliseconds: an arrow key held down moves at 0, at 500, then at about 580, 660 and so
 * on.
 */
const firstRepeat = 500;
const nextRepeats = 80;

/**
 * What an editor needs on a touch screen: a mark that drags the selection's end, keys for the caret
 * and for mathematics, buttons for a selection, and the context menu for a resting finger. All but
 * the last touch events are there in the touch view only.
 */
export class MobileSupportHandler extends EditorHandler {
  override readonly isForReaders = false;
  /** An element inside the editor has taken the running touch for itself. */
  private handledTouchStart = false;
  /**
   * Set and cleared by the ref callback, so it is null whenever the mark is not drawn.
   */
  private selectionMark: HTMLElement | null = null;
  private arrowsKeySupport: OnScreenKeys | null = null;
  /** Where the finger lies in the mark while it drags it. */
  private selectionTouchMargin: ZoomPos | undefined;
  /**
   * These two are never pending together: the timeout empties its field before the interval
   * starts. Either one being set means that an arrow key is held.
   */
  private arrowFirstTimeout: ReturnType<typeof setTimeout> | undefined;
  private arrowHoldInterval: ReturnType<typeof setInterval> | undefined;
  private readonly statusRun = scheduler.createLaterRunObject("latest", "a-little-while");
  /**
   * Empty until registerEvents has run, so that cleanUp can call it without a check.
   */
  private stopTouchHold = () => {};

  private isInForce = (): boolean => !this.deactivated && appEnvironment.isMobileOrTablet();

  // The editor's life

  registerEvents(): void {
    const element = this.target.getMathTypeHtmlElement();
    if (!element || !this.isInForce()) return;
    // Ends the earlier watch first; registering twice would otherwise leave one that nobody can
    // stop.
    this.stopTouchHold();
    this.stopTouchHold = onTouchHold(element, this.openMenu);
  }

  override cleanUp(): void {
    this.stopTouchHold();
    // A held key never gets its release once the pad is gone, and the interval would go on moving
    // the caret.
    this.endArrowMoveHold();
    this.statusRun.cancel();
  }

  /** The pad shows the keys for the place of the caret. */
  updateArrowsKeySupportStatus(): void {
    if (!this.arrowsKeySupport) return;
    // The model is read when the run comes, not when it is asked for, so the pad gets the mode of
    // the caret's place at that time. The pad may have gone by then, hence the second check.
    this.statusRun.later(() => {
      const cm = this.target.getContainerModel();
      const mode = cm.isTextModeSelected() ? "text" : "math";
      this.arrowsKeySupport?.setEditMode(cm.isSelected() ? mode : "unknown");
    });
  }

  // Touches of the editor

  onMathTypeTouchStart({ nativeEvent }: ReactTouchEvent): void {
    const { handledTouchStart } = nativeEvent as { readonly handledTouchStart?: boolean };
    // Stays set until the touch ends, which keeps openMenu from showing a menu for this touch.
    if (handledTouchStart) this.handledTouchStart = true;
  }

  onMathTypeTouchEnd(event: ReactTouchEvent): void {
    this.handledTouchStart = false;
    this.target.mouseInputHandler.onMathTypeMouseUp();
    const { contextMenuShowInfo: menu } = this.getState();
    // Only a menu that openMenu has shown, and whose finger has not yet been released, has `false`
    // here. With no menu the value is undefined, and the touch end keeps its usual effect.
    if (menu?.touchRelease !== false) return;
    // The mouse press that follows a touch would close the menu or choose an entry.
    event.preventDefault();
    event.stopPropagation();
    // The release is recorded a little later, and only if the very same menu object is still in
    // the state. A menu closed or replaced in the meantime is thus neither reopened nor
    // overwritten.
    scheduler.waitALitteWhile(() => {
      const isStillShown = this.getState().contextMenuShowInfo === menu;
      if (isStillShown) this.setState({ contextMenuShowInfo: { ...menu, touchRelease: true } });
    });
  }

  private openMenu = (start: TouchEvent): void => {
    // A finger resting on an arrow key repeats the move, and one taken by an inner element has its
    // own meaning; neither asks for a menu.
    if (this.handledTouchStart || this.isArrowKeyPressOrHold()) return;
    if (!this.target.ownsEventTarget(start.target)) return;
    const { left, top } = pointerEvents.getLeftTopFromEvent(start);
    const position = { absLeft: left, absTop: top, zc: this.target.getDocZoomContainer() };
    const { contextMenuHandler } = this.target.handlers;
    // The `false` marks the finger as still down; onMathTypeTouchEnd looks for it.
    contextMenuHandler?.showContextMenu(position, start.target, { touchRelease: false });
  };

  // Arrow keys

  isArrowKeyPressOrHold = (): boolean =>
    this.arrowFirstTimeout !== undefined || this.arrowHoldInterval !== undefined;

  /**
   * Moves at once and then repeats until endArrowMoveHold. Ending the former hold first keeps a
   * second arrow key from leaving the first one's timers running without a handle.
   */
  private handleArrowMove = (direction: MoveDirection): void => {
    this.target.forceStopCompositionOrReserve();
    this.endArrowMoveHold();
    this.move(direction);
    this.arrowFirstTimeout = setTimeout(() => {
      this.arrowFirstTimeout = undefined;
      this.move(direction);
      this.arrowHoldInterval = setInterval(() => this.move(direction), nextRepeats);
    }, firstRepeat);
  };

  /**
   * May be called at any time, also with no key held: clearing an undefined timer does nothing.
   * Emptying the fields matters as much as clearing, since isArrowKeyPressOrHold reads them.
   */
  private endArrowMoveHold = (): void => {
    clearTimeout(this.arrowFirstTimeout);
    clearInterval(this.arrowHoldInterval);
    this.arrowFirstTimeout = undefined;
    this.arrowHoldInterval = undefined;
  };

  private move(direction: MoveDirection): void {
    this.run(true, (controller, cm) => {
      switch (direction) {
        case "left":
          return controller.moveLeft(cm);
        case "right":
          return controller.moveRight(cm);
        case "up":
          return controller.moveUp(cm);
        case "down":
          return controller.moveDown(cm);
      }
    });
  }

  // Other keys

  private handleInsertMathOrTextSymbolFromKey = (name: string): void => {
    this.target.forceStopCompositionOrReserve();
    // "\\frac" is inserted by its registry entry; "=", or a name without an entry, goes in as
    // typed text.
    const info = name.startsWith("\\") ? symbolRegistry.getByName(name) : undefined;
    this.run(false, (controller, cm) =>
      info ? controller.handleBySymbolInfo(info, cm) : controller.handleTextInput(name, cm),
    );
  };

  private selectAll = (): void => this.run(false, (controller, cm) => controller.selectAll(cm));

  /** In its turn behind the keys that still wait. */
  private run(
    needsCaret: boolean,
    compute: (
      controller: ReturnType<typeof getController>,
      cm: ReturnType<typeof this.target.getContainerModel>,
    ) => HandledResults,
  ): void {
    // The controller and the model are fetched inside the callback, so a key that had to wait
    // works on what the keys before it have left. Without a keyboard handler nothing happens.
    const { target } = this;
    target.handlers.keyboardInputHandler?.runInTurn(needsCaret, () =>
      target.handleResult(compute(getController(target), target.getContainerModel())),
    );
  }

  /**
   * Gives a press handler that settles a running composition before the action. If the action is
   * missing, the composition is settled all the same.
   */
  private withoutComposition = (action: (() => void) | undefined) => () => {
    this.target.forceStopCompositionOrReserve();
    action?.();
  };

  // The selection mark

  /** Under the caret, unless a finger holds it. */
  calculateSelectionMarkPosition(isControlled: boolean, { left, top }: DrawnCaret): void {
    const mark = this.selectionMark;
    if (!mark) return;
    // The margin doubles as the sign of a drag: beginMarkDrag sets it and endMarkDrag clears it.
    const isDragged = this.selectionTouchMargin !== undefined;
    const hasPlace = !isControlled && this.target.getSafeSelected() !== undefined;
    // During a drag dragMark places the mark; moving it to the caret here would pull it from under
    // the finger. Otherwise a caret at left 100 and top 50 puts it at 80 and 80.
    if (!isDragged && hasPlace) {
      mark.style.left = `${left - 20}px`;
      mark.style.top = `${top + 30}px`;
    }
    mark.style.display = isDragged || hasPlace ? "" : "none";
  }

  /**
   * Kept as a field so that React sees the same ref on every render and does not detach and attach
   * the mark each time. React calls the returned function when the mark goes.
   */
  private setSelectionMark = (mark: HTMLElement | null) => {
    this.selectionMark = mark;
    // One list serves both adding and removing, since a listener is only removed when given the
    // same function.
    const listeners = Object.entries({
      touchstart: this.beginMarkDrag,
      touchmove: this.dragMark,
      touchend: this.endMarkDrag,
      touchcancel: this.endMarkDrag,
    });
    // The listeners have to be non-passive because `take` cancels the default, which a passive
    // listener cannot do.
    for (const [type, listener] of listeners) {
      nonPassiveListeners.addEventListenerNonPassive(mark, type, listener);
    }
    return () => {
      this.selectionMark = null;
      for (const [type, listener] of listeners) {
        nonPassiveListeners.removeEventListenerNonPassive(mark, type, listener);
      }
    };
  };

  private beginMarkDrag = (event: Event): void => {
    take(event);
    this.target.forceStopCompositionOrReserve();
    // Keeping the finger's offset within the mark lets the mark follow without jumping its corner
    // to the finger.
    this.selectionTouchMargin = zoomRectGeometry.getPosFromAbsToElement(
      pointerEvents.getLeftTopFromEvent(event),
      this.selectionMark as HTMLElement,
      this.target.getDocZoomContainer(),
    );
  };

  private dragMark = (event: Event): void => {
    take(event);
    const { selectionMark: mark, selectionTouchMargin: margin, target } = this;
    const root = target.getEditorHtmlElement();
    const exactMark = mark?.querySelector<HTMLElement>("exact-mark");
    // Also leaves when no drag has begun, as the margin is then undefined.
    if (!mark || !margin || !root || !exactMark) return;
    const zc = target.getDocZoomContainer();
    const finger = zoomRectGeometry.getFromAbsLt(pointerEvents.getLeftTopFromEvent(event), zc);
    // With a margin of 12 and the finger at 200, the left edge goes to 188.
    mark.style.left = `${finger.left - margin.left}px`;
    mark.style.top = `${finger.top - margin.top}px`;
    exactMark.style.visibility = "visible";

    // Measured after the mark has moved: the top left corner of the inner mark, not the finger, is
    // the point that selects. These are window coordinates, as elementFromPoint and MouseEvent
    // expect.
    const { left: clientX, top: clientY } = exactMark.getBoundingClientRect();
    const page = root.getBoundingClientRect();
    const isInside =
      page.left < clientX && clientX < page.right && page.top < clientY && clientY < page.bottom;
    // Outside the editor the mark still follows the finger, but the selection stays as it was.
    const element = isInside && document.elementFromPoint(clientX, clientY);
    if (!element) return;
    const point = new MouseEvent("mousemove", { clientX, clientY });
    // The selection code takes mouse events, so the point is wrapped in one that is never
    // dispatched.
    batchedUpdates.in(() => target.handleSelectFromPosition(element as HTMLElement, point, true));
  };

  private endMarkDrag = (event: Event): void => {
    take(event);
    this.selectionTouchMargin = undefined;
    const exactMark = this.selectionMark?.querySelector<HTMLElement>("exact-mark");
    // An empty value removes the inline style that dragMark has set, and the style sheet decides
    // again.
    if (exactMark) exactMark.style.visibility = "";
  };

  // Drawing

  render(): ReactNode {
    const { target } = this;
    // Readers get neither the mark nor the keys, whatever the device.
    if (!this.isInForce() || target.isReadOnly()) return null;
    return (
      <>
        {target.props.mobileSelectionMark && (
          <selection-mark ref={this.setSelectionMark}>
            <exact-mark />
          </selection-mark>
        )}
        {!target.isRestrictedView() && this.renderKeys()}
      </>
    );
  }

  private renderKeys(): ReactNode {
    const { target } = this;
    const { extendedMainSelected, mainSelected } = target.state;
    const { autoCompleteHandler, copyPasteHandler: clipboard } = target.handlers;
    // A missing percentage or 0 counts as 100. At 200 the ratio is 2, and the buttons get a zoom
    // of 0.5 to keep their size.
    const zoomRatio = (target.props.docZoomPercentage || 100) / 100;
    const copy = this.withoutComposition(clipboard?.copyToSystemClipboard);
    const paste = this.withoutComposition(clipboard?.pasteFromSystemClipboard);
    // Leaves only Copy and Select All for a selection, and takes the key pad away altogether. With
    // an extended selection the pad is merely hidden by `show`, so it stays mounted and keeps its
    // mode.
    const selectOnly = target.isSelectOnly();
    return (
      <>
        {extendedMainSelected && (
          <copy-paste-key-support
            className={keyRegionClass(selectOnly)}
            style={{ zoom: 1 / zoomRatio }}
            role="toolbar"
            aria-label="Selection"
          >
            <TouchKey label="Copy" width={48} onPress={copy} />
            {!selectOnly && (
              <>
                <TouchKey
                  label="Cut"
                  width={53}
                  onPress={this.withoutComposition(clipboard?.cutToSystemClipboard)}
                />
                <TouchKey label="Paste" width={53} onPress={paste} />
              </>
            )}
            <TouchKey label="Select All" width={77} onPress={this.selectAll} />
          </copy-paste-key-support>
        )}
        {!selectOnly && (
          <OnScreenKeys
            ref={this.setKeyPad}
            show={!extendedMainSelected}
            selectOnly={selectOnly}
            mainSelected={mainSelected}
            zoomRatio={zoomRatio}
            requestPaste={paste}
            requestCopy={copy}
            requestSuggestionBox={
              autoCompleteHandler && (() => autoCompleteHandler.requestAutoComplete())
            }
            handleArrowMove={this.handleArrowMove}
            endArrowMoveHold={this.endArrowMoveHold}
            handleInsertMathOrTextSymbolFromKey={this.handleInsertMathOrTextSymbolFromKey}
          />
        )}
      </>
    );
  }

  /**
   * A stable ref like setSelectionMark; it gets null when the pad goes, and status updates then do
   * nothing.
   */
  private setKeyPad = (pad: OnScreenKeys | null): void => {
    this.arrowsKeySupport = pad;
  };
}

/**
 * Cancelling the default keeps the browser from scrolling and from sending mouse events after the
 * touch. Stopping the event keeps listeners further up from treating the drag as a touch of the
 * text.
 */
function take(event: Event): void {
  event.preventDefault();
  event.stopPropagation();
}
