import { endsWithWord } from "../conversion/reading/ReferenceReader.ts";
import { plainText, textToCaret } from "../editor-input/keys/scriptContent.ts";
import type { ContainerModel } from "../editor-view/editor/ContainerModel.ts";
import { splitBlocksAt } from "../model/edit/lineOps.ts";
import { findNumberIn, numberDocument } from "../model/numbering/documentNumbers.ts";
import { references } from "../model/numbering/references.ts";
import { modelQueries } from "../model/records/modelQueries.ts";
import type { Block } from "../model/records/types.ts";
import { symbolRegistry } from "../symbols/symbolRegistry.ts";
import type { SymbolInfo } from "../symbols/types.ts";

/** What an insertion could take in. A selection goes by itself, and a formula is no letter of a word. */
export const getTextBefore = (cm: ContainerModel): string =>
  cm.isInSelection() ? "" : textToCaret(cm, "\ufffc");

function getBlocksBehind(cm: ContainerModel): readonly Block[] {
  const line = cm.getSelectedLine();
  return line ? splitBlocksAt(line, cm.leafCursorSelected?.charIndex ?? 0)[1] : [];
}

/** Whether the line has more than blanks and the sign that ends a proof. */
export const goesOnBehind = (cm: ContainerModel): boolean =>
  getBlocksBehind(cm).some(({ text, type }) => (type ? text !== "\\qed" : text.trim() !== ""));

/** Up to the next block that is no sign of the text. */
export function getTextBehind(cm: ContainerModel): string {
  const tail = getBlocksBehind(cm);
  const end = tail.findIndex(({ text, type }) => type && !/^[{}]$/.test(text));
  return plainText(end < 0 ? tail : tail.slice(0, end));
}

/** Whether the lines around the caret have that as text. */
export function hasTextAround(cm: ContainerModel, part: string): boolean {
  const { cursorSelected: caret, model } = cm;
  const lines = (caret && modelQueries.getSelectedEditor(model, caret)?.lines) ?? [];
  return lines.some(({ blocks }) => blocks.some(({ text, type }) => !type && text.includes(part)));
}

/** How many characters before the caret say what the chosen reference shows itself, as "Theorem ". */
export function countDoubled(cm: ContainerModel, info: SymbolInfo): number {
  const find = findNumberIn([numberDocument(cm.model)]);
  const section = find("sections", info.tagId);
  // Its title stands there instead, and may begin with any word: "as shown in In Practice".
  if (section && !references.getSectionNumber(section)) return 0;
  const reference = symbolRegistry.getModelByInfo(info);
  const shown = (reference && references.getText(reference, find)) ?? "";
  const [word = ""] = /^\p{L}[\p{L} .]* /u.exec(shown) ?? [];
  const before = getTextBefore(cm).replaceAll(/[~\u00a0]/g, " ");
  return endsWithWord(before, word) ? word.length : 0;
}
