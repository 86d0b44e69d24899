import type { MathEditor } from "../editor-view/editor/MathEditor.tsx";
import type {
  CursorRoute,
  EditorModel,
  PageSettings,
  TheoremInfo,
} from "../model/records/types.ts";
import type { EditorUpdate } from "./sessionTypes.ts";
import type { Party, RemoteCursor, SelectionRoutes } from "./types.ts";

/** What a session needs of the editor. */
export type ColEditor = Pick<
  MathEditor,
  | "colIncrementUpdate"
  | "getModel"
  | "getSafeExtendedSelected"
  | "getSafeSelected"
  | "isColBusy"
  | "isHidden"
>;

type Route = CursorRoute | null | undefined;

/**
 * Collects what a tick changes and hands it to the editor in one update. A hidden tab gets nothing:
 * everything waits here until it shows again, and stands for the editor meanwhile.
 */
export class BufferedMathType {
  readonly #editor: ColEditor;
  #buffer: EditorUpdate = {};
  /** The buffered model with the buffered settings: the same record until either changes. */
  #shownModel: EditorModel | undefined;

  constructor(editor: ColEditor) {
    this.#editor = editor;
  }

  isColBusy = (): boolean => this.#editor.isColBusy();

  getModel(): EditorModel {
    this.#shownModel ??= this.#buildModel();
    return this.#shownModel ?? this.#editor.getModel();
  }

  getCursorSelected(): Route {
    const { selection } = this.#buffer;
    return selection ? selection.selected : this.#editor.getSafeSelected();
  }

  getExtendedSelected(): Route {
    const { selection } = this.#buffer;
    return selection ? selection.extendedSelected : this.#editor.getSafeExtendedSelected();
  }

  /** Without a selection the one that waits, or the editor's own, stays. */
  colIncrementUpdate(model: EditorModel, selection: SelectionRoutes | undefined): void {
    this.#change({ model, ...(selection && { selection }) });
  }

  setPageSettings = (pageSettings: PageSettings | undefined): void =>
    this.#change({ pageSettings });
  setTheoremInfo = (theoremInfo: TheoremInfo | undefined): void => this.#change({ theoremInfo });

  setRemoteCursors(otherParties: readonly Party[], cursors: readonly RemoteCursor[]): void {
    const moved = new Set(cursors.map(({ siteId }) => siteId));
    const waiting = this.#buffer.remoteCursors?.cursors ?? [];
    const others = waiting.filter(({ siteId }) => !moved.has(siteId));
    this.#change({ remoteCursors: { otherParties, cursors: [...cursors, ...others] } });
  }

  flush(): void {
    if (Object.keys(this.#buffer).length === 0 || this.#editor.isHidden()) return;
    const { remoteCursors, selection, ...rest } = this.#buffer;
    this.#editor.colIncrementUpdate({
      ...rest,
      selection: selection?.selected
        ? {
            selected: selection.selected,
            extendedSelected: selection.extendedSelected ?? undefined,
          }
        : undefined,
      remoteCursors: remoteCursors && {
        otherParties: remoteCursors.otherParties,
        cursors: remoteCursors.cursors.flatMap(({ extendedSelected, selected, siteId }) =>
          selected ? { siteId, selected, extendedSelected: extendedSelected ?? undefined } : [],
        ),
      },
    });
    this.#buffer = {};
    this.#shownModel = undefined;
  }

  #change(update: EditorUpdate): void {
    this.#buffer = { ...this.#buffer, ...update };
    if (!("remoteCursors" in update)) this.#shownModel = undefined;
  }

  #buildModel(): EditorModel | undefined {
    const { model, pageSettings, theoremInfo } = this.#buffer;
    if (!pageSettings && !theoremInfo) return model;
    return {
      ...(model ?? this.#editor.getModel()),
      ...(pageSettings && { pageSettings }),
      ...(theoremInfo && { theoremInfo }),
    };
  }
}
