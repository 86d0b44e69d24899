import { mergedCellLineInfo } from "../../model/tables/mergedCellLineInfo.ts";
import type { TableAxis } from "../../model/tables/tableCells.ts";
import { getSafeLineInfo, type LatexTableBlock } from "./latexTableBlock.ts";

/** In pixels of the unzoomed page, from the block's top left corner. */
export interface SectionRect {
  readonly left: number;
  readonly top: number;
  readonly right: number;
  readonly bottom: number;
}

export interface MeasuredCell {
  readonly rIndex: number;
  readonly cIndex: number;
  readonly rowSpan: number;
  readonly colSpan: number;
  readonly rect: SectionRect;
}

export interface RuleSections {
  /** Of a horizontal rule each column is a section, of a vertical one each row. */
  readonly borders: readonly {
    readonly lineIndex: number;
    readonly sectionIndex: number;
    readonly rect: SectionRect;
  }[];
  readonly fullLines: readonly {
    readonly lineIndex: number;
    readonly rect: SectionRect;
    readonly booktabRule?: boolean | undefined;
  }[];
}

/** Where a row or a column begins and ends. */
interface Extent {
  readonly from: number;
  readonly to: number;
}

/** How far the clickable strip of a rule reaches to both sides of it. */
const reach = 4;

/** Where the rules of a drawn table are, and the sections in which they can be toggled. */
export const tableSectionGeometry = {
  calculateHorizontalSections(
    cells: readonly MeasuredCell[],
    table: LatexTableBlock,
  ): RuleSections {
    const { hLineHiddenPositions } = mergedCellLineInfo.extractInformation(table);
    const { borders, fullLines } = calculateSections(
      getExtents(cells, "row", table.row),
      getExtents(cells, "column", table.column),
      hLineHiddenPositions,
      (line, along) => ({ left: along.from, right: along.to, top: line.from, bottom: line.to }),
    );
    return {
      borders,
      fullLines: fullLines.map((line) => {
        const { booktabRule } = getSafeLineInfo(table.hLines, line.lineIndex);
        return { ...line, booktabRule };
      }),
    };
  },

  calculateVerticalSections(cells: readonly MeasuredCell[], table: LatexTableBlock): RuleSections {
    const { vLineHiddenPositions } = mergedCellLineInfo.extractInformation(table);
    return calculateSections(
      getExtents(cells, "column", table.column),
      getExtents(cells, "row", table.row),
      vLineHiddenPositions,
      (line, along) => ({ left: line.from, right: line.to, top: along.from, bottom: along.to }),
    );
  },
};

function calculateSections(
  parts: readonly Extent[],
  crossParts: readonly Extent[],
  insideMerged: readonly { readonly lineIndex: number; readonly sectionIndex: number }[],
  createRect: (line: Extent, along: Extent) => SectionRect,
): RuleSections {
  const [first, last] = [parts[0], parts.at(-1)];
  const [crossFirst, crossLast] = [crossParts[0], crossParts.at(-1)];
  if (!first || !last || !crossFirst || !crossLast) return { borders: [], fullLines: [] };
  const hidden = new Set(insideMerged.map((at) => `${at.lineIndex}_${at.sectionIndex}`));
  // Between two rows there is room when several rules stand there.
  const lines = Array.from({ length: parts.length + 1 }, (_, index) => ({
    from: parts[index - 1]?.to ?? first.from,
    to: parts[index]?.from ?? last.to,
  }));
  return {
    borders: lines.flatMap(({ from, to }, lineIndex) =>
      crossParts.flatMap((along, sectionIndex) =>
        hidden.has(`${lineIndex}_${sectionIndex}`)
          ? []
          : [
              {
                lineIndex,
                sectionIndex,
                rect: createRect({ from: from - reach, to: to + reach }, along),
              },
            ],
      ),
    ),
    fullLines: lines.map((line, lineIndex) => ({
      lineIndex,
      rect: createRect(line, { from: crossFirst.from, to: crossLast.to }),
    })),
  };
}

/** Of rows or columns. One that lies under merged cells as a whole takes its share of them. */
function getExtents(cells: readonly MeasuredCell[], axis: TableAxis, count: number): Extent[] {
  const starts: (number | undefined)[] = new Array(count);
  const ends: (number | undefined)[] = new Array(count);
  for (const { cIndex, colSpan, rIndex, rect, rowSpan } of cells) {
    const [index, span, from, to] =
      axis === "row"
        ? [rIndex, rowSpan, rect.top, rect.bottom]
        : [cIndex, colSpan, rect.left, rect.right];
    starts[index] = from;
    ends[index + span - 1] = to;
  }
  const extents: Extent[] = [];
  for (let index = 0; index < count; index += 1) {
    const from = starts[index] ?? extents[index - 1]?.to ?? 0;
    const endIndex = ends.findIndex((end, at) => at >= index && end !== undefined);
    const end = ends[endIndex] ?? from;
    extents.push({ from, to: from + (end - from) / (Math.max(endIndex, index) - index + 1) });
  }
  return extents;
}
