/*
 * Draws a dialog from its props and ties it to the keyboard while it is shown. handleShown mounts
 * the focus trap, registers with waitingChanges and starts listening for keys; handleHidden takes
 * all this back, whether show turns false or the component is removed. Escape, the close mark and
 * a press on the backdrop end in close, the Cancel button in cancel. For a floating window,
 * presses on the header and the edges go to the mover, which is given the owner's onPosSizeChange.
 */
import { Component, type CSSProperties, type MouseEvent, type ReactNode } from "react";
import type { EditorModel } from "../../model/records/types.ts";
import { Button } from "../controls/Button.tsx";
import { classNames } from "../dom/classNames.ts";
import { type KeyInfo, keydownStack } from "../dom/keydownStack.ts";
import "./DialogFrame.css";
import type { ScreenPoint } from "../dom/ElementMovingHandler.ts";
import { DialogMoveResizeHandler, resizeAreaRenderer } from "./DialogMoveResizeHandler.tsx";
import { DialogStatus } from "./DialogStatus.tsx";
import "../dom/elements.ts";
import { ProgressBar } from "../controls/ProgressBar.tsx";
import { pointerEvents } from "../dom/pointerEvents.ts";
import { TouchOrMouseDownListener } from "../dom/TouchOrMouseDownListener.tsx";
import { Icon } from "../icons/icons.tsx";
import { FocusTrap } from "./FocusTrap.ts";
import { type AddToDocument, waitingChanges } from "./waitingChanges.ts";

export interface DialogFrameProps {
  show: boolean;
  title?: ReactNode;
  size?: "small" | "medium" | "large" | "wide" | "fullscreen";
  /** What scrolls when the dialog is taller than the window: its body, or all of it. */
  scroll?: "body" | "dialog";
  /**
   * Goes to the box itself, not to the layer around it.
   */
  style?: CSSProperties;
  className?: string;
  /** The id of the text that is read out when the dialog opens. */
  describedBy?: string | undefined;

  headerHidden?: boolean;
  contentStyle?: CSSProperties;
  footerStyle?: CSSProperties;
  messageStyle?: CSSProperties;
  overlayStyle?: CSSProperties;

  /** Controls in front of the close mark. */
  renderHeaderActions?: () => ReactNode;
  hideCloseButton?: boolean;

  okLabel?: string;
  cancelLabel?: string;
  showOk?: boolean;
  showCancel?: boolean;
  okVariant?: "primary" | "danger";
  /**
   * Also keeps waitingChanges from confirming this dialog, not just the user from pressing OK.
   */
  isOkDisabled?: boolean;
  isCancelDisabled?: boolean;
  btnLarge?: boolean;
  centerButtons?: boolean;
  onOk?: () => void;
  onCancel?: () => void;
  /**
   * Called by the close mark, Escape and the backdrop. If only one of onCancel and onClose is
   * given, it serves for both.
   */
  onClose?: () => void;
  onApply?: () => void;

  message?: ReactNode;
  isMessageWarning?: boolean;
  isMessageOk?: boolean;
  /** True for work of unknown length, or the fraction that is done. */
  isProgressing?: boolean | { progress: number };
  /**
   * Leaves the footer buttons usable while the progress bar is shown.
   */
  preventDisableButtonOnProgressing?: boolean;
  /**
   * Only tells assistive technology that the dialog is busy; it disables nothing.
   */
  busy?: boolean;
  /**
   * Makes the body inert; header and footer can still be used.
   */
  contentDisabled?: boolean;
  /** In place of the message and the buttons; a footer without content isn't drawn. */
  renderFooterContent?: () => ReactNode;

  initialFocus?: "cancel";
  /**
   * Escape then closes nothing, but it is still kept from the handlers below this dialog.
   */
  disableEscapeToClose?: boolean;
  /** Whether closing would lose something now: Escape then does nothing, and quitting asks. */
  hasChanges?: () => boolean;
  /** Keeps the changes over a crash: gives the document as OK would leave it. */
  addTo?: AddToDocument;
  /** A press beside the box closes the dialog. */
  backDrop?: boolean;
  /** The page behind stays usable: no backdrop, no focus trap. */
  noOverlay?: boolean;

