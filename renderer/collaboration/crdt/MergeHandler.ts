import type { CursorRoute } from "../../model/types.ts";
import type { CrdtMessage, TickResult } from "../types.ts";
import type { ColSession } from "./ColSession.ts";
import type { CrdtMerger } from "./CrdtMerger.ts";
import type { CursorReposition } from "./CursorReposition.ts";
import type { LamportProvider } from "./LamportProvider.ts";
import type { MergedMessageIdStore } from "./MergedMessageIdStore.ts";
import type { PartyHandler } from "./PartyHandler.ts";
import type { CrdtRoot, MergedDocument } from "./types.ts";

type Route = CursorRoute | null | undefined;

interface MergeHandlerParts {
  readonly mergedMessageIdStore: MergedMessageIdStore;
  readonly syncedMessageReader: { consume(): readonly CrdtMessage[] };
  readonly lamportProvider: LamportProvider;
  readonly cursorReposition: CursorReposition;
  readonly crdtMerger: CrdtMerger;
  readonly colSession: ColSession;
  readonly partyHandler: PartyHandler;
  readonly repairAfterMerge: RepairAfterMerge;
}

/** Mends what no single change has broken, such as an editor whose lines were all deleted. */
export type RepairAfterMerge = (
  before: CrdtRoot,
  selected: Route,
  extendedSelected: Route,
) => MergedDocument | undefined;

/** Merges the messages that have come in since the last tick. */
export class MergeHandler {
  constructor(_parts: MergeHandlerParts) {}

  handle(_request: {
    readonly selected: Route;
    readonly extendedSelected: Route;
    /** Sites whose carets the editor must place again. */
    readonly cursorRepositionSiteIds?: Iterable<number> | undefined;
  }): TickResult {
    throw new Error("not built yet");
  }
}
