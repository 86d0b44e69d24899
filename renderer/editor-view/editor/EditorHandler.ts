import type { MathTypeFuncs } from "../types.ts";
import type { MathEditorState } from "./editorProps.ts";
import type { MathEditor } from "./MathEditor.tsx";

/**
 * The base of the editor's handlers. Each holds one feature of its editor and keeps what it shows
 * in the editor's state. A deactivated handler ignores requests and renders nothing.
 */
export abstract class EditorHandler {
  protected readonly target: MathEditor;
  deactivated = false;
  /** Otherwise a read-only editor deactivates it. */
  readonly isForReaders: boolean = true;
  /** What the feature gives to blocks: its part of the table that each block's `getMtFuncs` answers. */
  readonly forBlocks?: Partial<MathTypeFuncs>;

  constructor(target: MathEditor) {
    this.target = target;
  }

  getState(): Readonly<MathEditorState> {
    return this.target.getEditState();
  }

  setState(state: Partial<MathEditorState>): void {
    this.target.applyState(state);
  }

  deactivateHandler(): void {
    this.deactivated = true;
  }

  /** The editor leaves the page: what runs by itself ends. */
  cleanUp(): void {}
}
