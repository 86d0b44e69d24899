/*
 * Runs one importer twice over a small archive, with fetch and the image uploader replaced. The
 * first run breaks at the first image and the second completes. The recorded requests and saved
 * bodies then show what was repeated and where each image link ended up.
 */
import { afterEach, expect, test, vi } from "vitest";
import { CancellationToken } from "../../model/environment/asyncUtils.ts";
import { imageUploader } from "../../services/imageUploader.ts";
import { writeZip } from "../writeZip.ts";
import { ArchiveImporter } from "./ArchiveImporter.ts";

// Vitest hoists this above the imports, so modules that load the store get the stub.
vi.mock("../../services/backupDocStore.ts", () => ({
  backupDocStore: { save: vi.fn(), settle: vi.fn(), findUnsaved: vi.fn() },
}));
afterEach(() => {
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

const image = (url: string) => ({ id: url, type: "composite", text: "\\inline-image", url });
const documentWith = (...urls: string[]) => ({ id: "d", lines: [{ blocks: urls.map(image) }] });

/**
 * The inner directory has no entry in the name list, so it gets the fallback name seen in the last
 * request. Both documents use "picture", and "missing" has no resource behind it.
 */
const files = {
  "tree.json": {
    id: "top",
    documentIds: ["first"],
    directories: [{ id: "inner", documentIds: ["second"], directories: [] }],
  },
  "directories.json": [{ id: "top", name: "Physics" }],
  "documents.json": [
    { id: "first", name: "Light", data: "" },
    { id: "second", name: "Sound" },
  ],
  "resources-info.json": [{ id: "picture" }],
  "resources/picture": "<svg></svg>",
  "ver.txt": "2",
  "docs/first": documentWith("data-resources/picture", "https://example.org/a.png"),
  "docs/second": documentWith("data-resources/picture", "data-resources/missing"),
};

test("an import goes on where it failed, and sends nothing twice", async () => {
  const requests: string[] = [];
  const saved: Record<string, string> = {};
  vi.stubGlobal(
    "fetch",
    async (url: string, { method, body }: { method: string; body: string }) => {
      requests.push(`${method} ${url}`);
      if (method === "PUT") saved[url] = body;
      // Ids are built from parent and name, so the requests reveal the nesting: "Physics" without
      // a parent gives "/Physics" and then "-Physics", and "Light" inside it gives
      // "-Physics-Light".
      const { name, directoryId } = method === "POST" ? JSON.parse(body) : {};
      return Response.json({ id: `${directoryId ?? ""}/${name}`.replaceAll("/", "-") });
    },
  );
  const upload = vi
    .spyOn(imageUploader, "uploadImage")
    .mockRejectedValueOnce(new Error("The line is down"))
    .mockResolvedValue({ key: "x-picture.svg", folderName: "folder1", size: 6, lastModified: 1 });
  const archive = await writeZip(
    Object.entries(files).map(([path, content]) => ({
      path,
      data: new Blob([typeof content === "string" ? content : JSON.stringify(content)]),
    })),
  );

  // Both runs need this same instance, as it holds the record of what is done.
  const importer = new ArchiveImporter(archive);
  const run = () => importer.run(new CancellationToken(), () => {});
  // Images go up before their document is created, so this failure leaves the directory made but
  // no document requested.
  await expect(run()).rejects.toThrow("The line is down");
  expect(importer.getRootImportedDirServerId()).toBe("-Physics");
  expect(await run()).toBe("Physics");

  expect(requests).toEqual([
    "POST /api/directories",
    "POST /api/document",
    "PUT /api/documents/-Physics-Light/content",
    "POST /api/directories",
    "POST /api/document",
    "PUT /api/documents/-Physics-Imported Directoy-Sound/content",
  ]);
  // The failed try and its repeat; the second document reuses the stored link, and neither the
  // outside image nor the missing one is sent.
  expect(upload).toHaveBeenCalledTimes(2);
  expect(upload.mock.calls[1]?.[0]).toMatchObject({ name: "picture.svg", type: "image/svg+xml" });
  const picture = "tv://folder1/contents/x-picture.svg";
  const urls = Object.values(saved).map((text) =>
    JSON.parse(text).lines[0].blocks.map(({ url }: { url: string }) => url),
  );
  // Outside links stay unchanged, and an image that the archive lacks becomes an empty link.
  expect(urls).toEqual([
    [picture, "https://example.org/a.png"],
    [picture, ""],
  ]);
});
