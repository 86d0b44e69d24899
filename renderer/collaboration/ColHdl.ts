import type { EditorModel } from "../model/records/types.ts";
import { ColHistory, type HistoryState } from "./ColHistory.ts";
import type { CrdtLogHdl } from "./CrdtLogHdl.ts";
import { ColSession } from "./crdt/ColSession.ts";
import { CrdtChangeDs, type DetectedChange } from "./crdt/CrdtChangeDs.ts";
import { CrdtCommon } from "./crdt/CrdtCommon.ts";
import { CrdtMerger } from "./crdt/CrdtMerger.ts";
import type { PlacedDocument } from "./crdt/cursorReposition.ts";
import { detectEdit } from "./crdt/detectEdit.ts";
import { detectRepair } from "./crdt/detectRepair.ts";
import type { Followers } from "./crdt/followLines.ts";
import { type FollowedText, findBroughtText, findLostText, followText } from "./crdt/followText.ts";
import { LamportProvider } from "./crdt/LamportProvider.ts";
import type { LostUnit } from "./crdt/lostText.ts";
import { MergedMessageIdStore } from "./crdt/MergedMessageIdStore.ts";
import { MergeHandler } from "./crdt/MergeHandler.ts";
import type { PartyHandler } from "./crdt/PartyHandler.ts";
import { rootOf } from "./crdt/placedEditor.ts";
import { readOperations } from "./crdt/readOperations.ts";
import { SeenChanges } from "./crdt/SeenChanges.ts";
import type { MergedDocument, RootOperations } from "./crdt/types.ts";
import { withoutVainDeletions } from "./crdt/vainDeletions.ts";
import { SharedPictures } from "./SharedPictures.ts";
import { SharedSources } from "./SharedSources.ts";
import type { TickHandler, TickRequest } from "./sessionTypes.ts";
import type {
  ChangeMessage,
  ColCommand,
  ColDataState,
  CrdtMessage,
  MessageId,
  SelectionRoutes,
  TickResult,
} from "./types.ts";

interface ColHdlParts {
  readonly siteId: number;
  /** Where the server lets this site's clock start. */
  readonly lamport: number;
  readonly colDataState: ColDataState;
  readonly partyHandler: PartyHandler;
  readonly syncedMessageReader: { consume(): readonly CrdtMessage[] };
  readonly syncedMessageWriter: { write(message: CrdtMessage): void };
  readonly crdtLogHdl: CrdtLogHdl;
}

/** An id may arrive a moment after the server has named it. */
const validateWait = 500;
const validateTries = 5;

/**
 * One exchange between the editor and the session: what was written in the editor since the last
 * tick goes out, what others sent comes in.
 */
export class ColHdl implements TickHandler {
  readonly #parts: ColHdlParts;
  readonly #clock: LamportProvider;
  readonly #common: CrdtCommon;
  readonly #session: ColSession;
  readonly #changeDs: CrdtChangeDs;
  readonly #mergeHandler: MergeHandler;
  readonly #history: ColHistory;
  readonly #mergedIds = new MergedMessageIdStore();
  readonly #seenChanges: SeenChanges;
  readonly #pictures = new SharedPictures();
  readonly #sources: SharedSources;
  /** Where the user's carets stand in the session's document. */
  #selection: SelectionRoutes = {};

  constructor(parts: ColHdlParts) {
    this.#parts = parts;
    const { colDataState, partyHandler, siteId } = parts;
    this.#clock = new LamportProvider(parts.lamport);
    const common = new CrdtCommon(this.#clock, siteId);
    this.#common = common;
    this.#session = new ColSession(colDataState.model, colDataState.crdt);
    this.#changeDs = new CrdtChangeDs(this.#session, common, { undoRedo: false, isTyped: true });
    this.#history = new ColHistory(common, siteId);
    this.#seenChanges = new SeenChanges(siteId, colDataState.messageIds);
    this.#pictures.notice(colDataState.model);
    this.#sources = new SharedSources(siteId, colDataState.model);
    this.#mergedIds.addIdentifiers(colDataState.messageIds);
    this.#mergedIds.startCleanSchedule();
    this.#mergeHandler = new MergeHandler({
      mergedMessageIdStore: this.#mergedIds,
      syncedMessageReader: parts.syncedMessageReader,
      lamportProvider: this.#clock,
      crdtMerger: new CrdtMerger(this.#session, common, this.#sources.keepLate),
      colSession: this.#session,
      partyHandler,
      followChange: (before, message) => this.#follow(before, message),
      repairAfterMerge: () => this.#repair(),
    });
  }

