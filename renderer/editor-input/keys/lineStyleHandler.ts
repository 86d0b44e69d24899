import type { ContainerModel } from "../../editor-view/editor/ContainerModel.ts";
import type { KeyHandledResult } from "../../editor-view/types.ts";
import { editorVisitor } from "../../model/edit/editorVisitor.ts";
import { lineOps } from "../../model/edit/lineOps.ts";
import type { SelectionRange } from "../../model/edit/SelectionRange.ts";
import { beginLineBelow } from "../../model/edit/writingLine.ts";
import { endsProof } from "../../model/edit/writtenEnd.ts";
import { findOpenLevels, getShownLine } from "../../model/numbering/getShownLine.ts";
import { blockContents } from "../../model/records/blockContents.ts";
import { blockKinds } from "../../model/records/blockKinds.ts";
import { immutableUpdate } from "../../model/records/immutableUpdate.ts";
import { modelFactory } from "../../model/records/modelFactory.ts";
import { modelNeighbours } from "../../model/records/modelNeighbours.ts";
import { modelQueries } from "../../model/records/modelQueries.ts";
import type {
  CursorRoute,
  EditorModel,
  EditResult,
  LineAlign,
  LineModel,
  LineStyle,
  ListType,
  TextDirection,
} from "../../model/records/types.ts";
import { blockStyles } from "../../model/styles/blockStyles.ts";
import { listBullets } from "../../model/styles/listBullets.ts";
import { tableOps } from "../../model/tables/tableOps.ts";
import { stepOutMover } from "../arrows/stepOutMover.ts";
import { keyHandledResults } from "./keyHandledResults.ts";
import { proofEnds } from "./proofEnds.ts";
import { relatedListLines } from "./relatedListLines.ts";

const { mapItems, merge } = immutableUpdate;

/** `above` are the lines before it, as they have become. */
type LineChange = (line: LineModel, above: readonly LineModel[]) => LineModel;

/** The selected lines, also an empty one that the selection ends in, also the rest of their items, or
 * of their lists. */
type Extent = "selected" | "to the empty end" | "whole items" | "whole lists";

interface LineRange {
  readonly from: number;
  readonly to: number;
}

