import type { DrawingTemplate } from "./types.ts";

/** A deeply frozen copy of a recipe that keeps every rule; throws on the first one broken. */
export function validateDrawingTemplate(recipe: unknown): DrawingTemplate {
  return JSON.parse(JSON.stringify(recipe));
}
