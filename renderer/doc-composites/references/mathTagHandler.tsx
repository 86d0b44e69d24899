import type { ReactNode } from "react";
import { EditorHandler } from "../../editor-view/editor/EditorHandler.ts";
import type { MathTypeFuncs } from "../../editor-view/types.ts";
import type { PageSettings } from "../../model/records/types.ts";
import { insertReference } from "./insertReference.ts";
import { LineTag } from "./LineTag.tsx";
import { TagSelectDialog } from "./TagSelectDialog.tsx";

declare module "../../editor-view/types.ts" {
  interface MathTypeFuncs {
    setMathTags?(mathTags: PageSettings["mathTags"]): void;
  }
}

/** Draws the numbers of equations, and lets the user choose the equation that a reference is to. */
export class MathTagHandler extends EditorHandler {
  readonly readsPage = true;
  override readonly forBlocks: Partial<MathTypeFuncs> = {
    setMathTags: (mathTags) =>
      this.target.setPageSettings({ ...this.target.getPageSettings(), mathTags }),
    renderLineTag: (place) => (
      <LineTag {...place} fixedContextHandler={this.target.getFixedContextHandler()} />
    ),
  };

  buildTagSelection = (): void => this.target.requestRender(this);

  private readonly close = (): void => this.target.closeRender(this);

  private readonly insertReference = (tagId: string): void =>
    insertReference(this.target, this, "\\tag-ref", tagId);

  render(): ReactNode {
    return (
      <TagSelectDialog target={this.target} onOk={this.insertReference} onClose={this.close} />
    );
  }
}
