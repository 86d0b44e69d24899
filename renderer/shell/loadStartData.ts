/*
 * Fills the store at start in two steps: first the user and the trees, then the last active
 * document if there is one. The program counts as initialized between the two, so it needn't wait
 * for the document.
 */
import { type ActiveDocumentAnswer, storePaths } from "../model/storeTypes.ts";
import { documentPreparer } from "../services/documentPreparer.ts";
import { documentTreeService } from "../services/documentTreeService.ts";
import { fetchedDocumentParser } from "../services/fetchedDocumentParser.ts";
import { httpClient } from "../services/httpClient.ts";
import { customUser, setActiveDocument, setTree } from "../services/stateChanges.ts";
import { appStore } from "./state/appStore.ts";

/** The user, the tree and the last document, until the sidebar loads them. */
export async function loadStartData(): Promise<void> {
  const { dispatch } = appStore;
  // If this fails, nothing has been dispatched and the promise rejects. A later failure leaves the
  // user and tree in place.
  const { user, tree, sharedTree } = await documentTreeService.fetchInit();
  dispatch(customUser(() => ({ ...user, loading: false })));
  dispatch(setTree(tree, sharedTree));
  dispatch({ type: "setInitialized" });
  const answer = await httpClient.httpGet(`${storePaths.activeDocument}?`);
  const { documentResponse } = (await answer.json()) as ActiveDocumentAnswer;
  // Without a last document the start ends here, with no active document set.
  if (!documentResponse) return;
  const document = fetchedDocumentParser.handleDocumentResponse(documentResponse);
  // Awaited before the dispatch, so that the document enters the store together with its font
  // families.
  const fontFamilies = await documentPreparer.run(document.data);
  dispatch(setActiveDocument({ ...document, fontFamilies }));
}
