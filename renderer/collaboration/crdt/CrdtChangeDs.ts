import type { CursorRoute, EditorModel } from "../../model/types.ts";
import type { DocumentState } from "./ColSession.ts";
import type { CrdtCommon } from "./CrdtCommon.ts";
import type { CrdtCursor, CrdtRoot, RootOperations } from "./types.ts";

type Route = CursorRoute | null | undefined;

export interface CrdtEnvironment {
  /** A caret that can't be converted is an error while developing and a caret elsewhere else. */
  readonly inProd: boolean;
}

/** The same record for all detectors: insertions of an undo are marked. */
export interface DetectionContext {
  readonly undoRedo: boolean;
}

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
  constructor(
    _state: DocumentState,
    _common: CrdtCommon,
    _environment: CrdtEnvironment,
    _context: DetectionContext,
  ) {}

  /** "ignore-unimmutable" leaves out page settings and theorems. */
  detect(
    _editor: EditorModel,
    _selected: Route,
    _extendedSelected: Route,
    _mode?: "ignore-unimmutable",
  ): DetectedChange | undefined {
    throw new Error("not built yet");
  }

  /** Only when the selection differs from the state's. */
  detectCursor(
    _selected: Route,
    _extendedSelected: Route,
  ): { cursor: CrdtCursor | undefined; extendedCursor: CrdtCursor | undefined } | undefined {
    throw new Error("not built yet");
  }
}
