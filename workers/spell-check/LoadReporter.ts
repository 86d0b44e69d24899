/*
 * Turns the steps of a load into events for one callback. The caller starts it, hands over the
 * byte counts of both files as they come in, and ends it with either success or failure. A shared
 * flag silences what a download still running reports after a failure.
 */
import type { SpellCheckLoadingEvent } from "../../renderer/editor-view/types.ts";
import type { DictionaryFile } from "./dictionaryLoader.ts";

interface Progress {
  readonly loaded: number;
  readonly total: number;
}

const shortestInterval = 300;

/** Tells the page how a dictionary comes in: at most one failure, and nothing after it. */
export class LoadReporter {
  private readonly post: (event: SpellCheckLoadingEvent) => void;
  private readonly files: Partial<Record<DictionaryFile, Progress>> = {};
  private readonly reportedAt: Partial<Record<DictionaryFile, number>> = {};
  private hasFailed = false;

  constructor(post: (event: SpellCheckLoadingEvent) => void) {
    this.post = post;
  }

  start(): void {
    this.post({ type: "dic-loading-result", data: "started" });
  }

  readonly progress = (file: DictionaryFile, progress: Progress): void => {
    // Kept even when nothing is posted, so that the next event has the newest numbers of both
    // files.
    this.files[file] = progress;
    const now = Date.now();
    if (now - (this.reportedAt[file] ?? 0) < shortestInterval) return;
    // Set even while the other file is unknown: if aff reports at 1000 and dic at 1010, the first
    // posts nothing and the second posts the sum.
    this.reportedAt[file] = now;
    const { aff, dic } = this.files;
    if (this.hasFailed || !aff || !dic) return;
    const data = { loaded: aff.loaded + dic.loaded, total: aff.total + dic.total };
    this.post({ type: "dic-loading-result", data });
  };

  readonly dictionaryLoaded = (): void => {
    if (!this.hasFailed) this.post({ type: "dic-loading-result", data: "hunspell-loading" });
  };

  finish(): void {
    this.post({ type: "spell-check-loaded-result", status: "ok" });
  }

  fail(errMsg: string): void {
    if (!this.hasFailed) {
      this.post({ type: "spell-check-loaded-result", status: "error", errMsg });
    }
    this.hasFailed = true;
  }
}
