/*
 * Works out the document that follows from a paste, a cut or a search replacement, as a new model
 * with a new caret route, and the lines that a copy takes. A paste parses the text against the ids
 * that the document would keep, joins references to their targets, fits the lines to the caret's
 * place, inserts them and then sorts out ids that emptied headings and equation rows still share
 * with pasted ones. If the place refuses the content, the paste starts again with the caret
 * elsewhere. A cut takes what a copy would, except that a wholly selected diagram goes as one
 * block, and then finds the model without it.
 */
import type { ContainerModel } from "../../editor-view/editor/ContainerModel.ts";
import type { KeyHandledResult } from "../../editor-view/types.ts";
import { insertRemoveOps } from "../../model/edit/insertRemoveOps.ts";
import { pasteAdapter } from "../../model/edit/pasteAdapter.ts";
import { references } from "../../model/numbering/references.ts";
import { blockContents } from "../../model/records/blockContents.ts";
import { blockKinds } from "../../model/records/blockKinds.ts";
import { type CitedSources, citedSources } from "../../model/records/citedSources.ts";
import { idGenerator } from "../../model/records/idGenerator.ts";
import { collectTargets, type IsFree } from "../../model/records/idRenewal.ts";
import { immutableUpdate } from "../../model/records/immutableUpdate.ts";
import { modelFactory } from "../../model/records/modelFactory.ts";
import { modelQueries } from "../../model/records/modelQueries.ts";
import { modelSerializer } from "../../model/records/modelSerializer.ts";
import { tagInfoVisibility } from "../../model/records/tagInfoVisibility.ts";
import { theoremRules } from "../../model/records/theoremRules.ts";
import type {
  Block,
  ClipboardEnvelope,
  CompositeBlock,
  CursorRoute,
  EditorModel,
  LineModel,
  TabularBlock,
  TagInfo,
  TheoremInfo,
} from "../../model/records/types.ts";
import { tableCells } from "../../model/tables/tableCells.ts";
import { handleKeyForControlledSelected } from "../keys/controlledBlockKeys.ts";
import { diagramController } from "../keys/diagramController.ts";
import { keyHandledResults } from "../keys/keyHandledResults.ts";
import { blockPlaces } from "./blockPlaces.ts";
import { besideRelation } from "./pasteRows.ts";

const { mapItems, merge } = immutableUpdate;

type Lines = readonly LineModel[];

/**
 * Check the status before the rest: an error carries only its message, while "info" is a paste
 * that worked and has something to tell.
 */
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

/**
 * The lines are for the clipboard, and the model is the document after they have left it.
 */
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
export const clipboardEdits = { pasteAction, cutAction, copyAction, replaceSearch };

/** Nothing when nothing may be pasted here. */
function pasteAction(
  text: string,
  cm: ContainerModel,
  options: PasteOptions = {},
): PasteOutcome | undefined {
  // Without a list of documents, only the edited model and the pasted lines themselves can offer
  // targets for references.
  const { documents = [cm.model], isCut, rootSymbolSupports, selectedDg } = options;
  const parsed = parse(text, cm);
  const envelope = parsed && { ...parsed, lines: joinReferences(parsed.lines, documents) };
  if (!envelope) return { status: "error", message: "Could not parse pasted data" };
  if (cm.isInsideDiagram() && holdsBlock(envelope.lines, blockKinds.isDiagramBlock)) {
    return { status: "error", message: "Could not insert Diagram inside Diagram" };
  }
  // Looks only at the blocks that stand directly in the pasted lines, not at theorems deeper
  // inside other blocks.
  const holdsTheorem = envelope.lines.some(({ blocks }) => blocks.some(blockKinds.isTheorem));
  const beside = holdsTheorem && blockPlaces.besideTheorem(cm);
  // Starts over from the text, because both parsing and adapting depend on the caret state that
  // they are given.
  if (beside) return pasteAction(text, beside, options);
  const { lines, status, message } = pasteAdapter.process(envelope, cm, { rootSymbolSupports });
  const [block] = envelope.lines.flatMap(({ blocks }) => blocks);
  // When adapting left no block at all, the first pasted block alone decides which other place is
  // looked for.
  const place = block && isEmpty(lines) ? blockPlaces.find(cm, block.text) : cm;
  // The search returns the very same state when the caret's place already accepts the block.
  // Comparing by identity therefore keeps the paste from calling itself again with nothing
  // changed.
  if (place && place !== cm) {
    const outcome = pasteAction(text, place, options);
    if (!outcome || outcome.status === "error") return outcome;
    return { ...outcome, status: "info", message: blockPlaces.movedMessage };
  }
  // An editor of one line takes exactly one line. Several lines are refused as a whole, not joined
  // or shortened.
  if (lines.length === 0 || (cm.isOneLine() && lines.length > 1)) return undefined;

  // Definitions that came with the text are merged into those of the document, which also passes
  // on which ones it uses. Text without definitions leaves the lines as they are.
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
  const pasted = citedSources.renamePastedLists(edit.editorModel, adapted);
  // Has to follow the insertion, since only the finished document shows which emptied headings and
  // rows share an id with pasted content.
  const editorModel = renewEmptiedRows(renewEmptied(pasted), envelope.ownIds);
  const model = theoremInfo ? { ...editorModel, theoremInfo } : editorModel;
  const outcome = { model, selected, theoremInfo, citedSources: envelope.citedSources };
  // A message from the adapter goes first. The note about references appears only when there is
  // none and some inserted block still carries its copied text.
  return message === undefined && holdsBlock(adapted, hasCopiedText)
    ? { ...outcome, status: "info", message: foreignReferences }
    : { ...outcome, status, message };
}