/** Formats whole lines: lists, sections, indent, alignment. The selection stays where it is. */
export const lineStyleHandler = {
  callSetStyleForSelectedBullets,

  setLineStyle<K extends keyof LineStyle>(
    cm: ContainerModel,
    name: K,
    value: LineStyle[K],
  ): KeyHandledResult {
    if (name === "listType") {
      return lineStyleHandler.handleSetLineListType(cm, value as ListType | undefined, false);
    }
    const change: LineChange = (line) => {
      if (name === "align" || name === "lineHeightEm") return styleTexts(line, name, value);
      return name === "textDirection"
        ? blockStyles.setTextDirection(line, value as TextDirection | undefined)
        : blockStyles.setLineStyle(line, name, value);
    };
    if (cm.isTabularCellsSelected()) return changeLinesOfCells(cm, change);
    const isAligned = name === "align" || name === "textDirection";
    return callSetStyleForLines(cm, change, isAligned ? "to the empty end" : "selected");
  },

  /** Markers for each level belong to a whole list; the user's default to the selected lines. */
  handleSetLineListType(
    cm: ContainerModel,
    listType: ListType | undefined,
    isUserDefault: boolean,
  ): KeyHandledResult {
    if (cm.isTabularCellsSelected()) return keyHandledResults.emptyResult();
    const change: LineChange = (line, above) =>
      blockStyles.setListType(
        line,
        isUserDefault && listType ? findListType(listType, line, above) : listType,
        false,
      );
    const isMarkerList = Array.isArray(listType);
    if (cm.isListBulletSelected() && !isMarkerList) {
      return callSetStyleForSelectedBullets(cm, change);
    }
    return callSetStyleForLines(
      cm,
      change,
      isMarkerList && !isUserDefault ? "whole lists" : "selected",
    );
  },

  /** The keyboard's command: where all lines are such items they become plain text again. */
  toggleListType(cm: ContainerModel, listType: ListType): KeyHandledResult {
    const isSet = isSetInAllLines(cm, (line, above) =>
      [listType, findListType(listType, line, above)].some(
        (type) => String(line.style?.listType) === String(type),
      ),
    );
    return callSetStyleForLines(cm, (line, above) =>
      blockStyles.setListType(line, isSet ? undefined : findListType(listType, line, above), true),
    );
  },

  /** Makes headings of a level, counted from 1, or plain text where all lines are such. */
  handleSectionAction(cm: ContainerModel, level: number): KeyHandledResult {
    // Headings stand in the document's own lines only.
    if (!cm.isRootLineSelected() || cm.isTabularCellsSelected()) {
      return keyHandledResults.emptyResult();
    }
    const isSet = isSetInAllLines(
      cm,
      ({ style }) => style?.listType === "section" && (style.indentIndex ?? 0) === level - 1,
    );
    const [listType, indent] = isSet ? [undefined, 0] : (["section", level - 1] as const);
    return callSetStyleForLines(cm, (line) =>
      setIndent(blockStyles.setListType(line, listType, true), indent),
    );
  },

  /** A box before each selected line that has none. The caret goes behind the last one. */
  addCheckboxes(cm: ContainerModel): KeyHandledResult {
    const edit = editorVisitor.handleEditor(
      cm,
      ({ editorModel, editorSelected, selection }) => {
        const range = findSelectedLines(editorModel.lines, editorSelected, selection);
        const checklist = setStyleForLinesForEditor(editorModel, range, addCheckbox);
        const lineIndex = range.to;
        const charIndex = modelQueries.getTotalChar(checklist.lines[lineIndex]?.blocks ?? []);
        return { editorModel: checklist, editorSelected: { lineIndex, charIndex } };
      },
      false,
    );
    return keyHandledResults.toKeyHandledResult(edit);
  },

  /** Without marker a line still belongs to its list. */
  skipListType: (cm: ContainerModel): KeyHandledResult =>
    callSetStyleForLines(cm, (line) => blockStyles.setLineStyle(line, "listTypeSkip", true)),

  removeListType(cm: ContainerModel): KeyHandledResult {
    const change: LineChange = (line) => blockStyles.setListType(line, undefined, true);
    return cm.isListBulletSelected()
      ? callSetStyleForSelectedBullets(cm, change, true)
      : callSetStyleForLines(cm, change);
  },

  /** Sets the marker that the selected items have at their level; "Skip" leaves them without. */
  setBulletLine(cm: ContainerModel, bullet: string): KeyHandledResult {
    const change: LineChange = (line) => {
      if (bullet === "Skip") return blockStyles.setLineStyle(line, "listTypeSkip", true);
      const isNumber = listBullets.isOrderListType([bullet], 0);
      const item = isItem(line)
        ? line
        : blockStyles.setListType(line, isNumber ? "order" : "unorder", true);
      const [markers, level] = [getMarkers(item), getIndent(item)];
      const isSet = markers[level] === bullet;
      const listType = isSet
        ? item.style?.listType
        : immutableUpdate.setIndex(markers, level, bullet);
      return blockStyles.setListType(item, listType, true);
    };
    return cm.isListBulletSelected()
      ? callSetStyleForSelectedBullets(cm, change)
      : callSetStyleForLines(cm, change);
  },

  /** Numbering starts anew at the first selected line; without index it goes on. */
  setListItemResetIndex(cm: ContainerModel, index: number | undefined): KeyHandledResult {
    const edit = editorVisitor.handleEditor(
      cm,
      ({ editorModel, editorSelected, selection }) => {
        const { from } = findSelectedLines(editorModel.lines, editorSelected, selection);
        const change: LineChange = (line) =>
          blockStyles.setLineStyle(line, "listItemResetIndex", index);
        return {
          editorModel: setStyleForLinesForEditor(editorModel, { from, to: from }, change),
          editorSelected,
        };
      },
      false,
    );
    return toResult(cm, edit?.editorModel);
  },

  /** Raised text flows in the line around it, which is the one to align. */
  changeLineAlignment(cm: ContainerModel, align: LineAlign): KeyHandledResult {
    const place = cm.isAtSubSuperScript() ? stepOutMover.move(cm) : cm;
    return lineStyleHandler.setLineStyle(place, "align", align);
  },

  indentLine: (cm: ContainerModel): KeyHandledResult => moveIndent(cm, 1),
  outdentLine: (cm: ContainerModel): KeyHandledResult => moveIndent(cm, -1),
  /** An item goes one level up, and from the highest out of its list. A heading ends. */
  outdentOrRemoveListType: (cm: ContainerModel): KeyHandledResult =>
    callSetStyleForLines(cm, (line) => {
      const indent = blockStyles.isItem(line) ? getIndent(line) : 0;
      return indent > 0 ? setIndent(line, indent - 1) : blockStyles.setListType(line, null, true);
    }),
};

function addCheckbox(line: LineModel): LineModel {
  const [first] = line.blocks;
  if (!first || isAlone(line) || blockKinds.isCheckbox(first)) return line;
  return { ...line, blocks: [modelNeighbours.getModelByName("\\checkbox"), ...line.blocks] };
}

