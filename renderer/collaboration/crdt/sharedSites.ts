/*
 * Each tick compares the locally held `editor` with the session's document, publishes the
 * difference, and then lets the merge handler work through `inbox`. The handler can call back into
 * `#publish`, for text that follows a merged change and for repairs, so a tick may send several
 * messages. Local edits, followed text and repairs thus take one path: session first, then
 * bookkeeping, then clock and `send`. The merge handler, the merger and the change detectors share
 * one session and one clock, and `editor` catches up with the session through the returned
 * commands.
 */
import type { CursorRoute, EditorModel } from "../../model/records/types.ts";
import { readSyncMessage } from "../serverCommands.ts";
import type { ChangeMessage, ColCommand, CrdtMessage, MessageId } from "../types.ts";
import { ColSession } from "./ColSession.ts";
import { CrdtChangeDs, type DetectedChange } from "./CrdtChangeDs.ts";
import { CrdtCommon } from "./CrdtCommon.ts";
import { CrdtMerger } from "./CrdtMerger.ts";
import type { PlacedDocument } from "./cursorReposition.ts";
import { detectEdit } from "./detectEdit.ts";
import { detectRepair } from "./detectRepair.ts";
import { findBroughtText, findLostText, followText } from "./followText.ts";
import { LamportProvider } from "./LamportProvider.ts";
import type { LostUnit } from "./lostText.ts";
import { MergedMessageIdStore } from "./MergedMessageIdStore.ts";
import { MergeHandler } from "./MergeHandler.ts";
import { PartyHandler } from "./PartyHandler.ts";
import { SeenChanges } from "./SeenChanges.ts";
import type { MergedDocument, RootOperations } from "./types.ts";

/** A participant as a session would run it, for tests: what it sends is handed to `send`. */
export class SharedSite {
  readonly siteId: number;
  editor: EditorModel;
  selected: CursorRoute | null | undefined;
  inbox: CrdtMessage[] = [];
  readonly session: ColSession;
  readonly #clock: LamportProvider;
  readonly #common: CrdtCommon;
  readonly #store = new MergedMessageIdStore();
  readonly #seen: SeenChanges;
  readonly #handler: MergeHandler;
  readonly #send: (message: ChangeMessage) => void;

  /**
   * A fresh site starts at clock 1 with nothing seen; `join` passes the clock and message ids of
   * the site it copies from.
   */
  constructor(
    siteId: number,
    { editor, crdt }: PlacedDocument,
    send: (message: ChangeMessage) => void,
    lamport = 1,
    included: readonly MessageId[] = [],
  ) {
    this.siteId = siteId;
    this.#send = send;
    this.editor = editor;
    this.session = new ColSession(editor, crdt);
    this.#clock = new LamportProvider(lamport);
    this.#common = new CrdtCommon(this.#clock, siteId);
    this.#seen = new SeenChanges(siteId, included);
    this.#handler = new MergeHandler({
      mergedMessageIdStore: this.#store,
      syncedMessageReader: { consume: () => this.inbox.splice(0) },
      lamportProvider: this.#clock,
      crdtMerger: new CrdtMerger(this.session, this.#common),
      colSession: this.session,
      partyHandler: new PartyHandler(siteId, [], () => {}),
      // The followers are looked up before the incoming message is itself recorded as seen. If
      // text has to follow, the difference between the merged document and the followed one goes
      // out as a change of this site. Its lost text comes from `findBroughtText`, which also gets
      // the state before the merge; the default in `#publish` would compare just the states around
      // the follow-up.
      followChange: (before, message) => {
        const followers = this.#seen.followersOf(message);
        this.#seen.add([message.siteId, message.lamport]);
        const followed = followText(before, this.session.getDocument(), followers);
        if (!followed) return undefined;
        const merged = this.session.getDocument();
        const change = detectEdit(merged, followed.editor, this.#common);
        const after = change && { editor: change.editor, crdt: change.crdtEditor };
        this.#publish(change, after && findBroughtText(before, merged, after, followers));
        return followed;
      },
      // The empty list is not nullish, so `#publish` records no lost text for a repair instead of
      // searching for some.
      repairAfterMerge: () =>
        this.#publish(detectRepair(this.session.getDocument(), this.#common), []),
    });
  }

