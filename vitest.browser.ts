import { type PlaywrightProviderOptions, playwright } from "@vitest/browser-playwright";
import { type Browser, type BrowserContextOptions, chromium } from "playwright";

type LaunchOptions = PlaywrightProviderOptions["launchOptions"];

/**
 * The pages of one browser share its clipboard, and a test would paste what another one copies:
 * each page that runs tests has a browser of its own.
 */
export function browserPerPage(launchOptions: LaunchOptions): ReturnType<typeof playwright> {
  const option = playwright({ launchOptions });
  return {
    ...option,
    // It would start one browser for all.
    prewarm: undefined,
    providerFactory: (project) => {
      const { headless } = project.config.browser;
      const browser = createBrowsers({ ...launchOptions, headless });
      return Object.assign(option.providerFactory(project), { browser });
    },
  };
}

/** What the provider asks of its browser: a context for each page, and an end. */
function createBrowsers(launchOptions: LaunchOptions) {
  const browsers: Browser[] = [];
  return {
    newContext: async (options?: BrowserContextOptions) => {
      const browser = await chromium.launch(launchOptions);
      browsers.push(browser);
      return browser.newContext(options);
    },
    close: () => Promise.all(browsers.map((browser) => browser.close())),
  };
}
