import type { ViewElement } from "../../editor-view/types.ts";
import type { Footnote } from "./Footnote.tsx";

/**
 * Numbers the footnotes of an editor as they stand in its page, and tells their order. Those of
 * editors inside it, such as a note's own, don't count.
 */
export function footnoteNumbering(editor: HTMLElement): readonly { readonly id: string }[] {
  const views = Array.from(
    editor.querySelectorAll<ViewElement<Footnote>>(".footnote-symbol"),
    (element) => (element.closest("math-type") === editor ? element.componentInstance : undefined),
  ).filter((view) => view !== undefined);
  for (const [index, view] of views.entries()) view.setNumber(index + 1);
  return views.map((view) => ({ id: view.getModel().id }));
}