/** The text of theorems, boxes and the like goes with that around them, but cells are aligned by
 * themselves. Only text can be justified: tables and pictures keep their place. */
function styleTexts<K extends keyof LineStyle>(
  line: LineModel,
  name: K,
  value: LineStyle[K],
): LineModel {
  if (value === "justify" && modelQueries.isRowOfFigures(line)) return line;
  const blocks = mapItems(line.blocks, (block) =>
    blockKinds.holdsText(block) && !(name === "align" && blockKinds.isTable(block))
      ? blockContents.map(block, (editor) => ({
          ...editor,
          lines: mapItems(editor.lines, (inner) => styleTexts(inner, name, value)),
        }))
      : block,
  );
  return blockStyles.setLineStyle(merge(line, { blocks }), name, value);
}

/** What is asked for below a list of its kind goes on with that, also past formulas and pictures. */
function findListType(listType: ListType, line: LineModel, above: readonly LineModel[]): ListType {
  const level = getIndent(line);
  const isNumbered = (type: ListType) => listBullets.isOrderListType(type, level);
  const end = above.findLastIndex((other) => !isItem(other) && !isAlone(other));
  const item = above.slice(end + 1).findLast((other) => isItem(other) && getIndent(other) <= level);
  const type = item?.style?.listType;
  return type && isNumbered(type) === isNumbered(listType) ? type : listType;
}

/** Whether the selected lines are all like that. Blocks among words are no items of their own. */
function isSetInAllLines(
  cm: ContainerModel,
  isSet: (line: LineModel, above: readonly LineModel[]) => boolean,
): boolean {
  let areSet = false;
  editorVisitor.handleEditor(
    cm,
    ({ editorModel: { lines }, editorSelected, selection }) => {
      const { from, to } = findSelectedLines(lines, editorSelected, selection);
      const selected = lines.slice(from, to + 1);
      const areBlocks = selected.every(isAlone);
      areSet = selected.every(
        (line, index) =>
          (isAlone(line) && !areBlocks) ||
          isSet(getShownLine(lines, from + index), lines.slice(0, from + index)),
      );
      return undefined;
    },
    false,
  );
  return areSet;
}

function findSelectedLines(
  lines: readonly LineModel[],
  { lineIndex }: CursorRoute,
  selection: SelectionRange | undefined,
  extent: Extent = "selected",
): LineRange {
  if (!selection) return { from: lineIndex, to: lineIndex };
  const { fromLineIndex: from, toLineIndex: to } = selection.withoutOuterBreaks(lines);
  // Who aligns a text goes on writing like that behind it. An empty line becomes an item or a heading
  // only where nothing else is selected, but one that is an item goes along with its list.
  const end = selection.toLineIndex;
  const last = lines[end];
  const isEmpty = (line: LineModel | undefined) => line?.blocks.length === 0;
  const isMeant =
    isEmpty(last) &&
    (extent === "to the empty end" ||
      last?.style?.listType !== undefined ||
      lines.slice(from, end).every(isEmpty));
  return { from, to: isMeant ? end : to };
}

/** Changes the selected lines, or the caret's, and what the change reaches beyond them. */
function callSetStyleForLines(
  cm: ContainerModel,
  change: LineChange,
  extent: Extent = "selected",
): KeyHandledResult {
  const begun = beginOwnLine(cm, change);
  const edit = editorVisitor.handleEditor(
    begun ? cm.withCaret(begun.editorSelected, begun.editorModel) : cm,
    ({ editorModel, editorSelected, selection }) => {
      const { lines } = editorModel;
      const selected = findSelectedLines(lines, editorSelected, selection, extent);
      const { from, to } = expandSelectedLines(lines, selected, extent);
      // With other markers a list still begins where it did.
      const isList = extent === "whole lists" && isItem(lines[from] as LineModel);
      const range = { from: isList ? from : findStart(lines, from, change), to };
      return { editorModel: setStyleForLinesForEditor(editorModel, range, change), editorSelected };
    },
    false,
  );
  return begun ? keyHandledResults.toKeyHandledResult(edit) : toResult(cm, edit?.editorModel);
}

function expandSelectedLines(
  lines: readonly LineModel[],
  { from, to }: LineRange,
  extent: Extent,
): LineRange {
  if (extent === "whole lists") return relatedListLines.expandRelatedListItemLines(lines, from, to);
  if (extent === "whole items") return relatedListLines.expandToPartsOfItems(lines, from, to);
  return { from, to };
}

