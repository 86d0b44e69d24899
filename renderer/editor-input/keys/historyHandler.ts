import type { HistoryEntry } from "../../editor-view/editor/handlers.ts";
import { routeCorrector } from "../../editor-view/editor/routeCorrector.ts";
import type { ChangeInfo } from "../../editor-view/types.ts";
import { modelSerializer } from "../../model/records/modelSerializer.ts";
import type { EditorModel, LineModel } from "../../model/records/types.ts";

const maximumEntries = 1000;
const droppedAtOnce = 100;

/**
 * The undo history: whole states of the editor, whose unchanged branches are shared. Edits that
 * follow each other quickly at one place are one step. Moves of the caret are not recorded; the state
 * just before a change is, in place of the last entry, so that undo also puts the caret back.
 */
export class HistoryHandler {
  private readonly groupingIntervalMs: number;
  private stack: HistoryEntry[] = [];
  /** Of the state that is shown. */
  private index = -1;
  /** When the open group began; none when the next push begins one. */
  private lastPushTime: number | undefined;
  /** Of the last push. */
  private role: ChangeInfo["undo"];
  /** The states with typed signs that became others in the next one. */
  private readonly typed = new WeakSet<HistoryEntry>();

  constructor(groupingIntervalMs = 1000) {
    this.groupingIntervalMs = groupingIntervalMs;
  }

  push(state: HistoryEntry, previousEntry?: HistoryEntry, role?: ChangeInfo["undo"]): void {
    const entry = { ...state, mainSelected: state.mainSelected ?? { lineIndex: 0, charIndex: 0 } };
    const isOwnStep = role === "own-step";
    // In one step with what is taken away, nothing could bring back what was typed just before. Who
    // types behind a removal is correcting.
    const isReplaced = previousEntry?.extendedMainSelected && !state.extendedMainSelected;
    const isCorrection = role === undefined && this.role !== "by-block";
    const isOther = role !== this.role && !isCorrection;
    if (isReplaced || isOther || this.hasMoved(previousEntry)) this.clearLastPushDate();
    this.role = role;
    if (isOwnStep || this.isGroupClosed()) this.open(entry, previousEntry, isOwnStep);
    else this.stack[this.stack.length - 1] = entry;
  }

  /** What the program has made of the signs in the shown state: who doesn't want it gets them back. */
  pushReplacement(entry: HistoryEntry): void {
    const typed = this.stack[this.index];
    if (typed) this.typed.add(typed);
    this.push(entry, typed, "own-step");
  }

  /** Whether caret or selection are elsewhere than the last change has left them. */
  private hasMoved(previous: HistoryEntry | undefined): boolean {
    const last = this.stack[this.index];
    const { isTheSameLineAndChar } = routeCorrector;
    return (
      !!previous &&
      !!last &&
      !(
        isTheSameLineAndChar(previous.mainSelected, last.mainSelected) &&
        isTheSameLineAndChar(previous.extendedMainSelected, last.extendedMainSelected)
      )
    );
  }

  private isGroupClosed(): boolean {
    // The state after mounting always stays an entry of its own.
    if (this.lastPushTime === undefined || this.stack.length <= 1) return true;
    return performance.now() - this.lastPushTime >= this.groupingIntervalMs;
  }

  private open(entry: HistoryEntry, previous: HistoryEntry | undefined, forceNew: boolean): void {
    this.stack.length = this.index + 1;
    if (this.stack.length > maximumEntries) {
      this.stack.splice(0, droppedAtOnce);
      console.log("limit history: ", this.stack.length);
    }
    if (previous && this.stack.length > 0) this.stack[this.stack.length - 1] = previous;
    this.stack.push(entry);
    this.index = this.stack.length - 1;
    this.lastPushTime = forceNew ? undefined : performance.now();
  }

  /** The shown state without what was only begun. A step that had nothing else is gone. */
  takeBack(entry: HistoryEntry): void {
    const typed = this.stack[this.index - 1];
    if (typed && this.typed.has(typed)) this.dropShown();
    const before = this.stack[this.index - 1];
    if (before && isSameText(before.mainModel, entry.mainModel)) {
      this.clearLastPushDate();
      this.dropShown();
    }
    this.stack[this.index] = entry;
  }

  private dropShown(): void {
    this.stack.splice(this.index, 1);
    this.index -= 1;
  }

  undo(): HistoryEntry | null {
    this.clearLastPushDate();
    if (!this.canUndo()) return null;
    this.index -= 1;
    return this.stack[this.index] as HistoryEntry;
  }

  redo(): HistoryEntry | null {
    this.clearLastPushDate();
    if (!this.canRedo()) return null;
    this.index += 1;
    return this.stack[this.index] as HistoryEntry;
  }

  canUndo = (): boolean => this.index >= 1;
  canRedo = (): boolean => this.index + 1 < this.stack.length;

  /** A step that is still open goes on, however long ago it began. */
  prolongStep(): void {
    if (this.lastPushTime !== undefined) this.lastPushTime = performance.now();
  }

  /** The next push begins a new step. */
  clearLastPushDate(): void {
    this.lastPushTime = undefined;
  }

  setContentArray(entries: readonly HistoryEntry[]): void {
    this.clearLastPushDate();
    this.stack = [...entries];
    this.index = entries.length - 1;
  }
}

function isSameText({ lines }: EditorModel, other: EditorModel): boolean {
  const write = modelSerializer.stringifyStripId;
  const isSameLine = (line: LineModel, index: number) =>
    line === other.lines[index] || write(line) === write(other.lines[index]);
  return lines.length === other.lines.length && lines.every(isSameLine);
}
