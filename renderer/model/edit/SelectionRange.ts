import { modelQueries } from "../records/modelQueries.ts";
import type { Block, CursorRoute, LineModel } from "../records/types.ts";
import { tableNavigation } from "../tables/tableNavigation.ts";
import { tabularKeys } from "../tables/tabularKeys.ts";
import { endsProof, writtenEnd } from "./writtenEnd.ts";

/**
 * Two routes in document order and what they span in the editor where both start. The end is
 * exclusive; a composite that the later route enters lies inside the span.
 */
export class SelectionRange {
  /** As they were given: the main route first, so that caret and anchor can be put back. */
  readonly orginalFromSelected: CursorRoute;
  readonly orginalToSelected: CursorRoute;
  readonly fromSelected: CursorRoute;
  readonly toSelected: CursorRoute;
  readonly fromLineIndex: number;
  readonly fromCharIndex: number;
  readonly toLineIndex: number;
  readonly toCharIndex: number;

  constructor(main: CursorRoute, extended: CursorRoute) {
    const [from, to] = isSameOrBefore(main, extended) ? [main, extended] : [extended, main];
    this.orginalFromSelected = main;
    this.orginalToSelected = extended;
    this.fromSelected = from;
    this.toSelected = to;
    this.fromLineIndex = from.lineIndex;
    this.fromCharIndex = from.charIndex;
    this.toLineIndex = to.lineIndex;
    this.toCharIndex = to.selected && !isSameElement(from, to) ? to.charIndex + 1 : to.charIndex;
  }

  /** Nothing is selected in this editor; the selection is empty or lies deeper. */
  isCurrentLevelSameRoute(): boolean {
    return isSameElement(this.fromSelected, this.toSelected);
  }

  isCurrentLevelSameLine(): boolean {
    return this.fromLineIndex === this.toLineIndex;
  }

  /**
   * What is meant by whoever does something to the selected lines: whole ones are selected up to the
   * start of the next line, or from the end of the one above, and neither of these belongs to them.
   */
  withoutOuterBreaks(lines: readonly LineModel[]): SelectionRange {
    const endOf = (lineIndex: number): CursorRoute => ({
      lineIndex,
      charIndex: modelQueries.getTotalChar(lines[lineIndex]?.blocks ?? []),
    });
    const isBeyond = this.toCharIndex === 0 && this.fromLineIndex < this.toLineIndex;
    const to = isBeyond ? endOf(this.toLineIndex - 1) : this.toSelected;
    const isAbove =
      this.fromCharIndex > 0 &&
      this.fromCharIndex === endOf(this.fromLineIndex).charIndex &&
      this.fromLineIndex < to.lineIndex;
    const from = isAbove ? { lineIndex: this.fromLineIndex + 1, charIndex: 0 } : this.fromSelected;
    return isBeyond || isAbove ? new SelectionRange(from, to) : this;
  }

  /**
   * What can be taken away: words don't join a block that fills its line, so the break between them
   * stays, and a selection that ends behind it or begins before it doesn't hold it. Whole lines from the
   * last word of a proof on are none of that, and leave it its sign.
   */
  withoutFixedBreaks(lines: readonly LineModel[]): SelectionRange {
    const { fromLineIndex, fromSelected, toLineIndex, toSelected } = this;
    const [first, last] = [lines[fromLineIndex], lines[toLineIndex]];
    if (!first || !last || first === last) return this;
    const isBehind = this.fromCharIndex > 0 && modelQueries.isSingeLineBlockInLine(first);
    const isWhole = this.toCharIndex >= modelQueries.getTotalChar(last.blocks);
    const isBelowProof = endsProof(first) && this.fromCharIndex === writtenEnd(first);
    if (isWhole && isBelowProof && this.fromCharIndex > 0) {
      const charIndex = modelQueries.getTotalChar(first.blocks);
      return new SelectionRange({ lineIndex: fromLineIndex, charIndex }, toSelected);
    }
    if (isBehind && !isWhole) {
      return new SelectionRange({ lineIndex: fromLineIndex + 1, charIndex: 0 }, toSelected);
    }
    const isBefore = this.toCharIndex === 0 && modelQueries.isSingeLineBlockInLine(last);
    if (isBehind || !isBefore || this.fromCharIndex === 0) return this;
    const { blocks } = lines[toLineIndex - 1] as LineModel;
    const end = { lineIndex: toLineIndex - 1, charIndex: modelQueries.getTotalChar(blocks) };
    return new SelectionRange(fromSelected, end);
  }

