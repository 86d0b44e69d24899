/*
 * Renders grids of displayed equations: a common base handles cells, tags and settings, and two
 * subclasses arrange the columns. `Align` sets pairs of columns against each other and has two
 * layouts, one with CSS grid and one with table cells; `Gather` centres each column. Both get the
 * contents of a cell from `renderCell` and its class from `getCellClass`, and differ in the room
 * they place between cells. That room must match the number of columns, so tracks, spacers and
 * widths have to be changed together.
 */
import type { CSSProperties, ReactNode } from "react";
import { LazyEditArea } from "../../editor-view/lazy/LazyEditArea.tsx";
import { modelQueries } from "../../model/records/modelQueries.ts";
import { tagInfoVisibility } from "../../model/records/tagInfoVisibility.ts";
import { tabularKeys } from "../../model/tables/tabularKeys.ts";
import { classNames } from "../../ui/dom/classNames.ts";
import type { TagDirection } from "./gridBlocks.ts";
import { TagDirectionSelect } from "./MatrixSettings.tsx";
import { MatrixView } from "./MatrixView.tsx";
import "./displayGrids.css";

/** The base of the grids that are displayed equations: each stands alone in its line of text. */
class DisplayGrid extends MatrixView {
  protected override readonly showSelectedAnyLevel = true;
  protected override readonly showSelectedEvenNotDescendant = true;

  override isInlineMode(): boolean {
    return false;
  }

  protected override hasBaseLine(): boolean {
    return false;
  }

  protected override getCompositeBlockStyle(): CSSProperties {
    // Later entries win: the font size in pixels replaces one that the spreads may bring.
    return {
      ...super.getCompositeBlockStyle(),
      ...this.getMathFont(),
      fontSize: this.getMathFontSizePixel(),
    };
  }

  protected getTagDirection(): TagDirection {
    return this.getTable().tagDirection ?? "horizontal";
  }

  protected getCellClass(column: number, side?: string): string | undefined {
    return classNames("align-cell", side, column === this.findEdge() && "number-at-edge");
  }

  /** The column whose numbers stand there: the last one that has any, as remarks have none. */
  private findEdge(): number {
    const { column, elements } = this.getTable();
    const numbered = Object.keys(elements)
      .filter((key) => tagInfoVisibility.shouldShowTagInfo(elements[key]))
      .map((key) => tabularKeys.getTabularCellIndexFromKey(key).column)
      .filter((index) => tagInfoVisibility.isTaggedColumn(this.props.data, index));
    // Without any visible number the last column counts as the edge; `Math.max` of an empty list
    // would give -Infinity. In a grid of four columns where only column 1 shows numbers, the edge
    // is 1.
    return numbered.length > 0 ? Math.max(...numbered) : column - 1;
  }

  protected override renderCell(row: number, column: number): ReactNode {
    const cell = this.buildMetaDataDirectChildOrEmpty(tabularKeys.getKeyFromRowCol(row, column));
    return (
      <>
        {row === 0 && column === 0 && <span className="bulb-place">{super.renderSetting()}</span>}
        <LazyEditArea
          {...cell}
          delayEnabled={this.getMtFuncs().shouldUseOpmEditArea()}
          inlineMath
          insideSingleLine={modelQueries.isSingleLineEditor(cell.data)}
          className="editor-cell"
          isFirstMathModeLevel
          displayMode
          allowEditorTag={tagInfoVisibility.isTaggedColumn(this.props.data, column)}
          isEditorTagSelected={this.isLeftSideSelected(row, column)}
          showBorderOnSelected={false}
        />
      </>
    );
  }

  /** The left side of an equation has no tag of its own. */
  private isLeftSideSelected(row: number, column: number): boolean {
    // The first column has no left neighbour. Otherwise, if the cell before it carries no tags and
    // is selected, this cell shows its tag as selected: choosing "0_0" then marks the tag at
    // "0_1".
    const isLeft = column > 0 && !tagInfoVisibility.isTaggedColumn(this.props.data, column - 1);
    return isLeft && this.props.selected?.key === tabularKeys.getKeyFromRowCol(row, column - 1);
  }

  /** Stands at the first cell, whose place in the wide block depends on the formulas. */
  protected override renderSetting(): ReactNode {
    // `renderCell` calls the inherited method through `super` for cell 0, 0. Returning null here
    // keeps the button from also appearing at its usual place.
    return null;
  }

  protected override renderSettingParts(): ReactNode {
    return (
      <TagDirectionSelect
        value={this.getTagDirection()}
        onChange={(tagDirection) => this.setFields({ tagDirection })}
      />
    );
  }
}

