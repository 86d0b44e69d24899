import type { EditorModel } from "../model/records/types.ts";
import { ColSession } from "./crdt/ColSession.ts";
import { ColSessionSnapshot } from "./crdt/ColSessionSnapshot.ts";
import { CrdtChangeDs, type DetectedChange } from "./crdt/CrdtChangeDs.ts";
import type { CrdtCommon } from "./crdt/CrdtCommon.ts";
import { CrdtMerger } from "./crdt/CrdtMerger.ts";
import { siteOperationOfItem } from "./crdt/crdtIdentifiers.ts";
import { cursorReposition, type PlacedDocument } from "./crdt/cursorReposition.ts";
import { detectEdit } from "./crdt/detectEdit.ts";
import type { Followers } from "./crdt/followLines.ts";
import { findLostText, followText } from "./crdt/followText.ts";
import type { LostUnit } from "./crdt/lostText.ts";
import { repairMergedEditor } from "./crdt/repairMergedEditor.ts";
import type { RootOperations, SiteOperation } from "./crdt/types.ts";
import type { SelectionRoutes } from "./types.ts";

/** Changes that follow each other quickly are one step. */
const groupingTime = 1000;
const mostSteps = 100;
/** Undoing a step merges what others did since, at about 0.6 ms a change in a long document. */
const mostEvents = 1000;

export interface HistoryState extends PlacedDocument, SelectionRoutes {}

interface NewState extends PlacedDocument {
  /** The document before, if it was an undo. */
  readonly undone?: PlacedDocument | undefined;
}

interface RemoteChange {
  readonly operations: RootOperations;
  readonly followers: Followers | undefined;
}

/** Text that the user has moved, by its old places. */
interface OwnMove {
  readonly made: SiteOperation;
  readonly moved: readonly string[];
}

/** What happened after a state was kept, in a list that each state holds by its own end. */
interface HistoryEvent {
  readonly index: number;
  readonly happened?: RemoteChange | NewState | OwnMove | undefined;
  next?: HistoryEvent | undefined;
}

interface Step extends HistoryState {
  readonly since: HistoryEvent;
}

/**
 * Undo in a shared document takes back the user's own changes and leaves those of others. Each step
 * is the state before a change of the user. To undo it, the changes that others made since are
 * merged into that state, and the document becomes the result.
 */
export class ColHistory {
  readonly #common: CrdtCommon;
  /** An undo takes away what is the user's own, and what others wrote stays. */
  readonly #others: Followers;
  /** Where an undo has put what others wrote; it is still theirs. */
  readonly #carried = new Set<string>();
  #undoSteps: Step[] = [];
  #redoSteps: Step[] = [];
  #last: HistoryEvent = { index: 0 };
  #groupStart = Number.NEGATIVE_INFINITY;
  /** So many steps can't be undone for now. */
  #undoLimit = 0;

