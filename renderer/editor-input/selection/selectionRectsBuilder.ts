// The rectangles that highlight a selection or the matches of a search, relative to the editor's
// corner. A span of many lines costs two measured lines and one box between them.
import { domCharIndex } from "../../editor-view/caret/domCharIndex.ts";
import { editAreaDom } from "../../editor-view/editAreaDom.ts";
import type { ZoomRect } from "../../editor-view/types.ts";
import { zoomRectGeometry } from "../../editor-view/zoomRectGeometry.ts";
import type { SelectionRange } from "../../model/edit/SelectionRange.ts";
import type { CursorRoute } from "../../model/records/types.ts";
import type { FindEntry, FindPosition, MatchRange, SelectionHighlightInfo } from "../types.ts";
import { buildRectsFromLine, getTextRects } from "./lineSelectionRects.ts";
import { renderedEditorFinder } from "./renderedEditorFinder.ts";
import { selectionLevelVisitor } from "./selectionLevelVisitor.ts";

/**
 * The four numbers are all that the building of lines needs, whatever else a range can tell.
 */
type Span = Pick<SelectionRange, "fromLineIndex" | "fromCharIndex" | "toLineIndex" | "toCharIndex">;

export const selectionRectsBuilder = {
  /** Nothing when the selection lies inside a line that is not drawn. */
  buildSelectionRectsFromEditor(info: SelectionHighlightInfo): ZoomRect[] | undefined {
    return editAreaDom.cacheGetElementRectWithin(() => {
      // Measured once and handed down, as every rectangle has to be relative to the same corner.
      const origin = zoomRectGeometry.getBCRect(info.elementToCalculate, info.dzContainer);
      if (info.type === "list-type-selection") return buildBulletRects(info, origin);
      return selectionLevelVisitor.visitEditor({
        editorSelected: info.selected,
        extendedEditorSelected: info.extendSelected,
        obj: info.rootEditor,
        findSelectedEditor: (editor, lineIndex, charIndex, key) => {
          const composite = findComposite(editor, lineIndex, charIndex);
          // Without a composite at this place the visit ends, and the caller gets undefined
          // instead of an empty list.
          return composite && renderedEditorFinder.findElementEditor(composite, key);
        },
        processEditor: (range, editor) => buildSelectionRects(editor, range, origin),
      });
    });
  },

  buildRectsFromFindResults: (
    root: HTMLElement,
    entries: readonly FindEntry[],
    origin: ZoomRect,
  ): { rects: ZoomRect[] }[] =>
    editAreaDom.cacheGetElementRectWithin(() =>
      buildMatchRects(root, entries, origin).map((rects) => ({ rects })),
    ),

  buildCursorSelectedFindResultPosition(
    entries: readonly FindEntry[],
    { nestedPosition, resultIndex }: FindPosition,
  ): MatchRange {
    const entry = entries[resultIndex];
    if (!entry) throw new Error(`There is no match ${resultIndex}`);
    if (!("children" in entry)) {
      const { exceptPower, from, to } = entry;
      // An entry names its last character, a range the place behind it: a match on the characters
      // 4 to 6 becomes from 4 to 7.
      return { from: { ...from }, to: { ...to, charIndex: to.charIndex + 1 }, exceptPower };
    }
    if (!nestedPosition) throw new Error("The position ends at a composite");
    const { charIndex, children, lineIndex } = entry;
    // The nested index counts the children of this entry, which may lie in different elements of
    // the composite. An index without a child gives no key here and makes the recursive call
    // throw.
    const key = children[nestedPosition.resultIndex]?.key;
    const inner = selectionRectsBuilder.buildCursorSelectedFindResultPosition(
      children,
      nestedPosition,
    );
    return {
      ...inner,
      from: { lineIndex, charIndex, key, selected: inner.from },
      to: { lineIndex, charIndex, key, selected: inner.to },
    };
  },

  // Tests of routes
};

