import { randomUUID } from "node:crypto";
import { openAsBlob } from "node:fs";
import { ArchiveFile } from "../../renderer/model/records/archiveFile.ts";
import type { TreeStructure } from "../../renderer/model/records/storeTypes.ts";
import { RequestError } from "../protocolResponse.ts";
import { checkDocumentText, createEmptyDocumentText, replaceImageIds } from "./documentText.ts";
import { isSafeResourceId, type LocalDb } from "./localDb.ts";
import { type EditableTree, treeStructureUtils } from "./treeStructureUtils.ts";

/**
 * Reads a `.tolvane` file into the store, as the last items of the tree. Documents and directories
 * get new ids, so that a file can be read twice; they come in all together or not at all.
 * It may be the only copy of years of work, so what is damaged keeps nothing else out: answers
 * what that was.
 */
export async function importArchive(db: LocalDb, filePath: string): Promise<readonly string[]> {
  const archive = await ArchiveFile.open(await openFile(filePath)).catch(refuseFile);
  const damaged: string[] = [];
  const texts = await readDocumentTexts(archive, damaged).catch(refuseFile);
  const newImageIds = await importImages(db, archive, damaged);
  for (const [id, text] of texts) texts.set(id, replaceImageIds(text, newImageIds));
  storeTree(db, archive, texts);
  return damaged;
}

async function openFile(filePath: string): Promise<Blob> {
  try {
    return await openAsBlob(filePath);
  } catch {
    throw new RequestError("The file can't be opened. Was it moved or deleted meanwhile?");
  }
}

/** Only a fault of the file itself: a full disk, for one, has a message of its own. */
function refuseFile(error: Error): never {
  throw new RequestError(`File is invalid, could not import to Application.\n${error.message}`);
}

async function readDocumentTexts(archive: ArchiveFile, damaged: string[]) {
  const texts = new Map<string, string>();
  let failure: unknown;
  for (const id of treeStructureUtils.getAllDocumentIds(archive.tree)) {
    try {
      const text = (await archive.readDocumentText(id)) ?? createEmptyDocumentText();
      checkDocumentText(text);
      texts.set(id, text);
    } catch (error) {
      failure = error;
      damaged.push(`"${archive.getDocumentName(id)}"`);
    }
  }
  if (failure && texts.size === 0) throw failure;
  return texts;
}

/**
 * An image keeps its id unless the store has another image under it, or it could not be a file
 * name. Answers the changed ids.
 */
async function importImages(db: LocalDb, archive: ArchiveFile, damaged: string[]) {
  const newIds = new Map<string, string>();
  for (const { id, originalLink } of archive.getImages()) {
    const data = await archive.readImage(id).catch(() => void damaged.push("a picture"));
    if (!data) continue;
    const stored = db.getStoredResource(id);
    if (stored && Buffer.compare(stored, data) === 0) continue;
    const isFree = isSafeResourceId(id) && !stored;
    const newId = isFree ? id : randomUUID();
    db.insertResourceFromInfo(newId, originalLink, "image", data);
    if (!isFree) newIds.set(id, newId);
  }
  return newIds;
}

function storeTree(db: LocalDb, archive: ArchiveFile, texts: ReadonlyMap<string, string>) {
  const storeDirectory = (directory: TreeStructure): EditableTree => ({
    id: directory.id === null ? null : db.addDirectory(archive.getDirectoryName(directory.id)),
    documentIds: directory.documentIds.flatMap((id) => {
      const data = texts.get(id);
      return data === undefined ? [] : db.addDocument({ name: archive.getDocumentName(id), data });
    }),
    directories: directory.directories.map(storeDirectory),
  });
  db.transaction(() => {
    const tree = db.getTree();
    const imported = storeDirectory(archive.tree);
    if (imported.id === null) {
      tree.documentIds.push(...imported.documentIds);
      tree.directories.push(...imported.directories);
    } else {
      tree.directories.push(imported);
    }
    db.saveTree(tree);
  });
}
