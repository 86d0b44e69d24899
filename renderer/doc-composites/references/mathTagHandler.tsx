/*
 * Supplies the editor with its functions for equation numbers, and opens the dialog that inserts a
 * reference. Both public entry points set one shared flag and ask the target to render this
 * handler; render then hands the flag to the dialog. A choice there goes on to insertReference,
 * and closing takes the dialog away again.
 */
import type { ReactNode } from "react";
import { EditorHandler } from "../../editor-view/editor/EditorHandler.ts";
import type { MathTypeFuncs } from "../../editor-view/types.ts";
import type { PageSettings } from "../../model/records/types.ts";
import { insertReference } from "./insertReference.ts";
import { LineTag } from "./LineTag.tsx";
import { TagSelectDialog } from "./TagSelectDialog.tsx";
import type { ReferenceTarget } from "./tagSelectModelBuilder.ts";

/**
 * Merged into the shared interface, so that forBlocks below can offer the function with its type
 * checked.
 */
declare module "../../editor-view/types.ts" {
  interface MathTypeFuncs {
    setMathTags?(mathTags: PageSettings["mathTags"]): void;
  }
}

/** Draws the numbers of equations, and lets the user choose what a reference is to. */
export class MathTagHandler extends EditorHandler {
  readonly readsPage = true;
  /**
   * Kept between the request and the drawing, as render takes no arguments.
   */
  private hasAllParts = false;
  override readonly forBlocks: Partial<MathTypeFuncs> = {
    // The other page settings are copied along, because setPageSettings gets a whole object.
    setMathTags: (mathTags) =>
      this.target.setPageSettings({ ...this.target.getPageSettings(), mathTags }),
    renderLineTag: (place) => (
      <LineTag {...place} fixedContextHandler={this.target.getFixedContextHandler()} />
    ),
  };

  buildTagSelection = (): void => this.select(false);
  /** Among all that has a number. */
  selectTarget = (): void => this.select(true);

  private select(hasAllParts: boolean): void {
    // Must be set before the request, or the dialog could be drawn with the choice of the time
    // before.
    this.hasAllParts = hasAllParts;
    this.target.requestRender(this);
  }

  private readonly close = (): void => this.target.closeRender(this);

  private readonly insertReference = ({ command, tagId }: ReferenceTarget): void =>
    insertReference(this.target, this, command, tagId);

  render(): ReactNode {
    return (
      <TagSelectDialog
        target={this.target}
        hasAllParts={this.hasAllParts}
        onOk={this.insertReference}
        onClose={this.close}
      />
    );
  }
}
