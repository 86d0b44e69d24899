// A whole editor on the page, as the application starts it, for tests.
import { Component } from "react";
import { createRoot } from "react-dom/client";
import { docCompositeDefinitions } from "../doc-composites/docCompositeDefinitions.ts";
import { docCompositeHandlers } from "../doc-composites/docCompositeHandlers.ts";
import { EditorContainerController } from "../editor-input/editorContainerController.ts";
import { editorInputHandlers } from "../editor-input/editorInputHandlers.ts";
import { EditArea } from "../editor-view/EditArea.tsx";
import type { MathEditorProps } from "../editor-view/editorProps.ts";
import { registerEditorHandlers } from "../editor-view/handlers.ts";
import { MathEditor } from "../editor-view/MathEditor.tsx";
import type { CompositeViewProps, ViewElement } from "../editor-view/types.ts";
import { mathCompositeDefinitions } from "../math-composites/mathCompositeDefinitions.ts";
import { modelFactory } from "../model/modelFactory.ts";
import { tableOps } from "../model/tableOps.ts";
import type {
  Block,
  CompositeBlock,
  CursorRoute,
  LineModel,
  TabularBlock,
} from "../model/types.ts";
import { symbolInputHandlers } from "../symbol-input/symbolInputHandlers.ts";
import { CustomSymbolComponent } from "../symbols/CustomSymbolComponent.ts";
import { symbolRegistry } from "../symbols/symbolRegistry.ts";
import { batchedUpdates } from "../ui/batchedUpdates.ts";
import { modalService } from "../ui/modalService.tsx";

/** The least of a diagram: its elements in a row. */
class CellsView extends Component<CompositeViewProps> {
  private readonly setElement = (element: ViewElement | null): void => {
    if (element) element.componentInstance = this;
  };

  getModel = (): CompositeBlock => this.props.data;

  override render() {
    const { data, selected, extendedSelected, onDataChanged, onSelectedChanged } = this.props;
    const gridTemplateColumns = `repeat(${(data as TabularBlock).column}, auto)`;
    return (
      <compositeblock
        ref={this.setElement}
        className="role-tabular"
        style={{ display: "inline-grid", gridTemplateColumns }}
      >
        {Object.entries(data.elements).map(([key, editor]) => (
          <EditArea
            key={key}
            keyName={key}
            data={editor ?? modelFactory.createEmptyEditor()}
            isTextMode
            style={{ border: "1px solid silver" }}
            selected={selected?.key === key ? selected.selected : undefined}
            extendedSelected={extendedSelected?.key === key ? extendedSelected.selected : undefined}
            onDataChanged={(changed, info) =>
              onDataChanged({ ...data, elements: { ...data.elements, [key]: changed } }, info)
            }
            onSelectedChanged={(route, info) => onSelectedChanged({ key, selected: route }, info)}
          />
        ))}
      </compositeblock>
    );
  }
}

class CellsSc extends CustomSymbolComponent {
  private readonly command: string;

  constructor(command: string) {
    super();
    this.command = command;
  }

  readonly isHeavy = true;
  getViewComponent = () => CellsView;
  getSymbolInfo = () =>
    this.fillSymbolInfo({ type: "composite" as const, names: [this.command], description: "" });
  override getModelMeta = () => ({
    text: this.command,
    elements: { "0_0": { onRemove: "not" as const }, "0_1": { onRemove: "not" as const } },
  });
}

symbolRegistry.initAll([
  ...mathCompositeDefinitions,
  ...docCompositeDefinitions,
  new CellsSc("\\diagram"),
]);

// Every change is an undo step of its own.
registerEditorHandlers({
  ...editorInputHandlers,
  ...symbolInputHandlers,
  ...docCompositeHandlers,
  editorContainerController: () => new EditorContainerController(0),
});

const DialogLayer = modalService.getModalDialogContainer();
let unmount = () => {};

export function unmountEditor(): void {
  unmount();
}

/** Beside the layer of its dialogs. The editor has the focus and its caret when this returns. */
export async function mountEditor(props: MathEditorProps): Promise<MathEditor> {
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
  const mounted = editor as unknown as MathEditor;
  await mounted.rootBatchUpdater.waitFree();
  return mounted;
}

/** Text in letters of one width, about twenty to a line. */
export const mountLines = (
  lines: readonly LineModel[],
  props: MathEditorProps = {},
): Promise<MathEditor> =>
  mountEditor({
    model: modelFactory.createEditorWith(lines),
    style: { width: 200 },
    rootEditorStyle: { fontFamily: "DejaVu Sans Mono", fontSize: 16 },
    ...props,
  });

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
