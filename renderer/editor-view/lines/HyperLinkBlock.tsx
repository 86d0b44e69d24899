/*
 * Draws the text of a link and, after a click, a popup with its address. Closing hangs on the
 * popup losing focus, so the focus is moved into it once it has been drawn; otherwise a click
 * elsewhere would leave it open.
 */
import { Component, type CSSProperties, createRef, type MouseEvent, type ReactNode } from "react";
import { scheduler } from "../../model/environment/scheduler.ts";
import { HyperlinkInfoPopup } from "../../ui/dialogs/HyperlinkInfoPopup.tsx";

interface HyperLinkBlockProps {
  readonly text: string;
  readonly link: string;
  readonly style: CSSProperties;
  readonly annotationIds: string | undefined;
}

/** A link in a document that is only read: a click shows where it leads. */
export class HyperLinkBlock extends Component<HyperLinkBlockProps, { isOpen: boolean }> {
  override state = { isOpen: false };
  private readonly popup = createRef<HTMLElement>();
  private hasLostFocus = false;

  private readonly open = (event: MouseEvent): void => {
    event.stopPropagation();
    this.setState({ isOpen: true }, () => scheduler.next(() => this.popup.current?.focus()));
  };

  private readonly onBlur = (): void => {
    // React's blur and focus events bubble, so moving to a button inside the popup calls onBlur
    // and then onFocus. If onFocus clears the flag before the delay of 50 is over, the popup stays
    // open.
    this.hasLostFocus = true;
    // The focus may only be on its way to a button of the popup.
    scheduler.next(() => this.hasLostFocus && this.setState({ isOpen: false }), 50);
  };

  private readonly onFocus = (): void => {
    this.hasLostFocus = false;
  };

  override render(): ReactNode {
    const { annotationIds, link, style, text } = this.props;
    return (
      <block
        className="role-hyper-link"
        data-hyper-link-url={link}
        data-annotation-ids={annotationIds}
        style={{ ...style, position: "relative", cursor: "pointer" }}
        onClick={this.open}
      >
        {text}
        {this.state.isOpen && (
          <hyper-link-popup
            ref={this.popup}
            tabIndex={-1}
            onBlur={this.onBlur}
            onFocus={this.onFocus}
          >
            <HyperlinkInfoPopup link={link} noEdit />
          </hyper-link-popup>
        )}
      </block>
    );
  }
}
