import type { ContainerModel } from "../../editor-view/editor/ContainerModel.ts";
import { editorVisitor } from "../../model/edit/editorVisitor.ts";
import { insertRemoveOps } from "../../model/edit/insertRemoveOps.ts";
import { lineOps, splitBlocksAt } from "../../model/edit/lineOps.ts";
import { beginLineBelow, goBelowBlock } from "../../model/edit/writingLine.ts";
import { writtenEnd } from "../../model/edit/writtenEnd.ts";
import { documentLabels } from "../../model/numbering/documentLabels.ts";
import { blockKinds } from "../../model/records/blockKinds.ts";
import { idGenerator } from "../../model/records/idGenerator.ts";
import { immutableUpdate } from "../../model/records/immutableUpdate.ts";
import { modelFactory } from "../../model/records/modelFactory.ts";
import { modelQueries } from "../../model/records/modelQueries.ts";
import type {
  Block,
  CursorRoute,
  EditResult,
  LineAlign,
  LineModel,
  LineStyle,
  TabularBlock,
  TagInfo,
  VisitContext,
} from "../../model/records/types.ts";
import { blockStyles } from "../../model/styles/blockStyles.ts";
import { tableCells } from "../../model/tables/tableCells.ts";
import { tableOps } from "../../model/tables/tableOps.ts";
import { type CellIndex, tabularKeys } from "../../model/tables/tabularKeys.ts";
import { insertRowLike, typedTags } from "./insertRowLike.ts";
import { changeLines } from "./lineStyleHandler.ts";
import { scriptContent } from "./scriptContent.ts";
import { typedRules } from "./typedRules.ts";