  /** Somebody who joins and gets the document from this site, which has all that was sent. */
  join(siteId: number): SharedSite {
    // The round trip through JSON gives the newcomer records of its own, so the two sessions share
    // no objects.
    const document: PlacedDocument = JSON.parse(JSON.stringify(this.session.getDocument()));
    const included = this.#store.getBatchIdentifiers();
    return new SharedSite(siteId, document, this.#send, this.#clock.get(), included);
  }

  /** Sends what was changed in `editor`, and merges what has come in. */
  tick(undoRedo = false): readonly ColCommand[] {
    // Detection has to come before merging: `editor` doesn't hold the incoming changes yet, and
    // compared with a session that does, it would look as if the user had taken them back.
    const detector = new CrdtChangeDs(this.session, this.#common, { undoRedo, isTyped: !undoRedo });
    this.#publish(detector.detect(this.editor, this.selected, undefined));
    const { commands } = this.#handler.handle({
      selected: this.selected,
      extendedSelected: undefined,
    });
    // Without this step the next tick would detect the merged changes as local edits in reverse.
    // The selection stays as it is when a command brings none.
    for (const command of commands) {
      if (command.type === "set-model") {
        this.editor = command.model;
        if (command.selection) this.selected = command.selection.selected;
      } else if (command.type === "set-page-settings") {
        this.editor = { ...this.editor, pageSettings: command.pageSettings };
      }
    }
    return commands;
  }

  #publish(
    change: DetectedChange | undefined,
    lost?: readonly LostUnit[],
  ): MergedDocument | undefined {
    if (!change) return undefined;
    const { editor, crdtEditor, ops: operations } = change;
    const { pageSettings, theoremInfo } = editor;
    // Taken before the update, because `findLostText` needs the document on both sides of the
    // change.
    const before = this.session.getDocument();
    this.session.update({ editor, crdtEditor, pageSettings, theoremInfo });
    const merged = {
      editor,
      crdtEditor,
      pageSettings: "unchanged",
      theoremInfo: "unchanged",
    } as const;
    // A change without operations still updates the session, but sends nothing and leaves the
    // clock where it is.
    if (!hasOperations(operations)) return merged;
    const message = {
      type: "crdt",
      siteId: this.siteId,
      lamport: this.#clock.get(),
      operations,
      cursor: change.crdtCursor,
      seen: this.#seen.seen,
    } as const;
    this.#store.add(message);
    this.#seen.add(
      [message.siteId, message.lamport],
      lost ?? findLostText(before, this.session.getDocument()),
    );
    // The message has already taken the current value, so the next one from this site gets a
    // different lamport and the pair of site and lamport stays unique.
    this.#clock.increase();
    this.#send(readSyncMessage(message, JSON.stringify(message)) as ChangeMessage);
    return merged;
  }
}

const hasOperations = (operations: RootOperations): boolean =>
  Object.values(operations).some((operation) => operation);

/** Two sites with the same document; a message waits until the other one ticks. */
export function connectTwo(document: EditorModel): [SharedSite, SharedSite] {
  // Site 1 reaches index 1, which is site 2, and site 2 reaches index 0. An id of 3 gives index
  // -1, where nobody receives the message. `sites` is read when something is sent, by which time
  // both exist.
  const send = (message: ChangeMessage) => sites[2 - message.siteId]?.inbox.push(message);
  const start = { editor: document, crdt: undefined };
  const sites: [SharedSite, SharedSite] = [
    new SharedSite(1, start, send),
    new SharedSite(2, start, send),
  ];
  return sites;
}
