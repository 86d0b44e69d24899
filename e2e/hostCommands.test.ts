// The host's commands as the page calls them, with stand-ins for the desktop's programs.
import { existsSync, mkdirSync, readFileSync, rmSync, writeFileSync } from "node:fs";
import { join } from "node:path";
import { afterAll, beforeAll, beforeEach, expect, test, vi } from "vitest";
import type { Application } from "../main/application.ts";
import { createUserFolder, request, startBuilt } from "./builtApplication.ts";
import { useStandIns, writeStandIn } from "./standIns.ts";

const user = createUserFolder();
/**
 * Lies beside the application's folder within the same temporary one, so removing the user's
 * folder removes it too.
 */
const files = `${user.path} files`;
const pixel =
  "iVBORw0KGgoAAAANSUhEUgAAAAEAAAABCAYAAAAfFcSJAAAADUlEQVR42mNk+M9QDwADhgGAWjR9awAAAABJRU5ErkJggg==";

let application: Application;

beforeAll(async () => {
  mkdirSync(files, { recursive: true });
  // Each call takes the next line of the prepared answers; without one the user has cancelled.
  writeStandIn(
    files,
    "fileDialog",
    `cd "${files}"
    echo "$*" | tr "\\n" " " >> asked
    echo >> asked
    head -n 1 answers
    tail -n +2 answers > rest
    mv rest answers`,
  );
  // Records what it was asked to open, under a full path because it doesn't change its directory.
  writeStandIn(files, "opener", `echo "$1" >> "${files}/opened"`);
  useStandIns(files);
  application = await startBuilt();
});

afterAll(async () => {
  // By now this is the application that the last test started, as the first one has ended itself
  // to relaunch.
  await application.stop();
  vi.unstubAllEnvs();
  user.remove();
});

beforeEach(() => {
  // Drops answers that an earlier test left over, which would otherwise be given to the next
  // dialog.
  choose();
  rmSync(join(files, "asked"), { force: true });
});

test("a PDF gets its extension, and replaces no other file without a question", async () => {
  const plain = join(files, "notes");
  choose(plain);
  const answer = await post("api/commands/save-as-pdf", { defaultFileName: "Mine.pdf" });
  expect(answer).toMatchObject({ status: 200, body: { path: `${plain}.pdf` } });
  expect(readFileSync(`${plain}.pdf`, "latin1")).toMatch(/^%PDF-/);
  expect(asked()).toEqual([expect.stringMatching(/Save as PDF file.*Mine\.pdf/)]);

  writeFileSync(`${plain}.pdf`, "older");
  // The first answer gets its extension and so meets the existing file. A second dialog follows
  // and takes the other path.
  choose(plain, join(files, "other.pdf"));
  await post("api/commands/save-as-pdf", {});
  // The list still holds the question of the first request at 0. This request asked at 1 and again
  // at 2, now suggesting the name with its extension.
  expect(asked()[2]).toContain(`${plain}.pdf`);
  expect(readFileSync(`${plain}.pdf`, "latin1")).toBe("older");
  expect(existsSync(join(files, "other.pdf"))).toBe(true);

  choose(join(files, "missing folder/notes.pdf"));
  expect((await post("api/commands/save-as-pdf", {})).status).toBe(422);
  // Cancelling is no failure here: the status stays 200 and the path is absent.
  choose();
  expect(await post("api/commands/save-as-pdf", {})).toMatchObject({ status: 200, body: {} });
});

test("images come from the dialog or as data, and can do nothing of their own", async () => {
  const image = join(files, "image.png");
  writeFileSync(image, Buffer.from(pixel, "base64"));
  const request1 = { filePath: image };
  // A path counts only after the user has picked it in a dialog. The same request succeeds below,
  // once the dialog has returned this file.
  expect(await post("api/images/request-image", request1)).toMatchObject(refusal("file dialog"));
  choose(image);
  expect((await post("api/commands/get-file-dialog")).body).toEqual(request1);
  const { link } = (await post("api/images/request-image", request1)).body as { link: string };
  expect(await get(link)).toMatchObject({
    status: 200,
    headers: {
      "content-type": "image/png",
      "x-content-type-options": "nosniff",
      "content-security-policy": expect.stringContaining("sandbox"),
    },
  });

  // Being chosen isn't enough, since the content has to be an image as well.
  choose("/etc/passwd");
  expect(await post("api/images/request-image", {})).toMatchObject(refusal("not an image"));
  choose();
  expect(await post("api/images/request-image", {})).toMatchObject(refusal("dialog cancelled"));

  // Sent under the wrong type on purpose: the stored type follows the content, not what the sender
  // declares.
  const svg = Buffer.from("<svg xmlns='http://www.w3.org/2000/svg'/>").toString("base64");
  const uploaded = await post("api/images/upload-image", `data:image/png;base64,${svg}`);
  const { headers } = await get((uploaded.body as { link: string }).link);
  expect(headers["content-type"]).toBe("image/svg+xml");
  const text = await post("api/images/upload-image", "data:image/png;base64,aGVsbG8=");
  expect(text).toMatchObject(refusal("not an image"));

  // The chosen name has no extension and gets the one of the image's type, while the bytes stay as
  // they were.
  choose(join(files, "copy"));
  expect(await post("api/images/download-image", { url: link })).toMatchObject({ body: {} });
  expect(readFileSync(join(files, "copy.png"), "base64")).toBe(pixel);
  expect((await post("api/images/copy-image-to-clipboard", { url: link })).body).toEqual({
    handled: true,
  });
  const unknown = { url: "data-resources/unknown" };
  expect((await post("api/images/copy-image-to-clipboard", unknown)).body).toEqual({
    handled: false,
  });
});

