import { blockKinds } from "../records/blockKinds.ts";
import { graphemeText } from "../records/graphemeText.ts";
import { modelQueries } from "../records/modelQueries.ts";
import type {
  HotkeyMatch,
  HotkeyShortcut,
  InputShortcut,
  LineModel,
  ShortcutMatch,
  ShortcutMatcher,
  UserShortcut,
} from "../records/types.ts";
import { charSequenceShortcuts } from "./charSequenceShortcuts.ts";

type HotkeyEvent = Parameters<NonNullable<ShortcutMatcher["matchHotkey"]>>[0];

export interface EditableShortcutMatcher extends ShortcutMatcher {
  /** The user's shortcuts. Where a built-in one has the same sequence, the user's holds. */
  setShortcutModels(shortcuts: readonly UserShortcut[]): void;
  /** Whether another of the user's shortcuts answers to the same keys, or would come before it. */
  isShorcutDuplicate(shortcut: UserShortcut): boolean;
}

/** Finds the shortcut that typed text completes. */
export function createShortcutMatcher(includesBuiltIn = true): EditableShortcutMatcher {
  let shortcuts: readonly UserShortcut[] = [];
  // Built on first use, since most editors of a page never see a key.
  let index: ShortcutIndex | undefined;

  /** `end` counts the characters of `before` that stand in front of what was typed. */
  const findMatch = (
    before: Parameters<ShortcutMatcher["matchSequence"]>[0],
    end: number,
    typed: string,
  ) => {
    index ??= createIndex([...shortcuts, ...(includesBuiltIn ? charSequenceShortcuts.get() : [])]);
    const matches = index.byLastCharacter.get(typed.slice(-1));
    if (!matches) return undefined;
    const text = before.substring(Math.max(0, end - index.longest), end) + typed;
    return matches.find(({ data }) => text.endsWith(data.shortcut.sequence));
  };

  return {
    setShortcutModels(models) {
      shortcuts = models;
      index = undefined;
    },
    isShorcutDuplicate: (shortcut) =>
      shortcuts.some((other) => other.id !== shortcut.id && haveSameKeys(other, shortcut)),
    matchSequenceByInsertedOneChar: (before, typed, offset) => findMatch(before, offset, typed),
    matchSequence: (before, composed) =>
      findMatch(before, before.length, composed.substring(0, composed.length)),
    matchHotkey: (event, first) =>
      (first && findHotkey(shortcuts, event, first)) ?? findHotkey(shortcuts, event, undefined),
  };
}

/** The shortcut that the key completes, or its first step; `first` is the step before it. */
function findHotkey(
  shortcuts: readonly UserShortcut[],
  event: HotkeyEvent,
  first: HotkeyMatch | undefined,
): HotkeyMatch | undefined {
  const firstKeyCode = first?.type === "first-matched" ? first.keyCode : undefined;
  for (const data of shortcuts) {
    if (!isHotkey(data) || !holdsModifiers(event, data)) continue;
    const { keyCode, secondKeyCode } = data.shortcut;
    const [before, last] = secondKeyCode ? [keyCode, secondKeyCode] : [undefined, keyCode];
    if (before === firstKeyCode && last === event.keyCode) return { type: "matched", data };
    if (!first && before === event.keyCode) return { type: "first-matched", keyCode: before };
  }
  return undefined;
}

/** A hotkey of one step leaves none for those that begin with it. */
function haveSameKeys(one: UserShortcut, other: UserShortcut): boolean {
  if (!isHotkey(one) || !isHotkey(other)) {
    return !isHotkey(one) && !isHotkey(other) && one.shortcut.sequence === other.shortcut.sequence;
  }
  const [a, b] = [one.shortcut, other.shortcut];
  return (
    a.keyCode === b.keyCode &&
    (!a.secondKeyCode || !b.secondKeyCode || a.secondKeyCode === b.secondKeyCode) &&
    (["meta", "control", "optionOrAlt", "shift"] as const).every((key) => !a[key] === !b[key])
  );
}

function isHotkey(data: UserShortcut): data is HotkeyShortcut {
  return data.shortcut.type === "hot-key";
}

function holdsModifiers(event: HotkeyEvent, { shortcut }: HotkeyShortcut): boolean {
  return (
    event.metaKey === Boolean(shortcut.meta) &&
    event.ctrlKey === Boolean(shortcut.control) &&
    event.altKey === Boolean(shortcut.optionOrAlt) &&
    event.shiftKey === Boolean(shortcut.shift)
  );
}

/** Inside Z notation neither the user's shortcuts nor the general ones hold. */
export function createZSpecMatcher(): ShortcutMatcher {
  const matcher = createShortcutMatcher(false);
  matcher.setShortcutModels(charSequenceShortcuts.getForZSpec());
  return matcher;
}

/** Every letter typed asks, and few characters complete a sequence. */
interface ShortcutIndex {
  /** The longest sequence first, so that a user's "<=>" holds over "=>". */
  readonly byLastCharacter: ReadonlyMap<string, readonly ShortcutMatch[]>;
  readonly longest: number;
}

function createIndex(shortcuts: readonly UserShortcut[]): ShortcutIndex {
  const typed = sortByLength(
    shortcuts.flatMap((data) => (isHotkey(data) || !data.shortcut.sequence ? [] : [data])),
  );
  const sequences = sortByLength([
    ...typed,
    ...typed.flatMap((data) => replaceBeginning(data, typed) ?? []),
  ]);
  const byLastCharacter = new Map<string, ShortcutMatch[]>();
  for (const data of sequences) {
    const last = data.shortcut.sequence.slice(-1);
    byLastCharacter.set(last, [...(byLastCharacter.get(last) ?? []), createMatch(data)]);
  }
  return { byLastCharacter, longest: sequences[0]?.shortcut.sequence.length ?? 0 };
}

const sortByLength = (shortcuts: readonly InputShortcut[]): readonly InputShortcut[] =>
  shortcuts.toSorted((one, other) => other.shortcut.sequence.length - one.shortcut.sequence.length);

/** Who types a user's "==>" has "≡" in the text before the last letter: "≡>" has to match too. */
function replaceBeginning(
  data: InputShortcut,
  shortcuts: readonly InputShortcut[],
): InputShortcut | undefined {
  const { sequence } = data.shortcut;
  let text = "";
  for (const letter of sequence) {
    const match = shortcuts.find(
      ({ shortcut, textModeLine }) =>
        !shortcut.startAtLineOrWhiteSpace &&
        isPlainText(textModeLine) &&
        text.endsWith(shortcut.sequence),
    );
    if (match) {
      const kept = text.slice(0, -match.shortcut.sequence.length);
      text = kept + match.textModeLine?.blocks[0]?.text;
    }
    text += letter;
  }
  if (text === sequence) return undefined;
  return { ...data, shortcut: { ...data.shortcut, sequence: text } };
}

function createMatch(data: InputShortcut): ShortcutMatch {
  return {
    data,
    replacementInfo: {
      deletedCount: graphemeText.length(data.shortcut.sequence),
      textModeInsertedCount: modelQueries.getTotalChar(data.textModeLine?.blocks ?? []),
      mathModeInsertedCount: modelQueries.getTotalChar(data.mathModeLine?.blocks ?? []),
      singleTextModeTextOnly: isPlainText(data.textModeLine),
      singleMathModeTextOnly: isPlainText(data.mathModeLine),
    },
  };
}

function isPlainText(line: LineModel | undefined): boolean {
  const blocks = line?.blocks ?? [];
  return blocks.length === 1 && blockKinds.isTextBlockModel(blocks[0]) && !blocks[0].style;
}
