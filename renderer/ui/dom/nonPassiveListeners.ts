import { pointerEvents } from "./pointerEvents.ts";

type Target = EventTarget | null | undefined;

/** Listeners that may cancel scrolling and the mouse events that follow a touch. */
export const nonPassiveListeners = {
  addEventListenerNonPassive(target: Target, type: string, listener: (event: Event) => void) {
    target?.addEventListener(type, listener, pointerEvents.getFalsePassiveObject());
  },

  removeEventListenerNonPassive(target: Target, type: string, listener: (event: Event) => void) {
    target?.removeEventListener(type, listener);
  },
};
