// A `.tolvane` file: a ZIP with a part of the tree, its documents and their images. The store reads
// it, and a page without a store of its own. It comes from anywhere, so nothing in it is taken as it
// says.
import {
  BlobReader,
  type FileEntry,
  TextWriter,
  Uint8ArrayWriter,
  ZipReader,
} from "@zip.js/zip.js";
import { isRecord } from "./isRecord.ts";
import { parseForeignJson } from "./savedDocument.ts";
import type { TreeStructure } from "./storeTypes.ts";

type Records = readonly Readonly<Record<string, unknown>>[];
/**
 * The keys are unknown because the ids in the lists are never checked to be strings.
 */
type Names = ReadonlyMap<unknown, string>;

interface ArchiveContent {
  readonly tree: TreeStructure;
  readonly documents: Records;
  readonly directories: Records;
  readonly images: Records;
}

// A small file that unpacks to much more than documents do is refused before anything is read.
const largestGrowth = 30;
const alwaysAllowedBytes = 50_000_000;

/** Who would find anything deeper? The store and the page walk through the tree by recursion. */
const mostLevels = 100;

/**
 * Built only through `open`, which has checked the shape of the tree by then. Of the lists it is
 * known only that they hold records, so each field is tested where it is used.
 */
export class ArchiveFile {
  readonly tree: TreeStructure;
  private readonly content: ArchiveContent;
  private readonly entries: Entries;
  private readonly version: number;
  private readonly names: Readonly<Record<"documents" | "directories", Names>>;

  static async open(file: Blob): Promise<ArchiveFile> {
    const entries = await Entries.read(file);
    // All four parts are needed: one that is missing or malformed makes the opening fail.
    const [tree, documents, directories, images] = await Promise.all([
      entries.readJson("tree.json").then((tree) => checkTree(tree)),
      entries.readJson("documents.json").then(checkRecords),
      entries.readJson("directories.json").then(checkRecords),
      entries.readJson("resources-info.json").then(checkRecords),
    ]);
    // Read after the lists, because a file without a version is judged by its first document.
    const version = await readVersion(entries, documents);
    return new ArchiveFile({ tree, documents, directories, images }, entries, version);
  }

  private constructor(content: ArchiveContent, entries: Entries, version: number) {
    this.tree = content.tree;
    this.content = content;
    this.entries = entries;
    this.version = version;
    this.names = {
      documents: readNames(content.documents),
      directories: readNames(content.directories),
    };
  }

  /**
   * A name that is missing, empty or not a string falls back to this one.
   */
  getDocumentName = (id: string): string => this.names.documents.get(id) ?? "Imported Doc";

  getDirectoryName = (id: string | null): string =>
    this.names.directories.get(id) ?? "Imported Directoy";

  /** Nothing for a document that older files name without a text. */
  async readDocumentText(id: string): Promise<string | undefined> {
    // Above version 1 each text is an entry of its own, and a missing entry is an error. In
    // version 1 the text stands in the record, and a missing or empty one gives undefined.
    if (this.version > 1) return this.entries.readText(`docs/${id}`);
    const data = this.content.documents.find((document) => document.id === id)?.data;
    return typeof data === "string" && data ? data : undefined;
  }

  /** Those that are in the file, with the address that each came from. */
  getImages(): readonly { readonly id: string; readonly originalLink: string | null }[] {
    // An image that is listed without an entry is passed over and doesn't stop the others.
    return this.content.images.flatMap(({ id, originalLink }) =>
      typeof id === "string" && this.entries.has(`resources/${id}`)
        ? [{ id, originalLink: typeof originalLink === "string" ? originalLink : null }]
        : [],
    );
  }

  async readImage(id: string): Promise<Uint8Array<ArrayBuffer> | undefined> {
    const name = `resources/${id}`;
    return this.entries.has(name) ? this.entries.readBytes(name) : undefined;
  }
}

class Entries {
  private readonly byName: ReadonlyMap<string, FileEntry>;

