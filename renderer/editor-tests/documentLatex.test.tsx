/*
 * Builds small documents in memory, mounts each in an editor, asks its LaTeX handler for an export
 * and checks the text that lands in the source box. The shared path is exportAll, which mounts,
 * waits for drawing, requests the export and then polls getSource until there is real output. The
 * tests cover what needs knowledge of the whole document: labels and the references to them,
 * caption names, counters, citations, and content that LaTeX can't take. One test starts from the
 * parser instead, so that the same source has to survive the way in and out.
 */
import { afterEach, expect, test, vi } from "vitest";
import { LatexParser } from "../conversion/reading/LatexParser.ts";
import { registerEditorHandlers } from "../editor-view/editor/handlers.ts";
import { conversionHandlers } from "../equation-image/conversionHandlers.ts";
import type { LatexIoHandler } from "../latex-dialogs/LatexIoHandler.tsx";
import { composite, editorOf, lineOf } from "../model/edit/editorFixture.ts";
import { collapsibleGroupHelper } from "../model/records/collapsibleGroup.ts";
import { modelFactory } from "../model/records/modelFactory.ts";
import type { LineModel, PageSettings } from "../model/records/types.ts";
import { mountLines, unmountEditor, whenDrawn } from "./mountedEditor.tsx";

// Runs once when the module loads, before a test mounts anything, because exportAll takes
// latexIoHandler from the handlers of the mounted editor.
registerEditorHandlers(conversionHandlers);
afterEach(unmountEditor);

/**
 * A missing box reads as an empty string, so the wait in exportAll treats "not open yet" and "open
 * but empty" alike.
 */
const getSource = () =>
  document.querySelector<HTMLTextAreaElement>('textarea[aria-label="LaTeX source"]')?.value ?? "";

/**
 * Resolves with the finished source. The steps depend on their order: the export is requested
 * after the editor has drawn, and its result comes later than the request, hence the polling.
 */
async function exportAll(
  lines: readonly LineModel[],
  pageSettings?: PageSettings,
): Promise<string> {
  const model = { ...modelFactory.createEditorWith(lines), pageSettings };
  const editor = await mountLines(lines, { model });
  await whenDrawn();
  (editor.handlers.latexIoHandler as LatexIoHandler).requestExportAll();
  // Both the empty string and the word "loading" match the pattern, so waiting goes on through
  // them. A document whose export is really empty would therefore time out here instead of
  // returning "".
  await vi.waitFor(() => expect(getSource()).not.toMatch(/^(loading)?$/));
  return getSource();
}

test("references find their headings, captions, theorems and sources in LaTeX", async () => {
  const heading: LineModel = { ...lineOf("Results"), style: { listType: "section" } };
  const picture = composite("\\image-container", { caption: "Setup" }, {
    url: "data-resources/a.png",
    imageSize: { width: 100, height: 50 },
  } as object);
  const theorem = composite("\\theorem", { theorem: "True." }, { theoremKey: "lemma" });
  // The two ids differ on purpose. The citation points to the database id "b1", while the LaTeX
  // has to carry the key of the source, "knuth84".
  const item = { id: "b1", cslObj: { id: "knuth84" } };
  const text = (content: string) => ({ type: "text", text: content });
  const raised = { type: "html", tag: "sup", children: [text("2")] };
  const entry = { type: "html", tag: "div", children: [text("[1] Knuth & Co. On T"), raised] };
  const sources = composite("\\bibliography", {}, {
    bibDb: { name: "main", items: [item] },
    cslInfo: { nodes: [{ node: entry, meta: { dbItemId: "b1" } }] },
  } as object);
  // No bibliography in the document is named "gone", so there is no key to cite. The text that the
  // citation holds is expected instead, with its ampersand escaped.
  const withoutList = {
    bibDbName: "gone",
    bibIds: ["b2"],
    nodes: [{ node: { type: "text", text: "(Lang & Co.)" } }],
  };
  // The caption and theorem references stand before their targets, so the export has to know those
  // labels before it reaches the blocks that carry them.
  const latex = await exportAll([
    heading,
    lineOf(
      composite("\\section-ref", {}, { refSettings: { sectionLineId: heading.id } } as object),
      composite("\\image-caption-ref", {}, { refTagId: picture.id }),
      composite("\\theorem-ref", {}, { refTagId: theorem.id }),
      composite("\\cite", {}, { cslInfo: { bibDbName: "main", bibIds: ["b1"] } } as object),
      composite("\\cite", {}, { cslInfo: withoutList } as object),
    ),
    lineOf(picture),
    lineOf(theorem),
    lineOf(sources),
  ]);
  // The picture is 100 pixels wide, which at 96 pixels and 72 points to the inch makes 75pt. The
  // file name is checked up to its stem, leaving its ending open.
  for (const text of [
    "\\section{Results}\\label{sec:1}",
    "Section \\ref{sec:1}Figure~\\ref{cap:1}Lemma~\\ref{thm:1}\\cite{knuth84}(Lang \\& Co.)",
    "\\includegraphics[width=75pt,max width=\\linewidth]{images/image-",
    "\\caption{Setup\\label{cap:1}}",
    "\\begin{lemma}\\label{thm:1}",
    "\\bibitem{knuth84} Knuth \\& Co. On T\\textsuperscript{2}",
    "\\bibliography{main}",
  ]) {
    expect(latex).toContain(text);
  }
  // The picture comes along
  expect(document.body.textContent).toContain("Download ZIP");
});