  constructor(common: CrdtCommon, siteId: number) {
    this.#common = common;
    this.#others = {
      isUnseen: () => false,
      isKept: (made, position) => made[1] !== siteId || this.#carried.has(String(position)),
      getLineId: ({ id }) => id,
      lost: [],
    };
  }

  /**
   * @param before the state that the user's change has ended
   * @param lost what the change took from its place
   */
  recordChange(before: HistoryState, lost: readonly LostUnit[]): void {
    this.#redoSteps = [];
    const now = performance.now();
    if (now - this.#groupStart >= groupingTime || this.#undoSteps.length <= this.#undoLimit) {
      this.#groupStart = now;
      this.#undoSteps = [...this.#undoSteps, { ...before, since: this.#last }].slice(-mostSteps);
      this.#undoLimit = Math.min(this.#undoLimit, this.#undoSteps.length - 1);
    }
    const moved = lost.flatMap(({ copy, position }) => (copy ? String(position) : []));
    if (moved.length > 0) this.#add({ made: this.#common.currentSiteOperationInfo, moved });
  }

  /** A change of another participant, and what it knew of the document. */
  recordRemoteChange(operations: RootOperations, followers?: Followers): void {
    this.#add({ operations, followers });
  }

  /** The document after a change that was nobody's own. */
  recordState(document: PlacedDocument): void {
    this.#add(document);
  }

  /** A diagram in full view is undone by itself. */
  limitUndoCurrent(): void {
    this.#undoLimit = this.#undoSteps.length;
    this.#groupStart = Number.NEGATIVE_INFINITY;
  }

  releaseLimitUndoCurrent(): void {
    this.#undoLimit = 0;
  }

  undo(current: HistoryState): DetectedChange | undefined {
    if (this.#undoSteps.length <= this.#undoLimit) return undefined;
    return this.#run(current, this.#undoSteps, this.#redoSteps);
  }

  redo(current: HistoryState): DetectedChange | undefined {
    return this.#run(current, this.#redoSteps, this.#undoSteps);
  }

  #run(current: HistoryState, from: Step[], to: Step[]): DetectedChange | undefined {
    const step = from.pop();
    this.#groupStart = Number.NEGATIVE_INFINITY;
    if (!step || this.#last.index - step.since.index > mostEvents) return undefined;
    to.push({ ...current, since: this.#last });
    const target = this.#keepText(current, this.#bringUpToDate(step));
    const move = (route: SelectionRoutes["selected"]) =>
      cursorReposition.reposition(route, step, target);
    const change = this.#detect(
      current,
      // Page settings and theorems aren't part of the history.
      {
        ...target.editor,
        pageSettings: current.editor.pageSettings,
        theoremInfo: current.editor.theoremInfo,
      },
      { selected: move(step.selected), extendedSelected: move(step.extendedSelected) },
    );
    if (!change) return undefined;
    const after = { editor: change.editor, crdt: change.crdtEditor };
    for (const { copy, position } of findLostText(current, after)) {
      const isTheirs = this.#others.isKept(siteOperationOfItem(position), position);
      if (copy && isTheirs) this.#carried.add(String(copy.position));
    }
    // What was brought back has new places, by which others name it from now on.
    this.#add({ ...after, undone: current });
    return change;
  }

  /** What others wrote in something that the undone change had brought. */
  #keepText(current: PlacedDocument, target: PlacedDocument): PlacedDocument {
    const followed = followText(current, target, this.#others);
    return followed ? this.#edit(target, followed.editor) : target;
  }

  #edit(document: PlacedDocument, next: EditorModel): PlacedDocument {
    const change = detectEdit(document, next, this.#common);
    return change ? { editor: change.editor, crdt: change.crdtEditor } : document;
  }

  #add(happened: RemoteChange | NewState | OwnMove): void {
    // Of several undos in a row only the last one's places can be named by others.
    if (isDocument(happened) && isDocument(this.#last.happened)) {
      const { undone = happened.undone } = this.#last.happened;
      Object.assign(this.#last, { happened: { ...happened, undone } });
      return;
    }
    const event = { index: this.#last.index + 1, happened };
    this.#last.next = event;
    this.#last = event;
  }

  #bringUpToDate(step: Step): PlacedDocument {
    let state: PlacedDocument = step;
    const moves = new Map<string, SiteOperation>();
    for (let event = step.since.next; event; event = event.next) {
      const { happened } = event;
      if (isDocument(happened)) {
        if (happened.undone) state = this.#keepText(happened.undone, state);
        const placed = this.#detect(happened, state.editor, {});
        if (placed) state = { editor: state.editor, crdt: placed.crdtEditor };
        else state = happened;
      } else if (happened && "moved" in happened) {
        for (const position of happened.moved) moves.set(position, happened.made);
      } else if (happened) state = this.#merge(state, happened, moves);
    }
    return state;
  }

  #merge(
    state: PlacedDocument,
    { operations, followers }: RemoteChange,
    moves: ReadonlyMap<string, SiteOperation>,
  ): PlacedDocument {
    const session = new ColSession(state.editor, state.crdt);
    session.update(new CrdtMerger(session, this.#common).applyChange(operations));
    const merged = session.getDocument();
    const followed =
      followers &&
      followText(state, merged, {
        ...followers,
        // Whoever knew that it had gone from there didn't mean it.
        isKept: (made, position) => {
          const move = moves.get(String(position));
          return followers.isKept(made, position) || (!!move && !followers.isUnseen(move));
        },
      });
    const complete = followed ? this.#edit(merged, followed.editor) : merged;
    return this.#edit(complete, repairMergedEditor(complete));
  }

  #detect(
    { crdt, editor }: PlacedDocument,
    next: EditorModel,
    { extendedSelected, selected }: SelectionRoutes,
  ): DetectedChange | undefined {
    const snapshot = new ColSessionSnapshot(editor, crdt, undefined, undefined);
    const detector = new CrdtChangeDs(snapshot, this.#common, { undoRedo: true });
    return detector.detect(next, selected, extendedSelected, "ignore-unimmutable");
  }
}

function isDocument(happened: HistoryEvent["happened"]): happened is NewState {
  return !!happened && "crdt" in happened;
}
