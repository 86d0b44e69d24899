import type { ContainerModel } from "../../editor-view/editor/ContainerModel.ts";
import { insertRemoveOps } from "../../model/edit/insertRemoveOps.ts";
import { blockKinds } from "../../model/records/blockKinds.ts";
import { modelFactory } from "../../model/records/modelFactory.ts";
import { modelNeighbours } from "../../model/records/modelNeighbours.ts";
import { narrowPlaces } from "../../model/records/narrowPlaces.ts";
import type {
  Block,
  EditResult,
  LineModel,
  TabularBlock,
  TagInfo,
} from "../../model/records/types.ts";
import { tabularKeys } from "../../model/tables/tabularKeys.ts";
import { placeOf, toEdit } from "../keys/caretSteps.ts";
import { environmentSteps } from "../keys/environmentSteps.ts";
import { termEdits } from "../keys/termEdits.ts";

type Lines = readonly LineModel[];

/** LaTeX with "&" and "\\\\" that comes into a grid goes on in its cells and rows, as if it was typed, and what
 * it says of its number holds for the equation that it comes into. Only selected cells are replaced. */
export function pasteRows(latex: string, cm: ContainerModel): EditResult | undefined {
  if (!cm.isMathModeSelected()) return undefined;
  const rows = readRows(latex);
  const width = Math.max(0, ...rows.map(({ cells }) => cells.length));
  const isGrid = rows.length > 1 || width > 1;
  if (cm.isTabularCellsSelected()) return isGrid ? fillCells(rows, width, cm) : undefined;
  const isNumbered = width === 1 && rows.some(saysNumber) && !cm.isOneLine();
  if (!isNumbered && !(isGrid && cm.isAtTabularCell())) return undefined;
  const removal = cm.isInSelection() ? insertRemoveOps.removeSelection(cm) : undefined;
  const place = removal ? placeOf(cm, removal) : cm;
  const above = isGrid
    ? environmentSteps.beginRowAbove(place, rows.length > 1 ? undefined : width)
    : undefined;
  let edit = above ?? toEdit(place);
  for (const [at, row] of rows.entries()) {
    if (at > 0) edit = environmentSteps.enterNextRow(placeOf(cm, edit), true) ?? edit;
    const last = row.cells.findLastIndex((lines) => !isEmpty(lines));
    for (const [index, lines] of row.cells.slice(0, last + 1).entries()) {
      if (index > 0) edit = environmentSteps.enterNextCell(placeOf(cm, edit)) ?? edit;
      const beside = besideRelation(lines, placeOf(cm, edit));
      if (!isEmpty(lines)) edit = insertRemoveOps.insertLines(lines, beside) ?? edit;
    }
    if (saysNumber(row)) edit = numberRow(row, placeOf(cm, edit)) ?? edit;
  }
  return edit;
}

interface PastedRow {
  readonly cells: readonly Lines[];
  /** The number that it would have among aligned equations; none where it says that there is none. */
  readonly tag?: TagInfo | undefined;
}

/** Words between the rows are one, too. */
function readRows(latex: string): readonly PastedRow[] {
  const lines = modelNeighbours.readTypedFormula(`\\begin{align}${latex}\\end{align}`, true);
  return lines
    .filter(({ blocks }) => blocks.length > 0)
    .flatMap((line): readonly PastedRow[] => {
      const [grid] = line.blocks;
      if (!blockKinds.isAlign(grid)) {
        const words = modelFactory.createLineFromBlocks(line.blocks.flatMap(toWords));
        return [{ cells: [[words]], tag: { type: "auto" } }];
      }
      const { column, elements, row } = grid as TabularBlock;
      return Array.from({ length: row }, (_, at) => {
        const cells = Array.from(
          { length: column },
          (__, index) => elements[tabularKeys.getKeyFromRowCol(at, index)],
        );
        return { cells: cells.map((cell) => cell?.lines ?? []), tag: cells.at(-1)?.tagInfo };
      });
    });
}

/** Text in a formula; the formulas in it are parts of that. */
function toWords(block: Block): readonly Block[] {
  if (!blockKinds.isTextBlockModel(block)) {
    const { lines } = narrowPlaces.fitMath([modelFactory.createLineFromBlock(block)]);
    return lines.flatMap(({ blocks }) => blocks);
  }
  const textValue = modelFactory.createEditorWithSingleLineBlocks([block]);
  return [{ ...modelFactory.createComposite("\\text"), elements: { textValue } }];
}

/** As with copied cells. */
function fillCells(rows: readonly PastedRow[], column: number, cm: ContainerModel) {
  const elements = rows.flatMap(({ cells }, row) =>
    cells.map((lines, index) => [
      tabularKeys.getKeyFromRowCol(row, index),
      modelFactory.createEditorWith(lines),
    ]),
  );
  const grid = {
    ...modelFactory.createComposite("\\matrix"),
    column,
    elements: Object.fromEntries(elements),
    row: rows.length,
  };
  const lines = [modelFactory.createLineFromBlock(grid)];
  return insertRemoveOps.insertLines(lines, cm, {
    lines,
    isTextMode: false,
    isPureText: false,
    isTabularCellsSelected: true,
    keepsCellFormat: true,
  });
}

/** Whether it is more than the next number. */
const saysNumber = ({ tag }: PastedRow): boolean => tag?.type !== "auto" || !!tag.label;

/** The caret's row gets what was written of its number, as if it was typed. */
const numberRow = ({ tag }: PastedRow, cm: ContainerModel): EditResult | undefined =>
  tag ? environmentSteps.setTag(tag, cm) : environmentSteps.removeNumber(cm);

/** A step of aligned equations belongs under the "=", as one that is typed there. */
export function besideRelation([line, ...others]: Lines, cm: ContainerModel): ContainerModel {
  if (!line || others.length > 0 || cm.isInSelection()) return cm;
  const relation = termEdits.findGivenRelation(line.blocks, cm, false);
  return relation ? termEdits.passGivenRelation(line.blocks, relation) : cm;
}

const isEmpty = (lines: Lines) => lines.every(({ blocks }) => blocks.length === 0);
