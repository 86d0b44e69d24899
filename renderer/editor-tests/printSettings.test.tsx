import { createRoot } from "react-dom/client";
import { afterEach, expect, test } from "vitest";
import { page, userEvent } from "vitest/browser";
import type { MathEditorProps } from "../editor-view/editor/editorProps.ts";
import type { MathEditor } from "../editor-view/editor/MathEditor.tsx";
import type { LineModel, PrintedPageSize } from "../model/records/types.ts";
import { PrintSettingsDialog } from "../print/PrintSettingsDialog.tsx";
import { printInfoDefaults } from "../print/printInfoDefaults.ts";
import { batchedUpdates } from "../ui/dom/batchedUpdates.ts";
import "../ui/theme.css";
import { composite, line, mountLines, readText, unmountEditor } from "./mountedEditor.tsx";

let unmountDialog = () => {};
afterEach(() => {
  unmountDialog();
  unmountEditor();
});

async function openDialog(
  old: object = {},
  lines: readonly LineModel[] = [line("text")],
): Promise<MathEditor> {
  await page.viewport(1000, 900);
  const printInfo = { ...printInfoDefaults.defaultPrintInfo, ...old };
  const docPersistableDataProvider = {
    create: () => ({ get: () => printInfo, set: (value: unknown) => value }),
  } as unknown as MathEditorProps["docPersistableDataProvider"];
  const editor = await mountLines(lines, { primary: true, docPersistableDataProvider });
  const host = document.body.appendChild(document.createElement("div"));
  const root = createRoot(host);
  batchedUpdates.in(() =>
    root.render(
      <PrintSettingsDialog
        updater={editor.rootBatchUpdater}
        fixedContextHandler={editor.getFixedContextHandler()}
        mathTypeHtml={editor.getMathTypeHtmlElement() as HTMLElement}
        onClose={() => unmountDialog()}
      />,
    ),
  );
  unmountDialog = () => {
    root.unmount();
    host.remove();
  };
  return editor;
}

const getSize = (editor: MathEditor) => editor.getPageSettings().printedPageSize as PrintedPageSize;
const button = (name: string) => page.getByRole("button", { name, exact: true });

test("settings of earlier documents are taken over once, and each change is stored", async () => {
  const pageSizeInfo = { width: 5.83, height: 8.27, unit: "inch", orientation: "landscape" };
  const marginInfo = { left: 15, top: 15, right: 15, bottom: 15, unit: "mm" };
  const editor = await openDialog({ pageSizeInfo, marginInfo });
  expect(getSize(editor)).toBeUndefined();
  await userEvent.fill(page.getByLabelText("Page Margin left"), "900");
  await userEvent.keyboard("{Enter}");
  expect(getSize(editor)).toMatchObject({
    presetSize: "a5",
    orientation: "landscape",
    margin: { left: 900, top: 15, unit: "mm" },
  });
  await expect.element(page.getByText(/^- Margin must be between/)).toBeVisible();
  await expect.element(button("Print")).toBeDisabled();
  await expect.element(button("Close").last()).toBeEnabled();
});

test("each range of pages has its own header, which takes all that is typed", async () => {
  const editor = await openDialog();
  const write = async (text: string) => {
    await userEvent.click(
      document.querySelector(".header-footer-page math-edit-container") as Element,
    );
    await userEvent.keyboard(text);
    await editor.rootBatchUpdater.waitFree();
  };
  await write("Main");
  await button("Add headers and footers for some of the pages").click();
  await page.getByRole("tab").nth(1).click();
  await write("Other");
  const headers = () => {
    const { headerFooterModel, moreHdFtRegions = [] } = getSize(editor);
    return [headerFooterModel, ...moreHdFtRegions].map(({ header }) => readText({ lines: header }));
  };
  expect(headers()).toEqual(["Main", "Other"]);
  // The first page keeps its header.
  expect(getSize(editor).moreHdFtRegions?.[0]?.pageStart).toBe(2);

  await button("Header/Footer Settings").click();
  await button("Delete This Header/Footer").click();
  await button("Delete").click();
  expect(headers()).toEqual(["Main"]);
  expect(readText(editor.getModel())).toBe("text");
});

test("references that lead nowhere are counted, and the first can be mended", async () => {
  const refTo = (refTagId: string) => Object.assign(composite("\\theorem-ref"), { refTagId });
  const theorem = composite("\\theorem", { theorem: "a" });
  const cell = composite("\\table", { "0_0": refTo("gone") });
  const lines = [line("See ", refTo(theorem.id)), line(theorem), line(cell), line(refTo("gone"))];
  const editor = await openDialog({}, lines);
  const readHint = () => document.querySelector(".print-hint")?.textContent;
  await expect.poll(readHint).toContain("2 references lead nowhere.");
  await button("Show the first").click();
  await expect.poll(() => editor.getSafeSelected()?.lineIndex).toBe(2);
});
