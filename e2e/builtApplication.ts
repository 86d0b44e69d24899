import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { vi } from "vitest";
import type { Application, ApplicationOptions } from "../main/application.ts";

type Start = (options: ApplicationOptions) => Promise<Application | undefined>;

export const builtFile = new URL("../dist/main/index.js", import.meta.url);

/** A user's folder of its own, which this process and its children take for everything. */
export function createUserFolder() {
  const folder = mkdtempSync(join(tmpdir(), "tolvane Jürgen "));
  process.env.XDG_CONFIG_HOME = folder;
  return {
    path: join(folder, "Tolvane Notebook"),
    // The browser's last processes may still write.
    remove: () => rmSync(folder, { recursive: true, force: true, maxRetries: 10 }),
  };
}

/** Starts what `npm run build` made, without a visible window, and waits for its page. */
export async function startBuilt(): Promise<Application> {
  const { startApplication }: { startApplication: Start } = await import(builtFile.href);
  const application = await startApplication({ headless: true });
  if (!application) throw new Error("The application runs already.");
  await waitUntil(
    application,
    "location.pathname === '/index.html' && document.readyState === 'complete'",
  );
  return application;
}

/** Ends it as a log-out does. */
export async function stopAsSystem(application: Application) {
  const { saveAndStop }: { saveAndStop: (application: Application) => Promise<void> } =
    await import(builtFile.href);
  await saveAndStop(application);
}

/** Until an expression of the page is true, for as long as the test itself may take. A page that is
 * being loaded answers with an error. */
export const waitUntil = ({ shell }: Application, expression: string) =>
  vi.waitUntil(() => shell.window.evaluate(expression).catch(() => false), {
    timeout: 100_000,
    interval: 50,
  });

/** Loads the page anew. What is asked next is asked of the new one. */
export async function reloadPage(application: Application) {
  await application.shell.window.evaluate("void (globalThis.isOldPage = true)");
  await application.shell.window.command("Page.reload");
  await waitUntil(application, "!globalThis.isOldPage && document.readyState === 'complete'");
}

/** Until the first element that fits shows such a text. */
export const waitForText = (application: Application, selector: string, text: RegExp) =>
  waitUntil(
    application,
    `${text}.test(document.querySelector(${JSON.stringify(selector)})?.innerText ?? "")`,
  );

/** Until such a document is open and takes what is typed; an earlier key would be lost. */
export async function waitForCaret(application: Application, text: RegExp) {
  await waitForText(application, "math-type", text);
  await waitUntil(application, "!!document.activeElement?.matches('math-type textarea')");
}

export interface Answer {
  readonly status: number;
  readonly headers: Readonly<Record<string, string>>;
  readonly body: unknown;
}

/** A request as the page's own code would send it. */
export async function request(
  { shell }: Application,
  path: string,
  options: { method?: string; body?: unknown } = {},
): Promise<Answer> {
  const { method = options.body === undefined ? "GET" : "POST", body } = options;
  const text = typeof body === "string" || body === undefined ? body : JSON.stringify(body);
  const answer = await shell.window.evaluate(`fetch(${JSON.stringify(path)}, ${JSON.stringify({
    method,
    headers: { "Content-Type": "application/json" },
    body: text,
  })}).then(async (response) => ({
    status: response.status,
    headers: Object.fromEntries(response.headers),
    body: await response.text(),
  }))`);
  const { body: answered, ...rest } = answer as Answer & { body: string };
  return {
    ...rest,
    body: rest.headers["content-type"]?.includes("json") ? JSON.parse(answered) : answered,
  };
}
