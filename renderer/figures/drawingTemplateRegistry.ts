import type { DrawingTemplate } from "./types.ts";
import { validateDrawingTemplate } from "./validateDrawingTemplate.ts";

const definitions = new Map<string, DrawingTemplate>();
const templates: DrawingTemplate[] = [];
let getRecipes = (): readonly DrawingTemplate[] => [];

/** All drawing templates, in the order of the figure library; the first stands in for unknown ones. */
export const drawingTemplateRegistry = {
  /** Keeps a frozen copy of the recipe; throws when it breaks a rule or its key is taken. */
  register(recipe: DrawingTemplate): DrawingTemplate {
    const template = validateDrawingTemplate(recipe);
    if (definitions.has(template.key)) {
      throw new Error(`Drawing template already registered: ${template.key}`);
    }
    definitions.set(template.key, template);
    templates.push(template);
    return template;
  },

  /** The whole catalogue takes longer to check than a start should, and most documents need none. */
  registerOnFirstUse(recipes: () => readonly DrawingTemplate[]): void {
    getRecipes = recipes;
  },

  get(key: string): DrawingTemplate | undefined {
    registerWaiting();
    return definitions.get(key);
  },

  list(): readonly DrawingTemplate[] {
    registerWaiting();
    return templates;
  },
};

function registerWaiting(): void {
  const recipes = getRecipes;
  getRecipes = () => [];
  recipes().forEach(drawingTemplateRegistry.register);
}
