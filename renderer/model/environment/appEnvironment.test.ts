/*
 * Builds environments from hand-made scopes and checks their answers, so no browser page is
 * needed. The helper turns a query text into an address, and extra fields add a navigator or a
 * storage. The constructor reads the query, the user agent and the view mode once, so every case
 * makes a new environment.
 */
import { expect, test } from "vitest";
import { AppEnvironment } from "./appEnvironment.ts";

function open(query: string, fields: object = {}) {
  // "?a=1#-dark-mode-" gives the search "?a=1" and the hash "-dark-mode-". The hash goes into href
  // alone, where markers are looked for.
  const [search = "", hash = ""] = query.split("#");
  return new AppEnvironment({
    location: { href: `http://page/${search}#${hash}`, search },
    ...fields,
  });
}

test("without a page every switch keeps its default", () => {
  const environment = new AppEnvironment({});
  expect(environment.isMobileOrTablet()).toBe(false);
  expect(environment.getDelayToShowProgress()).toBe(40);
  expect(environment.casSupport()).toBe(false);
});

// A delay of 0 is falsy and falls back to 40, while the undo time accepts any run of digits, so 0
// stands and -5 gives 1000. The broken "%zz" empties the whole query, so cas-support=1 is lost
// with it. Text after a second "=" is dropped.
test.each([
  ["?lazy-render-delay-time=0", "getDelayToShowProgress", 40],
  ["?lazy-render-delay-time=25ms", "getDelayToShowProgress", 25],
  ["?test-undo-group-ms=0", "getHistoryGroupingIntervalMs", 0],
  ["?test-undo-group-ms=-5", "getHistoryGroupingIntervalMs", 1000],
  ["?cas-support=false", "casSupport", true],
  ["?cas-support=", "casSupport", false],
  ["?cas-support=1&x=%zz", "casSupport", false],
  ["?evaluation-api-url=https%3A%2F%2Fa%2Fb=c", "getEvaluationApiUrl", "https://a/b"],
  ["?evaluation-api-url=javascript:x", "getEvaluationApiUrl", undefined],
  ["?a=1#-dark-mode-", "isDarkMode", true],
] as const)("%s: %s gives %s", (query, question, answer) => {
  expect(open(query)[question]()).toBe(answer);
});

test("a blocked storage shows the desktop view", () => {
  const blocked = {
    get localStorage(): Storage {
      throw new Error("denied");
    },
  };
  expect(new AppEnvironment(blocked).isMobileOrTablet()).toBe(false);
});

test("a tablet that calls itself a Mac is told by its touch points, in the touch layout", () => {
  const navigator = { userAgent: "", platform: "MacIntel", maxTouchPoints: 5 };
  const storage = (mode: string) => ({ localStorage: { getItem: () => mode } });
  // The touch points make it an iPad both times; the stored view mode alone decides.
  expect(open("", { navigator, ...storage("desktop") }).isIos()).toBe(false);
  expect(open("", { navigator, ...storage("mobile") }).isIos()).toBe(true);
});

const webkit = "AppleWebKit/537.36 (KHTML, like Gecko)";
// The order of the patterns matters: the Edge row also holds Chrome/120.0 but must give 121, and
// the iPhone row also holds "Mac OS X".
test.each([
  [`(X11; Linux x86_64) ${webkit} Chrome/156.0.0.0 Safari/537.36`, "chrome", 156, "linux"],
  [`(Windows NT 10.0) ${webkit} Chrome/120.0 Safari/537.36 Edg/121.0`, "edge", 121, "windows"],
  [`(Macintosh; Mac OS X 10_15) ${webkit} Version/17.4 Safari/605`, "safari", 17, "macos"],
  [`(iPhone; CPU iPhone OS 17 like Mac OS X) ${webkit} Version/17.0 Safari/6`, "safari", 17, "ios"],
  ["(Android 14; Mobile; rv:125.0) Gecko/125.0 Firefox/125.0", "firefox", 125, "android"],
  ["(Mobile; rv:26.0) Gecko/26.0 Firefox/26.0", "firefox", 26, "firefoxos"],
])("%s", (agent, browser, version, os) => {
  const environment = open("", { navigator: { userAgent: `Mozilla/5.0 ${agent}` } });
  expect(environment.browserName).toBe(browser);
  expect(environment.getBrowserMajorVersion()).toBe(version);
  expect(environment.getOsName()).toBe(os);
});
