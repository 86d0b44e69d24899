/*
 * Connects an editor to spell checking: it renders the overlay that draws the marks, asks the
 * language's worker for suggestions, and stores words to ignore. The language and the ignored
 * words are not kept here but read from the page settings and the user settings on each use, so a
 * change there takes effect with the next render or request. The overlay knows the results, so
 * finding the word at the caret goes through its ref.
 */
import { createRef, type ReactNode } from "react";
import { EditorHandler } from "../editor-view/editor/EditorHandler.ts";
import type { FloorHandlers, HandlersOf } from "../editor-view/editor/handlers.ts";
import { spellLanguages } from "../model/environment/spellLanguages.ts";
import type { CursorRoute, SpellCheckLanguage } from "../model/records/types.ts";
import { SpellCheckOverlay } from "./SpellCheckOverlay.tsx";
import { spellCheckWorkers } from "./spellCheckWorkers.ts";

/** A misspelt word with its place in the document. */
export interface SpellingSuggestions {
  readonly word: string;
  readonly suggestions?: readonly string[] | undefined;
  readonly selected: CursorRoute;
  readonly extendedSelected: CursorRoute;
}

/** The spelling of its editor's document: marks, suggestions, and words that count as right. */
class SpellCheckHandler extends EditorHandler {
  override readonly isForReaders = false;
  /**
   * Empty while render returns null, in which case the calls through it do nothing.
   */
  private readonly overlay = createRef<SpellCheckOverlay>();
  /**
   * One id for each handler: a newer question replaces a waiting one of the same editor, but not
   * one of another document.
   */
  private readonly suggestionId = `ss-suggestion-${Math.random()}`;

  render(): ReactNode {
    const { target } = this;
    if (!target.props.spellCheck || this.deactivated) return null;
    return (
      <SpellCheckOverlay
        ref={this.overlay}
        editor={target}
        model={target.getModel()}
        language={this.getLanguage()}
        ignoreWords={`${this.getIgnoredHere()}\n${this.getIgnoredEverywhere()}`}
      />
    );
  }

  /** Nothing when no misspelt word is at the caret. */
  async handleRequestSpellCheckSuggestions(): Promise<SpellingSuggestions | null> {
    const { mainSelected } = this.getState();
    const found = mainSelected && this.overlay.current?.getSpellCheckErrorWord(mainSelected);
    // Stops before the worker is asked, since a request may start a worker and load a dictionary.
    if (!found || this.deactivated) return null;
    const { data } = await spellCheckWorkers.request(
      { action: "suggestion", word: found.word },
      this.getLanguage(),
      this.suggestionId,
    );
    // The place found before the request is returned with the words. An answer without data, or of
    // another type, counts as no result.
    return data?.type === "suggestions-result" ? { ...found, suggestions: data.words } : null;
  }

  /**
   * Words for all documents go to the user settings, others to the page settings of this document.
   * Both are texts with one word on each line.
   */
  addIgnoreWord(word: string, inAllDocuments: boolean): void {
    const { target } = this;
    if (inAllDocuments) {
      const ignoreWords = addLine(this.getIgnoredEverywhere(), word);
      // The change is saved in the background; if that fails, the user gets a message and the
      // caller hears nothing of it.
      target.props
        .onUserSettingsChange?.({ type: "ignored-words", ignoreWords })
        ?.catch(() => target.showMessage("The word could not be saved.", "error"));
      return;
    }
    const { pageSettings } = target.getModel();
    const ignoreWords = addLine(this.getIgnoredHere(), word);
    // Both levels are spread so that the other page settings and the chosen language survive.
    target.setPageSettings({
      ...pageSettings,
      spellCheck: { ...pageSettings?.spellCheck, ignoreWords },
    });
  }

  /** Tries once more to load the dictionary of the document's language. */
  retryLoadingSpellCheck(): void {
    // Has an effect only if loading has failed before; a working dictionary is left alone.
    spellCheckWorkers.retryLoadingSpellCheck(this.getLanguage());
  }

  /** Lines were drawn or have moved without a change of the document. */
  refreshSpellCheckPosition(): void {
    this.overlay.current?.refreshSpellCheckPosition();
  }

  /** The user may have changed an added dictionary since the document took it. */
  private getLanguage(): SpellCheckLanguage {
    // A document without a setting has "none". A preset language is a plain string, an added one a
    // record with an id.
    const { language = "none" } = this.target.getModel().pageSettings?.spellCheck ?? {};
    if (typeof language === "string") return language;
    const added = this.getUserInfo()?.addedDics?.find(({ id }) => id === language.id);
    // The user's own record wins, and if its version differs from the one in use,
    // spellCheckWorkers starts a new worker. The document's copy serves when the user's list has
    // no such id.
    return added ?? language;
  }

  private getIgnoredHere = (): string =>
    spellLanguages.getIgnoreWordsOrDefault(this.target.getModel().pageSettings?.spellCheck);

  /**
   * Gives empty text when there are no user settings, so joining and adding lines need no check.
   */
  private getIgnoredEverywhere = (): string => this.getUserInfo()?.ignoreWords ?? "";

  private getUserInfo = () => this.target.props.settings?.complexObject?.spellCheckInfo;
}

export const spellCheckHandlers = {
  spellCheckHandler: (editor) => new SpellCheckHandler(editor),
} satisfies FloorHandlers;

declare module "../editor-view/editor/handlers.ts" {
  interface AllEditorHandlers extends HandlersOf<typeof spellCheckHandlers> {}
}

/**
 * The first word gets no line break before it: "" and "foo" give "foo", and adding "bar" gives
 * "foo" and "bar" on two lines.
 */
const addLine = (text: string, line: string): string => (text ? `${text}\n${line}` : line);