  static async read(file: Blob): Promise<Entries> {
    // With `checkSignature`, the checksum of an entry is compared while it is unpacked, so damage
    // shows when the entry is read and not here.
    const reader = new ZipReader(new BlobReader(file), {
      useWebWorkers: false,
      checkSignature: true,
    });
    const entries = await reader.getEntries().catch((cause: unknown) => {
      throw new Error("File is not .tolvane file", { cause });
    });
    // Adds up the sizes that the directory of the ZIP states, so nothing has to be unpacked for
    // it. A file of 1,000,000 bytes may state up to 50,000,000 + 30 × 1,000,000 = 80,000,000.
    const size = entries.reduce((sum, entry) => sum + entry.uncompressedSize, 0);
    if (size > alwaysAllowedBytes + largestGrowth * file.size) {
      throw new Error("The file would unpack to far more than a .tolvane file holds");
    }
    return new Entries(
      new Map(
        entries.flatMap((entry): [string, FileEntry][] =>
          entry.directory ? [] : [[entry.filename, entry]],
        ),
      ),
    );
  }

  private constructor(byName: ReadonlyMap<string, FileEntry>) {
    this.byName = byName;
  }

  has = (name: string): boolean => this.byName.has(name);
  /**
   * `find` throws before there is a promise to catch, so a missing entry keeps its own message and
   * isn't reported as damage. The callers are async, which turns the throw into a rejection.
   */
  readText = (name: string): Promise<string> =>
    this.find(name).getData(new TextWriter()).catch(refuseDamage);
  readBytes = (name: string) => this.find(name).getData(new Uint8ArrayWriter()).catch(refuseDamage);
  readJson = async (name: string): Promise<unknown> => parseForeignJson(await this.readText(name));

  private find(name: string): FileEntry {
    const entry = this.byName.get(name);
    if (!entry) throw new Error(`The file is incomplete: "${name}" is missing`);
    return entry;
  }
}

function refuseDamage(cause: unknown): never {
  throw new Error("The file is damaged. Nothing of it was taken over; please get it anew", {
    cause,
  });
}

/** @param known the ids met so far: one that stands twice could stand there without end */
function checkTree(tree: unknown, known = new Set<string | null>(), level = 0): TreeStructure {
  // The root is level 0, so level 100 still passes and 101 is refused.
  if (level > mostLevels) {
    throw new Error(`The file has directories in one another on more than ${mostLevels} levels`);
  }
  if (!isRecord(tree)) throw new Error("The directory tree of the file is damaged");
  // A missing id becomes null, and null counts as an id below: it can stand only once in the whole
  // tree.
  const { id = null, documentIds, directories } = tree;
  if (
    (id !== null && typeof id !== "string") ||
    !Array.isArray(documentIds) ||
    !documentIds.every((documentId) => typeof documentId === "string") ||
    !Array.isArray(directories) ||
    ![id, ...documentIds].every((one) => known.size < known.add(one).size)
  ) {
    throw new Error("The directory tree of the file is damaged");
  }
  // The ids of this directory are already in `known`, so an inner one that repeats any of them
  // fails. Documents and directories share the set.
  const checkInner = (directory: unknown) => checkTree(directory, known, level + 1);
  // Builds a new object from the checked fields; whatever else the file holds there isn't carried
  // along.
  return { id, documentIds, directories: directories.map(checkInner) };
}

function checkRecords(value: unknown): Records {
  // An empty list passes.
  if (!Array.isArray(value) || !value.every(isRecord)) {
    throw new Error("The lists of documents and directories in the file are damaged");
  }
  return value;
}

async function readVersion(entries: Entries, documents: Records): Promise<number> {
  if (entries.has("ver.txt")) {
    // `parseFloat` takes the number at the start, so "2.1 x" gives 2.1. Text without one counts as
    // version 2.
    const version = Number.parseFloat(await entries.readText("ver.txt"));
    return Number.isNaN(version) ? 2 : version;
  }
  // Only version 1 keeps texts in the records. An empty list, or a first document without data,
  // counts as 2.
  return documents[0]?.data ? 1 : 2;
}

function readNames(records: Records): Names {
  // If an id stands twice, the later name wins.
  return new Map(
    records.flatMap(({ id, name }): [unknown, string][] =>
      typeof name === "string" && name ? [[id, name]] : [],
    ),
  );
}
