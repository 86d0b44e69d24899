// A drawing whose content depends on the size that the page gives it. It is laid out first, then
// measured in the editor's batch after the render, and drawn anew only when a measurement asks for
// it. Measuring while rendering would force the page's layout once per symbol.
import { Component, type ReactElement } from "react";
import type { BatchInstance, FixedContextHandler } from "../../editor-view/types.ts";
import { getElementRect } from "../../ui/dom/elementGeometry.ts";
import type { Drawing } from "./drawingRefFactory.ts";

export interface MeasuredDrawingProps {
  readonly fixedContextHandler: FixedContextHandler;
}

export abstract class MeasuredDrawing<Props extends MeasuredDrawingProps, Root extends Element>
  extends Component<Props>
  implements BatchInstance, Drawing
{
  rootElement: Root | null = null;
  /** The batch updater skips what a removed component had queued. */
  willComponentUnmount = false;
  #shown: ReactElement | undefined;
  #drawnProps: Readonly<Props> | undefined;

  /** Takes the element's size; true when the drawing no longer fits it. */
  protected abstract measure(root: Root): boolean;
  protected abstract draw(): ReactElement;
  /** Whether new props show at once, before the next measurement. */
  protected changesAtOnce(_previous: Readonly<Props>): boolean {
    return false;
  }

  protected readonly setRoot = (element: Root | null): void => {
    this.rootElement = element;
  };

  override componentDidMount(): void {
    this.willComponentUnmount = false;
    this.#queueMeasurement();
  }

  override componentDidUpdate(previous: Readonly<Props>): void {
    // A redraw of its own comes with the same props
    if (!haveSameProps(previous, this.props)) this.#queueMeasurement();
  }

  override componentWillUnmount(): void {
    this.willComponentUnmount = true;
  }

  override render(): ReactElement {
    if (!this.#shown || (this.#drawnProps && this.changesAtOnce(this.#drawnProps))) {
      this.#shown = this.draw();
      this.#drawnProps = this.props;
    }
    // React skips an element that it has drawn before
    return this.#shown;
  }

  /** Measures without waiting for the batch, and draws anew when something changed. */
  invalidateDrawing(): void {
    this.updateDrawing();
  }

  protected readonly updateDrawing = (): void => {
    if (this.willComponentUnmount || !this.rootElement) return;
    if (!this.measure(this.rootElement)) return;
    this.#shown = undefined;
    this.forceUpdate();
  };

  /** In pixels at zoom 1. */
  protected sizeOf(element: Element): { width: number; height: number } {
    const { zoomRatio } = this.props.fixedContextHandler.getMtFuncs().getDocZoomContainer();
    const { width, height } = getElementRect(element);
    return { width: width / zoomRatio, height: height / zoomRatio };
  }

  #queueMeasurement(): void {
    const { fixedContextHandler } = this.props;
    fixedContextHandler.getBatchUpdater().pushToEnd(() => this.invalidateDrawing(), this);
  }
}

/** React makes a new record at every update of a component that has a `ref`. */
export function haveSameProps(previous: object, next: object): boolean {
  if (previous === next) return true;
  const entries = Object.entries(previous);
  return (
    entries.length === Object.keys(next).length &&
    entries.every(([name, value]) => (next as Record<string, unknown>)[name] === value)
  );
}
