import {
  type ClipboardEvent,
  Component,
  type CSSProperties,
  createRef,
  type KeyboardEvent,
  type MouseEvent,
  type ReactNode,
} from "react";
import { findAccentedLetter } from "../conversion/reading/composedSymbols.ts";
import type { ZoomPos } from "../editor-view/types.ts";
import { appEnvironment } from "../model/environment/appEnvironment.ts";
import type { SymbolInfo } from "../symbols/types.ts";
import { beforeSaveKey } from "../ui/dom/beforeSaveKey.ts";
import { classNames } from "../ui/dom/classNames.ts";
import { type KeyInfo, keydownStack } from "../ui/dom/keydownStack.ts";
import { onPressOutside } from "../ui/dom/onPressOutside.ts";
import { onScrollAround } from "../ui/dom/onScrollAround.ts";
import { showOnTop } from "../ui/dom/showOnTop.ts";
import { writesSign } from "../ui/dom/writesSign.ts";
import { autoCompleteSymbolProvider } from "./autoCompleteSymbolProvider.ts";
import { findCommandOfWords, isOfWords } from "./everydayWords.ts";
import { findCommandGroup, namedLetter } from "./findCommandGroup.ts";
import {
  findAmongWords,
  findBeforeCellEnd,
  findCompletedEntry,
  findRest,
  findUnknown,
  hasCaretPlace,
} from "./findCompletedEntry.ts";
import { DrawingTab } from "./handwriting/DrawingTab.tsx";
import { inPath, isPlainBackslash } from "./isPlainBackslash.ts";
import {
  createLatexEntry,
  createTextEntry,
  endsText,
  findSignKind,
  isInDiagram,
  isInFormula,
  isReference,
  isWholeCommand,
  isWholeEnvironment,
  type TypedSurroundings,
} from "./latexEntries.ts";
import { SearchableSymbolList } from "./SearchableSymbolList.tsx";
import { SymbolCategories } from "./SymbolCategories.tsx";
import { SymbolGroups } from "./SymbolGroups.tsx";
import { type PreferPosition, suggestionBoxPositioner } from "./suggestionBoxPositioner.ts";
import {
  getSuggestions,
  hasOwnLists,
  type SuggestionContext,
  type SuggestionTab,
} from "./suggestionLists.ts";
import { symbolSearchFilter } from "./symbolSearchFilter.ts";
import { typedCaptions } from "./typedCaptions.ts";
import type { CursorInsertionState, TabItem } from "./types.ts";
import { zNotation } from "./zNotation.ts";

interface AutoCompleteContentProps extends SuggestionContext {
  readonly requestedLefTop: ZoomPos;
  readonly isBehindBackslash: boolean;
  readonly ends: readonly SymbolInfo[];
  readonly getSurroundings: () => TypedSurroundings;
  readonly mathTypeElement: HTMLElement | null;
  readonly preferPosition: PreferPosition;
  /** A dialog frame places the box. */
  readonly isInFrame: boolean;
  readonly baseMathModeFontFamily: string;
  /** False for commands whose feature this editor doesn't have. */
  readonly isOffered: (info: SymbolInfo) => boolean;
  readonly onSelect: (info: SymbolInfo) => void;
  readonly onClose: () => void;
  readonly onShowQuickWarnMessage: (text: string) => void;
  /** LaTeX for what was copied here; nothing where its plain text is that. */
  readonly writeCopied:
    | ((data: DataTransfer, isInFormula: boolean) => string | undefined)
    | undefined;
}

interface AutoCompleteContentState {
  readonly cursorInsertionState: CursorInsertionState | undefined;
  readonly selectedTab: SuggestionTab;
  /** Each request starts with an empty search. */
  readonly requestCount: number;
  readonly data: readonly SymbolInfo[];
}

const mathTabs: readonly TabItem<SuggestionTab>[] = [
  { key: "all", value: "All" },
  { key: "composite", value: "Composite" },
  { key: "categories", value: "Categories" },
  { key: "templates", value: "Custom" },
  { key: "drawing", value: "Drawing" },
];

