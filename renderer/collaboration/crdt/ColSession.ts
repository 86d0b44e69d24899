import type {
  CursorRoute,
  EditorModel,
  PageSettings,
  TheoremInfo,
} from "../../model/records/types.ts";
import type { PlacedDocument } from "./cursorReposition.ts";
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
  #selected: Route;
  #extendedSelected: Route;
  readonly #remoteCursors = new Map<number, RemoteCursors>();

  constructor(editor: EditorModel, crdt: CrdtRoot | undefined) {
    this.#editor = editor;
    this.#crdt = crdt;
  }

  getEditor = (): EditorModel => this.#editor;
  getCrdt = (): CrdtRoot | undefined => this.#crdt;
  getDocument = (): PlacedDocument => ({ editor: this.#editor, crdt: this.#crdt });
  getPageSettings = (): PageSettings | undefined => this.#editor.pageSettings;
  getTheoremInfo = (): TheoremInfo | undefined => this.#editor.theoremInfo;
  getSelected = (): Route => this.#selected;
  getExtendedSelected = (): Route => this.#extendedSelected;

  isEditorChanged = (editor: EditorModel): boolean => editor !== this.#editor;
  isPageSettingsChanged = (value: PageSettings | undefined): boolean =>
    value !== this.#editor.pageSettings;
  isTheoremInfoChanged = (value: TheoremInfo | undefined): boolean =>
    value !== this.#editor.theoremInfo;
  isSelectedChanged = (selected: Route, extendedSelected: Route): boolean =>
    selected !== this.#selected || extendedSelected !== this.#extendedSelected;

  update({ editor, pageSettings, theoremInfo, crdtEditor }: MergedDocument): void {
    this.#crdt = crdtEditor;
    const before = this.#editor;
    this.#editor = withSettings(
      editor === "unchanged" ? before : editor,
      pageSettings === "unchanged" ? before.pageSettings : pageSettings,
      theoremInfo === "unchanged" ? before.theoremInfo : theoremInfo,
    );
  }

  /** An undo touches neither the page settings nor the theorems. */
  updateForUndoRedo(editor: EditorModel | Unchanged, crdt: CrdtRoot): void {
    this.#crdt = this.#crdt
      ? { ...crdt, pageSettings: this.#crdt.pageSettings, theoremInfo: this.#crdt.theoremInfo }
      : crdt;
    if (editor === "unchanged") return;
    this.#editor = withSettings(editor, this.#editor.pageSettings, this.#editor.theoremInfo);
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

/** Both are shared beside the document, so a merge of its text brings them as they were. */
function withSettings(
  editor: EditorModel,
  pageSettings: PageSettings | undefined,
  theoremInfo: TheoremInfo | undefined,
): EditorModel {
  const isSame = editor.pageSettings === pageSettings && editor.theoremInfo === theoremInfo;
  return isSame ? editor : { ...editor, pageSettings, theoremInfo };
}
