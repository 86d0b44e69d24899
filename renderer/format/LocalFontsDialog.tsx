/*
 * Asks for the installed font names once when the dialog mounts, then lists them with a filter
 * beside a text area that shows the selected font. The answer, the filter and the selection all
 * live in the component's state, and render works out the visible names from them each time.
 * Clicking a row only changes the selection; the caller hears of it through onClose when the user
 * presses OK.
 */
import { Component, type CSSProperties, type ReactNode } from "react";
import { List, type RowComponentProps } from "react-window";
import { mathFontTables } from "../model/fonts/mathFontTables.ts";
import { TextInput } from "../ui/controls/formParts.tsx";
import { DialogFrame } from "../ui/dialogs/DialogFrame.tsx";
import { modalService } from "../ui/dialogs/modalService.tsx";
import { classNames } from "../ui/dom/classNames.ts";
import "./LocalFontsDialog.css";

interface LocalFontsDialogProps {
  readonly requestLocalFonts: () => Promise<readonly string[]>;
  /** Gets the family's name as the host wrote it, or nothing. */
  readonly onClose: (fontName?: string) => void;
}

interface LocalFontsDialogState {
  /**
   * One field holds both the progress and the result, so a list can't be there while the dialog is
   * still loading or has failed. An empty array is a successful answer without fonts.
   */
  readonly fonts: readonly string[] | "loading" | "failed";
  readonly filter: string;
  /**
   * Kept apart from the filter: a selected font stays selected, and OK still returns it, when the
   * filter hides its row.
   */
  readonly selected?: string;
}

/**
 * In pixels. The list works out the place of its rows from this number, so the rows' styling has
 * to fit it.
 */
const rowHeight = 25;
/**
 * Goes in as a default value, so the text area keeps what the user has typed when another font is
 * selected.
 */
const sample = "\nABCDEFGHIJKLM\nNOPQRSTUVWXYZ\nnopqrstuvwxyz\nabcdefghijklm\n1234567890";
/**
 * Taken off their object and called bare, so neither function may rely on "this".
 */
const { getFontFamilyFromLocalFontName, getFontNameWithoutQuote } = mathFontTables;

/** The fonts installed on this machine, each to be tried before it is taken. */
export class LocalFontsDialog extends Component<LocalFontsDialogProps, LocalFontsDialogState> {
  override state: LocalFontsDialogState = { fonts: "loading", filter: "" };
  private isMounted = false;

  override componentDidMount() {
    this.isMounted = true;
    // Not awaited; load catches a failed request itself, so the failure ends up in the state and
    // not as an unhandled rejection.
    this.load();
  }

  override componentWillUnmount() {
    this.isMounted = false;
  }

  private async load() {
    let fonts: LocalFontsDialogState["fonts"];
    try {
      fonts = await this.props.requestLocalFonts();
    } catch (error) {
      console.error(error);
      fonts = "failed";
    }
    // The request can outlast the dialog, and an answer that arrives after unmounting is dropped
    // here.
    if (this.isMounted) this.setState({ fonts });
  }

  /**
   * A field and not a function made in render, so the rows get the same callback each time.
   */
  private readonly select = (selected: string) => this.setState({ selected });

  override render(): ReactNode {
    const { fonts, filter, selected } = this.state;
    const { onClose } = this.props;
    const wanted = filter.toLowerCase();
    // While fonts is "loading" or "failed" it is a string, which has no filter method, so the list
    // gets no rows. Case is ignored on both sides: the filter "SA" keeps "Sans".
    const names = Array.isArray(fonts)
      ? fonts.filter((name) => name.toLowerCase().includes(wanted))
      : [];
    return (
      <DialogFrame
        show
        title="Local fonts"
        size="medium"
        style={{ ...modalService.getCenterStyle(), width: 550 }}
        okLabel="OK"
        isOkDisabled={fonts === "loading"}
        isProgressing={fonts === "loading"}
        preventDisableButtonOnProgressing
        message={fonts === "failed" && "The fonts of this machine could not be read."}
        isMessageWarning
        onOk={() => onClose(selected)}
        onCancel={() => onClose()}
      >
        <div className="local-fonts-body">
          <h3 className="local-fonts-title">Select from your Local Fonts</h3>
          <div className="local-fonts">
            <div className="local-fonts-list">
              <TextInput
                autoFocus
                placeholder="Filter"
                aria-label="Filter"
                spellCheck={false}
                value={filter}
                onChange={(event) => this.setState({ filter: event.target.value })}
              />
              <List
                rowComponent={FontRow}
                rowCount={names.length}
                rowHeight={rowHeight}
                rowProps={{ names, selected, onSelect: this.select }}
                style={{ height: 300 }}
              />
            </div>
            <div className="local-fonts-preview">
              <b>{selected ? getFontNameWithoutQuote(selected) : "No Font Selected"}</b>
              <textarea
                className="ui-input"
                aria-label="Sample text"
                spellCheck={false}
                defaultValue={sample}
                style={{ fontFamily: selected && getFontFamilyFromLocalFontName(selected) }}
              />
            </div>
          </div>
          <p className="local-fonts-note">
            Note*: Please note that, fonts used in this machine may not exist in other machines.
          </p>
        </div>
      </DialogFrame>
    );
  }
}

interface FontRowProps {
  readonly names: readonly string[];
  readonly selected: string | undefined;
  readonly onSelect: (name: string) => void;
}

function FontRow({ index, style, names, selected, onSelect }: RowComponentProps<FontRowProps>) {
  const name = names[index] ?? "";
  // The style handed in by the list places the row and must stay on the outer element; only the
  // font family is added to it.
  const look: CSSProperties = { ...style, fontFamily: getFontFamilyFromLocalFontName(name) };
  return (
    <button
      type="button"
      className={classNames("local-font", name === selected && "selected")}
      // A font of symbols can't write its own name.
      title={getFontNameWithoutQuote(name)}
      aria-pressed={name === selected}
      style={look}
      onClick={() => onSelect(name)}
    >
      {getFontNameWithoutQuote(name)}
    </button>
  );
}
