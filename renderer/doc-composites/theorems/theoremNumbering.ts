/*
 * Goes through the drawn theorems in the order of the page, numbers them and hands each view its
 * result. It finds the blocks in the DOM and reaches their components through `componentInstance`.
 * `buildTheoremNumber` also returns the numbers by block id, and a lookup of that kind is what
 * `buildTheoremRef` takes to fill in the references, so the numbers have to be there first.
 */
import type { ViewElement } from "../../editor-view/types.ts";
import { theoremRules } from "../../model/records/theoremRules.ts";
import type { CompositeBlock, PageSection, TheoremInfo } from "../../model/records/types.ts";
import { SectionNumbers } from "../references/SectionNumbers.ts";
import { TheoremCounter } from "./TheoremCounter.ts";

/** The name and the number of a theorem as they are shown. */
export interface TheoremNumber {
  readonly prefix: string;
  /** Nothing for a kind that isn't numbered. */
  readonly count: string;
}

/**
 * "missing" means that no number entry was found for the target. A theorem of a kind without
 * numbers is still "auto", with an empty `count`.
 */
export type ResolvedTheorem =
  ({ readonly type: "auto" } & TheoremNumber) | { readonly type: "missing" };

/**
 * The part of a theorem's view that is needed here, which spares this code from depending on the
 * component itself.
 */
interface NumberedTheorem {
  getModel(): CompositeBlock;
  setResolve(resolved: TheoremNumber, force: boolean): void;
}

interface TheoremReference {
  getModel(): CompositeBlock;
  setResolve(resolved: ResolvedTheorem): void;
}

/** Numbers the theorems of a rendered document, and tells those who refer to them. */
export const theoremNumbering = {
  /** How many theorems of each kind the document has. */
  getTheoremUsages(root: HTMLElement): ReadonlyMap<string, number> {
    const usages = new Map<string, number>();
    for (const { theoremKey = "" } of findTheorems(root).map(({ view }) => view.getModel())) {
      // Blocks with the keys a, b, a give 2 for a and 1 for b. Theorems without a key share one
      // entry.
      usages.set(theoremKey, (usages.get(theoremKey) ?? 0) + 1);
    }
    return usages;
  },

  /** Returns the numbers by the ids of the theorems' blocks. */
  buildTheoremNumber(
    root: HTMLElement,
    theoremInfo: TheoremInfo | undefined,
    pageSection: PageSection | undefined,
    force: boolean,
  ): ReadonlyMap<string, TheoremNumber> {
    const numbers = new Map<string, TheoremNumber>();
    const counter = new TheoremCounter(theoremInfo);
    let sections: SectionNumbers | undefined;
    // The order matters, since one counter serves the whole loop and is asked once for each
    // theorem. `findTheorems` gives the blocks in document order.
    for (const { element, view } of findTheorems(root)) {
      const { id, theoremKey } = view.getModel();
      const theorem = theoremRules.getTheoremOrDefault(theoremKey, theoremInfo);
      const count = counter.next(theorem, (level) => {
        // Built when the counter first asks for a prefix and then reused for the later theorems.
        // If it never asks, the section numbers are not worked out at all.
        sections ??= new SectionNumbers(root, pageSection);
        return sections.getPrefix(element, level);
      });
      const number = { prefix: theorem.name, count };
      numbers.set(id, number);
      view.setResolve(number, force);
    }
    return numbers;
  },

  buildTheoremRef(
    root: HTMLElement,
    findNumber: (blockId?: string) => TheoremNumber | undefined,
  ): void {
    for (const element of root.querySelectorAll<ViewElement<TheoremReference>>(".theorem-ref")) {
      const view = element.componentInstance;
      // Without a component the id is `undefined`, and the optional call below then does nothing.
      const number = findNumber(view?.getModel().refTagId);
      view?.setResolve(number ? { type: "auto", ...number } : { type: "missing" });
    }
  },
};

/**
 * Pairs the blocks with their components, in document order. An element without a component adds
 * nothing to the list, so it neither takes a number nor counts as a use.
 */
function findTheorems(root: HTMLElement) {
  const elements = root.querySelectorAll<ViewElement<NumberedTheorem>>("compositeblock.theorem");
  return Array.from(elements).flatMap((element) => {
    const view = element.componentInstance;
    return view ? { element, view } : [];
  });
}
