import type { CSSProperties, ReactNode } from "react";
import { classNames } from "../dom/classNames.ts";
import "./DialogActions.css";

interface DialogActionsProps {
  align?: "end" | "center";
  /** A line above the buttons; a dialog's footer has its own. */
  separator?: boolean;
  className?: string;
  style?: CSSProperties;
  children?: ReactNode;
}

export function DialogActions(props: DialogActionsProps) {
  const { align, separator = true, className, style, children } = props;
  return (
    <div
      className={classNames(
        "ui-dialog-actions",
        separator && "ui-dialog-actions-separated",
        align === "end" && "ui-dialog-actions-end",
        className,
      )}
      style={style}
    >
      {children}
    </div>
  );
}
