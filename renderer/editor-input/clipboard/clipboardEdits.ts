import type { ContainerModel } from "../../editor-view/editor/ContainerModel.ts";
import type { KeyHandledResult } from "../../editor-view/types.ts";
import { insertRemoveOps } from "../../model/edit/insertRemoveOps.ts";
import { pasteAdapter } from "../../model/edit/pasteAdapter.ts";
import { references } from "../../model/numbering/references.ts";
import { blockContents } from "../../model/records/blockContents.ts";
import { blockKinds } from "../../model/records/blockKinds.ts";
import { type CitedSources, citedSources } from "../../model/records/citedSources.ts";
import { collectTargetIds } from "../../model/records/idRenewal.ts";
import { immutableUpdate } from "../../model/records/immutableUpdate.ts";
import { modelFactory } from "../../model/records/modelFactory.ts";
import { modelNeighbours } from "../../model/records/modelNeighbours.ts";
import { modelQueries } from "../../model/records/modelQueries.ts";
import { modelSerializer } from "../../model/records/modelSerializer.ts";
import { theoremRules } from "../../model/records/theoremRules.ts";
import type {
  Block,
  ClipboardEnvelope,
  CompositeBlock,
  CursorRoute,
  EditorModel,
  EditResult,
  LineModel,
  TabularBlock,
  TagInfo,
  TheoremInfo,
} from "../../model/records/types.ts";
import { tabularKeys } from "../../model/tables/tabularKeys.ts";
import { placeOf, toEdit } from "../keys/caretSteps.ts";
import { handleKeyForControlledSelected } from "../keys/controlledBlockKeys.ts";
import { diagramController } from "../keys/diagramController.ts";
import { environmentSteps } from "../keys/environmentSteps.ts";
import { keyHandledResults } from "../keys/keyHandledResults.ts";
import { scriptContent } from "../keys/scriptContent.ts";
import { termEdits } from "../keys/termEdits.ts";
import { blockPlaces } from "./blockPlaces.ts";

const { mapItems, merge } = immutableUpdate;

type Lines = readonly LineModel[];

type PasteOutcome =
  | { readonly status: "error"; readonly message: string }
  | {
      readonly status: "ok" | "info";
      readonly message?: string | undefined;
      readonly model: EditorModel;
      readonly selected: CursorRoute;
      /** The document's definitions, when the pasted theorems brought new ones. */
      readonly theoremInfo?: TheoremInfo | undefined;
      readonly citedSources?: readonly CitedSources[] | undefined;
    };

interface CutOutcome {
  readonly cutLines: Lines;
  readonly model: EditorModel;
  readonly selected: CursorRoute;
}

interface PasteOptions {
  readonly rootSymbolSupports?: readonly string[] | undefined;
  /** The rendered diagram, when one is selected. */
  readonly selectedDg?: unknown;
  /** The text comes from the last cut, and for the first time. */
  readonly isCut?: boolean;
  /** Whose parts the text can refer to. */
  readonly documents?: readonly EditorModel[];
}

const foreignReferences =
  "This document lacks what some references are to. They keep the text that they had.";

/** What pasting, cutting and replacing make of the document; nothing here applies it. */
export const clipboardEdits = { pasteAction, pasteRows, cutAction, copyAction, replaceSearch };

