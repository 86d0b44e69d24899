import type { DrawingTemplate } from "../types.ts";
import { drawingTemplateRegistry, type TemplateHead } from "./drawingTemplateRegistry.ts";
import { getFigureSubject } from "./figureSubjects.ts";

/** Stored figures may name a template that is gone; they are drawn as the first one. */
export function getDrawingTemplate(key = ""): DrawingTemplate {
  const template = drawingTemplateRegistry.get(key);
  if (template) return template;
  const first = drawingTemplateRegistry.list()[0]?.key ?? "";
  return drawingTemplateRegistry.get(first) as DrawingTemplate;
}

/** The templates of a field or subject that contain every word of the query, or a part of a word. */
export function searchDrawingTemplates(query: string, field = "All"): readonly TemplateHead[] {
  const terms = simplify(query).split(/\s+/).filter(Boolean);
  return drawingTemplateRegistry.list().filter((template) => {
    if (!["All", template.field, getFigureSubject(template.field)].includes(field)) return false;
    const text = simplify(`${template.name} ${template.field} ${template.keywords}`);
    return terms.every((term) => text.includes(term));
  });
}

/** As it is typed: no accents or small digits, and any hyphen or dash parts words. */
const simplify = (text: string): string =>
  text
    .normalize("NFKD")
    .replace(/\p{M}/gu, "")
    .replace(/[\p{Pd}−]/gu, " ")
    .replaceAll("’", "'")
    .toLowerCase();
