import type { CursorRoute } from "../../model/types.ts";
import type { ColSession } from "./ColSession.ts";
import type { CrdtEnvironment } from "./CrdtChangeDs.ts";
import type { CrdtCommon } from "./CrdtCommon.ts";
import type { CrdtCursor, MergedDocument, RootOperations } from "./types.ts";

type StoredCursor = CrdtCursor | null | undefined;

/** Applies changes of others to the session's document. It stores nothing. */
export class CrdtMerger {
  constructor(_session: ColSession, _common: CrdtCommon, _environment: CrdtEnvironment) {}

  applyChange(_operations: RootOperations): MergedDocument {
    throw new Error("not built yet");
  }

  /** Where a participant's caret stands in the session's document now. */
  applyRemoteCursorChange(_cursor: StoredCursor): CursorRoute | undefined {
    throw new Error("not built yet");
  }
}
