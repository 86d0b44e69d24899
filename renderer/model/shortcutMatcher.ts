import type { InputShortcut, ShortcutMatch, ShortcutMatcher } from "../editor-view/types.ts";
import { blockKinds } from "./blockKinds.ts";
import { charSequenceShortcuts } from "./charSequenceShortcuts.ts";
import { graphemeText } from "./graphemeText.ts";
import { modelQueries } from "./modelQueries.ts";
import type { LineModel } from "./types.ts";

export interface EditableShortcutMatcher extends ShortcutMatcher {
  /** The user's shortcuts. Where a built-in one has the same sequence, the user's holds. */
  setShortcutModels(shortcuts: readonly InputShortcut[]): void;
}

/** Finds the shortcut that typed text completes. */
export function createShortcutMatcher(includesBuiltIn = true): EditableShortcutMatcher {
  let shortcuts: readonly InputShortcut[] = [];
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
    matchSequenceByInsertedOneChar: (before, typed, offset) => findMatch(before, offset, typed),
    matchSequence: (before, composed) =>
      findMatch(before, before.length, composed.substring(0, composed.length)),
  };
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

function createIndex(shortcuts: readonly InputShortcut[]): ShortcutIndex {
  const sequences = shortcuts
    .filter(({ shortcut }) => shortcut.type === "char-sequence" && shortcut.sequence)
    .sort((one, other) => other.shortcut.sequence.length - one.shortcut.sequence.length);
  const byLastCharacter = new Map<string, ShortcutMatch[]>();
  for (const data of sequences) {
    const last = data.shortcut.sequence.slice(-1);
    byLastCharacter.set(last, [...(byLastCharacter.get(last) ?? []), createMatch(data)]);
  }
  return { byLastCharacter, longest: sequences[0]?.shortcut.sequence.length ?? 0 };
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
