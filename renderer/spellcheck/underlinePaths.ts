// The underlines of misspelt words in a rendered line, as the paths of an SVG.
import { editAreaDom } from "../editor-view/editAreaDom.ts";
import type { ZoomRect } from "../editor-view/types.ts";
import { zoomRectGeometry } from "../editor-view/zoomRectGeometry.ts";
import type { CharRange, SpellCheckLineResult } from "./types.ts";

const step = 4;
const height = 2;

/** One path for each word; none for a word that is too narrow. */
export function buildUnderlinePaths(
  line: HTMLElement,
  { charRanges, compositeBlocks }: SpellCheckLineResult,
  origin: ZoomRect,
): string[] {
  const blocks = toBlockInfo(line);
  const own = charRanges.map((range) =>
    measureWord(blocks, range, origin).map(buildPathFromRect).filter(Boolean).join(" "),
  );
  const inner = compositeBlocks.flatMap(({ charIndex, editors }) => {
    const block = blocks.find(({ isText, start }) => !isText && start === charIndex)?.block;
    const view = block && (editAreaDom.viewOf(block) as ElementsView | undefined);
    return editors.flatMap(({ key, lines }) => {
      const area = view?.getEditorDomByKey?.(key);
      return lines.flatMap((result) => {
        const innerLine = area && editAreaDom.findLineByIndex(area, result.lineIndex);
        return innerLine && isNearWindow(innerLine)
          ? buildUnderlinePaths(innerLine, result, origin)
          : [];
      });
    });
  });
  return [...own.filter(Boolean), ...inner];
}

/** A zigzag that hangs from the text's bottom edge. */
function buildPathFromRect({ left, right, bottom }: Omit<ZoomRect, "zc" | "top">): string {
  const steps = Math.floor((right - left) / step);
  const points: string[] = [];
  for (let index = 0; index < steps; index++) {
    const x = left + step * index;
    points.push(
      `${Math.round(x)},${Math.round(bottom + height)}`,
      `${Math.round(x + step / 2)},${Math.round(bottom)}`,
      `${Math.round(x + step)},${Math.round(bottom + height)}`,
    );
  }
  return points.length > 0 ? `M${points.join("L")}` : "";
}

interface ElementsView {
  getEditorDomByKey?(key: string): HTMLElement | undefined;
}

interface BlockInfo {
  readonly block: HTMLElement;
  readonly isText: boolean;
  /** In the positions of the results; the end is that of the next block. */
  readonly start: number;
  readonly end: number;
}

function toBlockInfo(line: HTMLElement): BlockInfo[] {
  let end = 0;
  return editAreaDom.findBlocks(line).map((block) => {
    const start = end;
    const isText = !editAreaDom.isNonChar(block);
    end += isText ? (block.textContent?.length ?? 0) : 1;
    return { block, isText, start, end };
  });
}

/** One rectangle for each visual line, also for a word in several styles. */
function measureWord(
  blocks: readonly BlockInfo[],
  { from, to }: CharRange,
  origin: ZoomRect,
): ZoomRect[] {
  const rects = blocks
    .filter(({ isText, start, end }) => isText && start <= to && end > from)
    .flatMap(({ block, end, start }) =>
      measureText(block, Math.max(from, start) - start, Math.min(to + 1, end) - start, origin),
    );
  const joined: ZoomRect[] = [];
  for (const rect of rects) {
    const last = joined.at(-1);
    if (last && rect.top < last.bottom && rect.bottom > last.top) {
      joined[joined.length - 1] = {
        ...last,
        left: Math.min(last.left, rect.left),
        right: Math.max(last.right, rect.right),
        bottom: Math.max(last.bottom, rect.bottom),
      };
    } else {
      joined.push(rect);
    }
  }
  return joined;
}

/** One for all: the browser corrects every living range whenever an element goes. */
let measuredRange: Range | undefined;

function measureText(block: HTMLElement, from: number, to: number, origin: ZoomRect): ZoomRect[] {
  const text = block.firstChild;
  // An element that is about to be drawn anew may hold less than its line's record says.
  if (!(text instanceof Text) || to > text.length) return [];
  measuredRange ??= document.createRange();
  measuredRange.setStart(text, from);
  measuredRange.setEnd(text, to);
  return zoomRectGeometry.getBCRectsToRect(measuredRange, origin);
}

/** A table may be longer than many windows. */
function isNearWindow(line: HTMLElement): boolean {
  const { bottom, top } = line.getBoundingClientRect();
  return bottom > -window.innerHeight / 2 && top < window.innerHeight * 1.5;
}
