import type { CursorRoute } from "../../model/records/types.ts";
import type { ChangeMessage, CrdtMessage, TickResult } from "../types.ts";
import type { ColSession } from "./ColSession.ts";
import type { CrdtMerger } from "./CrdtMerger.ts";
import { logRootEditorChanges } from "./changeLogger.ts";
import type { PlacedDocument } from "./cursorReposition.ts";
import type { FollowedText } from "./followText.ts";
import type { LamportProvider } from "./LamportProvider.ts";
import type { MergedMessageIdStore } from "./MergedMessageIdStore.ts";
import type { PartyHandler } from "./PartyHandler.ts";
import { TickCommandsBuilder } from "./TickCommandsBuilder.ts";
import type { MergedDocument } from "./types.ts";

type Route = CursorRoute | null | undefined;

interface MergeHandlerParts {
  readonly mergedMessageIdStore: MergedMessageIdStore;
  readonly syncedMessageReader: { consume(): readonly CrdtMessage[] };
  readonly lamportProvider: LamportProvider;
  readonly crdtMerger: CrdtMerger;
  readonly colSession: ColSession;
  readonly partyHandler: PartyHandler;
  /** Brings along in the session what was written in text that the change has moved. */
  readonly followChange: (
    before: PlacedDocument,
    message: ChangeMessage,
  ) => FollowedText | undefined;
  /** Mends in the session what no single change has broken; nothing if there was nothing to do. */
  readonly repairAfterMerge: () => MergedDocument | undefined;
}

interface MergeRequest {
  readonly selected: Route;
  readonly extendedSelected: Route;
  /** Sites whose carets the editor must place again. */
  readonly cursorRepositionSiteIds?: Iterable<number> | undefined;
}

/** Merges the messages that have come in since the last tick. */
export class MergeHandler {
  readonly #parts: MergeHandlerParts;

  constructor(parts: MergeHandlerParts) {
    this.#parts = parts;
  }

  handle({ selected, extendedSelected, cursorRepositionSiteIds }: MergeRequest): TickResult {
    const { colSession, crdtMerger, partyHandler, repairAfterMerge } = this.#parts;
    const messages = this.#parts.syncedMessageReader.consume();
    const builder = new TickCommandsBuilder(
      colSession,
      { selected, extendedSelected },
      partyHandler.getSelfSiteId(),
    );
    // Every message brings the sender's caret; only the last one is where it is now.
    const lastOfSite = new Map(
      messages.filter((message) => !this.#isMerged(message)).map((each) => [each.siteId, each]),
    );
    const changes = messages.filter((message) => message.type === "crdt");
    for (const message of changes) this.#merge(message, builder);
    const repaired = changes.length > 0 ? repairAfterMerge() : undefined;
    if (repaired) builder.merge(repaired);
    for (const { siteId, cursor, extendedCursor } of lastOfSite.values()) {
      colSession.updateRemoteCursor(siteId, cursor, extendedCursor);
    }
    const others = colSession.getRemoteCursors(cursorRepositionSiteIds);
    const moved = colSession.getRemoteCursors(lastOfSite.keys());
    for (const { siteId, cursor, extendedCursor } of [...moved, ...others]) {
      builder.cursor({
        siteId,
        selected: crdtMerger.applyRemoteCursorChange(cursor),
        extendedSelected: crdtMerger.applyRemoteCursorChange(extendedCursor),
      });
    }
    return {
      commands: builder.build(),
      parties: partyHandler.getParties(),
      dataChanged: !!repaired,
    };
  }

  #isMerged(message: CrdtMessage): boolean {
    return message.type === "crdt" && this.#parts.mergedMessageIdStore.isExistedMessage(message);
  }

  #merge(message: ChangeMessage, builder: TickCommandsBuilder): void {
    if (this.#isMerged(message)) {
      console.warn("crdt message is already existed");
      return;
    }
    const { colSession, crdtMerger, followChange, lamportProvider, mergedMessageIdStore } =
      this.#parts;
    const before = colSession.getDocument();
    logRootEditorChanges(message.operations);
    lamportProvider.receiveMessage(message.lamport);
    mergedMessageIdStore.add(message);
    let merged: MergedDocument;
    try {
      merged = crdtMerger.applyChange(message.operations);
    } catch (error) {
      // The service would give it to everybody again, and nobody could open the document any more.
      console.error("A change can't be merged: ", error);
      return;
    }
    colSession.update(merged);
    builder.merge(merged);
    const followed = followChange(before, message);
    if (followed) builder.moveCarets(before, followed);
  }
}
