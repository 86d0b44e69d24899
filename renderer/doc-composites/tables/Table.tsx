import { createRef, type ReactNode } from "react";
import { appEnvironment } from "../../model/environment/appEnvironment.ts";
import { scheduler } from "../../model/environment/scheduler.ts";
import type { TableBlock } from "../../model/tables/tableBlock.ts";
import { getElementRect } from "../../ui/dom/elementGeometry.ts";
import { TableBase } from "./TableBase.tsx";
import { TableResizeOverlay } from "./TableResizeOverlay.tsx";
import { type ResizeLines, tableHelpers } from "./tableHelpers.ts";
import { type ResizeEnd, tableResizer } from "./tableResizer.ts";

/** A table whose edges can be dragged. */
export class Table extends TableBase {
  private readonly overlay = createRef<TableResizeOverlay>();
  private readonly redrawing = scheduler.createLaterRunObject("latest", 200);

  override componentDidMount(): void {
    super.componentDidMount();
    if (appEnvironment.isMobileOrTablet()) return;
    this.compositeBlock?.addEventListener("pointerenter", this.showHandles);
    this.compositeBlock?.addEventListener("pointerleave", this.hideHandles);
  }

  override componentWillUnmount(): void {
    super.componentWillUnmount();
    this.redrawing.cancel();
  }

  private readonly showHandles = (): void => {
    if (this.getMtFuncs().allowEdit()) this.overlay.current?.show();
  };

  private readonly hideHandles = (): void => this.overlay.current?.hide();

  private readonly refreshHandles = (): void => this.overlay.current?.refresh();

  protected override afterViewRender(): void {
    // A finger doesn't hover.
    if (!appEnvironment.isMobileOrTablet()) return;
    if (this.isChildSelected()) this.showHandles();
    else this.hideHandles();
  }

  protected override afterViewRenderWhenDataChanged(): void {
    this.redrawing.later(this.refreshHandles);
  }

  protected override renderResize(): ReactNode {
    return (
      <TableResizeOverlay
        ref={this.overlay}
        getDZContainer={this.getDzContainer}
        requestLines={this.requestLines}
        onResizeEnd={this.handleResizeEnd}
      />
    );
  }

  private readonly requestLines = (): ResizeLines =>
    tableHelpers.buildResizeLines(
      this.getTable(),
      this.tableElement.current as HTMLTableElement,
      this.getDzContainer(),
    );

  private readonly handleResizeEnd = (end: ResizeEnd): void => {
    const table = this.getTable();
    const area = this.tableElement.current?.parentElement as HTMLElement;
    const resized =
      end.axis === "row"
        ? tableResizer.handleRowResize(table, end, this.measureRows)
        : tableResizer.handleColumnResize(table, end, this.getElementWidth(area));
    this.measureRows(table);
    this.props.onDataChanged(resized, { preventScroll: true });
    // The next drag may follow at once.
    this.getMtFuncs().getBatchUpdater().push(this.refreshHandles);
  };

  /** Tries heights on the page itself; React knows nothing of it and finds what it has drawn. */
  private readonly measureRows = ({ rowHeights }: TableBlock) => {
    const rows = [...(this.tableElement.current?.tBodies[0]?.rows ?? [])];
    for (const [index, row] of rows.entries()) {
      const height = rowHeights?.[index];
      row.style.height = height ? `${height}px` : "";
    }
    const { zoomRatio } = this.getDzContainer();
    return rows.map((row) => {
      const { bottom, top } = getElementRect(row);
      return { top: top / zoomRatio, bottom: bottom / zoomRatio };
    });
  };
}
