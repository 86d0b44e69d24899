/*
 * Renders a bar button that loads the drawing templates, has the insertion object create a figure,
 * and keeps that figure in state while the dialog is open. Cancelling and confirming both clear
 * the state, which closes the dialog. Only confirming calls insert, with the dialog's data merged
 * into the created figure.
 */
import { type ReactNode, useState } from "react";
import { drawingTemplateRegistry } from "../../figures/drawingTemplateRegistry.ts";
import { ScientificFigureDialog } from "../../figures/ScientificFigureDialog.tsx";
import type { FigureShape } from "../../figures/types.ts";
import type { PageSettings } from "../../model/types.ts";

export interface FigureInsertion {
  /** A new figure in the middle of what is visible. */
  create(): FigureShape;
  getPageSettings(): PageSettings;
  insert(figure: FigureShape): void;
}

/** Opens the library of figures, and puts the chosen one into the diagram. */
export function ScientificFiguresButton({
  insertion,
  isDisabled,
}: {
  readonly insertion: FigureInsertion;
  readonly isDisabled: boolean;
}): ReactNode {
  // Doubles as the open flag: undefined means closed. It is set only once the templates have
  // loaded, so the dialog never renders before them, and a load that fails leaves it closed.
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
        tabIndex={-1}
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
          onConfirm={(data) => {
            // These two points come from the created figure and are spread last, so they win over
            // any in the dialog's data. Everything else in the old data is replaced, not merged.
            const { p1, p2 } = figure.data;
            setFigure(undefined);
            insertion.insert({ ...figure, data: { ...data, p1, p2 } });
          }}
        />
      )}
    </>
  );
}
