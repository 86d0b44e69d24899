import { ColSessionSnapshot } from "./ColSessionSnapshot.ts";
import { CrdtChangeDs, type DetectedChange } from "./CrdtChangeDs.ts";
import { CrdtCommon } from "./CrdtCommon.ts";
import type { PlacedDocument } from "./cursorReposition.ts";
import { ensureNonEmptyEditors } from "./ensureNonEmptyEditors.ts";
import { LamportProvider } from "./LamportProvider.ts";

// Everybody who finds an editor without lines puts one in. All of them do it in the name of nobody
// at the beginning of time, so it is the same line at the same place, and one of it stays.
const nobody = new CrdtCommon(new LamportProvider(0), -1);

/** What has to be done after a merge that left a part of the document empty; mostly nothing. */
export function detectRepair({ editor, crdt }: PlacedDocument): DetectedChange | undefined {
  const repaired = ensureNonEmptyEditors(editor);
  if (repaired === editor) return undefined;
  const state = new ColSessionSnapshot(editor, crdt, undefined, undefined);
  const detector = new CrdtChangeDs(state, nobody, { undoRedo: false });
  return detector.detect(repaired, undefined, undefined, "ignore-unimmutable");
}
