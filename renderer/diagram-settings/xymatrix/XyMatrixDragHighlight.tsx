import { type ReactNode, type RefObject, useLayoutEffect, useState } from "react";

/** What is dragged, and where it would go. */
export interface GridDrag {
  readonly kind: "row" | "column";
  readonly from: number;
  readonly over?: number | undefined;
}

interface Frame {
  readonly left: number;
  readonly top: number;
  readonly width: number;
  readonly height: number;
}

/** Dims the table while one of its rows or columns is dragged, and marks the place it would take. */
export function XyMatrixDragHighlight({
  drag,
  table,
}: {
  readonly drag: GridDrag | undefined;
  readonly table: RefObject<HTMLTableElement | null>;
}): ReactNode {
  const [frame, setFrame] = useState<Frame>();
  useLayoutEffect(() => {
    setFrame(table.current && drag?.over !== undefined ? measure(table.current, drag) : undefined);
  }, [drag, table]);
  if (!drag) return null;
  return (
    <div className="xymatrix-drag-veil">
      {frame && <div className="xymatrix-drag-target" style={frame} />}
    </div>
  );
}

/** The first row and the first column of the table hold the handles. */
function measure(table: HTMLTableElement, { kind, over = 0 }: GridDrag): Frame | undefined {
  const rows = [...table.rows];
  const parts = kind === "row" ? [rows[over + 1]] : rows.map((row) => row.cells[over + 1]);
  const boxes = parts.flatMap((part) => (part ? [part.getBoundingClientRect()] : []));
  if (boxes.length === 0) return undefined;
  const base = table.getBoundingClientRect();
  const left = Math.min(...boxes.map((box) => box.left));
  const top = Math.min(...boxes.map((box) => box.top));
  return {
    left: left - base.left,
    top: top - base.top,
    width: Math.max(...boxes.map((box) => box.right)) - left,
    height: Math.max(...boxes.map((box) => box.bottom)) - top,
  };
}