/** Nothing when nothing may be pasted here. */
function pasteAction(
  text: string,
  cm: ContainerModel,
  options: PasteOptions = {},
): PasteOutcome | undefined {
  const { documents = [cm.model], isCut, rootSymbolSupports, selectedDg } = options;
  const parsed = parse(text, cm);
  const envelope = parsed && { ...parsed, lines: joinReferences(parsed.lines, documents) };
  if (!envelope) return { status: "error", message: "Could not parse pasted data" };
  if (cm.isInsideDiagram() && holdsBlock(envelope.lines, blockKinds.isDiagramBlock)) {
    return { status: "error", message: "Could not insert Diagram inside Diagram" };
  }
  const holdsTheorem = envelope.lines.some(({ blocks }) => blocks.some(blockKinds.isTheorem));
  const beside = holdsTheorem && blockPlaces.besideTheorem(cm);
  if (beside) return pasteAction(text, beside, options);
  const { lines, status, message } = pasteAdapter.process(envelope, cm, { rootSymbolSupports });
  const [block] = envelope.lines.flatMap(({ blocks }) => blocks);
  const place = block && isEmpty(lines) ? blockPlaces.find(cm, block.text) : cm;
  if (place && place !== cm) {
    const outcome = pasteAction(text, place, options);
    if (!outcome || outcome.status === "error") return outcome;
    return { ...outcome, status: "info", message: blockPlaces.movedMessage };
  }
  if (lines.length === 0 || (cm.isOneLine() && lines.length > 1)) return undefined;

  const theorems = envelope.theoremInfo
    ? theoremRules.merge(
        cm.model.theoremInfo,
        envelope.theoremInfo,
        theoremRules.findUsed(cm.model),
      )
    : undefined;
  const adapted = theorems ? theoremRules.modifyLinesWithMergeMod(lines, theorems) : lines;
  const edit = blockPlaces.insertLines(adapted, besideRelation(adapted, cm), {
    ...envelope,
    // What stood behind selected lines has joined the first of them, and lost its format.
    ownsRest: isCut || insertRemoveOps.getSelectionData(cm).length > 1,
    dgInstance: selectedDg,
  });
  if (!edit) return undefined;
  const theoremInfo = theorems?.info;
  const { editorSelected: selected } = edit;
  const editorModel = renewEmptied(citedSources.renamePastedLists(edit.editorModel, adapted));
  const model = theoremInfo ? { ...editorModel, theoremInfo } : editorModel;
  const outcome = { model, selected, theoremInfo, citedSources: envelope.citedSources };
  return message === undefined && holdsBlock(adapted, hasCopiedText)
    ? { ...outcome, status: "info", message: foreignReferences }
    : { ...outcome, status, message };
}

/** LaTeX with "&" and "\\\\" that comes into a grid goes on in its cells and rows, as if it was typed. Only
 * selected cells, and those from an empty one of a matrix on, are filled as with copied ones. */
function pasteRows(latex: string, cm: ContainerModel): EditResult | undefined {
  const isInGrid = cm.isAtTabularCell() || cm.isTabularCellsSelected();
  if (!cm.isMathModeSelected() || !isInGrid) return undefined;
  const [line] = modelNeighbours.readTypedFormula(`\\begin{matrix}${latex}\\end{matrix}`);
  const [grid, ...others] = line?.blocks ?? [];
  const isGrid = grid && others.length === 0 && blockKinds.isTabularCompositeBlock(grid);
  if (!isGrid) return undefined;
  const { column, elements, row } = grid as TabularBlock;
  const tags = cm.isTabularCellsSelected() ? [] : readRowTags(latex);
  const isPart = row * column < 2;
  if (isPart && !tags.some(saysNumber)) return undefined;
  const removal =
    cm.isInSelection() && !cm.isTabularCellsSelected()
      ? insertRemoveOps.removeSelection(cm)
      : undefined;
  if (removal) return pasteRows(latex, placeOf(cm, removal));
  const isAtRowEnd = environmentSteps.isAtRowEnd(cm);
  if (cm.isTabularCellsSelected() || (!isAtRowEnd && isInEmptyCellOfMatrix(cm))) {
    const lines = [modelFactory.createLineFromBlock(grid)];
    return insertRemoveOps.insertLines(lines, cm, {
      lines,
      isTextMode: false,
      isPureText: false,
      isTabularCellsSelected: true,
      keepsCellFormat: true,
    });
  }
  const above = isAtRowEnd || isPart ? undefined : environmentSteps.beginRowAbove(cm);
  const takesRest = !isAtRowEnd && !above;
  let edit = above ?? toEdit(cm);
  for (let at = 0; at < row; at += 1) {
    if (at > 0) edit = environmentSteps.enterNextRow(placeOf(cm, edit), takesRest) ?? edit;
    const cells = Array.from(
      { length: column },
      (_, index) => elements[tabularKeys.getKeyFromRowCol(at, index)]?.lines ?? [],
    );
    const last = cells.findLastIndex((lines) => !isEmpty(lines));
    for (const [index, lines] of cells.slice(0, last + 1).entries()) {
      if (index > 0) edit = environmentSteps.enterNextCell(placeOf(cm, edit)) ?? edit;
      const place = besideRelation(lines, placeOf(cm, edit));
      if (!isEmpty(lines)) edit = insertRemoveOps.insertLines(lines, place) ?? edit;
    }
    if (at in tags) edit = numberRow(tags[at], placeOf(cm, edit)) ?? edit;
  }
  return edit;
}

