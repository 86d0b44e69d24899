import type { DrawingTemplate } from "./types.ts";
import { validateDrawingTemplate } from "./validateDrawingTemplate.ts";

const definitions = new Map<string, DrawingTemplate>();
/** Recipes that nobody has asked for yet. */
const waiting = new Map<string, DrawingTemplate>();
/** Of both, in the order of the figure library. */
const keys: string[] = [];
let getRecipes = (): readonly DrawingTemplate[] => [];

/** All drawing templates, in the order of the figure library; the first stands in for unknown ones. */
export const drawingTemplateRegistry = {
  /** Keeps a frozen copy of the recipe; throws when it breaks a rule or its key is taken. */
  register(recipe: DrawingTemplate): DrawingTemplate {
    const template = validateDrawingTemplate(recipe);
    const { key } = template;
    if (definitions.has(key) || waiting.has(key)) refuseKey(key);
    definitions.set(key, template);
    keys.push(key);
    return template;
  },

  /**
   * The whole catalogue takes longer to check than a start should, and a document needs few of it:
   * each recipe is read and checked when it is asked for.
   */
  registerOnFirstUse(recipes: () => readonly DrawingTemplate[]): void {
    getRecipes = recipes;
  },

  get(key: string): DrawingTemplate | undefined {
    collectRecipes();
    const recipe = waiting.get(key);
    if (recipe) {
      definitions.set(key, validateDrawingTemplate(recipe));
      waiting.delete(key);
    }
    return definitions.get(key);
  },

  /** To choose from, so they needn't be checked; a figure is drawn with what `get` gives. */
  list(): readonly DrawingTemplate[] {
    collectRecipes();
    return keys.flatMap((key) => definitions.get(key) ?? waiting.get(key) ?? []);
  },
};

function collectRecipes(): void {
  const recipes = getRecipes;
  getRecipes = () => [];
  for (const recipe of recipes()) {
    const { key } = recipe;
    if (definitions.has(key) || waiting.has(key)) refuseKey(key);
    waiting.set(key, recipe);
    keys.push(key);
  }
}

function refuseKey(key: string): never {
  throw new Error(`Drawing template already registered: ${key}`);
}
