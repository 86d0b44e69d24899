import { editAreaDom } from "../../editor-view/editAreaDom.ts";
import { rounding } from "../../model/geometry/rounding.ts";
import { remainderKeys } from "../../model/records/remainderKeys.ts";

interface Box {
  readonly left: number;
  readonly top: number;
  readonly right: number;
  readonly bottom: number;
}

/** Where something stands in the block, in pixels at zoom 1. */
export type Measure = (target: Element | Range) => Box;

const shortest = 10;
const { round2 } = rounding;

/**
 * The rules under the numbers that are taken away. Each spans its number and the one above it,
 * without the blanks that put them in their place.
 */
export function getUnderlines(areas: ReadonlyMap<string, HTMLElement>, measure: Measure): string {
  let above: HTMLElement | undefined;
  return remainderKeys
    .getRemaindersSortedKeys1([...areas.keys()])
    .map((key) => {
      const area = areas.get(key) as HTMLElement;
      if (remainderKeys.parseRemainderIndex(key) % 2 === 1) {
        above = area;
        return "";
      }
      const extents = [area, ...(above ? [above] : [])].map((one) => getExtent(one, measure));
      const left = round2(Math.min(...extents.map((extent) => extent.left)));
      const right = round2(Math.max(...extents.map((extent) => extent.right)));
      const y = round2(measure(area).bottom);
      return `M${left},${y} L${right},${y} `;
    })
    .join("");
}

/** Of what is written in the area's last line. */
function getExtent(area: HTMLElement, measure: Measure): { left: number; right: number } {
  const line = editAreaDom.getLastEditLine(area);
  const blocks = line ? editAreaDom.findBlocks(line) : [];
  const find = (from: readonly HTMLElement[], side: "left" | "right") => {
    for (const block of from) {
      const edge = getEdge(block, side);
      if (edge) return measure(edge)[side];
    }
    return undefined;
  };
  const left = find(blocks, "left") ?? measure(area).left;
  const right = find(blocks.toReversed(), "right") ?? left;
  return { left, right: Math.max(right, left + shortest) };
}

/** The first or last character that is no blank, or the whole block when it isn't text. */
function getEdge(block: HTMLElement, side: "left" | "right"): Element | Range | undefined {
  if (!editAreaDom.isChar(block)) return block;
  const text = block.textContent ?? "";
  const trimmed = side === "left" ? text.replace(/^ +(?=.)/, "") : text.replace(/ +$/, "");
  if (!trimmed) return undefined;
  const index = side === "left" ? text.length - trimmed.length : trimmed.length - 1;
  return editAreaDom.rangeFrom2Indexes(block, index, index + 1);
}
