/*
 * Tests saving to and importing from archive files through the store's own requests. Most cases
 * build a file, import it into a fresh store and read the tree, texts and images back. Files are
 * either saved by the store or put together here entry by entry, which allows old versions and
 * deliberate damage. Refused files must leave the tree as it was, while a partly damaged one
 * yields its whole documents and a list of the rest.
 */
import { readdirSync, writeFileSync } from "node:fs";
import { readFile } from "node:fs/promises";
import { join } from "node:path";
import {
  BlobReader,
  BlobWriter,
  type FileEntry,
  TextReader,
  TextWriter,
  Uint8ArrayReader,
  ZipReader,
  ZipWriter,
} from "@zip.js/zip.js";
import { describe, expect, it } from "vitest";
import type {
  DirectoryNode,
  DocumentHistoryAnswer,
  DocumentNode,
  DocumentRecord,
  ImportArchiveAnswer,
} from "../../renderer/model/records/storeTypes.ts";
import { documentText, makeFolder, openTestStore } from "./testStore.ts";

const image = Buffer.from([137, 80, 78, 71, 1, 2, 3]);
/**
 * Differs from `image`, so that one id can stand for two different pictures.
 */
const otherImage = Buffer.from([137, 80, 78, 71, 9]);

/**
 * The first block only mentions "data-resources/" in its text, the second really links an image.
 * Comparing whole documents shows that new ids go into the link and leave the text alone.
 */
const imageDocument = (id: string) =>
  JSON.stringify({
    id: "root",
    lines: [
      {
        id: "l",
        blocks: [
          { id: "t", text: "data-resources/in a text" },
          { id: "i", type: "composite", text: "\\inline-image", url: `data-resources/${id}` },
        ],
      },
    ],
  });

/**
 * Level 0 is the innermost, so `nest(200)` makes 201 directories in one another, each with an id
 * of its own.
 */
const nest = (level: number): object => ({
  id: String(level),
  documentIds: [],
  directories: level > 0 ? [nest(level - 1)] : [],
});

/**
 * Strings go in as text and arrays as raw bytes, which keeps the images intact. The entries stand
 * in the order of the object's keys.
 */
async function writeZip(path: string, files: Record<string, string | Uint8Array>) {
  const zip = new ZipWriter(new BlobWriter());
  for (const [name, data] of Object.entries(files)) {
    await zip.add(
      name,
      typeof data === "string" ? new TextReader(data) : new Uint8ArrayReader(data),
    );
  }
  writeFileSync(path, await (await zip.close()).bytes());
}

/**
 * Decodes every entry as text, images too, so only the names and the text entries of the result
 * are of use.
 */
async function readZip(path: string): Promise<Record<string, string>> {
  const entries = await new ZipReader(
    new BlobReader(new Blob([await readFile(path)])),
  ).getEntries();
  const texts = entries.map(async (entry) => [
    entry.filename,
    await (entry as FileEntry).getData(new TextWriter()),
  ]);
  return Object.fromEntries(await Promise.all(texts));
}

function openArchiveStore() {
  const store = openTestStore();
  return {
    ...store,
    importFile: (filePath: string) =>
      store.ask<ImportArchiveAnswer>("post", "/api/request-import-from-zip", { filePath }),
    // Gives back the link from the store's answer, which the tests then use as the image's id in
    // documents and in `readImage`.
    addImage: async (data: Buffer) => {
      const body = `data:image/png;base64,${data.toString("base64")}`;
      const answer = await store.service.send({ method: "save-resource-raw", body });
      return (answer as { link: string }).link;
    },
    readImage: (id: string) => store.service.send({ method: "get-resource", body: id }),
  };
}

it("takes a directory with its images from one store to another, also twice", async () => {
  const from = openArchiveStore();
  const add = <Node>(url: string, name: string, directoryId?: string) =>
    from.ask<Node>("post", url, { name, directoryId });
  const outer = await add<DirectoryNode>("/api/directories", "Physics");
  const inner = await add<DirectoryNode>("/api/directories", "Waves", outer.id);
  const { id } = await add<DocumentNode>("/api/document", "Light", inner.id);
  const imageId = await from.addImage(image);
  await from.ask("put", `/api/documents/${id}/content`, imageDocument(imageId));

  const filePath = join(from.folder, "physics.tolvane");
  // Only the outer directory is named; the inner one, the document and its image have to come
  // along by themselves.
  const nodes = [{ id: outer.id, type: "directory" }];
  await from.ask("post", "/api/request-save-as-zip", { filePath, nodes });
  const files = await readZip(filePath);
  expect(Object.keys(files).sort()).toEqual(
    [
      "directories.json",
      "documents.json",
      `docs/${id}`,
      "resources-info.json",
      `resources/${imageId}`,
      "tree.json",
      "ver.txt",
    ].sort(),
  );
  expect(files["ver.txt"]).toBe("2");

  const to = openArchiveStore();
  await to.importFile(filePath);
  // The second import of the same file adds a copy instead of replacing the first, so its answer
  // holds two directories.
  const { tree } = await to.importFile(filePath);
  expect(tree.directories).toHaveLength(2);
  const [first, second] = tree.directories;
  for (const directory of [first, second]) {
    expect(directory?.name).toBe("Physics");
    const document = directory?.directories[0]?.documents[0];
    expect(document?.name).toBe("Light");
    const { data } = await to.ask<DocumentRecord>("get", `/api/documents/${document?.id}`);
    // The text is the same to the letter in both copies. The image keeps its id, since the id was
    // free at first and then belonged to the same picture.
    expect(data).toBe(imageDocument(imageId));
  }
  expect(first?.id).not.toBe(second?.id);
  expect(await to.readImage(imageId)).toEqual(image);
});

