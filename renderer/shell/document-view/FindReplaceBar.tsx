/*
 * Lets the user search the document for text or mathematics, step through the matches and replace
 * them. Input goes to the finder, and its answer is kept in the state as the count to show. What
 * was typed is held outside the state, one value for each mode. Keys are caught on their way down,
 * so undo and Enter are dealt with before the fields see them. The finder's session ends when the
 * search becomes empty or the bar is unmounted.
 */
import { Component, createRef, type FocusEvent, type KeyboardEvent, type ReactNode } from "react";
import type { AllEditorHandlers } from "../../editor-view/editor/handlers.ts";
import type { FindInput, FindMode, FoundInfo } from "../../editor-view/types.ts";
import { Button } from "../../ui/controls/Button.tsx";
import { TextInput } from "../../ui/controls/formParts.tsx";
import { ToggleButtonGroup, type ToggleItem } from "../../ui/controls/ToggleButtonGroup.tsx";
import { typingPlace } from "../../ui/dialogs/typingPlace.ts";
import { classNames } from "../../ui/dom/classNames.ts";
import { Icon } from "../../ui/icons/icons.tsx";
import { makeRoom } from "../makeRoom.ts";
import "./FindReplaceBar.css";
import { MathSearchField } from "./MathSearchField.tsx";

interface FindReplaceBarProps {
  /** The replace row is open from the start. */
  readonly showReplace: boolean;
  /** Nothing may be replaced. */
  readonly selectOnly: boolean;
  readonly finder: AllEditorHandlers["findReplaceHandler"];
  readonly onClose: () => void;
}

interface FindReplaceBarState {
  readonly mode: FindMode;
  readonly showReplace: boolean;
  /**
   * Undefined when nothing is searched for, so the count stays blank instead of saying "No match".
   */
  readonly found?: FoundInfo | undefined;
}

/**
 * Both button groups share these keys, so one handler serves them. The key of a mode button is the
 * mode itself.
 */
type BarKey = "show-replace" | FindMode | "previous" | "next" | "close";

const options: readonly ToggleItem<BarKey>[] = [
  { key: "show-replace", element: "A→B", label: "Show Replace" },
  { key: "plain-text", element: "A", label: "Find Text" },
  {
    key: "math-mode",
    element: <span style={{ font: "12px/1 Asana-Math, Asana" }}>fx</span>,
    label: "Find Math",
  },
];
const navigation: readonly ToggleItem<BarKey>[] = [
  { key: "previous", element: <Icon name="caret-left" />, label: "Previous Match" },
  { key: "next", element: <Icon name="caret-right" />, label: "Next Match" },
  { key: "close", element: <Icon name="close" />, label: "Close", style: { marginLeft: 5 } },
];

/** Finds while the user types. Each mode keeps what was typed in it. */
export class FindReplaceBar extends Component<FindReplaceBarProps, FindReplaceBarState> {
  override state: FindReplaceBarState = {
    mode: "plain-text",
    showReplace: this.props.showReplace,
  };
  /**
   * Changing these renders nothing. The text fields are uncontrolled and take their value from
   * here when a change of mode mounts them again.
   */
  private readonly searches: Record<FindMode, FindInput> = { "plain-text": "", "math-mode": [] };
  private readonly replacements: Record<FindMode, FindInput> = {
    "plain-text": "",
    "math-mode": [],
  };
  /**
   * Set by the text field alone, so focus does nothing in math mode.
   */
  private searchField: HTMLInputElement | null = null;
  readonly element = createRef<HTMLElement>();

  private giveBackRoom: (() => void) | undefined;

  override componentDidMount() {
    const bar = this.element.current;
    this.giveBackRoom = bar ? makeRoom(bar, "--find-room") : undefined;
  }

  override componentDidUpdate(previous: FindReplaceBarProps) {
    const { showReplace } = this.props;
    // Only the step from false to true opens the row. Otherwise each update would reopen a row
    // that the user has closed.
    if (showReplace && !previous.showReplace) this.setState({ showReplace });
  }

