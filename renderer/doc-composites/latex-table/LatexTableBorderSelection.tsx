/*
 * Lays buttons over a drawn table, so that its rules can be toggled, added and removed and its
 * columns selected. The owner calls measure once the table is on the page; the cells found there
 * become rectangles in the state, and rendering places the buttons by them. A click on a rule
 * builds a changed table and hands it to onTableChange, without touching the state. The rectangles
 * therefore stay those of the last measurement until the owner measures again.
 */
import { Component, type CSSProperties, type ReactNode } from "react";
import type { DocZoomContainer } from "../../editor-view/types.ts";
import { zoomRectGeometry } from "../../editor-view/zoomRectGeometry.ts";
import { uniteRectBoundings } from "../../model/geometry/boxGeometry.ts";
import type { TableRuleLine } from "../../model/records/types.ts";
import { latexTableBehavior } from "../../model/tables/latexTableBehavior.ts";
import { tabularLineToggles } from "../../model/tables/tabularLineToggles.ts";
import { classNames } from "../../ui/dom/classNames.ts";
import { Icon, type IconName } from "../../ui/icons/icons.tsx";
import type { LatexTableBlock } from "./latexTableBlock.ts";
import {
  type MeasuredCell,
  type RuleSections,
  type SectionRect,
  tableSectionGeometry,
} from "./tableSectionGeometry.ts";

interface LatexTableBorderSelectionProps {
  readonly table: LatexTableBlock;
  readonly onTableChange: (table: LatexTableBlock) => void;
  readonly onColumnSelect: (column: number) => void;
}

/**
 * The borders hold positions as last measured, while the rules themselves are read from the table
 * in the props at the time of a click.
 */
interface LatexTableBorderSelectionState {
  readonly hBorders: RuleSections;
  readonly vBorders: RuleSections;
  readonly selectedColumn: number;
}

/**
 * "h" works on hLines, counted from the top, and "v" on vLines, counted from the left.
 */
type Direction = "h" | "v";
type Rule = TableRuleLine | null | undefined;

/**
 * With this as the start, nothing but the empty wrapper is drawn until the first measurement.
 */
const none: RuleSections = { borders: [], fullLines: [] };

/** Lies over a table and takes the clicks on its rules and columns. */
export class LatexTableBorderSelection extends Component<
  LatexTableBorderSelectionProps,
  LatexTableBorderSelectionState
