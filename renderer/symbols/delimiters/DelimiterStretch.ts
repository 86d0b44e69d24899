import type { Component } from "react";
import { batchedUpdates } from "../../ui/batchedUpdates.ts";
import type { BracketStretchState } from "../glyphs/bracketStretchState.ts";

/** How far a mounted delimiter is stretched. A change draws its view anew. */
export class DelimiterStretch {
  state: BracketStretchState = {};
  private readonly view: Component;
  private isMounted = false;
  private finishChange: (() => void) | undefined;

  constructor(view: Component) {
    this.view = view;
  }

  mount(): void {
    this.isMounted = true;
  }

  /** The line waits for the promise of a change, also when the delimiter goes meanwhile. */
  unmount(): void {
    this.isMounted = false;
    this.finishChange?.();
  }

  isNormal(): boolean {
    return !this.state.heightTop;
  }

  /** Resolves when the new stretch is on the page; nothing when there is none. */
  change(next: BracketStretchState | "unchanged"): Promise<void> | undefined {
    if (next === "unchanged" || !this.isMounted) return undefined;
    this.state = next;
    return new Promise((resolve) => {
      this.finishChange = resolve;
      batchedUpdates.in(() => this.view.forceUpdate(resolve));
    });
  }
}
