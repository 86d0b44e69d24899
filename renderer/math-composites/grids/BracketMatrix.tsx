/*
 * Renders grids in a line of mathematics and chooses their brackets, style and settings by
 * command. `getLook` is the centre: the class name, display style and both brackets are derived
 * from it at each call, so they agree with the current block. Changes in the settings go through
 * `setFields` into the block, whose fields the next render reads again.
 */
import type { CSSProperties, ReactNode } from "react";
import type { StripInfo } from "../../model/records/types.ts";
import type { DelimiterName } from "../../symbols/glyphs/delimiterName.ts";
import { StretchyDelimiter } from "../../symbols/glyphs/StretchyDelimiter.tsx";
import { type BorderSeparation, getCellSides, getSeparationStyle } from "./borderSeparation.ts";
import { BracketChoice, LayoutSelect, SeparationChoice } from "./MatrixSettings.tsx";
import { MatrixView } from "./MatrixView.tsx";
import { findBracketPair, toStoredBracket } from "./matrixBrackets.ts";

interface GridLook {
  readonly className?: string;
  readonly open?: DelimiterName;
  readonly close?: DelimiterName;
  readonly isDisplayStyle?: boolean;
}

/** By command. The style sheet aligns the columns. */
const looks: Readonly<Record<string, GridLook | undefined>> = {
  "\\cases": { className: "case-symbol", open: "open-brace", isDisplayStyle: true },
  "\\sqcases": { className: "square-case-symbol", open: "open-bracket", isDisplayStyle: true },
  "\\drcases": { className: "dr-case-symbol", close: "close-brace", isDisplayStyle: true },
  "\\plot-cases": { className: "plot-case-symbol case-symbol", open: "open-brace" },
  "\\gathered": { className: "matrix-like", isDisplayStyle: true },
  "\\aligned": { className: "matrix-like", isDisplayStyle: true },
  "\\smallmatrix": { className: "matrix-like" },
  "\\binom": { className: "binom", open: "open-parenthesis", close: "close-parenthesis" },
};

/** Grids that stand in a line of mathematics, with the brackets of their command or, for a matrix,
 * of the user's choice. */
export class BracketMatrix extends MatrixView {
  private getLook(): GridLook {
    const look = looks[this.props.data.text];
    // A command without an entry in `looks`, such as `\matrix`, takes its brackets from the
    // block's own `bracket` field. For a command with an entry that field is ignored, so `\cases`
    // keeps its brace whatever is stored.
    return look ?? { className: "matrix-like", ...findBracketPair(this.getBracket()) };
  }

  private getBracket(): string | undefined {
    return this.getTable().bracket;
  }

  private isMatrix(): boolean {
    return this.props.data.text === "\\matrix";
  }

  protected override getClassName(): string {
    return `matrix-symbol ${this.getLook().className} role-tabular`;
  }

  protected override isDisplayStyle(): boolean {
    return this.getLook().isDisplayStyle ?? false;
  }

  protected override shouldShowSmaller(): boolean {
    const { text } = this.props.data;
    // A small matrix is reduced everywhere, a binomial only in inline mode.
    return text === "\\smallmatrix" || (text === "\\binom" && this.isInlineMode());
  }

  /** The parts of a binomial stand as close as those of a fraction. */
  protected override getCellStripInfo(): StripInfo | undefined {
    const isBinom = this.props.data.text === "\\binom";
    return isBinom ? { stripUp: true, stripDown: true } : undefined;
  }

  protected override renderBeforeTable(): ReactNode {
    const { open } = this.getLook();
    // Looks without an opening bracket give undefined here, which React renders as nothing.
    // `\drcases` is such a case: it has a closing brace only.
    return open && this.renderBracket(open, 1);
  }

  protected override renderAfterTable(): ReactNode {
    const { close } = this.getLook();
    return close && this.renderBracket(close);
  }

  /**
   * Shared by both sides, so that they use the same font and size. Only the opening bracket is
   * given a z-index.
   */
  private renderBracket(name: DelimiterName, zIndex?: number): ReactNode {
    const { baseMathModeFontFamily, fixedContextHandler } = this.context;
    return (
      <StretchyDelimiter
        fixedContextHandler={fixedContextHandler}
        baseMathModeFontFamily={baseMathModeFontFamily}
        delimiter={name}
        fontSize={this.getMathFontSizePixel()}
        zIndex={zIndex}
        notifyData={this.props.data}
        stretchToParent
        updateOnlyOnNotifyDataChanged
      />
    );
  }

  protected override getColumnStyle(row: number, column: number): CSSProperties | undefined {
    const { borderSeparation } = this.getTable();
    // Without a chosen separation the cells get no inline style at all and are left to the style
    // sheet.
    if (!borderSeparation) return undefined;
    const sides = getCellSides(borderSeparation, row, column, this.getTable());
    return getSeparationStyle(sides, this.getMathFontSizePixel());
  }

  // Settings

  protected override hasSettings(): boolean {
    // A binomial has a fixed shape and fixed parentheses, so there is nothing to set.
    return this.props.data.text !== "\\binom";
  }

  protected override renderSettingParts(): ReactNode {
    const { borderSeparation, text } = this.getTable();
    // This leaves before the layout choice, so a small matrix cannot be turned into another layout
    // from here. The bracket and separation choices below are narrower still: they belong to
    // `\matrix` alone, because the other commands get their brackets from `looks`.
    if (text === "\\smallmatrix") return null;
    return (
      <>
        <LayoutSelect value={text} onChange={this.onLayoutChange} />
        {this.isMatrix() && (
          <>
            <BracketChoice value={this.getBracket()} onChange={this.onBracketChange} />
            <SeparationChoice
              value={borderSeparation}
              onChange={this.handleBorderSeparationChange}
            />
          </>
        )}
      </>
    );
  }

  /**
   * The choice may hand over undefined for no bracket; it becomes an empty string first, since
   * `toStoredBracket` decides what form the block keeps.
   */
  readonly onBracketChange = (value: string | undefined): void =>
    this.setFields({ bracket: toStoredBracket(value ?? "") });

  private readonly handleBorderSeparationChange = (
    borderSeparation: BorderSeparation | undefined,
  ): void => this.setFields({ borderSeparation });
}