  override componentWillUnmount() {
    this.giveBackRoom?.();
    const { finder } = this.props;
    // The current match is selected while the session still stands, and only if the focus is in
    // the bar, so that closing it doesn't disturb somebody at work elsewhere.
    if (this.element.current?.contains(document.activeElement)) finder.selectCurrent();
    finder.closeFindSession();
  }

  /** The editor has searched anew after an edit. */
  showFound = (found: FoundInfo) => this.setState({ found });

  focus = () => {
    this.searchField?.focus();
    this.searchField?.select();
  };

  /**
   * The mode can be passed in because select changes it just before, and this.state may still hold
   * the old one.
   */
  private find(search: FindInput, mode = this.state.mode) {
    this.searches[mode] = search;
    // Length works for a string as for a list of blocks. An empty search ends the session and
    // clears the count.
    if (search.length > 0) {
      this.setState({ found: this.props.finder.find(search, mode) });
    } else {
      this.props.finder.closeFindSession();
      this.setState({ found: undefined });
    }
  }

  private step(forward: boolean) {
    const { finder } = this.props;
    const index = forward ? finder.findNext() : finder.findPrevious();
    // Dropping replaced lets the count go from "3 replaced" back to a position such as "2 of 5".
    this.setState(({ found }) => ({ found: found && { ...found, replaced: undefined, index } }));
  }

  private readonly select = ({ key }: ToggleItem<BarKey>) => {
    switch (key) {
      case "show-replace":
        // The focus moves in the callback because the replace row isn't on the page until the new
        // state is drawn.
        this.setState(
          ({ showReplace }) => ({ showReplace: !showReplace }),
          () => this.findNextField()?.focus(),
        );
        break;
      case "previous":
      case "next":
        this.step(key === "next");
        break;
      case "close":
        this.props.onClose();
        break;
      default:
        // Only the two modes are left here. The search kept for the chosen one runs at once, or
        // the session ends if it is empty.
        this.setState({ mode: key });
        this.find(this.searches[key], key);
    }
  };

  /**
   * Nothing is read back from these calls. The count after a replacement arrives through
   * showFound.
   */
  private replace(isEvery = false) {
    const { finder } = this.props;
    const { mode } = this.state;
    if (isEvery) finder.requestReplaceAll(this.replacements[mode], mode);
    else finder.requestReplace(this.replacements[mode], mode);
  }

  private readonly handleFocus = ({ relatedTarget }: FocusEvent) => {
    // With no relatedTarget, as when the window becomes active again, the steps are kept.
    const isFromOutside = relatedTarget && !this.element.current?.contains(relatedTarget);
    if (isFromOutside) this.props.finder.forgetSteps();
  };

  private readonly handleKey = (event: KeyboardEvent) => {
    // The finder sees each key first, and one that it takes doesn't get to the field.
    if (this.props.finder.takeUndoKey(event)) event.stopPropagation();
    else this.handleEnter(event);
  };

  private handleEnter(event: KeyboardEvent) {
    const target = event.target as Element;
    // The suggestions of the math field have a field of their own, where Enter takes a symbol.
    const isField = target.matches(
      ":is(.find-replace-bar, .replace-row) > input, .math-search-field hidden-input-wrapper > *",
    );
    // An Enter that ends the composition of an input method belongs to the typed text and must not
    // step.
    if (!isField || event.key !== "Enter" || event.nativeEvent.isComposing) return;
    event.preventDefault();
    event.stopPropagation();
    // Enter replaces in the replace row. Elsewhere it goes to the next match, and with Shift to
    // the previous one.
    if (target.closest(".replace-row")) this.replace();
    else this.step(!event.shiftKey);
  }

