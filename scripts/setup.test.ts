import { spawn } from "node:child_process";
import { once } from "node:events";
import { mkdtempSync, rmSync, writeFileSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, test } from "vitest";

// On Windows a test can't press Ctrl+C.
test.skipIf(process.platform === "win32")(
  "Ctrl+C leaves no npm behind, which would install beside the next start",
  async () => {
    const folder = mkdtempSync(join(tmpdir(), "setup-"));
    // As npm does while it installs, it goes on.
    const npm = join(folder, "npm.js");
    writeFileSync(
      npm,
      'process.on("SIGINT", () => {}); console.log("on"); setInterval(() => {}, 9);',
    );
    const script = `import { run } from "${new URL("setup.mjs", import.meta.url)}"; await run("npm", []);`;
    const child = spawn(process.execPath, ["--input-type=module", "-e", script], {
      env: { ...process.env, npm_execpath: npm },
    });
    await once(child.stdout, "data");
    child.kill("SIGINT");
    // Its output stays open for as long as a program can write there.
    expect(await once(child, "close")).toEqual([1, null]);
    rmSync(folder, { recursive: true });
  },
);
