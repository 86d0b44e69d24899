// Shell scripts in place of the desktop's own programs, so that a test opens no real dialog or page.
import { writeFileSync } from "node:fs";
import { delimiter, join } from "node:path";
import { vi } from "vitest";

const isMac = process.platform === "darwin";
const programs = {
  fileDialog: isMac ? "osascript" : "zenity",
  opener: isMac ? "open" : "xdg-open",
};

export function writeStandIn(folder: string, kind: keyof typeof programs, script: string) {
  writeFileSync(join(folder, programs[kind]), `#!/bin/sh\n${script}\n`, { mode: 0o755 });
}

/** Until `vi.unstubAllEnvs`. */
export function useStandIns(folder: string) {
  vi.stubEnv("PATH", folder + delimiter + process.env.PATH);
  // One desktop prefers another dialog program.
  vi.stubEnv("XDG_CURRENT_DESKTOP", "");
}
