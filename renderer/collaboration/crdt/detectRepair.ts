import { ColSessionSnapshot } from "./ColSessionSnapshot.ts";
import { CrdtChangeDs, type DetectedChange } from "./CrdtChangeDs.ts";
import type { CrdtCommon } from "./CrdtCommon.ts";
import type { PlacedDocument } from "./cursorReposition.ts";
import { repairMergedEditor } from "./repairMergedEditor.ts";

/** What has to be mended after a merge; mostly nothing. Others are to be told like of any change. */
export function detectRepair(
  document: PlacedDocument,
  common: CrdtCommon,
): DetectedChange | undefined {
  const { editor, crdt } = document;
  const repaired = repairMergedEditor(document);
  if (repaired === editor) return undefined;
  const state = new ColSessionSnapshot(editor, crdt, undefined, undefined);
  const detector = new CrdtChangeDs(state, common, { undoRedo: false });
  return detector.detect(repaired, undefined, undefined, "ignore-unimmutable");
}
