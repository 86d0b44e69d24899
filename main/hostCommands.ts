/*
 * Maps request paths to what the host does for the page: window control, dialogs, exports, images,
 * folders and dictionaries. `createHostCommands` builds a table of functions and wraps each so
 * that its result becomes a JSON answer, while a failure leaves as a thrown error. The image and
 * folder dialogs add what was picked to `chosenPaths`, and later requests that name such a path
 * are checked against that set, so the dialog has to come first. Stored data is reached through
 * `ask`; exported PDFs and images are written from here.
 */
import { existsSync, statSync } from "node:fs";
import { open } from "node:fs/promises";
import { extname } from "node:path";
import { toFileName } from "../renderer/model/environment/toFileName.ts";
import { detectTypeForImage, imageStartLength } from "../renderer/model/records/imageType.ts";
import { isRecord } from "../renderer/model/records/isRecord.ts";
import { appConfig } from "./appConfig.ts";
import { lookUpCitation } from "./citationLookUp.ts";
import { writeFileSafely } from "./fileWriting.ts";
import type { HunspellDicStore } from "./hunspellDicStore.ts";
import { log } from "./log.ts";
import { createOkCbResult, RequestError } from "./protocolResponse.ts";
import type { ProtocolResponse, SchemeRequest } from "./shell/privateScheme.ts";
import type { FileFilter, Shell } from "./shell/types.ts";
import type { StoreService } from "./store/localService.ts";
import type { LocalServiceRequest } from "./types.ts";

/**
 * Rejects when the command fails, so whoever calls it has to turn the error into an answer.
 */
export type HostCommand = (request: SchemeRequest) => Promise<ProtocolResponse>;

interface HostCommandsOptions {
  readonly shell: Shell;
  readonly store: StoreService;
  readonly dictionaries: HunspellDicStore;
  /** Every path that a dialog gave: the page may name these, and no others, for the host to use. */
  readonly chosenPaths: Set<string>;
  relaunch(): void;
  /**
   * What `body` holds depends on the method: JSON text for `post`, a path for `save-resource`, a
   * data URL for `save-resource-raw`, and the part of a link after `data-resources/` for
   * `get-resource`. Here only `post` is given a `url`.
   */
  ask(method: LocalServiceRequest["method"], body: string, url?: string): Promise<unknown>;
}

/**
 * `toLink` puts this in front of a stored name and `readImage` takes it off again, so both have to
 * agree on it.
 */
const resourceLinkStart = "data-resources/";
/**
 * `chooseTarget` appends the first extension of the first filter and compares it in lower case, so
 * extensions are written in lower case and without the dot.
 */
const archiveFilter = { name: "Tolvane File", extensions: ["tolvane"] };
const anyFilter = { name: "All Files", extensions: ["*"] };
const pdfFilter = { name: "Adobe PDF", extensions: ["pdf"] };

/** What is exported may be read by whoever the folder is open to. */
const exportMode = 0o666;

/** How long the page has to read the answer before the window closes for a restart. */
const relaunchDelay = 700;

