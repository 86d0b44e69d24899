import type { MouseEvent } from "react";

/** For buttons beside the text: whatever they do, the user writes on where the caret is. */
export function keepFocus(event: MouseEvent): void {
  event.preventDefault();
}
