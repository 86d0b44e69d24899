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
export const searchDrawingTemplates = (query: string, field?: string): readonly TemplateHead[] =>
  search(query, field, ({ keywords, name }) => `${name} ${keywords}`);

/**
 * The same, also by the keys: "Resistors in series" is a "series-circuit". Where no template has all
 * words, as for "hooke law", those that have the most.
 */
export function findNearestTemplates(query: string, field?: string): readonly TemplateHead[] {
  const find = (words: string) =>
    search(words, field, ({ key, keywords, name }) => `${name} ${keywords} ${key}`);
  const found = find(query);
  if (found.length > 0) return found;
  const counts = new Map<TemplateHead, number>();
  for (const word of query.split(/\s+/).filter((each) => !fillWords.test(each))) {
    for (const template of find(word)) counts.set(template, (counts.get(template) ?? 0) + 1);
  }
  const most = Math.max(...counts.values());
  return [...counts.keys()].filter((template) => counts.get(template) === most);
}

/** A part of nearly every text: "of" stands in "profile". */
const fillWords = /^(.{0,2}|and|for|the|with)$/i;

function search(
  query: string,
  field = "All",
  describe: (template: TemplateHead) => string,
): readonly TemplateHead[] {
  const terms = simplify(query).split(/\s+/).filter(Boolean);
  return drawingTemplateRegistry.list().filter((template) => {
    if (!["All", template.field, getFigureSubject(template.field)].includes(field)) return false;
    const text = simplify(`${template.field} ${describe(template)}`);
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
