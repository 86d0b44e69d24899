import { appEnvironment } from "../model/environment/appEnvironment.ts";
import { httpClient } from "../services/httpClient.ts";
import { unsavedTexts } from "../services/unsavedTexts.ts";
import { waitingChanges } from "../ui/dialogs/waitingChanges.ts";
import { appStore } from "../workspace/appStore.ts";
import { dialogCopies } from "../workspace/dialogCopies.ts";
import { documentStateSelectors } from "../workspace/documentStateSelectors.ts";
import { lastDocument } from "../workspace/lastDocument.ts";
import type { AppRoot } from "./AppRoot.tsx";
import { mountAfterFonts } from "./mountAfterFonts.tsx";

type HostMessage = CustomEvent<{ readonly name: string; readonly data: unknown }>;

/** Pixels of the sidebar and a page of the usual width. */
const widthWithSidebar = 1000;

let isQuitConfirmed = false;

/** Connects the page with its window: messages of the host, and the guard of unsaved work. */
export const rendererBootstrap = {
  start(element: HTMLElement) {
    // What comes before the workspace is there has nobody to go to.
    addEventListener("host-message", (event) => {
      const { detail } = event as HostMessage;
      if (detail.name === "menu") getRoot()?.menuAction(String(detail.data));
    });
    // The page comes first where both have no room. A button brings the sidebar back.
    if (innerWidth < widthWithSidebar) appStore.dispatch({ type: "sidebar_show", show: false });
    dialogCopies.start();
    mountAfterFonts(element);
    appStore.subscribe(() => {
      const { loadedDoc } = documentStateSelectors.activeTab(appStore.getState()) ?? {};
      // Printed and exported files are named after it.
      document.title = loadedDoc?.name ?? "Tolvane Notebook";
    });
    addEventListener("beforeunload", guardUnsavedWork);
  },
};

/** The host holds the window open when the page refuses; the question is the page's own. */
function guardUnsavedWork(event: BeforeUnloadEvent) {
  // A page that can be closed holds no document that would lock its reader out.
  lastDocument.confirm();
  const root = getRoot();
  if (isQuitConfirmed || appEnvironment.noCheckUnsaved() || !root?.anyUnsavedDoc()) return;
  event.preventDefault();
  root.confirmQuit(async () => {
    isQuitConfirmed = true;
    const { tabs } = appStore.getState().documents.docTabs;
    const unsaved = tabs.filter(({ saveStatus }) => saveStatus !== "saved");
    await Promise.all(unsaved.map(({ id }) => unsavedTexts.giveUp(id)));
    waitingChanges.giveUp();
    await dialogCopies.write();
    httpClient.httpGet("/api/commands/window-close").catch(() => {});
  });
}

function getRoot(): AppRoot | null | undefined {
  return (globalThis as { mathapp?: AppRoot | null }).mathapp;
}
