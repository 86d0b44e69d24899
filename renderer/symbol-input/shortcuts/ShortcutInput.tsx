import { Component, type KeyboardEvent, type ReactNode } from "react";
import { graphemeText } from "../../model/records/graphemeText.ts";
import type { UserShortcut } from "../../model/records/types.ts";
import { TextInput } from "../../ui/controls/formParts.tsx";
import { isModifierKey } from "../../ui/dom/isModifierKey.ts";
import { hotkeyLabel } from "../../ui/menus/hotkeyLabel.ts";
import { hotkeys } from "../../ui/menus/hotkeys.ts";

export type ShortcutKey = UserShortcut["shortcut"];

interface ShortcutInputProps {
  readonly shortcut: ShortcutKey;
  readonly isWrong: boolean;
  readonly describedBy: string;
  readonly onShortcutChange: (shortcut: ShortcutKey) => void;
}

/** What is wrong with the keys themselves. */
export function findShortcutError(shortcut: ShortcutKey): string | undefined {
  if (shortcut.type === "hot-key") return shortcut.modifierOnly ? "Character required" : undefined;
  if (graphemeText.length(shortcut.sequence) < 2) return "At least two characters";
  return /[()[\]{}]/.test(shortcut.sequence) ? "()[]{} it not allowed" : undefined;
}

/** Takes a typed text as a sequence of characters, and keys held with Ctrl, Cmd or Alt as a hotkey. */
export class ShortcutInput extends Component<ShortcutInputProps> {
  private readonly handleKey = (event: KeyboardEvent): void => {
    const { shortcut, onShortcutChange } = this.props;
    const next = readHotkey(event, shortcut) ?? readPlainKey(event, shortcut);
    if (!next) return;
    event.preventDefault();
    event.stopPropagation();
    onShortcutChange(next);
  };

  override render(): ReactNode {
    const { describedBy, isWrong, shortcut, onShortcutChange } = this.props;
    return (
      <TextInput
        aria-label="Shortcut"
        aria-invalid={isWrong}
        aria-describedby={describedBy}
        autoComplete="off"
        autoCapitalize="off"
        spellCheck={false}
        value={hotkeyLabel.getText(shortcut)}
        onKeyDown={this.handleKey}
        onChange={({ target }) =>
          onShortcutChange({ type: "char-sequence", sequence: target.value })
        }
      />
    );
  }
}

/** A second key under the same modifiers continues the hotkey that is there. */
function readHotkey(event: KeyboardEvent, current: ShortcutKey): ShortcutKey | undefined {
  // The keys of many languages write characters with AltGr, which counts as Ctrl and Alt.
  const isTyping = event.getModifierState("AltGraph") || event.nativeEvent.isComposing;
  if (isTyping || !(event.ctrlKey || event.metaKey || event.altKey)) return undefined;
  const pressed = hotkeys.detect(event);
  const { constructModifierHashForShorctut: hash } = hotkeyLabel;
  const isSecond =
    current.type === "hot-key" &&
    !current.modifierOnly &&
    !pressed.modifierOnly &&
    hash(current) === hash(pressed);
  return isSecond
    ? { ...current, secondKeyCode: pressed.keyCode }
    : { type: "hot-key", ...pressed };
}

/** A plain key begins a sequence in the place of a hotkey. */
function readPlainKey(event: KeyboardEvent, current: ShortcutKey): ShortcutKey | undefined {
  const leavesField = ["Tab", "Enter", "Escape"].includes(event.key);
  if (current.type !== "hot-key" || leavesField || isModifierKey(event)) return undefined;
  const sequence = event.key.length === 1 ? event.key : "";
  return { type: "char-sequence", sequence };
}
