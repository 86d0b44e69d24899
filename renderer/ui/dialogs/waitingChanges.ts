import { asyncUtils } from "../../model/environment/asyncUtils.ts";
import { logService } from "../../model/environment/logService.ts";

interface Writing {
  getTitle: () => string;
  /** Closing it now would lose something. */
  hasChanges: () => boolean;
  /** As its OK button does. */
  confirm: () => unknown;
}

/** Open dialogs and notes, the newest last. */
const open = new Set<Writing>();

/** What was written in open dialogs and notes, and is nowhere else yet. */
export const waitingChanges = {
  add: (writing: Writing): unknown => open.add(writing),
  remove: (writing: Writing): unknown => open.delete(writing),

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
