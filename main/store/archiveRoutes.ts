/*
 * Connects the requests to save and to import an archive with the functions that do the work. Each
 * handler takes its fields from the request body and waits for the file work to end before it
 * answers, so an error thrown on the way rejects the request instead of giving an answer.
 */
import { type ImportArchiveAnswer, storePaths } from "../../renderer/model/records/storeTypes.ts";
import { importArchive } from "./archiveReader.ts";
import { writeArchive } from "./archiveWriter.ts";
import type { LocalDb } from "./localDb.ts";
import type { LocalRequestRouter } from "./localRequestRouter.ts";
import { buildRendererTree } from "./rendererTree.ts";
import { readFields, readNodes } from "./requestBodies.ts";

/**
 * The host keeps these two addresses from the page: it asks the user for the file itself and sends
 * its path here.
 */
export function addArchiveRoutes(router: LocalRequestRouter, db: LocalDb) {
  router.post(storePaths.saveArchive, async ({ body }) => {
    const fields = readFields(body);
    // The arguments are read first, so a path that isn't a string throws before a file is created.
    await writeArchive(db, readNodes(fields.nodes), readFilePath(fields));
    return {};
  });

  router.post(storePaths.importArchive, async ({ body }): Promise<ImportArchiveAnswer> => {
    const damaged = await importArchive(db, readFilePath(readFields(body)));
    // Built after the import, so that the tree already has the new items.
    return { tree: buildRendererTree(db), damaged };
  });
}

function readFilePath({ filePath }: Readonly<Record<string, unknown>>): string {
  if (typeof filePath !== "string") throw new Error("The file must be chosen in a dialog");
  return filePath;
}
