import { mkdir, writeFile } from "node:fs/promises";
import { uptime } from "node:os";
import { join } from "node:path";
import { setTimeout as wait } from "node:timers/promises";
import { keepPrivate } from "../keepPrivate.ts";
import { log } from "../log.ts";
import { findImageIds } from "./documentText.ts";
import { isSafeResourceId, type LocalDb } from "./localDb.ts";
import { toStoreError } from "./storeError.ts";

const unusedImageInterval = 1_800_000;
const historyInterval = 781_500;
const smallestAge = 7 * 86_400_000;

/** Requests of the page run in between. */
const pause = 10;

/** Takes images that nothing uses out of the store and thins out old versions of documents. */
export class MaintainService {
  private readonly db: LocalDb;
  private timers: NodeJS.Timeout[] = [];
  private isRemoving = false;
  private readonly startedAt = uptime();
  /** When somebody last wrote before this start. */
  private readonly lastChange: number;

  constructor(db: LocalDb) {
    this.db = db;
    this.lastChange = db.getLastChange();
  }

  start() {
    this.timers = [
      setInterval(() => this.removeUnusedResources(), unusedImageInterval),
      setInterval(() => this.removeOldDocumentHistories(), historyInterval),
    ];
  }

  stop() {
    for (const timer of this.timers) clearInterval(timer);
    this.timers = [];
  }

  async removeUnusedResources() {
    if (this.isRemoving) return;
    this.isRemoving = true;
    log.info("Start removing unused resources");
    try {
      await this.moveUnusedImages();
      log.info("Remove unused resources finished!");
    } catch (error) {
      log.error("Error on removing unused resources: ", toStoreError(error));
    } finally {
      this.isRemoving = false;
    }
  }

  removeOldDocumentHistories() {
    log.info("Start removing old history");
    try {
      this.db.removeOldDocumentHistories(Math.min(Date.now(), this.findSafeTime()));
    } catch (error) {
      log.error("Error on removing old history: ", toStoreError(error));
    }
    log.info("End removing old history");
  }

  /** With the clock a year ahead every version looks old. So only time counts in which the program ran,
   * also over a sleeping computer's night, or somebody wrote; by the next start the clock is right again,
   * or the year has gone by. */
  private findSafeTime = () => this.lastChange + (uptime() - this.startedAt) * 1000;

  private async moveUnusedImages() {
    const start = Date.now();
    const candidates = this.findOldImages(start);
    const used = this.findImagesOfSettings();
    for (const { id } of this.db.getAllDocumentIds()) {
      this.addUsedImages(id, used);
      await wait(pause);
    }
    const unused = candidates.filter((id) => !used.has(id));
    if (unused.length === 0) {
      log.info("No resource to remove");
      return;
    }
    log.info("resource to free: ", unused);
    await this.copyImages(unused);
    this.deleteImages(unused, start);
  }

  private findOldImages(now: number): string[] {
    return this.db
      .getAllResourceOverviews()
      .filter(({ createdDate, updatedDate }) => {
        const date = Math.max(createdDate ?? 0, updatedDate ?? 0);
        return date > 0 && date + smallestAge < now;
      })
      .map(({ id }) => id)
      .filter(isSafeResourceId);
  }

  private async copyImages(ids: readonly string[]) {
    await mkdir(this.db.unusedImagesFolder, { recursive: true });
    keepPrivate(this.db.unusedImagesFolder);
    for (const id of ids) {
      const data = this.db.getStoredResource(id);
      if (data) await writeFile(join(this.db.unusedImagesFolder, id), data, { flush: true });
      await wait(pause);
    }
  }

  // The documents were read one after another while the user went on working: an image may have
  // moved from one not yet read to one read before. Nothing can come in between here.
  private deleteImages(ids: readonly string[], start: number) {
    this.db.transaction(() => {
      const used = this.findImagesOfSettings();
      for (const { id } of this.db.getDocumentIdsChangedSince(start)) this.addUsedImages(id, used);
      this.db.batchResourceDelete(ids.filter((id) => !used.has(id)));
    });
  }

  /** Those of the user's math templates and typed shortcuts. */
  private findImagesOfSettings(): Set<string> {
    return new Set([...this.db.getSettings().values()].flatMap(findImageIds));
  }

  private addUsedImages(documentId: string, used: Set<string>) {
    const document = this.db.getDocument(documentId);
    if (!document) return;
    for (const id of findImageIds(document.data + document.settings)) used.add(id);
  }
}
