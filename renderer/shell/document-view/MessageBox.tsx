import { MessageCard } from "../MessageCard.tsx";
import "./MessageBox.css";
import type { MsgBoxInfo } from "./MsgBoxHandler.ts";

interface MessageBoxProps extends MsgBoxInfo {
  readonly onClose: () => void;
}

/** A short word of the editor to its user, near the bottom of the page. */
export function MessageBox({ boxMessage, messageBoxType, onClose }: MessageBoxProps) {
  return (
    <MessageCard type={messageBoxType} className="message-box" onClose={onClose}>
      {boxMessage}
    </MessageCard>
  );
}
