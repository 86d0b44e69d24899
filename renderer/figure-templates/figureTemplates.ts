import type { TemplateCatalogue } from "../figures/templates/drawingTemplateRegistry.ts";
import type { DrawingTemplate } from "../figures/types.ts";
import * as catalogue from "./catalogue.ts";
import { readFormulas } from "./kit/formulas.ts";

/** What most people look for comes first; the special fields follow by name. */
const commonFields = [
  "Mathematics",
  "Statistics",
  "Physics",
  "Chemistry",
  "Biology",
  "Earth science",
  "Engineering",
];

/** New figures begin as this one, and figures of an unknown template are drawn as the first. */
const firstTemplate = "right-triangle";

const rankOf = ({ field, key }: DrawingTemplate): number => {
  if (key === firstTemplate) return -1;
  const rank = commonFields.indexOf(field);
  return rank < 0 ? commonFields.length : rank;
};

const templates: readonly DrawingTemplate[] = Object.values(catalogue)
  .flat()
  .sort((a, b) => rankOf(a) - rankOf(b) || a.field.localeCompare(b.field, "en"));

/** All scientific figures; the formulas of one are read when it is drawn. */
export const figureCatalogue: TemplateCatalogue = {
  heads: templates,
  read(key) {
    const template = templates.find((candidate) => candidate.key === key);
    if (!template) return undefined;
    const { nodes, values } = template;
    return { ...template, ...readFormulas({ values, nodes }) };
  },
};
