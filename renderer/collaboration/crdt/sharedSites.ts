import type { CursorRoute, EditorModel } from "../../model/types.ts";
import type { ChangeMessage, CrdtMessage } from "../types.ts";
import { ColSession } from "./ColSession.ts";
import { CrdtChangeDs, type DetectedChange } from "./CrdtChangeDs.ts";
import { CrdtCommon } from "./CrdtCommon.ts";
import { CrdtMerger } from "./CrdtMerger.ts";
import { detectRepair } from "./detectRepair.ts";
import { LamportProvider } from "./LamportProvider.ts";
import { MergedMessageIdStore } from "./MergedMessageIdStore.ts";
import { MergeHandler } from "./MergeHandler.ts";
import { PartyHandler } from "./PartyHandler.ts";
import type { MergedDocument, RootOperations } from "./types.ts";

/** A participant as a session would run it, for tests: what it sends is handed to `send`. */
export class SharedSite {
  readonly siteId: number;
  editor: EditorModel;
  selected: CursorRoute | null | undefined;
  inbox: CrdtMessage[] = [];
  readonly session: ColSession;
  readonly #clock = new LamportProvider(1);
  readonly #common: CrdtCommon;
  readonly #store = new MergedMessageIdStore();
  readonly #handler: MergeHandler;
  readonly #send: (message: ChangeMessage) => void;

  constructor(siteId: number, document: EditorModel, send: (message: ChangeMessage) => void) {
    this.siteId = siteId;
    this.#send = send;
    this.editor = document;
    this.session = new ColSession(document, undefined);
    this.#common = new CrdtCommon(this.#clock, siteId);
    this.#handler = new MergeHandler({
      mergedMessageIdStore: this.#store,
      syncedMessageReader: { consume: () => this.inbox.splice(0) },
      lamportProvider: this.#clock,
      crdtMerger: new CrdtMerger(this.session, this.#common),
      colSession: this.session,
      partyHandler: new PartyHandler(siteId, [], () => {}),
      repairAfterMerge: () => this.#publish(detectRepair(this.session.getDocument(), this.#common)),
    });
  }

  /** Sends what was changed in `editor`, and merges what has come in. */
  tick(undoRedo = false): void {
    const detector = new CrdtChangeDs(this.session, this.#common, { undoRedo });
    this.#publish(detector.detect(this.editor, this.selected, undefined));
    for (const command of this.#handler.handle({
      selected: this.selected,
      extendedSelected: undefined,
    }).commands) {
      if (command.type === "set-model") {
        this.editor = command.model;
        if (command.selection) this.selected = command.selection.selected;
      } else if (command.type === "set-page-settings") {
        this.editor = { ...this.editor, pageSettings: command.pageSettings };
      }
    }
  }

  #publish(change: DetectedChange | undefined): MergedDocument | undefined {
    if (!change) return undefined;
    const { editor, crdtEditor, ops: operations } = change;
    const { pageSettings, theoremInfo } = editor;
    this.session.update({ editor, crdtEditor, pageSettings, theoremInfo });
    const merged = {
      editor,
      crdtEditor,
      pageSettings: "unchanged",
      theoremInfo: "unchanged",
    } as const;
    if (!hasOperations(operations)) return merged;
    const message = {
      type: "crdt",
      siteId: this.siteId,
      lamport: this.#clock.get(),
      operations,
    } as const;
    this.#store.add(message);
    this.#clock.increase();
    this.#send(JSON.parse(JSON.stringify(message)));
    return merged;
  }
}

const hasOperations = (operations: RootOperations): boolean =>
  Object.values(operations).some((operation) => operation);
