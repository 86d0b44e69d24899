/*
 * Draws a native button with the shared class names and passes the remaining button props through.
 */
import type { ComponentProps } from "react";
import "./Button.css";
import { classNames } from "../dom/classNames.ts";

export interface ButtonProps extends ComponentProps<"button"> {
  variant?: "normal" | "primary" | "danger" | "header" | "toolbar" | "disclosure";
  compact?: boolean;
  /** As wide as the other buttons of a dialog's footer. */
  dialogAction?: boolean;
  /** Busy: disabled until the work is done. */
  loading?: boolean;
}

/**
 * The default type keeps a button inside a form from submitting it. The named props come after
 * `rest` in the element, so `loading` disables the button even when `disabled` is false.
 */
export function Button({
  variant = "normal",
  compact,
  dialogAction,
  loading,
  className,
  disabled,
  type = "button",
  ...rest
}: ButtonProps) {
  // "danger" gives `btn-normal ui-button-danger`, while "primary" gives `btn-primary` alone.
  return (
    <button
      {...rest}
      type={type}
      disabled={disabled || loading}
      aria-busy={loading || undefined}
      className={classNames(
        "ui-button",
        variant === "primary" ? "btn-primary" : "btn-normal",
        variant !== "primary" && variant !== "normal" && `ui-button-${variant}`,
        compact && "ui-button-compact",
        dialogAction && "ui-button-dialog",
        className,
      )}
    />
  );
}
