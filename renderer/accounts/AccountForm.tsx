/*
 * Draws one form from its description, keeps what is typed in its state, and checks and sends it
 * on submit. The progress and the message belong to the parent: callbacks report them, and the
 * progress comes back as isProgressing. A token field can have a button that mails a token to the
 * typed address, with a waiting time between requests that lasts as long as the mounted form.
 */
import { Component } from "react";
import { httpClient } from "../services/httpClient.ts";
import { Button } from "../ui/controls/Button.tsx";
import { FormField, FormLayout, TextArea, TextInput } from "../ui/controls/formParts.tsx";
import {
  type AccountField,
  type AccountFormKind,
  type AccountValues,
  findMistake,
  formatMessage,
  isEmailValid,
  longestNewEmail,
} from "./accountForms.ts";
import { pageReload } from "./pageReload.ts";

interface AccountFormProps {
  readonly form: AccountFormKind;
  readonly isProgressing: boolean;
  /** Ends the progress; an empty text clears the message. */
  readonly onErrorMsg: (message: string) => void;
  readonly onProgressing: () => void;
  readonly onDone: () => void;
}

interface AccountFormState {
  readonly values: AccountValues;
  readonly isTokenSent: boolean;
  /** So that a double click doesn't count as an impatient second request. */
  readonly isTokenButtonResting: boolean;
}

/**
 * In milliseconds, to be compared with performance.now(). The message about waiting names the same
 * time in words, so the two have to change together.
 */
const tokenInterval = 30_000;

/** Draws the fields of a form, checks them and sends them. Its dialog shows how that went. */
export class AccountForm extends Component<AccountFormProps, AccountFormState> {
  /**
   * The initial values are taken only when the form is mounted. A parent that switches to another
   * form has to give it another key, or the old values and the old waiting time would stay.
   */
  override state: AccountFormState = {
    values: this.props.form.initial ?? {},
    isTokenSent: false,
    isTokenButtonResting: false,
  };
  /**
   * Minus infinity lets the first request pass at any time. With 0, a press in the first 30
   * seconds of the page would count as a repetition.
   */
  private tokenTime = Number.NEGATIVE_INFINITY;

  /**
   * Also called from outside through a ref, by a dialog whose OK button lies beyond the form. That
   * is why it checks the progress itself and doesn't rely on a disabled submit button.
   */
  run = async () => {
    const { form, isProgressing, onErrorMsg, onProgressing, onDone } = this.props;
    if (isProgressing) return;
    const { values } = this.state;
    const mistake = findMistake(form, values);
    if (mistake) {
      onErrorMsg(mistake);
      return;
    }
    onProgressing();
    try {
      await form.send(values);
    } catch {
      // The thrown error is dropped: whatever went wrong, the form's own failure text is shown.
      // The callback also ends the progress, without which the next run would return at once.
      onErrorMsg(form.failure);
      return;
    }
    // The progress shows on until the page is gone.
    if (form.signsIn) pageReload.soon();
    else onDone();
  };

  private readonly requestToken = (path: string) => {
    const { onErrorMsg } = this.props;
    const { email } = this.state.values;
    // The time is checked before the address, so correcting the address doesn't shorten the wait.
    // After a request at 10,000 ms a press at 25,000 ms is refused (15,000 < 30,000), and one at
    // 40,000 ms passes.
    if (performance.now() - this.tokenTime < tokenInterval) {
      onErrorMsg("Please wait 30 seconds, before getting Token again");
      this.setState({ isTokenSent: false });
    } else if (!email) onErrorMsg("Please input email to receive Token");
    else if (!isEmailValid(email, longestNewEmail)) onErrorMsg(formatMessage);
    else {
      onErrorMsg("");
      // The notice appears before any answer is there, so it looks the same for a known and an
      // unknown address.
      this.setState({ isTokenSent: true, isTokenButtonResting: true });
      setTimeout(() => this.setState({ isTokenButtonResting: false }), 500);
      this.tokenTime = performance.now();
      httpClient
        .httpPost(path, email, { "Content-Type": "text/plain" })
        .catch(this.handleTokenFailure);
    }
  };

  /** A refusal isn't shown: it must not tell whether the address is known. */
  private readonly handleTokenFailure = (error: unknown) => {
    if (!httpClient.isManagedError(error) || !error.isConnectionError) return;
    // Nothing reached the user, so the next press may send at once instead of waiting out the
    // interval.
    this.tokenTime = Number.NEGATIVE_INFINITY;
    this.setState({ isTokenSent: false });
    this.props.onErrorMsg("Connection error, the token could not be sent");
  };

  override render() {
    const { form, isProgressing } = this.props;
    return (
      <FormLayout asForm onSubmit={this.run}>
        {form.legend && <div className="account-legend">{form.legend}</div>}
        {form.fields.map((field) => this.renderField(field))}
        {this.state.isTokenSent && (
          <div className="account-success" role="status">
            Token has been sent to your email, please copy and paste into the textbox
          </div>
        )}
        {form.submitLabel && (
          <div className="account-submit">
            <Button type="submit" variant="primary" dialogAction disabled={isProgressing}>
              {form.submitLabel}
            </Button>
          </div>
        )}
      </FormLayout>
    );
  }

  private renderField({ name, label, type, autoComplete, disabled }: AccountField) {
    // A field without a value yet gets an empty text, which keeps the input controlled by React
    // from the start.
    const value = this.state.values[name] ?? "";
    // Merges into the latest values rather than those of this drawing, so changes to two fields in
    // one batch don't undo each other.
    const change = (next: string) =>
      this.setState(({ values }) => ({ values: { ...values, [name]: next } }));
    const { tokenPath } = this.props.form;
    return (
      <FormField
        key={name}
        label={label}
        action={
          type === "token" &&
          tokenPath && (
            <Button
              name="btnGetCode"
              disabled={this.state.isTokenButtonResting}
              onClick={() => this.requestToken(tokenPath)}
            >
              Get
            </Button>
          )
        }
      >
        {type === "token" ? (
          <TextArea
            name={name}
            rows={3}
            spellCheck={false}
            value={value}
            onChange={(event) => change(event.target.value)}
          />
        ) : (
          <TextInput
            name={name}
            type={type}
            autoComplete={autoComplete}
            spellCheck={false}
            disabled={disabled}
            value={value}
            onChange={(event) => change(event.target.value)}
          />
        )}
      </FormField>
    );
  }
}
