import type { DrawingTemplate } from "../types.ts";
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
let fetchCatalogue = async (): Promise<TemplateCatalogue> => catalogue;
let loading: Promise<void> | undefined;

/** All drawing templates, in the order of the figure library; the first stands in for unknown ones. */
export const drawingTemplateRegistry = {
  /** Keeps a frozen copy of the recipe; throws when it breaks a rule or its key is taken. */
  register(recipe: DrawingTemplate): DrawingTemplate {
    const template = check(recipe);
    added.push(template);
    return template;
  },

  /**
   * The catalogue is a tenth of the page's scripts, and running it would delay every start by a
   * quarter of a second. So it comes when a document or the library needs it.
   */
  setSource(fetch: () => Promise<TemplateCatalogue>): void {
    fetchCatalogue = fetch;
  },

  /** Before the first figure is drawn. */
  load(): Promise<void> {
    loading ??= fetchCatalogue().then((fetched) => {
      catalogue = fetched;
    });
    return loading;
  },

  /** A template is checked when a figure first needs it. */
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
