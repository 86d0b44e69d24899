/*
 * Exports mounted documents as HTML and checks the page that comes out. The tests of the page
 * build an editor from model lines, and save() runs the export on it, unpacks index.html from the
 * zip and parses it for queries. The packing of pictures and the filter for style sheets are
 * called directly, without an editor.
 */
import "../editor-view/editor.css";
import "../print/print.css";
import { BlobReader, TextWriter, ZipReader } from "@zip.js/zip.js";
import { afterEach, expect, test } from "vitest";
import type { MathEditor } from "../editor-view/editor/MathEditor.tsx";
import { packImages } from "../print/html/packedImages.ts";
import { saveAsHtmlCssFilter } from "../print/html/pageStyles.ts";
import { saveAsHtmlRunner } from "../print/html/saveAsHtmlRunner.ts";
import { composite, line, mountLines, unmountEditor } from "./mountedEditor.tsx";

afterEach(unmountEditor);

/**
 * The parsed document runs no scripts and has no layout, so tests can read elements, attributes
 * and inline styles from it but no measured sizes. The directory check also narrows the entry to a
 * type that has getData.
 */
async function save(
  editor: MathEditor,
  documentName: string,
  documentWidth?: number,
): Promise<Document> {
  const { zip } = await saveAsHtmlRunner.run(
    {
      updater: editor.rootBatchUpdater,
      mathTypeElement: editor.getMathTypeHtmlElement() as HTMLElement,
      documentName,
      documentWidth,
      model: editor.getModel(),
      embedMathml: true,
    },
    () => {},
  );
  const entries = await new ZipReader(new BlobReader(zip)).getEntries();
  const index = entries.find(({ filename }) => filename === "index.html");
  if (!index || index.directory) throw new Error("There is no page");
  return new DOMParser().parseFromString(await index.getData(new TextWriter()), "text/html");
}

test("the page holds the document, its name and what screen readers need, and nothing to run", async () => {
  const formula = composite("\\inline-math", { mathValue: composite("\\frac", { value: "a" }) });
  // The indent index counts from 0 and aria-level from 1, so indexes 0 and 1 have to come out as
  // levels 1 and 2.
  const sections = ["Tests", "Results"].map((title, indentIndex) => ({
    ...line(title),
    style: { listType: "section", indentIndex } as const,
  }));
  const editor = await mountLines([...sections, line("<script>1</script> ", formula)]);
  const page = await save(editor, "a </title><script>b", 300);

  // Unescaped, this name would end the title element early and leave a script element in the page.
  expect(page.title).toBe("a </title><script>b");
  expect(page.querySelector("script, textarea, input, .document-notes")).toBeNull();
  const text = page.querySelector("editor-container math-type > math-edit-container")?.textContent;
  expect(text).toContain("<script>1</script>");
  expect(page.querySelector(".math-container-symbol mfrac mi")?.textContent).toBe("a");
  const headings = [...page.querySelectorAll("[role=heading]")];
  expect(headings.map((heading) => heading.getAttribute("aria-level"))).toEqual(["1", "2"]);
});

test("boxes of Z notation have MathML, and marks of proofs follow the width of the window", async () => {
  const editor = await mountLines([
    line("so", composite("\\qed", {})),
    line(composite("\\underline-section", { ulvalue: "Name:" })),
    line(composite("\\z-schema", { name: "S", symDec: "x", conPre: "y" })),
  ]);
  const page = await save(editor, "a");
  const rows = [...page.querySelectorAll(".z-schema-symbol math mtr")];
  expect(rows.map((row) => row.textContent)).toEqual(["S", "x", "y"]);
  const lines = editor.getMathTypeHtmlElement()?.querySelector<HTMLElement>("line.root");
  const section = page.querySelector<HTMLElement>(".underline-section-symbol");
  // The width is an inline style in pixels and must equal that of a line in the live editor, which
  // is still mounted here.
  expect(section?.style.width).toBe(`${lines?.clientWidth}px`);
  const mark = page.querySelector<HTMLElement>(".qed-symbol");
  expect(mark?.style.float).toBe("right");
  expect(mark?.querySelector<HTMLElement>(".qed-real")?.style.transform).toBe("");
});

test("pictures are packed once, and one that can't be had is told of", async () => {
  const picture = (type: string) => URL.createObjectURL(new Blob(["<svg/>"], { type }));
  const [svg, png] = [picture("image/svg+xml"), picture("image/png")];
  const copy = document.createElement("div");
  const inline = "data:image/png;base64,AA==";
  copy.innerHTML = [svg, png, svg, inline].map((source) => `<img src="${source}">`).join("");
  const read = () => [...copy.querySelectorAll("img")].map((image) => image.getAttribute("src"));

  const { files, hasFailed } = await packImages(copy);
  // Numbers follow the first appearance and endings the type of the blob. The third image repeats
  // the first and shares images/1.svg, so four images give two files; the data URL carries its own
  // bytes and stays as it is.
  expect(read()).toEqual(["images/1.svg", "images/2.png", "images/1.svg", inline]);
  expect([files.map(({ path }) => path), hasFailed]).toEqual([
    ["images/1.svg", "images/2.png"],
    false,
  ]);
  // No blob is behind this address, so reading it fails. The flag reports that, and the promise
  // still resolves.
  copy.innerHTML = '<img src="blob:gone">';
  expect(await packImages(copy)).toEqual({ files: [], hasFailed: true });
});

// The first case drops the marks with what is between them, even across a line break. In the
// second, the last start mark has no end, so it stays together with the rule after it.
test.each([
  ["a{}/**start-ignore-save-as-html*/b{}\n/**end-ignore-save-as-html*/c{}", "a{}c{}"],
  [
    "/**start-ignore-save-as-html*/a{}/**end-ignore-save-as-html*/b{}/**start-ignore-save-as-html*/c{}",
    "b{}/**start-ignore-save-as-html*/c{}",
  ],
])("rules of the interface are left out of %s", (css, kept) => {
  expect(saveAsHtmlCssFilter(css)).toBe(kept);
});
