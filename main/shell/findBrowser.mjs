// Plain JavaScript, since the set-up asks it before anything is built.
import { existsSync } from "node:fs";
import { delimiter, join } from "node:path";

const programNames = [
  "chromium",
  "chromium-browser",
  "google-chrome",
  "google-chrome-stable",
  "microsoft-edge",
  "microsoft-edge-stable",
  "brave-browser",
];

const macApplications = ["Chromium", "Google Chrome", "Microsoft Edge", "Brave Browser"];

const windowsPrograms = [
  "Google\\Chrome\\Application\\chrome.exe",
  "Microsoft\\Edge\\Application\\msedge.exe",
  "Chromium\\Application\\chrome.exe",
];

/**
 * The browser that shows the window: the one that the user names in TOLVANE_BROWSER, else one of
 * the PATH, else one in the usual places.
 * @returns {string | undefined}
 */
export function findBrowser() {
  if (process.env.TOLVANE_BROWSER) return process.env.TOLVANE_BROWSER;
  return candidates().find((path) => existsSync(path));
}

/** @returns {string[]} */
function candidates() {
  if (process.platform === "darwin") {
    return macApplications.map((name) => `/Applications/${name}.app/Contents/MacOS/${name}`);
  }
  if (process.platform === "win32") {
    const { ProgramFiles, "ProgramFiles(x86)": ProgramFiles86, LOCALAPPDATA } = process.env;
    return [ProgramFiles, ProgramFiles86, LOCALAPPDATA]
      .filter((folder) => folder !== undefined)
      .flatMap((folder) => windowsPrograms.map((program) => join(folder, program)));
  }
  const folders = [...(process.env.PATH ?? "").split(delimiter), "/usr/bin", "/snap/bin"];
  return programNames.flatMap((name) => folders.map((folder) => join(folder, name)));
}
