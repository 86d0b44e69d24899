/*
 * Clamps a route to the lines, elements and characters that a model has now. `build` makes a
 * fitting copy step by step, and the comparison then decides whether the caller gets that copy or
 * the original record.
 */
import { modelQueries } from "../../model/records/modelQueries.ts";
import type { CursorRoute, EditorModel } from "../../model/records/types.ts";

/** Fits a cursor route to a model that may have changed under it. */
export const routeCorrector = {
  /** Keeps the given record when it still fits, so that its identity and extra fields survive. */
  correctIfChange<T extends CursorRoute | undefined>(
    model: EditorModel,
    route: T,
    current: CursorRoute | undefined,
  ): T | CursorRoute {
    // The current route is returned unchecked.
    if (!route || route === current) return route;
    const corrected = build(model, route);
    // `keys` are not compared, so a kept route still carries them, while a rebuilt one has none.
    return isTheSameLineAndChar(corrected, route) ? route : corrected;
  },
  isTheSameLineAndChar,
};

function build(model: EditorModel, route: CursorRoute): CursorRoute {
  const lineIndex = Math.min(route.lineIndex, model.lines.length - 1);
  const line = model.lines[lineIndex];
  if (!line) return { lineIndex: 0, charIndex: 0 };
  const { key, selected } = route;
  if (selected && key !== undefined) {
    const block = modelQueries.blockFromIndex(line, route.charIndex)?.block;
    const element = block?.type === "composite" ? block.elements[key] : undefined;
    if (element) {
      return { lineIndex, charIndex: route.charIndex, key, selected: build(element, selected) };
    }
  }
  // Also reached when the inner element is gone: the caret then stays in this outer line.
  return {
    lineIndex,
    charIndex: Math.min(route.charIndex, modelQueries.getTotalChar(line.blocks)),
  };
}

function isTheSameLineAndChar(a: CursorRoute | undefined, b: CursorRoute | undefined): boolean {
  if (a === b) return true;
  if (!a || !b) return false;
  return (
    a.lineIndex === b.lineIndex &&
    a.charIndex === b.charIndex &&
    a.key === b.key &&
    isTheSameLineAndChar(a.selected, b.selected)
  );
}
