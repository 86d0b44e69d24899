import type { ReactElement } from "react";
import type { MathEditor } from "../editor-view/editor/MathEditor.tsx";
import type { ToolbarSlot } from "../editor-view/types.ts";

/**
 * For what a handler shows in one slot of the toolbar. While the slot would look the same it hands
 * over the same element, so after a typed letter the toolbar draws nothing.
 */
export function createSlotContent<Info>(
  editor: MathEditor,
  key: ToolbarSlot,
  draw: (info: Info) => ReactElement,
) {
  let shown: { readonly infoText: string; readonly component: ReactElement } | undefined;
  return (info: Info): void => {
    const infoText = JSON.stringify(info);
    if (shown?.infoText !== infoText) shown = { infoText, component: draw(info) };
    const { component } = shown;
    editor.handlers.toolbarHandler?.requestRenderToolBarComponent({ type: "add", key, component });
  };
}
