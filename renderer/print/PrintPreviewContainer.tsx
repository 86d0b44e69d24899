/*
 * Holds one element at a time in the page, either out of sight for measuring and printing or as a
 * visible dialog. A request puts the element into the state, the update that follows attaches it
 * to the DOM and takes over the keyboard, and a timer settles the promise. Closing takes the
 * element out again, and nothing is rendered until the next request. Callers reach the mounted
 * instance through the registry.
 */
import { Component, createRef, type ReactNode } from "react";
import { Button } from "../ui/controls/Button.tsx";
import { FocusTrap } from "../ui/dialogs/FocusTrap.ts";
import { classNames } from "../ui/dom/classNames.ts";
import { type KeyInfo, keydownStack } from "../ui/dom/keydownStack.ts";
import type { PrintContext } from "./PrintContext.ts";
import "./print.css";
import { printCssWriter } from "./printCssWriter.ts";
import { printPlaceholderRegistry } from "./printPlaceholderRegistry.ts";

interface PendingRequest {
  readonly timer: ReturnType<typeof setTimeout>;
  /**
   * Kept so that unmounting can end the wait; the caller's promise would stay open forever
   * otherwise.
   */
  readonly reject: (error: unknown) => void;
}

interface PrintPreviewState {
  readonly printElement?: HTMLElement | undefined;
  readonly hidden: boolean;
  readonly context?: PrintContext | undefined;
  readonly isProcessing: boolean;
}

/**
 * Has no `printElement` key, so merging it into the state doesn't clear the element by itself.
 */
const closed: PrintPreviewState = { hidden: true, isProcessing: false };
/** What fonts and pictures of a new element need at most to settle. */
const settleTime = 600;

/**
 * The one part of the page that is printed. It lays out what it is given, out of sight, or shows it
 * as the print preview.
 */
export class PrintPreviewContainer extends Component<object, PrintPreviewState> {
  override state = closed;
  private readonly root = createRef<HTMLDivElement>();
  private readonly container = createRef<HTMLDivElement>();
  private readonly trap = new FocusTrap();
  private pending: PendingRequest | undefined;

  override componentDidMount() {
    printPlaceholderRegistry.registerPlaceHolderComponent(this);
  }

  override componentWillUnmount() {
    const { pending } = this;
    clearTimeout(pending?.timer);
    pending?.reject(new Error("Print preview unmounted before rendering completed"));
    this.releaseKeyboard();
  }

  /** Resolves once the element is laid out. It takes the place of the one before it. */
  requestPrint(printElement: HTMLElement, hidden: boolean, context: PrintContext): Promise<void> {
    return new Promise((resolve, reject) => {
      const timer = setTimeout(() => {
        // From here on an unmount has nothing to reject.
        this.pending = undefined;
        // Resolving in the callback means that `isProcessing` is already false when the caller
        // goes on. A close requested right after would be ignored otherwise.
        this.setState({ isProcessing: false }, resolve);
      }, settleTime);
      this.pending = { timer, reject };
      this.setState({ printElement, hidden, context, isProcessing: true });
    });
  }

  requestPrintClose = (): void => {
    // Ignored while an element settles, as its caller still counts on finding it in the page. The
    // element is cleared explicitly, since `setState` keeps what it isn't given.
    if (!this.state.isProcessing) this.setState({ ...closed, printElement: undefined });
  };

  override componentDidUpdate(_props: object, previous: PrintPreviewState) {
    const { printElement, hidden } = this.state;
    // Other state changes, such as the end of processing, stop here. Without this the key handler
    // would be stacked again at each of them.
    if (printElement === previous.printElement) return;
    this.releaseKeyboard();
    if (!printElement) return;
    // React renders this container without children of its own, so it leaves the element attached
    // here alone in later renders.
    this.container.current?.replaceChildren(printElement);
    keydownStack.stack(this.handleKey);
    // A hidden layout leaves the focus where it is, but its key handler is stacked all the same.
    if (!hidden && this.root.current) this.trap.mount(this.root.current);
  }

  private releaseKeyboard(): void {
    // Also runs before the first element is attached, when nothing is held yet.
    keydownStack.remove(this.handleKey);
    this.trap.unmount();
  }

  private readonly handleKey = (info: KeyInfo): void => {
    const { hidden, isProcessing } = this.state;
    // Hidden pages count as work for as long as they stay, even after they have settled.
    const isWorking = hidden || isProcessing;
    const isEscape = info.event.key === "Escape";
    // While pages are made, Escape is for who makes them. Other keys would change the document.
    if (isWorking ? isEscape : !isEscape) return;
    // Reached by Escape in a finished preview, which closes it, and by keys other than Escape
    // during work, which are merely swallowed.
    info.stopOther = true;
    if (!isWorking) this.requestPrintClose();
  };

  private readonly print = (): void => {
    // Uses the context that came with the element shown, so the paper fits the pages even if the
    // settings have changed since.
    if (this.state.context) printCssWriter.print(this.state.context.toCssPrintParams());
  };

  override render(): ReactNode {
    const { hidden, isProcessing, printElement } = this.state;
    if (!printElement) return null;
    return (
      <div
        ref={this.root}
        className={classNames("print-preview-container", hidden && "print-out-of-sight")}
        tabIndex={-1}
        aria-busy={isProcessing}
        {...(!hidden && { role: "dialog", "aria-modal": true, "aria-label": "Print preview" })}
      >
        <div id="print-container" className="print-container" ref={this.container} />
        {!hidden && (
          <div className="print-preview-controls-container">
            <Button dialogAction disabled={isProcessing} onClick={this.requestPrintClose}>
              Close
            </Button>
            <Button dialogAction variant="primary" disabled={isProcessing} onClick={this.print}>
              Print
            </Button>
          </div>
        )}
      </div>
    );
  }
}
