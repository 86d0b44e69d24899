import { type ReactNode, useLayoutEffect, useRef } from "react";
import { scheduler } from "../model/environment/scheduler.ts";
import { DialogFrame } from "../ui/dialogs/DialogFrame.tsx";
import { Icon } from "../ui/icons/icons.tsx";
import "./collaboration.css";
import type { StatusMessages } from "./syncMessagePresenter.ts";

interface ColStatusDialogProps extends Pick<StatusMessages, "icon" | "messages"> {
  readonly buttons: ReactNode;
  /** Another tab is on show. */
  readonly hidden: boolean;
  /** The document can't be edited as long as the dialog is there. */
  readonly onChangeDocEnabledState: (enabled: boolean) => void;
  /** What was typed while the dialog waited. */
  readonly onTyped: (text: string) => void;
}

/**
 * Over the document whose session has stopped: it can't be closed, but the header and the other
 * documents stay within reach. Nobody stops in the middle of a word because it comes up, so as long
 * as it may pass by itself it takes the letters.
 */
export function ColStatusDialog(props: ColStatusDialogProps) {
  const { buttons, hidden, icon, messages } = props;
  const current = useRef(props);
  current.current = props;
  const field = useRef<HTMLTextAreaElement>(null);
  const typed = useRef("");
  const isWaiting = icon === "loading";
  // What follows a dialog runs once it has given back the focus, and before the next key.
  useLayoutEffect(() => {
    current.current.onChangeDocEnabledState(false);
    return () => void scheduler.nextMicro(() => current.current.onChangeDocEnabledState(true));
  }, []);
  useLayoutEffect(() => {
    if (!isWaiting) return;
    return () => void scheduler.nextMicro(() => current.current.onTyped(typed.current));
  }, [isWaiting]);
  useLayoutEffect(() => {
    if (!hidden) field.current?.focus();
  }, [hidden]);
  return (
    <DialogFrame
      show={!hidden}
      title="Collaboration status"
      size="medium"
      className="col-status-dialog"
      hideCloseButton
      disableEscapeToClose
      renderFooterContent={() =>
        buttons && <div className="ui-dialog-buttons centered">{buttons}</div>
      }
    >
      {icon === "loading" ? (
        <svg className="col-status-loading" viewBox="0 0 40 40" role="img" aria-label="Loading">
          <path d="M20 3a17 17 0 0 1 17 17" />
        </svg>
      ) : (
        <Icon name="warning" size={40} className="col-status-error" />
      )}
      {isWaiting && (
        <textarea
          ref={field}
          className="col-typed"
          aria-label="Text that is typed meanwhile"
          defaultValue={typed.current}
          onChange={({ target }) => {
            typed.current = target.value;
          }}
        />
      )}
      <ul role="status" className="col-status-messages">
        {messages.map((message) => (
          <li key={message}>- {message}</li>
        ))}
      </ul>
    </DialogFrame>
  );
}
