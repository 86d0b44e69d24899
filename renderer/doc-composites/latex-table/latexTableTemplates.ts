/*
 * Lists the templates as functions that build a new table on every call, so a picture and an
 * inserted table don't share one object.
 */
import type { TableRuleLine } from "../../model/records/types.ts";
import { createLatexTable, type LatexTableBlock } from "./latexTableBlock.ts";

export interface LatexTableTemplate {
  readonly name: string;
  readonly create: () => LatexTableBlock;
}

/**
 * Has to be given explicitly, since `createLatexTable` draws a full rule at every line when a list
 * is left out. A list that is given replaces the default as a whole, so 4 rows need 5 entries.
 */
const no: TableRuleLine = { nOfLines: 0 };
const one: TableRuleLine = { nOfLines: 1 };
const two: TableRuleLine = { nOfLines: 2 };
const booktab: TableRuleLine = { nOfLines: 1, booktabRule: true };

/** What a new LaTeX table can look like. */
export const latexTableTemplates: readonly LatexTableTemplate[] = [
  { name: "Grid", create: () => createLatexTable(3, 3) },
  {
    name: "Booktabs",
    create: () =>
      createLatexTable(4, 3, {
        hLines: [booktab, booktab, no, no, booktab],
        vLines: [no, no, no, no],
      }),
  },
  {
    name: "Grouped header",
    // "0_0" spans two rows and "0_1" two columns; the cells they cover, "1_0" and "0_2", must be
    // marked as hidden themselves.
    create: () =>
      createLatexTable(4, 3, {
        hLines: [booktab, booktab, booktab, no, booktab],
        vLines: [no, no, no, no],
        cells: {
          "0_0": { rowSpan: 2 },
          "1_0": { hidden: true },
          "0_1": { colSpan: 2 },
          "0_2": { hidden: true },
        },
      }),
  },
  {
    name: "Header",
    create: () => createLatexTable(4, 3, { hLines: [one, two, no, no, one] }),
  },
  {
    name: "Row names",
    create: () =>
      createLatexTable(3, 4, { hLines: [no, one, no, no], vLines: [no, one, no, no, no] }),
  },
  { name: "Rows", create: () => createLatexTable(4, 3, { vLines: [no, no, no, no] }) },
  { name: "Full width", create: () => createLatexTable(3, 4, { tableWidth: "full-width" }) },
  {
    name: "Plain",
    create: () => createLatexTable(3, 3, { hLines: [no, no, no, no], vLines: [no, no, no, no] }),
  },
];
