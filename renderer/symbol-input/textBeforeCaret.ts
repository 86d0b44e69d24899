import { endsWithWord } from "../conversion/reading/ReferenceReader.ts";
import { textToCaret } from "../editor-input/keys/scriptContent.ts";
import type { ContainerModel } from "../editor-view/editor/ContainerModel.ts";
import { findNumberIn, numberDocument } from "../model/numbering/documentNumbers.ts";
import { references } from "../model/numbering/references.ts";
import { modelFactory } from "../model/records/modelFactory.ts";

/** What an insertion could take in. A selection goes by itself. */
export const getTextBefore = (cm: ContainerModel): string =>
  cm.isInSelection() ? "" : textToCaret(cm);

/** How many characters before the caret say what the reference shows itself, as "Theorem ". */
export function countDoubled(cm: ContainerModel, command: string, refTagId: string): number {
  const reference = { ...modelFactory.createComposite(command), refTagId };
  const shown = references.getText(reference, findNumberIn([numberDocument(cm.model)])) ?? "";
  const [word = ""] = /^\p{L}[\p{L} .]* /u.exec(shown) ?? [];
  const before = getTextBefore(cm).replaceAll(/[~\u00a0]/g, " ");
  return endsWithWord(before, word) ? word.length : 0;
}
