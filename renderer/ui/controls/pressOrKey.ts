import type { ComponentProps, MouseEvent } from "react";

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
