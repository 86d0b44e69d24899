import { asyncUtils } from "../../model/environment/asyncUtils.ts";
import { logService } from "../../model/environment/logService.ts";
import type { EditorModel } from "../../model/records/types.ts";

/** Gives the document as OK would leave it, and changes nothing else. */
export type AddToDocument = (document: EditorModel) => EditorModel | Promise<EditorModel>;

interface Writing {
  getTitle: () => string;
  /** Closing it now would lose something. */
  hasChanges: () => boolean;
  /** As its OK button does. */
  confirm: () => unknown;
  addTo?: AddToDocument;
}

/** Open dialogs and notes, the newest last. */
const open = new Set<Writing>();

let follower: (isClosed: boolean) => void = () => {};

/** What was written in open dialogs and notes, and is nowhere else yet. */
export const waitingChanges = {
  add: (writing: Writing): unknown => open.add(writing),
  remove(writing: Writing) {
    open.delete(writing);
    follower(true);
  },

  /** Hears of every key and press in a dialog, and of each one that closes. */
  follow(next: typeof follower) {
    follower = next;
  },
  noteWriting: () => follower(false),

  /** The same document when nothing waits for it. */
  async addTo(document: EditorModel): Promise<EditorModel> {
    let changed = document;
    // The upper one may write in what the one below holds.
    for (const writing of open) {
      if (writing.addTo && writing.hasChanges()) changed = await writing.addTo(changed);
    }
    return changed;
  },

  /** The user leaves without them. */
  giveUp: () => open.clear(),

  /** Of those that quitting asks about. */
  getTitles: (): readonly string[] =>
    [...open].filter((writing) => writing.hasChanges()).map((writing) => writing.getTitle()),

  /** For an end that leaves no time for questions. */
  async confirmAll(): Promise<void> {
    // What the upper one hands down may be the first change of the one below.
    for (const writing of [...open].toReversed()) {
      if (!writing.hasChanges()) continue;
      try {
        await writing.confirm();
      } catch (error) {
        // The others are kept all the same.
        logService.warn(error);
      }
      // The document has it by then.
      await asyncUtils.delay(50);
    }
  },
};
