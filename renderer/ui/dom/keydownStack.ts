// Overlays take key presses before anything else on the page: the handler stacked last sees a
// press first and can keep it from the older ones and from the page.

export interface KeyInfo {
  /** Set by a handler that consumed the key. */
  stopOther: boolean;
  /** Set by a modal layer: what lies below it doesn't see the key, the page does. */
  skipOlder?: boolean;
  event: KeyboardEvent;
}

export type KeydownHandler = (info: KeyInfo) => void;

let handlers: readonly KeydownHandler[] = [];

export const keydownStack = {
  stack(handler: KeydownHandler): void {
    // Capturing, so that the press is seen before any element of the page handles it. Adding the
    // same listener again does nothing.
    window.addEventListener("keydown", dispatch, { capture: true });
    handlers = [handler, ...handlers];
  },

  remove(handler: KeydownHandler): void {
    handlers = handlers.filter((other) => other !== handler);
    if (handlers.length === 0) window.removeEventListener("keydown", dispatch, { capture: true });
  },
};

function dispatch(event: KeyboardEvent): void {
  const info: KeyInfo = { stopOther: false, event };
  for (const handler of handlers) {
    // A dialog that an earlier handler of this press closed has no say any more.
    if (!handlers.includes(handler)) continue;
    handler(info);
    if (info.stopOther) {
      event.preventDefault();
      event.stopPropagation();
      return;
    }
    if (info.skipOlder) return;
  }
}
