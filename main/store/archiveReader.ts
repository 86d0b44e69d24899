import { randomUUID } from "node:crypto";
import { openAsBlob } from "node:fs";
import {
  BlobReader,
  type FileEntry,
  TextWriter,
  Uint8ArrayWriter,
  ZipReader,
} from "@zip.js/zip.js";
import type { TreeStructure } from "../../renderer/model/storeTypes.ts";
import { checkDocumentText, createEmptyDocumentText, replaceImageIds } from "./documentText.ts";
import { isSafeResourceId, type LocalDb } from "./localDb.ts";
import { isFields } from "./requestBodies.ts";
import { type EditableTree, treeStructureUtils } from "./treeStructureUtils.ts";

type Records = readonly Readonly<Record<string, unknown>>[];

// A small file that unpacks to much more than documents do is refused before anything is read.
const largestGrowth = 30;
const alwaysAllowedBytes = 500_000_000;

/**
 * Reads a `.tolvane` file into the store, as the last items of the tree. Documents and directories
 * get new ids, so that a file can be read twice; they come in all together or not at all.
 */
export async function importArchive(db: LocalDb, filePath: string) {
  const file = await openAsBlob(filePath);
  const reader = new ZipReader(new BlobReader(file), { useWebWorkers: false });
  try {
    const archive = new Archive(await readEntries(reader, file.size));
    const [tree, documents, directories] = await Promise.all([
      archive.readJson("tree.json").then(checkTree),
      archive.readJson("documents.json").then(checkRecords),
      archive.readJson("directories.json").then(checkRecords),
    ]);
    const texts = await readDocumentTexts(archive, tree, documents);
    const newImageIds = await importImages(db, archive);
    for (const [id, text] of texts) texts.set(id, replaceImageIds(text, newImageIds));
    storeTree(db, tree, { texts, documents, directories });
  } finally {
    await reader.close();
  }
}

class Archive {
  private readonly entries: ReadonlyMap<string, FileEntry>;

  constructor(entries: ReadonlyMap<string, FileEntry>) {
    this.entries = entries;
  }

  has(name: string): boolean {
    return this.entries.has(name);
  }

  readText(name: string): Promise<string> {
    return this.find(name).getData(new TextWriter());
  }

  readBytes(name: string): Promise<Uint8Array> {
    return this.find(name).getData(new Uint8ArrayWriter());
  }

  async readJson(name: string): Promise<unknown> {
    return JSON.parse(await this.readText(name));
  }

  private find(name: string): FileEntry {
    const entry = this.entries.get(name);
    if (!entry) throw new Error(`The file is incomplete: "${name}" is missing`);
    return entry;
  }
}

async function readEntries(reader: ZipReader<unknown>, fileSize: number) {
  const entries = await reader.getEntries().catch((cause: unknown) => {
    throw new Error("File is not .tolvane file", { cause });
  });
  const size = entries.reduce((sum, entry) => sum + entry.uncompressedSize, 0);
  if (size > alwaysAllowedBytes + largestGrowth * fileSize) {
    throw new Error("The file would unpack to far more than a .tolvane file holds");
  }
  return new Map(
    entries.flatMap((entry): [string, FileEntry][] =>
      entry.directory ? [] : [[entry.filename, entry]],
    ),
  );
}

function checkTree(tree: unknown): TreeStructure {
  if (!isFields(tree)) throw new Error("The directory tree of the file is damaged");
  const { id = null, documentIds, directories } = tree;
  if (
    (id !== null && typeof id !== "string") ||
    !Array.isArray(documentIds) ||
    !documentIds.every((documentId) => typeof documentId === "string") ||
    !Array.isArray(directories)
  ) {
    throw new Error("The directory tree of the file is damaged");
  }
  return { id, documentIds, directories: directories.map(checkTree) };
}

function checkRecords(value: unknown): Records {
  if (!Array.isArray(value) || !value.every(isFields)) {
    throw new Error("The lists of documents and directories in the file are damaged");
  }
  return value;
}

async function readDocumentTexts(archive: Archive, tree: TreeStructure, documents: Records) {
  const version = await readVersion(archive, documents);
  const texts = new Map<string, string>();
  for (const id of treeStructureUtils.getAllDocumentIds(tree)) {
    const data = documents.find((document) => document.id === id)?.data;
    const text =
      version > 1
        ? await archive.readText(`docs/${id}`)
        : typeof data === "string" && data
          ? data
          : createEmptyDocumentText();
    checkDocumentText(text);
    texts.set(id, text);
  }
  return texts;
}

async function readVersion(archive: Archive, documents: Records): Promise<number> {
  if (archive.has("ver.txt")) {
    const version = Number.parseFloat(await archive.readText("ver.txt"));
    return Number.isNaN(version) ? 2 : version;
  }
  return documents[0]?.data ? 1 : 2;
}

/**
 * An image keeps its id unless the store has another image under it, or it could not be a file
 * name. Answers the changed ids.
 */
async function importImages(db: LocalDb, archive: Archive) {
  const newIds = new Map<string, string>();
  for (const { id, originalLink } of checkRecords(await archive.readJson("resources-info.json"))) {
    if (typeof id !== "string" || !archive.has(`resources/${id}`)) continue;
    const data = await archive.readBytes(`resources/${id}`);
    const stored = db.getStoredResource(id);
    if (stored && Buffer.compare(stored, data) === 0) continue;
    const isFree = isSafeResourceId(id) && !stored;
    const newId = isFree ? id : randomUUID();
    db.insertResourceFromInfo(
      newId,
      typeof originalLink === "string" ? originalLink : null,
      "image",
      data,
    );
    if (!isFree) newIds.set(id, newId);
  }
  return newIds;
}

interface Content {
  readonly texts: ReadonlyMap<string, string>;
  readonly documents: Records;
  readonly directories: Records;
}

function storeTree(db: LocalDb, archiveTree: TreeStructure, content: Content) {
  db.transaction(() => {
    const tree = db.getTree();
    const imported = storeDirectory(db, archiveTree, content);
    if (imported.id === null) {
      tree.documentIds.push(...imported.documentIds);
      tree.directories.push(...imported.directories);
    } else {
      tree.directories.push(imported);
    }
    db.saveTree(tree);
  });
}

function storeDirectory(db: LocalDb, directory: TreeStructure, content: Content): EditableTree {
  return {
    id:
      directory.id === null
        ? null
        : db.addDirectory(findName(content.directories, directory.id) ?? "Imported Directoy"),
    documentIds: directory.documentIds.map((id) =>
      db.addDocument({
        name: findName(content.documents, id) ?? "Imported Doc",
        data: content.texts.get(id) as string,
      }),
    ),
    directories: directory.directories.map((child) => storeDirectory(db, child, content)),
  };
}

function findName(records: Records, id: string): string | undefined {
  const name = records.find((record) => record.id === id)?.name;
  return typeof name === "string" && name ? name : undefined;
}
