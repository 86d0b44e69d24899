// What an editor does after each of its updates, in order: the first step of the change cycle, the
// commands that the drawn blocks queued, the measuring of lazy lines, the second step. A change
// that comes while a cycle waits gets a cycle of its own behind it, with its own record of what
// changed; nobody's second step is skipped.
import { batchedUpdates } from "../../ui/dom/batchedUpdates.ts";
import type { BatchCommand, BatchInstance, BatchUpdater as Updater } from "../types.ts";
import { BatchUpdaterLevel } from "./BatchUpdaterLevel.ts";

export type BatchProcess = (tag?: string) => Promise<void>;

/** The steps of the change cycle; `Change` says what one update changed. */
export interface UpdateSteps<Change> {
  /** Run in the update itself: the host hears of the change at once. */
  batchUpdateAfterMount(): void;
  batchUpdateAfterChange(change: Change): void;
  /** Measures and refreshes lazy lines; true when it measured some. */
  processAfterUpdate(process: BatchProcess): Promise<boolean>;
  delayRenderAfterMount(sizeCacheChanged: boolean): void;
  delayRenderAfterChange(change: Change, sizeCacheChanged: boolean): void;
}

type SecondStep = (sizeCacheChanged: boolean) => void;

export class BatchUpdater<Change = unknown> implements Updater {
  readonly #steps: UpdateSteps<Change>;
  readonly #queue = new BatchUpdaterLevel("", batchedUpdates.in);
  readonly #secondSteps: SecondStep[] = [];
  #extraWork: (() => void)[] = [];

  #cycles: Promise<void> | undefined;
  #commandRun: Promise<void> | undefined;
  #measuring: Promise<void> | undefined;
  #hasMeasured = false;
  #stopWaitingForMeasuring: (() => void) | undefined;
  readonly #busyWork = new Set<Promise<unknown>>();
  #cancelRefresh: (() => void) | undefined;

  constructor(steps: UpdateSteps<Change>) {
    this.#steps = steps;
  }

  // Commands. A view that drew itself outside an update of the editor is served as well.

  push(command: BatchCommand, instance?: BatchInstance, dedupe?: boolean): void {
    this.#queue.push(command, instance, dedupe);
    this.#serveSoon();
  }

  pushToEnd(command: BatchCommand, instance?: BatchInstance): void {
    this.#queue.pushToEnd(command, instance);
    this.#serveSoon();
  }

  #serveSoon(): void {
    if (!this.isBusy()) this.#runCycles();
  }

  // Cycles

  /** Called by the editor when it has mounted. */
  processMount(): void {
    attempt(() => this.#steps.batchUpdateAfterMount());
    this.#finishWith((sizes) => this.#steps.delayRenderAfterMount(sizes));
  }

  /** Called by the editor after each update of its state. */
  processChange(change: Change): void {
    attempt(() => this.#steps.batchUpdateAfterChange(change));
    this.#finishWith((sizes) => this.#steps.delayRenderAfterChange(change, sizes));
  }

  /** Runs what is queued in a cycle without the editor's steps. */
  processOnly(tag = ""): Promise<void> {
    this.#queue.tag = tag;
    return this.#runCycles();
  }

  requestExtraCycle(run: () => void): void {
    this.#extraWork.push(run);
  }

  #finishWith(secondStep: SecondStep): void {
    this.#secondSteps.push(secondStep);
    this.#stopWaitingForMeasuring?.();
    this.#runCycles();
  }

  #runCycles(): Promise<void> {
    this.#cycles ??= this.#runUntilIdle();
    return this.#cycles;
  }

  async #runUntilIdle(): Promise<void> {
    // The update that started this is still being committed; React has drawn all of it, with what
    // the first step changed, one microtask later.
    await undefined;
    while (
      this.#secondSteps.length > 0 ||
      this.#extraWork.length > 0 ||
      this.#queue.hasCommands()
    ) {
      const secondStep = this.#secondSteps.shift();
      if (!secondStep) this.#runExtraWork();
      await this.#process();
      if (secondStep) {
        const sizeCacheChanged = await this.#measureLazyLines();
        attempt(() => secondStep(sizeCacheChanged));
      }
    }
    this.#cycles = undefined;
  }

  #runExtraWork(): void {
    const work = this.#extraWork;
    this.#extraWork = [];
    batchedUpdates.in(() => {
      for (const run of work) attempt(run);
    });
  }

  readonly #process: BatchProcess = async (tag) => {
    while (this.#commandRun) await this.#commandRun;
    if (tag !== undefined) this.#queue.tag = tag;
    this.#commandRun = this.#queue.process();
    await this.#commandRun;
    this.#commandRun = undefined;
  };

  /** The caret of the next change doesn't wait for a long measuring pass: the pass goes on beside
   * it, and a later second step hears of its result. */
  async #measureLazyLines(): Promise<boolean> {
    this.#measuring ??= this.#steps
      .processAfterUpdate(this.#process)
      .then((hasMeasured) => {
        this.#hasMeasured ||= hasMeasured;
      })
      .catch((error) => console.error(error))
      .finally(() => {
        this.#measuring = undefined;
      });
    if (this.#secondSteps.length === 0) {
      const nextChange = new Promise<void>((resolve) => {
        this.#stopWaitingForMeasuring = resolve;
      });
      await Promise.race([this.#measuring, nextChange]);
    }
    const hasMeasured = this.#hasMeasured;
    this.#hasMeasured = false;
    return hasMeasured;
  }

  // Waiting for the settled page, and work that keeps it to itself

  isBusy(): boolean {
    return !!this.getPendingUpdate() || this.#busyWork.size > 0;
  }

  getPendingUpdate(): Promise<void> | undefined {
    return this.#cycles ?? this.#measuring;
  }

  async waitFree(): Promise<void> {
    while (this.isBusy()) await Promise.allSettled([this.getPendingUpdate(), ...this.#busyWork]);
  }

  async requestBusyOfDelayRender<T>(run: (process: BatchProcess) => Promise<T>): Promise<T> {
    this.#cancelRefresh?.();
    const work = run(this.#process);
    this.#busyWork.add(work);
    try {
      return await work;
    } finally {
      this.#busyWork.delete(work);
    }
  }

  /** For work that may be dropped at any time, as the refresh of the visible lines: it doesn't
   * count as busy, and `cancel` is called when someone needs the page for himself. */
  async withinDelayRenderNonBusy(
    run: (process: BatchProcess) => Promise<void> | void,
    options: { cancel?: () => void } = {},
  ): Promise<void> {
    await this.waitFree();
    this.#cancelRefresh = options.cancel;
    try {
      await run(this.#process);
    } catch (error) {
      console.error(error);
    } finally {
      if (this.#cancelRefresh === options.cancel) this.#cancelRefresh = undefined;
    }
  }
}

/** One failing step must not keep the editor from the others. */
function attempt(run: () => void): void {
  try {
    run();
  } catch (error) {
    console.error(error);
  }
}
