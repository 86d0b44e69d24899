/*
 * Lets the user browse characters by category and group or search through all of them, and
 * collects the chosen ones into a text. Opening a group and searching both fill the same list, and
 * the group is remembered during a search, so that an emptied field returns to it. A choice in
 * either list or Enter in the search field goes through handleCharSelect, which updates the
 * preview and the recent characters. It and the text area change the text through changeText,
 * which then reports the whole text to the parent.
 */
import { type ChangeEvent, Component, createRef, type KeyboardEvent, type ReactNode } from "react";
import type { FixedContextHandler } from "../../editor-view/types.ts";
import { TextArea, TextInput } from "../../ui/controls/formParts.tsx";
import { SelectBox } from "../../ui/controls/SelectBox.tsx";
import type { CharacterCatalog } from "./characterCatalog.ts";
import { SpecialCharList, toVisible } from "./SpecialCharList.tsx";
import "./specialSymbols.css";
import {
  type CharacterGroup,
  type SpecialSymbolCategoryKey,
  specialSymbolCategories,
} from "./specialSymbolCategories.ts";
import type { SpecialCharInfo } from "./unicodeCharacterNames.ts";

interface SpecialSymbolsProps {
  readonly catalog: CharacterCatalog;
  readonly fixedContextHandler: FixedContextHandler;
  /** One character, or a text made of several. */
  readonly selectMode: "multiple" | "single";
  readonly onSelectedTextChange: (text: string) => void;
}

interface SpecialSymbolsState {
  readonly selectedCategory: SpecialSymbolCategoryKey;
  readonly selectedSubCategory: string;
  readonly query: string;
  readonly chars: readonly SpecialCharInfo[];
  /** The preview shows it. */
  readonly charInfoSelected?: SpecialCharInfo | undefined;
  readonly selectedText: string;
  /**
   * Newest first. Choosing a character that is already in it doesn't move it to the front.
   */
  readonly recentlySelectedChars: readonly SpecialCharInfo[];
}

const categoryItems = Object.entries(specialSymbolCategories).map(([key, { label }]) => ({
  key: key as SpecialSymbolCategoryKey,
  value: label,
}));

/**
 * The key must belong to the category, which the cast takes for granted. The result has to be the
 * very object from specialSymbolCategories, because the catalog uses the groups as map keys and
 * returns an empty list for any other object.
 */
const findGroup = (category: SpecialSymbolCategoryKey, key: string) =>
  specialSymbolCategories[category].groups.find((group) => group.key === key) as CharacterGroup;

/** Finds characters by group, name and code, and reports what the user has chosen of them. */
export class SpecialSymbols extends Component<SpecialSymbolsProps, SpecialSymbolsState> {
  /** Shared by all pickers of the page. */
  private readonly recentlySelectedCharsPs = this.props.fixedContextHandler.createPersistentData<
    readonly SpecialCharInfo[]
  >("instance", "recentlySelectedSpecialChars", []);
  private readonly list = createRef<SpecialCharList>();
  private readonly searchField = createRef<HTMLInputElement>();

  /**
   * Must stay below recentlySelectedCharsPs: fields are initialized in order, and this one reads
   * it. The catalog has to be ready too, since openGroup already asks it for the first group here.
   */
  override state: SpecialSymbolsState = {
    ...this.openGroup("symbols", specialSymbolCategories.symbols.defaultSubCategory),
    selectedText: "",
    recentlySelectedChars: this.recentlySelectedCharsPs.get(),
  };

  override componentDidMount(): void {
    this.searchField.current?.focus();
  }

  /**
   * Returns a part of the state instead of setting it, so that the state initializer can use it
   * too, where setState can't work yet. The empty query ends a running search.
   */
  private openGroup(selectedCategory: SpecialSymbolCategoryKey, selectedSubCategory: string) {
    const chars = this.props.catalog.getGroup(findGroup(selectedCategory, selectedSubCategory));
    return { selectedCategory, selectedSubCategory, query: "", chars };
  }

  /**
   * A group key is looked up within its category, so the old one can't be kept: emoji has no group
   * with the key arrows, for example.
   */
  private readonly changeCategory = (key: SpecialSymbolCategoryKey): void =>
    this.setState(this.openGroup(key, specialSymbolCategories[key].defaultSubCategory));

  private readonly changeSubCategory = (key: string): void =>
    this.setState(this.openGroup(this.state.selectedCategory, key));

  private readonly search = ({ target }: ChangeEvent<HTMLInputElement>): void => {
    const query = target.value;
    const { selectedCategory, selectedSubCategory } = this.state;
    // A query of blanks counts as none and brings the group back. Putting query after the spread
    // keeps the typed blanks in the field, where openGroup would leave an empty text.
    if (query.trim()) this.setState({ query, chars: this.props.catalog.search(query) });
    else this.setState({ ...this.openGroup(selectedCategory, selectedSubCategory), query });
  };

