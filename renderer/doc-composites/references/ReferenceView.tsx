/*
 * Draws a reference within a line of text and, while it is selected, a bar of actions above it.
 * The text is looked up from the block's data through Numbered and given to renderText of the
 * subclass. Subclasses also say where the target is, and can add actions and settings.
 */
import type { ReactNode } from "react";
import { CompositeBlockView } from "../../editor-view/CompositeBlockView.tsx";
import { references } from "../../model/numbering/references.ts";
import type { CompositeBlock } from "../../model/records/types.ts";
import { type BlockAction, BlockActions } from "../BlockActions.tsx";
import { Numbered } from "../numbering/Numbered.tsx";
import "./references.css";
import { scrollToPart } from "./scrollToPart.ts";

interface ReferenceState {
  readonly isEditing?: boolean | undefined;
}

/** A word of the text that names another part of the document by its number. */
export abstract class ReferenceView<
  B extends CompositeBlock = CompositeBlock,
> extends CompositeBlockView<B, ReferenceState> {
  /**
   * Nothing here sets isEditing. A subclass that overrides renderSettings has to switch it on from
   * an action of its own and off again on closing.
   */
  override state: ReferenceState = {};

  /** Without a text the document lacks what the reference is to. */
  protected abstract renderText(text: string | undefined): ReactNode;
  /** Finds on the page what the reference is to. */
  protected abstract getTargetSelector(): string | undefined;
  /**
   * These follow the action that shows the target, which is there for every reference.
   */
  protected getMoreActions(): readonly BlockAction[] {
    return [];
  }

  protected renderSettings(): ReactNode {
    return null;
  }

  override isInlineMode(): boolean {
    return true;
  }

  private readonly goToTarget = (): void => {
    const selector = this.getTargetSelector();
    // Without a selector, as when the reference has no target, pressing the action does nothing.
    if (selector) scrollToPart(this.getMtFuncs(), selector);
  };

  protected override renderComponent(): ReactNode {
    return (
      <>
        <Numbered find={(findNumber) => references.getText(this.props.data, findNumber)}>
          {(text) => this.renderText(text)}
        </Numbered>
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
