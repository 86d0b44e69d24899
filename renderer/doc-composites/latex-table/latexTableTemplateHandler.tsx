import type { ReactNode } from "react";
import { getController } from "../../editor-input/editorContainerController.ts";
import { EditorHandler } from "../../editor-view/editor/EditorHandler.ts";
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
    const controller = getController(target);
    const selection = controller.getSelectionData(target.getContainerModel());
    const tableLine = {
      ...modelFactory.createLineFromBlock(takeIn(table, selection)),
      style: { align: "center" as const },
    };
    const lines = [modelFactory.createEmptyLine(), tableLine, modelFactory.createEmptyLine()];
    const result = controller.insertLines(lines, target.getContainerModel());
    const change = result?.editorChangeInfo;
    this.close();
    if (!change?.selected) return;
    const selected = enterTable(change.selected);
    target.handleResult({ ...result, editorChangeInfo: { ...change, selected } });
  };

  render(): ReactNode {
    return <LatexTableTemplateDialog onOk={this.insert} onClose={this.close} />;
  }
}

/** As into every table, selected text goes into the first cell. */
function takeIn(table: LatexTableBlock, selection: readonly LineModel[]): LatexTableBlock {
  const first = table.elements["0_0"];
  if (!first || selection.length === 0) return table;
  const kind = placeRules.kindInside(table, "0_0");
  const { lines } = narrowPlaces.fitText(selection, (name) => placeRules.mayStand(name, kind));
  return { ...table, elements: { ...table.elements, "0_0": { ...first, lines } } };
}

/** From the line behind the new table into its first cell. */
function enterTable(route: CursorRoute): CursorRoute {
  return route.selected
    ? { ...route, selected: enterTable(route.selected) }
    : { lineIndex: route.lineIndex - 1, charIndex: 0, key: "0_0", selected: start };
}