const zSpecTabs: readonly TabItem<SuggestionTab>[] = [
  { key: "z-spec", value: "Z Spec" },
  { key: "z-spec-fancy", value: "Z Categories" },
  { key: "all", value: "All Others" },
];

const isFormula = ({ names }: SymbolInfo): boolean => names[0] === "\\inline-math";
const formulaHint = "For a formula, press Escape and type $";

/** What the suggestion box shows at its place beside the caret. */
export class AutoCompleteContent extends Component<
  AutoCompleteContentProps,
  AutoCompleteContentState
> {
  override state: AutoCompleteContentState = {
    cursorInsertionState: undefined,
    selectedTab: "all",
    requestCount: 0,
    data: [],
  };

  static getDerivedStateFromProps(
    props: AutoCompleteContentProps,
    state: AutoCompleteContentState,
  ): AutoCompleteContentState | null {
    const { cursorInsertionState } = props;
    if (cursorInsertionState === state.cursorInsertionState) return null;
    autoCompleteSymbolProvider.initAll();
    const firstTab = getFirstTab(cursorInsertionState);
    // The tabs of mathematics have nothing for a caret that went into text, and the reverse.
    const isSameSet =
      state.cursorInsertionState && getFirstTab(state.cursorInsertionState) === firstTab;
    const selectedTab = isSameSet ? state.selectedTab : firstTab;
    return {
      cursorInsertionState,
      selectedTab,
      requestCount: state.requestCount + 1,
      data: listFor(selectedTab, props),
    };
  }

  private readonly container = createRef<HTMLDivElement>();
  private stopListening: readonly (() => void)[] = [];
  /** Enter found nothing. Who types on then was writing, and began a line. */
  private isEnterRefused = false;

  override componentDidMount(): void {
    if (this.isOnTop()) showOnTop(this.container.current);
    keydownStack.stack(this.handleStackedKey);
    this.stopListening = [
      onPressOutside(this.container.current, this.leave),
      beforeSaveKey(() => this.isVisible() && this.commitRest()),
      onScrollAround(
        () => this.container.current,
        () => this.forceUpdate(),
      ),
    ];
  }

  /** Closes the box, however that comes about: a command that was written in it stays, a search goes. */
  readonly leave = (): void => {
    if (!this.commitRest()) this.props.onClose();
  };

  private commitRest(): boolean {
    const rest = this.isCommand(this.getSearchField()?.value) ? this.findRest() : undefined;
    if (rest) this.commit(rest, false);
    return rest !== undefined;
  }

  /** Who opens the box with its button is looking for something, unless the backslash comes then. */
  private isCommand = (text = ""): boolean => this.props.isBehindBackslash || text.startsWith("\\");

  private findRest(): SymbolInfo | undefined {
    if (!this.isWriting()) return undefined;
    const { data, selectedTab } = this.state;
    const typed = this.getTyped();
    if (this.findGroup(typed) === "closed") return this.readWhole(typed);
    // In "C:\temp" the backslash begins no search.
    const { before } = this.props.cursorInsertionState;
    const isBehindWord = /\S$/.test(before);
    if ((typed || inPath.test(before)) && this.isPlainAtEnd(typed)) return createTextEntry(typed);
    const mayBeSearch = selectedTab === "textMode" && !isBehindWord;
    return this.findAmongWords(typed, "\n") ?? findRest(typed, data, this.readLatex, mayBeSearch);
  }

  /** The tabs behind the first one are only for looking. */
  private isWriting = (): boolean =>
    this.state.selectedTab === getFirstTab(this.props.cursorInsertionState);

  /** The editor around the box renders often. */
  override shouldComponentUpdate(
    next: AutoCompleteContentProps,
    nextState: AutoCompleteContentState,
  ): boolean {
    const { left, top } = this.props.requestedLefTop;
    const isMoved = next.requestedLefTop.left !== left || next.requestedLefTop.top !== top;
    return isMoved || nextState !== this.state;
  }

  override componentWillUnmount(): void {
    keydownStack.remove(this.handleStackedKey);
    for (const stop of this.stopListening) stop();
  }

  getSearchField = (): HTMLInputElement | null | undefined =>
    this.container.current?.querySelector("input");

  private getTyped = (): string => this.getSearchField()?.value.replace(/^\\/, "") ?? "";

  private handleStackedKey = (info: KeyInfo): void => {
    if (info.event.key !== "Escape" || info.event.isComposing) return;
    if (!this.isVisible()) return;
    info.stopOther = true;
    this.leave();
  };

  /** The tab of its document may have been left with the keyboard. */
  private isVisible = (): boolean => this.container.current?.checkVisibility() === true;

  private setSelectedTab = (key: string): void => {
    const selectedTab = key as SuggestionTab;
    this.setState({ selectedTab, data: listFor(selectedTab, this.props) });
  };

  private commit = (info: SymbolInfo, isExpanded: boolean, endedBy?: string): void => {
    const { cursorInsertionState, isBehindBackslash } = this.props;
    const { onClose, onSelect, onShowQuickWarnMessage } = this.props;
    if (info.names[0] === "\\inline-diagram" && cursorInsertionState.isInsideDiagram) {
      onShowQuickWarnMessage("Diagram inside Diagram is not supported");
      onClose();
      return;
    }
    if (isUnknownReference(info)) {
      onShowQuickWarnMessage(
        `${info.symbol} waits for something with that label. To choose what it means, type \\ref and press Enter.`,
      );
    }
    autoCompleteSymbolProvider.countChoice(info);
    if (cursorInsertionState.insideZSpec) zNotation.sort(info);
    if (!cursorInsertionState.insidePlotFunction) autoCompleteSymbolProvider.sort(info);
    const isDoubled = isBehindBackslash && this.getSearchField()?.value.startsWith("\\");
    // "\xrightarrow" is \rightarrow with labels. Who types on behind the name wants none.
    const isLabelled = endedBy === undefined && info.hasExpanded && this.getTyped().startsWith("x");
    // The record belongs to the whole page; what was asked for this time goes on a copy.
    onSelect({
      ...info,
      symbol: isDoubled && info.symbol === info.names[0] ? `\\${info.symbol}` : info.symbol,
      isExpanded: isExpanded || isLabelled || info.isExpanded,
      endedBy,
      // A typed parenthesis would become a stretchy one, and a typed "&" leads to the next cell.
      forceCreateModel: /^[()&]$/.test(info.symbol ?? "") || info.forceCreateModel,
    });
  };

  /**
   * The next sign ends the name of a command, as in LaTeX. So do the keys that lead on behind it. The
   * editor has the focus by then and gets the key.
   */
  private readonly commitBeforeNext = (event: KeyboardEvent, isChosen: boolean) => {
    const { altKey, ctrlKey, key, keyCode, metaKey, shiftKey } = event;
    const isSign = writesSign(event);
    // With Shift they select in the field.
    const isCommand = !isSign && (altKey || metaKey || (leavesLine.test(key) ? shiftKey : ctrlKey));
    if (isCommand || !this.isWriting() || (isChosen && key === "Enter")) return false;
    if (isSign && this.changesText(key)) return false;
    const typed = this.getTyped();
    // It takes back the backslash.
    if (key === "Backspace" && !event.repeat && !this.getSearchField()?.value) {
      this.props.onClose();
      return true;
    }
    const end = this.props.ends.find(({ names }) => names[0] === `\\${key}`);
    if (end && !this.getSearchField()?.value) {
      this.commit(end, false);
      return true;
    }
    // A starred heading becomes text with the look of a title, so that has to follow first. A diagram
    // is read as a whole.
    const { isInSelection } = this.props.cursorInsertionState;
    const goesOn = starredHeading.test(typed) || isInDiagram(typed);
    if (key === "Enter" && goesOn && !isInSelection) {
      const field = this.getSearchField();
      field?.setRangeText(" ", field.value.length, field.value.length, "end");
      field?.dispatchEvent(new InputEvent("input", { bubbles: true }));
      return true;
    }
    const isRefused = this.isEnterRefused;
    this.isEnterRefused = key === "Enter" && this.findsNothing(typed);
    if (isRefused && isSign) {
      this.commit(createTextEntry(typed), false);
      pass({ key: "Enter", keyCode: 13 });
      return !pass({ key, keyCode, shiftKey });
    }
    const row =
      key === "\\" && /[^\\]\\$/.test(typed) && this.findBeforeCellEnd(typed.slice(0, -1));
    if (row) {
      this.commit(row, false);
      pass({ key, keyCode });
      return !pass({ key, keyCode, shiftKey });
    }
    const isLineEnd = this.isLineEnd();
    if (isLineEnd && key === " ") {
      const lineBreak = this.state.data.find(({ names }) => names[0] === "\\line-break");
      if (lineBreak) this.commit(lineBreak, false);
      return lineBreak !== undefined;
    }
    const info = isSign
      ? this.findEnded(typed, key)
      : key === "Enter"
        ? (this.findAmongWords(typed, "\n") ?? this.findBeforeBreak(typed))
        : this.isLeadingOn(key) && this.findRest();
    if (isLineEnd && key === "Enter") this.props.onClose();
    else if (info) {
      this.commit(info, false, isSign ? typed.slice(typed.trimEnd().length) + key : undefined);
    } else return false;
    return (
      this.isBlankOfLetter(typed, key, info || undefined) ||
      !pass({ key, keyCode, ctrlKey, shiftKey })
    );
  };

  /** The blank goes in "J\o rgen" and "\aa ret", but not where the letter is a word. */
  private isBlankOfLetter(typed: string, key: string, info: SymbolInfo | undefined): boolean {
    const isLetter = info?.type && namedLetter.test(typed);
    if (!isLetter || key !== " " || this.state.selectedTab !== "textMode") return false;
    return /\p{L}$/u.test(this.props.cursorInsertionState.before) || !/^[io]$/.test(typed);
  }

  /** Whether the box has no answer to what was written behind a backslash among words. */
  private findsNothing(typed: string): boolean {
    const { data, selectedTab } = this.state;
    const mayBeText = selectedTab === "textMode" && this.isCommand(this.getSearchField()?.value);
    const isFound = symbolSearchFilter.filter(data, typed).length > 0 || this.readListed(typed);
    return mayBeText && !isFound;
  }

  /** As "\\\\" in LaTeX, when nothing follows it at once. */
  private isLineEnd = (): boolean =>
    this.state.selectedTab === "textMode" &&
    this.props.isBehindBackslash &&
    /^(?:\\|newline|linebreak)$/.test(this.getSearchField()?.value ?? "");

  /** Behind the last words Enter begins a line: "caf\'e", "5\%", "\emph{so}" and "\bigskip" were no
   * search. A caption waits for its table in its own line. */
  private findBeforeBreak(typed: string): SymbolInfo | undefined {
    const { before, goesOn, placeKind } = this.props.cursorInsertionState;
    if (placeKind === "math") return undefined;
    const end = /^end\s*\{/.test(typed) ? this.readLatex(typed) : undefined;
    if (end?.forceCreateModel) return end;
    // What stays as it was typed was no search, such as a definition.
    const isKept = isWholeCommand(typed) && this.isCommand(this.getSearchField()?.value);
    if (!goesOn && isKept && !this.readLatex(typed)) return createTextEntry(typed);
    if (!before.trim() || typedCaptions.findWaiting(before)) return undefined;
    if (this.isPlainAtEnd(typed)) return createTextEntry(typed);
    if (goesOn) return undefined;
    const isWhole = isWholeCommand(typed) || isReference(`\\${typed}`);
    if (isWhole && this.isCommand(this.getSearchField()?.value)) {
      const info = this.readListed(typed);
      const isBegun = info?.step || hasCaretPlace(info?.insertedLines ?? []);
      return isBegun ? undefined : info;
    }
    const isSign = /^[^\p{L}[]/u.test(typed) && endsText(typed, "\n", before);
    return isSign ? this.readLatex(typed) : this.findLayout(typed);
  }

  /** Also a folder, which is no search: "C:\images". */
  private isPlainAtEnd(typed: string): boolean {
    const { before } = this.props.cursorInsertionState;
    const mayBe = this.state.selectedTab === "textMode";
    if (!mayBe || !this.isCommand(this.getSearchField()?.value)) return false;
    const isName = inPath.test(before) && /^\p{L}+$/u.test(typed);
    const isFolder = isName && !findSignKind(typed, this.readLatex(typed));
    return isFolder || isPlainBackslash(typed, "\n", before);
  }

  /** What only lays out paper leaves nothing. Who types other words is looking for something. */
  private findLayout(typed: string): SymbolInfo | undefined {
    const { data, selectedTab } = this.state;
    const mayBe = selectedTab === "textMode" && /^\p{L}{3,}$/u.test(typed);
    const isCommand = mayBe && this.isCommand(this.getSearchField()?.value);
    if (!isCommand || symbolSearchFilter.finds(data, typed)) return undefined;
    const lines = this.readLatex(`${typed} x`)?.insertedLines ?? [];
    const [only, ...others] = lines.flatMap(({ blocks }) => blocks);
    const isLeftOut = only?.text.trim() === "x" && !only.style && others.length === 0;
    const info = isLeftOut ? this.readLatex(typed) : undefined;
    return info?.insertedLines?.every(({ blocks }) => blocks.length === 0) ? info : undefined;
  }

  /** In a text much may follow a name before Enter: a formula, or the words of a search. */
  private findEnded(typed: string, sign: string): SymbolInfo | undefined {
    const { data, selectedTab } = this.state;
    const group = this.findGroup(typed);
    if (group === "closed") return this.readWhole(typed);
    if (selectedTab === "textMode") {
      if (group || !this.isCommand(this.getSearchField()?.value)) return undefined;
      const { before } = this.props.cursorInsertionState;
      if (isPlainBackslash(typed, sign, before)) return createTextEntry(typed);
      const cell = sign === "&" && this.findBeforeCellEnd(typed);
      if (cell) return cell;
      const isWhole = endsText(typed, sign, before);
      if (isWhole) return this.readLatex(typed);
      const layout = sign === " " ? this.findLayout(typed) : undefined;
      if (layout) return layout;
      const begun = this.findAmongWords(typed, sign);
      if (begun) return begun;
      // The letter of "Fran\c{c}ois" is still to come.
      const [accent] = /^[a-zA-Z](?=\{)/.exec(typed + sign) ?? [];
      const isBegun = accent && findAccentedLetter(`\\${accent}{a}`);
      const mayGoOn = isBegun || /[\p{L}\p{N}\s-]/u.test(sign);
      return mayGoOn ? undefined : findUnknown(typed, sign, data);
    }
    if (group && sign !== "$") return undefined;
    const isStarred = this.props.cursorInsertionState.isDisplayed && starredName.test(typed);
    if (sign === " " || (sign === "_" && isStarred)) return undefined;
    if (isWholeEnvironment(typed) && !this.readLatex(typed)) return createTextEntry(typed);
    const info = findCompletedEntry(typed, sign, data, this.readLatex);
    // Words that find nothing yet are no command that stays as it was typed.
    const isFound = info && (data.includes(info) || this.isCommand(this.getSearchField()?.value));
    return isFound ? info : undefined;
  }

  private findGroup(typed: string) {
    const { before, placeKind } = this.props.cursorInsertionState;
    const isCommand = this.isCommand(this.getSearchField()?.value);
    return isCommand ? findCommandGroup(typed, before, placeKind === "math") : undefined;
  }

  private readWhole = (typed: string): SymbolInfo =>
    this.readLatex(typed) ?? createTextEntry(typed);

  private findAmongWords(typed: string, sign: string): SymbolInfo | undefined {
    const { data, selectedTab } = this.state;
    const isSearch = !this.isCommand(this.getSearchField()?.value);
    if (selectedTab !== "textMode" || isSearch) return undefined;
    return findAmongWords(typed, sign, data, this.readLatex);
  }

  private findBeforeCellEnd(typed: string): SymbolInfo | undefined {
    const mayBe =
      this.state.selectedTab === "textMode" && this.isCommand(this.getSearchField()?.value);
    return mayBe ? findBeforeCellEnd(typed, this.readLatex) : undefined;
  }

  /** Whether the sign comes into the text of the box. Wherever the caret is in a bare name, what can't
   * belong to that ends it. */
  private changesText(sign: string): boolean {
    const { selectionEnd, selectionStart, value = "" } = this.getSearchField() ?? {};
    const isInName = /^\\?\p{L}+$/u.test(value) && !/\p{L}/u.test(sign);
    return selectionStart !== selectionEnd || !(isInName || this.isAtEnd());
  }

  private isAtEnd(): boolean {
    const field = this.getSearchField();
    return field?.selectionStart === field?.value.length;
  }

  private isLeadingOn(key: string): boolean {
    if (key === "Tab") return true;
    const isLeft =
      leavesLine.test(key) || (key === "ArrowRight" && this.state.selectedTab !== "textMode");
    return isLeft && this.isAtEnd();
  }

  private readonly readLatex = (text: string): SymbolInfo | undefined => {
    const { cursorInsertionState, getSurroundings, rootSymbolSupports } = this.props;
    if (rootSymbolSupports) return undefined;
    const { isDisplayed, placeKind } = cursorInsertionState;
    const described = placeKind !== "math" && isOfWords(text.trimEnd()) && findSignOfWords(text);
    const latex = described || (isDisplayed ? text.replace(starredName, "$1\\limits") : text);
    const surroundings = getSurroundings();
    const info = createLatexEntry(latex, placeKind, surroundings);
    // "\mathcal{F}" is nothing in a text, but a formula. Words are a search.
    if (info || placeKind === "math" || !/[^\p{L}\s-]|\s\p{L}$/u.test(latex)) return info;
    return createLatexEntry(`(${latex.replace(/^\\?/, "\\")}\\)`, placeKind, surroundings);
  };

  /** In a text, LaTeX that nobody can read stays as it is, or what comes next would go on in the box. */
  private readonly readListed = (text: string): SymbolInfo | undefined => {
    const { cursorInsertionState, rootSymbolSupports } = this.props;
    const info = this.readLatex(text) ?? this.readLatex(findSignOfWords(text) ?? text);
    // "\noindent" may leave nothing, but no answer to a search does.
    const isNothing = info?.insertedLines?.every(({ blocks }) => blocks.length === 0);
    if (isNothing && !info?.step && !this.isCommand(text)) return undefined;
    if (info) return info;
    const isKept = !rootSymbolSupports && cursorInsertionState.placeKind !== "math";
    return isKept && isWholeCommand(text) ? createTextEntry(text.replace(/^\\/, "")) : undefined;
  };

  /** In the braces of a command, formulas come as LaTeX. */
  private readonly pasteCopied = (event: ClipboardEvent): void => {
    const field = this.getSearchField();
    if (event.target !== field || !field || !this.isCommand(field.value)) return;
    const { selectionEnd, selectionStart, value } = field;
    const before = value.slice(0, selectionStart ?? value.length).replace(/^\\/, "");
    if (!/[[({]/.test(before)) return;
    const { cursorInsertionState, writeCopied } = this.props;
    const isFormula = isInFormula(before, cursorInsertionState.placeKind);
    const latex = writeCopied?.(event.clipboardData, isFormula);
    if (latex === undefined) return;
    event.preventDefault();
    field.setRangeText(latex, selectionStart ?? value.length, selectionEnd ?? value.length, "end");
    field.dispatchEvent(new InputEvent("input", { bubbles: true }));
  };

  // Drawing

  private isOnTop = (): boolean => !this.props.isInFrame && !appEnvironment.isMobileOrTablet();

  private getStyle(): CSSProperties {
    if (!this.isOnTop()) return { position: "relative" };
    const { mathTypeElement, preferPosition, requestedLefTop } = this.props;
    const { shortage, ...place } = suggestionBoxPositioner.calculatePosition(
      this.state.selectedTab,
      requestedLefTop,
      mathTypeElement,
      preferPosition,
    );
    return { ...place, "--list-shortage": `${shortage}px` } as CSSProperties;
  }

  override render(): ReactNode {
    const { baseMathModeFontFamily, isOffered } = this.props;
    const { data, requestCount, selectedTab } = this.state;
    const tabItems = this.props.cursorInsertionState.insideZSpec ? zSpecTabs : mathTabs;
    const hasTabs = tabItems.some(({ key }) => key === selectedTab);
    const listProps = {
      baseMathModeFontFamily,
      onItemCommit: this.commit,
      readText: this.readListed,
      onKeyDown: this.commitBeforeNext,
      ...(selectedTab === "textMode" && data.some(isFormula) && { emptyHint: formulaHint }),
      ...(hasTabs && {
        tabItems,
        tabSelectedKey: selectedTab,
        onTabSelect: this.setSelectedTab,
      }),
    };
    const key = `${selectedTab}-${requestCount}`;
    return (
      <div
        ref={this.container}
        className={classNames(
          "auto-complete-container",
          appEnvironment.isAndroid() && "is-android",
          appEnvironment.isMobileOrTablet() && "mobile-tablet",
        )}
        style={this.getStyle()}
        tabIndex={-1}
        role="dialog"
        aria-label="Symbol suggestions"
        onMouseDown={keepFocusInField}
        onPaste={this.pasteCopied}
        onDoubleClick={(event) => event.stopPropagation()}
      >
        {selectedTab === "categories" && (
          <SymbolCategories key={key} {...listProps} isOffered={isOffered} />
        )}
        {selectedTab === "drawing" && <DrawingTab key={key} {...listProps} />}
        {selectedTab === "z-spec-fancy" && (
          <SymbolGroups key={key} {...listProps} groups={zNotation.groups} />
        )}
        {hasOwnLists(selectedTab) || <SearchableSymbolList key={key} {...listProps} data={data} />}
      </div>
    );
  }
}

const isUnknownReference = ({ forceCreateModel, symbol = "" }: SymbolInfo): boolean =>
  Boolean(forceCreateModel) && isReference(symbol);

function getFirstTab(state: CursorInsertionState): SuggestionTab {
  const { insidePlotFunction, insideZSpec, placeKind } = state;
  if (insidePlotFunction) return "plot-func";
  if (insideZSpec) return "z-spec";
  return placeKind === "math" ? "all" : "textMode";
}

/** The sign that the words mean, also in a text. What a text has itself is in its list where it may stand. */
function findSignOfWords(text: string): string | undefined {
  const command = findCommandOfWords(text);
  const isListed = autoCompleteSymbolProvider
    .getForTextMode()
    .some(({ names }) => names.includes(command ?? ""));
  return isListed ? undefined : command;
}

const starredHeading = /^(?:chapter|part|(?:sub){0,2}section)\*$/;

const leavesLine = /^(?:Home|End)$/;

/** Gives a key to the editor, which has the focus by now. Whether the browser still types its sign. */
const pass = (press: KeyboardEventInit): boolean =>
  document.activeElement?.dispatchEvent(
    new KeyboardEvent("keydown", { ...press, bubbles: true, cancelable: true }),
  ) !== false;

/** Displayed, it has its index below. */
const starredName =
  /^(operatorname\*\s*\{[^{}]*\}|mathop\s*\{(?:[^{}]|\{[^{}]*\})*\})(?=\s*(?:_|$))/;

const listFor = (tab: SuggestionTab, props: AutoCompleteContentProps): readonly SymbolInfo[] =>
  hasOwnLists(tab) ? [] : getSuggestions(tab, props).filter(props.isOffered);

/** Whatever is pressed in the box, the keys still go to its search field. */
function keepFocusInField(event: MouseEvent): void {
  if (!(event.target instanceof HTMLInputElement)) event.preventDefault();
  event.stopPropagation();
}
