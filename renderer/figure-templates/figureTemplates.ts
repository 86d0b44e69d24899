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

/** All scientific figures as their engine takes them, in the order of the figure library. */
export const readFigureTemplates = (): readonly DrawingTemplate[] =>
  Object.values(catalogue)
    .flat()
    .sort((a, b) => rankOf(a) - rankOf(b) || a.field.localeCompare(b.field, "en"))
    .map((template) => {
      const { nodes, values } = template;
      return { ...template, ...readFormulas({ values, nodes }) };
    });
