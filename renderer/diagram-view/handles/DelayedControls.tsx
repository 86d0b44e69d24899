import { Component, type ReactNode } from "react";
import type { BatchUpdater } from "../../editor-view/types.ts";
import { scheduler } from "../../model/environment/scheduler.ts";

/** Runs work after the labels of the diagram are laid out, without any of the steps of an edit. */
export class DelayUpdaterManager {
  private readonly getBatchUpdater: () => BatchUpdater;
  private requested = false;

  constructor(getBatchUpdater: () => BatchUpdater) {
    this.getBatchUpdater = getBatchUpdater;
  }

  readonly requestCycle = (run: () => void): void => {
    this.getBatchUpdater().requestExtraCycle(run);
    if (this.requested) return;
    this.requested = true;
    // An edit that is under way runs the work in its own cycles.
    scheduler.nextMicro(() => {
      this.requested = false;
      const updater = this.getBatchUpdater();
      if (!updater.isBusy()) updater.processOnly("DelayUpdaterManager");
    });
  };
}

interface DelayedControlsProps {
  readonly manager: DelayUpdaterManager;
  /** A new function at every render of the diagram. */
  readonly draw: () => ReactNode;
}

/**
 * Frames, connections and handles measure the rendered labels. They are drawn one cycle after the
 * labels, before the browser paints; until then the last drawing stays.
 */
export class DelayedControls extends Component<
  DelayedControlsProps,
  { readonly drawing: ReactNode }
> {
  override state = { drawing: null as ReactNode };
  private isMounted = false;

  override componentDidMount(): void {
    this.isMounted = true;
    this.requestDrawing();
  }

  override componentDidUpdate(previous: DelayedControlsProps): void {
    if (previous.draw !== this.props.draw) this.requestDrawing();
  }

  override componentWillUnmount(): void {
    this.isMounted = false;
  }

  private requestDrawing(): void {
    this.props.manager.requestCycle(() => {
      if (this.isMounted) this.setState({ drawing: this.props.draw() });
    });
  }

  override render(): ReactNode {
    return this.state.drawing;
  }
}
