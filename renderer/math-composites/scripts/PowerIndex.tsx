/*
 * Draws a superscript, a subscript or both as a block of its own, and keeps it fitted to the block
 * before it. Margins measured by the line arrive through `setManagedState`, go into the state and
 * reach the script areas on the next render. Two things are worked out from the previous block
 * instead: how far a subscript reaches under its end, and whether the subscript is a limit under a
 * name such as `\max`. The subclass for scripts before their base switches both off.
 */
import type { CSSProperties, ReactNode } from "react";
import { CompositeBlockView } from "../../editor-view/CompositeBlockView.tsx";
import type { CompositeViewProps } from "../../editor-view/types.ts";
import { type ScriptMargins, scriptLayoutHelpers } from "../../model/fonts/scriptLayoutHelpers.ts";
import type { CompositeBlock } from "../../model/records/types.ts";
import { batchedUpdates } from "../../ui/dom/batchedUpdates.ts";
import { classNames } from "../../ui/dom/classNames.ts";
import { SmallArea, smallRatio } from "../ElementArea.tsx";
import "../elements.ts";
import { namesWithLimits } from "../operators/functionNames.ts";
import { getIndexOverlap } from "./indexOverlap.ts";
import "./scripts.css";

/** Over and under a name. */
const limitMargins: ScriptMargins = { marginBottomEm: 0, marginTopEm: 0.1 };

/**
 * A superscript, a subscript or both. After each render the line measures the block beside it and
 * sets the margins between the scripts and the line of text that stands for that block.
 */
export class PowerIndex extends CompositeBlockView<CompositeBlock, ScriptMargins> {
  /**
   * Read when rendering and not in the constructor, where a subclass's value is not set yet.
   */
  protected override readonly containerClassName: string = "power-index-symbol-container";
  /**
   * Resolves the latest promise of `setManagedState`. Calling it again after that has settled does
   * nothing.
   */
  private finishManagedState: (() => void) | undefined;
  /** That the scripts are limits of. */
  private name: HTMLElement | null | undefined;

  constructor(props: CompositeViewProps) {
    super(props);
    // Starting margins, in use until `setManagedState` brings others.
    this.state = this.isBothPowerIndex()
      ? scriptLayoutHelpers.bothScriptsMargins
      : scriptLayoutHelpers.singleScriptMargins;
  }

  /**
   * Goes by the elements present and not by the command, so a `\prescript` left with one script
   * counts as single.
   */
  isBothPowerIndex(): boolean {
    const { indexValue, powerValue } = this.props.data.elements;
    return Boolean(powerValue && indexValue);
  }

  /** Resolves when the scripts stand at their new place; nothing when they are there already. */
  setManagedState(given: ScriptMargins): Promise<void> | undefined {
    const margins = this.isLimit() ? limitMargins : given;
    // Comes before the comparison, since the widths can change while the margins stay the same.
    this.centreName();
    const { marginBottomEm, marginLeftEm, marginTopEm } = this.state;
    const isSame =
      margins.marginBottomEm === marginBottomEm &&
      margins.marginTopEm === marginTopEm &&
      margins.marginLeftEm === marginLeftEm;
    if (isSame || this.willComponentUnmount) return undefined;
    return new Promise((resolve) => {
      // The line waits for this, also when the block goes before it was drawn again.
      this.finishManagedState = resolve;
      // `setState` merges, so without the explicit undefined an earlier left margin would survive
      // when the new margins have none.
      batchedUpdates.in(() => this.setState({ marginLeftEm: undefined, ...margins }, resolve));
    });
  }

  protected override getRole(): string | undefined {
    if (this.isBothPowerIndex()) return undefined;
    return this.props.data.elements.powerValue ? "superscript" : "subscript";
  }

  protected override getAriaLabel(): undefined {}

  protected override getClassName(): string | undefined {
    const { customDataStr } = this.props;
    return classNames(this.containerClassName, this.isLimit() && "under-name", customDataStr);
  }

  override componentWillUnmount(): void {
    super.componentWillUnmount();
    // The shift was set on an element of another block, which can outlive this one.
    this.name?.style.removeProperty("translate");
    this.finishManagedState?.();
  }

