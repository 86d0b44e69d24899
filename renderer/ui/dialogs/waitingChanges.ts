import { asyncUtils } from "../../model/environment/asyncUtils.ts";
import { logService } from "../../model/environment/logService.ts";

interface Dialog {
  getTitle: () => string;
  /** Closing it now would lose something. */
  hasChanges: () => boolean;
  /** As its OK button does. */
  confirm: () => unknown;
}

/** In the order in which they were opened. */
const dialogs = new Set<Dialog>();

const find = () => [...dialogs].filter((dialog) => dialog.hasChanges());

/** What was written in open dialogs and is nowhere else yet. */
export const waitingChanges = {
  add: (dialog: Dialog): unknown => dialogs.add(dialog),
  remove: (dialog: Dialog): unknown => dialogs.delete(dialog),

  /** Of the dialogs that quitting asks about. */
  getTitles: (): readonly string[] => find().map((dialog) => dialog.getTitle()),

  /** For an end that leaves no time for questions. */
  async confirmAll(): Promise<void> {
    // What the upper one hands down may be the first change of the one below.
    for (const dialog of [...dialogs].toReversed()) {
      if (!dialog.hasChanges()) continue;
      await Promise.resolve(dialog.confirm()).catch(logService.warn);
      // The document has it by then.
      await asyncUtils.delay(50);
    }
  },
};
