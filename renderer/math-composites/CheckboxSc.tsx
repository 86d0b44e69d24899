/*
 * Gives text a box to tick: one class describes the symbol and writes its LaTeX, the other draws
 * it and takes the clicks. The tick is a flag on the block and not state of the view, so toggle
 * hands a changed block to onDataChanged, and both the drawing and toLatex read the flag from the
 * block.
 */
import type { ReactNode } from "react";
import { CompositeBlockView } from "../editor-view/CompositeBlockView.tsx";
import { modelFactory } from "../model/records/modelFactory.ts";
import { textOnlyConverter } from "../model/records/textOnlyConverter.ts";
import type { CompositeBlock, ModelMeta } from "../model/records/types.ts";
import { CustomSymbolComponent } from "../symbols/CustomSymbolComponent.ts";
import type { ConvertOptions, SymbolInfo } from "../symbols/types.ts";
import { actAsButton } from "../ui/controls/pressOrKey.ts";
import "./checkbox.css";

interface CheckboxBlock extends CompositeBlock {
  /**
   * Missing counts as not ticked; toModel leaves it out.
   */
  readonly checked?: boolean | undefined;
}

const command = "\\checkbox";

/** A box in text that is ticked with one click. */
export class CheckboxSc extends CustomSymbolComponent {
  getViewComponent = () => Checkbox;
  override getModelMeta = (): ModelMeta => ({ text: command, elements: {} });

  getSymbolInfo = (): SymbolInfo =>
    this.fillSymbolInfo({
      type: "composite",
      names: [command],
      symbol: "checkbox",
      insertInTextModeOnly: true,
    });

  toModel = (): CheckboxBlock => modelFactory.createComposite(command);

  toLatex(block: CompositeBlock, { textType }: ConvertOptions): string {
    if (textType !== "latex-latex") {
      return textOnlyConverter.toLatex([modelFactory.createLineFromBlock(block)]);
    }
    // The square is set in a box of no width, so what follows is printed over it: the tick, moved
    // in by 0.1em, or an empty 1em that keeps the next words off the square.
    const mark = (block as CheckboxBlock).checked
      ? "\\hspace{0.1em}$\\checkmark$"
      : "\\hspace{1em}";
    return `\\makebox[0pt][l]{$\\square$}\\raisebox{.15ex}{${mark}}`;
  }
}

class Checkbox extends CompositeBlockView<CheckboxBlock> {
  protected override readonly containerClassName = "checkbox-symbol";

  /** The caret beside the box stands on the line of text. */
  getDefaultBaseLine(): { top: number; positionType: string } | undefined {
    if (!this.compositeBlock) return undefined;
    const { bottom, top } = this.getElementRect(this.compositeBlock);
    // With a box from 10 to 30 the result is 20, its middle.
    return { top: (top + bottom) / 2, positionType: "middle" };
  }

  /**
   * Passes on a copy, so the other fields of the block stay as they are. A block without the flag
   * becomes checked: true.
   */
  private readonly toggle = (): void => {
    const { data, onDataChanged } = this.props;
    const info = { preventScroll: true };
    onDataChanged({ ...data, checked: !data.checked }, info);
  };

  /**
   * The role and tabIndex stand after the spread, so they win over the same props from
   * actAsButton. Boolean() turns a missing flag into false, as React would leave out aria-checked
   * if it were undefined.
   */
  protected override renderComponent(): ReactNode {
    const isChecked = Boolean(this.props.data.checked);
    return (
      <span
        className="regular-checkbox"
        {...actAsButton(this.toggle)}
        role="checkbox"
        tabIndex={this.isSelected() ? 0 : -1}
        aria-label="Checkbox"
        aria-checked={isChecked}
      >
        {isChecked && (
          <svg viewBox="0 0 24 24" aria-hidden="true">
            <path d="M9.5 20L2 12.5l2.6-2.6 4.9 4.9L19.4 4.9 22 7.5z" fill="currentColor" />
          </svg>
        )}
      </span>
    );
  }
}
