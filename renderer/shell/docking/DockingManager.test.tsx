/*
 * Drives the store, the layouts and the panels in a browser, with the transport replaced, and
 * reads the result from the page, the store and localStorage. The tests share one store. Each
 * clears localStorage before it renders, since the manager loads its layout on mounting, and
 * unmounts at the end, which ends the manager's subscription and key listener.
 */
import { expect, onTestFinished, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import type { LoadedDocument } from "../../model/records/storeTypes.ts";
import { envSettings } from "../../services/envSettings.ts";
import { installFakeTransport } from "../../services/fakeTransport.ts";
import { dragForTest } from "../../ui/dom/dragForTest.ts";
import { renderForTest } from "../../ui/dom/renderForTest.tsx";
import { appStore } from "../../workspace/appStore.ts";
import { dockingLayouts } from "../../workspace/dockingLayouts.ts";
import { customUser, setActiveDocument } from "../../workspace/stateChanges.ts";
import { courseDockingManager } from "./courseDocking.tsx";
import { DockingManager } from "./DockingManager.tsx";

test("the panel moves from form to form as it is, and leaves the documents their room", async () => {
  await page.viewport(1000, 700);
  localStorage.clear();
  const transport = installFakeTransport();
  const draw = renderForTest(
    <div style={{ position: "relative", display: "flex", width: 1000, height: 600 }}>
      <DockingManager hidden={false}>documents</DockingManager>
    </div>,
  );
  onTestFinished(() => {
    draw(null);
    vi.unstubAllGlobals();
  });
  appStore.dispatch({
    type: "docking_change",
    change: (layout) => ({
      ...dockingLayouts.openContainer(layout),
      history: { docId: "a", docName: "Fall" },
    }),
  });
  await expect.element(page.getByLabelText("Document History")).toBeVisible();
  await transport.find("/api/doc-history/a").answer({ docs: [] });
  // Taken once and used to the end, so the checks of size and place also prove that the same
  // element goes from floating to docked.
  const panel = page.getByLabelText("Document History").element() as HTMLElement;
  const list = panel.querySelector(".doc-history");
  const rect = () => panel.getBoundingClientRect();
  const start = rect();
  await dragForTest(panel.querySelector("h2") as Element, [[50, 20]]);
  expect([rect().left - start.left, rect().top - start.top]).toEqual([50, 20]);

  await page.getByLabelText("Panel settings").click();
  await page.getByRole("menuitem", { name: "Dock Bottom" }).click();
  expect(rect()).toMatchObject({ bottom: 600, height: 200 });
  await dragForTest(panel.querySelector(".dkc-edge") as Element, [[0, -150]]);
  const documents = document.querySelector(".document-views") as HTMLElement;
  const readRoom = () => getComputedStyle(documents).marginBottom;
  // The 200 px from before and 150 px dragged upwards make 350, and the documents give up as much
  // as the panel takes.
  expect([rect().height, readRoom()]).toEqual([350, "350px"]);
  await page.viewport(1000, 400);
  // The panel is cut to 240 px, 60 percent of the window's 400, and the margin of the documents
  // follows it.
  expect([rect().height, readRoom()]).toEqual([240, "240px"]);
  // Still the node from before docking: a list mounted anew would have lost what it had loaded.
  expect(panel.querySelector(".doc-history")).toBe(list);
  await page.getByLabelText("Close").click();
  expect([panel.isConnected, readRoom()]).toEqual([false, "0px"]);
});

test("Escape closes a floating history, and a docked one only from inside", async () => {
  localStorage.clear();
  installFakeTransport();
  const draw = renderForTest(<DockingManager hidden={false}>documents</DockingManager>);
  onTestFinished(() => {
    draw(null);
    vi.unstubAllGlobals();
  });
  const panel = page.getByLabelText("Document History");
  const open = (type: "float" | "dock-right") =>
    appStore.dispatch({
      type: "docking_change",
      change: (layout) => ({
        ...dockingLayouts.swithDockType(type, layout),
        history: { docId: "a", docName: "Fall" },
      }),
    });
  open("float");
  await expect.element(panel.getByRole("heading", { name: "Fall" })).toBeVisible();
  await userEvent.keyboard("{Escape}");
  await expect.element(panel).not.toBeInTheDocument();
  // Escape took the history out of the layout, so open gives it again along with the new form.
  open("dock-right");
  await expect.element(panel).toBeVisible();
  // Focus is outside the panel here, so the target of the key has no .dkc element around it.
  await userEvent.keyboard("{Escape}");
  await expect.element(panel).toBeVisible();
  (panel.getByLabelText("Refresh").element() as HTMLElement).focus();
  await userEvent.keyboard("{Escape}");
  await expect.element(panel).not.toBeInTheDocument();
});

test("a floating history gives way to another document, not to its own versions", async () => {
  localStorage.clear();
  installFakeTransport();
  const draw = renderForTest(<DockingManager hidden={false}>documents</DockingManager>);
  onTestFinished(() => {
    draw(null);
    vi.unstubAllGlobals();
  });
  const open = (id: string, originalDocId?: string) => {
    // Stays undefined for an ordinary document, and the manager then takes the document's own id
    // as the original.
    const byHistory = originalDocId && { originalDocId, docName: "", createdDate: 0 };
    const document = { id, name: id, lastOpenParams: { docId: id, byHistory } };
    appStore.dispatch(setActiveDocument(document as unknown as LoadedDocument));
  };
  const isOpen = () => appStore.getState().docking.history !== undefined;
  // In front before the history of "a" opens: the manager compares when the shown document
  // changes, so a history opened for one that is not in front stays.
  open("other");
  appStore.dispatch({
    type: "docking_change",
    change: (layout) => ({
      ...dockingLayouts.swithDockType("float", layout),
      history: { docId: "a", docName: "Fall" },
    }),
  });
  expect(isOpen()).toBe(true);
  // Goes to the document itself, to a version that names it as its original, and back; each step
  // changes the shown id and is compared again.
  for (const [id, originalId] of [["a"], ["version", "a"], ["a"]] as const) {
    open(id, originalId);
    expect(isOpen()).toBe(true);
  }
  open("other");
  expect(isOpen()).toBe(false);
});

test("a course's panels are there while accounts are on, and closing keeps what they hold", async () => {
  await page.viewport(1000, 700);
  localStorage.clear();
  const transport = installFakeTransport();
  const isDisabled = vi.spyOn(envSettings, "accountFeatureDisabled");
  const draw = renderForTest(
    <div style={{ position: "relative", display: "flex", width: 1000, height: 600 }}>
      <DockingManager hidden={false}>documents</DockingManager>
    </div>,
  );
  onTestFinished(() => {
    draw(null);
    vi.unstubAllGlobals();
    vi.restoreAllMocks();
  });
  const signIn = (distinctId: string) =>
    appStore.dispatch(customUser((user) => ({ ...user, distinctId, ltiInfo: {} })));
  // selectDocking gives out no course role until docTabs.isLoaded holds, so the loading is ended
  // first.
  appStore.dispatch({ type: "documents_stopLoading", id: "none" });
  signIn("u1");
  expect(appStore.getState().docking.hasCourse).toBeUndefined();

  isDisabled.mockReturnValue(false);
  // A new id changes the store, which makes the manager look for a role again, and gives the
  // layout a storage key of its own.
  signIn("u2");
  await expect.poll(() => transport.requests.length).toBe(1);
  await transport.find("/api/lti/ins-sdoc").answer([{ id: "i", name: "Exam" }]);
  const entry = page.getByText("Exam");
  await expect.element(entry).toBeVisible();
  await page.getByLabelText("Close").click();
  // Hidden but still mounted, which the count of requests at the end relies on: opening again
  // shows the entry without asking for it a second time.
  await expect.element(entry).not.toBeVisible();
  expect(JSON.parse(localStorage.getItem("u2-dockm") ?? "")).toMatchObject({ isClosed: true });
  courseDockingManager.openContainer();
  await expect.element(entry).toBeVisible();
  expect(transport.requests).toHaveLength(1);
});
