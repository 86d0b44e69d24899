/*
 * Decides which command a key press stands for, or that it stands for none. getCommandFrom first
 * sets typed letters and digits aside, then looks for the redo key of Linux, and then asks the
 * mapping of the platform. That mapping settles the arrows, Home and End itself and hands the rest
 * to mapShared, which knows Enter, the deleting keys and Tab and looks up others in editorKeys
 * while the command key is held. The place of the caret matters only for Tab and for that lookup.
 */
import type { ContainerModel } from "../../editor-view/editor/ContainerModel.ts";
import { appEnvironment } from "../../model/environment/appEnvironment.ts";
import { type EditorKeyCommand, editorKeys, pageKeys } from "../../ui/menus/commandKeys.ts";

/** What a key asks of the editor; the controller and the structural handlers switch on it. */
export type KeyCommand =
  | EditorKeyCommand
  | "left"
  | "right"
  | "up"
  | "down"
  | "previous-break"
  | "next-break"
  | "first-line"
  | "end-line"
  | "home"
  | "end"
  | "duplicate-line"
  | "enter"
  | "enter-clear"
  | "backspace"
  | "word-backspace"
  | "delete"
  | "word-delete"
  | "tab"
  | "indent"
  | "outdent"
  | "next-cell"
  | "previous-cell"
  | "next-element"
  | "previous-element"
  | "step-out"
  | "none";

/** What is read of a key event, the browser's own or React's. */
export interface KeyPress {
  readonly keyCode: number;
  readonly key: string;
  readonly metaKey: boolean;
  readonly ctrlKey: boolean;
  readonly altKey: boolean;
  readonly shiftKey: boolean;
  /** The key is held. */
  readonly repeat?: boolean;
  /**
   * Optional: without it, AltGr can't be told from Ctrl+Alt, and the press is judged by its
   * modifiers alone.
   */
  getModifierState?(key: string): boolean;
}

export interface KeyCommandInfo {
  /**
   * Null both for typed text and for keys without a command. It differs from "none", which is a
   * command and so doesn't count as an unknown key.
   */
  readonly action: KeyCommand | null;
  readonly e: KeyPress;
}

type Command = KeyCommand | undefined;

interface KeyActionMapping {
  isSaveKey(event: KeyPress): boolean;
  map(event: KeyPress, cm: ContainerModel): Command;
}

type System = "mac" | "other";

/**
 * Both ends of each range are included. The digits of the numeric keypad have codes of their own
 * and lie outside.
 */
const code = { digit0: 48, digit9: 57, a: 65, z: 90 } as const;

export const MacKeyActionMapping: KeyActionMapping = {
  isSaveKey: (event) => event.metaKey && event.keyCode === pageKeys.save.keyCode,
  map(event, cm) {
    const { metaKey: isCmd, altKey: isAlt, ctrlKey } = event;
    switch (event.keyCode) {
      case 37:
        // Cmd goes before Alt, so with both held the caret goes to the start of the line, not to
        // the previous break.
        return isCmd ? "first-line" : isAlt ? "previous-break" : "left";
      case 39:
        return isCmd ? "end-line" : isAlt ? "next-break" : "right";
      case 38:
        return isCmd ? "home" : "up";
      case 40:
        return isCmd ? "end" : mapDown(event);
      case 36:
        // The plain Home key gives "first-line"; the command "home" needs Cmd or Ctrl with it.
        return isCmd || ctrlKey ? "home" : "first-line";
      case 35:
        return isCmd || ctrlKey ? "end" : "end-line";
      default:
        return mapShared(event, "mac", isCmd, isAlt, cm);
    }
  },
};

export const DefaultKeyActionMapping: KeyActionMapping = {
  isSaveKey: (event) => event.ctrlKey && event.keyCode === pageKeys.save.keyCode,
  map(event, cm) {
    const { ctrlKey: isCtrl } = event;
    switch (event.keyCode) {
      case 37:
        return isCtrl ? "previous-break" : "left";
      case 39:
        return isCtrl ? "next-break" : "right";
      case 38:
        return "up";
      case 40:
        return mapDown(event);
      case 36:
        return isCtrl ? "home" : "first-line";
      case 35:
        return isCtrl ? "end" : "end-line";
      default:
        // Ctrl is both the command key and the word key here, so Ctrl with Backspace (8) gives
        // "word-backspace".
        return mapShared(event, "other", isCtrl, isCtrl, cm);
    }
  },
};

/**
 * Chosen once, when the module loads; both mappings are exported too, so either can be used on any
 * system.
 */
const mapping = appEnvironment.isMac() ? MacKeyActionMapping : DefaultKeyActionMapping;

