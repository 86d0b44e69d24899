// node scripts/takenCommands.mjs
// Writes `renderer/conversion/writing/takenCommands.txt`: the names that LaTeX and the packages of
// every export have, by asking TeX itself. Not every machine has one, so the list is committed. Run it
// by hand, with a full TeX Live, when `latexPackages` gets a package for every export.
import { execFileSync } from "node:child_process";
import { mkdtempSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join, resolve } from "node:path";
import { runnerImport } from "vite";
import { projectFolder } from "./setup.mjs";

const target = join(projectFolder, "renderer/conversion/writing/takenCommands.txt");

/** @type {{ module: typeof import("../renderer/latex-dialogs/tikzDocument.ts") }} */
const { module } = await runnerImport(
  join(projectFolder, "renderer/latex-dialogs/tikzDocument.ts"),
);
const [preamble = ""] = module.wrapDocument("").split("\\begin{document}");
const folder = mkdtempSync(join(tmpdir(), "taken-"));
try {
  // A name of theirs is some word in the files that such a document reads, or in those of LaTeX itself
  set("");
  const read = readFileSync(join(folder, "a.fls"), "utf8").match(/(?<=^INPUT ).*/gm) ?? [];
  const kernel = execFileSync("kpsewhich", ["latex.ltx", "fontmath.ltx", "expl3-code.tex"]);
  const files = [...read, ...String(kernel).trim().split("\n")].filter((file) =>
    /\.(?:cls|clo|sty|tex|def|ltx|cfg)$/.test(file),
  );
  const text = files.map((file) => readFileSync(resolve(folder, file), "latin1")).join("\n");
  const words = new Set(text.match(/[a-zA-Z]+/g));
  const names = new Set(Array.from(words, (word) => [word, `end${word}`]).flat());
  const ask = (/** @type {string} */ name) =>
    `\\ifcsname ${name}\\endcsname\\typeout{TAKEN:${name}}\\fi\n`;
  const answer = set(Array.from(names, ask).join(""));
  // The signs and fonts of text, such as \textpeso, do what a kept one meant
  const right = new Set(text.match(/(?<=\\DeclareText\w+\s*\{?\\)text\w+/g));
  const taken = answer.match(/(?<=^TAKEN:)(?!pgf|tikz)\w+$/gm)?.filter((name) => !right.has(name));
  writeFileSync(target, `${taken?.sort().join("\n")}\n`);
} finally {
  rmSync(folder, { recursive: true });
}

/**
 * What TeX prints. It is asked in front of "\begin{document}", where exports define what an import
 * kept: the package for units takes only what nobody has defined there.
 * @param {string} questions
 */
function set(questions) {
  writeFileSync(join(folder, "a.tex"), `${preamble}${questions}\\begin{document}\\end{document}`);
  return execFileSync("pdflatex", ["-recorder", "-interaction=nonstopmode", "a"], {
    cwd: folder,
    encoding: "utf8",
    env: { ...process.env, max_print_line: "1000" },
  });
}
