/*
 * Shows the table templates in a grid, each as a small picture with its name, and hands a newly
 * created table to the caller once one is confirmed. The selection is kept in the dialog's state,
 * where the Insert button reads it, while a commit in the grid passes its item directly. Each
 * picture is drawn from a table the template creates, and the places of its cells come from the
 * same grid that `latexTableGrid` computes.
 */
import { Component, type ReactNode } from "react";
import { type GroupedItem, GroupedItemGrid } from "../../ui/controls/GroupedItemGrid.tsx";
import { DialogFrame } from "../../ui/dialogs/DialogFrame.tsx";
import { modalService } from "../../ui/dialogs/modalService.tsx";
import "./latexTableTemplates.css";
import { getSafeLineInfo, type LatexTableBlock } from "./latexTableBlock.ts";
import { latexTableGrid } from "./latexTableGrid.ts";
import { type LatexTableTemplate, latexTableTemplates } from "./latexTableTemplates.ts";

interface LatexTableTemplateDialogProps {
  readonly onOk: (table: LatexTableBlock) => void;
  readonly onClose: () => void;
}

const Modal = modalService.getModalDialog();
const group = { name: "templates", items: latexTableTemplates };

/** Lets the user choose what a new LaTeX table looks like. */
export class LatexTableTemplateDialog extends Component<
  LatexTableTemplateDialogProps,
  { readonly selected: GroupedItem<LatexTableTemplate> }
> {
  /**
   * The first template starts out selected, so Insert has something to create before any choice is
   * made. The cast relies on the list of templates not being empty.
   */
  override state = { selected: { group, item: latexTableTemplates[0] as LatexTableTemplate } };

  override render(): ReactNode {
    const { onClose, onOk } = this.props;
    return (
      <Modal show>
        <DialogFrame
          show
          title="Latex Table"
          size="medium"
          style={{ ...modalService.getCenterStyle(), width: "auto" }}
          backDrop
          okLabel="Insert"
          onOk={() => onOk(this.state.selected.item.create())}
          onCancel={onClose}
        >
          <GroupedItemGrid
            groups={[group]}
            selected={this.state.selected}
            numberOfItemsPerLine={4}
            ariaLabel="Table templates"
            onSelect={(selected) => this.setState({ selected })}
            onCommit={({ item }) => onOk(item.create())}
            renderItem={renderTemplate}
          />
        </DialogFrame>
      </Modal>
    );
  }
}

/**
 * The table created here serves the picture alone; the one that is inserted comes from a further
 * call of `create`.
 */
function renderTemplate({ create, name }: LatexTableTemplate): ReactNode {
  return (
    <div className="latex-table-template">
      <Picture table={create()} />
      {name}
    </div>
  );
}

const [width, height] = [88, 60];

/** The rules of the table, and a stroke for the text of each cell. */
function Picture({ table }: { readonly table: LatexTableBlock }): ReactNode {
  // A margin of 4 on every side leaves 80 by 52 for the table, so with 3 columns and 4 rows a cell
  // is about 26.7 wide and 13 high.
  const [cellWidth, cellHeight] = [(width - 8) / table.column, (height - 8) / table.row];
  const strokes: ReactNode[] = [];
  const add = (path: string, className?: string) =>
    strokes.push(<path key={strokes.length} d={path} className={className} />);
  const cells = latexTableGrid
    .process(table)
    .flat()
    .filter((entry) => entry.type === "data");
  // The original spans count cells of the table, as `cellWidth` and `cellHeight` do; the other
  // spans would also count inserted rule rows and columns.
  for (const { hidden, originColumn, originRow, originalColSpan, originalRowSpan } of cells) {
    if (hidden) continue;
    const x = 4 + (originColumn + originalColSpan / 2) * cellWidth;
    const y = 4 + (originRow + originalRowSpan / 2) * cellHeight;
    add(`M${x - 6} ${y}h12`, "text");
  }
  for (let line = 0; line <= table.row; line += 1) {
    const { booktabRule, borders, nOfLines = 0 } = getSafeLineInfo(table.hLines, line);
    const y = 4 + line * cellHeight;
    const isThick = booktabRule && (line === 0 || line === table.row);
    // `getSafeLineInfo` gives either a count or sections, so at most one of the two loops draws. A
    // second rule lies 2.5 lower, which at the bottom edge is 58.5 and still within the height of
    // 60.
    for (let rule = 0; rule < nOfLines; rule += 1) {
      add(`M4 ${y + rule * 2.5}H${width - 4}`, isThick ? "thick" : undefined);
    }
    for (const [section, isDrawn] of (borders ?? []).entries()) {
      if (isDrawn) add(`M${4 + section * cellWidth} ${y}h${cellWidth}`);
    }
  }
  for (let line = 0; line <= table.column; line += 1) {
    if (getSafeLineInfo(table.vLines, line).nOfLines)
      add(`M${4 + line * cellWidth} 4V${height - 4}`);
  }
  return (
    <svg width={width} height={height} viewBox={`0 0 ${width} ${height}`} aria-hidden>
      {strokes}
    </svg>
  );
}