/** Turns key presses into commands, by the platform's habits and the place of the caret. */
export const keyCommandMapper = {
  getCommandFrom: (e: KeyPress, cm: ContainerModel): KeyCommandInfo => ({
    action: (isTyping(e) ? undefined : mapWithin(e, cm)) ?? null,
    e,
  }),
  isSaveKey: (event: KeyPress): boolean => mapping.isSaveKey(event),
};

function isTyping(event: KeyPress): boolean {
  const { keyCode, metaKey, ctrlKey, altKey, key } = event;
  // AltGr reports itself as Ctrl+Alt on some systems, and would turn letters into commands.
  if (event.getModifierState?.("AltGraph") && [...key].length === 1) return true;
  // Shift isn't asked about below, so Shift+53 is still typing. Punctuation isn't caught here, but
  // without the command key it finds no command in mapShared either.
  const isDigit = keyCode >= code.digit0 && keyCode <= code.digit9;
  const isLetter = keyCode >= code.a && keyCode <= code.z;
  return !metaKey && !ctrlKey && !altKey && (isDigit || isLetter);
}

function mapWithin(event: KeyPress, cm: ContainerModel): Command {
  // Has to come before the mapping, which gives "undo" for Ctrl+Shift+90 on other systems.
  const isLinuxRedo = event.keyCode === code.z && event.shiftKey && event.ctrlKey;
  return isLinuxRedo && appEnvironment.isPossibleLinux() ? "redo" : mapping.map(event, cm);
}

function mapDown({ shiftKey, altKey, ctrlKey, metaKey }: KeyPress): Command {
  // Needs exactly Shift and Alt: with Ctrl held as well, the key is a plain "down" again.
  return shiftKey && altKey && !ctrlKey && !metaKey ? "duplicate-line" : "down";
}

/** @param isCommand whether the platform's command key is held, and `isWord` its word key */
function mapShared(
  event: KeyPress,
  system: System,
  isCommand: boolean,
  isWord: boolean,
  cm: ContainerModel,
): Command {
  // These keys are settled before editorKeys is searched, so a row there with code 13, 8, 46 or 9
  // would have no effect.
  switch (event.keyCode) {
    case 13:
      return event.shiftKey ? "enter-clear" : "enter";
    case 8:
      return isWord ? "word-backspace" : "backspace";
    case 46:
      return isWord ? "word-delete" : "delete";
    case 9:
      return mapTab(event, cm);
    default:
      return isCommand ? mapCommandKey(event, system, cm) : undefined;
  }
}

function mapCommandKey(
  { keyCode, shiftKey, altKey }: KeyPress,
  system: System,
  cm: ContainerModel,
): Command {
  // "no text" is wider than "math": it holds wherever text mode is off, whether or not the caret
  // is in mathematics.
  const isIn = {
    text: cm.isTextModeSelected(),
    "no text": !cm.isTextModeSelected(),
    math: cm.isMathModeSelected(),
  };
  // The first fitting row wins, and a row only demands modifiers, it doesn't forbid them. So for
  // one key the row with Shift has to stand before the one without: in mathematics, key 66 with
  // Shift fits both "toggle-mathbb" and "toggle-mathbf", and the former must be found first.
  return editorKeys.find(
    (row) =>
      row.keyCode === keyCode &&
      (!row.shift || shiftKey) &&
      (!row.alt || altKey) &&
      (!row.place || isIn[row.place]) &&
      (!row.system || row.system === system),
  )?.command;
}

function mapTab({ ctrlKey, shiftKey: isShift }: KeyPress, cm: ContainerModel): Command {
  // The browser's own way, on to the next control.
  if (ctrlKey || cm.isFieldLineSelected()) return undefined;
  // The order of these questions matters, since several can be true at once. Selected cells go
  // before everything in them, and a list inside a cell is indented before Tab is taken as a move
  // to the next cell.
  if (cm.isTabularCellsSelected()) return isShift ? "previous-cell" : "next-cell";
  // Raised text has one line only, and its tab stops would be far apart.
  if (cm.isAtSubSuperScript()) return isShift ? "none" : "step-out";
  if (cm.isSelectedLineListType()) return isShift ? "outdent" : "indent";
  if (cm.isAtTabularCell()) {
    if (isShift) return "previous-cell";
    return cm.isLastTabularCell() ? "step-out" : "next-cell";
  }
  // In code it takes away spaces.
  if (cm.isTextModeSelected()) return isShift && !cm.insideCodeSection() ? "outdent" : "tab";
  // Left over is the caret outside text mode, as in a formula. Backwards it stays where no element
  // comes before; forwards it leaves the block after the last one.
  if (isShift) return cm.findPreviousElementNameOfComposite() ? "previous-element" : "none";
  return cm.findNextElementNameOfComposite() ? "next-element" : "step-out";
}
