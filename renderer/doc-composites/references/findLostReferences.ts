/*
 * Draws the whole page and then filters its blocks down to those whose reference finds no number.
 * Both the block models and the lookup are those of the given editor.
 */
import type { CompositeBlockView } from "../../editor-view/CompositeBlockView.tsx";
import { drawWholePage } from "../../editor-view/lazy/drawWholePage.ts";
import type { MathTypeFuncs, ViewElement } from "../../editor-view/types.ts";
import { references } from "../../model/numbering/references.ts";

/** The references and citations on the page that show a question mark. */
export function findLostReferences(editor: MathTypeFuncs): readonly HTMLElement[] {
  const page = editor.getMathTypeHtmlElement();
  // Has to come before the query: lines left undrawn by lazy rendering have no block elements to
  // find.
  drawWholePage(page);
  const blocks = page?.querySelectorAll<ViewElement<CompositeBlockView>>("compositeblock") ?? [];
  return [...blocks].filter(({ componentInstance }) => {
    const block = componentInstance?.getModel();
    return block && references.isLost(block, editor.findNumber);
  });
}
