import type { DrawingTemplate } from "./types.ts";
import { validateDrawingTemplate } from "./validateDrawingTemplate.ts";

const definitions = new Map<string, DrawingTemplate>();
const templates: DrawingTemplate[] = [];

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

  get: (key: string): DrawingTemplate | undefined => definitions.get(key),
  list: (): readonly DrawingTemplate[] => templates,
};