/** What the host does itself, by path. Each answers JSON; a failure is a message for the user. */
export function createHostCommands(options: HostCommandsOptions): ReadonlyMap<string, HostCommand> {
  const { shell, store, dictionaries, chosenPaths, relaunch, ask } = options;
  const { window, dialogs } = shell;

  // A function may return whatever JSON can hold, or nothing at all.
  const commands: Readonly<Record<string, (request: SchemeRequest) => Promise<unknown>>> = {
    // The window
    "api/commands/header-toggle-maximize": () => window.maximize(),
    "api/commands/window-minimize": () => window.minimize(),
    "api/commands/window-toggle-maximize": () => window.toggleMaximize(),
    "api/commands/window-close": () => window.close(),
    // These tell a native menu what it should offer; the page draws its menu itself.
    "api/commands/hide-toolbar": async () => {},
    "api/commands/show-toolbar": async () => {},
    "api/commands/save-as-pdf": saveAsPdf,
    "api/commands/open-address": async (request) => shell.openExternal(await request.readText()),

    // Information
    "api/commands/about-info": async () => ({
      version: appConfig.getVersion(),
      supportAddress: appConfig.getSetting("support-address"),
    }),
    "api/commands/recognition-settings": async () => ({
      isSetUp: Boolean(appConfig.getSetting("recognition-address")),
      workerDigest: appConfig.getSetting("recognition-digest")?.toLowerCase(),
    }),
    "api/commands/backup-info": async () => store.getBackupInfo(),
    "api/commands/offline-info": async () => ({
      dataLocation: appConfig.getDbFolder(),
      dataBackupLocation: appConfig.getBackupFolder(),
      appLogLocation: appConfig.getAppLogFolder(),
      serviceLogLocation: appConfig.getServiceLogFolder(),
      zoomLevel: window.zoomLevel,
    }),
    "api/local-fonts": async () => ({
      fonts: await window.listFontFamilies().catch((error) => {
        // The failure becomes a list with one entry, so the page still gets an array in `fonts`.
        log.error("Fonts could not be listed: ", error);
        return ["Error on Fetching Fonts"];
      }),
    }),
    "api/check-unknown-fonts": checkUnknownFonts,

    // Files and folders
    "api/commands/get-file-dialog": async () => ({ filePath: await chooseImage() }),
    "api/commands/request-change-data-location": chooseDataFolder,
    "api/commands/change-data-backup-location": chooseDataFolder,
    "api/commands/save-data-location": saveDataLocation,
    "api/commands/request-open-location": openLocation,
    "api/request-import-from-zip": importArchive,
    "api/request-save-as-zip": saveArchive,

    // Images
    "api/images/request-image": requestImage,
    "api/images/upload-image": uploadImage,
    "api/images/copy-image-to-clipboard": copyImage,
    "api/images/download-image": downloadImage,

    "api/hunspell-dics": changeDictionary,

    "api/commands/citation-look-up": async (request) => {
      const { accept, address } = await readRecord(request);
      return lookUpCitation(String(address), typeof accept === "string" ? accept : "*/*");
    },
  };

  // A command that returns null or undefined is answered with `{}`. An error from `run` isn't
  // caught here: it rejects the wrapped command.
  return new Map(
    Object.entries(commands).map(([path, run]) => [
      path,
      async (request) => createOkCbResult((await run(request)) ?? {}),
    ]),
  );

  // The PDF is made before the dialog opens, so a failure to print shows before the user has
  // picked a name. Cancelling is no error here: `path` is then undefined, JSON leaves it out, and
  // the page gets `{}`.
  async function saveAsPdf(request: SchemeRequest) {
    const { defaultFileName } = await readRecord(request);
    const data = await window.printToPdf();
    // This is false when no name was sent; `||` below takes the default for that and for an empty
    // name.
    const name = typeof defaultFileName === "string" && toFileName(defaultFileName);
    const path = await chooseTarget("Save as PDF file", name || "math-document.pdf", [pdfFilter]);
    if (path) writeFileSafely(path, data, exportMode);
    else log.verbose("Dialog PDF cancelled");
    return { path };
  }

  // Gives back the requested fonts that aren't installed, whatever their case: with `Serif One`
  // installed, a request for `SERIF ONE` and `Foo` answers only `Foo`, spelled as it was sent.
  async function checkUnknownFonts(request: SchemeRequest) {
    const { fonts } = await readRecord(request);
    if (!Array.isArray(fonts)) throw new RequestError("The font names are missing.");
    // When the list can't be had it counts as empty, so every requested font comes back as
    // unknown.
    const installed = await window.listFontFamilies().catch(() => []);
    const known = new Set(installed.map((family) => family.toLowerCase()));
    return { fonts: fonts.filter((font) => !known.has(String(font).toLowerCase())) };
  }

  // Remembering the path lets a later request name it in `filePath` and pass the check in
  // `requestImage`. Cancelling throws, so callers can rely on a path that isn't empty.
  async function chooseImage(): Promise<string> {
    const path = await dialogs.openFile("Select Image");
    if (!path) throw cancelled();
    chosenPaths.add(path);
    return path;
  }

  // Serves both the data and the backup folder and changes no setting: a choice takes effect only
  // when it is sent to `saveDataLocation`. A cancelled dialog answers `{}`.
  async function chooseDataFolder() {
    const location = await dialogs.openFolder("Select folder to store");
    if (!location) return {};
    chosenPaths.add(location);
    // Data that is already in the chosen folder is compared with the current data by the time of
    // its last change: 1000 there against 2000 here gives `isOlder: true`. If there is no current
    // file its time counts as 0, and what was found isn't called older.
    const lastChanged = findLastChange(appConfig.constructDbFullPath(location));
    if (lastChanged === undefined) return { location, exists: false };
    const isOlder = lastChanged < (findLastChange(appConfig.getDbFullPath()) ?? 0);
    return { location, exists: true, lastChanged, isOlder };
  }

  // The order matters: both folders and the question of unsaved work are settled before anything
  // is moved, so a refusal leaves data and settings as they were. The restart follows even when
  // neither folder differs from the current one.
  async function saveDataLocation(request: SchemeRequest) {
    const { dataLocation, dataBackupLocation } = await readRecord(request);
    const dataFolder = checkFolder(dataLocation, appConfig.getDbFolder());
    const backupFolder = checkFolder(dataBackupLocation, appConfig.getBackupFolder());
    // The restart closes the window without its own question about unsaved work.
    if (await window.evaluate("Boolean(globalThis.mathapp?.anyUnsavedDoc?.())")) {
      throw new RequestError(
        "There is an unsaved document. Please save it before you change the data location.",
      );
    }
    // This stays outside the `try`: when the move fails, the settings still name the old folder
    // and no restart is planned. A change of the backup folder alone moves nothing.
    if (dataFolder !== appConfig.getDbFolder()) await store.moveDataFolder(dataFolder);
    try {
      appConfig.setFolders(dataFolder, backupFolder);
    } finally {
      // The store takes no more changes once it was copied, so there is no way back but this.
      setTimeout(relaunch, relaunchDelay);
    }
  }

  // The current folder passes without a dialog, so one folder can be changed while the other is
  // sent back as it was. A missing value passes neither test and is refused.
  function checkFolder(folder: unknown, current: string): string {
    if (folder === current) return current;
    if (typeof folder === "string" && chosenPaths.has(folder)) return folder;
    throw new RequestError("Folders have to be chosen in the folder dialog.");
  }

  // The body is the bare path, not JSON. It is compared as text, so one of the application's
  // folders spelled differently, with an added slash for example, isn't recognised as such.
  async function openLocation(request: SchemeRequest) {
    const folder = await request.readText();
    const own = [
      appConfig.getDbFolder(),
      appConfig.getBackupFolder(),
      appConfig.getAppLogFolder(),
      appConfig.getServiceLogFolder(),
    ];
    if (!own.includes(folder) && !chosenPaths.has(folder)) {
      throw new RequestError("This folder is none of the application's.");
    }
    await shell.openFolder(folder);
  }

  // The path goes straight from the dialog to `ask` and needs no entry in `chosenPaths`. The
  // window hears of the import only after a file was picked. Cancelling carries the error code 1,
  // unlike in `chooseImage`.
  async function importArchive() {
    const filePath = await dialogs.openFile("Select .tolvane file", [archiveFilter, anyFilter]);
    if (!filePath) throw cancelled(1);
    await window.send("archive", "importing");
    return ask("post", JSON.stringify({ filePath }), "/api/request-import-from-zip");
  }

  // The answer of `ask` is awaited for its failure only; the page gets the path, which may differ
  // from the typed one by its extension.
  async function saveArchive(request: SchemeRequest) {
    const { nodes } = await readRecord(request);
    const filePath = await chooseTarget("Save as .tolvane file", "document(s).tolvane", [
      archiveFilter,
    ]);
    if (!filePath) throw cancelled(1);
    await window.send("archive", "saving");
    await ask("post", JSON.stringify({ filePath, nodes }), "/api/request-save-as-zip");
    return { path: filePath };
  }

  // A missing or empty `filePath` opens the dialog; any other value must have come from a dialog
  // before.
  async function requestImage(request: SchemeRequest) {
    const { filePath } = await readRecord(request);
    if (filePath && !(typeof filePath === "string" && chosenPaths.has(filePath))) {
      throw new RequestError("Image files have to be chosen in the file dialog.");
    }
    const path = typeof filePath === "string" && filePath ? filePath : await chooseImage();
    // Only the beginning is read, so a wrong file is refused before it is stored, however large it
    // is.
    checkImage(await readStart(path));
    return toLink(await ask("save-resource", path));
  }

  async function uploadImage(request: SchemeRequest) {
    const dataUrl = await request.readText();
    // The group holds what follows the comma: `data:image/png;base64,iVBO` gives `iVBO`. Any media
    // type is let through, because `checkImage` goes by the bytes and not by the label.
    const [, data = ""] = /^data:[^,]*;base64,(.*)$/s.exec(dataUrl) ?? [];
    checkImage(Buffer.from(data.slice(0, imageStartLength), "base64"));
    return toLink(await ask("save-resource-raw", dataUrl));
  }

  // An image that is empty, not there or of no detected type answers `handled: false` instead of
  // an error. The bytes serve for this check alone; the window gets the link.
  async function copyImage(request: SchemeRequest) {
    const { url, data } = await readImage(request);
    if (!data || !detectTypeForImage(data)) return { handled: false };
    await window.copyImage(url);
    return { handled: true };
  }

  async function downloadImage(request: SchemeRequest) {
    const { data } = await readImage(request);
    if (!data) return { handled: false };
    // Data of no detected type is offered as `svg`. The same extension goes into the filter, from
    // where `chooseTarget` takes what it appends.
    const extension = detectTypeForImage(data)?.extension ?? "svg";
    const path = await chooseTarget("Save as Image file", `save-image.${extension}`, [
      { name: "Image", extensions: [extension] },
    ]);
    if (path) writeFileSafely(path, data, exportMode);
    else log.verbose("Dialog Save as Image file Canceled");
  }

  async function readImage(request: SchemeRequest) {
    const { url } = await readRecord(request);
    if (typeof url !== "string" || !url.startsWith(resourceLinkStart)) {
      throw new RequestError("This is no stored image.");
    }
    // `data-resources/ab.png` asks for `ab.png`.
    const data = await ask("get-resource", url.slice(resourceLinkStart.length));
    // An empty array counts as no image, so callers need to test `data` only for being there.
    return { url, data: data instanceof Uint8Array && data.length > 0 ? data : undefined };
  }

  // The cause goes to the log and the page gets one fixed text for every failure. The body is read
  // for `DELETE` too, where an empty one will do but broken JSON fails.
  async function changeDictionary(request: SchemeRequest) {
    try {
      const body = await readRecord(request);
      if (request.method === "DELETE") await dictionaries.handleDeleteDic();
      else await dictionaries.handleUpdateDic(body);
    } catch (error) {
      log.error("Dictionary: ", error);
      throw new RequestError("Error on Handling Local Dictionary");
    }
  }

  /**
   * A save dialog that gives a path with the right extension. The dialog asks before it replaces
   * a file, but only for the name as typed: when the extension leads to another file that is
   * there, it opens again with the whole name.
   */
  async function chooseTarget(title: string, defaultName: string, filters: readonly FileFilter[]) {
    // The first filter decides, so the list must not be empty and has to begin with the type that
    // is really written.
    const extension = `.${filters[0]?.extensions[0]}`;
    let proposal = defaultName;
    for (;;) {
      const chosen = await dialogs.saveFile(title, proposal, filters);
      if (!chosen) return undefined;
      const path = makeSureExtension(chosen, extension);
      // Suppose `a` is typed and `a.pdf` is there: `path` differs from `chosen` and exists, so the
      // dialog opens again with `a.pdf`. Confirming that returns at once, as nothing is appended
      // and the dialog itself has asked about replacing.
      if (path === chosen || !existsSync(path)) return path;
      proposal = path;
    }
  }
}

