/*
 * Mounts a real editor in the page and checks both the text its lines show and which lines are
 * drawn again. Each step sends one change through the editor inside `batchedUpdates.in` and reads
 * the page right afterwards. The steps build on one another, as each starts from the model and
 * routes the one before left behind.
 */
import { createRoot } from "react-dom/client";
import { afterEach, expect, test, vi } from "vitest";
import { immutableUpdate } from "../../model/records/immutableUpdate.ts";
import { modelFactory } from "../../model/records/modelFactory.ts";
import type { EditorModel, LineModel } from "../../model/records/types.ts";
import { batchedUpdates } from "../../ui/dom/batchedUpdates.ts";
import { EditLine } from "../lines/EditLine.tsx";
import { EditLineBase } from "../lines/EditLineBase.tsx";
import type { MathEditorProps } from "./editorProps.ts";
import { MathEditor } from "./MathEditor.tsx";

/**
 * Does nothing until `mount` replaces it, so the clean-up also works for a test that fails before
 * mounting.
 */
let unmount = () => {};
afterEach(() => unmount());

function mount(props: MathEditorProps): MathEditor {
  const host = document.body.appendChild(document.createElement("div"));
  const root = createRoot(host);
  let editor: MathEditor | null = null;
  batchedUpdates.in(() =>
    root.render(
      <MathEditor
        ref={(instance) => {
          // React calls the ref with null on unmounting; the last instance is kept then.
          editor = instance ?? editor;
        }}
        {...props}
      />,
    ),
  );
  unmount = () => {
    root.unmount();
    host.remove();
  };
  return editor as unknown as MathEditor;
}

function documentOf(...texts: string[]): EditorModel {
  return modelFactory.createEditorWith(texts.map((text) => modelFactory.createPureTextLine(text)));
}

/** The indexes of the lines that are drawn from now on. */
function countRedraws(): () => number[] {
  // A set, so a line drawn twice counts once; the indexes come out in the order of first drawing.
  const drawn = new Set<number>();
  const render = vi.spyOn(EditLine.prototype, "render").mockImplementation(function (
    this: EditLine,
  ) {
    drawn.add(this.props.findLineIndex(this.props.line));
    // Calling the render of `EditLine` here would enter this mock again without end.
    return EditLineBase.prototype.render.call(this);
  });
  // Also takes the spy off, so call it before counting anew.
  return () => {
    render.mockRestore();
    return [...drawn];
  };
}

test("a document shows its lines, and a change redraws no other line", async () => {
  const editor = mount({
    model: documentOf("First line", "", "Third line"),
    selected: { lineIndex: 2, charIndex: 10 },
  });
  await editor.rootBatchUpdater.waitFree();
  const lines = [...document.querySelectorAll("line")];
  expect(lines.map((line) => line.textContent)).toEqual(["First line", " ", "Third line"]);

  const changed = immutableUpdate.setFromProps(
    editor.getModel(),
    ["lines", 2, "blocks", 0, "text"],
    "Third line!",
  );
  const redrawn = countRedraws();
  const selected = { lineIndex: 2, charIndex: 11 };
  batchedUpdates.in(() => editor.change({ model: changed, selected }));
  expect(document.querySelectorAll("line")[2]?.textContent).toBe("Third line!");
  expect(redrawn()).toEqual([2]);

  const selectionRedrawn = countRedraws();
  const selection = {
    mainSelected: { lineIndex: 0, charIndex: 1 },
    extendedMainSelected: selected,
  };
  batchedUpdates.in(() => editor.applyState(selection));
  expect(selectionRedrawn()).toEqual([0, 2]);

  const [newLine] = documentOf("New").lines;
  const longer = { ...changed, lines: changed.lines.toSpliced(1, 0, newLine as LineModel) };
  const newRedrawn = countRedraws();
  batchedUpdates.in(() => editor.change({ model: longer, selected: selection.mainSelected }));
  const texts = [...document.querySelectorAll("line")].map((line) => line.textContent);
  expect(texts).toEqual(["First line", "New", " ", "Third line!"]);
  // The last one has lost its end of the selection.
  expect(newRedrawn()).toEqual([1, 3]);
});
