import type { ViewElement } from "../types.ts";

interface CodeSectionView {
  refreshLanguage?(): void;
}

/** Colours every code section of an editor anew after a change of the user's own languages. */
export function refreshCodeSectionLanguages(mathType: Element | null): void {
  const sections = mathType?.querySelectorAll<ViewElement<CodeSectionView>>(".code-section-symbol");
  for (const section of sections ?? []) section.componentInstance?.refreshLanguage?.();
}
