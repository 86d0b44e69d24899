/*
 * Runs the settings dialog in a browser page against a fake transport, whose requests each test
 * finds and answers by hand. The first test follows a hotkey and an option into the stored
 * settings, with a refused save between; the second follows a changed data folder up to the
 * restart request. Before each test the store gets a fresh user, so the tests don't depend on each
 * other's settings.
 */
import { beforeEach, expect, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import type { GeneralSettings } from "../../model/records/storeTypes.ts";
import { installFakeTransport } from "../../services/fakeTransport.ts";
import { renderForTest } from "../../ui/dom/renderForTest.tsx";
import { appStore } from "../../workspace/appStore.ts";
import { UserSettingsDialog } from "./UserSettingsDialog.tsx";

const locations = { dataLocation: "/data", dataBackupLocation: "/backup", appLogLocation: "/log" };
/**
 * Handed to the dialog as its props; the store may hold newer settings by the time of the save.
 */
const settings: GeneralSettings = { complexObject: { presetColors: ["#123456"] } };

let transport: ReturnType<typeof installFakeTransport>;
beforeEach(async () => {
  await page.viewport(800, 600);
  transport = installFakeTransport();
  keep(settings);
  // Vitest runs the returned function after each test, which takes the stubbed globals away again.
  return () => vi.unstubAllGlobals();
});

/**
 * Puts settings into the store directly, without a request, as if they had been loaded.
 */
const keep = (generalSettings: GeneralSettings) =>
  appStore.dispatch({
    type: "user_custom",
    func: (user) => ({ ...user, loading: false, settings: { generalSettings } }),
  });

/**
 * Renders the dialog and answers the request for the folders, so that the folders in use are known
 * before a test changes one.
 */
async function open(saveAllDocuments = async () => true) {
  const onClose = vi.fn();
  renderForTest(
    <UserSettingsDialog
      settings={settings}
      saveAllDocuments={saveAllDocuments}
      requestShortcutConfigure={() => {}}
      onClose={onClose}
    />,
  );
  await transport.find("offline-info").answer({ ...locations, zoomLevel: 0 });
  return onClose;
}

/**
 * Exact, because "OK" would otherwise match "OK and Restart" too.
 */
const button = (name: string) => page.getByRole("button", { name, exact: true });
const text = (part: string) => page.getByText(part, { exact: false });
/**
 * In the request complexObject is a JSON text within the JSON body, so it is parsed a second time
 * and laid flat beside the other settings.
 */
const readStored = () => {
  const { complexObject, ...general } = JSON.parse(transport.find("general-settings").body ?? "");
  return { ...general, ...JSON.parse(complexObject) };
};

test("a modifier is no hotkey; what is saved goes into the newest settings", async () => {
  const onClose = await open();
  const hotkey = page.getByLabelText("Alternative suggestion box hotkey");
  await userEvent.click(hotkey);
  // Shift alone is shown in the field but blocks OK until a full shortcut follows.
  await userEvent.keyboard("{Shift}");
  await expect.element(hotkey).toHaveValue("Shift");
  await expect.element(button("OK")).toBeDisabled();
  await userEvent.keyboard("{Control>}m{/Control}");
  // The backslash of a German keyboard would take the ß with it.
  const backslash = { key: "\\", keyCode: 219, modifierAltGraph: true, bubbles: true };
  // The field ignores a key pressed with AltGraph, so Ctrl+M must still stand there.
  hotkey.element().dispatchEvent(new KeyboardEvent("keydown", backslash));
  await expect.element(hotkey).toHaveValue("Ctrl+M");
  // This option counts as on while nothing is stored, so one click turns it off and false is
  // expected below.
  await userEvent.click(page.getByText("Insert Diagram Math with \\displaystyle"));
  // Changes the store while the dialog is open. The save must keep this colour, not the "#123456"
  // that the dialog was opened with.
  keep({ complexObject: { presetColors: ["#abcdef"] } });
  // The shortcuts have a dialog of their own, above this one.
  await userEvent.click(button("Editor Input Shortcut"));
  expect(onClose).not.toHaveBeenCalled();

  await userEvent.click(button("OK"));
  expect(readStored()).toMatchObject({
    presetColors: ["#abcdef"],
    displayStyleForDiagramMath: false,
    suggestionBoxTriggerShortcut: expect.stringContaining('"control":true'),
  });
  // A refusal keeps the dialog open with the server's reason, and a second OK sends the same
  // changes again.
  await transport.find("general-settings").answer({ message: "Locked" }, 422);
  await expect.element(page.getByText("Could not save settings. Locked")).toBeVisible();
  expect(onClose).not.toHaveBeenCalled();
  await userEvent.click(button("OK"));
  await transport.find("general-settings").answer({});
  expect(onClose).toHaveBeenCalledOnce();
});

test("another data folder asks for a restart, which waits for the documents", async () => {
  // The first call reports a document that can't be saved; later calls succeed.
  const saveAllDocuments = vi.fn(async () => true).mockResolvedValueOnce(false);
  const onClose = await open(saveAllDocuments);
  const change = async (location: string, exists: boolean) => {
    await userEvent.click(button("Change Data Location:"));
    await transport
      .find("request-change-data-location")
      .answer({ location, exists, lastChanged: 0, isOlder: true });
  };
  await change("/other", true);
  await expect.element(text("* Data exists in new location")).toBeVisible();
  await expect.element(text("that you use now are newer")).toBeVisible();
  // Back to the folder in use: even with exists set there is no move, so the plain OK returns and
  // the note goes.
  await change("/data", true);
  await expect.element(button("OK")).toBeEnabled();
  expect(text("* Data exists in new location").elements()).toEqual([]);

  await change("/other", false);
  await userEvent.click(button("OK and Restart"));
  await expect.element(text("A document could not be saved")).toBeVisible();
  // find throws when there is no such request: the refused document save must stop everything
  // before the settings are sent.
  expect(() => transport.find("general-settings")).toThrow();

  await userEvent.click(button("OK and Restart"));
  await transport.find("general-settings").answer({});
  // The folders are sent only after the settings were answered, and both of them although one
  // changed.
  const move = transport.find("save-data-location");
  expect(JSON.parse(move.body ?? "")).toEqual({
    dataLocation: "/other",
    dataBackupLocation: "/backup",
  });
  // The settings are stored by now, so the message must blame the folders alone.
  await move.answer({ message: "No space is left." }, 422);
  await expect.element(text("could not be updated. No space is left.")).toBeVisible();
  expect(onClose).not.toHaveBeenCalled();
});
