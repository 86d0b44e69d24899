import type { CSSProperties } from "react";
import type { TableBlock } from "../../model/tables/tableBlock.ts";
import { usualWidth } from "./tableColumnShares.ts";

interface FittedWidths {
  /** Of the element around the table. The table and its caption take their place from it. */
  readonly frame?: CSSProperties;
  readonly columns: readonly (string | undefined)[];
}

/** What a column without a width of its own has at least, in pixels. */
const narrowest = 80;

/**
 * Widths are those of the page on which a border was dragged. In a narrower line, on the screen or on
 * paper, all columns shrink by the same share, whether they were dragged or not, as each may hold a word
 * that just fits. Only those that are narrow beside the others, as "No.", keep their width until the
 * others have lost half of theirs. The browser takes no percentages in `min()` there, but parts of the
 * frame (`cqw`), which is as wide as the line.
 */
export function getFittedWidths({ column, columnWidths, style }: TableBlock): FittedWidths {
  const { left = 0, width = 0 } = style ?? {};
  const widths = Array.from({ length: column }, (_, index) => columnWidths?.[index] || 0);
  const set = widths.filter((own) => own > 0);
  if (set.length === 0 && width <= 0) return { columns: [] };
  // A drag moves width only between two columns, so that the others are as wide as these on average.
  // What was set in another way may leave them less.
  const rest = ((width || usualWidth) - sum(set)) / (column - set.length);
  const automatic = Math.min(sum(set) / set.length || narrowest, Math.max(narrowest, rest));
  const wanted = widths.map((own) => own || automatic);
  const needed = sum(wanted);
  const kept = wanted.map((own) => (own < needed / column / 2 ? own : own / 2));
  const least = sum(kept);
  // An aligned line leaves the indent out.
  const room = "(100cqw - var(--table-indent))";
  // The border takes a pixel.
  const columnRoom = `(${room} - 1px)`;
  const shrink = (own: number, keeps: number) => {
    const part = (own - keeps) / (needed - least || 1);
    const above = `${part} * max(0px, ${columnRoom} - ${least}px)`;
    return `min(${own}px, min(${keeps}px, ${keeps / least} * ${columnRoom}) + ${above})`;
  };
  return {
    // Where the frame is to be as wide as its content, it says itself how wide that is.
    frame: {
      containerType: "inline-size",
      containIntrinsicInlineSize: `calc(var(--table-indent) + ${width > 0 ? width : needed}px)`,
      "--table-indent": `${left}px`,
      "--table-width": width > 0 ? `min(${width}px, ${room})` : `calc${room}`,
    } as CSSProperties,
    columns: widths.map((own, index) => (own > 0 ? shrink(own, kept[index] ?? own) : undefined)),
  };
}

const sum = (widths: readonly number[]): number =>
  widths.reduce((total, width) => total + width, 0);
