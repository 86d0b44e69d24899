import type { DocumentInfoComponent } from "../../editor-view/types.ts";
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

function selectStatus({ documents }: AppState, id: string) {
  const tab = documents.docTabs.tabs.find((other) => other.id === id);
  if (!tab) return "saved";
  if (tab.isSaving) return "saving";
  return tab.docError?.errorType === "saveError" ? "error" : tab.saveStatus;
}
