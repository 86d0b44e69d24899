/*
 * Checks what the bar says while a spell check dictionary loads, fails and is tried again. Each
 * case mounts a bar, sends events through its ref and reads the status from the page. A failure
 * outlives the bar that was told of it, so the steps of the second test build on each other.
 */
import { createRef } from "react";
import { expect, test, vi } from "vitest";
import { page, userEvent } from "vitest/browser";
import type { SpellCheckLoadingEvent } from "../../editor-view/types.ts";
import { batchedUpdates } from "../../ui/dom/batchedUpdates.ts";
import { renderForTest } from "../../ui/dom/renderForTest.tsx";
import { DocumentInfoBar } from "./DocumentInfoBar.tsx";

function render(spellCheckLanguage: string, retry = vi.fn()) {
  const bar = createRef<DocumentInfoBar>();
  renderForTest(
    <DocumentInfoBar
      ref={bar}
      spellCheckLanguage={spellCheckLanguage}
      onRetryLoadingSpellCheck={retry}
      docZoom={100}
      onDocZoomChange={() => {}}
      fullScreen={false}
      onFullScreenToggle={() => {}}
      hidden={false}
      requestScrollContainer={() => null}
      isReadonly={false}
      requestRootEditArea={() => null}
      requestOpenPageSettings={() => {}}
    />,
  );
  return (language: string, event: SpellCheckLoadingEvent) =>
    batchedUpdates.in(() => bar.current?.handleSpellCheckLoadingEvent(language, event));
}

/**
 * Undefined when the page has no status at all, which is how a silent bar is recognized.
 */
const readStatus = () => document.querySelector<HTMLElement>(".spell-status")?.textContent;
const failed = { type: "spell-check-loaded-result", status: "error", errMsg: "No file" } as const;

// 512 of 1023 is 50.048 percent, shown as 50.05. The total 1023 is still in bytes, while 1,048,575
// is one byte short of a MiB and would round to 1024.0 KiB, so the larger unit is expected.
test.each<[SpellCheckLoadingEvent["type"], unknown, string]>([
  ["dic-loading-result", "started", "Spell Check Dictionary Loading ..."],
  ["dic-loading-result", { loaded: 512, total: 1023 }, "50.05% (Total: 1023 B)"],
  ["dic-loading-result", { loaded: 5_242_880, total: 10_485_760 }, "50.00% (Total: 10.0 MiB)"],
  ["dic-loading-result", { loaded: 0, total: 1_048_575 }, "0.00% (Total: 1.0 MiB)"],
])("%s %j shows in the bar", (type, data, text) => {
  render("fr")("fr", { type, data } as SpellCheckLoadingEvent);
  expect(readStatus()).toContain(text);
});

test("a dictionary that failed is known to each document of its language, until it loads", async () => {
  await page.viewport(1000, 500);
  // The event is about another language than the bar's, so this bar stays silent, but the next bar
  // for "de" knows of the failure.
  render("en-us")("de", failed);
  expect(readStatus()).toBeUndefined();
  const retry = vi.fn();
  const send = render("de", retry);
  await userEvent.click(page.getByText("[Details]"));
  expect(readStatus()).toContain("No file");
  await userEvent.click(page.getByText("[Retry]"));
  expect(retry).toHaveBeenCalledOnce();
  expect(readStatus()).toBe("Retrying Loading Spell Check...");
  send("de", { type: "spell-check-loaded-result", status: "ok" });
  expect(readStatus()).toBeUndefined();
  // A newly mounted bar shows that the remembered failure is gone, not just hidden in the bar that
  // got the success.
  render("de");
  expect(readStatus()).toBeUndefined();
});
