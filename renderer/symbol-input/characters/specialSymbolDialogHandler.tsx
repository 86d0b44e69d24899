/*
 * Keeps the open request and renders the dialog for it. Showing stores the request before asking
 * the target to render; confirming or cancelling clears it and ends the rendering.
 */
import type { ReactNode } from "react";
import { EditorHandler } from "../../editor-view/editor/EditorHandler.ts";
import { SpecialSymbolsDialog } from "./SpecialSymbolsDialog.tsx";

interface Request {
  readonly mode: "multiple" | "single";
  readonly callback: ((text: string) => void) | undefined;
}

/** Asks for characters and puts them at the caret, or hands them to who asked for them. */
export class SpecialSymbolDialogHandler extends EditorHandler {
  private request: Request | undefined;

  showSpecialSymbolDialog = (
    mode: Request["mode"] = "multiple",
    callback?: Request["callback"],
  ): void => {
    // A second call while the dialog is open replaces the mode and the callback.
    this.request = { mode, callback };
    this.target.requestRender(this);
  };

  private readonly close = (): void => {
    this.request = undefined;
    this.target.closeRender(this);
  };

  private readonly choose = (text: string): void => {
    // Must be read before close, which clears the request. Without a callback the text goes into
    // the editor.
    const callback = this.request?.callback ?? this.target.insertText;
    this.close();
    callback(text);
  };

  render(): ReactNode {
    return (
      this.request && (
        <SpecialSymbolsDialog
          fixedContextHandler={this.target.getFixedContextHandler()}
          selectMode={this.request.mode}
          onOk={this.choose}
          onClose={this.close}
        />
      )
    );
  }
}
