/*
 * Defines the `\qed` block and draws its mark. The view asks for a new placement after it renders,
 * when the content around it changes and when the line or the mark changes size. All these
 * requests go through one `runner`, which later hands the element to `qedPosition`.
 */
import type { CSSProperties, ReactNode } from "react";
import { CompositeBlockView } from "../../editor-view/CompositeBlockView.tsx";
import { scheduler } from "../../model/environment/scheduler.ts";
import { getMathFontFamily } from "../../model/fonts/mathFontFamilies.ts";
import { mathFontTables } from "../../model/fonts/mathFontTables.ts";
import { modelFactory } from "../../model/records/modelFactory.ts";
import type { CompositeBlock } from "../../model/records/types.ts";
import { CustomSymbolComponent } from "../../symbols/CustomSymbolComponent.ts";
import type { MathmlNode, SymbolInfo } from "../../symbols/types.ts";
import { qedPosition } from "./qedPosition.ts";
import "./qed.css";

const sign = "□";
const plainFont = "Asana-Math, Asana";

/** The end of a proof. */
export class QedSc extends CustomSymbolComponent {
  private readonly info = this.fillSymbolInfo<SymbolInfo>({
    type: "composite",
    names: ["\\qed"],
    symbol: "qed",
    renderSymbol: () => <span style={{ fontFamily: plainFont, fontSize: "1.2em" }}>{sign}</span>,
  });

  getSymbol = (): string => "qed";
  getSymbolInfo = () => this.info;
  /**
   * `Qed` is declared further down, so it can be read only when this is called, not while the
   * class is being set up.
   */
  getViewComponent = () => Qed;
  override getModel = (): CompositeBlock => modelFactory.createComposite("\\qed");
  toModel = () => this.getModel();
  /**
   * The trailing space ends the command's name, so that a letter after it doesn't become part of
   * it.
   */
  toLatex = (): string => "\\qed ";
  toMathml = (): MathmlNode => ({ type: "empty" });
}

/** Its mark keeps to the right end of the line, whatever is typed before it. */
class Qed extends CompositeBlockView {
  protected override readonly containerClassName = "qed-symbol";
  private readonly runner = scheduler.createPromiseLaterRubObject();
  private readonly contentObserver = new MutationObserver(() => this.requestPlacement());
  private readonly sizeObserver = new ResizeObserver(() => this.requestPlacement());

  /** What the line has selected shows here too. */
  override shouldComponentUpdate(): boolean {
    return true;
  }

  override componentDidMount(): void {
    super.componentDidMount();
    const block = this.compositeBlock;
    const line = block?.closest("line");
    const content = block?.closest("blocks, line");
    // Outside a line there is nothing to place the mark against, so nothing is observed.
    if (!line || !content) return;
    // Typing changes character data and new blocks change the child list, at any depth. Attributes
    // aren't observed, so a change of style alone asks for nothing here.
    this.contentObserver.observe(content, { childList: true, subtree: true, characterData: true });
    this.sizeObserver.observe(line);
    this.sizeObserver.observe(block as HTMLElement);
  }

  protected override afterViewRender(): void {
    this.requestPlacement();
  }

  override componentWillUnmount(): void {
    super.componentWillUnmount();
    // The observers stop before the runner is cancelled, so that neither can queue another
    // placement after it.
    this.contentObserver.disconnect();
    this.sizeObserver.disconnect();
    this.runner.cancel();
  }

  private requestPlacement(): void {
    this.runner.later(() => {
      // The callback runs later, when the element may already be gone.
      if (this.willComponentUnmount || !this.compositeBlock) return;
      qedPosition.calculateTransform(this.compositeBlock, this.getDzContainer());
    });
  }

  protected override renderComponent(): ReactNode {
    const { baseMathModeFontFamily } = this.context;
    // A font with a sign of its own for the end of a proof gets that sign in its own family. For
    // the others `own` is undefined, which leaves out the `data-math-source-symbol` attribute and
    // shows the plain square in `plainFont`.
    const own = getMathFontFamily(baseMathModeFontFamily).standaloneSymbols?.qed;
    const style: CSSProperties = {
      fontSize: this.getMathFontSizePixel(),
      fontFamily: own
        ? mathFontTables.mathFontFamilyFromKey("raw", baseMathModeFontFamily)
        : plainFont,
    };
    return (
      <>
        <span className="qed-real" style={style} data-math-source-symbol={own && "qed"}>
          {own ?? sign}
        </span>
        {this.props.lineSelected && <span className="qed-name no-print">\qed</span>}
      </>
    );
  }
}
