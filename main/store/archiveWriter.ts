import { createWriteStream, type WriteStream } from "node:fs";
import { rename, rm } from "node:fs/promises";
import { Writable } from "node:stream";
import { TextReader, Uint8ArrayReader, ZipWriter } from "@zip.js/zip.js";
import type { TreeNodeRef } from "../../renderer/model/records/storeTypes.ts";
import { findPlaces } from "../fileWriting.ts";
import { findImageIds } from "./documentText.ts";
import { buildTree } from "./exportTreeBuilder.ts";
import type { LocalDb } from "./localDb.ts";
import { treeStructureUtils } from "./treeStructureUtils.ts";

/** An image as "resources-info.json" lists it. */
interface ArchiveImage {
  readonly id: string;
  readonly type: "image";
  readonly originalLink: string;
}

/**
 * Writes the chosen nodes with their images as a `.tolvane` file of version 2. Until it is
 * complete, a file that was there before stays.
 */
export async function writeArchive(db: LocalDb, nodes: readonly TreeNodeRef[], filePath: string) {
  const { target, temporary } = findPlaces(filePath);
  const file = createWriteStream(temporary);
  const zip = new ZipWriter(Writable.toWeb(file), { useWebWorkers: false });
  try {
    await addContent(db, nodes, zip);
    await zip.close();
    await rename(temporary, target);
  } catch (error) {
    await close(file);
    await rm(temporary, { force: true });
    throw error;
  }
}

/** A file that is only being opened would come after its removal. */
const close = (file: WriteStream) =>
  new Promise<void>((resolve) => {
    if (file.closed) resolve();
    else file.once("close", resolve).destroy();
  });

async function addContent(db: LocalDb, nodes: readonly TreeNodeRef[], zip: ZipWriter<unknown>) {
  const [node] = nodes;
  // An earlier version stands in no tree; as a file it becomes a document of its own.
  const version = nodes.length === 1 && node ? db.getSnapshot(node.id) : undefined;
  const tree = version
    ? { id: null, documentIds: [version.id], directories: [] }
    : buildTree(db.getTree(), nodes);
  const directoryIds = new Set(treeStructureUtils.getAllDirectoryIds(tree));
  const documentIds = treeStructureUtils.getAllDocumentIds(tree);
  if (documentIds.length === 0 && directoryIds.size === 0) {
    throw new Error("There is nothing to save: the chosen items are no longer in the store");
  }
  const addJson = (name: string, value: unknown) =>
    zip.add(name, new TextReader(JSON.stringify(value, null, 4)));

  await zip.add("ver.txt", new TextReader("2"));
  await addJson("tree.json", tree);
  await addJson(
    "directories.json",
    db.getAllDirectories().filter(({ id }) => directoryIds.has(id)),
  );

  const documents: { id: string; name: string; settings: string | null }[] = [];
  const imageIds = new Set<string>();
  for (const documentId of documentIds) {
    const document = version ?? db.getDocument(documentId);
    if (!document) throw new Error("A document was deleted while it was being saved to the file");
    const { id, name, settings, data } = document;
    documents.push({ id, name, settings });
    await zip.add(`docs/${id}`, new TextReader(data));
    for (const imageId of findImageIds(data)) imageIds.add(imageId);
  }
  await addJson("documents.json", documents);

  const links = new Map(
    db.getAllResourceOverviews().map((image) => [image.id, image.originalLink]),
  );
  const images: ArchiveImage[] = [];
  for (const id of imageIds) {
    const data = await db.getResourceData(id);
    if (!data) continue;
    images.push({ id, type: "image", originalLink: publicLink(links.get(id)) });
    // Pictures are compressed already.
    await zip.add(`resources/${id}`, new Uint8ArrayReader(data), { level: 0 });
  }
  await addJson("resources-info.json", images);
}

/** The file goes to other people, whom the folders of this computer don't concern. */
function publicLink(link: string | null | undefined): string {
  return link && /^https?:/.test(link) ? link : "";
}
