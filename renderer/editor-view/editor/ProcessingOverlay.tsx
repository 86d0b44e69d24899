/*
 * State alone drives this component: show and hide, called on its instance, set it, and render
 * turns it into a cover, with or without a message, or into nothing.
 */
import { Component, type ReactNode } from "react";
import { ProgressIndicator } from "../../ui/controls/ProgressIndicator.tsx";

interface ProcessingOverlayState {
  readonly progress: number;
  readonly show: boolean;
  /** Where the message stands: the middle of what the user sees of the document. */
  readonly centerPosition: number | undefined;
}

const hidden: ProcessingOverlayState = { progress: 0.01, show: false, centerPosition: undefined };

/** Covers the editor while many of its lines are measured. */
export class ProcessingOverlay extends Component<object, ProcessingOverlayState> {
  override state = hidden;

  show(centerPosition: number | undefined): void {
    this.setState({ show: true, centerPosition });
  }

  hide(): void {
    // Names all the fields, since setState merges and would otherwise keep the old centerPosition.
    this.setState(hidden);
  }

  /**
   * A merge by setState makes a new object, so show and hide get through; a render of the parent
   * alone brings the same object and is skipped.
   */
  override shouldComponentUpdate(_: object, next: ProcessingOverlayState): boolean {
    return next !== this.state;
  }

  override render(): ReactNode {
    const { centerPosition, progress, show } = this.state;
    if (!show) return null;
    // With an undefined position the cover stands without its message; a position of 0 still shows
    // it.
    return (
      <processing-overlay>
        {centerPosition !== undefined && (
          <processing-message style={{ left: centerPosition }} role="status">
            Processing...
            <ProgressIndicator strokeWidth={2} progress={progress} />
          </processing-message>
        )}
      </processing-overlay>
    );
  }
}
