import type { ReactNode } from "react";
import type { Box, Point } from "../../model/records/types.ts";

/** A tool that takes the presses on the preview of the plot settings. */
export interface PlotOverlay {
  readonly id: string;
  readonly cursor?: string | undefined;
  /** Without a point while the pointer is elsewhere. */
  readonly render: (view: {
    readonly viewBounds: Box;
    readonly mousePos: Point | undefined;
  }) => ReactNode;
  readonly onMouseDown?: ((x: number, y: number, event: Event) => void) | undefined;
}

let registration: PlotOverlay | undefined;
const listeners = new Set<() => void>();

/** At most one tool has the preview. */
export const plotOverlayRegistry = {
  /** False while another tool has it. */
  register(overlay: PlotOverlay): boolean {
    if (registration && registration.id !== overlay.id) return false;
    setRegistration(overlay);
    return true;
  },

  unregister(id: string): void {
    if (registration?.id === id) setRegistration(undefined);
  },

  getRegistration: (): PlotOverlay | undefined => registration,

  /** Returns what ends it. */
  addListener(listener: () => void): () => void {
    listeners.add(listener);
    return () => void listeners.delete(listener);
  },
};

function setRegistration(overlay: PlotOverlay | undefined): void {
  registration = overlay;
  for (const listener of listeners) listener();
}
