import { pageKeys } from "../menus/commandKeys.ts";
import { batchedUpdates } from "./batchedUpdates.ts";
import { type KeyInfo, keydownStack } from "./keydownStack.ts";

/** For what is being written and the document doesn't have yet: a save by key takes it along. Gives a
 * function that ends this. */
export function beforeSaveKey(keep: () => void): () => void {
  const handleKey = ({ event }: KeyInfo) => {
    const isSave = (event.ctrlKey || event.metaKey) && event.keyCode === pageKeys.save.keyCode;
    // The host has to hear of the change before the save, or the document counts as changed after.
    if (isSave) batchedUpdates.in(keep);
  };
  keydownStack.stack(handleKey);
  return () => keydownStack.remove(handleKey);
}