/** The numbers that the rows would have as aligned equations; none where it says that there is none. */
function readRowTags(latex: string): readonly (TagInfo | undefined)[] {
  const [line] = modelNeighbours.readTypedFormula(`\\begin{align}${latex}\\end{align}`, true);
  const [grid, ...others] = line?.blocks ?? [];
  if (!blockKinds.isAlign(grid) || others.length > 0) return [];
  const { column, elements, row } = grid as TabularBlock;
  return Array.from(
    { length: row },
    (_, at) => elements[tabularKeys.getKeyFromRowCol(at, column - 1)]?.tagInfo,
  );
}

/** Whether it is more than the next number. */
const saysNumber = (tag: TagInfo | undefined): boolean => tag?.type !== "auto" || !!tag.label;

/** The caret's row gets what was written of its number, as if it was typed. */
function numberRow(tag: TagInfo | undefined, cm: ContainerModel): EditResult | undefined {
  if (!saysNumber(tag)) return undefined;
  return tag ? environmentSteps.setTag(tag, cm) : environmentSteps.removeNumber(cm);
}

const isInEmptyCellOfMatrix = (cm: ContainerModel): boolean =>
  cm.getStyleCascadeContext().at(-1)?.text === "\\matrix" && scriptContent.isEmpty(cm);

/** A step of aligned equations belongs under the "=", as one that is typed there. */
function besideRelation([line, ...others]: Lines, cm: ContainerModel): ContainerModel {
  if (!line || others.length > 0 || cm.isInSelection()) return cm;
  const relation = termEdits.findGivenRelation(line.blocks, cm, false);
  return relation ? termEdits.passGivenRelation(line.blocks, relation) : cm;
}

/** Those whose targets are here follow them again. */
function joinReferences(lines: Lines, documents: readonly EditorModel[]): Lines {
  if (!holdsBlock(lines, hasCopiedText)) return lines;
  const ids = collectTargetIds([documents, lines]);
  return blockContents.mapBlocks({ lines }, (block) => {
    if (!hasCopiedText(block) || !ids.has(references.getTarget(block))) return block;
    const { copiedText: _former, ...others } = block as CompositeBlock;
    return others;
  }).lines;
}

const hasCopiedText = (block: Block): boolean => "copiedText" in block;

const isEmpty = (lines: Lines) => lines.every(({ blocks }) => blocks.length === 0);

function parse(text: string, cm: ContainerModel): ClipboardEnvelope | undefined {
  let used: ReadonlySet<unknown> | undefined;
  const isFree = (id: unknown) => {
    used ??= collectTargetIds(readSurroundings(cm));
    return !used.has(id);
  };
  try {
    const isText = cm.isTextModeSelected();
    const envelope = modelSerializer.fromPasteText(text, isText, !cm.disableAutoAlignRTL, isFree);
    // Typed into a formula by mistake, they are cut to be text again.
    return isText && areWords(envelope) ? { ...envelope, isTextMode: true } : envelope;
  } catch (error) {
    console.warn("Pasted data: ", error);
    return undefined;
  }
}

/** The document without what the pasted lines replace. Emptied headings don't count: references follow
 * their words. */
function readSurroundings(cm: ContainerModel): EditorModel {
  // Copied cells may leave some of the selected ones.
  const edit = cm.isTabularCellsSelected() ? undefined : insertRemoveOps.removeSelection(cm);
  const model = edit?.editorModel ?? cm.model;
  return { ...model, lines: model.lines.filter((line) => !isEmptyHeading(line)) };
}