  /** Makes the frame a floating window; the owner keeps its place and size. */
  resizeAndMoveable?: { pos: ScreenPoint; size: ScreenPoint };
  onPosSizeChange?: (position: ScreenPoint, size: ScreenPoint) => void;

  children?: ReactNode;
}

/**
 * A press on one of these in the header belongs to the control and doesn't start a move.
 */
const controls = "button, input, textarea, select, a, [tabindex='0']";
let lastId = 0;

/**
 * The frame of nearly every dialog: header, body and footer with message, progress and buttons. It
 * never hides itself: it reports, and its owner removes it.
 */
export class DialogFrame extends Component<DialogFrameProps> {
  /**
   * Names the box for screen readers, and getTitle reads the title's text through it.
   */
  private readonly titleId = `dialog-title-${++lastId}`;
  private readonly trap = new FocusTrap();
  private readonly mover = new DialogMoveResizeHandler(this.getMoveProps());
  private box: HTMLElement | null = null;
  /**
   * What had the focus in the body when contentDisabled was set; null at other times.
   */
  private focusBeforeDisabled: Element | null = null;
  /**
   * One object for the life of the frame, since remove has to be given what add was given. Its
   * functions read the props when called, so they go by the latest ones.
   */
  private readonly changes = {
    // The title may be any React content, so its text is read from the page; with a hidden header
    // it is empty.
    getTitle: () => document.getElementById(this.titleId)?.textContent ?? "",
    hasChanges: () => this.props.hasChanges?.() ?? false,
    confirm: () => !this.props.isOkDisabled && this.props.onOk?.(),
    // Without addTo the document passes through unchanged.
    addTo: (document: EditorModel) => this.props.addTo?.(document) ?? document,
  };

  override componentDidMount() {
    // A frame created already shown gets no componentDidUpdate for it, so the set-up has to start
    // here.
    if (this.props.show) this.handleShown();
  }

  override componentDidUpdate(previous: DialogFrameProps) {
    // The mover lives outside React's rendering and would go on with the old place, size and
    // callback.
    this.mover.updateProps(this.getMoveProps());
    if (this.props.show !== previous.show) {
      if (this.props.show) this.handleShown();
      else this.handleHidden();
    }
    if (this.props.contentDisabled !== previous.contentDisabled) this.keepFocusWhileDisabled();
  }

  override componentWillUnmount() {
    // If show was already false, componentDidUpdate has done this before.
    if (this.props.show) this.handleHidden();
    this.mover.dispose();
  }

  private getMoveProps() {
    const { resizeAndMoveable, onPosSizeChange } = this.props;
    const none = { x: 0, y: 0 };
    return {
      dialogPos: resizeAndMoveable?.pos ?? none,
      dialogSize: resizeAndMoveable?.size ?? none,
      onPosSizeChange,
    };
  }

  private handleShown() {
    // A floating window leaves the keyboard to the page and is no dialog on top of it.
    if (this.props.noOverlay || !this.box) return;
    this.trap.mount(this.box, undefined, this.props.initialFocus);
    waitingChanges.add(this.changes);
    keydownStack.stack(this.shieldEscape);
    document.addEventListener("keydown", this.handleKeyDown);
  }

  /**
   * Runs for a floating window too, for which handleShown has added nothing, so each removal must
   * cope with finding nothing. The box is no longer there when show has turned false.
   */
  private handleHidden() {
    waitingChanges.remove(this.changes);
    keydownStack.remove(this.shieldEscape);
    document.removeEventListener("keydown", this.handleKeyDown);
    this.trap.unmount();
  }

  private shieldEscape = (info: KeyInfo) => {
    // Only marks the key, so that older handlers on the stack don't act on it as well; the closing
    // is done by handleKeyDown.
    if (info.event.key === "Escape" && this.trap.isTop()) info.skipOlder = true;
  };

