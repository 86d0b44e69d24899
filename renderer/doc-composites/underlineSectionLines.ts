import { editAreaDom } from "../editor-view/editAreaDom.ts";
import type { DocZoomContainer, ZoomRect } from "../editor-view/types.ts";
import { zoomRectGeometry } from "../editor-view/zoomRectGeometry.ts";
import { rounding } from "../model/geometry/rounding.ts";
import { drawSvgPath } from "./svgPath.ts";

export interface UnderlineOptions {
  /** "dotted" and "dashed" are known; everything else is solid. */
  readonly lineType: string;
  readonly color: string;
  /** Under the text too, and not only where there is room to write. */
  readonly lineOnText: boolean;
}

interface MeasuredText {
  /** What is written: the lines go around it. */
  readonly content: ZoomRect[];
  /** Blanks between words that the user made with tabs. */
  readonly tabs: ZoomRect[];
  /** The bottoms of the visual lines. */
  readonly baseLines: number[];
}

type Stretch = readonly [left: number, right: number];

/** Fonts of different sizes end at slightly different heights, and stand on one line all the same. */
const tolerance = 3;
const dashes: Readonly<Record<string, string>> = { dotted: "1", dashed: "4 2" };

/** The ruled lines of a section, measured on its drawn text. */
export const underlineSectionLines = {
  /** @param section its `compositeblock` @param host what covers the section */
  generate(
    section: HTMLElement,
    host: Element,
    { color, lineOnText, lineType }: UnderlineOptions,
    zoom: DocZoomContainer,
  ): void {
    const text = measureText(section, zoom);
    const { left, right, top } = zoomRectGeometry.getBCRect(section, zoom);
    const segments = text.baseLines.flatMap((baseLine) => {
      const gaps = lineOnText
        ? [[left, right] as const]
        : baseLineToGaps(baseLine, text.content, left, right);
      return gaps.map((gap) => [baseLine, gap] as const);
    });
    if (!lineOnText) {
      for (const tab of text.tabs) {
        const baseLine = text.baseLines.find((y) => crosses(tab, y));
        if (baseLine !== undefined) segments.push([baseLine, [tab.left, tab.right]]);
      }
    }
    const path = segments.map(([baseLine, [from, to]]) => {
      const y = rounding.round2(baseLine - top - 2);
      return `M${rounding.round2(from - left)},${y} L${rounding.round2(to - left)},${y}`;
    });
    const dash = dashes[lineType];
    drawSvgPath(
      host,
      { width: "100%", height: "100%" },
      { d: path.join(" "), stroke: color, ...(dash && { "stroke-dasharray": dash }) },
    );
  },
};

function measureText(section: HTMLElement, zoom: DocZoomContainer): MeasuredText {
  const found: MeasuredText = { content: [], tabs: [], baseLines: [] };
  const area = section.querySelector<HTMLElement>(":scope > editarea");
  for (const line of area ? editAreaDom.findEditLines(area) : []) {
    const empty = editAreaDom.getEmptyBlock(line);
    if (empty) {
      const rect = zoomRectGeometry.getBCRect(empty, zoom);
      addText(found, [{ ...rect, right: rect.left }]);
    }
    const blocks = editAreaDom.findBlocks(line);
    const isBlank = blocks.every((one) => editAreaDom.isChar(one) && !one.textContent?.trim());
    for (const block of blocks) {
      if (editAreaDom.isChar(block)) {
        const rects = zoomRectGeometry.getBCRects(block, zoom);
        // A line that holds only a blank is there to be written on from its beginning.
        addText(found, isBlank ? rects.map((rect) => ({ ...rect, right: rect.left })) : rects);
        found.tabs.push(...getTabRects(block, zoom));
      } else found.content.push(zoomRectGeometry.getBCRect(block, zoom));
    }
  }
  return found;
}

function addText({ baseLines, content }: MeasuredText, rects: readonly ZoomRect[]): void {
  content.push(...rects);
  for (const { bottom } of rects) {
    if (!baseLines.some((known) => Math.abs(known - bottom) < tolerance)) baseLines.push(bottom);
  }
}

function getTabRects(block: HTMLElement, zoom: DocZoomContainer): readonly ZoomRect[] {
  return Array.from((block.textContent ?? "").matchAll(/\t+/g), ({ 0: run, index }) =>
    zoomRectGeometry.getBCRect(
      editAreaDom.rangeFrom2Indexes(block, index, index + run.length),
      zoom,
    ),
  );
}

/** What is blank on a visual line, from edge to edge. */
function baseLineToGaps(
  baseLine: number,
  content: readonly ZoomRect[],
  left: number,
  right: number,
): readonly Stretch[] {
  const written = content
    .filter((rect) => crosses(rect, baseLine))
    .sort((a, b) => a.right - b.right);
  const edges = [{ left, right: left }, ...written, { left: right, right }];
  return edges
    .slice(1)
    .map((rect, index): Stretch => [edges[index]?.right ?? left, rect.left])
    .filter(([from, to]) => to - from > tolerance);
}

const crosses = ({ bottom, top }: ZoomRect, baseLine: number): boolean =>
  top < baseLine && baseLine <= bottom;
