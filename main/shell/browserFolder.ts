// Where the browser keeps its profile. It can't start without one.
import { accessSync, constants, mkdirSync, mkdtempSync, rmSync } from "node:fs";
import { homedir, tmpdir } from "node:os";
import { join } from "node:path";
import { log } from "../log.ts";

/** The wished folder, or another one where this browser can't write there. */
export function browserFolder(program: string, wished: string): string {
  // Such a browser sees no hidden folders, and ours lies in one.
  if (program.startsWith("/snap/")) {
    return join(homedir(), "snap", "chromium", "common", "Tolvane Notebook");
  }
  try {
    mkdirSync(wished, { recursive: true });
    accessSync(wished, constants.W_OK);
    return wished;
  } catch (error) {
    log.warn("The browser keeps its data for this session only: ", error);
    const folder = mkdtempSync(join(tmpdir(), "tolvane-browser-"));
    process.once("exit", () => rmSync(folder, { recursive: true, force: true }));
    return folder;
  }
}
