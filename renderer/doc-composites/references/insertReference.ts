import type { MathEditor } from "../../editor-view/editor/MathEditor.tsx";
import type { DialogHandler } from "../../editor-view/lazy/handlerRenderSelect.ts";
import { scheduler } from "../../model/environment/scheduler.ts";
import { symbolRegistry } from "../../symbols/symbolRegistry.ts";

/** Closes the dialog in which the target was chosen, and puts a reference to it at the caret. */
export function insertReference(
  editor: MathEditor,
  dialog: DialogHandler,
  command: string,
  tagId: string,
): void {
  const info = symbolRegistry.getByName(command);
  editor.closeRender(dialog);
  // The dialog gives the focus back first.
  if (info) scheduler.next(() => editor.insertBySymbolInfo({ ...info, tagId }));
}
