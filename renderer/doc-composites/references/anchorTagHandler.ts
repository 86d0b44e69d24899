import { EditorHandler } from "../../editor-view/editor/EditorHandler.ts";
import type { MathTypeFuncs } from "../../editor-view/types.ts";
import { anchorTagNumbering } from "./anchorTagNumbering.ts";
import { drawnLines } from "./drawnLines.ts";

/** Numbers the anchors of an editor once one of them, or of their references, has changed. */
export class AnchorTagHandler extends EditorHandler {
  private anchorTagChanged = false;
  private anchorTagRefChanged = false;

  registerSymbol: MathTypeFuncs["registerSymbol"] = ({ blockId, lazyInfo, type }) => {
    this.markChanged(type);
    if (lazyInfo) drawnLines.keep(this.getEditor(), blockId, lazyInfo);
  };

  unregisterSymbol: MathTypeFuncs["unregisterSymbol"] = (type, blockId) => {
    this.markChanged(type);
    drawnLines.release(this.getEditor(), blockId);
  };

  private getEditor = (): MathTypeFuncs => this.target.getFixedContextHandler().getMtFuncs();

  private markChanged(type: string): void {
    if (type.startsWith("anchor-tag-ref")) this.anchorTagRefChanged = true;
    else this.anchorTagChanged = true;
  }

  processRefAnchor(): void {
    const { anchorTagChanged, anchorTagRefChanged } = this;
    if (!anchorTagChanged && !anchorTagRefChanged) return;
    const editor = this.target.getMathTypeHtmlElement();
    if (!editor) return;
    this.anchorTagChanged = this.anchorTagRefChanged = false;
    if (anchorTagChanged) anchorTagNumbering.runAll(editor);
    else anchorTagNumbering.runRefOnly(editor);
  }
}
