// Writing, saving and opening again, as somebody does it at the window.
import { join } from "node:path";
import Database from "better-sqlite3";
import { afterEach, beforeEach, expect, test, vi } from "vitest";
import type { Application } from "../main/application.ts";
import { createUserFolder, request, startBuilt } from "./builtApplication.ts";
import { pressControl, typeText } from "./keyboard.ts";

vi.setConfig({ testTimeout: 60_000 });

let user: ReturnType<typeof createUserFolder>;
beforeEach(() => {
  user = createUserFolder();
});
afterEach(() => user.remove());

test("what is written and saved is there after a restart", async () => {
  const first = await startBuilt();
  await waitForText(first, "math-type", /Welcome/);
  await typeText(first, "Area $x^2\\frac\na\tb");
  await waitForText(first, ".save-button", /^Save$/);
  await pressControl(first, "s");
  await waitForText(first, ".save-button", /^Saved$/);
  const written = await readText(first, "math-type");
  expect(written).toMatch(/^Area\s+x\s*2/);
  const { body } = await request(first, "/api/documents/active2");
  const stored = JSON.parse((body as ActiveDocument).documentResponse.data);
  expect(stored.lines[0].blocks).toMatchObject([
    { text: "Area " },
    {
      text: "\\inline-math",
      elements: {
        mathValue: {
          lines: [
            {
              blocks: [
                { text: "x" },
                {
                  text: "\\power",
                  elements: { powerValue: { lines: [{ blocks: [{ text: "2" }] }] } },
                },
                {
                  text: "\\frac",
                  elements: {
                    value: { lines: [{ blocks: [{ text: "a" }] }] },
                    sub1: { lines: [{ blocks: [{ text: "b" }] }] },
                  },
                },
              ],
            },
          ],
        },
      },
    },
    { text: expect.stringContaining("Welcome") },
  ]);
  // Nothing is unsaved, so nothing is asked.
  await first.shell.window.close();
  expect(await first.finished).toBe("quit");

  const second = await startBuilt();
  await waitForText(second, "math-type", /Area/);
  expect(await readText(second, "math-type")).toBe(written);
  expect(await second.shell.window.evaluate("document.title")).toBe("Welcome Document");
  await second.stop();
});

test("a save that fails says so above the text, which stays until the store takes it", async () => {
  const application = await startBuilt();
  await waitForText(application, "math-type", /Welcome/);
  const other = new Database(join(user.path, "db-data", "database.sqlite"));
  other.exec("BEGIN EXCLUSIVE");
  await typeText(application, "Mine ");
  await pressControl(application, "s");
  await waitForText(application, "warning-error-region error", /./);
  expect(await readText(application, "math-type")).toContain("Mine Welcome");
  await waitForText(application, ".save-button", /^Save$/);

  // The window asks before it takes unsaved work with it.
  await application.shell.window.close();
  await waitForText(application, "confirm-dialog", /Unsaved Document/);
  await application.shell.window.evaluate(
    "[...document.querySelectorAll('modal-footer button')].find((b) => b.innerText === 'No').click()",
  );

  other.exec("ROLLBACK");
  other.close();
  await pressControl(application, "s");
  await waitForText(application, ".save-button", /^Saved$/);
  expect(await readText(application, "warning-error-region error")).toBeNull();
  await application.stop();
});

interface ActiveDocument {
  readonly documentResponse: { readonly data: string };
}

const readText = async ({ shell }: Application, selector: string) =>
  shell.window.evaluate(`document.querySelector(${JSON.stringify(selector)})?.innerText ?? null`);

async function waitForText(application: Application, selector: string, text: RegExp) {
  await vi.waitUntil(async () => text.test(String((await readText(application, selector)) ?? "")), {
    timeout: 15_000,
    interval: 50,
  });
}
