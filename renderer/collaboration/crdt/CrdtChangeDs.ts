import type { CursorRoute, EditorModel } from "../../model/records/types.ts";
import type { DocumentState } from "./ColSession.ts";
import { type CrdtCommon, defaultSiteOperation } from "./CrdtCommon.ts";
import { cursorReposition } from "./cursorReposition.ts";
import { rootEditorDs, settingsDs } from "./documentDs.ts";
import type { Change, DsContext, StructureDs } from "./StructureDs.ts";
import type { CrdtCursor, CrdtRoot, MapNode, RootOperations } from "./types.ts";

type Route = CursorRoute | null | undefined;

/** The same record for all detections: insertions of an undo are marked. */
export type DetectionContext = Omit<DsContext, "common">;

/** A change of the editor since the state that it is compared with. */
export interface DetectedChange {
  /** All parts are absent if only what isn't shared has changed. */
  readonly ops: RootOperations;
  readonly cursor: Route;
  readonly crdtCursor: CrdtCursor | undefined;
  readonly extendedCursor: Route;
  readonly extendedCrdtCursor: CrdtCursor | undefined;
  readonly editor: EditorModel;
  readonly crdtEditor: CrdtRoot;
}

/** Finds what was changed in the editor. It stores nothing: the caller updates the session. */
export class CrdtChangeDs {
  readonly #state: DocumentState;
  readonly #common: CrdtCommon;
  readonly #context: DetectionContext;

  constructor(state: DocumentState, common: CrdtCommon, context: DetectionContext) {
    this.#state = state;
    this.#common = common;
    this.#context = context;
  }

  /** "ignore-unimmutable" leaves out page settings and theorems. */
  detect(
    editor: EditorModel,
    selected: Route,
    extendedSelected: Route,
    mode?: "ignore-unimmutable",
  ): DetectedChange | undefined {
    const state = this.#state;
    const areSettingsChanged =
      mode !== "ignore-unimmutable" &&
      (state.isPageSettingsChanged(editor.pageSettings) ||
        state.isTheoremInfoChanged(editor.theoremInfo));
    if (!state.isEditorChanged(editor) && !areSettingsChanged) return undefined;

    const crdt = state.getCrdt() ?? {};
    const root = this.#detectPart(rootEditorDs, state.getEditor(), editor, crdt.editor);
    const unchanged = { crdt: undefined, op: undefined };
    const settings = areSettingsChanged
      ? this.#detectPart(
          settingsDs,
          state.getPageSettings(),
          editor.pageSettings,
          crdt.pageSettings,
        )
      : unchanged;
    const theorems = areSettingsChanged
      ? this.#detectPart(settingsDs, state.getTheoremInfo(), editor.theoremInfo, crdt.theoremInfo)
      : unchanged;
    const crdtEditor = {
      editor: root.crdt,
      pageSettings: settings.crdt ?? crdt.pageSettings,
      theoremInfo: theorems.crdt ?? crdt.theoremInfo,
    };
    const document = { editor, crdt: crdtEditor };
    return {
      ops: { editor: root.op, pageSettings: settings.op, theoremInfo: theorems.op },
      cursor: selected,
      crdtCursor: cursorReposition.getCursorCrdt(selected, document),
      extendedCursor: extendedSelected,
      extendedCrdtCursor: cursorReposition.getCursorCrdt(extendedSelected, document),
      editor,
      crdtEditor,
    };
  }

  /** Only when the selection differs from the state's. */
  detectCursor(
    selected: Route,
    extendedSelected: Route,
  ): { cursor: CrdtCursor | undefined; extendedCursor: CrdtCursor | undefined } | undefined {
    if (!selected || !this.#state.isSelectedChanged(selected, extendedSelected)) return undefined;
    const document = { editor: this.#state.getEditor(), crdt: this.#state.getCrdt() };
    return {
      cursor: cursorReposition.getCursorCrdt(selected, document),
      extendedCursor: cursorReposition.getCursorCrdt(extendedSelected, document),
    };
  }

  #detectPart(
    ds: StructureDs<"map">,
    data: Change["data"],
    next: Change["next"],
    crdt: MapNode | null | undefined,
  ): ReturnType<StructureDs<"map">> {
    const context: DsContext = { common: this.#common, ...this.#context };
    return ds({ data, next, crdt, parent: defaultSiteOperation }, context);
  }
}
