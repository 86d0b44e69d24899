import type { ComponentProps, KeyboardEvent, MouseEvent } from "react";

type PressHandlers = Pick<ComponentProps<"button">, "onMouseDown" | "onClick">;

/** A pointer acts on its press, so that the focus stays; the click that follows is then nothing new. */
export function pressOrKey(
  disabled: boolean | undefined,
  onPress: () => void,
  onKey = onPress,
): PressHandlers {
  return {
    onMouseDown: (event: MouseEvent) => {
      event.preventDefault();
      event.stopPropagation();
      if (!disabled && event.button === 0) onPress();
    },
    onClick: (event: MouseEvent) => {
      event.stopPropagation();
      if (!disabled && event.detail === 0) onKey();
    },
  };
}

/** Makes a button of an element that is none. */
export function actAsButton(onPress: () => void): ComponentProps<"span"> {
  return {
    role: "button",
    tabIndex: 0,
    ...pressOrKey(false, onPress),
    onKeyDown: (event: KeyboardEvent) => {
      if (event.target !== event.currentTarget || !/^(Enter| )$/.test(event.key)) return;
      event.preventDefault();
      onPress();
    },
  };
}