test("bad requests are answered, and the host goes on", async () => {
  // Strings go out as they are, so the first body is broken JSON. The second can be parsed, but a
  // list is refused with the same message.
  const cases = [
    ["api/images/request-image", "{", "not valid JSON"],
    ["api/check-unknown-fonts", "[]", "not valid JSON"],
    ["api/images/download-image", { url: "../config.json" }, "no stored image"],
    ["api/nothing", {}, "Route not found"],
    ["index.html", {}, "only be read"],
  ] as const;
  for (const [path, body, message] of cases) {
    expect(await post(path, body)).toMatchObject(refusal(message));
  }
  // Encoded dots and slashes keep the browser from resolving the path itself, so the host has to
  // refuse them after decoding.
  for (const path of ["%2e%2e%2f%2e%2e%2fpackage.json", "fonts/..%2fpackage.json", "fonts%2f.."]) {
    expect(await get(path)).toMatchObject(refusal("There is no file"));
  }
  // An ordinary request after all the refusals shows that the host still answers.
  expect(await post("api/check-unknown-fonts", { fonts: ["No Such Font"] })).toMatchObject({
    body: { fonts: ["No Such Font"] },
  });
});

test("an archive goes out and comes back through the dialogs", async () => {
  const { tree } = (await get("api/init2")).body as { tree: { documents: { id: string }[] } };
  const nodes = tree.documents.map(({ id }) => ({ id, type: "document" }));
  choose(join(files, "archive"));
  expect((await post("api/request-save-as-zip", { nodes })).status).toBe(200);
  // The name was chosen without an extension, so this also checks that the export added it.
  choose(join(files, "archive.tolvane"));
  const imported = await post("api/request-import-from-zip");
  expect(JSON.stringify(imported.body).match(/Welcome Document/g)).toHaveLength(2);
  choose();
  // By this code the page knows that there is nothing to report.
  const cancelled = { status: 422, body: { message: "dialog cancelled", errorCode: 1 } };
  expect(await post("api/request-import-from-zip")).toMatchObject(cancelled);
  expect(await post("api/request-save-as-zip", { nodes })).toMatchObject(cancelled);
});

test("the data folder moves with everything in it", async () => {
  const newFolder = join(files, "new place");
  mkdirSync(newFolder);
  const { dataLocation, dataBackupLocation } = (await get("api/commands/offline-info"))
    .body as Record<string, string>;
  // Moves the data alone; the backup folder is sent back unchanged.
  const folders = { dataLocation: newFolder, dataBackupLocation };
  // As with images, the folder is refused until a dialog has returned it, which happens further
  // down.
  expect(await post("api/commands/save-data-location", folders)).toMatchObject(
    refusal("folder dialog"),
  );
  expect(await post("api/commands/request-open-location", "/etc")).toMatchObject(refusal("none"));
  await post("api/commands/request-open-location", dataLocation);
  // The opener is a process of its own and may write later. Reading a file that isn't there
  // throws, and the wait tries again.
  await vi.waitFor(() =>
    expect(readFileSync(join(files, "opened"), "utf8")).toBe(`${dataLocation}\n`),
  );

  choose(newFolder);
  expect((await get("api/commands/request-change-data-location")).body).toEqual({
    location: newFolder,
    exists: false,
  });
  const { window } = application.shell;
  // Pretends that the page has unsaved changes. The void keeps the object from becoming the result
  // of the evaluation.
  await window.evaluate("void (globalThis.mathapp = { anyUnsavedDoc: () => true })");
  expect(await post("api/commands/save-data-location", folders)).toMatchObject(refusal("unsaved"));
  // Without this the move below would be refused as well.
  await window.evaluate("void (globalThis.mathapp = undefined)");

  // Taken before the move, to be compared with what the new start reads from the new folder.
  const before = (await get("api/init2")).body;
  expect((await post("api/commands/save-data-location", folders)).status).toBe(200);
  // What came now would be missing in the copy.
  expect((await post("api/document", { name: "late" })).status).toBe(422);
  expect(await application.finished).toBe("relaunch");

  // Goes into the shared variable, so that the cleanup stops this one.
  application = await startBuilt();
  expect((await get("api/init2")).body).toEqual(before);
  expect((await get("api/commands/offline-info")).body).toMatchObject(folders);
});

function choose(...answers: string[]) {
  // Replaces the earlier answers instead of adding to them. Without arguments the file is empty,
  // which the dialog takes as cancelled.
  writeFileSync(join(files, "answers"), answers.map((answer) => `${answer}\n`).join(""));
}

function asked(): string[] {
  // One entry for each dialog since the test began, oldest first. It throws if there was none,
  // because the file is then missing.
  return readFileSync(join(files, "asked"), "utf8").trim().split("\n");
}

function get(path: string) {
  return request(application, path);
}

/**
 * The empty string is sent as an empty body, for commands that take no data.
 */
function post(path: string, body: unknown = "") {
  return request(application, path, { method: "POST", body });
}

function refusal(part: string) {
  // Matches by a part of the message, so a request that fails for another reason doesn't pass.
  return { status: 422, body: { message: expect.stringContaining(part) } };
}
