import type { KeyboardEvent, ReactNode } from "react";
import { Button, type ButtonProps } from "../controls/Button.tsx";
import { classNames } from "../dom/classNames.ts";
import { Icon } from "../icons/icons.tsx";
import "./MenuButton.css";
import { pressOrKey } from "../controls/pressOrKey.ts";

export interface MenuTriggerProps {
  variant?: ButtonProps["variant"];
  className?: string | undefined;
  disabled?: boolean | undefined;
  title?: string | undefined;
  ariaLabel?: string | undefined;
  /** The list is open. */
  expanded: boolean;
  /** The id of that list. */
  menuId: string;
  /** False hides the arrow behind the content. */
  caret?: boolean | undefined;
  onToggle: () => void;
  onOpenKeyboard?: () => void;
  children?: ReactNode;
}

/** The button that opens a menu: on the press of a pointer, and by Enter, Space, Up and Down. */
export function MenuTrigger(props: MenuTriggerProps) {
  const { variant, className, disabled, title, ariaLabel, expanded, menuId } = props;
  const { caret = true, onToggle, onOpenKeyboard = onToggle, children } = props;
  const handleKey = (event: KeyboardEvent) => {
    if (disabled || (event.key !== "ArrowDown" && event.key !== "ArrowUp")) return;
    event.preventDefault();
    event.stopPropagation();
    onOpenKeyboard();
  };
  return (
    <Button
      {...pressOrKey(disabled, onToggle, expanded ? onToggle : onOpenKeyboard)}
      variant={variant}
      className={classNames("ui-menu-trigger", className)}
      disabled={disabled}
      title={title}
      aria-label={ariaLabel}
      aria-haspopup="menu"
      aria-expanded={expanded}
      aria-controls={expanded ? menuId : undefined}
      onKeyDown={handleKey}
    >
      {children}
      {caret && <Icon name="caret-down" size={10} />}
    </Button>
  );
}

interface SplitMenuButtonProps extends MenuTriggerProps {
  actionClassName?: string | undefined;
  actionTitle?: string | undefined;
  onAction: () => void;
  /** False leaves the main button alone. */
  hasMenu?: boolean;
}

/** A main button and beside it a small one that opens the list of its alternatives. */
export function SplitMenuButton({
  actionClassName,
  actionTitle,
  onAction,
  hasMenu = true,
  children,
  ...trigger
}: SplitMenuButtonProps) {
  const { variant = "primary", disabled, className, ariaLabel = "More options" } = trigger;
  return (
    <span className="ui-split-button">
      <Button
        {...pressOrKey(disabled, onAction)}
        variant={variant}
        className={actionClassName}
        title={actionTitle}
        disabled={disabled}
      >
        {children}
      </Button>
      {hasMenu && (
        <MenuTrigger
          {...trigger}
          variant={variant}
          className={classNames("ui-split-menu-trigger", className)}
          ariaLabel={ariaLabel}
          caret
        />
      )}
    </span>
  );
}
