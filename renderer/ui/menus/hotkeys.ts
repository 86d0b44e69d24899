/*
 * Turns key events into shortcut records, writes these as text, restores them from stored JSON and
 * compares them with later events. A record made by `detect` can be stored as JSON, read back by
 * `safeParseHotkey` and handed to `match` with each new event. Nothing here changes after loading:
 * the tables below are constants, read only when one of the functions is called.
 */
import { appEnvironment } from "../../model/environment/appEnvironment.ts";
import { isRecord } from "../../model/records/isRecord.ts";
import type { HotkeyEvent, HotkeyInfo } from "../../model/records/types.ts";

/** Backslash opens the suggestion box unless the user has chosen another key. */
const defaultHotkey: HotkeyInfo = { keyCode: 220 };

/** Reads, shows and recognises the shortcuts that users choose themselves. */
export const hotkeys = {
  // Modifiers that aren't held are stored as false rather than left out, because `match` compares
  // strictly and a missing field would equal neither true nor false. An undefined `sign`
  // disappears in JSON, which does no harm since `match` ignores it.
  detect: (event: HotkeyEvent): HotkeyInfo => ({
    shift: event.shiftKey,
    optionOrAlt: event.altKey,
    control: event.ctrlKey,
    meta: event.metaKey,
    keyCode: event.keyCode,
    modifierOnly: modifierKeyCodes.has(event.keyCode),
    sign: readSign(event),
  }),

  hotkeyInfoToText(info: HotkeyInfo): string {
    // The order here is the order in the text. With control, shift and code 75 the parts are
    // false, "Ctrl", false, "Shift" and "K", which gives "Ctrl+Shift+K". A modifier pressed alone
    // leaves out its key name, or Ctrl would read "Ctrl+CTRL". A `sign` is taken as it is, since
    // `readSign` has already chosen its case.
    const parts = [
      info.meta && (appEnvironment.isMac() ? "Cmd" : "Win"),
      info.control && "Ctrl",
      info.optionOrAlt && "Alt",
      info.shift && "Shift",
      !info.modifierOnly && (info.sign ?? getKeyName(info.keyCode).toUpperCase()),
    ];
    return parts.filter(Boolean).join("+");
  },

  safeParseHotkey(text: string | null | undefined): HotkeyInfo {
    // Null, undefined and the empty string all mean that nothing is stored.
    if (!text) return defaultHotkey;
    try {
      const stored: unknown = JSON.parse(text);
      // Text such as "5" or "null" is valid JSON but no record, so it gets the default as well.
      // The fields of a record aren't checked here; one that lacks a modifier field simply never
      // matches.
      return isRecord(stored) ? stored : defaultHotkey;
    } catch {
      return defaultHotkey;
    }
  },

  /** A record without modifier fields, such as the default, matches no event. */
  match: (event: HotkeyEvent, info: HotkeyInfo): boolean =>
    event.metaKey === info.meta &&
    event.ctrlKey === info.control &&
    event.shiftKey === info.shift &&
    event.altKey === info.optionOrAlt &&
    event.keyCode === info.keyCode,
};

const modifierKeyCodes = new Set([16, 17, 18, 91, 92, 93]);

/** Letters, digits and named keys are called the same everywhere. With Alt a Mac's key writes another
 * sign. */
function readSign({ altKey, key = "", keyCode }: HotkeyEvent): string | undefined {
  // Codes below 186 include the letters, digits and function keys, which the table names. A `key`
  // longer than one character, such as "Dead" or "Enter", is no sign to show.
  if (altKey || key.length !== 1 || keyCode < 186) return undefined;
  const capital = key.toUpperCase();
  // Some capitals are longer than the letter: "ß" would become "SS", so it is kept, while "ö"
  // becomes "Ö".
  return capital.length === 1 ? capital : key;
}

function getKeyName(keyCode: number | undefined): string {
  // Code 0 has an entry of its own, hence the test against undefined rather than for truth. A code
  // without an entry, such as 250, is called "none".
  return (keyCode !== undefined && keyCodeNames[keyCode]) || "none";
}

/** What users call the keys, by the key code of their events. */
const keyCodeNames: Readonly<Record<number, string>> = {
  ...nameRun(48, "0123456789"),
  ...nameRun(65, "abcdefghijklmnopqrstuvwxyz"),
  ...nameRun(96, "0123456789"),
  ...Object.fromEntries(Array.from({ length: 24 }, (_, index) => [112 + index, `f${index + 1}`])),
  0: "That key has no keycode",
  3: "break",
  8: "backspace / delete",
  9: "tab",
  12: "clear",
  13: "enter",
  16: "shift",
  17: "ctrl",
  18: "alt",
  19: "pause/break",
  20: "caps lock",
  21: "hangul",
  25: "hanja",
  27: "escape",
  28: "conversion",
  29: "non-conversion",
  32: "spacebar",
  33: "page up",
  34: "page down",
  35: "end",
  36: "home",
  37: "left arrow",
  38: "up arrow",
  39: "right arrow",
  40: "down arrow",
  41: "select",
  42: "print",
  43: "execute",
  44: "Print Screen",
  45: "insert",
  46: "delete",
  47: "help",
  58: ":",
  59: "semicolon (firefox), equals",
  60: "<",
  61: "equals (firefox)",
  63: "ß",
  64: "@ (firefox)",
  91: "Windows Key / Left ⌘ / Chromebook Search key",
  92: "right window key",
  93: "Windows Menu / Right ⌘",
  95: "sleep",
  106: "multiply",
  107: "add",
  108: "numpad period (firefox)",
  109: "subtract",
  110: "decimal point",
  111: "divide",
  144: "num lock",
  145: "scroll lock",
  160: "^",
  161: "!",
  163: "#",
  164: "$",
  165: "ù",
  166: "page backward",
  167: "page forward",
  168: "refresh",
  169: "closing paren (AZERTY)",
  170: "*",
  171: "~ + * key",
  172: "home key",
  173: "minus (firefox), mute/unmute",
  174: "decrease volume level",
  175: "increase volume level",
  176: "next",
  177: "previous",
  178: "stop",
  179: "play/pause",
  180: "e-mail",
  181: "mute/unmute (firefox)",
  182: "decrease volume level (firefox)",
  183: "increase volume level (firefox)",
  186: ";",
  187: "=",
  188: ",",
  189: "-",
  190: ".",
  191: "/",
  192: "`",
  193: "?, / or °",
  194: "numpad period (chrome)",
  219: "[",
  220: "\\",
  221: "]",
  222: "'",
  223: "`",
  224: "left or right ⌘ key (firefox)",
  225: "altgr",
  226: "< /git >, left back slash",
  230: "GNOME Compose Key",
  231: "ç",
  233: "XF86Forward",
  234: "XF86Back",
  240: "alphanumeric",
  242: "hiragana/katakana",
  243: "half-width/full-width",
  244: "kanji",
  255: "toggle touchpad",
};

/**
 * Names consecutive codes, one character each: from 65 on, "a" gets 65 and "k", the eleventh
 * letter, gets 75.
 */
function nameRun(first: number, names: string): Record<number, string> {
  return Object.fromEntries([...names].map((name, index) => [first + index, name]));
}