  /**
   * Overlap and limit depend on the block before, so a prime typed there must redraw this block
   * though its own scripts are unchanged.
   */
  override shouldComponentUpdate(next: CompositeViewProps, nextState: ScriptMargins): boolean {
    return (
      super.shouldComponentUpdate(next, nextState) ||
      this.getOverlap(next) !== this.getOverlap() ||
      this.isLimit(next) !== this.isLimit()
    );
  }

  /** A limit of the name before it, and not beside that. */
  protected isLimit({ data, displayMode, previousBlockInfo } = this.props): boolean {
    const { text = "", type } = previousBlockInfo?.block ?? {};
    const isBehindName = type === "composite" && namesWithLimits.has(text);
    // In display mode `\max` with a subscript gives true; inline, or with a superscript alone, the
    // scripts stay beside the name.
    return Boolean(displayMode && data.elements.indexValue && isBehindName);
  }

  isLeftOverlapped = (): boolean => this.isLimit();

  /** The scripts reach under the name, which goes to the middle of broader ones. */
  private centreName(): void {
    const { compositeBlock } = this;
    const name = this.isLimit()
      ? (compositeBlock?.previousElementSibling as HTMLElement | undefined)
      : undefined;
    // When the block before has changed or the scripts are no limit now, the former name must lose
    // its shift, or it would stay displaced.
    if (this.name !== name) this.name?.style.removeProperty("translate");
    this.name = name;
    const letters = name?.querySelector("constant-text");
    if (!compositeBlock || !name || !letters) return;
    const width = this.getElementWidth(letters);
    const toEm = (pixels: number) => `${pixels / this.getMathFontSizePixel()}em`;
    compositeBlock.style.setProperty("--name-width", toEm(width));
    // Half the difference in width: a block of 60 px over letters of 40 px at a font size of 20 px
    // moves the name by 10 px, written as 0.5em.
    name.style.translate = toEm((this.getElementWidth(compositeBlock) - width) / 2);
  }

  protected getOverlap({ data, previousBlockInfo } = this.props): number {
    return data.elements.indexValue
      ? getIndexOverlap(previousBlockInfo?.block, this.context.baseMathModeFontFamily)
      : 0;
  }

  protected override getCompositeBlockStyle(): CSSProperties | undefined {
    const { marginLeftEm } = this.state;
    const overlap = this.getOverlap();
    // A zero or unset value leaves its property out. The overlap is divided by `smallRatio`
    // because an em is smaller inside the script: at a ratio of 0.5, an overlap of 0.1 would
    // become -0.2em.
    return {
      ...super.getCompositeBlockStyle(),
      ...(marginLeftEm && { marginLeft: `${marginLeftEm}em` }),
      ...(overlap && { "--index-overlap": `${-overlap / smallRatio}em` }),
    };
  }

  protected override renderComponent(): ReactNode {
    const { indexValue, powerValue } = this.props.data.elements;
    return (
      <>
        {powerValue && this.renderScript("powerValue")}
        <middle-base>
          <inline />
        </middle-base>
        {indexValue && this.renderScript("indexValue")}
      </>
    );
  }

  /**
   * A superscript is held by its bottom margin and a subscript by its top margin, each on the side
   * that faces the line of text.
   */
  private renderScript(key: "powerValue" | "indexValue"): ReactNode {
    const isPower = key === "powerValue";
    const { marginBottomEm, marginTopEm } = this.state;
    return (
      <SmallArea
        {...this.buildMetaDataFromName(key)}
        className={isPower ? "power-value" : "index-value"}
        fontSizeRatio={this.getComputedFontSizeRatio() * smallRatio}
        // The scripts face each other there, so the letters count and not their line.
        stripInfo={
          this.isBothPowerIndex()
            ? this.getMergedStripInfoWithProps(
                isPower ? { stripDown: true } : { stripUp: true, stripUpEm: -0.12 },
              )
            : undefined
        }
        {...(isPower ? { mgBottomEm: marginBottomEm } : { mgTopEm: marginTopEm })}
      />
    );
  }
}

/**
 * The block before is not the base here, so it must give neither overlap nor limit. With `isLimit`
 * false, `setManagedState` keeps the given margins and `centreName` shifts no neighbour.
 */
export class PreScript extends PowerIndex {
  protected override readonly containerClassName = "pre-script-symbol-container";

  protected override getOverlap(): number {
    return 0;
  }
  protected override isLimit(): boolean {
    return false;
  }
}
