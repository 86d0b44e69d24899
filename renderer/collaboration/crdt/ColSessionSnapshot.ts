import type { CursorRoute, EditorModel } from "../../model/records/types.ts";
import type { DocumentState } from "./ColSession.ts";
import type { CrdtRoot } from "./types.ts";

type Route = CursorRoute | null | undefined;

/**
 * A document that isn't the session's, to detect a change against it: an undo is the difference
 * between two such states. Page settings and theorems don't take part.
 */
export class ColSessionSnapshot implements DocumentState {
  readonly #editor: EditorModel;
  readonly #crdt: CrdtRoot | undefined;
  readonly #selected: Route;
  readonly #extendedSelected: Route;

  constructor(
    editor: EditorModel,
    crdt: CrdtRoot | undefined,
    selected: Route,
    extendedSelected: Route,
  ) {
    this.#editor = editor;
    this.#crdt = crdt;
    this.#selected = selected;
    this.#extendedSelected = extendedSelected;
  }

  getEditor = () => this.#editor;
  getCrdt = () => this.#crdt;
  getPageSettings = () => this.#editor.pageSettings;
  getTheoremInfo = () => this.#editor.theoremInfo;
  isEditorChanged = (editor: EditorModel) => editor !== this.#editor;
  isPageSettingsChanged = () => false;
  isTheoremInfoChanged = () => false;
  isSelectedChanged = (selected: Route, extendedSelected: Route) =>
    selected !== this.#selected || extendedSelected !== this.#extendedSelected;
}
