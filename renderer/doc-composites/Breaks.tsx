import type { CSSProperties, ReactNode } from "react";
import { CompositeBlockView } from "../editor-view/CompositeBlockView.tsx";
import type { ZoomRect } from "../editor-view/types.ts";
import { scheduler } from "../model/environment/scheduler.ts";
import type { CompositeBlock, ModelMeta } from "../model/records/types.ts";
import { CustomSymbolComponent } from "../symbols/CustomSymbolComponent.ts";
import type { ConvertOptions, SymbolInfo } from "../symbols/types.ts";
import "./breaks.css";

type BreakView = typeof LineBreak | typeof PageBreak;

class BreakSc extends CustomSymbolComponent {
  private readonly info: SymbolInfo;
  private readonly view: BreakView;

  constructor(command: string, symbol: string, view: BreakView) {
    super();
    this.view = view;
    this.info = {
      type: "composite",
      names: [command],
      symbol,
      searchText: command,
      insertInTextModeOnly: true,
    };
  }

  getSymbol = (): string => this.info.symbol as string;
  getSymbolInfo = () => this.info;
  getViewComponent = () => this.view;
  override getModelMeta = (): ModelMeta => ({ text: this.info.names[0] as string, elements: {} });
  toModel = () => this.getModel();

  /** Without a sign of the broken line, the words around it would become one. */
  toLatex(_block: CompositeBlock, { inTable, textType }: ConvertOptions): string {
    if (this.view === PageBreak) return textType === "latex-latex" && !inTable ? "\\newpage " : "";
    // LaTeX can't end a line that has nothing on it.
    return textType === "latex-latex" ? "~\\newline " : "\n";
  }
}

/** What follows stands on a new visual line of the same paragraph. */
class LineBreak extends CompositeBlockView {
  protected override readonly containerClassName = "print-remove-background line-break-symbol";

  /** The caret before it stands on the first line, the one behind it on the second. */
  getWraplineRects(): ZoomRect[] {
    const edges = this.compositeBlock?.querySelectorAll(":scope > .line-break-edge") ?? [];
    return Array.from(edges, this.getElementRect);
  }

  protected override renderComponent(): ReactNode {
    return (
      <>
        <span className="line-break-edge" />
        <br />
        <span className="line-break-edge new-line-char" />
      </>
    );
  }
}

/** What follows is printed on a new page. */
class PageBreak extends CompositeBlockView<CompositeBlock, { readonly isInTable: boolean }> {
  protected override readonly containerClassName = "print-remove-background role-page-break-block";
  protected override readonly showSelectedEvenNotDescendant = true;
  override state = { isInTable: false };

  override isInlineMode = (): boolean => false;

  /** An area hands its lines to the page only after they have mounted. */
  override componentDidMount(): void {
    super.componentDidMount();
    scheduler.waitALitteWhile(() => {
      if (this.willComponentUnmount) return;
      if (this.compositeBlock?.closest("compositeblock.table-symbol")) {
        this.setState({ isInTable: true });
      }
    });
  }

  protected override getCompositeBlockStyle(): CSSProperties | undefined {
    return undefined;
  }

  protected override renderComponent(): ReactNode {
    return this.state.isInTable ? (
      <span className="no-print not-supported">Page Break not supported in Table</span>
    ) : (
      <span className="no-print">Page Break</span>
    );
  }
}

export const breakDefinitions = [
  new BreakSc("\\line-break", "Line Break", LineBreak),
  new BreakSc("\\page-break", "Page Break", PageBreak),
];
