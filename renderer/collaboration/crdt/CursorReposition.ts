import type { CursorRoute } from "../../model/types.ts";
import type { CrdtEnvironment } from "./CrdtChangeDs.ts";
import type { CrdtCursor, CrdtRoot } from "./types.ts";

type Route = CursorRoute | null | undefined;

/** Carries a selection from one state of the document to another, together with its text. */
export class CursorReposition {
  constructor(_environment: CrdtEnvironment) {}

  getCursorCrdt(_route: Route, _crdt: CrdtRoot): CrdtCursor | undefined {
    throw new Error("not built yet");
  }

  toCursorSelected(
    _cursor: CrdtCursor | null | undefined,
    _crdt: CrdtRoot,
  ): CursorRoute | undefined {
    throw new Error("not built yet");
  }

  reposition(_route: Route, _before: CrdtRoot, _after: CrdtRoot): CursorRoute | undefined {
    throw new Error("not built yet");
  }
}
