// A document goes to paper through the whole application.
import { mkdirSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { delimiter, join } from "node:path";
import { afterAll, beforeAll, expect, test, vi } from "vitest";
import type { Application } from "../main/application.ts";
import { composite, editorOf, lineOf } from "../renderer/model/editorFixture.ts";
import { storePaths } from "../renderer/model/storeTypes.ts";
import type { Block, EditorModel, LineModel, LineStyle } from "../renderer/model/types.ts";
import { createUserFolder, request, startBuilt } from "./builtApplication.ts";
import { pressControl } from "./keyboard.ts";

vi.setConfig({ testTimeout: 60_000 });

const user = createUserFolder();
const files = `${user.path} files`;
const originalPath = process.env.PATH;
let application: Application;

beforeAll(async () => {
  mkdirSync(files, { recursive: true });
  // In place of the system's file dialog.
  writeFileSync(join(files, "zenity"), `#!/bin/sh\necho "${files}/printed.pdf"`, { mode: 0o755 });
  process.env.PATH = files + delimiter + originalPath;
  application = await startBuilt();
}, 60_000);

afterAll(async () => {
  await application.stop();
  process.env.PATH = originalPath;
  user.remove();
  rmSync(files, { recursive: true, force: true });
});

const styled = (style: LineStyle, ...content: (string | Block)[]): LineModel => ({
  ...lineOf(...content),
  style,
});

const words = "Paper keeps what was written, and a reader turns its pages one after the other. ";
const fraction = (value: string) => composite("\\frac", { value, sub1: "1+x" });
const formula = (...lines: LineModel[]) => ({
  ...composite("\\math-container", { mathValue: editorOf(...lines) }),
  displayMode: true,
});
const inline = (value: string) =>
  composite("\\math-container", { mathValue: editorOf(lineOf(fraction(value))) });

function createDocument(): EditorModel {
  const chapters = Array.from({ length: 5 }, (_, index) => [
    styled({ listType: "section" }, `Chapter ${index + 1}`),
    lineOf(words.repeat(3)),
    styled({ align: "justify" }, words.repeat(2), inline("a+b"), words.repeat(12)),
    styled({ listType: "order" }, words.repeat(2)),
    styled({ listType: "order" }, "Second item"),
    styled({ listType: "unorder" }, words.repeat(2)),
    lineOf(formula(lineOf(fraction("x"), "=y"), lineOf("a=b+c"), lineOf(fraction("z"), "=1"))),
    lineOf(
      composite(
        "\\table",
        Object.fromEntries(
          Array.from({ length: 24 }, (_cell, cell) => [
            `${Math.floor(cell / 3)}_${cell % 3}`,
            cell % 5 ? `Cell ${cell}` : words,
          ]),
        ),
        { row: 8, column: 3 } as object,
      ),
    ),
    lineOf(
      composite("\\align", { "0_0": "a+b", "0_1": "=c", "1_0": "d", "1_1": "=e+f+g" }, {
        row: 2,
        column: 2,
      } as object),
    ),
    lineOf("The end of the chapter.", {
      ...composite("\\footnote"),
      fnLines: [lineOf(`Note ${index + 1}. `, words)],
    }),
  ]);
  const side = (align: "center" | "right", ...content: (string | Block)[]) => [
    styled({ align }, ...content),
  ];
  const margin = { left: 1, top: 1, right: 1, bottom: 1, unit: "inch" } as const;
  const headerFooterModel = {
    header: side("right", { ...composite("\\page-section-level-1"), isolateStyle: true } as Block),
    footer: side("center", "Page ", composite("\\page-number"), " of ", composite("\\page-count")),
  };
  const printedPageSize = { presetSize: "a4", margin, headerFooterModel };
  return { ...editorOf(...chapters.flat()), version: 2, pageSettings: { printedPageSize } };
}

test("a document is saved as a PDF of several pages", async () => {
  const { shell } = application;
  const created = await request(application, storePaths.newDocument, { body: { name: "Book" } });
  const { id } = created.body as { id: string };
  await request(application, storePaths.documentContent(id), {
    method: "PUT",
    body: JSON.stringify(createDocument()),
  });
  await shell.window.command("Page.reload");
  const node = `document.querySelector("[role=treeitem][id$='${id}']")`;
  await vi.waitUntil(() => shell.window.evaluate(`!!${node}`), 20_000);
  await shell.window.evaluate(
    `${node}.dispatchEvent(new MouseEvent("dblclick", { bubbles: true }))`,
  );
  await vi.waitUntil(
    () => shell.window.evaluate(`document.querySelectorAll("line.root").length > 40`),
    20_000,
  );
  await pressControl(application, "p");
  const button = `[...document.querySelectorAll("modal-footer button")].find((b) => b.innerText === "Save as PDF")`;
  await vi.waitUntil(() => shell.window.evaluate(`!!${button}`), 10_000);
  if (process.env.SHOT) {
    await new Promise((r) => setTimeout(r, 1500));
    const { data } = await shell.window.command("Page.captureScreenshot", { format: "png" });
    writeFileSync("/tmp/print-dialog.png", Buffer.from(data as string, "base64"));
  }
  if (process.env.SHOT) {
    await shell.window.evaluate(`${button.replace("Save as PDF", "Print Preview")}.click()`);
    await new Promise((r) => setTimeout(r, 4000));
    const { data } = await shell.window.command("Page.captureScreenshot", { format: "png" });
    writeFileSync("/tmp/print-preview.png", Buffer.from(data as string, "base64"));
    await shell.window.evaluate(
      `[...document.querySelectorAll(".print-preview-controls-container button")][0].click()`,
    );
    await new Promise((r) => setTimeout(r, 500));
  }
  await shell.window.evaluate(`${button}.click()`);
  await vi.waitUntil(
    () => {
      try {
        return readFileSync(join(files, "printed.pdf")).length > 0;
      } catch {
        return false;
      }
    },
    { timeout: 30_000, interval: 100 },
  );
  const pdf = readFileSync(join(files, "printed.pdf"));
  writeFileSync("/tmp/printed.pdf", pdf);
  expect(pdf.toString("latin1").match(/\/Type \/Page\b/g)?.length).toBeGreaterThan(4);
});