/**
 * Equations in pairs of columns that meet at their relation signs. The rows share the tracks of one
 * grid: between the pairs lies all the room that is left.
 */
export class Align extends DisplayGrid {
  protected override getClassName(): string {
    const layout = this.hasOldLayout() ? "align-symbol" : "align-symbol-v2";
    return `matrix-symbol role-mathmode-area role-tabular ${layout}`;
  }

  /** Documents of earlier versions keep their layout. */
  private hasOldLayout(): boolean {
    // Page settings without a `compatibility` part mean the new layout.
    return Boolean(this.getMtFuncs().getPageSettings().compatibility?.useOldAlignBehavior);
  }

  protected override renderTable(): ReactNode {
    // The old layout uses the inherited table, with row contents from `renderRowContent`; the new
    // one builds its rows in `renderAlignRow`. A change to the cells of one has to be made in the
    // other as well.
    if (this.hasOldLayout()) return super.renderTable();
    const { column, row } = this.getTable();
    return (
      <div className="align-grid" style={{ gridTemplateColumns: getTracks(column) }}>
        {Array.from({ length: row }, (_, index) => (
          <div className="align-row" key={this.getKeyForRow(index)}>
            {this.renderAlignRow(index, column)}
          </div>
        ))}
      </div>
    );
  }

  private renderAlignRow(row: number, count: number): ReactNode[] {
    const spacer = (place: number | string) => (
      <div className="align-spacer" key={`spacer_${row}_${place}`} />
    );
    const cells = Array.from({ length: count }, (_, column) => [
      <div
        key={this.getCellId(row, column)}
        className={this.getCellClass(column, sideInPair(column))}
      >
        {this.renderCell(row, column)}
      </div>,
      column % 2 === 1 && spacer(column),
    ]);
    // The children must match `getTracks` one for one. Three columns give spacer, cell, cell,
    // spacer, cell, spacer: six children for six tracks. Entries that are false render nothing and
    // take no track.
    return [spacer("start"), cells, count % 2 === 1 && spacer("end")] as ReactNode[];
  }

  protected override renderRowContent(row: number): ReactNode {
    const { column } = this.getTable();
    // Room stands before each pair and after the last, so there is one more than pairs, and an odd
    // column counts as a pair. Three or four columns both give 100 / 3, rounded to 33%.
    const width = `${Math.round(100 / (1 + Math.ceil(column / 2)))}%`;
    const cells = Array.from({ length: column }, (_, index) => [
      index % 2 === 0 && (
        <td className="non-select" key={`${this.getCellId(row, index)}_room`} style={{ width }} />
      ),
      <td key={this.getCellId(row, index)} className={this.getCellClass(index, sideInPair(index))}>
        {this.renderCell(row, index)}
      </td>,
    ]);
    return [cells, <td className="non-select" key="last" style={{ width }} />];
  }
}

function sideInPair(column: number): string {
  return column % 2 === 0 ? "first-in-pair" : "second-in-pair";
}

/** Room stands before the first column, behind each pair and behind a last column without one. */
function getTracks(count: number): string {
  const columns = Array.from({ length: count }, (_, column) =>
    column % 2 === 1 ? "auto 1fr" : "auto",
  );
  // Four columns give "1fr auto auto 1fr auto auto 1fr". With three, the last column opens a pair
  // that is never closed, so the extra "1fr" supplies the room at the end: "1fr auto auto 1fr auto
  // 1fr".
  return ["1fr", ...columns, ...(count % 2 === 1 ? ["1fr"] : [])].join(" ");
}

/** Equations that are centred, each column for itself. */
export class Gather extends DisplayGrid {
  protected override getClassName(): string {
    return "matrix-symbol gather-symbol role-mathmode-area role-tabular";
  }

  protected override renderRowContent(row: number): ReactNode {
    const { column } = this.getTable();
    // Here each column has room before it, and one more follows the last: three columns make four
    // rooms of 25%. The cells take their space from these, as the widths already add up to about
    // the whole row.
    const width = `${Math.round(100 / (1 + column))}%`;
    const cells = Array.from({ length: column }, (_, index) => [
      <td className="non-select" key={`${this.getCellId(row, index)}_room`} style={{ width }} />,
      <td key={this.getCellId(row, index)} className={this.getCellClass(index)}>
        {this.renderCell(row, index)}
      </td>,
    ]);
    return [cells, <td className="non-select" key="last" style={{ width }} />];
  }
}
