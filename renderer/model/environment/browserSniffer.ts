// Tells browser and system by the user agent text, for the few places where engines differ.

export interface AgentInfo {
  readonly browser: { readonly name: string; readonly version: readonly string[] };
  readonly os: { readonly name: string };
}

/** The first match counts: Edge also calls itself Chrome, and Chrome also Safari. */
const browsers: readonly [name: string, pattern: RegExp][] = [
  ["edge", /\bEdge?\/([\d.]+)/],
  ["firefox", /\b(?:Firefox|FxiOS)\/([\d.]+)/],
  ["chrome", /\b(?:Chrome|Chromium|CriOS|HeadlessChrome)\/([\d.]+)/],
  ["safari", /\bVersion\/([\d.]+).*\bSafari\//],
];

/** A telephone names the desktop system that it is like, and Android names Linux. */
const systems: readonly [name: string, pattern: RegExp][] = [
  ["ios", /iPhone|iPad|iPod/],
  ["android", /Android/],
  ["macos", /Mac OS X|Macintosh/],
  ["windows", /Windows/],
  ["linux", /Linux|X11/],
  ["firefoxos", /\((?:Mobile|Tablet);.*Gecko\/.*Firefox\//],
];

export function parseUserAgent(userAgent: string): AgentInfo {
  const browser = browsers.find(([, pattern]) => pattern.test(userAgent));
  const version = browser?.[1].exec(userAgent)?.[1] ?? "";
  return {
    browser: { name: browser?.[0] ?? "", version: version.split(".") },
    os: { name: systems.find(([, pattern]) => pattern.test(userAgent))?.[0] ?? "" },
  };
}
