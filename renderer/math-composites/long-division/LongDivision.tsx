/*
 * Shows a long division with editable parts and draws its rules and signs over them. The layout
 * named in the data arranges the parts by calling back renderPart and renderWorkingLines.
 * MeasuredSvg then calls drawLines, which measures the edit areas found in refMap and turns their
 * boxes into paths. A change of the data or the font, or a new size of the block, leads to a new
 * drawing. The picker stores another layout through onDataChanged, from where it comes back as a
 * prop.
 */
import { createRef, type ReactNode } from "react";
import { CompositeBlockView } from "../../editor-view/CompositeBlockView.tsx";
import { EditArea } from "../../editor-view/lines/EditArea.tsx";
import type { ChildEditAreaProps } from "../../editor-view/types.ts";
import { zoomRectGeometry } from "../../editor-view/zoomRectGeometry.ts";
import { remainderKeys } from "../../model/records/remainderKeys.ts";
import { stretchedDelimiterPath } from "../../symbols/glyphs/delimiterOutlines.ts";
import { MeasuredSvg } from "../../symbols/glyphs/MeasuredSvg.tsx";
import { strokeWidthForFontSize } from "../../ui/dom/elementGeometry.ts";
import { LongDivisionLayoutPicker } from "./LongDivisionLayoutPicker.tsx";
import {
  type DivisionBoxes,
  type DivisionParts,
  getLongDivisionLayout,
} from "./longDivisionLayouts.tsx";
import { getLayoutName, type LayoutName, type LongDivisionBlock } from "./longDivisionNames.ts";
import { getUnderlines, type Measure } from "./longDivisionUnderlines.ts";
import "./longDivision.css";

/** A division as it is done on paper. Rules and signs are drawn once the digits have their place. */
export class LongDivision extends CompositeBlockView<LongDivisionBlock> implements DivisionParts {
  protected override readonly containerClassName = "long-division-symbol";
  private readonly lines = createRef<MeasuredSvg>();
  /** Digits of a font that comes in later have another width. */
  private readonly sizeObserver = new ResizeObserver(() => this.lines.current?.invalidateDrawing());

  override componentDidMount(): void {
    super.componentDidMount();
    // The element to observe exists only once the component is mounted.
    if (this.compositeBlock) this.sizeObserver.observe(this.compositeBlock);
  }

  override componentWillUnmount(): void {
    super.componentWillUnmount();
    // Without this the observer would outlive the view and go on reacting to the old element.
    this.sizeObserver.disconnect();
  }

  protected override renderComponent(): ReactNode {
    const { data } = this.props;
    // The name comes from the data here and in drawLines alike, so that the rules fit the
    // arrangement on screen.
    const layout = getLayoutName(data);
    return (
      <div className={`long-division ${layout}`}>
        <div className="role-long-division-lines">
          <MeasuredSvg
            ref={this.lines}
            fixedContextHandler={this.context.fixedContextHandler}
            changedData={{ data, font: this.context.baseMathModeFontFamily }}
            renderSvg={this.drawLines}
          />
        </div>
        {getLongDivisionLayout(layout).getRendering(this)}
        {this.isDirectChildSelected() && this.getMtFuncs().allowEdit() && (
          <LongDivisionLayoutPicker
            layout={layout}
            zoom={this.getDzContainer()}
            onSelect={this.handleLayoutChange}
          />
        )}
      </div>
    );
  }

  /**
   * Only the layout is replaced in a copy of the data; the numbers stay as they are. Being an
   * arrow function, it keeps its `this` when handed to the picker.
   */
  private readonly handleLayoutChange = (layout: LayoutName): void =>
    this.props.onDataChanged({ ...this.props.data, layout });

  // The parts, for the layout

  renderPart(name: "quotient" | "divisor" | "divident"): ReactNode {
    // The name is the key of the child as well, and drawLines looks up the areas by the same three
    // names, "divident" included.
    return this.renderArea(this.buildMetaDataFromName(name), `role-${name}-editor`);
  }

  /**
   * Without an argument all working lines come in sorted order; "others" leaves out the first, for
   * layouts that place it on its own with "first".
   */
  renderWorkingLines(which?: "first" | "others"): ReactNode {
    const [firstKey] = remainderKeys.getRemainderPairFromIndex(0);
    // The first one has its place beside the quotient, also when there is none.
    const keys =
      which === "first"
        ? [firstKey as string]
        : remainderKeys
            .getRemaindersSortedKeys1(Object.keys(this.props.data.elements))
            .filter((key) => !which || key !== firstKey);
    // A key without an element still gets an area, so the first line can be offered before
    // anything is stored for it.
    return keys.map((key) =>
      this.renderArea(this.buildMetaDataDirectChildOrEmpty(key), "role-remainder-editor"),
    );
  }

  private renderArea(area: ChildEditAreaProps, className: string): ReactNode {
    return (
      <EditArea
        key={area.keyName}
        {...area}
        className={className}
        showBorder={this.isChildSelected()}
      />
    );
  }

  // Rules and signs

  private readonly drawLines = (_width: number, height: number, fontSize: number): ReactNode => {
    const block = this.compositeBlock;
    // Before the block is in the DOM there is nothing to measure.
    if (!block) return null;
    const zoom = this.getDzContainer();
    // Every box is measured against the same block and zoom, so the boxes can be compared and
    // combined in one path.
    const measure: Measure = (target) => zoomRectGeometry.getBCRectToElement(target, block, zoom);
    // Entries without an editor are left out, so each area in the map can be measured.
    const areas = new Map(
      [...this.refMap].flatMap(([key, { editor }]) => (editor ? [[key, editor] as const] : [])),
    );
    // A missing element is measured as the whole block, which gives the layouts a box in any case,
    // for instance where there is no .division-side.
    const boxOf = (element: Element | null | undefined) => measure(element ?? block);
    const boxes: DivisionBoxes = {
      quotient: boxOf(areas.get("quotient")),
      divisor: boxOf(areas.get("divisor")),
      divident: boxOf(areas.get("divident")),
      side: boxOf(block.querySelector(":scope > .long-division .division-side")),
      height,
    };
    // Rules of the layout and underlines of the working lines are joined into one path and share
    // its stroke. A layout without getRules contributes an empty string.
    const layout = getLongDivisionLayout(getLayoutName(this.props.data));
    return (
      <>
        <path
          d={(layout.getRules?.(boxes) ?? "") + getUnderlines(areas, measure)}
          fill="none"
          stroke="currentColor"
          strokeWidth={strokeWidthForFontSize(fontSize)}
        />
        {layout.hasBracket && this.drawBracket(boxes, fontSize)}
      </>
    );
  };

  /**
   * The sign begins one unit above the higher of the two numbers and is one unit taller than the
   * taller one. With a divident from 10 to 30 and a divisor from 12 to 28, it starts at 9, is 21
   * high and ends at 30.
   */
  private drawBracket({ divident, divisor }: DivisionBoxes, fontSize: number): ReactNode {
    const top = Math.min(divident.top, divisor.top) - 1;
    const height = Math.max(divident.bottom - divident.top, divisor.bottom - divisor.top) + 1;
    const family = this.context.baseMathModeFontFamily;
    return (
      <g transform={`translate(${divisor.right - 5},${top})`}>
        <path
          d={stretchedDelimiterPath(family, "parenthesis", "right", height, fontSize * 0.65)}
          fill="currentColor"
        />
      </g>
    );
  }
}
