// A whole editor on the page, as the application starts it, for tests.
import { createRoot } from "react-dom/client";
import { cdp } from "vitest/browser";
import { casItemSymbol } from "../cas/casItemSymbol.ts";
import { bibliographyDefinitions } from "../citations/bibliographyDefinitions.tsx";
import { registerDiagramServices } from "../diagram/diagramServices.ts";
import { registerShapeLibrary } from "../diagram-shapes/shapeLibrary.ts";
import { diagramDefinitions } from "../diagram-view/diagramDefinitions.tsx";
import { docCompositeDefinitions } from "../doc-composites/docCompositeDefinitions.ts";
import { docCompositeHandlers } from "../doc-composites/docCompositeHandlers.ts";
import { EditorContainerController } from "../editor-input/editorContainerController.ts";
import { editorInputHandlers } from "../editor-input/editorInputHandlers.ts";
import type { MathEditorProps } from "../editor-view/editor/editorProps.ts";
import { registerEditorHandlers } from "../editor-view/editor/handlers.ts";
import { MathEditor } from "../editor-view/editor/MathEditor.tsx";
import { mathCompositeDefinitions } from "../math-composites/mathCompositeDefinitions.ts";
import { modelFactory } from "../model/records/modelFactory.ts";
import type { Block, CompositeBlock, CursorRoute, LineModel } from "../model/records/types.ts";
import { tableOps } from "../model/tables/tableOps.ts";
import { symbolInputHandlers } from "../symbol-input/symbolInputHandlers.ts";
import { symbolRegistry } from "../symbols/symbolRegistry.ts";
import { modalService } from "../ui/dialogs/modalService.tsx";
import { batchedUpdates } from "../ui/dom/batchedUpdates.ts";

symbolRegistry.initAll([
  ...mathCompositeDefinitions,
  ...docCompositeDefinitions,
  ...bibliographyDefinitions,
  ...diagramDefinitions,
  casItemSymbol,
]);

registerDiagramServices();
registerShapeLibrary();

// Every change is an undo step of its own.
registerEditorHandlers({
  ...editorInputHandlers,
  ...symbolInputHandlers,
  ...docCompositeHandlers,
  editorContainerController: () => new EditorContainerController(0),
});

const DialogLayer = modalService.getModalDialogContainer();
let unmount = () => {};
let mounted: MathEditor | undefined;

export function unmountEditor(): void {
  unmount();
}

/** When the editor has drawn, and measured, what was done to it. */
export async function whenDrawn(): Promise<void> {
  await mounted?.rootBatchUpdater.waitFree();
}

/** Beside the layer of its dialogs. The editor has the focus and its caret when this returns. It says
 * nothing to screen readers unless asked: those words would be found beside the text that they repeat. */
export async function mountEditor(props: MathEditorProps, speaks = false): Promise<MathEditor> {
  const host = document.body.appendChild(document.createElement("div"));
  const root = createRoot(host);
  let editor: MathEditor | null = null;
  const keep = (instance: MathEditor | null) => {
    editor = instance ?? editor;
  };
  batchedUpdates.in(() =>
    root.render(
      <>
        <MathEditor ref={keep} shouldFocusOnCreated {...props} />
        <DialogLayer />
      </>,
    ),
  );
  unmount = () => {
    root.unmount();
    host.remove();
  };
  mounted = editor as unknown as MathEditor;
  if (!speaks) {
    mounted.handlers.caretSpeechHandler?.deactivateHandler();
    mounted.handlers.caretSpeechHandler?.cleanUp();
  }
  await whenDrawn();
  return mounted;
}

/** Text in letters of one width, about twenty to a line. */
export const mountLines = (
  lines: readonly LineModel[],
  props: MathEditorProps = {},
  speaks?: boolean,
): Promise<MathEditor> =>
  mountEditor(
    {
      model: modelFactory.createEditorWith(lines),
      style: { width: 200 },
      rootEditorStyle: { fontFamily: "Courier New", fontSize: 16 },
      ...props,
    },
    speaks,
  );

export function line(...parts: readonly (string | Block)[]): LineModel {
  return modelFactory.createLineFromBlocks(
    parts.map((part) => (typeof part === "string" ? modelFactory.createTextBlock(part) : part)),
  );
}

/** As the browser sends it, without the way through the test's driver. */
export async function pressKey(
  editor: MathEditor,
  keyCode: number,
  modifiers: KeyboardEventInit = {},
): Promise<void> {
  const event = { keyCode, bubbles: true, cancelable: true, ...modifiers };
  editor.getHiddenInput()?.dispatchEvent(new KeyboardEvent("keydown", event));
  await editor.rootBatchUpdater.waitFree();
}

const keyCodes: Readonly<Record<string, number>> = {
  ...{ $: 52, "\\": 220, Backspace: 8, Tab: 9, Enter: 13, Escape: 27 },
  ...{ ArrowLeft: 37, ArrowRight: 39, ArrowDown: 40 },
};

/** Of the keys for signs, which differ from keyboard to keyboard. */
const otherKeyCode = 186;

/** Sends all key events at once, as a keyboard does that never waits for the page. */
export async function typeWithoutPause(keys: readonly string[]): Promise<void> {
  await Promise.all(
    keys.flatMap((key) => {
      const isLetter = /^[a-z0-9]$/i.test(key);
      const windowsVirtualKeyCode =
        keyCodes[key] ?? (isLetter ? key.toUpperCase().charCodeAt(0) : otherKeyCode);
      const event = { key, windowsVirtualKeyCode };
      const press = key.length > 1 ? { type: "rawKeyDown" } : { type: "keyDown", text: key };
      return [
        cdp().send("Input.dispatchKeyEvent", { ...event, ...press } as never),
        cdp().send("Input.dispatchKeyEvent", { ...event, type: "keyUp" }),
      ];
    }),
  );
}

/** A composite of the command, with content for some of its elements. */
export function composite(
  command: string,
  content: Readonly<Record<string, string | Block>> = {},
  size = command === "\\table" ? { row: 1, column: 2 } : undefined,
): CompositeBlock {
  const created = symbolRegistry.getModelByName(command) as CompositeBlock;
  const block = size ? tableOps.adjustModelByRowCollumn(created, size.row, size.column) : created;
  const filled = Object.entries(content).map(([key, value]) => [
    key,
    modelFactory.createEditorWith(value),
  ]);
  return { ...block, elements: { ...block.elements, ...Object.fromEntries(filled) } };
}

/** The route that enters the named elements, each at the start of its editor. */
export function enter(keys: readonly string[], charIndex = 0): CursorRoute {
  const [key, ...inner] = keys;
  if (key === undefined) return { lineIndex: 0, charIndex };
  return { lineIndex: 0, charIndex: 0, key, selected: enter(inner, charIndex) };
}

/** The document in short: "text", and "\command{element}{element}". */
export function readText(editor: { readonly lines: MathEditorLines } | undefined): string {
  const read = (block: Block) =>
    block.type === "composite"
      ? block.text +
        Object.values(block.elements)
          .map((element) => `{${readText(element)}}`)
          .join("")
      : block.text;
  return (editor?.lines ?? []).map(({ blocks }) => blocks.map(read).join("")).join("\n");
}

type MathEditorLines = readonly { readonly blocks: readonly Block[] }[];
