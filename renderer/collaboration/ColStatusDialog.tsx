import { type ReactNode, useEffect, useRef } from "react";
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
}

/**
 * Over the document whose session has stopped: it can't be closed, but the header and the other
 * documents stay within reach.
 */
export function ColStatusDialog(props: ColStatusDialogProps) {
  const { buttons, hidden, icon, messages } = props;
  const change = useRef(props.onChangeDocEnabledState);
  change.current = props.onChangeDocEnabledState;
  useEffect(() => {
    change.current(false);
    return () => change.current(true);
  }, []);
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
      <ul role="status" className="col-status-messages">
        {messages.map((message) => (
          <li key={message}>- {message}</li>
        ))}
      </ul>
    </DialogFrame>
  );
}
