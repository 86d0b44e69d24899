/*
 * Checks `writeFileSafely` on a symbolic link with real files in a temporary folder.
 */
import { lstatSync, mkdtempSync, readdirSync, readFileSync, rmSync, symlinkSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import { expect, test } from "vitest";
import { writeFileSafely } from "./fileWriting.ts";

// Windows lets only some users make links.
test.skipIf(process.platform === "win32")(
  "what is written over a link goes where it leads, whatever the length of its name",
  () => {
    const folder = mkdtempSync(join(tmpdir(), "writing-"));
    // The name has 244 characters, close to the 255 that file systems commonly allow.
    const [file, link] = [join(folder, `${"a".repeat(240)}.pdf`), join(folder, "link.pdf")];
    writeFileSafely(file, "old");
    symlinkSync(file, link);
    writeFileSafely(link, "new");
    expect([readFileSync(file, "utf8"), lstatSync(link).isSymbolicLink()]).toEqual(["new", true]);
    // Just the file and its link: nothing temporary may stay behind.
    expect(readdirSync(folder)).toHaveLength(2);
    rmSync(folder, { recursive: true });
  },
);
