import type { ReactNode } from "react";
import { CompositeBlockView } from "../../editor-view/CompositeBlockView.tsx";
import type { CompositeBlock } from "../../model/records/types.ts";
import { type BlockAction, BlockActions } from "../BlockActions.tsx";
import "./references.css";
import { scrollToPart } from "./scrollToPart.ts";

interface ReferenceState {
  /** What the numbering pass has found; nothing before it has run. */
  readonly text?: string | undefined;
  readonly isEditing?: boolean | undefined;
}

/** A word of the text that names another part of the document by its number. */
export abstract class ReferenceView<
  B extends CompositeBlock = CompositeBlock,
> extends CompositeBlockView<B, ReferenceState> {
  override state: ReferenceState = {};

  protected abstract renderText(text: string): ReactNode;
  /** Finds on the page what the reference is to. */
  protected abstract getTargetSelector(): string | undefined;
  protected getMoreActions(): readonly BlockAction[] {
    return [];
  }

  protected renderSettings(): ReactNode {
    return null;
  }

  override isInlineMode(): boolean {
    return true;
  }

  protected showText(text: string): void {
    if (this.state.text !== text) this.setState({ text });
  }

  private readonly goToTarget = (): void => {
    const selector = this.getTargetSelector();
    if (selector) scrollToPart(this.getMtFuncs(), selector);
  };

  protected override renderComponent(): ReactNode {
    return (
      <>
        {this.renderText(this.state.text ?? "?")}
        {this.isSelected() && (
          <BlockActions
            style={{ left: 0, top: "-1.5em" }}
            actions={[
              { icon: "arrow-right", title: "Show in document", onPress: this.goToTarget },
              ...this.getMoreActions(),
            ]}
          />
        )}
        {this.state.isEditing && this.renderSettings()}
      </>
    );
  }
}
