import type { CSSProperties, ReactNode } from "react";
import type { MessageType } from "../editor-view/types.ts";
import { classNames } from "../ui/dom/classNames.ts";
import { Icon } from "../ui/icons/icons.tsx";
import "./MessageCard.css";

interface MessageCardProps {
  readonly type: MessageType;
  /** The element that it is; a plain one when nobody asks for it by name. */
  readonly element?: "div" | MessageType | undefined;
  readonly className?: string | undefined;
  readonly style?: CSSProperties | undefined;
  /** Without it the message stays until its reason is gone. */
  readonly onClose?: (() => void) | undefined;
  readonly children: ReactNode;
}

/** One message to the user: its sign, its text and the mark that puts it away. */
export function MessageCard(props: MessageCardProps) {
  const { type, element: Element = "div", className, style, onClose, children } = props;
  return (
    <Element
      role={type === "error" ? "alert" : "status"}
      className={classNames("message-card", `${type}-effect`, className)}
      style={style}
    >
      <Icon name={type} />
      <span>{children}</span>
      {onClose && (
        <button type="button" aria-label="Close" onClick={onClose}>
          <Icon name="close" size={14} />
        </button>
      )}
    </Element>
  );
}
