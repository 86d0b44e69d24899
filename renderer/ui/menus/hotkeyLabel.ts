import type { HotkeyInfo } from "../../model/records/types.ts";
import { hotkeys } from "./hotkeys.ts";

type Shortcut =
  | { readonly type: "char-sequence"; readonly sequence: string }
  | (HotkeyInfo & { readonly type: "hot-key"; readonly secondKeyCode?: number | undefined });

/** How the shortcuts that users define are written, and how two steps of one are recognised. */
export const hotkeyLabel = {
  getText(shortcut: Shortcut): string {
    if (shortcut.type === "char-sequence") return shortcut.sequence;
    const { secondKeyCode } = shortcut;
    const first = hotkeys.hotkeyInfoToText(shortcut);
    if (!secondKeyCode) return first;
    return `${first},${hotkeys.hotkeyInfoToText({ keyCode: secondKeyCode })}`;
  },

  /** The held modifiers as one number: both steps of a shortcut have the same. */
  constructModifierHashForShorctut: (info: HotkeyInfo): number =>
    (info.control ? 1 : 0) +
    (info.meta ? 2 : 0) +
    (info.optionOrAlt ? 4 : 0) +
    (info.shift ? 8 : 0),
};
