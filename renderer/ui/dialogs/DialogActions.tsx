/*
 * Wraps a dialog's buttons in a div styled by class names. The separator is there unless turned
 * off, and "center" gets the same classes as no align at all.
 */
import type { ReactNode } from "react";
import { classNames } from "../dom/classNames.ts";
import "./DialogActions.css";

interface DialogActionsProps {
  align?: "end" | "center";
  /** A line above the buttons; a dialog's footer has its own. */
  separator?: boolean;
  children?: ReactNode;
}

export function DialogActions(props: DialogActionsProps) {
  const { align, separator = true, children } = props;
  return (
    <div
      className={classNames(
        "ui-dialog-actions",
        separator && "ui-dialog-actions-separated",
        align === "end" && "ui-dialog-actions-end",
      )}
    >
      {children}
    </div>
  );
}
