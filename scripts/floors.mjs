// Checks that imports go down only. The table of floors in ARCHITECTURE.md is the rule: a folder of
// `renderer/` imports from its own row and the rows above it.
import { readdirSync, readFileSync } from "node:fs";
import { dirname, join, relative, sep } from "node:path";
import { fileURLToPath } from "node:url";

const project = dirname(dirname(fileURLToPath(import.meta.url)));

/** Tests above this floor mount whole editors, so they may use everything. */
const lastPlainFloor = "spellcheck";

const rows = readFileSync(join(project, "ARCHITECTURE.md"), "utf8")
  .split("\n")
  .filter((line) => line.startsWith("| `"))
  .map((line) => [...(line.split("|")[1] ?? "").matchAll(/`([\w-]+)`/g)].map(([, name]) => name));
const floors = new Map(rows.flatMap((names, floor) => names.map((name) => [name, floor])));

const folders = readdirSync(join(project, "renderer"), { withFileTypes: true })
  .filter((entry) => entry.isDirectory() && entry.name !== "editor-tests")
  .map(({ name }) => name);
const faults = folders
  .filter((name) => !floors.has(name))
  .map((name) => `renderer/${name}: the table in ARCHITECTURE.md has no floor for it.`);

for (const top of [...folders.map((name) => join("renderer", name)), "main", "workers"]) {
  for (const entry of readdirSync(join(project, top), { recursive: true, encoding: "utf8" })) {
    if (!/\.(tsx?|mjs)$/.test(entry)) continue;
    const file = join(top, entry);
    const source = readFileSync(join(project, file), "utf8");
    for (const [, path = ""] of source.matchAll(/(?:\bfrom|\bimport\(?)\s*"(\.[^"]+)"/g)) {
      const target = relative(project, join(project, dirname(file), path));
      if (!isAllowed(file, target)) faults.push(`${file}: "${path}" leads to a higher floor.`);
    }
  }
}

for (const fault of faults) console.error(fault);
if (faults.length) {
  console.error("Imports go down only: have it handed to you, or move it to the lower floor.");
  process.exit(1);
}

/** @param {string} file @param {string} target */
function isAllowed(file, target) {
  const [top, to = ""] = target.split(sep);
  const [ownTop, own = ""] = file.split(sep);
  if (top !== "renderer" || to === own) return true;
  // Types are gone once it runs. Only `model` has to stand alone with them, too.
  if (own !== "model" && target.endsWith(`${sep}types.ts`)) return true;
  if (ownTop !== "renderer") return to === "model";
  const floor = floors.get(own) ?? 0;
  const isFree =
    /\.test\.tsx?$/.test(file) &&
    (to === "editor-tests" || floor > (floors.get(lastPlainFloor) ?? 0));
  return isFree || (floors.get(to) ?? Infinity) <= floor;
}
