import { drawingTemplateRegistry, type TemplateHead } from "./drawingTemplateRegistry.ts";
import type { DrawingTemplate } from "./types.ts";

/** Stored figures may name a template that is gone; they are drawn as the first one. */
export function getDrawingTemplate(key = ""): DrawingTemplate {
  const template = drawingTemplateRegistry.get(key);
  if (template) return template;
  const first = drawingTemplateRegistry.list()[0]?.key ?? "";
  return drawingTemplateRegistry.get(first) as DrawingTemplate;
}

/** The templates of a field that contain every word of the query, or a part of a word. */
export function searchDrawingTemplates(query: string, field = "All"): readonly TemplateHead[] {
  const terms = query.toLowerCase().split(/\s+/).filter(Boolean);
  return drawingTemplateRegistry.list().filter((template) => {
    if (field !== "All" && template.field !== field) return false;
    const text = `${template.name} ${template.field} ${template.keywords}`.toLowerCase();
    return terms.every((term) => text.includes(term));
  });
}
