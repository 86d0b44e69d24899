/*
 * Asks for spelling suggestions once the menu is there and offers them in a submenu, together with
 * two ways to ignore the word. Until the answer comes, a plain entry without a submenu holds the
 * place. A choice comes back as a string, which tells a replacement from an ignored word and ends
 * in one of the two functions of the props.
 */
import { Component } from "react";
import { scheduler } from "../../model/environment/scheduler.ts";
import type { CursorRoute } from "../../model/records/types.ts";
import type { SpellingSuggestions } from "../../spellcheck/spellCheckHandler.tsx";
import { Icon } from "../../ui/icons/icons.tsx";
import { ContextSubMenuItem, type SubMenuEntry } from "../../ui/menus/ContextSubMenuItem.tsx";

export interface WordReplacement {
  readonly newWord: string;
  readonly selected: CursorRoute;
  readonly extendedSelected: CursorRoute;
}

interface SpellCheckMenuItemProps {
  /**
   * Null, undefined and a rejected promise all disable the entry.
   */
  requestSpellCheckSuggestions: () => Promise<SpellingSuggestions | null | undefined>;
  ignoreWord: (word: string, inAllDocuments: boolean) => void;
  replaceWordWith: (replacement: WordReplacement) => void;
}

interface SpellCheckMenuItemState {
  /**
   * While neither field is set, the answer is still awaited.
   */
  readonly suggestionResult?: SpellingSuggestions;
  readonly disabled?: boolean;
}

/**
 * Longer words are cut for display: "incomprehensibilities" becomes "incomprehensi...".
 */
const longestWord = 13;
/**
 * Marks suggestions, so that none can be mistaken for one of the two ignore values.
 */
const wordPrefix = "word:";

/** What to do about the misspelt word at the caret; disabled when there is none. */
export class SpellCheckMenuItem extends Component<
  SpellCheckMenuItemProps,
  SpellCheckMenuItemState
> {
  override state: SpellCheckMenuItemState = {};
  private isUnmounted = false;

  override componentDidMount(): void {
    // The same instance may be mounted again, as React's strict mode does in development, and
    // would otherwise drop its answer.
    this.isUnmounted = false;
    scheduler.next(() => this.load());
  }

  override componentWillUnmount(): void {
    this.isUnmounted = true;
  }

  private async load(): Promise<void> {
    const result = await this.props.requestSpellCheckSuggestions().catch(() => undefined);
    // The menu may have closed while the answer was on its way.
    if (this.isUnmounted) return;
    // An empty list of suggestions still counts as a result, so a word that nothing resembles can
    // be ignored.
    this.setState(result?.suggestions ? { suggestionResult: result } : { disabled: true });
  }

  private choose = (value: string): void => {
    const { suggestionResult: result } = this.state;
    if (!result) return;
    const { selected, extendedSelected, word } = result;
    if (value.startsWith(wordPrefix)) {
      // "word:their" gives "their".
      const newWord = value.slice(wordPrefix.length);
      this.props.replaceWordWith({ newWord, selected, extendedSelected });
    } else {
      // Passes the full word, not the shortened one from the entry. False means that only this
      // document ignores it.
      this.props.ignoreWord(word, value === "ignore-globally");
    }
  };

  override render() {
    const { disabled, suggestionResult: result } = this.state;
    if (result) {
      const items = listEntries(result);
      return <ContextSubMenuItem text="Spell Check" items={items} onItemSelect={this.choose} />;
    }
    return (
      <ct-item
        className={disabled ? "disabled" : undefined}
        role="menuitem"
        aria-disabled={disabled ? "true" : undefined}
      >
        <ct-icon />
        <ct-name>Spell Check</ct-name>
        <ct-more>
          <Icon name="caret-right" />
        </ct-more>
      </ct-item>
    );
  }
}

function listEntries({ suggestions = [], word }: SpellingSuggestions): readonly SubMenuEntry[] {
  const shown = word.length > longestWord ? `${word.slice(0, longestWord)}...` : word;
  const ignore = (where: string) => (
    <>
      Ignore "<b>{shown}</b>" {where}
    </>
  );
  return [
    { value: "ignore-in-document", display: ignore("(current doc)") },
    { value: "ignore-globally", display: ignore("(globally)") },
    {},
    ...suggestions.map((text) => ({ value: wordPrefix + text, display: text })),
  ];
}
