import type { CSSProperties } from "react";
import type { TableBlock } from "../../model/tables/tableBlock.ts";

interface FittedWidths {
  /** Of the element around the table. The table and its caption take their place from it. */
  readonly frame?: CSSProperties;
  readonly columns: readonly (string | undefined)[];
}

/** What a column without a width of its own keeps, in pixels. */
const narrowest = 80;

/**
 * Widths are those of the page on which a border was dragged. In a narrower line, on the screen or on
 * paper, the columns shrink by the same share. The browser takes no percentages in `min()` there, but
 * parts of the frame (`cqw`), which is as wide as the line.
 */
export function getFittedWidths({ column, columnWidths, style }: TableBlock): FittedWidths {
  const { left = 0, width = 0 } = style ?? {};
  const widths = Array.from({ length: column }, (_, index) => columnWidths?.[index] || 0);
  const set = widths.filter((own) => own > 0);
  if (set.length === 0 && width <= 0) return { columns: [] };
  const sum = set.reduce((total, own) => total + own, 0);
  const needed = sum + (column - set.length) * Math.min(narrowest, sum / set.length || narrowest);
  // An aligned line leaves the indent out.
  const room = "(100cqw - var(--table-indent))";
  // The border takes a pixel.
  const columnRoom = `(${room} - 1px)`;
  return {
    // Where the frame is to be as wide as its content, it says itself how wide that is.
    frame: {
      containerType: "inline-size",
      containIntrinsicInlineSize: `calc(var(--table-indent) + ${width > 0 ? width : needed}px)`,
      "--table-indent": `${left}px`,
      "--table-width": width > 0 ? `min(${width}px, ${room})` : `calc${room}`,
    } as CSSProperties,
    columns: widths.map((own) =>
      own > 0 ? `min(${own}px, ${own / needed} * ${columnRoom})` : undefined,
    ),
  };
}
