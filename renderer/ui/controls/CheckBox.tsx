/*
 * Draws a check box from custom elements, with the role, states and keys that a native one would
 * bring along. It keeps no state: a press or a key reports the opposite of `checked`, and the mark
 * changes only when the owner passes the new value.
 */
import type { KeyboardEvent, MouseEvent, ReactNode, SyntheticEvent } from "react";
import "./CheckBox.css";
import { classNames } from "../dom/classNames.ts";
import "../dom/elements.ts";
import { mobileTabletScale } from "../dom/mobileTabletScale.ts";
import { Icon } from "../icons/icons.tsx";

interface CheckBoxProps {
  checked?: boolean;
  disabled?: boolean;
  /** What stands beside the mark. */
  name?: ReactNode;
  ariaLabel?: string;
  bigger?: boolean;
  onValueChanged?: (checked: boolean) => void;
}

export function CheckBox(props: CheckBoxProps) {
  const { checked = false, disabled = false, name, ariaLabel, bigger } = props;
  const toggle = (event: SyntheticEvent) => {
    // Also done while disabled, so that a press on a disabled box doesn't reach the row or menu
    // around it.
    event.stopPropagation();
    // The focus stays where it was.
    event.preventDefault();
    if (!disabled) props.onValueChanged?.(!checked);
  };
  const handlePress = (event: MouseEvent) => {
    // Other mouse buttons go on to the surrounding elements untouched.
    if (event.button === 0) toggle(event);
  };
  const handleKey = (event: KeyboardEvent) => {
    // Space would otherwise scroll the page as well, which `toggle` prevents.
    if (event.key === " " || event.key === "Enter") toggle(event);
  };
  return (
    <check-box-wrapper
      role="checkbox"
      aria-checked={checked ? "true" : "false"}
      aria-disabled={disabled ? "true" : undefined}
      aria-label={ariaLabel}
      tabIndex={disabled ? -1 : 0}
      className={mobileTabletScale.addMobileTabletClssIfRequired(
        classNames(checked ? "checked" : "unchecked", disabled && "disabled"),
      )}
      onMouseDown={handlePress}
      onKeyDown={handleKey}
    >
      <CheckMark checked={checked} disabled={disabled} />
      {name && <span className={classNames("check-box-name", bigger && "bigger")}>{name}</span>}
    </check-box-wrapper>
  );
}

/** The mark alone, for menus. */
export function CheckMark({ checked, disabled }: { checked?: boolean; disabled?: boolean }) {
  // Hidden from screen readers, since the wrapper already tells the state. The icon is drawn in
  // both states; only the class differs.
  return (
    <check-box-rect
      aria-hidden="true"
      className={classNames("ui-check-mark", !checked && "unchecked", disabled && "disabled")}
    >
      <Icon name="check" size="1.1em" />
    </check-box-rect>
  );
}
