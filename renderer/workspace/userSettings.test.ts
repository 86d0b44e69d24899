/*
 * Runs the user's settings from the start-up answer through the store and out to a fake transport,
 * where each test answers the requests itself. The queue of writes belongs to the module and
 * outlives a test, so a write that is left without an answer would hold up those of later tests.
 * The last test leaves the store aside and drives the submitter for the sidebar with fake timers.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import type { ComplexUserSettings, InitAnswer } from "../model/records/storeTypes.ts";
import { installFakeTransport, settle } from "../services/fakeTransport.ts";
import { initResponseProcessor } from "../services/initResponseProcessor.ts";
import { treeSettingsSubmitter } from "../services/treeSettingsSubmitter.ts";
import { AppStore } from "./appStore.ts";
import { userSettingsService } from "./userSettingsService.ts";

let transport: ReturnType<typeof installFakeTransport>;
beforeEach(() => {
  transport = installFakeTransport();
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

/**
 * Takes the complex settings as the JSON text in which they arrive, so that a test can also pass
 * text that does not parse.
 */
function start(complexObject: string): AppStore {
  const tree = { id: null, documents: [], directories: [] };
  const answer: InitAnswer = {
    user: {
      isAnonymous: false,
      isFirstLogin: false,
      settings: { generalSettings: { displayStyleForInlineMath: true, complexObject } },
    },
    tree,
    sharedTree: tree,
  };
  const { user } = initResponseProcessor.processInitResponse(answer);
  const store = new AppStore();
  // While `loading` is true, `updateGeneralSettings` refuses to write, so it has to be cleared
  // here.
  store.dispatch({ type: "user_custom", func: (old) => ({ ...old, ...user, loading: false }) });
  return store;
}

const readSettings = (store: AppStore) => store.getState().user.settings.generalSettings;
const change = (store: AppStore, fields: ComplexUserSettings) =>
  store.dispatch(
    userSettingsService.updateGeneralSettings((settings) => ({
      ...settings,
      complexObject: { ...settings.complexObject, ...fields },
    })),
  );

test("damaged settings don't stop the start, and the rest of them is there", () => {
  // The text breaks off inside a string, so nothing of it can be read and an empty object takes
  // its place; the field beside it survives.
  expect(readSettings(start('{"uiTheme":"da'))).toMatchObject({
    displayStyleForInlineMath: true,
    complexObject: {},
  });
});

test("two changes at once are both kept, also when another is refused", async () => {
  const store = start('{"disableAutoAlignRTL":true}');
  // The handler is attached at once because the write is refused long before `refused` is awaited,
  // and a rejection without a handler would fail the run.
  const refused = change(store, { usingStandardMathWrapper: true }).catch((error) => error);
  const first = change(store, { displayStyleForDiagramMath: true });
  const second = change(store, { ignoreShowingUnknownFontsWarning: true });
  await settle();
  // Three changes were made, but the second and third wait for the answer to the one before.
  expect(transport.requests).toHaveLength(1);
  // A refused write leaves the state alone and the queue goes on, so the next change starts from
  // settings without `usingStandardMathWrapper`.
  await transport.find("general-settings").answer({ message: "Locked" }, 422);
  expect(await refused).toMatchObject({ message: "Locked" });
  await transport.find("general-settings").answer({});
  await transport.find("general-settings").answer({});
  await Promise.all([first, second]);

  const complexObject = {
    disableAutoAlignRTL: true,
    displayStyleForDiagramMath: true,
    ignoreShowingUnknownFontsWarning: true,
  };
  expect(readSettings(store)?.complexObject).toEqual(complexObject);
  const stored = JSON.parse(transport.find("general-settings").body ?? "");
  // Parsed twice, since the complex settings travel as JSON text inside the JSON body.
  expect(JSON.parse(stored.complexObject)).toEqual(complexObject);
});

test("settings that were never loaded are not overwritten", async () => {
  // A new store has no general settings yet; the error is thrown inside the queued write and so
  // arrives as a rejection.
  await expect(change(new AppStore(), {})).rejects.toMatchObject({ isManaged: true });
  expect(transport.requests).toHaveLength(0);
});

test("changes of the sidebar go out together, in order, and only for a known user", () => {
  vi.useFakeTimers();
  // Set before the user is known, so the width 100 must not show up among the requests.
  treeSettingsSubmitter.setSidebarWidth(100);
  treeSettingsSubmitter.setIsLoggedIn(true);
  const toggles = [true, false].map((collapsed) => ({ id: "A", collapsed }));
  for (const toggle of toggles) treeSettingsSubmitter.addCollapsedToggleAction(toggle);
  for (const width of [200, 300]) treeSettingsSubmitter.setSidebarWidth(width);
  vi.advanceTimersByTime(5000);
  // Both toggles of A go out in one request, in the order they were made, while of the widths 200
  // and 300 only the last is sent.
  expect(transport.requests.map(({ url, body }) => [url, body])).toEqual([
    ["/api/tree/info", JSON.stringify({ collapsedToggles: toggles })],
    ["/api/user-settings/side-bar-width/300", undefined],
  ]);
});
