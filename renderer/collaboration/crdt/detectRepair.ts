import type { EditorModel } from "../../model/types.ts";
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
  const repaired = repairMergedEditor(document);
  return repaired === document.editor ? undefined : detectEdit(document, repaired, common);
}

/** What others are to be told of an edit that nobody has made with a key. */
export function detectEdit(
  { editor, crdt }: PlacedDocument,
  next: EditorModel,
  common: CrdtCommon,
): DetectedChange | undefined {
  const state = new ColSessionSnapshot(editor, crdt, undefined, undefined);
  const detector = new CrdtChangeDs(state, common, { undoRedo: false });
  return detector.detect(next, undefined, undefined, "ignore-unimmutable");
}