/**
 * Builds the error but leaves the `throw` to the caller, where TypeScript then knows that the path
 * below it is set.
 */
function cancelled(errorCode?: number): RequestError {
  log.verbose("Dialog cancelled");
  return new RequestError("dialog cancelled", errorCode);
}

/**
 * Appends and doesn't replace: for `.pdf`, `a.PDF` stays as it is and `a.txt` becomes `a.txt.pdf`.
 */
function makeSureExtension(path: string, extension: string): string {
  return extname(path).toLowerCase() === extension ? path : path + extension;
}

function checkImage(start: Uint8Array) {
  if (!detectTypeForImage(start)) throw new RequestError("This file is not an image.");
}

async function readStart(path: string): Promise<Uint8Array> {
  const file = await open(path);
  try {
    const { buffer, bytesRead } = await file.read({ buffer: Buffer.alloc(imageStartLength) });
    // A file shorter than the buffer leaves zeros at its end; these are cut off so that they
    // aren't taken for content.
    return buffer.subarray(0, bytesRead);
  } finally {
    await file.close();
  }
}

/**
 * Relies on `save-resource` and `save-resource-raw` both answering with an object that has a
 * `link`.
 */
function toLink(stored: unknown) {
  return { link: resourceLinkStart + (stored as { link: string }).link };
}

/**
 * An empty body counts as `{}`, so a command whose fields are optional can be called without one.
 * The values stay `unknown`: each command has to check the fields it uses.
 */
async function readRecord(request: SchemeRequest): Promise<Readonly<Record<string, unknown>>> {
  const text = await request.readText();
  try {
    const value: unknown = JSON.parse(text || "{}");
    if (isRecord(value)) return value;
  } catch {
    // Answered like every other body that is no record.
  }
  throw new RequestError("The request's body is not valid JSON.");
}

/** Nothing where there is no file. */
const findLastChange = (path: string): number | undefined =>
  statSync(path, { throwIfNoEntry: false })?.mtimeMs;
