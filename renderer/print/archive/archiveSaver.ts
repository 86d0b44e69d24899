/*
 * Builds a zip from the documents of one tree node and has the browser download it. The content
 * comes from the page storage for an anonymous user and from the service otherwise, in the same
 * shape. `takeImages` then points the image links into the archive and fills the shared `images`
 * map, from which `packImage` fetches the files. So the documents have to be rewritten before the
 * packing starts.
 */
import { asyncUtils } from "../../model/environment/asyncUtils.ts";
import { resourceTraverser } from "../../model/records/resourceTraverser.ts";
import { parseFromSavedModel, stringifyForSave } from "../../model/records/savedDocument.ts";
import type { TreeNodeRef } from "../../model/records/storeTypes.ts";
import { welcomeDocumentName } from "../../model/records/welcomeDocument.ts";
import { anonymousPageStorage } from "../../services/anonymousPageStorage.ts";
import { httpClient } from "../../services/httpClient.ts";
import { imageUrlResolver } from "../../services/imageUrlResolver.ts";
import { downloadFile } from "../../ui/dom/downloadFile.ts";
import { type PackedFile, writeZip } from "../writeZip.ts";

/** What the online store gives of the chosen part of the tree. */
interface ArchiveContent {
  /** JSON text of a `TreeStructure`. */
  readonly tree: string;
  readonly directories: readonly object[];
  readonly documents: readonly {
    readonly id: string;
    readonly name: string;
    /**
     * The saved model as text, which `takeImages` parses and writes again.
     */
    readonly data: string;
  }[];
}

const fileName = "online-document(s).tolvane";
const atOnce = 5;

/** Makes `.tolvane` files where no host does it. Answers what the user should know of the file. */
export const archiveSaver = {
  async saveForWebOnline(
    node: TreeNodeRef,
    isAnonymous: boolean,
  ): Promise<"Some of images could not download into .tolvane file" | undefined> {
    const content = isAnonymous ? readPageContent() : await fetchContent(node);
    // Leads from an image's address to its id in the archive. It is shared by the documents, so an
    // image that two of them use is fetched and stored once.
    const images = new Map<string, string>();
    const documents = content.documents.map((document) => ({
      ...document,
      data: takeImages(document.data, images),
    }));
    const packed = await asyncUtils.mapWithConcurrency([...images], packImage, {
      concurrency: atOnce,
    });
    // Images that couldn't be fetched are undefined here and get no file. Their entries in
    // `resources-info.json` remain and still hold the original address.
    const files = packed.filter((file) => file !== undefined);
    const resourcesInfo = Array.from(images, ([originalLink, id]) => ({
      id,
      type: "image",
      originalLink,
    }));
    const zip = await writeZip([
      { path: "tree.json", data: new Blob([content.tree]) },
      packJson("documents.json", documents),
      packJson("directories.json", content.directories),
      packJson("resources-info.json", resourcesInfo),
      ...files,
    ]);
    downloadFile(zip, fileName);
    // Each address gives one file at most, so a lower number means failed downloads: 3 files for 5
    // images bring the warning.
    return files.length < images.size
      ? "Some of images could not download into .tolvane file"
      : undefined;
  },
};

/** The one document of somebody who isn't signed in. */
function readPageContent(): ArchiveContent {
  // The tree names its document by id, so both have to use this same one.
  const id = crypto.randomUUID();
  const data = stringifyForSave(anonymousPageStorage.loadPageContent().model) ?? "";
  return {
    tree: JSON.stringify({ documentIds: [id], directories: [] }),
    directories: [],
    documents: [{ id, name: welcomeDocumentName, data }],
  };
}

async function fetchContent({ id, type }: TreeNodeRef): Promise<ArchiveContent> {
  const answer = await httpClient.httpPost("/api/export/zip", { nodes: [{ id, type }] });
  const content: Partial<ArchiveContent> = await answer.json();
  const { tree, directories, documents } = content;
  // An answer that lacks one of the three fields ends the export here, before a file is made.
  if (typeof tree !== "string" || !Array.isArray(directories) || !Array.isArray(documents)) {
    throw new Error("The service gave an answer that can't be read");
  }
  return { tree, directories, documents };
}

/** The document with links into the file. `images` gets the id of each address. */
function takeImages(text: string, images: Map<string, string>): string {
  const model = parseFromSavedModel(text);
  // Text that gives no model goes into the archive unchanged, with its links as they were.
  if (!model) return text;
  resourceTraverser.traverseResources(model, ({ block }) => {
    const address = imageUrlResolver.getComponentUrlToRawUrl(block.url);
    if (!address) return;
    const id = images.get(address) ?? crypto.randomUUID();
    images.set(address, id);
    // The id ties this link to the file that `packImage` puts under `resources/`, and to its entry
    // in `resources-info.json`.
    block.url = `data-resources/${id}`;
  });
  return JSON.stringify(model);
}

async function packImage([address, id]: readonly [string, string]): Promise<
  PackedFile | undefined
> {
  // A relative address is resolved against the page's base address. A request that fails, or an
  // answer with an error status, gives undefined, so it costs this image and not the whole export.
  const answer = await fetch(new URL(address, document.baseURI)).catch(() => undefined);
  return answer?.ok ? { path: `resources/${id}`, data: await answer.blob() } : undefined;
}

const packJson = (path: string, value: unknown): PackedFile => ({
  path,
  data: new Blob([JSON.stringify(value, null, 4)]),
});