/** An emptied heading gives its id to the one that has its words. */
function renewEmptied(model: EditorModel): EditorModel {
  const ids = new Set(model.lines.flatMap((line) => (isEmptyHeading(line) ? [] : line.id)));
  const lines = mapItems(model.lines, (line) => {
    if (!isEmptyHeading(line)) return line;
    const isTaken = ids.has(line.id);
    ids.add(line.id);
    return isTaken ? { ...line, id: modelFactory.createEmptyLine().id } : line;
  });
  return merge(model, { lines });
}

const isEmptyHeading = ({ blocks, style }: LineModel): boolean =>
  blocks.length === 0 && style?.listType === "section";

function areWords({ isTextMode, lines }: ClipboardEnvelope): boolean {
  const blocks = lines.flatMap((line) => line.blocks);
  if (isTextMode || !blocks.every(blockKinds.isTextBlockModel)) return false;
  const text = blocks.map((block) => block.text).join("");
  const words = text.match(/\p{L}{2,}/gu) ?? [];
  // "ab cd" may be products, and "sin x" is none of a sentence.
  return /^[\p{L}\p{M}\s.,;:!?'’-]+$/u.test(text) && words.length > 1 && words.some(isLong);
}

const isLong = (word: string) => word.length > 2;

function holdsBlock(lines: Lines, isMeant: (block: Block) => boolean): boolean {
  let isFound = false;
  blockContents.visitBlocks({ lines }, (block) => {
    isFound ||= isMeant(block);
  });
  return isFound;
}

/** The shapes selected in a diagram, the block that is selected as a whole, or the selection. */
function copyAction(cm: ContainerModel): Lines {
  if (cm.isDiagramSelected) return insertRemoveOps.extractDiagramSelected(cm);
  const { selectedBlockModel: block } = cm;
  return cm.isBlockSelected() && block
    ? [modelFactory.createLineFromBlock(block)]
    : insertRemoveOps.getSelectionData(cm);
}

/** @param deleteInDiagram what the Delete key does to the selected diagram */
function cutAction(
  cm: ContainerModel,
  deleteInDiagram: () => KeyHandledResult | undefined,
): CutOutcome | undefined {
  const { selectedBlockModel: block } = cm;
  const isWhole = cm.isDiagramSelected && block && diagramController.isWhole(cm);
  const cutLines = isWhole ? [modelFactory.createLineFromBlock(block)] : copyAction(cm);
  if (cutLines.length === 0) return undefined;
  if (cm.isCursorControlled) {
    const inDiagram = cm.isDiagramSelected && !isWhole ? deleteInDiagram() : undefined;
    const removal = inDiagram ?? handleKeyForControlledSelected(cm, "delete");
    const { model, selected } = removal?.editorChangeInfo ?? {};
    return model && selected ? { cutLines, model, selected } : undefined;
  }
  const edit = insertRemoveOps.removeSelection(cm);
  return edit && { cutLines, model: edit.editorModel, selected: edit.editorSelected };
}

/** A text takes the style of the one it replaces. The search box keeps the focus, so that the next
 * press of its button goes on replacing. */
function replaceSearch(
  model: EditorModel,
  isPlainText: boolean,
  fromRoute: CursorRoute,
  toRoute: CursorRoute,
  replacement: string | readonly Block[],
): KeyHandledResult {
  const blocks =
    typeof replacement === "string"
      ? createTextLike(modelQueries.getSelectedBlockFromRoot(model, fromRoute), replacement)
      : modelSerializer.cloneBlocks(replacement);
  const range = {
    model,
    cursorSelected: fromRoute,
    extendedCursorSelected: toRoute,
    isInSelection: () => true,
  };
  const line = modelFactory.createLineFromBlocks(blocks);
  const edit = insertRemoveOps.replaceLines(range, isPlainText, [line]);
  return { ...keyHandledResults.toKeyHandledResult(edit), changeInfo: { focusAcquired: true } };
}

/** No text leaves no block. */
function createTextLike(replaced: Block | undefined, text: string): readonly Block[] {
  const style = blockKinds.isTextBlockModel(replaced) ? replaced.style : undefined;
  return text ? [modelFactory.createTextBlock(text, style && { style })] : [];
}