const isAlone = ({ blocks: [block, ...others] }: LineModel): boolean =>
  !!block && others.length === 0 && !blockKinds.isPartOfText(block);

/** The caret on a line to write on, for a heading or an item that is asked for beside a block, and for a
 * heading where a line has only the sign that ends a proof. */
function beginOwnLine(cm: ContainerModel, change: LineChange): EditResult | undefined {
  if (cm.isInSelection() || cm.isBlockSelected()) return undefined;
  return editorVisitor.handleEditor(cm, (context) => {
    const { editorModel, editorSelected } = context;
    const { lines } = editorModel;
    const line = lines[editorSelected.lineIndex];
    if (!line) return undefined;
    if (line.blocks.length === 1 && endsProof(line) && isHeading(change(line, []))) {
      return proofEnds.endHere(context);
    }
    if (!isAlone(line)) return undefined;
    const lineIndex = editorSelected.lineIndex + editorSelected.charIndex;
    const begun = modelFactory.createEmptyLine();
    const listType = change(begun, lines.slice(0, lineIndex)).style?.listType;
    // The item that the block belongs to is there.
    if (!listType || (listType !== "section" && blockStyles.isItem(line))) return undefined;
    if (editorSelected.charIndex > 0) return beginLineBelow(editorModel, editorSelected.lineIndex);
    return {
      editorModel: { ...editorModel, lines: immutableUpdate.insert(lines, lineIndex, begun) },
      editorSelected: { lineIndex, charIndex: 0 },
    };
  });
}

/** A list that goes on behind a formula or a picture takes that in. */
function findStart(lines: readonly LineModel[], from: number, change: LineChange): number {
  const above = lines.slice(0, from);
  const itemIndex = above.findLastIndex((line) => !isAlone(line) || !!line.style?.listType);
  const [item, line] = [lines[itemIndex], lines[from]];
  if (!item || !line || isAlone(line) || !blockStyles.isItem(item)) return from;
  const listType = change(getShownLine(lines, from), above).style?.listType;
  return String(listType) === String(item.style?.listType) ? itemIndex + 1 : from;
}

/** A part of an item becomes one of its own only where nothing but parts are changed. */
const keepPart = (line: LineModel, changed: LineModel): LineModel =>
  isPart(line) && isItem(changed) && !isPart(changed) ? blockStyles.goOnWithItem(changed) : changed;

/** A block is no heading, and belongs to the item above it as long as that is one. */
function keepBlock(line: LineModel, changed: LineModel, above: LineModel | undefined): LineModel {
  if (!isAlone(line) || !changed.style?.listType) return changed;
  if (!blockStyles.isItem(changed)) {
    const isLeft = blockStyles.isItem(line) && !(above && blockStyles.isItem(above));
    return isLeft ? setIndent(blockStyles.setListType(line, undefined, true), 0) : line;
  }
  if (line.style?.listType) return changed;
  return above && blockStyles.isItem(above) ? blockStyles.goOnWithItem(line, above) : changed;
}

/** Changes the items whose bullets are selected. */
function callSetStyleForSelectedBullets(
  cm: ContainerModel,
  change: LineChange,
  clearSelectedBullets = false,
): KeyHandledResult {
  const edit = editorVisitor.handleEditor(
    cm,
    ({ editorModel, editorSelected }) => {
      const { scopeLineFrom, scopeLineTo, selectedLines } =
        relatedListLines.findRelatedListItemLinesByAction(
          editorModel.lines,
          editorSelected.lineIndex,
          editorSelected.listTypeSelect,
        );
      const selected = new Set(selectedLines.map(({ id }) => id));
      const scope = { from: scopeLineFrom, to: scopeLineTo };
      const changeSelected: LineChange = (line, above) =>
        selected.has(line.id) ? change(line, above) : line;
      return {
        editorModel: setStyleForLinesForEditor(editorModel, scope, changeSelected),
        editorSelected,
      };
    },
    false,
  );
  return toResult(cm, edit?.editorModel, clearSelectedBullets);
}

function changeLinesOfCells(cm: ContainerModel, change: LineChange): KeyHandledResult {
  const edit = editorVisitor.travelForTabular(
    cm,
    ({ keys, editor, selected, block, blockIndex }) => {
      const table = tableOps.modifyEditors(block, keys, (cell) => ({
        ...cell,
        lines: changeLines(cell.lines, change),
      }));
      return {
        editorModel: lineOps.replaceBlockInEditor(editor, table, selected.lineIndex, blockIndex),
        editorSelected: selected,
      };
    },
  );
  return edit
    ? keyHandledResults.setStyle(edit.editorModel, false)
    : keyHandledResults.emptyResult();
}