  /** From the field straight into what it found. */
  private readonly handleSearchKey = (event: KeyboardEvent): void => {
    const [first] = this.state.chars;
    // While an input method is composing, its keys belong to the composition and must not choose a
    // character. With an empty list there is nothing to go to, so the key keeps its default
    // effect.
    if (event.nativeEvent.isComposing || !first) return;
    // Arrow down also works while a group is open, but Enter needs a query: after 2190 it chooses
    // ←, which the catalog puts first as the exact code.
    if (event.key === "ArrowDown") this.list.current?.focus();
    else if (event.key === "Enter" && this.state.query.trim()) this.handleCharSelect(first);
    else return;
    event.preventDefault();
  };

  private readonly showInfo = (charInfoSelected: SpecialCharInfo): void => {
    if (charInfoSelected !== this.state.charInfoSelected) this.setState({ charInfoSelected });
  };

  private readonly handleCharSelect = (info: SpecialCharInfo): void => {
    const isMultiple = this.props.selectMode === "multiple";
    const recent = this.recentlySelectedCharsPs.get();
    // Compared by code, so an equal entry that is another object counts as known too.
    const isKnown = recent.some(({ value }) => value === info.value);
    this.setState({
      charInfoSelected: info,
      recentlySelectedChars: isKnown ? recent : this.recentlySelectedCharsPs.set([info, ...recent]),
    });
    // With → already chosen, choosing ← gives →← in multiple mode and just ← in single mode. The
    // character goes to the end, wherever the caret stands in the text area.
    this.changeText((text) => (isMultiple ? text + info.char : info.char));
  };

  /**
   * The function form of setState builds on the latest text even when several changes are batched.
   * The parent is told in the callback, because this.state holds the new text only after the
   * update.
   */
  private changeText(change: (text: string) => string): void {
    this.setState(
      ({ selectedText }) => ({ selectedText: change(selectedText) }),
      () => this.props.onSelectedTextChange(this.state.selectedText),
    );
  }

  override render(): ReactNode {
    const { chars, query, recentlySelectedChars, selectedCategory, selectedSubCategory } =
      this.state;
    const { groups } = specialSymbolCategories[selectedCategory];
    return (
      <div className="special-symbols">
        <TextInput
          inputRef={this.searchField}
          className="special-symbols-search"
          aria-label="Search characters"
          placeholder="Search all characters by name or code, such as: arrow left, 2190"
          autoComplete="off"
          spellCheck={false}
          value={query}
          onChange={this.search}
          onKeyDown={this.handleSearchKey}
        />
        <div className="special-symbols-main">
          <div className="special-symbols-selects">
            <SelectBox
              width={130}
              title="Symbol category"
              data={categoryItems}
              value={selectedCategory}
              itemsStyle={{ maxHeight: 300 }}
              onChange={this.changeCategory}
            />
            <SelectBox
              className="special-symbols-group"
              expansionWidth={240}
              title="Symbol group"
              data={groups.map(({ key, label }) => ({ key, value: label }))}
              value={selectedSubCategory}
              itemsStyle={{ maxHeight: 300 }}
              onChange={this.changeSubCategory}
            />
          </div>
          <SpecialCharList
            ref={this.list}
            label="Characters"
            className="char-list-container"
            chars={chars}
            onSelect={this.handleCharSelect}
            onHover={this.showInfo}
          />
          <div role="status" className="special-symbols-count">
            {query.trim() && describeCount(chars.length)}
          </div>
        </div>
        <div className="special-symbols-side">
          {this.renderPreview()}
          <div className="special-symbols-label">Recently Selected:</div>
          <SpecialCharList
            label="Recently selected"
            className="recent-selected-container"
            chars={recentlySelectedChars}
            onSelect={this.handleCharSelect}
            onHover={this.showInfo}
          />
        </div>
        {this.renderSelected()}
      </div>
    );
  }

  /**
   * Empty until a character is hovered over or chosen; afterwards the last one stays. The code
   * isn't padded with zeros, so the dollar sign reads U+24.
   */
  private renderPreview(): ReactNode {
    const { charInfoSelected: info } = this.state;
    return (
      <div className="special-symbols-preview">
        {info && (
          <>
            <div className="preview-char">{toVisible(info)}</div>
            <div className="preview-name">{info.description}</div>
            <div className="preview-code">U+{info.unicode.toUpperCase()}</div>
          </>
        )}
      </div>
    );
  }

  /**
   * Single mode only displays the choice. In multiple mode each edit replaces the whole text,
   * ignoring the former one.
   */
  private renderSelected(): ReactNode {
    const { selectedText } = this.state;
    if (this.props.selectMode === "single") {
      return (
        <div className="special-symbols-selected single">
          <b>Selected Symbol: </b>
          <output>{selectedText}</output>
        </div>
      );
    }
    return (
      <div className="special-symbols-selected">
        Selected Text to insert:{" "}
        <TextArea
          aria-label="Selected text to insert"
          value={selectedText}
          spellCheck={false}
          onChange={({ target }) => this.changeText(() => target.value)}
        />
      </div>
    );
  }
}

const describeCount = (count: number): string =>
  count === 0 ? "No character found" : `${count.toLocaleString("en")} found in all groups`;
