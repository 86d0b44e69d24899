/*
 * Edits the key and the two content lines of one shortcut as a draft that the list does not see
 * until it is accepted. The key is held in React state, while the text and math lines live inside
 * two ShortcutLineEditors and are read through refs when a model is needed. The parent dialog also
 * calls findError, getShortcutModel and hasChanges from outside. Content can be opened in a larger
 * dialog, whose result is written back into the small editor.
 */
import { Component, createRef, type ReactNode } from "react";
import { createShortcutMatcher } from "../../model/edit/shortcutMatcher.ts";
import type { GeneralSettings } from "../../model/records/storeTypes.ts";
import type { LineModel, UserShortcut } from "../../model/records/types.ts";
import { Button } from "../../ui/controls/Button.tsx";
import { Icon } from "../../ui/icons/icons.tsx";
import { ShortcutContentDialog } from "./ShortcutContentDialog.tsx";
import { findShortcutError, ShortcutInput, type ShortcutKey } from "./ShortcutInput.tsx";
import { ShortcutLineEditor } from "./ShortcutLineEditor.tsx";
import type { ShortcutMode } from "./shortcutLineModel.ts";

interface ShortcutRowEditorProps {
  readonly shortcutData: UserShortcut;
  /**
   * The whole list, with this shortcut in its last accepted form; findError checks the draft
   * against it.
   */
  readonly allShortcutModels: readonly UserShortcut[];
  readonly mtSettings: Partial<GeneralSettings>;
  readonly onChangeOk: (shortcut: UserShortcut) => void;
  readonly onCancel: () => void;
}

interface ShortcutRowEditorState {
  readonly shortcut: ShortcutKey;
  /** Its content is open in a dialog. */
  readonly expanded?: ShortcutMode | undefined;
}

/** One shortcut while it is being changed. */
export class ShortcutRowEditor extends Component<ShortcutRowEditorProps, ShortcutRowEditorState> {
  override state: ShortcutRowEditorState = { shortcut: this.props.shortcutData.shortcut };
  private readonly lineEditors = {
    text: createRef<ShortcutLineEditor>(),
    math: createRef<ShortcutLineEditor>(),
  };
  /** As the editors show it. */
  private given = "";

  /**
   * React mounts children first, so both line editors and their refs are ready here and the
   * snapshot is read in the same way as the later models it is compared with.
   */
  override componentDidMount(): void {
    this.given = JSON.stringify(this.getShortcutModel());
  }

  /**
   * Checks the key by itself first, then asks a matcher filled with the list whether it is taken.
   * It runs during render as well, so it must not set state.
   */
  findError = (): string | undefined => {
    const { allShortcutModels, shortcutData } = this.props;
    const { shortcut } = this.state;
    const error = findShortcutError(shortcut);
    if (error) return error;
    const matcher = createShortcutMatcher();
    matcher.setShortcutModels(allShortcutModels);
    // Keeps the id of the entry that is already in the list and replaces the key; the content
    // lines here are the stored ones, not the draft's.
    const changed = { ...shortcutData, shortcut } as UserShortcut;
    return matcher.isShorcutDuplicate(changed) ? "Duplicate Shortcut" : undefined;
  };

  /**
   * The stored shortcut is spread first, so its id and other fields survive while the key and both
   * lines come from the draft. An empty editor gives undefined for its line.
   */
  getShortcutModel = (): UserShortcut => {
    const { text, math } = this.lineEditors;
    return {
      ...this.props.shortcutData,
      shortcut: this.state.shortcut,
      textModeLine: text.current?.getModelLine(),
      mathModeLine: math.current?.getModelLine(),
    } as UserShortcut;
  };

  /**
   * JSON.stringify leaves out undefined fields, so a line that was missing at the start and one
   * that is empty now compare as equal.
   */
  hasChanges = (): boolean => JSON.stringify(this.getShortcutModel()) !== this.given;

  private readonly accept = (): void => {
    // With an error this does nothing, as render shows the message already.
    if (!this.findError()) this.props.onChangeOk(this.getShortcutModel());
  };

  private readonly closeContent = (line?: LineModel): void => {
    const { expanded } = this.state;
    // The line has to be pushed into the editor, because ShortcutLineEditor does not render again
    // for new props. Closing without a line leaves the content alone.
    if (line && expanded) this.lineEditors[expanded].current?.updateModelLine(line);
    this.setState({ expanded: undefined });
  };

  override render(): ReactNode {
    const { mtSettings, onCancel, shortcutData } = this.props;
    // While expanded is set, the larger dialog gets the line as it stands in the small editor,
    // unaccepted typing included, and not the stored one.
    const { expanded, shortcut } = this.state;
    const error = this.findError();
    const errorId = `shortcut-error-${shortcutData.id}`;
    return (
      <div className="shortcut-row editing">
        <ShortcutInput
          shortcut={shortcut}
          isWrong={error !== undefined}
          describedBy={errorId}
          onShortcutChange={(changed) => this.setState({ shortcut: changed })}
        />
        {this.renderContent("text")}
        {this.renderContent("math")}
        <span className="shortcut-actions">
          <Button variant="toolbar" className="accept" title="Accept" onClick={this.accept}>
            <Icon name="check" />
          </Button>
          <Button variant="toolbar" className="reject" title="Discard changes" onClick={onCancel}>
            <Icon name="close" />
          </Button>
        </span>
        <div id={errorId} role="status" className="shortcut-error">
          {error}
        </div>
        {expanded && (
          <ShortcutContentDialog
            mode={expanded}
            lineModel={this.lineEditors[expanded].current?.getModelLine()}
            mtSettings={mtSettings}
            onClose={this.closeContent}
          />
        )}
      </div>
    );
  }

  /**
   * The stored line is just the starting content. The ref is chosen by mode, so that
   * getShortcutModel and closeContent reach the matching editor.
   */
  private renderContent(mode: ShortcutMode): ReactNode {
    const { mtSettings, shortcutData } = this.props;
    return (
      <span className="shortcut-line">
        <ShortcutLineEditor
          ref={this.lineEditors[mode]}
          mode={mode}
          lineModel={mode === "math" ? shortcutData.mathModeLine : shortcutData.textModeLine}
          mtSettings={mtSettings}
        />
        <Button
          variant="toolbar"
          title="Edit in a larger field"
          onClick={() => this.setState({ expanded: mode })}
        >
          <Icon name="full-view" size={14} />
        </Button>
      </span>
    );
  }
}
