import type { ViewElement } from "../types.ts";

interface WidthDependentView {
  readonly willComponentUnmount?: boolean;
  notifyChildrenWidthChange?(): Promise<unknown> | undefined;
}

export const widthChangeNotifier = {
  /**
   * Lays out every composite around an element whose width changed, from the inside out: an outer
   * one measures the inner ones, so it waits until they are done.
   */
  notifyWidthChangeToAncestor(element: Element): Promise<unknown> | undefined {
    let ancestor = element.parentElement;
    while (ancestor && ancestor.localName !== "math-type") {
      const current = ancestor;
      ancestor = current.parentElement;
      if (current.localName !== "compositeblock") continue;
      const view = (current as ViewElement<WidthDependentView>).componentInstance;
      if (!view || view.willComponentUnmount) continue;
      const layout = view.notifyChildrenWidthChange?.();
      if (layout) {
        return layout.then(() => widthChangeNotifier.notifyWidthChangeToAncestor(current));
      }
    }
    return undefined;
  },
};
