import { blockKinds } from "../../model/records/blockKinds.ts";
import { modelQueries } from "../../model/records/modelQueries.ts";
import type { CursorRoute, EditorModel } from "../../model/records/types.ts";

/** Nobody sees an empty formula in a sentence, so it goes when the caret leaves it. */
export const emptyFormula = {
  /** The route to the formula with the caret, when it is empty. */
  find,

  /** The route to the formula, when the caret goes from an empty one to another place. */
  findLeft(
    model: EditorModel,
    from: CursorRoute | undefined,
    to: CursorRoute | undefined,
  ): CursorRoute | undefined {
    const formula = from && find(model, from);
    return formula && to && !leadsTo(to, formula) ? formula : undefined;
  },

  /** The same place when the formula is gone. */
  follow(route: CursorRoute, formula: CursorRoute): CursorRoute {
    const { charIndex, lineIndex, selected } = route;
    if (lineIndex !== formula.lineIndex) return route;
    if (!formula.selected)
      return charIndex > formula.charIndex ? { ...route, charIndex: charIndex - 1 } : route;
    return selected && charIndex === formula.charIndex && route.key === formula.key
      ? { ...route, selected: emptyFormula.follow(selected, formula.selected) }
      : route;
  },
};

function find(editor: EditorModel, route: CursorRoute): CursorRoute | undefined {
  const { charIndex, key = "", lineIndex, selected } = route;
  const block = modelQueries.getBlockFromLineCharIndex(editor, lineIndex, charIndex);
  const element = block?.type === "composite" ? block.elements[key] : undefined;
  if (!selected || !element) return undefined;
  if (blockKinds.isInlineMathArea(block)) {
    const isEmpty = element.lines.every(({ blocks }) => blocks.length === 0);
    return isEmpty ? { lineIndex, charIndex } : undefined;
  }
  const inner = find(element, selected);
  return inner && { lineIndex, charIndex, key, selected: inner };
}

/** Into the formula, or to it as a whole. */
function leadsTo(route: CursorRoute, formula: CursorRoute): boolean {
  const isOnWay = route.lineIndex === formula.lineIndex && route.charIndex === formula.charIndex;
  if (!isOnWay) return false;
  if (!formula.selected) return Boolean(route.selected ?? route.controlled);
  return route.key === formula.key && !!route.selected && leadsTo(route.selected, formula.selected);
}
