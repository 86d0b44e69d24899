/*
 * A small form for a link's address and, if nothing is selected, its text. Both are held as typed
 * in the state; the owner hears of them only through onApply, after the address has passed a
 * check, or gets onCancel. The owner calls focus() itself once the box is in place.
 */
import { Component, createRef, type KeyboardEvent, type ReactNode } from "react";
import { isLinkAddress } from "../model/records/safeLinkAddress.ts";
import { Button } from "../ui/controls/Button.tsx";

interface HyperlinkInputBoxProps {
  /**
   * Read only when the box is created; a later change doesn't replace what is typed.
   */
  readonly link: string | undefined;
  /** Nothing is selected, so the linked text is typed here too. */
  readonly showText: boolean;
  readonly onApply: (link: string, text: string) => void;
  readonly onCancel: () => void;
}

interface HyperlinkInputBoxState {
  readonly link: string;
  readonly text: string;
  /**
   * Set by the check on applying and cleared by the next edit of the link, so the error doesn't
   * flash up during typing.
   */
  readonly isWrong: boolean;
}

export class HyperlinkInputBox extends Component<HyperlinkInputBoxProps, HyperlinkInputBoxState> {
  override state: HyperlinkInputBoxState = {
    link: this.props.link ?? "",
    text: "",
    isWrong: false,
  };
  /**
   * The topmost input: the text field when showText is set, otherwise the link field.
   */
  private readonly first = createRef<HTMLInputElement>();
  private readonly box = createRef<HTMLDivElement>();

  /** Once the box stands visible in its place; who types in it already goes on. */
  focus() {
    // Without this check a late call would move the caret to the first field and select its
    // content, so the next key typed would overwrite it.
    if (this.box.current?.contains(document.activeElement)) return;
    this.first.current?.focus({ preventScroll: true });
    this.first.current?.select();
  }

  private readonly apply = () => {
    const { link, text } = this.state;
    // An empty or blank link counts as right and is passed on, leaving its meaning to the owner.
    // The link goes out as typed, without trimming.
    const isWrong = link.trim() !== "" && !isLinkAddress(link);
    this.setState({ isWrong });
    if (!isWrong) this.props.onApply(link, text);
  };

  private readonly handleKey = (event: KeyboardEvent) => {
    // Keeps keys typed here from React handlers further up, such as those of a surrounding editor
    // or toolbar.
    event.stopPropagation();
    // During composition, Enter and Escape belong to the input method: they confirm or drop its
    // suggestion and must not apply or close the box.
    if (event.nativeEvent.isComposing) return;
    if (event.key === "Escape") this.props.onCancel();
    // Enter on the Apply button is left to the browser, which turns it into a click; handling it
    // here too would apply twice.
    if (event.key !== "Enter" || !(event.target instanceof HTMLInputElement)) return;
    event.preventDefault();
    this.apply();
  };

  override render(): ReactNode {
    const { showText } = this.props;
    const { isWrong, link, text } = this.state;
    return (
      <div
        ref={this.box}
        className="hyperlink-input-box"
        data-test-name="hyper-link-input-dialog"
        role="dialog"
        aria-label="Hyperlink"
        onKeyDown={this.handleKey}
      >
        <div className="hyperlink-fields">
          {showText && (
            <input
              ref={this.first}
              className="ui-input"
              aria-label="Text"
              placeholder="Text"
              autoComplete="off"
              value={text}
              onChange={(event) => this.setState({ text: event.target.value })}
            />
          )}
          <input
            ref={showText ? undefined : this.first}
            className="ui-input"
            aria-label="Link"
            placeholder="Link"
            autoComplete="off"
            spellCheck={false}
            aria-invalid={isWrong}
            value={link}
            onChange={(event) => this.setState({ link: event.target.value, isWrong: false })}
          />
          {isWrong && (
            <div role="alert" className="ui-field-error">
              This is no address, such as example.org
            </div>
          )}
        </div>
        <Button variant="primary" onClick={this.apply}>
          Apply
        </Button>
      </div>
    );
  }
}
