/*
 * Draws the open note as a text field on coloured paper, with messages and a row of buttons below.
 * It keeps no draft of its own: text and colours come in as props, and changes go out through
 * `onChange` as the fields that differ. Saving, deleting and the other commands are left to the
 * owner as well. A read-only card keeps just the close button.
 */
import { type KeyboardEvent, type Ref, useId } from "react";
import { TextBackgroundColorPicker, TextColorPicker } from "../../fields/TextColorPickers.tsx";
import { ToolbarButton } from "../../fields/ToolbarButton.tsx";
import type { ColorValue } from "../../model/records/types.ts";
import { colorUtils } from "../../model/styles/colorUtils.ts";
import { Icon, type IconName } from "../../ui/icons/icons.tsx";
import type { ColorPickerProps } from "../../ui/pickers/ColorPicker.tsx";

/** What the user writes, before it is part of the document. */
export interface NoteDraft {
  /**
   * The text as typed, which may still be blank or differ from the stored note.
   */
  readonly draft: string;
  readonly backgroundColor: string;
  readonly textColor: string;
}

interface NoteCardProps extends NoteDraft {
  readonly id: string;
  readonly readOnly: boolean;
  /** Its content is gone. */
  readonly detached: boolean;
  readonly error?: string | undefined;
  readonly inputRef: Ref<HTMLTextAreaElement>;
  readonly requestPickerSettings: ColorPickerProps["requestPickerSettings"];
  /**
   * Gets just the changed fields; the owner has to merge them into the draft.
   */
  readonly onChange: (change: Partial<NoteDraft>) => void;
  readonly onSave: () => void;
  readonly onReattach: () => void;
  readonly onDelete: () => void;
  readonly onClose: () => void;
}

/** The open note: here it is written, coloured, moved to other content and deleted. */
export function NoteCard(props: NoteCardProps) {
  const { id, draft, backgroundColor, textColor, readOnly, detached, error } = props;
  // Ties the message to the text field, so that a screen reader reads the error along with it.
  const errorId = useId();
  const keyDown = (event: KeyboardEvent) => {
    // Ctrl+Enter or Cmd+Enter saves. A plain Enter falls through to the text field and starts a
    // new line.
    if (event.key !== "Enter" || !(event.ctrlKey || event.metaKey) || readOnly) return;
    event.preventDefault();
    props.onSave();
  };
  return (
    <>
      <div className="note-paper" data-note-card={id} style={{ backgroundColor, color: textColor }}>
        <textarea
          ref={props.inputRef}
          aria-label="Note"
          aria-invalid={error ? true : undefined}
          aria-describedby={error && errorId}
          rows={5}
          placeholder="Add a note…"
          readOnly={readOnly}
          value={draft}
          onChange={(event) => props.onChange({ draft: event.target.value })}
          onKeyDown={keyDown}
        />
      </div>
      {error && (
        <p id={errorId} className="note-message" role="alert">
          {error}
        </p>
      )}
      {detached && (
        <p className="note-message">Attachment removed. Select content to reattach this note.</p>
      )}
      <div className="note-actions" role="toolbar" aria-label="Note actions">
        {!readOnly && <NoteTools {...props} />}
        <NoteButton title="Close note" icon="close" onPress={props.onClose} isLast />
      </div>
    </>
  );
}

function NoteTools(props: NoteCardProps) {
  // The paper can be without a colour, which CSS calls "transparent" and the picker "none". The
  // value is translated on the way in here, and back by `toCss`.
  const { backgroundColor, textColor, requestPickerSettings, onChange } = props;
  const pickerProps = { requestPickerSettings, stopPropagation: true };
  return (
    <>
      <fieldset aria-label="Note background color">
        <TextBackgroundColorPicker
          {...pickerProps}
          value={backgroundColor === "transparent" ? "none" : backgroundColor}
          onItemSelect={(color) => onChange({ backgroundColor: toCss(color, "transparent") })}
        />
      </fieldset>
      <fieldset aria-label="Note text color">
        <TextColorPicker
          {...pickerProps}
          value={textColor}
          onItemSelect={(color) => onChange({ textColor: toCss(color, textColor) })}
        />
      </fieldset>
      <NoteButton title="Save note" icon="check" onPress={props.onSave} />
      <NoteButton title="Reattach to selection" icon="link" onPress={props.onReattach} />
      <NoteButton title="Delete note" icon="delete" onPress={props.onDelete} isDanger />
    </>
  );
}

interface NoteButtonProps {
  readonly title: string;
  readonly icon: IconName;
  readonly onPress: () => void;
  readonly isDanger?: boolean;
  readonly isLast?: boolean;
}

function NoteButton({ title, icon, onPress, isDanger, isLast }: NoteButtonProps) {
  // The danger class wins if both flags are set.
  const className = isDanger ? "note-delete" : isLast ? "note-close" : undefined;
  return (
    <ToolbarButton title={title} onPress={onPress} className={className}>
      <Icon name={icon} />
    </ToolbarButton>
  );
}

/**
 * No colour, or "none", gives the fallback. For the paper that is "transparent", which removes the
 * colour; for the text it is the present colour, so choosing "none" there changes nothing.
 */
function toCss(color: ColorValue | null, fallback: string): string {
  return color && color !== "none" ? colorUtils.getHtmlColor(color) : fallback;
}
