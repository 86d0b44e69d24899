// Plain JavaScript, since the set-up asks it before anything is built.
import { existsSync, realpathSync } from "node:fs";
import { homedir } from "node:os";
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
  "BraveSoftware\\Brave-Browser\\Application\\brave.exe",
];

/**
 * The browsers that may show the window, the best one first: the one that the user names in
 * TOLVANE_BROWSER, else those of the PATH and of the usual places. Not every one has to work.
 * @returns {string[]}
 */
export function findBrowsers() {
  if (process.env.TOLVANE_BROWSER) return [process.env.TOLVANE_BROWSER];
  /** @type {Map<string, string>} */
  const found = new Map();
  for (const path of candidates()) {
    if (!existsSync(path)) continue;
    // Several names may lead to one program; those of snaps all do, and the name decides.
    const program = path.startsWith("/snap/") ? path : realpathSync(path);
    if (!found.has(program)) found.set(program, path);
  }
  return [...found.values()];
}

/** @returns {string[]} */
function candidates() {
  if (process.platform === "darwin") {
    return ["/Applications", join(homedir(), "Applications")].flatMap((folder) =>
      macApplications.map((name) => join(folder, `${name}.app/Contents/MacOS/${name}`)),
    );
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
