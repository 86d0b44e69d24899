/*
 * Copies the store into a folder at intervals and measures what lies there. Two timers start it:
 * one takes a first look at the folder, the other calls the backup and sets itself again. Each
 * backup run ends with a new look, so that the kept analysis carries the outcome. The copying
 * itself and the time of the last copy come from outside, through callbacks.
 */
import { existsSync } from "node:fs";
import { readdir, stat } from "node:fs/promises";
import { join } from "node:path";
import { keepPrivate } from "../keepPrivate.ts";
import { log } from "../log.ts";

/** What the page is told of the backup folder. */
export interface BackupAnalysis {
  readonly durationFromLastBackupInSeconds: number;
  readonly backupFileCount: number;
  readonly backupFileSizeSumInMb: number;
  /** Why the last copy came to nothing. */
  readonly failure?: string | undefined;
}

export interface BackupOptions {
  readonly backupFolder: string;
  readonly getLastBackupTime: () => Date | undefined;
  readonly setBackupTimeNow: () => void;
}

const firstCheckDelay = 60_000;
/** Timers stand still while the computer sleeps, so a longer one would miss days. */
const checkInterval = 3_600_000;
const firstAnalysisDelay = 2_000;
const smallestAgeInSeconds = 86_400;
/**
 * In seconds, like the age above: five days are reported when no copy has been made yet.
 */
const ageWithoutBackup = 432_000;

/** Writes a full copy of the store into the backup folder, at most one a day. */
export class BackupService {
  /** Nothing before the first look. */
  lastAnalyzeInfo: BackupAnalysis | undefined;
  private readonly options: BackupOptions;
  private readonly onRequestBackup: (path: string) => Promise<void>;
  private checkTimer: NodeJS.Timeout | undefined;
  private analysisTimer: NodeJS.Timeout | undefined;
  private isBackingUp = false;
  private failure: string | undefined;

  constructor(options: BackupOptions, onRequestBackup: (path: string) => Promise<void>) {
    this.options = options;
    this.onRequestBackup = onRequestBackup;
  }

  start() {
    this.checkAfter(firstCheckDelay);
    this.analysisTimer = setTimeout(() => this.analyzeBackupFolder(), firstAnalysisDelay);
  }

  /**
   * Stops only what is still waiting: a copy that is already running goes on to its end.
   */
  kill() {
    clearTimeout(this.checkTimer);
    clearTimeout(this.analysisTimer);
  }

  async analyzeBackupFolder(): Promise<BackupAnalysis | undefined> {
    const { backupFolder, getLastBackupTime } = this.options;
    try {
      const paths = (await readdir(backupFolder))
        .filter((name) => name.includes("backup_"))
        .map((name) => join(backupFolder, name));
      paths.forEach(keepPrivate);
      const files = await Promise.all(paths.map((path) => stat(path)));
      const lastTime = getLastBackupTime()?.getTime();
      // An age below zero is reported as 0, and 2,500,000 bytes count as 2.5 MB.
      this.lastAnalyzeInfo = {
        durationFromLastBackupInSeconds:
          lastTime === undefined
            ? ageWithoutBackup
            : Math.max(0, Math.round((Date.now() - lastTime) / 1000)),
        backupFileCount: files.length,
        backupFileSizeSumInMb: files.reduce((sum, file) => sum + file.size, 0) / 1_000_000,
        failure: this.failure,
      };
      log.info("backup folder: ", this.lastAnalyzeInfo);
    } catch (error) {
      log.error("Error on analyzing backup", error);
    }
    // After an error this is still the previous result, or undefined if there was none.
    return this.lastAnalyzeInfo;
  }

  async handleBackup() {
    if (this.isBackingUp) return;
    // Set before the first await, so a second call can't get past the check above.
    this.isBackingUp = true;
    try {
      await this.backUpIfDue();
      this.failure = undefined;
    } catch (error) {
      this.failure = (error as Error).message;
      log.error("Error on Backup data", error);
    } finally {
      this.isBackingUp = false;
    }
    await this.analyzeBackupFolder();
  }

  private async backUpIfDue() {
    if (this.isLastBackupYoung()) {
      log.info("No running backup in 24 hours");
      return;
    }
    const path = this.constructBackupPath();
    log.info("backup path: ", path);
    await this.onRequestBackup(path);
    // Only after the copy has succeeded: a failed one stays due and is tried again at the next
    // check.
    this.options.setBackupTimeNow();
    log.info("backup successfully");
  }

  private checkAfter(delay: number) {
    this.checkTimer = setTimeout(() => {
      log.info("start backing up process");
      void this.handleBackup();
      // Doesn't wait for the backup, so a slow or failed one can't end the series.
      this.checkAfter(checkInterval);
    }, delay);
  }

  // A time in the future comes from a clock that was wrong once: it must not stop all backups.
  private isLastBackupYoung(): boolean {
    const lastTime = this.options.getLastBackupTime()?.getTime();
    if (lastTime === undefined) return false;
    const age = (Date.now() - lastTime) / 1000;
    // At 86,399 seconds the copy is still young, at 86,400 the next one is due.
    return age >= 0 && age < smallestAgeInSeconds;
  }

  private constructBackupPath(): string {
    // Windows allows no colon in file names: 08:30:00.123Z becomes 08-30-00-123Z.
    const time = new Date().toISOString().replace(/[:.]/g, "-");
    const path = join(this.options.backupFolder, `backup_${time}`);
    return existsSync(path) ? path + Math.random() : path;
  }
}
