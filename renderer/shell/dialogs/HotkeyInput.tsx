import { type KeyboardEvent, useState } from "react";
import type { HotkeyInfo } from "../../model/records/types.ts";
import { TextInput } from "../../ui/controls/formParts.tsx";
import { hotkeys } from "../../ui/menus/hotkeys.ts";

interface HotkeyInputProps {
  readonly id?: string;
  readonly hotkey: HotkeyInfo;
  readonly onHotkeyChanged: (hotkey: HotkeyInfo) => void;
  /** Modifiers alone make no shortcut. */
  readonly onError: () => void;
}

/** Takes the next key press as a shortcut. */
export function HotkeyInput({ hotkey, onHotkeyChanged, onError, ...input }: HotkeyInputProps) {
  const [pressed, setPressed] = useState(hotkey);
  const handleKey = (event: KeyboardEvent) => {
    if (leavesField(event)) return;
    event.preventDefault();
    event.stopPropagation();
    // The dialog around it listens to the window.
    event.nativeEvent.stopImmediatePropagation();
    // It types a sign of the key and reports no modifier: the key alone would be taken from then on.
    if (event.key === "AltGraph" || event.getModifierState("AltGraph")) return;
    const info = hotkeys.detect(event);
    setPressed(info);
    if (info.modifierOnly) onError();
    else onHotkeyChanged(info);
  };
  return (
    <TextInput
      {...input}
      readOnly
      style={{ width: 154 }}
      aria-invalid={pressed.modifierOnly}
      value={hotkeys.hotkeyInfoToText(pressed)}
      onKeyDown={handleKey}
    />
  );
}

/** Who has only a keyboard must get out again. */
const leavesField = (event: KeyboardEvent) =>
  (event.key === "Tab" || event.key === "Escape") &&
  !event.ctrlKey &&
  !event.altKey &&
  !event.metaKey;
