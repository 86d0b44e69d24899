/*
 * Lets the user pick the language for spell checking and opens a dialog for ignored words. The
 * select works with string keys, while languages may be strings or records of added dictionaries;
 * getLanguages builds the map that leads from a key back to its language. The choice and the words
 * go to the parent through callbacks, and the only state kept here is whether the words dialog
 * shows.
 */
import { Component, type ReactNode } from "react";
import { spellLanguages } from "../../model/environment/spellLanguages.ts";
import type { UserSpellCheckInfo } from "../../model/records/storeTypes.ts";
import type { SpellCheckLanguage } from "../../model/records/types.ts";
import { Button } from "../../ui/controls/Button.tsx";
import { SelectBox, type SelectBoxItem } from "../../ui/controls/SelectBox.tsx";
import { modalService } from "../../ui/dialogs/modalService.tsx";
import "./documentSettings.css";
import { IgnoredWordsDialog } from "./IgnoredWordsDialog.tsx";

interface SpellCheckLanguageSelectProps {
  /**
   * A string for "none" and the built-in languages, or a record with an id for a dictionary that
   * was added.
   */
  readonly language: SpellCheckLanguage;
  readonly ignoreWords: string;
  readonly spellCheckInfo: UserSpellCheckInfo | undefined;
  readonly onLanguageChange: (language: SpellCheckLanguage) => void;
  readonly onIgnoreWordsChange: (words: string) => void;
  /** Opens the dictionary manager; without it there is no such choice. */
  readonly onRequestDicManager?: (() => void) | undefined;
  readonly onGlobalIgnoreSaved: (words: string) => unknown;
}

/**
 * Created once for the module, so that the dialog inside isn't mounted anew with every render.
 */
const WordsLayer = modalService.getModalDialog();
/**
 * Key of the extra item. It has no entry in the map of languages, which is how choose and
 * onRenderItem recognise it.
 */
const manage = "manage";
const { langToUniqkey, langToDisplay } = spellLanguages;

/** The language in which the document's spelling is checked, and the words that count as right. */
export class SpellCheckLanguageSelect extends Component<
  SpellCheckLanguageSelectProps,
  { readonly showWords: boolean }
> {
  override state = { showWords: false };

  /**
   * The parent may have passed default words that aren't stored. Reporting unchanged words would
   * turn those defaults into a choice of the document.
   */
  private readonly closeWords = (words: string) => {
    this.setState({ showWords: false });
    if (words !== this.props.ignoreWords) this.props.onIgnoreWordsChange(words);
  };

  /** By unique key, in the order of the list. */
  private getLanguages(): ReadonlyMap<string, SpellCheckLanguage> {
    const { language, spellCheckInfo } = this.props;
    // The order decides the order in the list. The current language comes last, so it gets a place
    // at the end only if the others don't include it.
    const languages = [
      "none",
      ...spellLanguages.builtInLanguages.keys(),
      ...(spellCheckInfo?.addedDics ?? []),
      // The user may have removed the document's dictionary since.
      language,
    ];
    const byKey = new Map<string, SpellCheckLanguage>();
    for (const each of languages) {
      // The first language with a key wins and later ones are skipped. A Map keeps the order of
      // insertion, so a current language that is already listed doesn't move.
      if (!byKey.has(langToUniqkey(each))) byKey.set(langToUniqkey(each), each);
    }
    return byKey;
  }

  /**
   * Strings can't be removed. Without a list of added dictionaries, a language given as a record
   * counts as removed.
   */
  private isRemoved(language: SpellCheckLanguage): boolean {
    if (typeof language === "string") return false;
    return !this.props.spellCheckInfo?.addedDics?.some(({ id }) => id === language.id);
  }

  override render(): ReactNode {
    const { language, onLanguageChange, onRequestDicManager, spellCheckInfo } = this.props;
    const languages = this.getLanguages();
    const items: SelectBoxItem<string>[] = Array.from(languages, ([key, each]) => ({
      key,
      value: langToDisplay(each),
    }));
    // Added after the languages, and only when there is something to open.
    if (onRequestDicManager) items.push({ key: manage, value: "Add/Manage Languages" });
    // A key without a language is that of the extra item. It opens the manager and leaves the
    // language as it was.
    const choose = (key: string) => {
      const chosen = languages.get(key);
      if (chosen) onLanguageChange(chosen);
      else onRequestDicManager?.();
    };
    return (
      <>
        <SelectBox
          variant="compact"
          width={160}
          expansionWidth={280}
          itemsStyle={{ maxHeight: 200 }}
          ariaLabel="Spell check language"
          data={items}
          value={langToUniqkey(language)}
          onChange={choose}
          onRenderItem={({ key, value }) => {
            // Looked up again because an item carries just key and text, while the mark for
            // removed dictionaries needs the language itself.
            const each = languages.get(key);
            if (!each) return <b>{value}</b>;
            return (
              <span className="spell-language" title={langToDisplay(each)}>
                {value}
                {this.isRemoved(each) && <span className="removed-language"> (Removed)</span>}
              </span>
            );
          }}
        />
        <Button
          aria-label="More about spell checking"
          onClick={() => this.setState(({ showWords }) => ({ showWords: !showWords }))}
        >
          More
        </Button>
        <WordsLayer show={this.state.showWords}>
          <IgnoredWordsDialog
            spellcheckIgnore={this.props.ignoreWords}
            globalSpellCheckIgnore={spellCheckInfo?.ignoreWords ?? ""}
            onClose={this.closeWords}
            onGlobalIgnoreSaved={this.props.onGlobalIgnoreSaved}
          />
        </WordsLayer>
      </>
    );
  }
}
