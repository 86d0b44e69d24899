/*
 * Runs the dictionary manager in a real browser page against a faked fetch, and tests the parser
 * of character ranges on its own. A small host component stands in for the application: it keeps
 * the settings that the dialog hands over and renders again with them. The first test is one long
 * story in which each step builds on the settings left by the step before.
 */
import { Component } from "react";
import { afterEach, expect, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import type { UserSpellCheckInfo } from "../../model/records/storeTypes.ts";
import { modalService } from "../../ui/dialogs/modalService.tsx";
import { renderForTest } from "../../ui/dom/renderForTest.tsx";
import "../../ui/theme.css";
import { DictionaryManagerDialog } from "./DictionaryManagerDialog.tsx";
import { unicodeRanges } from "./unicodeRanges.ts";

const ModalRoot = modalService.getModalDialogContainer();
/**
 * Kept outside the component so that the test can set it before rendering and read it afterwards.
 */
let info: UserSpellCheckInfo | undefined;

class Manager extends Component {
  /**
   * React doesn't notice a change to a module variable, so the new settings reach the dialog only
   * through forceUpdate.
   */
  private readonly change = async (next: UserSpellCheckInfo) => {
    info = next;
    this.forceUpdate();
  };

  override render() {
    return (
      <>
        <ModalRoot />
        <DictionaryManagerDialog
          spellCheckInfo={info}
          onSpellCheckInfoChange={this.change}
          onClose={() => {}}
        />
      </>
    );
  }
}

// Gives back the real fetch, even when a test fails halfway.
afterEach(() => vi.restoreAllMocks());

/**
 * Dialogs can lie over each other with buttons of the same name; the last in the document is
 * taken. The exact match keeps "Remove" from also finding "Remove [en-us] English (United
 * States)".
 */
const press = (name: string) => page.getByRole("button", { name, exact: true }).last().click();
const field = (label: string) => page.getByLabelText(label, { exact: true });

test("a language is added, changed and removed, and the host hears of it first", async () => {
  const sent: [string | undefined, unknown][] = [];
  let answer = new Response(JSON.stringify({ message: "No such file" }), { status: 422 });
  // Reads the answer variable at each call, so the test can turn the host from refusing to
  // accepting. A response body can be read only once, hence the clone.
  vi.spyOn(globalThis, "fetch").mockImplementation(async (_address, options) => {
    sent.push([options?.method, JSON.parse(String(options?.body))]);
    return answer.clone();
  });
  info = { ignoreWords: "mine" };
  renderForTest(<Manager />);
  await press("Add Language");
  await press("OK");
  await expect.element(page.getByText(".dic and .aff are empty")).toBeVisible();
  await userEvent.fill(field("Hunspell .dic Url:"), "https://a.org/x.dic");
  await userEvent.fill(field("Hunspell .aff Url:"), "https://a.org/x.aff");
  await press("OK");
  await expect.element(page.getByText("No such file")).toBeVisible();
  // A refusal by the host leaves the settings untouched, and the dialog stays open for the next
  // press of OK.
  expect(info).toEqual({ ignoreWords: "mine" });

  answer = new Response("{}");
  await press("OK");
  const name = "[en-us] English (United States)";
  await press(`Edit ${name}`);
  const [added] = info?.addedDics ?? [];
  // The host is sent only the id and the dic part, not the whole record.
  expect(sent.at(-1)).toEqual(["POST", { id: added?.id, dic: added?.dic }]);
  await press("OK");
  // Saving without an edit still raises the version to 1.
  await vi.waitFor(() => expect(info?.addedDics).toEqual([{ ...added, ver: 1 }]));

  await press(`Remove ${name}`);
  await press("Remove");
  // Removing the last language leaves an empty list, not a missing member, and the ignored words
  // survive.
  await vi.waitFor(() => expect(info).toEqual({ ignoreWords: "mine", addedDics: [] }));
  expect(sent.at(-1)?.[0]).toBe("DELETE");
});

test.each([
  ["\\u0041-\\u005A \\u1F600-\\u1F64F", [65, 90, 0x1f600, 0x1f64f]],
  ["65-90", [65, 90]],
  ["x41", [65, 0]],
  ["", []],
])("%s names characters", (text, bounds) => {
  const ranges = unicodeRanges.parse(text);
  expect(ranges.flatMap(({ from, to }) => [from, to])).toEqual(bounds);
  // Formatting and parsing again must give the same ranges, though the text may be written
  // differently.
  expect(unicodeRanges.parse(unicodeRanges.format(ranges))).toEqual(ranges);
});
