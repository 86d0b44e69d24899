/** Hides the settings button of the composite around an element while something is drawn over it.
 * The answer shows it again. */
export function hideSettingsBulb(element: Element | null | undefined): () => void {
  const composite = element?.closest("compositeblock");
  const bulbs = Array.from(composite?.querySelectorAll<HTMLElement>("bulb") ?? []).filter(
    (bulb) => bulb.closest("compositeblock") === composite,
  );
  for (const { style } of bulbs) style.visibility = "hidden";
  return () => {
    for (const { style } of bulbs) style.visibility = "";
  };
}

/** The buttons of formulas lie over the line above. They go while somebody types, until the pointer
 * moves; their styles read the mark. */
export function hideBulbsWhileTyping(editor: HTMLElement | null): void {
  if (!editor || editor.dataset.typing !== undefined) return;
  editor.dataset.typing = "";
  window.addEventListener("pointermove", () => delete editor.dataset.typing, { once: true });
}