  isLeafLevelSameRoute(): boolean {
    const [from, to] = this.#deepestCommonLevel();
    return isSameElement(from, to) && !from.selected && !to.selected;
  }

  /** Both ends are cells of one table: the selection is a rectangle of cells. */
  isTabularRoute(): boolean {
    return areCellsOfOneTable(this.fromSelected, this.toSelected);
  }

  getTabularSelectedKeys(): readonly string[] {
    return getCellKeysBetween(this.fromSelected, this.toSelected);
  }

  /** The deepest place that holds both ends; with `keys` where that is a rectangle of cells. */
  getJoinStartSelected(): CursorRoute {
    return joinStarts(this.fromSelected, this.toSelected);
  }

  /** The other end of the span that begins there. */
  getJoinEndSelected(): CursorRoute {
    return joinEnds(this);
  }

  /** The blocks that the span touches in this editor. */
  getBlocks(lines: readonly LineModel[]): readonly Block[] {
    if (this.isCurrentLevelSameRoute()) return [];
    const blocks: Block[] = [];
    for (let lineIndex = this.fromLineIndex; lineIndex <= this.toLineIndex; lineIndex += 1) {
      const line = lines[lineIndex];
      if (!line || line.blocks.length === 0) continue;
      const first =
        lineIndex === this.fromLineIndex
          ? modelQueries.blockIndexFromCharIndex(line, this.fromCharIndex)
          : 0;
      const last =
        lineIndex === this.toLineIndex
          ? modelQueries.blockIndexFromCharIndex(line, this.toCharIndex - 1)
          : line.blocks.length - 1;
      if (first === undefined || last === undefined) continue;
      blocks.push(...line.blocks.slice(first, last + 1));
    }
    return blocks;
  }

  #deepestCommonLevel(): [CursorRoute, CursorRoute] {
    let [from, to] = [this.fromSelected, this.toSelected];
    while (from.selected && to.selected && isSameElement(from, to)) {
      [from, to] = [from.selected, to.selected];
    }
    return [from, to];
  }
}

function isSameOrBefore(a: CursorRoute, b: CursorRoute): boolean {
  if (a.lineIndex !== b.lineIndex) return a.lineIndex < b.lineIndex;
  if (a.charIndex !== b.charIndex) return a.charIndex < b.charIndex;
  if (!a.selected || !b.selected) return !a.selected;
  if (areCellsOfOneTable(a, b)) {
    const cellA = tabularKeys.getTabularCellIndexFromKey(a.key as string);
    const cellB = tabularKeys.getTabularCellIndexFromKey(b.key as string);
    if (cellA.row !== cellB.row) return cellA.row < cellB.row;
    if (cellA.column !== cellB.column) return cellA.column < cellB.column;
  }
  return isSameOrBefore(a.selected, b.selected);
}

function joinStarts(from: CursorRoute, to: CursorRoute): CursorRoute {
  const { lineIndex, charIndex, key } = from;
  if (from.selected && to.selected && isSameElement(from, to)) {
    return { lineIndex, charIndex, key, selected: joinStarts(from.selected, to.selected) };
  }
  return areCellsOfOneTable(from, to) && from.key !== to.key
    ? { lineIndex, charIndex, keys: getCellKeysBetween(from, to) }
    : { lineIndex, charIndex };
}

function joinEnds({ fromSelected: from, toSelected: to, ...span }: SelectionRange): CursorRoute {
  if (from.selected && to.selected && isSameElement(from, to)) {
    return { ...to, selected: joinEnds(new SelectionRange(from.selected, to.selected)) };
  }
  return { lineIndex: span.toLineIndex, charIndex: span.toCharIndex };
}

function isSameElement(a: CursorRoute, b: CursorRoute): boolean {
  return isSamePosition(a, b) && (a.key ?? undefined) === (b.key ?? undefined);
}

function areCellsOfOneTable(a: CursorRoute, b: CursorRoute): boolean {
  return isSamePosition(a, b) && isCellKey(a.key) && isCellKey(b.key);
}

function isSamePosition(a: CursorRoute, b: CursorRoute): boolean {
  return a.lineIndex === b.lineIndex && a.charIndex === b.charIndex;
}

function isCellKey(key: string | undefined): boolean {
  return key !== undefined && tabularKeys.isKeyInTabularFormat(key);
}

function getCellKeysBetween(a: CursorRoute, b: CursorRoute): readonly string[] {
  return tableNavigation.getRangedKeys(a.key as string, b.key as string);
}
