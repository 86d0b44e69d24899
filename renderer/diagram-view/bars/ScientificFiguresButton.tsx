import { type ReactNode, useState } from "react";
import { moveFigure } from "../../figures/dialog/previewLayout.ts";
import { ScientificFigureDialog } from "../../figures/dialog/ScientificFigureDialog.tsx";
import { drawingTemplateRegistry } from "../../figures/templates/drawingTemplateRegistry.ts";
import type { FigureShape } from "../../figures/types.ts";
import { geometry } from "../../model/geometry/geometry.ts";
import type { Box, PageSettings, Point } from "../../model/records/types.ts";

export interface FigureInsertion {
  /** A new figure in the middle of what is visible. */
  create(): FigureShape;
  getPageSettings(): PageSettings;
  /** How wide the diagram is, or can become. */
  getWidth(): number;
  /** The box is what the figure takes with its labels. */
  insert(figure: FigureShape, drawn: Box): void;
}

const margin = 12;

/** Around a point, but with the labels inside the diagram. That grows for a large figure. */
function placeFigure(
  figure: FigureShape,
  middle: Point,
  room: number,
  drawn: Box = figure.data,
): readonly [figure: FigureShape, drawn: Box] {
  const { height, width } = geometry.rectWidthHeight(drawn);
  const side = Math.max(0, Math.min(margin, (room - width) / 2));
  const left = Math.max(side, Math.min(middle.x - width / 2, room - width - side));
  const top = Math.max(margin, middle.y - height / 2);
  const corner = { x: left, y: top };
  const box = { p1: corner, p2: { x: left + width, y: top + height } };
  return [moveFigure(figure, geometry.substractPoint(corner, drawn.p1)), box];
}

/** Opens the library of figures, and puts the chosen one into the diagram. */
export function ScientificFiguresButton({
  insertion,
  isDisabled,
}: {
  readonly insertion: FigureInsertion;
  readonly isDisabled: boolean;
}): ReactNode {
  const [figure, setFigure] = useState<FigureShape>();
  return (
    <>
      <button
        type="button"
        className="items-bar-item"
        title="Scientific figures"
        aria-label="Scientific figures…"
        aria-haspopup="dialog"
        aria-expanded={figure !== undefined}
        disabled={isDisabled}
        onClick={() => drawingTemplateRegistry.load().then(() => setFigure(insertion.create()))}
      >
        <svg className="bar-icon" viewBox="0 0 24 24" width="22" height="22" aria-hidden="true">
          <path d="M4 19L20 19L14 5ZM8.5 19A4.5 4.5 0 0 0 7.1 15.7" />
          <path d="M4 19h0M20 19h0M14 5h0" style={{ strokeWidth: 4 }} />
        </svg>
      </button>
      {figure && (
        <ScientificFigureDialog
          insertionShape={figure}
          pageSettings={insertion.getPageSettings()}
          onCancel={() => setFigure(undefined)}
          room={insertion.getWidth() - 2 * margin}
          onConfirm={(data, drawn) => {
            setFigure(undefined);
            const middle = geometry.getCenterPoint(figure.data);
            const placed = placeFigure({ ...figure, data }, middle, insertion.getWidth(), drawn);
            insertion.insert(...placed);
          }}
        />
      )}
    </>
  );
}