/** Those whose targets are here follow them again. */
function joinReferences(lines: Lines, documents: readonly EditorModel[]): Lines {
  // Spares the collecting of targets when no reference carries copied text.
  if (!holdsBlock(lines, hasCopiedText)) return lines;
  // The pasted lines count as well, so a reference that was copied together with its target is
  // joined to it again.
  const { ids } = collectTargets([documents, lines]);
  return blockContents.mapBlocks({ lines }, (block) => {
    if (!hasCopiedText(block) || !ids.has(references.getTarget(block))) return block;
    // The key has to go entirely, because the test for copied text asks whether it exists and not
    // what it holds.
    const { copiedText: _former, ...others } = block as CompositeBlock;
    return others;
  }).lines;
}

const hasCopiedText = (block: Block): boolean => "copiedText" in block;

/**
 * Also true for an empty list of lines.
 */
const isEmpty = (lines: Lines) => lines.every(({ blocks }) => blocks.length === 0);

function parse(text: string, cm: ContainerModel): ClipboardEnvelope | undefined {
  // Filled at the first question about an id and kept for the later ones, so the surroundings are
  // collected at most once per parse.
  let used: ReturnType<typeof collectTargets> | undefined;
  const ownIds = new Set<unknown>();
  // Answers whether a pasted name may stay. Free names of the kind "ids" are noted on the way, and
  // the renewal of emptied rows later runs only if there are some.
  const isFree: IsFree = (name, kind) => {
    used ??= collectTargets(readSurroundings(cm));
    const isTaken = used[kind].has(name);
    if (!isTaken && kind === "ids") ownIds.add(name);
    return !isTaken;
  };
  try {
    const isText = cm.isTextModeSelected();
    const read = modelSerializer.fromPasteText(text, isText, !cm.disableAutoAlignRTL, isFree);
    const envelope = { ...read, ownIds };
    // Typed into a formula by mistake, they are cut to be text again.
    return isText && areWords(envelope) ? { ...envelope, isTextMode: true } : envelope;
  } catch (error) {
    console.warn("Pasted data: ", error);
    return undefined;
  }
}

/** The document without what the pasted lines replace. Emptied headings and rows of equations don't count:
 * references follow their words. */
function readSurroundings(cm: ContainerModel): EditorModel {
  // Copied cells may leave some of the selected ones.
  const edit = cm.isTabularCellsSelected() ? undefined : insertRemoveOps.removeSelection(cm);
  // With table cells selected, or when no removal comes about, the whole document counts as
  // surroundings.
  const model = edit?.editorModel ?? cm.model;
  const lines = model.lines.filter((line) => !isEmptyHeading(line));
  // Taking the tags from emptied rows makes their ids count as free, so pasted rows can keep them.
  return changeEmptiedNumbers({ ...model, lines }, () => undefined);
}

/** An emptied heading gives its id to the one that has its words. */
function renewEmptied(model: EditorModel): EditorModel {
  // Starts with the ids of all lines except emptied headings, so a heading that has words wins
  // wherever it stands.
  const ids = new Set(model.lines.flatMap((line) => (isEmptyHeading(line) ? [] : line.id)));
  const lines = mapItems(model.lines, (line) => {
    if (!isEmptyHeading(line)) return line;
    // If two emptied headings share an id that no other line has, the first keeps it, and the
    // second finds it taken and gets a new one without a label.
    const isTaken = ids.has(line.id);
    ids.add(line.id);
    return isTaken ? { ...line, id: modelFactory.createEmptyLine().id, label: undefined } : line;
  });
  return merge(model, { lines });
}

