import { createRoot } from "react-dom/client";
import { afterEach, beforeAll, expect, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import { docCompositeHandlers } from "../doc-composites/docCompositeHandlers.ts";
import type { LatexTableBlock } from "../doc-composites/latexTableBlock.ts";
import { createLatexTable } from "../doc-composites/latexTableBlock.ts";
import { latexTableTemplates } from "../doc-composites/latexTableTemplates.ts";
import { registerEditorHandlers } from "../editor-view/handlers.ts";
import { modelFactory } from "../model/modelFactory.ts";
import { modalService } from "../ui/modalService.tsx";
import "../ui/theme.css";
import { line, mountLines, unmountEditor } from "./mountedEditor.tsx";

beforeAll(() => {
  registerEditorHandlers(docCompositeHandlers);
});
afterEach(unmountEditor);
const shot = (name: string) =>
  page.screenshot({ path: `/work/wt-codetables/.cache/ct/${name}.png` });

function fill(table: LatexTableBlock): LatexTableBlock {
  const cells = Object.entries(table.elements).map(([key, cell]) => [
    key,
    { ...cell, lines: [modelFactory.createPureTextLine(`c ${key}`)] },
  ]);
  return { ...table, elements: Object.fromEntries(cells) } as LatexTableBlock;
}

test("looks", async () => {
  await page.viewport(1100, 1000);
  const Layer = modalService.getModalDialogContainer();
  createRoot(document.body.appendChild(document.createElement("div"))).render(<Layer />);
  const lines = latexTableTemplates.map(({ create }) => ({
    ...line(fill(create())),
    style: { align: "center" as const },
  }));
  const extra = fill(
    createLatexTable(4, 4, {
      hLines: [
        { nOfLines: 3 },
        { nOfLines: 1 },
        { borders: [true, false, true] },
        { nOfLines: 2 },
        { nOfLines: 1 },
      ],
      vLines: [
        { nOfLines: 2 },
        { borders: [false, true, false, true] },
        { nOfLines: 3 },
        { nOfLines: 0 },
        { nOfLines: 1 },
      ],
      cells: {
        "1_0": { rowSpan: 2 },
        "2_0": { hidden: true },
        "0_1": { colSpan: 2 },
        "0_2": { hidden: true },
      },
    }),
  );
  lines.push({ ...line({ ...extra, id: "x2", tableWidth: "full-width", columnWidths: [3, 2] } as LatexTableBlock), style: { align: "center" as const } });
  lines.push({ ...line(extra), style: { align: "center" as const } });
  const editor = await mountLines([line("before"), ...lines, line("behind")], {
    style: { width: 640, margin: 50 },
    selected: { lineIndex: 3, charIndex: 0, key: "0_0", selected: { lineIndex: 0, charIndex: 0 } },
  });
  await shot("tables");
  await userEvent.click(document.querySelector("bulb") as Element);
  await vi.waitFor(() => expect(document.querySelector(".h-controls")).not.toBeNull());
  await shot("design");
  await userEvent.click(page.getByText("Cancel"));
  editor.handlers.latexTableTemplateHandler?.showLatexTemplateDialog();
  await vi.waitFor(() => expect(document.querySelector(".latex-table-template")).not.toBeNull());
  await shot("templates");
});
