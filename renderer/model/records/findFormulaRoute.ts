import { modelQueries } from "./modelQueries.ts";
import type { CursorRoute, EditorModel } from "./types.ts";

/** Their lines or cells hold whole formulas; what stands in other composites is a part of one. */
const formulaHolders: ReadonlySet<string> = new Set([
  ...["\\math-container", "\\inline-math", "\\multiline", "\\tvi-cas-item"],
  ...["\\align", "\\aligned", "\\gather", "\\gathered"],
]);

/** The caret's route as far as the line of its whole formula, also from inside a root or an
 * exponent; the route itself where the caret is in no formula. */
export function findFormulaRoute(model: EditorModel, route: CursorRoute): CursorRoute {
  return cutToFormula(model, route) ?? route;
}

function cutToFormula(editor: EditorModel, route: CursorRoute): CursorRoute | undefined {
  const { selected: inner, ...level } = route;
  const block = modelQueries.getBlockFromLineCharIndex(editor, route.lineIndex, route.charIndex);
  const element = block?.type === "composite" && block.elements[route.key ?? ""];
  if (!inner || !element) return undefined;
  const isHolder = formulaHolders.has(block.text);
  const { charIndex, lineIndex } = inner;
  const selected = cutToFormula(element, inner) ?? (isHolder && { charIndex, lineIndex });
  return selected ? { ...level, selected } : undefined;
}