  override render() {
    const { selectOnly } = this.props;
    const { mode, found } = this.state;
    // The state is left alone, so an open row returns once replacing is allowed again.
    const showReplace = this.state.showReplace && !selectOnly;
    // Also true before any search. Unseen matches don't count here: with 0 in the result and 4
    // unseen, the arrows stay disabled.
    const isNothingFound = !found?.result.total;
    return (
      <search
        ref={this.element}
        className="find-replace-bar"
        onFocus={this.handleFocus}
        onKeyDownCapture={this.handleKey}
      >
        <ToggleButtonGroup
          items={options}
          selectedKeys={showReplace ? ["show-replace", mode] : [mode]}
          hiddenKeys={selectOnly ? ["show-replace"] : undefined}
          preventDefault
          onSelect={this.select}
          ariaLabel="Find Options"
        />
        {this.renderField("Find", this.searches, (search) => this.find(search))}
        <output className={classNames("find-count", found && isFailed(found) && "nothing-found")}>
          {found && describe(found)}
        </output>
        {/* Tab leads from one field to the other, though the buttons stand between them. */}
        {showReplace && (
          <div className="replace-row">
            {this.renderField("Replace with", this.replacements, (replacement) => {
              this.replacements[mode] = replacement;
            })}
            {/* Without a match they do nothing, but keep the focus: the next Enter would go to the
                text. */}
            <Button onClick={() => this.replace()}>Replace</Button>
            <Button onClick={() => this.replace(true)}>Replace All</Button>
          </div>
        )}
        <ToggleButtonGroup
          items={navigation}
          disabledKeys={isNothingFound ? ["previous", "next"] : undefined}
          preventDefault
          onSelect={this.select}
          ariaLabel="Matches"
        />
      </search>
    );
  }

  /** The one to fill in next. */
  private findNextField() {
    // With "x" typed this leads to the replacement, with nothing typed to the first field of the
    // bar. After the row has closed nothing matches in it, and the focus stays put.
    const row = this.searches[this.state.mode].length > 0 ? ".replace-row" : "";
    return this.element.current?.querySelector<HTMLElement>(`${row} :is(input, textarea)`);
  }

  private renderField(
    label: string,
    values: Readonly<Record<FindMode, FindInput>>,
    onTyped: (value: FindInput) => void,
  ): ReactNode {
    // Told apart by identity, so the caller has to pass this.searches itself and not a copy.
    const isSearch = values === this.searches;
    const onChange = (value: FindInput) => {
      this.props.finder.forgetSteps();
      onTyped(value);
    };
    if (this.state.mode === "math-mode") {
      return <MathSearchField key={label} label={label} focus={isSearch} onChange={onChange} />;
    }
    // The key differs from that of the math field, so a change of mode mounts a new input with its
    // own default value.
    return (
      <TextInput
        key={`${label} text`}
        inputRef={(field) => {
          if (isSearch) this.searchField = field;
          if (field) typingPlace.addText(field);
        }}
        autoFocus={isSearch}
        placeholder={label}
        aria-label={label}
        defaultValue={values["plain-text"] as string}
        onChange={(event) => onChange(event.target.value)}
      />
    );
  }
}

/**
 * Replacing every match leaves a total of 0 without being a failure, and matches in the unseen
 * part count as found.
 */
const isFailed = ({ replaced, result, unseen }: FoundInfo) =>
  replaced === undefined && result.total === 0 && !unseen;

function describe(found: FoundInfo): string {
  // The index starts at 0: index 2 with a total of 3 reads "3 of 3". With 4 unseen of kind "notes"
  // it becomes "3 of 3 + 4 in notes".
  const { index = 0, replaced, result, unseen } = found;
  if (replaced !== undefined) return `${replaced} replaced`;
  const parts = [
    result.total > 0 && `${index + 1} of ${result.total}`,
    unseen && `${unseen.total} in ${unseen.kind}`,
  ];
  return parts.filter(Boolean).join(" + ") || "No match";
}