  // On the document and not captured, so that everything inside the dialog has its turn first.
  private handleKeyDown = (event: KeyboardEvent) => {
    // A prevented Escape was already used inside, for instance by an open list, and one during
    // composition belongs to the input method.
    if (event.key !== "Escape" || event.defaultPrevented || event.isComposing) return;
    // Each open dialog listens on the document, and the one opened first is called first, so a
    // lower dialog has to pass the key on to the top one.
    if (!this.trap.isTop()) return;
    // Closing may bring the dialog below to the top while its own listener still waits.
    event.stopImmediatePropagation();
    if (!this.props.disableEscapeToClose && !this.changes.hasChanges()) {
      this.close();
    } else if ((event.target as Element).closest("math-type")) {
      // There Tab is typed, so this is the way out by keys.
      this.box?.querySelector<HTMLElement>("button.ok")?.focus();
    }
  };

  /**
   * An inert body can't hold the focus, and the browser would drop it to the page. The box takes
   * it meanwhile and gives it back afterwards.
   */
  private keepFocusWhileDisabled() {
    if (this.props.contentDisabled) {
      const focused = document.activeElement;
      // Focus in the footer, the header or another dialog isn't touched by the inert body and
      // stays where it is.
      if (!focused?.closest("modal-content") || !this.box?.contains(focused)) return;
      this.focusBeforeDisabled = focused;
      this.box.focus({ preventScroll: true });
    } else {
      // Only if the box still has the focus: a user who has gone on to a button isn't pulled back.
      if (document.activeElement === this.box) (this.focusBeforeDisabled as HTMLElement)?.focus();
      this.focusBeforeDisabled = null;
    }
  }

  private close = () => (this.props.onClose ?? this.props.onCancel)?.();

  private cancel = () => (this.props.onCancel ?? this.props.onClose)?.();

  private handlePressBeside = (event: MouseEvent<HTMLElement>) => {
    const root = event.currentTarget;
    // A long dialog scrolls in the root, whose scroll bar is no backdrop.
    const isScrollBar = event.clientX >= root.getBoundingClientRect().left + root.clientWidth;
    // With the root at left 0 and 985 wide without its scroll bar, a press at 990 counts as the
    // bar and closes nothing, while one at 980 beside the box closes.
    if (!isScrollBar && !this.box?.contains(event.target as Node)) this.close();
  };

  private handleHeaderPress = (event: Event) => {
    // Other dialogs stay where they are, and a press on the close mark must remain a click.
    if (!this.props.resizeAndMoveable || (event.target as Element).closest(controls)) return;
    if (!pointerEvents.isLeftButtonOrTouch(event)) return;
    this.mover.containerMoveMouseDown(event);
  };

  override render() {
    const { show, size, scroll, className, noOverlay, backDrop, resizeAndMoveable } = this.props;
    // The component stays mounted while hidden, so its ids and its mover are the same when it is
    // shown again.
    if (!show) return null;
    return (
      <modal-dialog
        className={classNames(
          "swift",
          `ui-dialog-size-${size ?? "default"}`,
          scroll === "body" && "ui-dialog-scroll-body",
          noOverlay && "ui-dialog-no-overlay",
          className,
        )}
        onMouseDown={backDrop ? this.handlePressBeside : undefined}
      >
        {!noOverlay && <div className="modal-dialog-transparent" style={this.props.overlayStyle} />}
        <modal-container
          ref={(box: HTMLElement | null) => {
            // This function is new at each render, so React calls it with null and then with the
            // box again; both happen before componentDidUpdate, which relies on the box.
            this.box = box;
          }}
          role="dialog"
          aria-modal={noOverlay ? undefined : "true"}
          aria-labelledby={this.props.headerHidden ? undefined : this.titleId}
          aria-label={
            this.props.headerHidden && typeof this.props.title === "string"
              ? this.props.title
              : undefined
          }
          aria-describedby={this.props.describedBy}
          aria-busy={this.props.busy ? "true" : undefined}
          tabIndex={-1}
          className="mt-common-dialog"
          onKeyUp={waitingChanges.noteWriting}
          onPointerUp={waitingChanges.noteWriting}
          style={this.props.style ?? {}}
        >
          {!this.props.headerHidden && this.renderHeader()}
          <modal-content
            style={this.props.contentStyle ?? {}}
            inert={this.props.contentDisabled ?? false}
          >
            {this.props.children}
          </modal-content>
          {this.renderFooter()}
          {resizeAndMoveable &&
            resizeAreaRenderer.renderResizeArea((event, edge) =>
              this.mover.containerResizeMouseDown(event, edge),
            )}
        </modal-container>
      </modal-dialog>
    );
  }