/** What "&", "\\", "\item" and "\end" do in the block, or the lines, that an environment became. */
export const environmentSteps = {
  enterNextCell: (cm: ContainerModel): EditResult | undefined =>
    changeGrid(cm, (grid, from, caret) => {
      const { column, row } = from;
      // In "a &=& b" the sign has a column for itself, which is that of the right side here.
      if (column % 2 === 1 && scriptContent.isBehindLoneRelation(cm)) return { grid };
      const cell = { row, column: column + 1 };
      const grown =
        cell.column < grid.column
          ? grid
          : tableOps.insertColumnOnRight(grid, tabularKeys.getKeyFromRowCol(row, column));
      return { grid: moveRest(grown, from, caret, cell), cell };
    }),

  /** Backspace takes an "&" back, with the empty column that it may have made. Only aligned equations
   * are read on from cell to cell. */
  leaveCell: (cm: ContainerModel): EditResult | undefined =>
    changeGrid(cm, (grid, { column, row }, caret) => {
      const isAtStart = caret.lineIndex === 0 && caret.charIndex === 0;
      if (column === 0 || !isAtStart || !scriptContent.isInAlignment(cm)) return undefined;
      return {
        grid: dropEmptyColumn(grid, column),
        cell: { row, column: column - 1 },
        isAtEnd: true,
      };
    }),

  /** "X=Y&=Z": the "&" says that the first relation isn't the aligned one, and so it returns to the
   * left side. The caret is in the cell behind the "&". */
  rejoinLeftSide: (cm: ContainerModel): EditResult | undefined =>
    changeGrid(cm, (grid, { column, row }) => {
      const [left, right] = [column - 2, column - 1].map((index) =>
        tabularKeys.getKeyFromRowCol(row, index),
      ) as [string, string];
      const blocks = [left, right].flatMap((key) => grid.elements[key]?.lines[0]?.blocks ?? []);
      const joined = tableOps.modifyEditors(grid, [left, right], (cell, key) => ({
        ...cell,
        lines: [{ ...(cell.lines[0] as LineModel), blocks: key === left ? blocks : [] }],
      }));
      return {
        grid: dropEmptyColumn(joined, column),
        cell: { row, column: column - 1 },
      };
    }),

  /** An empty row that is there is the next one. Outside a grid it is a new line.
   * @param takesRest with what stands behind the caret in its row */
  enterNextRow: (cm: ContainerModel, takesRest: boolean): EditResult | undefined =>
    changeGrid(cm, (grid, from, caret) => {
      const cell = { row: from.row + 1, column: 0 };
      const key = tabularKeys.getKeyFromRowCol(from.row, 0);
      const grown = tableCells.isEmptyRow(grid, cell.row)
        ? grid
        : typedRules.keepFree(insertRowLike(grid, key), cell.row, grid);
      return { grid: takesRest ? breakRow(grown, from, caret) : grown, cell };
    }) ?? insertRemoveOps.insertNewLine(cm, true),

  /** A new row above that of the caret, for cells that would come before written ones. Behind a part of the
   * caret's cell they go on there: nothing.
   * @param count of the cells; otherwise the whole row has to be free for them */
  beginRowAbove: (cm: ContainerModel, count = Number.POSITIVE_INFINITY): EditResult | undefined =>
    changeGrid(cm, (grid, { column, row }, { charIndex, lineIndex }) => {
      const isWritten = (at: number) =>
        !grid.elements[tabularKeys.getKeyFromRowCol(row, at)]?.lines.every(tableCells.isUnwritten);
      const columns = [...Array(grid.column).keys()].slice(column, column + count);
      const isBefore = column + lineIndex + charIndex === 0 || !isWritten(column);
      if (!isBefore || !columns.some(isWritten)) return undefined;
      const key = tabularKeys.getKeyFromRowCol(row, 0);
      return { grid: insertRowLike(grid, key, "above"), cell: { row, column: 0 } };
    }),

  /** Where a row is written on that was inserted beside the caret's. */
  findRowStart: (cm: ContainerModel): CursorRoute | undefined =>
    changeGrid(cm, (grid, { row }) => ({ grid, cell: { row, column: 0 } }))?.editorSelected,

  /** "\hline" stands above the row that the caret is in. */
  addRule: (cm: ContainerModel, isBooktab: boolean): EditResult | undefined =>
    changeGrid(cm, (grid, { row }) => ({ grid: typedRules.add(grid, row, isBooktab) })),

  /** Behind what a row holds. */
  findRowEnd: (cm: ContainerModel, row: number): CursorRoute | undefined =>
    changeGrid(cm, (grid) => {
      const isWritten = (_: unknown, column: number) => {
        const cell = grid.elements[tabularKeys.getKeyFromRowCol(row, column)];
        return cell && !modelQueries.isEditorEmpty(cell);
      };
      const column = Array.from({ length: grid.column }).findLastIndex(isWritten);
      return { grid, cell: { row, column: Math.max(column, 0) }, isAtEnd: true };
    })?.editorSelected,

  /** The equation that the caret is in keeps its place for a number. */
  removeNumber: (cm: ContainerModel): EditResult | undefined =>
    changeGrid(cm, (grid, { row }) => ({
      grid: tableOps.modifyEditors(grid, tabularKeys.getAllKeysFromRow(grid, row), withoutNumber),
    })) ??
    editorVisitor.handleEditor(cm, (context) =>
      editorVisitor.updateLineToVisitResult(
        context,
        withoutNumber(splitAtCaret(context).line),
        context.editorSelected,
      ),
    ),

  /** "\label" says how references call the part that the caret is in. In an item it stays LaTeX. */
  nameTarget(label: string, cm: ContainerModel): EditResult | undefined {
    const { cursorSelected, model } = cm;
    const named = cursorSelected && documentLabels.nameAt(model, cursorSelected, label);
    return named
      ? { editorModel: named, editorSelected: cursorSelected }
      : insertRemoveOps.insertInput(
          { type: "unknown-command", id: idGenerator.nextId(), text: `\\label{${label}}` },
          cm,
        );
  },

  setTag(tag: TagInfo, { cursorSelected, model }: ContainerModel): EditResult | undefined {
    typedTags.add(tag.tagId);
    return (
      cursorSelected && {
        editorModel: documentLabels.tagAt(model, cursorSelected, tag),
        editorSelected: cursorSelected,
      }
    );
  },

  /** The block takes the place of the one with its id above, and blank lines behind that go. */
  replaceAbove(
    changed: Block,
    { cursorSelected: caret, model }: ContainerModel,
  ): EditResult | undefined {
    const isWritten = ({ blocks }: LineModel) => blocks.length > 0;
    const lineIndex = model.lines.slice(0, caret?.lineIndex).findLastIndex(isWritten);
    const line = model.lines[lineIndex];
    if (!caret || !line) return undefined;
    const blocks = immutableUpdate.replaceArrayByEntity(line.blocks, changed);
    const count = caret.lineIndex - lineIndex;
    return {
      editorModel: {
        ...model,
        lines: model.lines.toSpliced(lineIndex, count, { ...line, blocks }),
      },
      editorSelected: { ...caret, lineIndex: lineIndex + 1 },
    };
  },

  /** People end the last row or line, too. */
  removeEmptyEnd: (cm: ContainerModel): EditResult | undefined =>
    changeGrid(cm, (grid, { row }) =>
      row > 0 && row === grid.row - 1 && tableCells.isEmptyRow(grid, row)
        ? {
            grid: typedRules.keepLast(
              tableOps.removeRows(grid, [tabularKeys.getKeyFromRowCol(row, 0)]),
              grid,
            ),
            cell: { row: row - 1, column: 0 },
          }
        : undefined,
    ) ??
    editorVisitor.handleEditor(cm, ({ compositeParent, editorModel, editorSelected }) => {
      const { lineIndex } = editorSelected;
      const { lines } = editorModel;
      const isLast = lineIndex > 0 && lineIndex === lines.length - 1;
      if (!compositeParent || !isLast || lines[lineIndex]?.blocks.length !== 0) return undefined;
      return {
        editorModel: { ...editorModel, lines: lines.slice(0, -1) },
        editorSelected: { lineIndex: lineIndex - 1, charIndex: 0 },
      };
    }),

  /** In code "\end" is text, until its brace closes the environment that the code stands in. */
  takeCodeEnd: (cm: ContainerModel): EditResult | undefined =>
    editorVisitor.handleEditor(cm, (context) => {
      const [block, ...others] = splitAtCaret(context).line.blocks;
      const isEnd = /^\s*\\end\{(?:verbatim|lstlisting|minted)\*?$/.test(block?.text ?? "");
      if (!blockKinds.isCodeSection(context.compositeParent) || !isEnd || others.length > 0) {
        return undefined;
      }
      return startLine(context, [], [modelFactory.createEmptyLine()]);
    }),

  /** Behind a display or a table people write on below. */
  writeBelow: (cm: ContainerModel): EditResult | undefined =>
    editorVisitor.handleEditor(cm, (context) => {
      const { head } = splitAtCaret(context);
      const { editorModel, editorSelected } = blockKinds.isLatexTable(head.at(-1))
        ? beginLineBelow(context.editorModel, context.editorSelected.lineIndex)
        : goBelowBlock(context);
      return editorSelected === context.editorSelected
        ? undefined
        : { editorModel, editorSelected };
    }),

  /** Headings, or the first items of a list. Behind words it is a line of its own, with what is
   * selected there. */
  beginLine: (style: LineStyle, cm: ContainerModel): EditResult | undefined =>
    editorVisitor.handleEditor(
      cm,
      (context) => {
        const { editorModel, selection } = context;
        const range = selection?.withoutOuterBreaks(editorModel.lines);
        if (range && !range.isCurrentLevelSameLine()) {
          const { fromLineIndex, toLineIndex } = range;
          const begin = (line: LineModel) => beginWith(style, line, 0);
          return {
            editorModel: {
              ...editorModel,
              lines: changeLines(editorModel.lines, begin, fromLineIndex, toLineIndex),
            },
            editorSelected: { lineIndex: fromLineIndex, charIndex: 0 },
          };
        }
        const place = range ? { ...context, editorSelected: range.fromSelected } : context;
        const { line, head, tail } = splitAtCaret(place);
        const emptied = { ...modelFactory.createEmptyLine(), style: line.style };
        const begun = beginWith(style, emptied, selection && head.length === 0 ? 0 : 1);
        if (tail.some(blockKinds.isSingeLineBlock)) {
          return startLine(place, head, [begun, { ...line, blocks: tail }]);
        }
        // References know the line by its id.
        const { id } = head.length > 0 ? begun : line;
        return startLine(place, head, [{ ...begun, id, blocks: tail }]);
      },
      false,
    ),

  /** For what has lines of its own: above a heading, or below it, as that keeps its words. */
  leaveHeading: (cm: ContainerModel): EditResult | undefined =>
    editorVisitor.handleEditor(cm, (context) => {
      const { line, head, tail } = splitAtCaret(context);
      const isInside = head.length > 0 && tail.length > 0;
      if (line.style?.listType !== "section" || isInside) return undefined;
      const heading = tail.length > 0 ? [line] : [];
      return startLine(context, head, [modelFactory.createEmptyLine(), ...heading]);
    }),

  /** The next item, unless the one that the caret is in is empty. One with a mark of its own has no
   * other. */
  beginItem: (cm: ContainerModel, hasOwnMark: boolean): EditResult | undefined =>
    editorVisitor.handleEditor(cm, (context) => {
      const { line, head, tail } = splitAtCaret(context);
      const style = blockStyles.isItem(line)
        ? blockStyles.beginItem(line).style
        : ({ listType: "unorder" } as const);
      const { id } = head.length > 0 ? modelFactory.createEmptyLine() : line;
      const item = { id, style, blocks: tail };
      return startLine(context, head, [hasOwnMark ? blockStyles.goOnWithItem(item) : item]);
    }),

  /** An empty item becomes a part of the one above, where that has begun so and it hasn't. */
  goOnWithItem: (cm: ContainerModel, begun: ReadonlySet<string>): EditResult | undefined =>
    editorVisitor.handleEditor(cm, (context) => {
      const { line } = splitAtCaret(context);
      if (writtenEnd(line) > 0 || !blockStyles.isItem(line) || begun.has(line.id)) return undefined;
      const above = context.editorModel.lines
        .slice(0, context.editorSelected.lineIndex)
        .findLast(
          (item) =>
            getIndent(item) <= getIndent(line) && (begun.has(item.id) || !item.style?.listTypeSkip),
        );
      return above && begun.has(above.id)
        ? editorVisitor.updateLineToVisitResult(
            context,
            blockStyles.goOnWithItem(line),
            context.editorSelected,
          )
        : undefined;
    }),

  /** The first item of the list that has begun last: around the caret's item, or above a paragraph of the
   * same section. */
  findList({ cursorSelected: caret, model }: ContainerModel, starts: ReadonlySet<string>) {
    const { isItem } = blockStyles;
    const editor = caret && modelQueries.getSelectedEditor(model, caret);
    const end = caret ? modelQueries.findLeafSelected(caret).lineIndex + 1 : 0;
    const lines = editor?.lines.slice(0, end) ?? [];
    const paragraph = lines.findLastIndex((line) => !isItem(line));
    const heading = lines.findLastIndex(({ style }) => style?.listType === "section");
    const start = (paragraph === end - 1 ? heading : paragraph) + 1;
    return lines.slice(start).findLast((line) => starts.has(line.id) && isItem(line));
  },

  /** A blank line becomes an item of that list, unless it is in it already. Those between them go. */
  returnToList: (cm: ContainerModel, first: LineModel): EditResult | undefined =>
    editorVisitor.handleEditor(cm, (context) => {
      const { line, head, tail } = splitAtCaret(context);
      const { isItem } = blockStyles;
      const isInList = isItem(line) && getIndent(line) >= getIndent(first);
      const rest = { ...line, blocks: tail };
      const isBlank = head.every(({ text }) => !text.trim()) && writtenEnd(rest) === 0;
      if (isInList || !isBlank) return undefined;
      const { editorModel, editorSelected } = context;
      const above = editorModel.lines.slice(0, editorSelected.lineIndex);
      const last = above.findLastIndex((other) => isItem(other) || other.blocks.length > 0);
      const isBehindItem = above[last] && isItem(above[last]);
      const lineIndex = isBehindItem ? last + 1 : above.length;
      const { indentIndex, listType } = first.style ?? {};
      const item = { ...rest, style: { ...line.style, indentIndex, listType } };
      return {
        editorModel: {
          ...editorModel,
          lines: editorModel.lines.toSpliced(lineIndex, above.length - lineIndex + 1, item),
        },
        editorSelected: { lineIndex, charIndex: 0 },
      };
    }),

  /** Behind a list, a quotation or centred lines. Behind a list in an item that one goes on.
   * @param first of the items, where the caret may be in a deeper one */
  endLines: (cm: ContainerModel, first?: LineModel): EditResult | undefined =>
    editorVisitor.handleEditor(cm, (context) => {
      const { line, head, tail } = splitAtCaret(context);
      const above = context.editorModel.lines.slice(0, context.editorSelected.lineIndex);
      const isAround = (item: LineModel) => getIndent(item) < getIndent(first ?? line);
      const outer = blockStyles.isItem(line) ? above.findLast(isAround) : undefined;
      const isInItem = outer && blockStyles.isItem(outer);
      const plain = blockStyles.isItem(line) ? getStyleOfParagraph(line) : undefined;
      const style = isInItem ? outer.style : plain;
      return startLine(context, head, [
        { ...modelFactory.createEmptyLine(), ...(style && { style }), blocks: tail },
      ]);
    }),

  /** "\centering" holds for the line, and those that Enter makes of it. */
  alignLine: (align: LineAlign | undefined, cm: ContainerModel): EditResult | undefined =>
    editorVisitor.handleEditor(cm, (context) =>
      editorVisitor.updateLineToVisitResult(
        context,
        blockStyles.setLineStyle(splitAtCaret(context).line, "align", align),
        context.editorSelected,
      ),
    ),
};

// Lines

/** The line as a heading or an item; that of another list so much deeper. */
function beginWith(style: LineStyle, line: LineModel, depth: number): LineModel {
  const isInList = style.listType !== "section" && blockStyles.isItem(line);
  const indentIndex = isInList ? getIndent(line) + depth || undefined : style.indentIndex;
  const styled = { ...line, style: { ...getStyleOfParagraph(line), ...style } };
  return blockStyles.setLineStyle(styled, "indentIndex", indentIndex);
}

/** Without its list or heading, and the level in that. */
function getStyleOfParagraph(line: LineModel): LineStyle | undefined {
  const plain = blockStyles.setListType(line, undefined, true);
  return blockStyles.setLineStyle(plain, "indentIndex", undefined).style;
}

const getIndent = ({ style }: LineModel): number => style?.indentIndex ?? 0;

function splitAtCaret({ editorModel, editorSelected }: VisitContext) {
  const line = editorModel.lines[editorSelected.lineIndex] as LineModel;
  const [head, tail] = splitBlocksAt(line, editorSelected.charIndex);
  return { line, head, tail };
}

/** With the caret in the first of the lines, which takes the place of an empty one. */
function startLine(
  context: VisitContext,
  head: LineModel["blocks"],
  begun: readonly LineModel[],
): EditResult {
  const { editorModel, editorSelected } = context;
  const { lineIndex } = editorSelected;
  const line = editorModel.lines[lineIndex] as LineModel;
  const lines = head.length > 0 ? [{ ...line, blocks: head }, ...begun] : begun;
  return editorVisitor.updateLinesToVisitResult(context, lines, {
    lineIndex: lineIndex + lines.length - begun.length,
    charIndex: 0,
  });
}

// Grids

interface GridStep {
  readonly grid: TabularBlock;
  /** Without one the caret stays. */
  readonly cell?: CellIndex;
  /** Of the cell; otherwise the caret comes to its start. */
  readonly isAtEnd?: boolean;
}

/** Changes the innermost grid around the caret, and puts the caret into one of its cells. */
function changeGrid(
  cm: ContainerModel,
  change: (grid: TabularBlock, cell: CellIndex, caret: CursorRoute) => GridStep | undefined,
): EditResult | undefined {
  return editorVisitor.travelForTabular(cm, ({ block, blockIndex, editor, selected }) => {
    const index = tabularKeys.getTabularCellIndexFromKey(selected.key ?? "");
    const step = selected.selected && change(block, index, selected.selected);
    if (!step) return undefined;
    const { cell, grid, isAtEnd } = step;
    const key = cell && tabularKeys.getKeyFromRowCol(cell.row, cell.column);
    const target = key && isAtEnd ? grid.elements[key] : undefined;
    return {
      editorModel: lineOps.replaceBlockInEditor(editor, grid, selected.lineIndex, blockIndex),
      editorSelected: key
        ? {
            ...selected,
            key,
            selected: target ? modelQueries.getEndOfEditor(target) : { lineIndex: 0, charIndex: 0 },
          }
        : selected,
    };
  });
}

/** What stands behind the caret goes into the row below, and the cells behind it follow. */
function breakRow(grid: TabularBlock, from: CellIndex, caret: CursorRoute): TabularBlock {
  const row = from.row + 1;
  let broken = moveRest(grid, from, caret, { row, column: 0 });
  if (broken === grid) return grid;
  for (let column = 1; from.column + column < grid.column; column += 1) {
    const source = { row: from.row, column: from.column + column };
    broken = moveRest(broken, source, { lineIndex: 0, charIndex: 0 }, { row, column });
  }
  return broken;
}

/** What stands behind the caret in its cell goes into another one that is empty. The "=" that aligned
 * equations come with stays. */
function moveRest(
  grid: TabularBlock,
  from: CellIndex,
  { charIndex, lineIndex, selected }: CursorRoute,
  to: CellIndex,
): TabularBlock {
  const source = tabularKeys.getKeyFromRowCol(from.row, from.column);
  const target = tabularKeys.getKeyFromRowCol(to.row, to.column);
  const lines = grid.elements[source]?.lines ?? [];
  const line = lines[lineIndex];
  const next = grid.elements[target];
  if (selected || !line || !next || next.hidden || !modelQueries.isEditorEmpty(next)) return grid;
  const [head, tail] = splitBlocksAt(line, charIndex);
  const below = lines.slice(lineIndex + 1);
  const isGiven = head.length === 0 && tail.every(({ text }) => text === "=");
  if (below.length === 0 && (tail.length === 0 || isGiven)) return grid;
  const moved = [{ ...(next.lines[0] as LineModel), blocks: tail }, ...below];
  return tableOps.modifyEditors(grid, [source, target], (cell, key) => ({
    ...cell,
    lines: key === target ? moved : [...lines.slice(0, lineIndex), { ...line, blocks: head }],
  }));
}

const withoutNumber = <T extends { readonly tagInfo?: TagInfo | undefined }>(equation: T): T =>
  equation.tagInfo ? { ...equation, tagInfo: { ...equation.tagInfo, type: "none" } } : equation;

/** The last column goes when nothing is left in it. The first two are those of every alignment. */
function dropEmptyColumn(grid: TabularBlock, column: number): TabularBlock {
  const keys = tabularKeys.getKeysOfRange({
    minRow: 0,
    maxRow: grid.row - 1,
    minCol: column,
    maxCol: column,
  });
  const isLast = column > 1 && column === grid.column - 1;
  const isEmpty = (key: string) => {
    const cell = grid.elements[key];
    return !cell || modelQueries.isEditorEmptyCheckTag(cell);
  };
  return isLast && keys.every(isEmpty) ? tableOps.removeColumns(grid, keys.slice(0, 1)) : grid;
}