it("takes an earlier version out as a document of its own", async () => {
  const { ask, folder, importFile, runSql } = openArchiveStore();
  const { id } = await ask<DocumentNode>("post", "/api/document", { name: "Thesis" });
  // The second save turns "packed" into an earlier version, which the history has to offer;
  // "newest" stays the current text.
  for (const text of ["packed", "newest"]) {
    await ask("put", `/api/documents/${id}/content`, documentText(text));
  }
  // Older stores kept versions as they were.
  const date = Date.now();
  runSql(
    `INSERT INTO DocumentHistory (id, documentId, data, createdDate, updatedDate)
     VALUES ('plain', $id, $data, $date, $date)`,
    { id, date, data: documentText("plain") },
  );
  const { docs } = await ask<DocumentHistoryAnswer>("get", `/api/doc-history/${id}`);
  const texts = await Promise.all(
    docs.map(async ({ docKey }) => {
      // The versions are saved and imported at the same time, so each needs a file name of its
      // own.
      const filePath = join(folder, `${docKey}.tolvane`);
      const nodes = [{ id: docKey, type: "document" }];
      await ask("post", "/api/request-save-as-zip", { filePath, nodes });
      // An imported document goes to the end of the top level, so the last one in this answer is
      // the one just taken in.
      const document = (await importFile(filePath)).tree.documents.at(-1);
      expect(document?.name).toBe("Thesis");
      return (await ask<DocumentRecord>("get", `/api/documents/${document?.id}`)).data;
    }),
  );
  expect(texts).toContain(documentText("packed"));
  expect(texts).toContain(documentText("plain"));
});

it("leaves the old file in place when it can't write the new one, and says why", async () => {
  const { ask } = openArchiveStore();
  const folder = makeFolder();
  const filePath = join(folder, "a.tolvane");
  writeFileSync(filePath, "old");
  // No document has the id "gone", so the first save fails over its content. The second names a
  // folder that doesn't exist and has to fail over that instead.
  const save = (filePath: string) =>
    ask("post", "/api/request-save-as-zip", {
      filePath,
      nodes: [{ id: "gone", type: "document" }],
    });
  await expect(save(filePath)).rejects.toThrow("no longer in the store");
  await expect(save(join(folder, "none", "a.tolvane"))).rejects.toThrow("choose another folder");
  expect(await readFile(filePath, "utf8")).toBe("old");
  // The old file is all there is: a half-written or temporary one beside it would show up here.
  expect(readdirSync(folder)).toEqual(["a.tolvane"]);
});

