import { Component, createRef, type KeyboardEvent, type ReactNode } from "react";
import { Button } from "../ui/controls/Button.tsx";

interface HyperlinkInputBoxProps {
  readonly link: string | undefined;
  /** Nothing is selected, so the linked text is typed here too. */
  readonly showText: boolean;
  readonly onApply: (link: string, text: string) => void;
  readonly onCancel: () => void;
}

interface HyperlinkInputBoxState {
  readonly link: string;
  readonly text: string;
}

export class HyperlinkInputBox extends Component<HyperlinkInputBoxProps, HyperlinkInputBoxState> {
  override state: HyperlinkInputBoxState = { link: this.props.link ?? "", text: "" };
  private readonly first = createRef<HTMLInputElement>();
  private readonly box = createRef<HTMLDivElement>();

  /** Once the box stands visible in its place; who types in it already goes on. */
  focus() {
    if (this.box.current?.contains(document.activeElement)) return;
    this.first.current?.focus({ preventScroll: true });
    this.first.current?.select();
  }

  private readonly apply = () => this.props.onApply(this.state.link, this.state.text);

  private readonly handleKey = (event: KeyboardEvent) => {
    event.stopPropagation();
    if (event.nativeEvent.isComposing) return;
    if (event.key === "Escape") this.props.onCancel();
    if (event.key !== "Enter" || !(event.target instanceof HTMLInputElement)) return;
    event.preventDefault();
    this.apply();
  };

  override render(): ReactNode {
    const { showText } = this.props;
    const { link, text } = this.state;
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
            value={link}
            onChange={(event) => this.setState({ link: event.target.value })}
          />
        </div>
        <Button variant="primary" onClick={this.apply}>
          Apply
        </Button>
      </div>
    );
  }
}