> {
  override state: LatexTableBorderSelectionState = {
    hBorders: none,
    vBorders: none,
    selectedColumn: 0,
  };

  /** Finds the rules of the table as it is drawn now. */
  measure(block: HTMLElement, zoom: DocZoomContainer): void {
    const { table } = this.props;
    // The data attributes are those that LatexTableDesigned puts on its cells: origin row and
    // column with the original spans, which don't count the extra rows and columns that rules take
    // in the drawn grid. The rectangles are relative to the block, as the buttons are placed
    // inside it.
    const cells = [...block.querySelectorAll<HTMLElement>(cellSelector)].map(
      (cell): MeasuredCell => ({
        rIndex: Number(cell.dataset.rindex),
        cIndex: Number(cell.dataset.cindex),
        rowSpan: Number(cell.dataset.rowspan),
        colSpan: Number(cell.dataset.colspan),
        rect: zoomRectGeometry.getBCRectToElement(cell, block, zoom),
      }),
    );
    this.setState({
      hBorders: tableSectionGeometry.calculateHorizontalSections(cells, table),
      vBorders: tableSectionGeometry.calculateVerticalSections(cells, table),
    });
  }

  // Edits

  private changeLine(
    direction: Direction,
    index: number,
    change: (line: Rule, isOuter: boolean) => Rule,
  ): void {
    const { onTableChange, table } = this.props;
    // The field name and the count must belong together: horizontal lines are bounded by the rows,
    // vertical ones by the columns.
    const [field, count] =
      direction === "h" ? (["hLines", table.row] as const) : (["vLines", table.column] as const);
    // Only the first and last horizontal lines are outer: with 3 rows these are 0 and 3. A
    // vertical line never is.
    const isOuter = direction === "h" && (index === 0 || index >= table.row);
    const lines = Array.from({ length: count + 1 }, (_, at) => {
      const line = table[field]?.[at];
      return at === index ? change(line, isOuter) : line;
    });
    // The edited line goes into a new table object and the old one stays as it was; normalizing
    // comes before the owner sees the result.
    const changed = latexTableBehavior.normalizeTabular({ ...table, [field]: lines });
    onTableChange(changed as LatexTableBlock);
  }

  private toggleSection(direction: Direction, lineIndex: number, toggleIndex: number): void {
    const { column, row } = this.props.table;
    // A horizontal line is divided by the columns it passes and a vertical one by the rows. In a
    // table of 2 rows and 5 columns, a horizontal line has 5 sections and a vertical one has 2.
    const nOfSections = direction === "h" ? column : row;
    this.changeLine(direction, lineIndex, (line, isOuter) =>
      tabularLineToggles.toggleLineSection(line, { nOfSections, toggleIndex }, isOuter),
    );
  }

  private selectColumn(column: number): void {
    // The state marks the selected column here, and the callback tells the owner; both must get
    // the same index.
    this.setState({ selectedColumn: column });
    this.props.onColumnSelect(column);
  }

  // Rendering

  override render(): ReactNode {
    const { hBorders, vBorders } = this.state;
    return (
      <div className="border-selection">
        {this.renderColumns()}
        {this.renderSections("h")}
        {hBorders.fullLines.map(({ booktabRule, lineIndex, rect }) => (
          <span
            key={lineIndex}
            style={{ top: (rect.top + rect.bottom) / 2 }}
            className="h-controls"
          >
            {this.renderCount("h", lineIndex)}
            <Control
              icon="check"
              title="Booktabs rule"
              className={classNames("role-booktab-tick", booktabRule && "enabled")}
              onPress={() => this.changeLine("h", lineIndex, tabularLineToggles.toggleBooktab)}
            />
          </span>
        ))}
        {this.renderSections("v")}
        {vBorders.fullLines.map(({ lineIndex, rect }) => (
          <span
            key={lineIndex}
            style={{ left: (rect.left + rect.right) / 2 }}
            className="v-controls"
          >
            {this.renderCount("v", lineIndex)}
          </span>
        ))}
        {hBorders.fullLines.length > 0 && <span className="booktabs-caption">Booktabs</span>}
      </div>
    );
  }

  private renderColumns(): ReactNode {
    // No column rectangles are measured directly. Each horizontal section knows its column, so
    // uniting the sections of one column, from the top line to the bottom line, yields an area
    // over its full height.
    const columns = new Map<number, SectionRect>();
    for (const { rect, sectionIndex } of this.state.hBorders.borders) {
      const known = columns.get(sectionIndex);
      columns.set(sectionIndex, known ? uniteRectBoundings(known, rect) : rect);
    }
    // Indexes count from 0 but titles from 1, so column 0 is shown as "Column 1".
    return [...columns].map(([column, rect]) => (
      <button
        key={column}
        type="button"
        title={`Column ${column + 1}`}
        className={classNames(
          "border-selection__column-section",
          column === this.state.selectedColumn && "selected",
        )}
        style={toStyle(rect)}
        onClick={() => this.selectColumn(column)}
      />
    ));
  }

  private renderSections(direction: Direction): ReactNode {
    const { borders } = direction === "h" ? this.state.hBorders : this.state.vBorders;
    return borders.map(({ lineIndex, rect, sectionIndex }) => (
      <button
        key={`${lineIndex}_${sectionIndex}`}
        type="button"
        tabIndex={-1}
        aria-label="Rule section"
        className={`border-selection__line-section role-${direction}-border-section`}
        style={toStyle(rect)}
        onClick={() => this.toggleSection(direction, lineIndex, sectionIndex)}
      />
    ));
  }

  /**
   * Shared by both directions; the two functions get the current line from changeLine, which may
   * be null or undefined where no rule was set.
   */
  private renderCount(direction: Direction, lineIndex: number): ReactNode {
    return (
      <>
        <Control
          icon="minus"
          title="Remove a rule"
          className={`role-${direction}-decrease`}
          onPress={() => this.changeLine(direction, lineIndex, tabularLineToggles.reduceLine)}
        />
        <Control
          icon="add"
          title="Add a rule"
          className={`role-${direction}-increase`}
          onPress={() => this.changeLine(direction, lineIndex, tabularLineToggles.increaseLine)}
        />
      </>
    );
  }
}

/** Of the table's own cells: one in a cell isn't under design. */
const cellSelector = ":scope > table > tbody > tr > .role-cell-data";

/**
 * Turns edges into a position and a size: left 10 and right 110 become left 10 and width 100.
 */
function toStyle({ bottom, left, right, top }: SectionRect): CSSProperties {
  return { left, top, width: right - left, height: bottom - top };
}

interface ControlProps {
  readonly icon: IconName;
  readonly title: string;
  readonly className: string | undefined;
  readonly onPress: () => void;
}

function Control({ className, icon, onPress, title }: ControlProps): ReactNode {
  return (
    <button type="button" title={title} className={className} onClick={onPress}>
      <Icon name={icon} size="0.8em" />
    </button>
  );
}
