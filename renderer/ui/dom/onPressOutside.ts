/**
 * Reports presses of mouse or finger beside the element, before any other listener can stop them.
 * Returns what ends the listening.
 */
export function onPressOutside(element: Element | null, report: () => void): () => void {
  const listener = (event: Event) => {
    if (!element?.contains(event.target as Node)) report();
  };
  document.addEventListener("mousedown", listener, true);
  document.addEventListener("touchstart", listener, { capture: true, passive: true });
  return () => {
    document.removeEventListener("mousedown", listener, true);
    document.removeEventListener("touchstart", listener, true);
  };
}
