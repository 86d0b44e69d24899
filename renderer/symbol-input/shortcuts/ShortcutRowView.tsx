/*
 * Draws one shortcut as a row to look at: its keys, its text line, its math line and buttons that
 * ask the parent to edit or delete it by id. It holds no state. Rows with unchanged props are
 * skipped by memo, which works because ShortcutManagerDialog passes the same callbacks at each
 * render and replaces just the entry that was changed.
 */
import { memo, useMemo } from "react";
import { MathEditor } from "../../editor-view/editor/MathEditor.tsx";
import type { LineModel, UserShortcut } from "../../model/records/types.ts";
import { Button } from "../../ui/controls/Button.tsx";
import { Icon } from "../../ui/icons/icons.tsx";
import { hotkeyLabel } from "../../ui/menus/hotkeyLabel.ts";
import { hotkeys } from "../../ui/menus/hotkeys.ts";
import type { ShortcutKey } from "./ShortcutInput.tsx";
import { type ShortcutMode, shortcutLineModel } from "./shortcutLineModel.ts";

interface ShortcutRowViewProps {
  readonly shortcutData: UserShortcut;
  readonly onRequestEdit: (id: string) => void;
  readonly onRequestDelete: (id: string) => void;
}

/** One shortcut of the user's list. */
export const ShortcutRowView = memo(function ShortcutRowView(props: ShortcutRowViewProps) {
  const { onRequestDelete, onRequestEdit, shortcutData } = props;
  const { id, mathModeLine, shortcut, textModeLine } = shortcutData;
  // The buttons show icons without words, so their titles name the shortcut they belong to.
  const name = hotkeyLabel.getText(shortcut);
  return (
    <div className="shortcut-row">
      <span className="shortcut-keys">{renderKeys(shortcut)}</span>
      <ShortcutLine mode="text" line={textModeLine} />
      <ShortcutLine mode="math" line={mathModeLine} />
      <span className="shortcut-actions">
        <Button variant="toolbar" title={`Edit ${name}`} onClick={() => onRequestEdit(id)}>
          <Icon name="edit" />
        </Button>
        <Button
          variant="toolbar"
          className="reject"
          title={`Delete ${name}`}
          onClick={() => onRequestDelete(id)}
        >
          <Icon name="delete" />
        </Button>
      </span>
    </div>
  );
});

function renderKeys(shortcut: ShortcutKey) {
  if (shortcut.type === "char-sequence") return shortcut.sequence;
  // A second key gets its own kbd after the others, with its text made from the key code alone.
  const { secondKeyCode } = shortcut;
  // A text such as "Alt+R" becomes the two keys "Alt" and "R". The parts serve as React keys too,
  // so they have to differ within one hotkey.
  const keys = hotkeys.hotkeyInfoToText(shortcut).split("+");
  return (
    <>
      {keys.map((key) => (
        <kbd key={key}>{key}</kbd>
      ))}
      {secondKeyCode && <kbd>{hotkeys.hotkeyInfoToText({ keyCode: secondKeyCode })}</kbd>}
    </>
  );
}

/**
 * A missing line and one without blocks both show "None" instead of an empty editor.
 */
function ShortcutLine({ mode, line }: { mode: ShortcutMode; line: LineModel | undefined }) {
  // Wrapping builds a new model object at each call; this keeps the same one while line and mode
  // stay the same. It runs for a missing line too, since a hook can't stand behind a condition.
  const model = useMemo(() => shortcutLineModel.wrap(line, mode), [line, mode]);
  return (
    <span className="shortcut-line">
      {line?.blocks.length ? (
        <MathEditor readOnly preventFocusOnCreated model={model} />
      ) : (
        <span className="shortcut-none">None</span>
      )}
    </span>
  );
}
