import type { CSSProperties, ReactNode } from "react";
import { CompositeBlockView } from "../../editor-view/CompositeBlockView.tsx";
import type { CompositeViewProps } from "../../editor-view/types.ts";
import { type ScriptMargins, scriptLayoutHelpers } from "../../model/fonts/scriptLayoutHelpers.ts";
import type { CompositeBlock } from "../../model/records/types.ts";
import { batchedUpdates } from "../../ui/dom/batchedUpdates.ts";
import { classNames } from "../../ui/dom/classNames.ts";
import { SmallArea, smallRatio } from "../ElementArea.tsx";
import "../elements.ts";
import { getIndexOverlap } from "./indexOverlap.ts";
import "./scripts.css";

/**
 * A superscript, a subscript or both. After each render the line measures the block beside it and
 * sets the margins between the scripts and the line of text that stands for that block.
 */
export class PowerIndex extends CompositeBlockView<CompositeBlock, ScriptMargins> {
  protected override readonly containerClassName: string = "power-index-symbol-container";
  private finishManagedState: (() => void) | undefined;

  constructor(props: CompositeViewProps) {
    super(props);
    this.state = this.isBothPowerIndex()
      ? scriptLayoutHelpers.bothScriptsMargins
      : scriptLayoutHelpers.singleScriptMargins;
  }

  isBothPowerIndex(): boolean {
    const { indexValue, powerValue } = this.props.data.elements;
    return Boolean(powerValue && indexValue);
  }

  /** Resolves when the scripts stand at their new place; nothing when they are there already. */
  setManagedState(margins: ScriptMargins): Promise<void> | undefined {
    const { marginBottomEm, marginLeftEm, marginTopEm } = this.state;
    const isSame =
      margins.marginBottomEm === marginBottomEm &&
      margins.marginTopEm === marginTopEm &&
      margins.marginLeftEm === marginLeftEm;
    if (isSame || this.willComponentUnmount) return undefined;
    return new Promise((resolve) => {
      // The line waits for this, also when the block goes before it was drawn again.
      this.finishManagedState = resolve;
      batchedUpdates.in(() => this.setState({ marginLeftEm: undefined, ...margins }, resolve));
    });
  }

  protected override getRole(): string | undefined {
    if (this.isBothPowerIndex()) return undefined;
    return this.props.data.elements.powerValue ? "superscript" : "subscript";
  }

  protected override getAriaLabel(): undefined {}

  protected override getClassName(): string | undefined {
    return classNames(this.containerClassName, this.props.customDataStr);
  }

  override componentWillUnmount(): void {
    super.componentWillUnmount();
    this.finishManagedState?.();
  }

  override shouldComponentUpdate(next: CompositeViewProps, nextState: ScriptMargins): boolean {
    return (
      super.shouldComponentUpdate(next, nextState) || this.getOverlap(next) !== this.getOverlap()
    );
  }

  protected getOverlap({ data, previousBlockInfo } = this.props): number {
    return data.elements.indexValue
      ? getIndexOverlap(previousBlockInfo?.block, this.context.baseMathModeFontFamily)
      : 0;
  }

  protected override getCompositeBlockStyle(): CSSProperties | undefined {
    const { marginLeftEm } = this.state;
    const overlap = this.getOverlap();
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

export class PreScript extends PowerIndex {
  protected override readonly containerClassName = "pre-script-symbol-container";

  protected override getOverlap(): number {
    return 0;
  }
}