/** An emptied row of equations has given its number to the one that has its words. */
function renewEmptiedRows(model: EditorModel, ownIds: ReadonlySet<unknown> = new Set()) {
  // No pasted id was kept, so there is nothing that an emptied row would have to give way to.
  if (ownIds.size === 0) return model;
  // Collected with the emptied rows left out, so these are the ids that the rest of the model
  // holds.
  const { ids: taken } = collectTargets(changeEmptiedNumbers(model, () => undefined));
  return changeEmptiedNumbers(model, (tag) => {
    const { group, tagId, type } = tag;
    // The first emptied row with an id that is still free keeps it, and adding it here makes a
    // later emptied row with the same id change.
    if (!taken.has(tagId)) {
      taken.add(tagId);
      return tag;
    }
    // A row without a number stays so, and any other type becomes "auto". Besides the type and the
    // new id, only the group is carried over.
    const next = { type: type === "none" ? type : "auto", tagId: idGenerator.nextTagId() };
    return group ? { ...next, group } : next;
  });
}

/**
 * Offers the tag of each emptied row in align and gather blocks to the callback, which returns the
 * same tag to keep it, another to replace it, or undefined to take it away.
 */
function changeEmptiedNumbers(
  model: EditorModel,
  change: (tag: TagInfo) => TagInfo | undefined,
): EditorModel {
  return blockContents.mapBlocks(model, (block) => {
    if (!blockKinds.isAlign(block) && !blockKinds.isGather(block)) return block;
    const grid = block as TabularBlock;
    return tableCells.mapCells(grid, (cell, { row }) => {
      const tag =
        cell.tagInfo && tableCells.isEmptyRow(grid, row) ? change(cell.tagInfo) : cell.tagInfo;
      // Returning the same cell when its tag hasn't changed avoids a needless copy.
      return tag === cell.tagInfo ? cell : tagInfoVisibility.setTagInfo(cell, tag);
    });
  });
}

const isEmptyHeading = ({ blocks, style }: LineModel): boolean =>
  blocks.length === 0 && style?.listType === "section";

/**
 * Tells a sentence from a product of variables. "Hello world" passes with two words, one of them
 * longer than two letters. "ab cd" fails because both are short, "sin x" because x is too short to
 * count as a word, and "see 12" because digits aren't allowed.
 */
function areWords({ isTextMode, lines }: ClipboardEnvelope): boolean {
  const blocks = lines.flatMap((line) => line.blocks);
  if (isTextMode || !blocks.every(blockKinds.isTextBlockModel)) return false;
  const text = blocks.map((block) => block.text).join("");
  const words = text.match(/\p{L}{2,}/gu) ?? [];
  // "ab cd" may be products, and "sin x" is none of a sentence.
  return /^[\p{L}\p{M}\s.,;:!?'’-]+$/u.test(text) && words.length > 1 && words.some(isLong);
}

const isLong = (word: string) => word.length > 2;

/**
 * Visiting goes on after a hit, but the test isn't called again once a block was found.
 */
function holdsBlock(lines: Lines, isMeant: (block: Block) => boolean): boolean {
  let isFound = false;
  blockContents.visitBlocks({ lines }, (block) => {
    isFound ||= isMeant(block);
  });
  return isFound;
}

/** The shapes selected in a diagram, the block that is selected as a whole, or the selection. */
function copyAction(cm: ContainerModel): Lines {
  // Has to come before the test for a selected block, or the whole diagram would be copied in
  // place of its selected shapes.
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
  // A diagram that is selected whole is cut as a block, so it is also removed by the general
  // Delete handling and not shape by shape.
  const isWhole = cm.isDiagramSelected && block && diagramController.isWhole(cm);
  const cutLines = isWhole ? [modelFactory.createLineFromBlock(block)] : copyAction(cm);
  if (cutLines.length === 0) return undefined;
  if (cm.isCursorControlled) {
    const inDiagram = cm.isDiagramSelected && !isWhole ? deleteInDiagram() : undefined;
    const removal = inDiagram ?? handleKeyForControlledSelected(cm, "delete");
    // Without both a new model and a caret the cut fails as a whole, so no lines are handed out
    // that are still in the document.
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
  // Gives the replacement the few members of a container state that it needs, with the two routes
  // as the ends of a selection.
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
  // The style comes from the block at the start of the found range. If that is no text block, the
  // new text gets no style.
  const style = blockKinds.isTextBlockModel(replaced) ? replaced.style : undefined;
  return text ? [modelFactory.createTextBlock(text, style && { style })] : [];
}
