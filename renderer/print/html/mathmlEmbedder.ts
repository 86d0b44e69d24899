import { MathmlTreeBuilder } from "../../conversion/writing/MathmlTreeBuilder.ts";
import { mathmlElementGenerator } from "../../conversion/writing/mathmlElementGenerator.ts";
import type { ViewElement } from "../../editor-view/types.ts";
import { logService } from "../../model/environment/logService.ts";
import type { CompositeBlock } from "../../model/records/types.ts";

/** What holds mathematics in text. */
const mathAreas = ["\\inline-math", "\\math-container", "\\align", "\\gather", "\\z-schema"];

interface MathView {
  getModel?(): CompositeBlock;
}

/** Tells screen readers what the drawn formulas, headings and lists of a copied document are. */
export const mathmlEmbedder = {
  generate(copy: HTMLElement): void {
    for (const element of copy.querySelectorAll<ViewElement<MathView>>("compositeblock")) {
      const model = element.componentInstance?.getModel?.();
      // A formula in the text of a formula is part of its MathML.
      const isInner = element.parentElement?.closest("[data-mathml]");
      if (model && mathAreas.includes(model.text) && !isInner) embed(element, model);
    }
    setLevels(copy, "line.root.section", "heading", "sindent");
    setLevels(copy, "line.root.list-item", "listitem", "indent");
  },
};

function embed(element: HTMLElement, model: CompositeBlock): void {
  try {
    const root = new MathmlTreeBuilder().generateMath(model);
    const { mathml, mathmlContainer } = mathmlElementGenerator.generate(root);
    for (const child of element.children) child.setAttribute("aria-hidden", "true");
    element.removeAttribute("aria-label");
    element.removeAttribute("role");
    element.setAttribute("data-mathml", mathml);
    element.insertAdjacentHTML("beforeend", mathmlContainer);
  } catch (error) {
    // One formula without MathML is still drawn.
    logService.warn(error);
  }
}

function setLevels(copy: HTMLElement, selector: string, role: string, prefix: string): void {
  for (const line of copy.querySelectorAll(selector)) {
    const level = [1, 2, 3].find((one) => line.classList.contains(`${prefix}-${one - 1}`)) ?? 1;
    line.setAttribute("role", role);
    line.setAttribute("aria-level", String(level));
  }
}
