import { memo } from "react";
import type { MathEditor } from "./MathEditor.tsx";

interface HiddenInputsProps {
  readonly editor: MathEditor;
  readonly label: string;
  /** Where the text can only be selected, an on-screen keyboard would be in the way. */
  readonly readOnly: boolean;
}

/**
 * The text area receives typing; the read-only input holds the focus without a keyboard. Drawn
 * once: React looks into every field that it draws again, also for a letter typed elsewhere.
 */
export const HiddenInputs = memo(({ editor, label, readOnly }: HiddenInputsProps) => {
  const { focusHandler, handlers } = editor;
  const { copyPasteHandler: clipboard, keyboardInputHandler: keyboard } = handlers;
  const events = {
    onCopy: (event: React.ClipboardEvent) => clipboard?.onCopy(event),
    onCut: (event: React.ClipboardEvent) => clipboard?.onCut(event),
    onPaste: (event: React.ClipboardEvent) => clipboard?.onPaste(event),
    onKeyDown: (event: React.KeyboardEvent) => keyboard?.onEditorKeyDown(event),
    onKeyUp: (event: React.KeyboardEvent) => keyboard?.onEditorKeyUp(event),
  };
  return (
    <>
      <hidden-input-wrapper>
        <textarea
          ref={focusHandler.getHiddenInputRef}
          aria-label={label}
          aria-description={
            editor.props.primary ? "F10 leads to the menu and the buttons" : undefined
          }
          spellCheck={false}
          autoCorrect="off"
          autoCapitalize="off"
          autoComplete="off"
          readOnly={readOnly}
          onInput={(event) => keyboard?.onEditorInput(event)}
          onCompositionStart={(event) => keyboard?.onEditorCompositionStart(event)}
          onCompositionEnd={(event) => keyboard?.onEditorCompositionEnd(event)}
          {...events}
        />
      </hidden-input-wrapper>
      <hidden-input-wrapper aria-hidden="true">
        <input
          ref={focusHandler.getHiddenFocusRef}
          className="focus-element"
          readOnly
          tabIndex={-1}
          onBlur={() => keyboard?.hideAllHotkeys()}
          {...events}
        />
      </hidden-input-wrapper>
    </>
  );
});
