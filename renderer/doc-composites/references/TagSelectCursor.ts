/*
 * Keeps track of which row of a mounted list is highlighted and moves the highlight by arrow keys
 * or typed text. The rows are read from the DOM once, in init, which therefore has to run after
 * the editor has drawn them and before any move has an effect. Each change goes through select,
 * which updates the two rows concerned and the list's aria attribute together.
 */
import type { KeyboardEvent } from "react";
import type { ViewElement } from "../../editor-view/types.ts";
import { textOnlyConverter } from "../../model/records/textOnlyConverter.ts";
import type { TagSelectBox } from "./TagSelectBox.tsx";
import { TypedRow } from "./TypedRow.ts";
import type { ReferenceTarget } from "./tagSelectModelBuilder.ts";

type Row = ViewElement<TagSelectBox>;

/** The highlighted row in the list of what references can be to. */
export class TagSelectCursor {
  private list: HTMLElement | undefined;
  private rows: readonly Row[] = [];
  /**
   * -1 means that no row is highlighted. Moving down from there leads to row 0, moving up does
   * nothing.
   */
  private index = -1;
  private readonly typedRow = new TypedRow();

  init(container: HTMLElement, tagId: string): void {
    this.list = container;
    this.rows = Array.from(container.querySelectorAll<Row>(".tvi-tag-select-box-symbol"));
    // The editor between them would hide the rows from a screen reader.
    container.setAttribute("aria-owns", this.rows.map(getOptionId).join(" "));
    // Without a row for the id findIndex gives -1: nothing is highlighted or scrolled to, and
    // getChosen returns undefined.
    this.select(this.rows.findIndex((row) => getTarget(row)?.tagId === tagId));
    this.rows[this.index]?.scrollIntoView({ block: "center" });
  }

  moveDown = (): void => this.moveTo(this.index + 1);
  moveUp = (): void => this.moveTo(this.index - 1);
  moveToTyped(event: KeyboardEvent): void {
    const rows = this.rows.map((row) => {
      const { elements, tagText = "" } = row.componentInstance?.getModel() ?? {};
      return { name: tagText, text: textOnlyConverter.toLatexFromEditor(elements?.value) };
    });
    // Both a key that isn't text and a text that no row shows end up as -1, which moveTo ignores,
    // so the highlight stays where it was.
    this.moveTo(this.typedRow.find(event, rows) ?? -1);
  }
  getChosen = (): ReferenceTarget | undefined => getTarget(this.rows[this.index]);

  private moveTo(index: number): void {
    // Stops at both ends instead of wrapping: with 3 rows, moving down from index 2 asks for 3,
    // which doesn't exist.
    if (!this.rows[index]) return;
    this.select(index);
    this.rows[index]?.scrollIntoView({ block: "nearest" });
  }

  private select(index: number): void {
    // The former row is found through the old index, so it has to be deselected before the index
    // changes. For the same row again, the later select wins.
    this.rows[this.index]?.componentInstance?.deselect();
    this.index = index;
    this.rows[index]?.componentInstance?.select();
    this.list?.setAttribute("aria-activedescendant", getOptionId(this.rows[index]));
  }
}

const getOptionId = (row: Row | undefined): string => row?.querySelector("[role=option]")?.id ?? "";

const getTarget = (row: Row | undefined): ReferenceTarget | undefined =>
  row?.componentInstance?.getModel();
