import { createRoot } from "react-dom/client";
import { afterEach, expect, test, vi } from "vitest";
import { userEvent } from "vitest/browser";
import type { CodeSectionBlock } from "../doc-composites/codeLanguages.ts";
import type { MathEditor } from "../editor-view/MathEditor.tsx";
import { modelFactory } from "../model/modelFactory.ts";
import "../ui/theme.css";
import { composite, line, mountLines, unmountEditor } from "./mountedEditor.tsx";

afterEach(unmountEditor);

const start = { lineIndex: 0, charIndex: 0 };

async function mountCode(code: string, fields: Partial<CodeSectionBlock> = {}) {
  const lines = code.split("\n").map((text) => modelFactory.createPureTextLine(text));
  const section = { ...composite("\\code-section"), ...fields };
  const elements = { rawCode: modelFactory.createEditorWith(lines) };
  const editor = await mountLines(
    [line("before"), line({ ...section, elements }), line("behind")],
    {
      style: { width: 640, margin: 90 },
      selected: { lineIndex: 1, charIndex: 0, key: "rawCode", selected: start },
    },
  );
  await vi.waitFor(
    () => expect(document.querySelector(".code-section-notification")).toBeNull(),
    9000,
  );
  return editor;
}
const sectionOf = (editor: MathEditor) => editor.getModel().lines[1]?.blocks[0] as CodeSectionBlock;
const codeOf = (editor: MathEditor) =>
  sectionOf(editor).elements.rawCode?.lines.map(({ blocks }) =>
    blocks.map(({ text }) => text).join(""),
  );

test("typing", async () => {
  const { page } = await import("vitest/browser");
  await page.viewport(900, 500);
  const editor = await mountCode('const a = 1;\n\nfunction f(x) { return "é😀" + x; } // words', {
    lineNumber: true,
  });
  await userEvent.keyboard("{End}{Enter}if (a) {{{Enter}{Tab}b();{Enter}c = $x$ -> <=;");
  await editor.rootBatchUpdater.waitFree();
  console.log(JSON.stringify(codeOf(editor)));
  await userEvent.hover(document.querySelector(".code-section") as Element);
  await page.screenshot({ path: "/work/wt-codetables/.cache/ct/code.png" });
  await userEvent.click(document.querySelector("bulb") as Element);
  await page.screenshot({ path: "/work/wt-codetables/.cache/ct/code2.png" });
  void createRoot;
});
