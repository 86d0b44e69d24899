import { scheduler } from "../../model/environment/scheduler.ts";
import type { MathEditor } from "./MathEditor.tsx";

/**
 * Notices when the layout of a page changes without an edit: a font or an image that comes in, a
 * panel beside it, the window's width. The caret and what else lies over the text then follow.
 */
export class LayoutWatcher {
  private readonly editor: MathEditor;
  private readonly sizes = new ResizeObserver(() => this.notify());
  private readonly pause = scheduler.createLaterRunObject("latest", 10);
  private content: Element | undefined;

  constructor(editor: MathEditor) {
    this.editor = editor;
  }

  start(): void {
    const content = this.editor.getMathTypeHtmlElement()?.querySelector("math-edit-container");
    if (!content) return;
    this.content = content;
    this.sizes.observe(content);
    // Within a line both may change no size but that of a word.
    content.addEventListener("load", this.notify, { capture: true });
    document.fonts.addEventListener("loadingdone", this.notify);
  }

  stop(): void {
    this.sizes.disconnect();
    this.pause.cancel();
    this.content?.removeEventListener("load", this.notify, { capture: true });
    document.fonts.removeEventListener("loadingdone", this.notify);
  }

  readonly notify = (): void => this.pause.later(this.placeOverlays);

  private readonly placeOverlays = async (): Promise<void> => {
    await this.editor.rootBatchUpdater.waitFree();
    if (!this.editor.unMounted) this.editor.coordinator.placeOverlays();
  };
}
