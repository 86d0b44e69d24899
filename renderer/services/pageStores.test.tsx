/*
 * Runs the stores of the page against the browser's storage interfaces: copies of documents in
 * IndexedDB, settings and theme in localStorage. Only localStorage is emptied before each test, so
 * tests of the copies clear or delete the database themselves where they need it empty. The stores
 * are shared objects that keep their state, which makes the order of steps within a test matter.
 * Timers are faked just around the steps that wait for the copy interval.
 */
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { modelFactory } from "../model/records/modelFactory.ts";
import type { LoadedDocument } from "../model/records/storeTypes.ts";
import type { EditorModel } from "../model/records/types.ts";
import { anonymousPageStorage } from "./anonymousPageStorage.ts";
import { backupDocStore } from "./backupDocStore.ts";
import { localAppSettings } from "./localAppSettings.ts";
import { uiThemeController } from "./uiThemeController.ts";
import { unsavedTexts } from "./unsavedTexts.ts";

beforeEach(() => localStorage.clear());
afterEach(() => vi.unstubAllGlobals());

test("the copy of a document is its last saved text", async () => {
  const log = vi.spyOn(console, "log");
  await backupDocStore.clearAll();
  await backupDocStore.save("a", "one");
  await backupDocStore.save("a", "two");
  // What the saves above may have logged doesn't count, only the output of the two calls below.
  log.mockClear();
  await backupDocStore.listDocOverviews();
  await backupDocStore.dataOf("a");
  const lines = log.mock.calls.map(([line]) => String(line)).filter((line) => /^id:|^{/.test(line));
  // Two saves under one id leave a single record: one overview line, and the data of the second
  // save.
  expect(lines).toEqual([
    expect.stringMatching(/^id: a, last updated: /),
    expect.stringContaining('"data":"two"'),
  ]);
});

test("copies are found in either form of the database", async () => {
  const writtenAt = 5;
  const copy = (id: string, data = id) => ({ id, data, updatedAt: "noon", writtenAt });
  const label = { documentId: "new", name: "New", storeId: "store", writtenAt };
  const newest = { ...copy("new"), isUnsaved: true };
  // With a single object store, the prefix of an id tells the kind of record; the second form
  // below has a store for each kind instead.
  const inOne = [copy("saved"), newest, { ...label, id: "document/new" }, { id: "unsaved/new" }];
  const dialog = copy("saved", "in a dialog");
  const forms = [
    { docs: [...inOne, { ...dialog, id: "dialog/saved", isUnsaved: true }] },
    {
      copies: [copy("saved"), copy("new")],
      dialogs: [dialog],
      documents: [label],
      unsaved: [{ id: "new" }],
    },
  ];
  const dataOf = async (id: string, storedAt?: number) =>
    (await backupDocStore.findUnsaved(id, storedAt))?.data;
  for (const [index, form] of forms.entries()) {
    // Builds the database by hand, the first form as version 1 and the second as version 2. The
    // deletion needs no waiting, because requests for the same database name are handled in their
    // order.
    await new Promise((resolve, reject) => {
      indexedDB.deleteDatabase("BkDocs");
      const opening = indexedDB.open("BkDocs", index + 1);
      opening.onupgradeneeded = () => {
        for (const [name, records] of Object.entries(form)) {
          // Labels in a store of their own have no id, so their documentId is the key.
          const keyPath = name === "documents" ? "documentId" : "id";
          const store = opening.result.createObjectStore(name, { keyPath });
          for (const record of records) store.put(record);
        }
      };
      opening.onerror = reject;
      // A connection left open would block the deletion in the next round.
      opening.onsuccess = () => resolve(opening.result.close());
    });
    expect(await backupDocStore.listUnsaved()).toEqual(["new"]);
    // The copy "saved" has no unsaved mark, so it is found only when the store's text is older:
    // written at 5, stored at 4. The copy "new" has the mark and needs no time to compare.
    expect([await dataOf("saved"), await dataOf("saved", 4), await dataOf("new")]).toEqual([
      undefined,
      "saved",
      "new",
    ]);
    expect(await backupDocStore.listDocuments("store")).toMatchObject([label]);
    await backupDocStore.takeOverDialogs();
    // The text from the dialog has replaced the plain copy and counts as unsaved, so it is now
    // found without a time.
    expect(await backupDocStore.listUnsaved()).toEqual(["new", "saved"]);
    expect(await dataOf("saved")).toBe("in a dialog");
  }
});

test("builds that know only the first version of the database can open it", async () => {
  indexedDB.deleteDatabase("BkDocs");
  await backupDocStore.save("a", "one");
  const [database] = (await indexedDB.databases()).filter(({ name }) => name === "BkDocs");
  // IndexedDB refuses to open a database with a lower version than it already has, so a newly
  // created one must stay at 1.
  expect(database?.version).toBe(1);
});

test("text that never reached the store is found until it is saved or given up", async () => {
  const editor = (text: string) => modelFactory.createOneTextEditor(text, "n0.1");
  const textOf = (model?: EditorModel) => model?.lines[0]?.blocks[0]?.text;
  // The store's date lies a minute ahead, so no copy made now is found for being newer; only its
  // unsaved mark can bring it up.
  const stored = {
    id: "b",
    originalFetchedDataJson: JSON.stringify(editor("stored")),
    updatedDate: Date.now() + 60_000,
  };
  const find = async () => textOf((await unsavedTexts.find(stored as LoadedDocument))?.model);
  await backupDocStore.clearAll();
  expect(await find()).toBeUndefined();

  vi.useFakeTimers();
  for (const text of ["wri", "written"]) unsavedTexts.keep("b", editor(text));
  // The 3000 ms pass the copy interval of 2000. The first note starts the timer and the second
  // only replaces the text, so "written" is the one copy made.
  vi.advanceTimersByTime(3000);
  vi.useRealTimers();
  expect(await find()).toBe("written");
  expect(await backupDocStore.listUnsaved()).toEqual(["b"]);

  // An older save has ended meanwhile.
  await unsavedTexts.settle({ id: "b", model: editor("older") }, "older text");
  expect(await find()).toBe("written");

  vi.useFakeTimers();
  const model = editor("saved at once");
  unsavedTexts.keep("b", model);
  await backupDocStore.save("b", JSON.stringify(model));
  // Settling before the interval ends must also drop the waiting note; otherwise the timer would
  // write the text again as unsaved.
  await unsavedTexts.settle({ id: "b", model }, JSON.stringify(model));
  vi.advanceTimersByTime(3000);
  vi.useRealTimers();
  expect(await find()).toBeUndefined();

  // The sizes that were measured before the save are no newer text, whether a copy was made or not.
  for (const wait of [0, 3000]) {
    // With a wait of 0 the note is still waiting when the save settles; with 3000 its copy has
    // already been written. Both must be recognised as the saved text, although the saved model
    // has an additional delayRenderCache.
    vi.useFakeTimers();
    unsavedTexts.keep("b", model);
    const measured = { ...model, delayRenderCache: { map: {} } };
    await backupDocStore.save("b", JSON.stringify(measured));
    vi.advanceTimersByTime(wait);
    await unsavedTexts.settle({ id: "b", model: measured }, JSON.stringify(measured));
    vi.advanceTimersByTime(3000);
    vi.useRealTimers();
    expect(await backupDocStore.listUnsaved()).toEqual([]);
  }

  await backupDocStore.save("b", JSON.stringify(editor("written")));
  await unsavedTexts.giveUp("b");
  expect(await find()).toBeUndefined();
  expect(await backupDocStore.listUnsaved()).toEqual([]);

  // A backup of the store was put back.
  const data = JSON.stringify(editor("saved yesterday"));
  await backupDocStore.save("b", data);
  await backupDocStore.settle("b", data);
  expect(await find()).toBeUndefined();
  // The copy is settled, but the store's text now dates from 5 and is older, so the copy is
  // offered again. Giving it up ends even that.
  stored.updatedDate = 5;
  expect(await find()).toBe("saved yesterday");
  await unsavedTexts.giveUp("b");
  expect(await find()).toBeUndefined();

  // Written in the store itself, and then in the copy on a stick.
  for (const [written, other] of [
    ["id (/home)", "id (/stick)"],
    ["id (/stick)", "id (/home)"],
  ] as const) {
    // Each copy saved from here on is labelled with the store it was written in, and is found and
    // listed for that store alone.
    backupDocStore.setOrigins(() => ({ name: "B", storeId: written }));
    await backupDocStore.save("b", JSON.stringify(editor(written)));
    const findIn = (storeId: string) => unsavedTexts.find({ ...stored, storeId } as LoadedDocument);
    expect(await findIn(other)).toBeUndefined();
    expect(textOf((await findIn(written))?.model)).toBe(written);
    expect(await backupDocStore.listDocuments(other)).toEqual([]);
    expect(await backupDocStore.listDocuments(written)).toMatchObject([{ name: "B" }]);
  }

  await backupDocStore.save("b", "{damaged");
  // A copy that can't be parsed counts as none; the search must not reject, as the stored text has
  // to open anyway.
  expect(await find()).toBeUndefined();
});

test("a visitor finds the welcome document first, then their own", () => {
  const { raw } = anonymousPageStorage.loadPageContent();
  expect(anonymousPageStorage.loadPageContent().raw).toBe(raw);
  // These characters take one to four bytes in UTF-8, and the last is a surrogate pair, so the
  // text shows whether saving and loading keep them whole.
  const model = modelFactory.createEditorWith([modelFactory.createPureTextLine("Größe ∑ 😀")]);
  anonymousPageStorage.savePageContent(model);
  expect(anonymousPageStorage.loadPageContent().model).toEqual(model);
});

test("settings of the device are kept by the whole application only", () => {
  // Without the global set below, the settings are disabled: the write leaves nothing behind and
  // the read gives the default of 700.
  localAppSettings.setPageWidth(900);
  expect(localAppSettings.getPageWidth()).toBe(700);
  expect(localStorage).toHaveLength(0);
  vi.stubGlobal("mathGlobal", { appMode: "main" });
  localStorage.setItem("settings", "{damaged");
  // Damaged settings read as empty, so this write replaces them; the next one must keep the 900
  // beside its own field.
  localAppSettings.setPageWidth(900);
  localAppSettings.setIsReadQuickStart(true);
  expect([localAppSettings.getPageWidth(), localAppSettings.isReadQuickStart()]).toEqual([
    900,
    true,
  ]);
});

test("the theme follows the choice, the system and other pages", () => {
  let isDark = true;
  // A getter, so that the controller sees the current isDark whenever it asks, as with a real
  // media query.
  const media = Object.defineProperty(new EventTarget(), "matches", { get: () => isDark });
  vi.stubGlobal("matchMedia", () => media);
  const theme = () => document.documentElement.dataset.uiTheme;
  // Browsers send storage events only to the other pages, so the test has to dispatch them itself.
  const fromOtherPage = (key: string | null, newValue: string | null) =>
    dispatchEvent(new StorageEvent("storage", { key, newValue }));

  localStorage.setItem("tolvane.ui-theme", "purple");
  uiThemeController.start();
  // An unknown stored name falls back to "light" and not to the system, which is dark here.
  expect(theme()).toBe("light");
  uiThemeController.setPreference("system");
  expect([theme(), localStorage.getItem("tolvane.ui-theme")]).toEqual(["dark", "system"]);
  isDark = false;
  media.dispatchEvent(new Event("change"));
  expect(theme()).toBe("light");
  fromOtherPage("tolvane.ui-theme", "dark");
  // The system is light by now, but its change must not touch a theme that was chosen outright.
  media.dispatchEvent(new Event("change"));
  expect(theme()).toBe("dark");
  fromOtherPage(null, null);
  expect([theme(), uiThemeController.getPreference()]).toEqual(["light", "light"]);
  uiThemeController.stop();
});
