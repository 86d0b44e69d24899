import type { MathEditor } from "../editor-view/MathEditor.tsx";

/** Whether a table or an image may stand at the caret: not in code, captions and plain fields. */
export function acceptsBlock(editor: MathEditor, command: string): boolean {
  const cm = editor.getContainerModel();
  const isPlain = cm.isPlainTextOnly() || cm.insideCodeSection() || cm.isRestrictedTextMode();
  return !isPlain && (editor.props.rootSymbolSupports?.includes(command) ?? true);
}