describe("reading a file from elsewhere", () => {
  // A whole file of version 1: it has no "ver.txt", and the text lies within "documents.json". The
  // tests below spread it and replace single entries to get version 2 or a fault.
  const files = {
    "tree.json": '{"documentIds":["d"],"directories":[]}',
    "documents.json": JSON.stringify([{ id: "d", name: "Old", data: documentText("old") }]),
    "directories.json": "[]",
    "resources-info.json": "[]",
  };

  it("reads version 1, whose root has no id, into the top of the tree", async () => {
    const { importFile, ask } = openArchiveStore();
    const path = join(makeFolder(), "a.tolvane");
    await writeZip(path, files);
    const document = (await importFile(path)).tree.documents.at(-1);
    expect(document?.name).toBe("Old");
    const { data } = await ask<DocumentRecord>("get", `/api/documents/${document?.id}`);
    expect(data).toBe(documentText("old"));
  });

  it("gives images new ids where the store has another one or the id is no file name", async () => {
    const { importFile, addImage, readImage, ask } = openArchiveStore();
    const taken = await addImage(otherImage);
    // The first id is a valid name but belongs to `otherImage` in this store; the second is free
    // but has a space in it.
    for (const id of [taken, "a b"]) {
      const path = join(makeFolder(), "a.tolvane");
      await writeZip(path, {
        ...files,
        "ver.txt": "2",
        "docs/d": imageDocument(id),
        "resources-info.json": JSON.stringify([{ id, type: "image", originalLink: "" }]),
        [`resources/${id}`]: image,
      });
      const document = (await importFile(path)).tree.documents.at(-1);
      const { data } = await ask<DocumentRecord>("get", `/api/documents/${document?.id}`);
      // Looks for the "url" property, so the mention of "data-resources/" in the first block can't
      // match.
      const newId = /"url":"data-resources\/([^"]+)"/.exec(data)?.[1] ?? "";
      expect(newId).not.toBe(id);
      expect(data).toBe(imageDocument(newId));
      expect(await readImage(newId)).toEqual(image);
    }
    // The picture that was there first still has its id and its bytes, so older documents go on
    // showing it.
    expect(await readImage(taken)).toEqual(otherImage);
  });

  it("reads what is whole in a damaged file, and names the rest", async () => {
    const { importFile } = openArchiveStore();
    const path = join(makeFolder(), "a.tolvane");
    // Level 0 stores the entries uncompressed, so their text can be found and changed in the
    // finished file.
    const zip = new ZipWriter(new BlobWriter(), { level: 0 });
    const content = {
      ...files,
      "ver.txt": "2",
      "tree.json": '{"documentIds":["a","b","c","d"],"directories":[]}',
      "documents.json": JSON.stringify([..."abcd"].map((id) => ({ id, name: `Text ${id}` }))),
      "docs/a": documentText("one"),
      "docs/b": documentText("two"),
      "docs/c": '{"lines":[',
      "resources-info.json": '[{"id":"i"}]',
      "resources/i": "picture",
    };
    for (const [name, text] of Object.entries(content)) await zip.add(name, new TextReader(text));
    const bytes = Buffer.from(await (await zip.close()).bytes()).toString("latin1");
    // The new words are as long as the old, so every offset in the archive still holds and only
    // the checksums of these two entries fail. In latin1 each byte is one character, so all other
    // bytes come through unchanged.
    writeFileSync(path, bytes.replace("one", "odd").replace("picture", "pixture"), "latin1");
    const { damaged, tree } = await importFile(path);
    expect(tree.documents.at(-1)?.name).toBe("Text b");
    expect(tree.documents.filter(({ name }) => name.startsWith("Text"))).toHaveLength(1);
    // Documents go by their names, in the order of the tree, but a picture has none to show.
    expect(damaged).toEqual(['"Text a"', '"Text c"', '"Text d"', "a picture"]);
  });

  it("refuses a small file that unpacks to a giant one", async () => {
    const { importFile } = openArchiveStore();
    const path = join(makeFolder(), "a.tolvane");
    await writeZip(path, files);
    const zip = await readFile(path);
    // "PK\x01\x02" opens an entry's record in the zip's central directory, and the unpacked size
    // stands 24 bytes into it. The last entry now claims 2 GB, though its data is unchanged, so
    // the refusal has to come from the claimed size.
    zip.writeUInt32LE(2_000_000_000, zip.lastIndexOf("PK\x01\x02") + 24);
    writeFileSync(path, zip);
    await expect(importFile(path)).rejects.toThrow("far more than");
  });

  it("refuses a file with one wrong letter", async () => {
    const { importFile } = openArchiveStore();
    const path = join(makeFolder(), "a.tolvane");
    const zip = new ZipWriter(new BlobWriter(), { level: 0 });
    for (const [name, text] of Object.entries(files)) await zip.add(name, new TextReader(text));
    const text = Buffer.from(await (await zip.close()).bytes()).toString("latin1");
    // The text is JSON inside JSON, so its quotes have backslashes in the file. The length stays
    // the same and the JSON valid, which leaves the checksum to tell.
    writeFileSync(path, text.replace('\\"old\\"', '\\"odd\\"'), "latin1");
    await expect(importFile(path)).rejects.toThrow("is damaged");
  });

  it("says when the file is gone", async () => {
    const path = join(makeFolder(), "a.tolvane");
    await expect(openArchiveStore().importFile(path)).rejects.toThrow("moved or deleted");
  });

  // Without content the file is plain text and no zip at all. In the second case "ver.txt" says 2,
  // so the text has to be in "docs/d", and the one within "documents.json" doesn't count.
  it.each<[string, Record<string, string> | undefined, string]>([
    ["no archive", undefined, "File is not .tolvane file"],
    ["a missing text", { ...files, "ver.txt": "2" }, '"docs/d" is missing'],
    ["a damaged tree", { ...files, "tree.json": '{"documentIds":[1]}' }, "tree of the file"],
    [
      "a tree that names a document twice",
      { ...files, "tree.json": '{"documentIds":["d","d"],"directories":[]}' },
      "tree of the file",
    ],
    [
      "directories in one another without end",
      { ...files, "tree.json": JSON.stringify(nest(200)) },
      "more than 100 levels",
    ],
  ])("refuses %s and stores nothing of it", async (_name, content, message) => {
    const { importFile, readTree } = openArchiveStore();
    // Taken before the import and compared as a whole after it, so even an empty directory left
    // behind would fail the test.
    const before = await readTree();
    const path = join(makeFolder(), "a.tolvane");
    if (content) await writeZip(path, content);
    else writeFileSync(path, "text");
    await expect(importFile(path)).rejects.toThrow(message);
    expect(await readTree()).toEqual(before);
  });
});
