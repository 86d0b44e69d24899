/**
 * Reports whatever scrolls around an open popup, which then stands elsewhere than its trigger.
 * Returns what ends the listening.
 */
export function onScrollAround(findPopup: () => Element | null, report: () => void): () => void {
  const listener = (event: Event) => {
    if (!findPopup()?.contains(event.target as Node)) report();
  };
  window.addEventListener("scroll", listener, true);
  return () => window.removeEventListener("scroll", listener, true);
}