function buildSelectionRects(
  editor: HTMLElement,
  range: SelectionRange,
  origin: ZoomRect,
): ZoomRect[] {
  const { fromCharIndex, fromLineIndex, toCharIndex } = range;
  // Between two cells whole cells are marked, one rectangle for each, and not the text from one
  // end to the other.
  if (range.isTabularRoute()) {
    const line = editAreaDom.findLineByIndex(editor, fromLineIndex);
    // The cells of a lazy line aren't looked up; the box of the line stands for them.
    if (line && editAreaDom.isLazyLine(line)) {
      return [zoomRectGeometry.getBCRectToRect(line, origin)];
    }
    const table = findComposite(editor, fromLineIndex, fromCharIndex);
    return range.getTabularSelectedKeys().flatMap((key) => {
      const area = table && renderedEditorFinder.findElementEditor(table, key);
      // In a table of text the room around the text belongs to the cell.
      const cell = editAreaDom.isTable(table) ? area?.closest("td") : area;
      // A key without a drawn area adds no rectangle, and the other cells are still marked.
      return cell ? [zoomRectGeometry.getBCRectToRect(cell, origin)] : [];
    });
  }
  // Has to be settled before the lines are measured: at the end of a line, buildRectsFromLine
  // would answer an empty span with its mark for a selected line end.
  const isEmpty = range.isCurrentLevelSameLine() && fromCharIndex === toCharIndex;
  return isEmpty ? [] : buildNonTabularRects(editor, range, origin);
}

function findComposite(
  editor: HTMLElement,
  lineIndex: number,
  charIndex: number,
): HTMLElement | undefined {
  const line = editAreaDom.findLineByIndex(editor, lineIndex);
  return line && findCompositeInLine(line, charIndex);
}

function findCompositeInLine(line: HTMLElement, charIndex: number): HTMLElement | undefined {
  const block = domCharIndex.findSelectedBlock(line, charIndex);
  // The character found may belong to plain text, which has no areas to go down into.
  return editAreaDom.isComposite(block) ? block : undefined;
}

function buildNonTabularRects(editor: HTMLElement, span: Span, origin: ZoomRect): ZoomRect[] {
  const { fromCharIndex, fromLineIndex, toCharIndex, toLineIndex } = span;
  // Such an area is itself the block that holds the text, so the character indexes apply to it
  // directly and the line indexes aren't used.
  if (editAreaDom.isEditAreaBlock(editor)) {
    return getTextRects(editor, fromCharIndex, toCharIndex, origin);
  }
  const firstLine = editAreaDom.findLineByIndex(editor, fromLineIndex);
  const lastLine = editAreaDom.findLineByIndex(editor, toLineIndex);
  if (!firstLine || !lastLine) return [];
  if (firstLine === lastLine) {
    return buildRectsFromLine(firstLine, fromCharIndex, toCharIndex, origin);
  }
  // The huge end is cut to the length of each block, so it means up to the end of the line. From
  // character 3 in a single text block of 10, the characters 3 to 9 are measured.
  const first = buildRectsFromLine(firstLine, fromCharIndex, Number.MAX_SAFE_INTEGER, origin);
  const last = buildRectsFromLine(lastLine, 0, toCharIndex, origin);
  const between =
    toLineIndex - fromLineIndex > 1 ? buildMiddleRect(editor, first, last, origin) : [];
  return [...first, ...between, ...last];
}

/** Fills the lines between the first and the last, as wide as the area. */
function buildMiddleRect(
  editor: HTMLElement,
  first: readonly ZoomRect[],
  last: readonly ZoomRect[],
  origin: ZoomRect,
): ZoomRect[] {
  // A wrapped line has several rectangles, so the box starts below the lowest of the first line
  // and ends above the highest of the last one.
  const top = Math.max(...first.map(({ bottom }) => bottom));
  const bottom = Math.min(...last.map((rect) => rect.top));
  // A gap of up to 2 pixels isn't filled: a first line that ends at 40 and a last one that starts
  // at 42 get no box, but a start at 60 gives one from 40 to 60.
  if (top + 2 >= bottom) return [];
  const area = zoomRectGeometry.getBCRectToRect(editor, origin);
  return [{ ...area, left: findTextLeft(editor, origin) ?? area.left, top, bottom }];
}

/** Beside the lines of code stand their numbers. */
function findTextLeft(editor: HTMLElement, origin: ZoomRect): number | undefined {
  // For other areas the caller falls back to the left edge of the area itself.
  if (!editor.classList.contains("code-section-edit-area")) return undefined;
  const line = editAreaDom.getFirstEditLine(editor);
  const blocks = line && editAreaDom.getBlocksContainerElement(line);
  return blocks && zoomRectGeometry.getBCRectToRect(blocks, origin).left;
}

// List bullets

