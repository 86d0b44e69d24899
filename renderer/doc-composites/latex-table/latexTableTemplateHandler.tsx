/*
 * Shows the template dialog and puts the chosen table into the document. The dialog appears when
 * the handler asks its target to render it, and its two callbacks lead to `insert` or `close`.
 * Inserting replaces the selection with the table between two empty lines, and the selected text
 * moves into the first cell.
 */
import type { ReactNode } from "react";
import { blockPlaces } from "../../editor-input/clipboard/blockPlaces.ts";
import { keyHandledResults } from "../../editor-input/keys/keyHandledResults.ts";
import { EditorHandler } from "../../editor-view/editor/EditorHandler.ts";
import { insertRemoveOps } from "../../model/edit/insertRemoveOps.ts";
import { modelFactory } from "../../model/records/modelFactory.ts";
import { narrowPlaces } from "../../model/records/narrowPlaces.ts";
import { placeRules } from "../../model/records/placeRules.ts";
import type { CursorRoute, LineModel } from "../../model/records/types.ts";
import { LatexTableTemplateDialog } from "./LatexTableTemplateDialog.tsx";
import type { LatexTableBlock } from "./latexTableBlock.ts";

const start: CursorRoute = { lineIndex: 0, charIndex: 0 };

/** Inserts a LaTeX table after one of the templates. */
export class LatexTableTemplateHandler extends EditorHandler {
  showLatexTemplateDialog = (): void => this.target.requestRender(this);

  private readonly close = (): void => this.target.closeRender(this);

  private readonly insert = (table: LatexTableBlock): void => {
    const { target } = this;
    // Without a place for the block the dialog still closes, but the document stays as it is.
    const place = blockPlaces.find(target.getContainerModel(), table.text);
    this.close();
    if (!place) return;
    const edit = insertRemoveOps.insertAround(place, (selected) => ({
      lines: [
        modelFactory.createEmptyLine(),
        {
          ...modelFactory.createLineFromBlock(takeIn(table, selected)),
          style: { align: "center" },
        },
        modelFactory.createEmptyLine(),
      ],
      delta: { lineIndex: 1, charIndex: 0, key: "0_0", selected: start },
    }));
    target.handleResult(keyHandledResults.toKeyHandledResult(edit));
  };

  render(): ReactNode {
    return <LatexTableTemplateDialog onOk={this.insert} onClose={this.close} />;
  }
}

/** As into every table, selected text goes into the first cell. */
function takeIn(table: LatexTableBlock, selection: readonly LineModel[]): LatexTableBlock {
  // Only the lines of the cell are replaced, so a span set by the template stays. Content that may
  // not stand in a table cell is filtered by `fitText`.
  const first = table.elements["0_0"];
  if (!first || selection.length === 0) return table;
  const kind = placeRules.kindInside(table, "0_0");
  const { lines } = narrowPlaces.fitText(selection, (name) => placeRules.mayStand(name, kind));
  return { ...table, elements: { ...table.elements, "0_0": { ...first, lines } } };
}