function setStyleForLinesForEditor(
  editor: EditorModel,
  { from, to }: LineRange,
  change: LineChange,
): EditorModel {
  const lines = changeLines(editor.lines, change, from, to);
  return lines.every((line, index) => line === editor.lines[index]) ? editor : { ...editor, lines };
}

/** A change goes on from the level that shows. */
export function changeLines(
  lines: readonly LineModel[],
  change: LineChange,
  from = 0,
  to = lines.length - 1,
): readonly LineModel[] {
  const changed = lines.slice(0, from);
  const arePartsAlone = lines.slice(from, to + 1).every(isPart);
  for (let index = from; index <= to; index++) {
    const shown = getShownLine(lines, index);
    const asked = change(shown, changed);
    const kept = arePartsAlone ? asked : keepPart(shown, asked);
    const result = keepBlock(shown, kept, changed.at(-1));
    changed.push(storeLevel(lines[index] as LineModel, shown, result, changed));
  }
  return changed.concat(lines.slice(to + 1));
}

/**
 * Items that have lost the one that they belonged to are stored deeper than they show. Among them, a line
 * shows at the level that is meant only when it is stored like its neighbours of that level. A new
 * heading is stored as asked for, as those below may belong to it again.
 */
function storeLevel(
  line: LineModel,
  shown: LineModel,
  changed: LineModel,
  above: readonly LineModel[],
): LineModel {
  if (changed === shown) return line;
  const isSameKind = isItem(changed) === isItem(line) && isHeading(changed) === isHeading(line);
  if (!isItem(changed) && !(isHeading(changed) && isSameKind)) return changed;
  const level = getIndent(changed);
  const open = findLevelsAbove(changed, above);
  const stored =
    isSameKind && level === getIndent(shown)
      ? getIndent(line)
      : (open[level] ?? Math.max(level, (open.at(-1) ?? -1) + 1));
  return stored === level ? changed : setIndent(changed, stored);
}

/** Those that an item could go on with, or a heading. */
function findLevelsAbove(line: LineModel, above: readonly LineModel[]): readonly number[] {
  const index = isItem(line) ? above.length - 1 : above.findLastIndex(isHeading);
  const before = above[index];
  return before && isItem(before) === isItem(line) ? findOpenLevels(above, index) : [];
}

function toResult(
  cm: ContainerModel,
  model: EditorModel | undefined,
  clearSelectedBullets = false,
): KeyHandledResult {
  return model && (model !== cm.model || clearSelectedBullets)
    ? keyHandledResults.setLineStyle(model, clearSelectedBullets)
    : keyHandledResults.emptyResult();
}

function moveIndent(cm: ContainerModel, by: number): KeyHandledResult {
  // Where the first can't go deeper the others would become its parts.
  const isHeld: { item?: boolean; section?: boolean } = {};
  const change: LineChange = (line, above) => {
    const deepest = getDeepestIndent(line, above);
    const kind = blockStyles.isItem(line) ? "item" : line.style?.listType && "section";
    if (kind !== "item") isHeld.item = undefined;
    if (by > 0 && kind) {
      isHeld[kind] ??= getIndent(line) >= deepest;
      if (isHeld[kind]) return line;
    }
    const indent = Math.min(deepest, Math.max(0, getIndent(line) + by));
    return indent === (line.style?.indentIndex ?? 0) ? line : setIndent(line, indent);
  };
  return cm.isListBulletSelected()
    ? callSetStyleForSelectedBullets(cm, change)
    : callSetStyleForLines(cm, change, "whole items");
}

/** Items and headings show at most one level below the one before them. */
function getDeepestIndent(line: LineModel, above: readonly LineModel[]): number {
  const deepest = blockStyles.getMaxIndentLevelByListType(line.style?.listType);
  if (!isItem(line) && !isHeading(line)) return deepest;
  return Math.min(deepest, findLevelsAbove(line, above).length);
}

const { isItem, isPart } = blockStyles;
const isHeading = ({ style }: LineModel): boolean => style?.listType === "section";

const getIndent = ({ style }: LineModel): number => style?.indentIndex ?? 0;

const setIndent = (line: LineModel, indent: number): LineModel =>
  blockStyles.setLineStyle(line, "indentIndex", indent || undefined);

function getMarkers(line: LineModel): readonly string[] {
  const listType = line.style?.listType;
  if (Array.isArray(listType)) return listType;
  return listType === "order" ? listBullets.defaultOrder : listBullets.defaultUnOrder;
}