function buildBulletRects(
  { leafSelected, rootEditor, selected }: SelectionHighlightInfo & { type: "list-type-selection" },
  origin: ZoomRect,
): ZoomRect[] {
  // Unlike the text selection, which gives nothing for a place that isn't drawn, this throws when
  // the route has no line.
  const line = renderedEditorFinder.findLine(rootEditor, selected);
  return findSelectedItems(line, leafSelected.listTypeSelect).map((item) => {
    // The highlight covers the bullet and leaves out the text of the item.
    const prefix = Array.from(item.children).find(editAreaDom.isPrefix);
    if (!prefix) throw new Error("must have prefix for line");
    return zoomRectGeometry.getBCRectToRect(prefix, origin);
  });
}

function findSelectedItems(
  line: HTMLElement,
  select: CursorRoute["listTypeSelect"],
): readonly HTMLElement[] {
  if (select === "single") return [line];
  // The walk upwards meets the nearest item first, so it is reversed to get the order of the page:
  // from the third item it yields 2, 1 and becomes 1, 2.
  const items = [
    ...walkItems(line, editAreaDom.findPrevLine).reverse(),
    line,
    ...walkItems(line, editAreaDom.getNextLine),
  ];
  // Items of the same level count even with deeper ones between them: for the levels 1, 2, 1, 2
  // and the third item, the first and the third are taken.
  return select === "level" ? items.filter((item) => levelOf(item) === levelOf(line)) : items;
}

/** The drawn items of the same list on one side of the line. */
function walkItems(
  line: HTMLElement,
  step: (line: Element) => HTMLElement | undefined,
): HTMLElement[] {
  const items: HTMLElement[] = [];
  // The first neighbour that isn't a list item ends the list, so another list beyond it stays
  // untouched.
  for (let item = step(line); item?.classList.contains("list-item"); item = step(item)) {
    items.push(item);
  }
  return items;
}

function levelOf(item: Element): string | undefined {
  // Items without such a class all give undefined and so count as one level.
  return Array.from(item.classList).find((name) => name.startsWith("indent-"));
}

// Matches of a search

/** For each of the entries, which lie in one area. */
function buildMatchRects(
  editor: HTMLElement,
  entries: readonly FindEntry[],
  origin: ZoomRect,
): ZoomRect[][] {
  // Once for all: a long document may have a thousand matches in its thousands of lines.
  const lines = editAreaDom.findEditLines(editor, true);
  // Each entry gets its own list, an empty one if its line isn't there, so the results keep the
  // indexes of the entries.
  return entries.map((entry) => {
    const { charIndex, lineIndex } = "children" in entry ? entry : entry.from;
    const line = lines[lineIndex];
    if (!line) return [];
    if (!("children" in entry)) {
      const end = entry.to.charIndex + 1;
      // Here the last character itself is needed and not the place behind it, since it is the
      // block whose superscript is left out.
      if (entry.exceptPower) return buildRectsToSubscript(line, charIndex, end - 1, origin);
      return editAreaDom.isEditAreaBlock(line)
        ? getTextRects(line, charIndex, end, origin)
        : buildRectsFromLine(line, charIndex, end, origin);
    }
    if (editAreaDom.isLazyLine(line)) return [zoomRectGeometry.getBCRectToRect(line, origin)];
    const composite = findCompositeInLine(line, charIndex);
    // Children with the keys a, b, a lead to two calls, one with both children of a and one with
    // that of b, so the lines of an element are collected once however many matches it has.
    const keys = new Set(entry.children.map(({ key }) => key));
    return [...keys].flatMap((key) => {
      const inner = composite && renderedEditorFinder.findElementEditor(composite, key);
      const children = entry.children.filter((child) => child.key === key);
      // The rectangles of nested matches are flattened into the list of the outer entry, which
      // keeps one list per entry at this level.
      return inner ? buildMatchRects(inner, children, origin).flat() : [];
    });
  });
}

/** Up to the subscript of the block at `last`, without its superscript. */
function buildRectsToSubscript(
  line: HTMLElement,
  from: number,
  last: number,
  origin: ZoomRect,
): ZoomRect[] {
  // For a match from 2 to 4 this covers the characters 2 and 3, and the subscript of block 4
  // follows. When the match starts at that block, there is no text before it to measure.
  const before = from < last ? buildRectsFromLine(line, from, last, origin) : [];
  const scripts = findCompositeInLine(line, last);
  const subscript = scripts && renderedEditorFinder.findElementEditor(scripts, "indexValue");
  // If the subscript has no drawn area, what stands before the block is still marked.
  return subscript ? [...before, zoomRectGeometry.getBCRectToRect(subscript, origin)] : before;
}
