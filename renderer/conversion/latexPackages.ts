/** What exported LaTeX may need; the last one has to come last. */
const packages =
  "physics amsmath amsthm tikz graphicx mathdots yhmath cancel color siunitx array multirow amssymb " +
  "gensymb tabularx extarrows booktabs mathtools soul makecell upgreek hyperref";
const tikzLibraries = "fadings patterns shadows.blur shapes calc";

/** For pictures with tips and frames of TikZ's own. */
const editableLibraries = `${tikzLibraries} arrows.meta shapes.geometric`;

/** The lines of a preamble that include them. */
export function buildPackageIncludes(editable = false): string {
  const include = (command: string, names: string) =>
    names.split(" ").map((name) => `\\${command}{${name}}`);
  const lines = [
    ...include("usepackage", packages),
    ...include("usetikzlibrary", editable ? editableLibraries : tikzLibraries),
  ];
  return `${lines.join("\n")}\n\n\n`;
}