  /**
   * The id on the title is what aria-labelledby and getTitle look for. Header actions stand
   * outside that element and so don't become part of the dialog's name.
   */
  private renderHeader() {
    const { title, renderHeaderActions, hideCloseButton } = this.props;
    return (
      <TouchOrMouseDownListener onTouchOrMouseDown={this.handleHeaderPress}>
        <modal-header className={classNames(this.props.resizeAndMoveable && "moveable") ?? ""}>
          <div id={this.titleId} className="ui-dialog-title">
            {title}
          </div>
          {renderHeaderActions?.()}
          {!hideCloseButton && (
            <button
              type="button"
              className="ui-dialog-close"
              aria-label="Close"
              onClick={this.close}
            >
              <Icon name="close" size={14} />
            </button>
          )}
        </modal-header>
      </TouchOrMouseDownListener>
    );
  }

  private renderFooter() {
    const { renderFooterContent, isProgressing } = this.props;
    const isBusy = Boolean(isProgressing);
    const content = renderFooterContent ? renderFooterContent() : this.renderMessageAndButtons();
    // Work in progress keeps the footer even without content, as the bar is drawn in it.
    if (!content && !isBusy) return null;
    // With true the bar gets no fraction; { progress: 0.4 } hands it 0.4.
    const progress = typeof isProgressing === "object" ? isProgressing.progress : undefined;
    return (
      <modal-footer style={this.props.footerStyle ?? {}}>
        {isBusy && <ProgressBar progress={progress} />}
        {content}
      </modal-footer>
    );
  }

  private renderMessageAndButtons() {
    const { message, isMessageWarning, isMessageOk, messageStyle } = this.props;
    // A message counts as an error unless told otherwise, and the warning wins if both flags are
    // set.
    const tone = isMessageWarning ? "warning" : isMessageOk ? "success" : "error";
    const buttons = this.renderButtons();
    // Null rather than an empty fragment, because renderFooter leaves the footer out only when its
    // content is falsy.
    if (!message && !buttons) return null;
    return (
      <>
        <DialogStatus message={message} tone={tone} style={messageStyle} />
        {buttons}
      </>
    );
  }

  private renderButtons() {
    const { props } = this;
    const { showOk = true, showCancel = true } = props;
    if (!showOk && !showCancel && !props.onApply) return null;
    // Progress given as an object counts as waiting even at 0, because the object is tested and
    // not its number. All footer buttons wait, but the close mark stays usable, so running work
    // can still be left.
    const isWaiting = Boolean(props.isProgressing) && !props.preventDisableButtonOnProgressing;
    const large = props.btnLarge && "btn-large";
    return (
      <div className={classNames("ui-dialog-buttons", props.centerButtons && "centered")}>
        {showCancel && (
          <Button
            dialogAction
            className={classNames("cancel", large)}
            disabled={props.isCancelDisabled || isWaiting}
            onClick={this.cancel}
          >
            {props.cancelLabel ?? "Cancel"}
          </Button>
        )}
        {props.onApply && (
          <Button
            dialogAction
            className={classNames("apply", large)}
            disabled={isWaiting}
            onClick={() => props.onApply?.()}
          >
            Apply
          </Button>
        )}
        {showOk && (
          <Button
            dialogAction
            variant={props.okVariant ?? "primary"}
            className={classNames("ok", large)}
            disabled={props.isOkDisabled || isWaiting}
            onClick={() => props.onOk?.()}
          >
            {props.okLabel ?? "OK"}
          </Button>
        )}
      </div>
    );
  }
}
