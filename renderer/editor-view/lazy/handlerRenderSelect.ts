import type { ReactNode } from "react";
import { EditorHandler } from "../editor/EditorHandler.ts";

/** A handler that can show a dialog over its editor. */
export interface DialogHandler {
  /** It lists what the page shows, be it on lines that are still on their way. */
  readonly readsPage?: boolean;
  render(): ReactNode;
}

/** Shows one handler-owned dialog at a time; a second request replaces the first dialog. */
export class HandlerRenderSelect extends EditorHandler {
  requestRender(handler: DialogHandler): void {
    if (this.deactivated || this.getState().requestRenderer === handler) return;
    this.setState({ requestRenderer: handler });
  }

  closeRender(handler: DialogHandler): void {
    if (this.deactivated || this.getState().requestRenderer !== handler) return;
    this.setState({ requestRenderer: null });
  }

  render(): ReactNode {
    return this.deactivated ? null : this.getState().requestRenderer?.render();
  }
}
