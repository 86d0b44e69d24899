/*
 * Collects notices that anchors or their references have come or gone, and renumbers later in one
 * go. Blocks report through the two calls in forBlocks, which set a flag and, where needed, keep
 * the block's line drawn. processRefAnchor then works off the flags: changed anchors are counted
 * anew before the references are updated, while changed references alone make do with the names
 * already known.
 */
import type { LineEditorIds } from "../../editor-view/lines/lineEditorIdFinder.ts";
import type { MathTypeFuncs } from "../../editor-view/types.ts";
import { anchorTagNumbering, type CountedAnchor } from "./anchorTagNumbering.ts";
import { drawnLines } from "./drawnLines.ts";
import { NumberingHandler } from "./NumberingHandler.ts";

interface AnchorCalls {
  registerSymbol(registration: {
    readonly type: string;
    readonly blockId: string;
    readonly lazyInfo?: LineEditorIds | undefined;
  }): void;
  unregisterSymbol(type: string, blockId: string): void;
}

declare module "../../editor-view/types.ts" {
  interface MathTypeFuncs extends AnchorCalls {}
}

/** Numbers the anchors of an editor once one of them, or of their references, has changed. */
export class AnchorTagHandler extends NumberingHandler<CountedAnchor> {
  /**
   * Undefined unless this editor belongs to a note; then it is the anchor handler of the editor
   * that the note is of.
   */
  protected readonly ofDocument: AnchorTagHandler | undefined =
    this.target.props.noteOf?.handlers.anchorTagHandler;
  private anchorTagChanged = false;
  private anchorTagRefChanged = false;

  override readonly forBlocks: AnchorCalls = {
    registerSymbol: ({ blockId, lazyInfo, type }) => {
      this.markChanged(type);
      // Registrations without lazyInfo have no line to keep drawn. Unregistering releases by the
      // block's id alone, whether or not a line was kept.
      if (lazyInfo) drawnLines.keep(this.getEditor(), blockId, lazyInfo);
    },
    unregisterSymbol: (type, blockId) => {
      this.markChanged(type);
      drawnLines.release(this.getEditor(), blockId);
    },
  };

  private getEditor = (): MathTypeFuncs => this.target.getFixedContextHandler().getMtFuncs();

  private markChanged(type: string): void {
    // "anchor-tag-ref" also begins with "anchor-tag", so the test has to be for the longer name.
    // Everything else counts as an anchor.
    if (type.startsWith("anchor-tag-ref")) this.anchorTagRefChanged = true;
    else this.anchorTagChanged = true;
  }

  processRefAnchor(): void {
    const { anchorTagChanged, anchorTagRefChanged } = this;
    if (!anchorTagChanged && !anchorTagRefChanged) return;
    const editor = this.target.getMathTypeHtmlElement();
    // Leaves before the flags are cleared, so a call that comes too early loses nothing and the
    // next one catches up.
    if (!editor) return;
    // Cleared before the work starts: what is marked while numbering runs stays marked for the
    // next call.
    this.anchorTagChanged = this.anchorTagRefChanged = false;
    if (anchorTagChanged) this.names = anchorTagNumbering.runAnchors(editor);
    this.updateReferences();
  }

  protected showNamesInReferences(): void {
    const editor = this.target.getMathTypeHtmlElement();
    if (editor) anchorTagNumbering.runReferences(editor, this.findName);
  }
}
