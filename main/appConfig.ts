// Where everything of the user's lies: the settings file, the folders it names, the logs.
import { readFileSync } from "node:fs";
import { homedir } from "node:os";
import { join } from "node:path";
import { isRecord } from "../renderer/model/records/isRecord.ts";
import { writeFileSafely } from "./fileWriting.ts";
import { log, openLogFile } from "./log.ts";

const productName = "Tolvane Notebook";

interface Settings {
  readonly "db-data-dir"?: string;
  readonly "backups-dir"?: string;
  /** Milliseconds since 1970. */
  readonly "last-backup-time"?: number;
  /** Set once a store was opened: from then on a missing one is a loss, not a first start. */
  readonly "has-store"?: boolean;
  /** Where a newer version is announced; nothing is asked while it is absent. */
  readonly "update-feed"?: string;
  /** Named in messages that ask the user to write. */
  readonly "support-address"?: string;
  /** Where shared documents are written together; the page may connect to it alone. */
  readonly "collaboration-address"?: string;
  /** The service to which "fx" beside selected mathematics sends it. */
  readonly "evaluation-address"?: string;
  /** With any text, "fx" opens the algebra panel in its place. */
  readonly "cas-support"?: string;
  /** The folder on a server with the program that reads images of equations. */
  readonly "recognition-address"?: string;
  /** SHA-256 of that program's script, in hexadecimal digits: no other is run. */
  readonly "recognition-digest"?: string;
  readonly [key: string]: unknown;
}

const textSettings = [
  "update-feed",
  "support-address",
  "collaboration-address",
  "evaluation-address",
  "cas-support",
  "recognition-address",
  "recognition-digest",
] as const;
type TextSetting = (typeof textSettings)[number];

class AppConfig {
  /** The folder that holds the built page, the fonts and the migrations. */
  appRootPath = "";
  private userDataPath = "";
  private settings: Settings = {};

  init(appRootPath: string) {
    this.appRootPath = appRootPath;
    this.userDataPath = join(configFolder(), productName);
    openLogFile(join(this.getAppLogFolder(), "main.log"));
    this.settings = readSettings(this.settingsPath());
    log.info("appRootPath: ", appRootPath);
    log.info("App Log Location: ", this.getAppLogFolder());
    log.info("Service Log Location: ", this.getServiceLogFolder());
  }

  getVersion(): string {
    const text = readFileSync(join(this.appRootPath, "package.json"), "utf8");
    return (JSON.parse(text) as { version: string }).version;
  }

  getUserDataPath(): string {
    return this.userDataPath;
  }

  getDbFolder(): string {
    return this.settings["db-data-dir"] ?? join(this.userDataPath, "db-data");
  }

  constructDbFullPath(folder: string): string {
    return join(folder, "database.sqlite");
  }

  getDbFullPath(): string {
    return this.constructDbFullPath(this.getDbFolder());
  }

  getBackupFolder(): string {
    return this.settings["backups-dir"] ?? join(this.userDataPath, "backups");
  }

  /** Both at once, so that no crash leaves one changed and the other not. */
  setFolders(dbFolder: string, backupFolder: string) {
    this.change({ "db-data-dir": dbFolder, "backups-dir": backupFolder });
  }

  getAppLogFolder(): string {
    return join(this.userDataPath, "logs");
  }

  getServiceLogFolder(): string {
    return replaceLast(this.getAppLogFolder(), productName, "tolvane-notebook-service");
  }

  getLastBackupTime(): Date | undefined {
    const time = this.settings["last-backup-time"];
    return time ? new Date(time) : undefined;
  }

  setBackupTimeNow() {
    this.change({ "last-backup-time": Date.now() });
  }

  get hasStore(): boolean {
    return this.settings["has-store"] === true;
  }

  rememberStore() {
    if (!this.hasStore) this.change({ "has-store": true });
  }

  getSetting(key: TextSetting): string | undefined {
    return this.settings[key] || undefined;
  }

  private settingsPath(): string {
    return join(this.userDataPath, "config.json");
  }

  private change(changes: Settings) {
    const settings = { ...this.settings, ...changes };
    writeFileSafely(this.settingsPath(), JSON.stringify(settings, null, 2));
    this.settings = settings;
  }
}

export const appConfig = new AppConfig();

function replaceLast(text: string, search: string, replacement: string): string {
  const index = text.lastIndexOf(search);
  if (index < 0) return text;
  return text.slice(0, index) + replacement + text.slice(index + search.length);
}

function configFolder(): string {
  // Read on every system, so that a test or a tool can have a folder of its own.
  if (process.env.XDG_CONFIG_HOME) return process.env.XDG_CONFIG_HOME;
  if (process.platform === "darwin") return join(homedir(), "Library", "Application Support");
  if (process.platform === "win32" && process.env.APPDATA) return process.env.APPDATA;
  return join(homedir(), ".config");
}

// A damaged file stops the start: taking the default folders instead would show an empty store
// to somebody whose documents lie elsewhere.
function readSettings(path: string): Settings {
  let text: string;
  try {
    text = readFileSync(path, "utf8");
  } catch (error) {
    if ((error as NodeJS.ErrnoException).code === "ENOENT") return {};
    throw error;
  }
  const settings = parseRecord(text);
  if (!settings) throw new Error(`The settings file ${path} is damaged. Please correct it.`);
  for (const key of ["db-data-dir", "backups-dir", ...textSettings]) {
    if (!["string", "undefined"].includes(typeof settings[key])) {
      throw new Error(`"${key}" in the settings file ${path} must be a text.`);
    }
  }
  return settings;
}

function parseRecord(text: string): Record<string, unknown> | undefined {
  try {
    const value: unknown = JSON.parse(text);
    if (isRecord(value)) return value;
  } catch {
    // Told by the caller, who knows the file.
  }
  return undefined;
}
