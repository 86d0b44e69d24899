/*
 * Tests the share dialogs in a browser against a fake transport, with the real application store.
 * Each test puts a small tree and a share request into the store, ticks the option, and answers
 * the requests one by one, so that the order of saving, linking and sharing can be checked between
 * the steps.
 */
import { expect, onTestFinished, test, vi } from "vitest";
import { page } from "vitest/browser";
import { modelFactory } from "../../model/records/modelFactory.ts";
import type { LoadedDocument } from "../../model/records/storeTypes.ts";
import { envSettings } from "../../services/envSettings.ts";
import { installFakeTransport } from "../../services/fakeTransport.ts";
import { renderForTest } from "../../ui/dom/renderForTest.tsx";
import { appStore } from "../../workspace/appStore.ts";
import { documentInfoProvider } from "../../workspace/documentSaveAction.ts";
import {
  customDocuments,
  requestSaveStatus,
  setActiveDocument,
} from "../../workspace/stateChanges.ts";
import { ShareDialogs } from "./ShareDialogs.tsx";

/**
 * The store is shared by the tests of this file, so showDialog sets the tree and the request anew
 * each time.
 */
const { dispatch, getState } = appStore;
const link = "https://notebook.example/shared/k9";
const option = () => page.getByRole("checkbox").first();

/**
 * Opens the dialog for document "a" or directory "D" and returns the transport, whose requests the
 * test then answers. The state is set before drawing, so the dialog finds its target at once.
 */
function showDialog(type: "document" | "directory") {
  const transport = installFakeTransport();
  vi.spyOn(envSettings, "shareFeatureDisabled").mockReturnValue(false);
  const documents = [{ id: "a", name: "Fall" }];
  const directories = [
    { id: "D", name: "Term", collapsed: false, documents: [], directories: [], isShared: false },
  ];
  dispatch({ type: "documents_settree", tree: { id: null, documents, directories } });
  const id = type === "document" ? "a" : "D";
  dispatch(customDocuments((state) => ({ ...state, shareRequestInfo: { id, type } })));
  const draw = renderForTest(<ShareDialogs />);
  // Drawing null removes the dialog before the mocks it relies on are restored.
  onTestFinished(() => {
    draw(null);
    vi.unstubAllGlobals();
    vi.restoreAllMocks();
  });
  return transport;
}

test("a document is saved before its link leads anywhere, and keeps the link", async () => {
  const transport = showDialog("document");
  const data = modelFactory.createEditorWith([modelFactory.createPureTextLine("x")]);
  const document = { id: "a", name: "Fall", data } as LoadedDocument;
  dispatch(setActiveDocument(document));
  // Marks the document as changed, which is what makes the dialog save it before sharing.
  dispatch(requestSaveStatus("unsave", false, "a"));
  // Replaced when save is called, so the test decides when the save ends and can look at the state
  // while it is still running.
  let finishSave = () => {};
  const save = vi.fn(
    () =>
      new Promise<object>((resolve) => {
        finishSave = () => resolve({});
      }),
  );
  documentInfoProvider.setDocumentProvider({
    getDocumentInfo: () => ({ id: "a", model: data, saveHandler: { save } }),
  });
  onTestFinished(() => documentInfoProvider.setDocumentProvider(undefined));

  await option().click();
  await transport.find("/documents/a/generate-link").answer({ generatedLink: link });
  // The save has begun but not ended, and the only request so far is the one for the link. The
  // request to share must wait for finishSave.
  await expect.poll(() => save.mock.calls.length).toBe(1);
  expect(transport.requests).toHaveLength(1);
  finishSave();
  await expect.poll(() => transport.requests.length).toBe(2);
  // The tree must not call the document shared before the service has confirmed it.
  expect(getState().documents.tree.documents[0]?.isShared).toBeUndefined();
  await transport.find("/api/documents/a/share", "PUT").answer("");
  await expect.element(page.getByLabelText("Link")).toHaveValue(link);
  await expect
    .element(page.getByLabelText("Embedded Iframe"))
    .toHaveValue(expect.stringContaining(`src="${link}?embedded=true"`));

  // The option is now switched off, on again, and the last request is refused with 422: the
  // message shows and the box goes back to unticked.
  await option().click();
  await transport.find("/share", "PUT").answer("");
  await option().click();
  await transport.find("/share", "PUT").answer({ message: "Too many links" }, 422);
  await expect.element(page.getByRole("alert")).toHaveTextContent("Too many links");
  await expect.element(option()).not.toBeChecked();
  // Requests without a body are listed by their method. The single GET shows that sharing again
  // uses the link already fetched.
  expect(transport.requests.map(({ method, body }) => body ?? method)).toEqual([
    "GET",
    '{"shared":true}',
    '{"shared":false}',
    '{"shared":true}',
  ]);
});

test("what is no web address is never handed on as a link", async () => {
  const transport = showDialog("directory");
  await option().click();
  await transport
    .find("/directories/D/generate-link")
    .answer({ generatedLink: "javascript:alert(1)" });
  await expect
    .element(page.getByRole("alert"))
    .toHaveTextContent("The service gave no link that can be used");
  // Only the request for the link was made: after a refused link, no request to share follows.
  expect(transport.requests).toHaveLength(1);
});
