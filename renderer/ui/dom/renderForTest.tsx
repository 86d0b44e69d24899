import type { ReactNode } from "react";
import { createRoot } from "react-dom/client";
import { modalService } from "../dialogs/modalService.tsx";
import { batchedUpdates } from "./batchedUpdates.ts";
import "../theme.css";

/** Draws the content beside a modal layer, as the application does. Returns what draws anew. */
export function renderForTest(content: ReactNode) {
  const ModalDialogRoot = modalService.getModalDialogContainer();
  const container = document.createElement("div");
  document.body.replaceChildren(container);
  const root = createRoot(container);
  const draw = (next: ReactNode) =>
    batchedUpdates.in(() =>
      root.render(
        <>
          {next}
          <ModalDialogRoot />
        </>,
      ),
    );
  draw(content);
  return draw;
}