test("captions and references have the document's names for them", async () => {
  const picture = composite("\\image-container", { caption: "Aufbau" }, { url: "a.png" } as object);
  const reference = composite("\\image-caption-ref", {}, { refTagId: picture.id });
  const imageCaptions = [{ id: "1", name: "Abbildung", numeringType: "default" }];
  // It has no name, and takes none from others.
  const table = composite("\\table", { "0_0": "x" }, { row: 1, column: 1 });
  const latex = await exportAll([lineOf(table), lineOf(reference), lineOf(picture)], {
    imageCaptions,
  });
  // Anchored to the start, since the new name has to be set before anything uses it.
  expect(latex).toMatch(/^\\renewcommand\{\\figurename\}\{Abbildung\}\n/);
  expect(latex).not.toContain("\\tablename");
  expect(latex).toContain("Abbildung~\\ref{cap:1}");
});

test("equations that are counted with their heading come in and leave so", async () => {
  const equation = "\\begin{equation}\nx\n\\end{equation}";
  const source = `\\numberwithin{equation}{section}\n\\section{A}\n${equation}\n${equation}
\\section{B}\n${equation}`;
  // Parsing gives the numbering rule apart from the lines, so it has to be handed to the export as
  // a page setting or it would be lost on the way.
  const { equationNumbering, lines } = new LatexParser().parseWithReport(source, "Expression");
  expect(equationNumbering).toBe("section1");
  const latex = await exportAll(lines, { mathTags: { autoNumberingType: equationNumbering } });
  // Runs of line breaks are reduced to one before comparing, so blank lines between blocks don't
  // matter, but the order and the commands do.
  expect(latex.replace(/\n+/g, "\n").trim()).toBe(source);
});

test("what is folded away counts in LaTeX, too, and references to it have its number", async () => {
  // A function, because the test needs two theorems with different ids for the references to tell
  // apart.
  const theorem = () => composite("\\theorem", { theorem: "True." }, { theoremKey: "lemma" });
  const [hidden, shown] = [theorem(), theorem()];
  const group = composite("\\text-mode-group", { value: editorOf(lineOf(hidden)) });
  const { data } = collapsibleGroupHelper.toggleShowHide(group, "text");
  const references = [hidden, shown].map(({ id }) =>
    composite("\\theorem-ref", {}, { refTagId: id }),
  );
  const latex = await exportAll([lineOf(data), lineOf(shown), lineOf(...references)]);
  // The folded lemma isn't written out, but it still uses up number 1 through \stepcounter, so the
  // visible one is the second. With no label to point to, the reference to the folded one is plain
  // text, "Lemma~1".
  expect(latex).toMatch(/\\stepcounter\{lemma\}\s*\\begin\{lemma\}\\label\{thm:2\}/);
  expect(latex).toContain("Lemma~1Lemma~\\ref{thm:2}");
});

test("a label that the document keeps as LaTeX names nothing else", async () => {
  // This raw command already takes the name that the first theorem would get. The generated labels
  // must move to another prefix, thm2, or LaTeX would see thm:1 defined twice.
  const kept = { type: "unknown-command", id: "u", text: "\\label{thm:1}" } as const;
  const theorem = composite("\\theorem", { theorem: "True." }, { theoremKey: "lemma" });
  const reference = composite("\\theorem-ref", {}, { refTagId: theorem.id });
  const latex = await exportAll([lineOf("Old", kept), lineOf(reference), lineOf(theorem)]);
  expect(latex).toContain("Old\\label{thm:1}");
  expect(latex).toContain("Lemma~\\ref{thm2:1}");
  expect(latex).toContain("\\begin{lemma}\\label{thm2:1}");
});

test("labels leave under their names, of several with one name only the first", async () => {
  // The first "thm:main" and "thm:4" keep their names. The repeated name, the one with a percent
  // sign and the missing one get generated names by position: 2, 3 and 4. As "thm:4" is taken by
  // the fifth theorem, the generated ones use thm2.
  const labels = ["thm:main", "thm:main", "50%", undefined, "thm:4"];
  const theorems = labels.map((label) => ({
    ...composite("\\theorem", { theorem: "True." }, { theoremKey: "lemma" }),
    label,
  }));
  const references = theorems.map(({ id }) => composite("\\theorem-ref", {}, { refTagId: id }));
  const heading: LineModel = { ...lineOf("A"), style: { listType: "section" }, label: "a_b" };
  const latex = await exportAll([
    heading,
    lineOf(...references.slice(1)),
    ...theorems.map((theorem) => lineOf(theorem)),
  ]);
  expect(latex).toContain("\\section{A}\\label{a_b}");
  const written = Array.from(latex.matchAll(/\{lemma\}\\label\{(.*?)\}/g), ([, label]) => label);
  expect(written).toEqual(["thm:main", "thm2:2", "thm2:3", "thm2:4", "thm:4"]);
  expect(latex).toContain(
    written
      .slice(1)
      .map((label) => `Lemma~\\ref{${label}}`)
      .join(""),
  );
});

test("what LaTeX can't have is named, and keeps nothing else out", async () => {
  vi.spyOn(console, "log").mockReturnValue(undefined);
  // The second line holds a block of a type that the export doesn't know. Only that block may drop
  // out, while the lines around it have to arrive.
  const latex = await exportAll([
    lineOf("Before 😀"),
    lineOf("here ", composite("\\of-a-later-version")),
    lineOf("after"),
  ]);
  expect(latex).toMatch(/^Before 😀[\s\S]*after$/);
  const { textContent } = document.body;
  expect(textContent).toContain(
    'A block of the type "\\of-a-later-version" in the line "here" could not be converted.',
  );
  expect(textContent).toContain("pdfLaTeX has no signs for 😀.");
});
