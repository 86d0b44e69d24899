// A mounted editor for tests, with the handlers of this floor and two small composites.
import { Component, type ReactNode } from "react";
import { createRoot } from "react-dom/client";
import type { FullCursorInformation } from "../editor-view/caretTypes.ts";
import { EditArea } from "../editor-view/EditArea.tsx";
import type { MathEditorProps } from "../editor-view/editorProps.ts";
import { registerEditorHandlers } from "../editor-view/handlers.ts";
import { MathEditor } from "../editor-view/MathEditor.tsx";
import type { CompositeViewProps, MoveDirection, ViewElement } from "../editor-view/types.ts";
import { immutableUpdate } from "../model/immutableUpdate.ts";
import { modelFactory } from "../model/modelFactory.ts";
import type { Block, CompositeBlock, EditorModel, LineModel } from "../model/types.ts";
import { symbolRegistry } from "../symbols/symbolRegistry.ts";
import type { SymbolDefinition } from "../symbols/types.ts";
import { batchedUpdates } from "../ui/batchedUpdates.ts";
import { editorInputHandlers } from "./editorInputHandlers.ts";
import { leftMover, rightMover } from "./horizontalMovers.ts";
import { downMover, upMover } from "./verticalMovers.ts";

/** Shows its elements one above the other, or a table in rows. */
class PlainCompositeView extends Component<CompositeViewProps> {
  getModel = () => this.props.data;

  /**
   * React calls this with the element on mount and with null on unmount. Only the mount is acted
   * on: it links the element back to this component, so that code which starts from a DOM element
   * can reach the component, as `moveCaret` does for the edit area it moves to.
   */
  private readonly setElement = (element: ViewElement | null) => {
    if (element) element.componentInstance = this;
  };

  /**
   * Each element gets its own edit area, and what happens in one goes up through this composite. A
   * change is passed on as the whole composite with `elements.<key>` set to the new editor, and a
   * selection is wrapped with the key, so that the parent receives a route which starts here.
   */
  override render(): ReactNode {
    const { data, onDataChanged, onSelectedChanged, selected } = this.props;
    const isTable = data.text === "\\table";
    // Only `table` gives a block this field. A fraction has none and falls back to one column,
    // which puts its elements one above the other.
    const { column } = data as { column?: number };
    return (
      <compositeblock
        ref={this.setElement}
        className={isTable ? "role-tabular" : "fraction"}
        style={{
          display: "inline-grid",
          gridTemplateColumns: `repeat(${column ?? 1}, auto)`,
          justifyItems: isTable ? "stretch" : "center",
          gap: isTable ? 8 : 2,
          padding: "0 3px",
          verticalAlign: "middle",
        }}
      >
        {Object.entries(data.elements).map(([key, editor]) => (
          <EditArea
            key={key}
            keyName={key}
            data={editor as EditorModel}
            selected={selected?.key === key ? selected.selected : undefined}
            onDataChanged={(changed, info) =>
              onDataChanged(immutableUpdate.set(data, `elements.${key}`, changed), info)
            }
            onSelectedChanged={(route, info) => onSelectedChanged({ key, selected: route }, info)}
          />
        ))}
      </compositeblock>
    );
  }
}

/**
 * The meta has no elements of its own; the composites built below bring theirs.
 */
export const define = (text: string): SymbolDefinition => ({
  getSymbolInfo: () => ({ names: [text] }),
  getModelMeta: () => ({ text, elements: {} }),
  getViewComponent: () => PlainCompositeView,
});

function composite(text: string, elements: Record<string, string>, fields = {}): CompositeBlock {
  const editors = Object.entries(elements).map(([key, content]): [string, EditorModel] => [
    key,
    modelFactory.createEditorWith(content),
  ]);
  // The elements come last, so that neither the created composite nor `fields` can replace the
  // editors built above.
  return {
    ...modelFactory.createComposite(text),
    ...fields,
    elements: Object.fromEntries(editors),
  };
}

export const fraction = (value: string, sub1: string): Block =>
  composite("\\frac", { value, sub1 });
/**
 * Cells must be listed row by row: the view fills its grid in the order of the entries and reads
 * only `column`. With 2 columns, the third entry starts the second row.
 */
export const table = (cells: Record<string, string>, row: number, column: number): Block =>
  composite("\\table", cells, { row, column });

/** A text, or texts among blocks. */
export function line(...parts: (string | Block)[]): LineModel {
  // Order is kept and nothing is merged here: `line("a", fraction("1", "2"), "b")` hands over
  // three blocks.
  const blocks = parts.map((part) =>
    typeof part === "string" ? modelFactory.createTextBlock(part) : part,
  );
  return modelFactory.createLineFromBlocks(blocks);
}

const movers = { up: upMover, down: downMover, left: leftMover, right: rightMover };

/** Moves the caret as the arrow keys do; false when it stays where it is. */
export async function moveCaret(
  editor: MathEditor,
  direction: MoveDirection,
  extend = false,
): Promise<boolean> {
  // The cast is not checked, so the editor needs a caret before this is called.
  const caret = editor.getContainerModel().cursorPos as FullCursorInformation;
  const target = movers[direction].move(caret, editor.getDocZoomContainer());
  // No target, or one of another kind, counts as no move, and the selection stays untouched.
  if (target?.type !== "cursor-position") return false;
  const area = (target.editor as ViewElement<EditArea>).componentInstance;
  batchedUpdates.in(() => area?.select(target, extend));
  // Waits for pending updates, so that a following call starts from the caret that this one has
  // set.
  await editor.rootBatchUpdater.waitFree();
  return true;
}

/**
 * Shared by all mounts in a test file, so at most one fixture editor is on the page. It starts as
 * an empty function because the first mount calls it too.
 */
let unmountLast = () => {};

/**
 * `props` are spread behind `model` and `primary`, so a caller who passes either overrides what is
 * set here, `lines` included.
 */
export async function mountEditor(
  lines: readonly LineModel[],
  { width = 300, ...props }: MathEditorProps & { width?: number } = {},
): Promise<MathEditor> {
  unmountLast();
  registerEditorHandlers(editorInputHandlers);
  symbolRegistry.initAll([define("\\frac"), define("\\table")]);
  const host = document.body.appendChild(document.createElement("div"));
  // The host grows with the zoom, which leaves the content the same room in its own units: a width
  // of 300 at 150 percent gives 300 * 1.5 = 450px. The padding isn't scaled.
  const zoom = (props.docZoomPercentage ?? 100) / 100;
  host.style.cssText = `width: ${width * zoom}px; padding: 20px; font: 16px/1.4 "DejaVu Sans Mono"`;
  const root = createRoot(host);
  // React takes its tree down first, while the host is still in the document.
  unmountLast = () => {
    root.unmount();
    host.remove();
  };
  let editor: MathEditor | null = null;
  batchedUpdates.in(() =>
    root.render(
      <MathEditor
        ref={(instance) => {
          // React passes null when the editor unmounts; the instance found before is then kept.
          editor = instance ?? editor;
        }}
        model={modelFactory.createEditorWith(lines)}
        primary
        {...props}
      />,
    ),
  );
  // TypeScript doesn't see the assignment in the ref callback, hence the double cast. The ref must
  // be set by the time `batchedUpdates.in` returns; with null, the next line would throw.
  const mounted = editor as unknown as MathEditor;
  await mounted.rootBatchUpdater.waitFree();
  return mounted;
}
