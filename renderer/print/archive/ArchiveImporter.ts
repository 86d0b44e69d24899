import type { CancellationToken } from "../../model/environment/asyncUtils.ts";
import { ArchiveFile } from "../../model/records/archiveFile.ts";
import { corruptionRecovery } from "../../model/records/corruptionRecovery.ts";
import { detectTypeForImage } from "../../model/records/imageType.ts";
import { modelFactory } from "../../model/records/modelFactory.ts";
import { resourceTraverser } from "../../model/records/resourceTraverser.ts";
import { newDocumentVersion, parseFromSavedModel } from "../../model/records/savedDocument.ts";
import type { TreeStructure } from "../../model/records/storeTypes.ts";
import type { EditorModel } from "../../model/records/types.ts";
import { DocumentSaver, ownDocument } from "../../services/DocumentSaver.ts";
import { documentTreeService } from "../../services/documentTreeService.ts";
import { imageUploader } from "../../services/imageUploader.ts";
import { imageUrlResolver } from "../../services/imageUrlResolver.ts";

export interface ImportProgress {
  /** Directories and documents. */
  readonly entityCount: number;
  readonly entityIdx: number;
  /** The images of the document that is being worked on. */
  readonly resourceCount: number;
  readonly resourceIdx: number;
  /** How much of the image is sent. */
  readonly resourceProgressRatio: number;
  readonly logText: string;
}

type Report = (progress: ImportProgress) => void;

interface Entity {
  readonly type: "directory" | "document";
  /** In the file; the top of a file may have none. */
  readonly id: string;
  readonly parentId?: string | undefined;
  readonly name: string;
}

interface Run {
  readonly operation: CancellationToken;
  readonly report: (progress: Partial<ImportProgress>) => void;
}

const rootId = "root-id";
const imageLinkStart = "data-resources/";

/**
 * Brings a `.tolvane` file into the online store, one request after the other. It remembers what is
 * done, so that another run goes on where one was stopped or failed.
 */
export class ArchiveImporter {
  private readonly file: Blob;
  private archive: ArchiveFile | undefined;
  /** Ids in the store by those in the file: of directories, and of documents that may be empty yet. */
  private readonly storedIds = new Map<string, string>();
  private readonly finished = new Set<string>();
  /** What documents refer to an image by, by its id in the file. */
  private readonly imageUrls = new Map<string, string>();

  constructor(file: Blob) {
    this.file = file;
  }

  /** The new directory with all that the file holds, once it is there. */
  getRootImportedDirServerId(): string | undefined {
    return this.archive && this.storedIds.get(this.archive.tree.id ?? rootId);
  }

  /** Answers the name of the new directory. Fails with an `AbortError` after a cancellation. */
  async run(operation: CancellationToken, onProgress: Report): Promise<string> {
    this.archive ??= await operation.wait(ArchiveFile.open(this.file));
    const entities = listEntities(this.archive, this.archive.tree);
    for (const [entityIdx, entity] of entities.entries()) {
      operation.check();
      if (this.finished.has(entity.id)) continue;
      const report = (progress: Partial<ImportProgress>) => {
        if (operation.cancelled) return;
        const none = { resourceCount: 0, resourceIdx: 0, resourceProgressRatio: 1, logText: "" };
        onProgress({ entityCount: entities.length, entityIdx, ...none, ...progress });
      };
      const run = { operation, report };
      if (entity.type === "directory") await this.addDirectory(entity, run);
      else await this.addDocument(this.archive, entity, run);
      this.finished.add(entity.id);
    }
    return this.archive.getDirectoryName(this.archive.tree.id);
  }

  private getParentId = ({ parentId }: Entity) => parentId && this.storedIds.get(parentId);

  private async addDirectory(entity: Entity, { operation, report }: Run) {
    report({ logText: `Adding Directory ${entity.name}` });
    const parentId = this.getParentId(entity);
    const { id } = await documentTreeService.addNewDirectory(entity.name, parentId, operation);
    this.storedIds.set(entity.id, id);
  }

  private async addDocument(archive: ArchiveFile, entity: Entity, run: Run) {
    const { operation, report } = run;
    const text = await archive.readDocumentText(entity.id);
    const model = corruptionRecovery.repairDocument<EditorModel>(
      parseFromSavedModel(text) ?? {
        ...modelFactory.createEmptyEditor(),
        version: newDocumentVersion,
      },
    );
    await this.uploadImages(archive, model, run);
    report({ logText: `Adding Document ${entity.name}` });
    let id = this.storedIds.get(entity.id);
    if (!id) {
      const parentId = this.getParentId(entity);
      ({ id } = await documentTreeService.addNewDocument(entity.name, parentId, operation));
      this.storedIds.set(entity.id, id);
    }
    const saver = new DocumentSaver();
    const unregister = operation.onCancel(() => saver.cleanUpResources());
    await saver.save({ id, model }, ownDocument).finally(unregister);
  }

  /** The freshly read document gets the new references in place. */
  private async uploadImages(archive: ArchiveFile, model: EditorModel, run: Run) {
    const users = new Map<string, { url?: string | undefined }[]>();
    resourceTraverser.traverseResources(model, ({ block }) => {
      // Images of other hosts stay where they are.
      if (!block.url?.startsWith(imageLinkStart)) return;
      const id = block.url.slice(imageLinkStart.length);
      users.set(id, [...(users.get(id) ?? []), block]);
    });
    for (const [resourceIdx, [id, blocks]] of [...users].entries()) {
      run.operation.check();
      const url =
        this.imageUrls.get(id) ??
        (await this.uploadImage(archive, id, {
          ...run,
          report: (progress) => run.report({ resourceCount: users.size, resourceIdx, ...progress }),
        }));
      // An image that the file lacks leaves an empty place.
      for (const block of blocks) block.url = url ?? "";
    }
  }

  private async uploadImage(archive: ArchiveFile, id: string, { operation, report }: Run) {
    const data = await archive.readImage(id);
    if (!data) return undefined;
    report({ resourceProgressRatio: 0, logText: "Uploading Image..." });
    const { extension, type } = detectTypeForImage(data) ?? {
      extension: "jpg",
      type: "image/jpeg",
    };
    const { key, folderName } = await imageUploader.uploadImage(
      new File([data], `${id}.${extension}`, { type }),
      (resourceProgressRatio) => report({ resourceProgressRatio }),
      operation,
    );
    const url = imageUrlResolver.getComponentUrl(key, folderName);
    this.imageUrls.set(id, url);
    return url;
  }
}

/** Each directory stands before what it holds. */
function listEntities(archive: ArchiveFile, tree: TreeStructure, parentId?: string): Entity[] {
  const id = tree.id ?? rootId;
  return [
    { type: "directory", id, parentId, name: archive.getDirectoryName(tree.id) },
    ...tree.documentIds.map(
      (documentId): Entity => ({
        type: "document",
        id: documentId,
        parentId: id,
        name: archive.getDocumentName(documentId),
      }),
    ),
    ...tree.directories.flatMap((directory) => listEntities(archive, directory, id)),
  ];
}
