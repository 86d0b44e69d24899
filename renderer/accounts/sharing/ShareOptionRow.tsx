/*
 * Draws a checkbox for one way to share and, while that way is open, read-only fields with a copy
 * button each. The row keeps no tick of its own: it passes the wish to `requestShare` and shows
 * whatever `isShared` its owner gives next. Only the outcome of copying is kept here, in
 * `CopiedText`.
 */
import { Component, type ReactNode } from "react";
import { scheduler } from "../../model/environment/scheduler.ts";
import { Button } from "../../ui/controls/Button.tsx";
import { CheckBox } from "../../ui/controls/CheckBox.tsx";
import { TextArea, TextInput } from "../../ui/controls/formParts.tsx";
import "./sharing.css";

interface ShareOptionRowProps {
  readonly checkboxText: ReactNode;
  readonly isShared: boolean;
  /**
   * While sharing is on and this is missing, the field shows its placeholder and the copy button
   * is disabled.
   */
  readonly generatedLink?: string | undefined;
  /**
   * For a way that has no link to hand on, such as sharing with the instructor. It hides the link
   * field even while shared.
   */
  readonly noGeneratedLink?: boolean;
  /** The code that shows the document in another page. */
  readonly embeddedGeneratedLink?: string | undefined;
  readonly isProgressing: boolean;
  readonly requestShare: (isShared: boolean) => void;
}

/** One way to share, with what to hand on while it is open. */
export function ShareOptionRow(props: ShareOptionRowProps) {
  const { checkboxText, isShared, generatedLink, noGeneratedLink, isProgressing } = props;
  // Shown only while shared, so code that is still passed in disappears when the option is
  // switched off.
  const { embeddedGeneratedLink } = props;
  return (
    <div className="share-option">
      <CheckBox
        bigger
        name={checkboxText}
        checked={isShared}
        disabled={isProgressing}
        onValueChanged={props.requestShare}
      />
      {isShared && !noGeneratedLink && (
        <CopiedText key={generatedLink} text={generatedLink} disabled={isProgressing}>
          <TextInput
            readOnly
            aria-label="Link"
            spellCheck={false}
            placeholder="Getting link..."
            value={generatedLink ?? ""}
          />
        </CopiedText>
      )}
      {isShared && embeddedGeneratedLink && (
        <>
          <div className="share-embedded">Embedded Iframe: </div>
          <CopiedText
            key={embeddedGeneratedLink}
            text={embeddedGeneratedLink}
            disabled={isProgressing}
          >
            <TextArea
              readOnly
              aria-label="Embedded Iframe"
              spellCheck={false}
              rows={3}
              value={embeddedGeneratedLink}
            />
          </CopiedText>
        </>
      )}
    </div>
  );
}

interface CopiedTextProps {
  readonly text: string | undefined;
  readonly disabled: boolean;
  /** The field that shows the text. */
  readonly children: ReactNode;
}

/** Its owner keys it by the text: another one wasn't copied yet. */
class CopiedText extends Component<CopiedTextProps, { readonly outcome?: string }> {
  /**
   * An outcome stays until the next copy replaces it or a new key discards the component.
   */
  override state: { readonly outcome?: string } = {};

  /**
   * An arrow function, so `this` still holds when the button calls it.
   */
  private readonly copy = async () => {
    try {
      // The browser can reject this, for instance when permission is denied, and the user is then
      // told to copy by keyboard. The fallback satisfies the type, as the button is disabled
      // without a text.
      await navigator.clipboard.writeText(this.props.text ?? "");
      // Success is told through the scheduler, while a failure is shown directly.
      scheduler.waitABit(() => this.setState({ outcome: "Link copied!" }));
    } catch {
      this.setState({ outcome: "Please copy the text with the keyboard" });
    }
  };

  /**
   * The outcome has the role "status", so screen readers can announce it without moving the focus.
   */
  override render() {
    const { text, disabled, children } = this.props;
    const { outcome } = this.state;
    return (
      <>
        <div className="share-link">
          {children}
          <Button style={{ width: 70 }} disabled={disabled || !text} onClick={this.copy}>
            Copy
          </Button>
        </div>
        {outcome && (
          <div className="share-copied" role="status">
            {outcome}
          </div>
        )}
      </>
    );
  }
}
