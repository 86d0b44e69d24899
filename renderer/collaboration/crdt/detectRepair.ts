import type { DetectedChange } from "./CrdtChangeDs.ts";
import type { CrdtCommon } from "./CrdtCommon.ts";
import type { PlacedDocument } from "./cursorReposition.ts";
import { detectEdit } from "./detectEdit.ts";
import { repairMergedEditor } from "./repairMergedEditor.ts";

/** What has to be mended after a merge; mostly nothing. Others are to be told like of any change. */
export function detectRepair(
  document: PlacedDocument,
  common: CrdtCommon,
): DetectedChange | undefined {
  const repaired = repairMergedEditor(document);
  return repaired === document.editor ? undefined : detectEdit(document, repaired, common);
}
