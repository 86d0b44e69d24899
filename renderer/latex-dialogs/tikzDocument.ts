import { toFileName } from "../model/environment/toFileName.ts";
import { buildPackageIncludes } from "./latexPackages.ts";

/** A TikZ picture as a document that compiles by itself, cut to the drawing. */
export const wrapStandaloneDocument = (tikz: string, editable = false): string =>
  `\\documentclass[border=4pt]{standalone}\n${buildPackageIncludes(tikz, editable)}` +
  `\\begin{document}\n${tikz.trim()}\n\\end{document}\n`;

/** A whole document that compiles by itself. */
export const wrapDocument = (latex: string, definitions?: readonly string[]): string =>
  `\\documentclass{article}\n${buildPackageIncludes(latex, false, definitions)}` +
  `\\begin{document}\n${latex.trim()}\n\\end{document}\n`;

export function buildTexFileName(title: string, complete: boolean): string {
  const name = toFileName(title.replace(/\.tex$/i, ""));
  return `${name || "drawing"}${complete ? "-standalone" : ""}.tex`;
}
