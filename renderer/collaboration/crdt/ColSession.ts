import type { CursorRoute, EditorModel, PageSettings, TheoremInfo } from "../../model/types.ts";
import type { CrdtCursor, CrdtRoot, MergedDocument, Unchanged } from "./types.ts";

type Route = CursorRoute | null | undefined;
type StoredCursor = CrdtCursor | null | undefined;

interface RemoteCursors {
  readonly siteId: number;
  readonly cursor: StoredCursor;
  readonly extendedCursor: StoredCursor;
}

/** What change detection compares the editor with. */
export interface DocumentState {
  getEditor(): EditorModel;
  getCrdt(): CrdtRoot | undefined;
  getPageSettings(): PageSettings | undefined;
  getTheoremInfo(): TheoremInfo | undefined;
  isEditorChanged(editor: EditorModel): boolean;
  isPageSettingsChanged(pageSettings: PageSettings | undefined): boolean;
  isTheoremInfoChanged(theoremInfo: TheoremInfo | undefined): boolean;
  isSelectedChanged(selected: Route, extendedSelected: Route): boolean;
}

/**
 * The document as the session last knew it: what was sent and merged so far. The editor may be
 * ahead of it by what was typed since the last tick.
 */
export class ColSession implements DocumentState {
  #editor: EditorModel;
  #crdt: CrdtRoot | undefined;
  // Both are shared beside the document: the copies on its root are what it was loaded with.
  #pageSettings: PageSettings | undefined;
  #theoremInfo: TheoremInfo | undefined;
  #selected: Route;
  #extendedSelected: Route;
  readonly #remoteCursors = new Map<number, RemoteCursors>();

  constructor(editor: EditorModel, crdt: CrdtRoot | undefined) {
    this.#editor = editor;
    this.#crdt = crdt;
    this.#pageSettings = editor.pageSettings;
    this.#theoremInfo = editor.theoremInfo;
  }

  getEditor = (): EditorModel => this.#editor;
  getCrdt = (): CrdtRoot | undefined => this.#crdt;
  getCrdtOrEmpty = (): CrdtRoot => this.#crdt ?? {};
  getPageSettings = (): PageSettings | undefined => this.#pageSettings;
  getTheoremInfo = (): TheoremInfo | undefined => this.#theoremInfo;
  getSelected = (): Route => this.#selected;
  getExtendedSelected = (): Route => this.#extendedSelected;

  isEditorChanged = (editor: EditorModel): boolean => editor !== this.#editor;
  isPageSettingsChanged = (value: PageSettings | undefined): boolean =>
    value !== this.#pageSettings;
  isTheoremInfoChanged = (value: TheoremInfo | undefined): boolean => value !== this.#theoremInfo;
  isSelectedChanged = (selected: Route, extendedSelected: Route): boolean =>
    selected !== this.#selected || extendedSelected !== this.#extendedSelected;

  update({ editor, pageSettings, theoremInfo, crdtEditor }: MergedDocument): void {
    this.#crdt = crdtEditor;
    if (editor !== "unchanged") this.#editor = editor;
    if (pageSettings !== "unchanged") this.#pageSettings = pageSettings;
    if (theoremInfo !== "unchanged") this.#theoremInfo = theoremInfo;
  }

  /** An undo touches neither the page settings nor the theorems. */
  updateForUndoRedo(editor: EditorModel | Unchanged, crdt: CrdtRoot): void {
    this.#crdt = this.#crdt
      ? { ...crdt, pageSettings: this.#crdt.pageSettings, theoremInfo: this.#crdt.theoremInfo }
      : crdt;
    if (editor !== "unchanged") this.#editor = editor;
  }

  updateSelected(selected: Route, extendedSelected: Route): void {
    this.#selected = selected;
    this.#extendedSelected = extendedSelected;
  }

  updateRemoteCursor(siteId: number, cursor: StoredCursor, extendedCursor: StoredCursor): void {
    this.#remoteCursors.set(siteId, { siteId, cursor, extendedCursor });
  }

  /** The last carets of these sites, as far as they are known. */
  getRemoteCursors(siteIds: Iterable<number> = []): RemoteCursors[] {
    const wanted = new Set(siteIds);
    return [...this.#remoteCursors.values()]
      .filter(({ siteId }) => wanted.has(siteId))
      .sort((a, b) => a.siteId - b.siteId);
  }
}
