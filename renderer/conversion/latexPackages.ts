/** What exported LaTeX may need; the last one has to come last. */
const packages =
  "physics amsmath amsthm tikz graphicx mathdots yhmath cancel color siunitx array multirow amssymb " +
  "gensymb tabularx extarrows booktabs mathtools soul makecell hyperref";
const tikzLibraries = "fadings patterns shadows.blur shapes calc";

/** The lines of a preamble that include them. */
export function buildPackageIncludes(): string {
  const include = (command: string, names: string) =>
    names.split(" ").map((name) => `\\${command}{${name}}`);
  const lines = [...include("usepackage", packages), ...include("usetikzlibrary", tikzLibraries)];
  return `${lines.join("\n")}\n\n\n`;
}
