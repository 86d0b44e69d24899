import { Icon } from "../../ui/icons.tsx";
import "./MessageBox.css";
import type { MsgBoxInfo } from "./MsgBoxHandler.ts";

interface MessageBoxProps extends MsgBoxInfo {
  readonly onClose: () => void;
}

/** A short word of the editor to its user, near the bottom of the page. */
export function MessageBox({ boxMessage, messageBoxType, onClose }: MessageBoxProps) {
  return (
    <div
      role={messageBoxType === "error" ? "alert" : "status"}
      className={`message-box ${messageBoxType}-effect`}
    >
      <Icon name={messageBoxType} />
      <div>{boxMessage}</div>
      <button type="button" aria-label="Close" onClick={onClose}>
        <Icon name="close" size={14} />
      </button>
    </div>
  );
}
