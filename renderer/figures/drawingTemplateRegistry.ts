import type { DrawingTemplate } from "./types.ts";
import { validateDrawingTemplate } from "./validateDrawingTemplate.ts";

/** What the library shows of a template without reading how it is drawn. */
export type TemplateHead = Omit<DrawingTemplate, "values" | "nodes">;

/** The templates that the application brings, in the order of the figure library. */
export interface TemplateCatalogue {
  readonly heads: readonly TemplateHead[];
  read(key: string): DrawingTemplate | undefined;
}

const definitions = new Map<string, DrawingTemplate>();
const added: DrawingTemplate[] = [];
let catalogue: TemplateCatalogue = { heads: [], read: () => undefined };

/** All drawing templates, in the order of the figure library; the first stands in for unknown ones. */
export const drawingTemplateRegistry = {
  /** Keeps a frozen copy of the recipe; throws when it breaks a rule or its key is taken. */
  register(recipe: DrawingTemplate): DrawingTemplate {
    const template = check(recipe);
    added.push(template);
    return template;
  },

  /** Each of its templates is read and checked when a figure first needs it. */
  setCatalogue(templates: TemplateCatalogue): void {
    catalogue = templates;
  },

  get(key: string): DrawingTemplate | undefined {
    const known = definitions.get(key);
    if (known) return known;
    const recipe = catalogue.read(key);
    return recipe && check(recipe);
  },

  list(): readonly TemplateHead[] {
    return [...catalogue.heads, ...added];
  },
};

function check(recipe: DrawingTemplate): DrawingTemplate {
  const template = validateDrawingTemplate(recipe);
  if (definitions.has(template.key)) {
    throw new Error(`Drawing template already registered: ${template.key}`);
  }
  definitions.set(template.key, template);
  return template;
}
