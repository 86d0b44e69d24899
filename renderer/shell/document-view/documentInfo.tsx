import type { DocumentInfoComponent } from "../../editor-view/types.ts";
import { findTab } from "../../workspace/documentStateSelectors.ts";
import { StateView } from "../../workspace/StateView.tsx";
import type { AppState } from "../../workspace/types.ts";

/** For a document's blocks that tell whether it is saved. Made once for each document. */
export const createDocumentInfo =
  (id: string, name: string): DocumentInfoComponent =>
  ({ children }) => (
    <StateView select={(state) => selectStatus(state, id)}>
      {(status) => children(status, name)}
    </StateView>
  );

function selectStatus(state: AppState, id: string) {
  const tab = findTab(state, id);
  if (!tab) return "saved";
  if (tab.isSaving) return "saving";
  return tab.docError?.errorType === "saveError" ? "error" : tab.saveStatus;
}
