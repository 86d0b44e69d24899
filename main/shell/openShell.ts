/*
 * Brings up the private scheme, the browser and its window in that order, since the browser needs
 * the scheme's port as its proxy and the window needs the browser. Requests of the page pass
 * through the start watch on their way to the caller's answer function. The scheme closes when the
 * browser exits, and the watch ends with the window.
 */
import { join } from "node:path";
import { log } from "../log.ts";
import { type BrowserProcess, startBrowser } from "./browserProcess.ts";
import { BrowserWindow } from "./browserWindow.ts";
import { createDialogs } from "./dialogs.ts";
import { PageStart } from "./pageStart.ts";
import { type AnswerRequest, type PageSettings, PrivateScheme } from "./privateScheme.ts";
import { openExternal, openFolder } from "./systemOpen.ts";
import type { Shell } from "./types.ts";

export interface ShellOptions {
  readonly headless: boolean;
  /** For what the browser keeps: the page's storage, caches. */
  readonly folder: string;
  readonly answer: AnswerRequest;
  readonly page: PageSettings;
}

/** Opens the window. Its page is asked for as soon as `loadPage` is called. */
export async function openShell(
  options: ShellOptions,
): Promise<{ shell: Shell; loadPage: () => void }> {
  const start = new PageStart();
  const scheme = new PrivateScheme((request) => {
    start.hear(request.path);
    return options.answer(request);
  }, options.page);
  const proxyPort = await scheme.listen();
  let browser: BrowserProcess | undefined;
  try {
    browser = await startBrowser({
      headless: options.headless,
      folder: options.folder,
      scheme,
      proxyPort,
      directHosts: Object.values(options.page.services).map(({ host }) => host),
    });
    browser.exited.then(() => scheme.close());
    // The cookies have to be stored before loadPage lets the waiting request through, or the
    // redirected page would come back without its secret.
    await browser.pipe.call("Storage.setCookies", { cookies: scheme.cookies });
    const window = await BrowserWindow.open({
      browser,
      headless: options.headless,
      zoomHelperFolder: join(browser.folder, "zoom"),
      openExternal: (address) =>
        openExternal(address).catch((error) => log.warn("Link not opened: ", error.message)),
    });
    window.closed.then(() => start.end());
    const shell = { window, dialogs: createDialogs(window), openExternal, openFolder };
    return {
      shell,
      // Calling begin only starts the timer; window.load runs if the page stays silent.
      loadPage() {
        scheme.letIn();
        start.begin(() => window.load());
      },
    };
  } catch (error) {
    // If startBrowser itself failed there is no browser to close. A failing close is ignored, so
    // the caller gets the first error.
    browser?.pipe.call("Browser.close").catch(() => {});
    scheme.close();
    throw error;
  }
}