  handleTick(request: TickRequest): TickResult {
    // What was written last is a change of its own, also when an undo follows it.
    const isChanged = this.#handleChanges(request);
    const isRepaired = this.#session.getEditor() !== request.model;
    this.#selection = request;
    const result =
      request.requestType === "normal"
        ? this.#mergeHandler.handle({
            ...request,
            selected: request.selected,
            extendedSelected: request.extendedSelected,
          })
        : this.#handleUndoRedo(request.requestType);
    const commands = this.#complete(result.commands, isRepaired);
    this.#selection = findSelection(commands) ?? this.#selection;
    const dataChanged =
      isChanged || result.dataChanged || commands.some((command) => command.type === "set-model");
    if (dataChanged) this.#parts.crdtLogHdl.notifyModelChange(() => this.#session.getCrdt());
    return { ...result, commands, dataChanged };
  }

  limitUndoCurrent = (): void => this.#history.limitUndoCurrent();
  releaseLimitUndoCurrent = (): void => this.#history.releaseLimitUndoCurrent();

  /** The document with at least these changes in it; the ids that don't come are given instead. */
  async validateAndGetDocDCrdt(
    ids: readonly MessageId[],
  ): Promise<ColDataState | { readonly missingIds: readonly MessageId[] }> {
    for (let tries = 0; ; tries++) {
      const missing = this.#mergedIds.anyMissingMatched(ids);
      if (!missing) return this.getColDataState();
      if (tries === validateTries) return missing;
      await new Promise((resolve) => setTimeout(resolve, validateWait));
    }
  }

  getColDataState(): ColDataState {
    return {
      type: "in-sync",
      crdt: this.#session.getCrdt(),
      model: this.#session.getEditor(),
      messageIds: this.#mergedIds.getBatchIdentifiers(),
      dataOwner: { rd: crypto.randomUUID(), siteId: this.#parts.siteId },
    };
  }

  /** The session's latest state, for a log line about its failure. */
  gatherLastCrdtInfoToLog = (): object => ({
    siteId: this.#parts.siteId,
    lamport: this.#clock.get(),
    crdt: this.#session.getCrdt(),
    lastMessages: this.#mergedIds.getLastMessages(),
  });

  cleanResources(): void {
    this.#mergedIds.stopCleanSchedule();
  }

  /** Sends what the user did since the last tick; true when the document changed. */
  #handleChanges({ extendedSelected, model, selected }: TickRequest): boolean {
    const before = this.#getHistoryState();
    const change = this.#changeDs.detect(model, selected, extendedSelected);
    if (!change) {
      const cursors = this.#changeDs.detectCursor(selected, extendedSelected);
      this.#session.updateSelected(selected, extendedSelected);
      if (cursors) {
        const { siteId } = this.#parts;
        this.#parts.syncedMessageWriter.write({ type: "cursor-crdt", siteId, ...cursors });
      }
      return false;
    }
    this.#session.update({
      editor: change.editor,
      crdtEditor: change.crdtEditor,
      pageSettings: model.pageSettings,
      theoremInfo: model.theoremInfo,
    });
    this.#session.updateSelected(selected, extendedSelected);
    const lost = findLostText(before, { editor: change.editor, crdt: change.crdtEditor });
    if (change.ops.editor) this.#history.recordChange(before, lost);
    return this.#sendChange(change, before, lost);
  }

  #handleUndoRedo(type: "undo" | "redo"): TickResult {
    const { partyHandler } = this.#parts;
    const before = this.#getHistoryState();
    const change = this.#history[type](before);
    if (!change) {
      return { commands: [], parties: partyHandler.getParties(), dataChanged: false };
    }
    this.#session.updateForUndoRedo(change.editor, change.crdtEditor);
    this.#session.updateSelected(change.cursor, undefined);
    this.#sendChange(change, before);
    const selection = { selected: change.cursor, extendedSelected: null };
    return {
      commands: [{ type: "set-model", model: this.#session.getEditor(), selection }],
      parties: partyHandler.getParties(),
      dataChanged: true,
    };
  }

  /** @param lost what the change took from its place */
  #sendChange(
    change: DetectedChange,
    before: PlacedDocument,
    lost: readonly LostUnit[] = findLostText(before, {
      editor: change.editor,
      crdt: change.crdtEditor,
    }),
  ): boolean {
    const { crdtCursor, extendedCrdtCursor, ops } = change;
    if (!hasOperations(ops)) return false;
    const message = {
      type: "crdt",
      siteId: this.#parts.siteId,
      lamport: this.#clock.get(),
      operations: this.#takeLikeOthers(ops, before),
      cursor: crdtCursor,
      extendedCursor: extendedCrdtCursor,
      seen: this.#seenChanges.seen,
    } as const;
    this.#pictures.notice(message.operations);
    this.#sources.notice(message);
    // Should the server send it back, it is in the document already.
    this.#mergedIds.add(message);
    this.#seenChanges.add([message.siteId, message.lamport], lost);
    this.#clock.increase();
    this.#parts.syncedMessageWriter.write(message);
    return true;
  }

  /** What others repair is repaired here, too. Fails for what they would drop. */
  #takeLikeOthers(ops: RootOperations, before: PlacedDocument): RootOperations {
    const text = JSON.stringify(ops);
    const taken = readOperations(JSON.parse(text), this.#common.currentSiteOperationInfo);
    if (JSON.stringify(taken) === text) return ops;
    const session = new ColSession(before.editor, before.crdt);
    this.#session.update(new CrdtMerger(session, this.#common).applyChange(taken));
    return taken;
  }

  #getHistoryState = (): HistoryState => ({
    ...this.#session.getDocument(),
    selected: this.#selection.selected,
    extendedSelected: this.#selection.extendedSelected,
  });

  /** What was written here in text that a change of somebody else has moved goes along. */
  #follow(before: PlacedDocument, message: ChangeMessage) {
    const followers = this.#seenChanges.followersOf(message);
    this.#seenChanges.add([message.siteId, message.lamport]);
    const followed = this.#bringAlong(before, followers, message);
    const editor = this.#session.getEditor();
    this.#edit(this.#sources.takeOver(message, before.editor, editor, followers.isUnseen));
    return followed;
  }

  /** @param message that is to be remembered for an undo, with what it has really taken away */
  #bringAlong(
    before: PlacedDocument,
    followers: Followers,
    message?: ChangeMessage,
  ): FollowedText | undefined {
    const merged = this.#session.getDocument();
    const followed = followText(before, merged, followers);
    const change = followed && detectEdit(merged, followed.editor, this.#common);
    const after = change ? { editor: change.editor, crdt: change.crdtEditor } : merged;
    if (message) {
      const isFirst = this.#parts.siteId < message.siteId;
      const done = withoutVainDeletions(message.operations, followers, rootOf(after), isFirst);
      this.#history.recordRemoteChange(done, followers);
    }
    if (!change) return followed;
    this.#publish(change, findBroughtText(before, merged, after, followers));
    this.#history.recordState(this.#session.getDocument());
    return followed;
  }

  /** What takes its time: pictures are read, and the processor of citations is loaded. */
  #complete(commands: readonly ColCommand[], isRepaired: boolean): readonly ColCommand[] {
    const { others } = this.#parts.partyHandler.getParties();
    const isPresent = (siteId: number) => others.some((party) => party.siteId === siteId);
    const editor = this.#sources.restore(this.#session.getEditor(), isPresent);
    const isCompleted = this.#edit(this.#sources.renderLists(this.#pictures.embed(editor)));
    if (!isCompleted && !isRepaired) return commands;
    const isModel = (command: ColCommand) => command.type === "set-model";
    const model = this.#session.getEditor();
    return [
      ...commands.filter((command) => !isModel(command)),
      { ...commands.find(isModel), type: "set-model", model },
    ];
  }

  /** True if it differs from the session's document. */
  #edit(editor: EditorModel): boolean {
    const change = detectEdit(this.#session.getDocument(), editor, this.#common);
    if (!change) return false;
    this.#publish(change);
    this.#history.recordState(this.#session.getDocument());
    return true;
  }

  /** Whoever finds a part of the document empty mends it for all, and all of them alike. */
  #repair(): MergedDocument | undefined {
    const before = this.#session.getDocument();
    const repair = detectRepair(before, this.#common);
    if (!repair) return undefined;
    const merged = this.#publish(repair, []);
    // It is nobody's own, and others may write in what was added.
    this.#history.recordRemoteChange(repair.ops);
    // Of what stood there twice the user may have written in the copy that went.
    this.#bringAlong(before, this.#seenChanges.own);
    return merged;
  }

  /** A change of the document's text that the user hasn't made. */
  #publish(change: DetectedChange, lost?: readonly LostUnit[]): MergedDocument {
    const { editor, crdtEditor } = change;
    const merged = {
      editor,
      crdtEditor,
      pageSettings: "unchanged",
      theoremInfo: "unchanged",
    } as const;
    const before = this.#session.getDocument();
    this.#session.update(merged);
    this.#sendChange(change, before, lost);
    return merged;
  }
}

const findSelection = (commands: readonly ColCommand[]): SelectionRoutes | undefined =>
  commands.find((command) => command.type === "set-model")?.selection;

const hasOperations = ({ editor, pageSettings, theoremInfo }: RootOperations): boolean =>
  Boolean(editor ?? pageSettings ?? theoremInfo);
