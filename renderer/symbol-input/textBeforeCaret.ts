import type { ContainerModel } from "../editor-view/editor/ContainerModel.ts";
import { splitBlocksAt } from "../model/edit/lineOps.ts";
import { findNumberIn, numberDocument } from "../model/numbering/documentNumbers.ts";
import { references } from "../model/numbering/references.ts";
import { modelFactory } from "../model/records/modelFactory.ts";

/** Of the text that the caret stands in or behind. */
export function getTextBefore(cm: ContainerModel): string {
  const line = cm.isInSelection() ? undefined : cm.getSelectedLine();
  const block = line && splitBlocksAt(line, cm.leafCursorSelected?.charIndex ?? 0)[0].at(-1);
  return block && !block.type ? block.text : "";
}

/** How many characters before the caret say what the reference shows itself, as "Theorem ". */
export function countDoubled(cm: ContainerModel, command: string, refTagId: string): number {
  const reference = { ...modelFactory.createComposite(command), refTagId };
  const shown = references.getText(reference, findNumberIn([numberDocument(cm.model)])) ?? "";
  const [word = ""] = /^\p{L}[\p{L} .]* /u.exec(shown) ?? [];
  const before = getTextBefore(cm).replaceAll(/[~\u00a0]/g, " ");
  const start = before.length - word.length;
  const isSame = before.slice(start).toLowerCase() === word.toLowerCase();
  return start >= 0 && isSame && !/\p{L}/u.test(before[start - 1] ?? "") ? word.length : 0;
}
