import type { EditorModel } from "../../model/records/types.ts";
import { ColSessionSnapshot } from "./ColSessionSnapshot.ts";
import { CrdtChangeDs, type DetectedChange } from "./CrdtChangeDs.ts";
import type { CrdtCommon } from "./CrdtCommon.ts";
import type { PlacedDocument } from "./cursorReposition.ts";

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
