// One level of the queue of work that needs the rendered elements. Its commands run in order, the
// tail commands behind all of them. What they queue meanwhile waits in a level of its own, which
// runs in the same `process`.
import type { BatchCommand, BatchInstance, RedrawSteps, SteppedCommand } from "../types.ts";

type QueuedCommand = readonly [command: BatchCommand, cancelled: boolean];

interface Entry {
  readonly queued: QueuedCommand;
  readonly instance: BatchInstance | undefined;
}

interface SteppedEntry extends Entry {
  readonly queued: readonly [command: SteppedCommand, cancelled: boolean];
}

/** A drawing that redraws itself in a circle runs at least once in so many requests. */
const replacementsUntilRun = 10;

export class BatchUpdaterLevel {
  readonly batchIds: readonly string[];
  readonly level: number;
  tag: string;
  commands: Entry[] = [];
  tailCommands: Entry[] = [];
  isProcessing = false;
  subUpdaterProcess: BatchUpdaterLevel | undefined;
  readonly #runStretch: (run: () => void) => void;

  /** `runStretch` runs each stretch of commands between two waits, and draws what they changed. */
  constructor(
    tag = "",
    runStretch: (run: () => void) => void = (run) => run(),
    batchIds: readonly string[] = ["root"],
  ) {
    this.tag = tag;
    this.#runStretch = runStretch;
    this.batchIds = batchIds;
    this.level = batchIds.length - 1;
    if (this.level >= 100) throw new Error("Why do we need to create sub level >100 !!!");
  }

  push(command: BatchCommand, instance?: BatchInstance, dedupe = false): void {
    if (this.isProcessing) this.getSubUpdater().push(command, instance, dedupe);
    else pushTo(this.commands, command, instance, dedupe);
  }

  pushToEnd(command: BatchCommand, instance?: BatchInstance): void {
    if (this.isProcessing) this.getSubUpdater().pushToEnd(command, instance);
    else pushTo(this.tailCommands, command, instance, true);
  }

  /** Starts a re-render now; the commands behind it wait until it is done. */
  pushOnCallback(run: (done: () => void) => void, instance?: BatchInstance, dedupe = false): void {
    if (this.isProcessing) {
      this.getSubUpdater().pushOnCallback(run, instance, dedupe);
      return;
    }
    let isDone = false;
    const promise = new Promise<void>((resolve) => {
      run(() => {
        isDone = true;
        resolve();
      });
    });
    if (!isDone) this.push({ promise }, instance, dedupe);
  }

  hasCommands(): boolean {
    return this.commands.length > 0 || this.tailCommands.length > 0;
  }

  clear(): void {
    this.commands = [];
    this.tailCommands = [];
    this.isProcessing = false;
  }

  process(): Promise<void> | undefined {
    if (this.isProcessing) {
      console.warn("is processing, other process will be ignore");
      console.warn("cur batch id: ", this.batchIds, " level:", this.level);
      return undefined;
    }
    this.isProcessing = true;
    const { commands, tailCommands } = this;
    this.commands = [];
    this.tailCommands = [];
    return this.#run(commands, tailCommands);
  }

  async #run(commands: readonly Entry[], tailCommands: readonly Entry[]): Promise<void> {
    try {
      await this.#runInOrder(commands);
      await this.#runInOrder(tailCommands);
      while (this.subUpdaterProcess?.hasCommands()) await this.subUpdaterProcess.process();
    } catch (error) {
      console.error("Something happen inside batch", this.tag, error);
      // What won't run must not keep its component from queueing again.
      for (const { queued, instance } of [...commands, ...tailCommands]) settle(queued, instance);
    } finally {
      this.clear();
    }
  }

  async #runInOrder(entries: readonly Entry[]): Promise<void> {
    let next = 0;
    while (next < entries.length) {
      const stepped = takeStepped(entries, next);
      next += stepped.length;
      for (const layer of groupByDepth(stepped)) await this.#runTogether(layer);

      let pending: Promise<unknown> | undefined;
      this.#runStretch(() => {
        while (next < entries.length && !pending && !isStepped(entries[next])) {
          pending = callCommand(entries[next] as Entry);
          next++;
        }
      });
      if (pending) await withinTime(pending, this.tag);
    }
  }

  /** In each step all of them measure, then their changes are drawn. */
  async #runTogether(entries: readonly SteppedEntry[]): Promise<void> {
    let running = entries.filter(begin).map(({ instance, queued: [command] }) => ({
      instance,
      steps: command.steps(),
    }));
    while (running.length > 0) {
      const redrawn: Promise<unknown>[] = [];
      this.#runStretch(() => {
        running = running.filter(({ instance, steps }) => {
          const change = instance?.willComponentUnmount ? undefined : findNextChange(steps);
          if (change) redrawn.push(change);
          return change;
        });
      });
      if (redrawn.length > 0) await withinTime(Promise.all(redrawn), this.tag);
    }
  }

  getSubUpdater(): BatchUpdaterLevel {
    this.subUpdaterProcess ??= new BatchUpdaterLevel(this.tag, this.#runStretch, [
      ...this.batchIds,
      `sub-${Math.random()}`,
    ]);
    return this.subUpdaterProcess;
  }
}

function pushTo(
  list: Entry[],
  command: BatchCommand,
  instance: BatchInstance | undefined,
  dedupe: boolean,
): void {
  if (!command) throw new Error("command should not be null");
  const queued: [BatchCommand, boolean] = [command, false];
  if (dedupe && instance) {
    const count = instance.queueCount ?? 0;
    if (instance.queuedCommand) {
      if (count > replacementsUntilRun) return;
      instance.queuedCommand[1] = true;
    }
    instance.queueCount = count + 1;
    instance.queuedCommand = queued;
  }
  list.push({ queued, instance });
}

function isStepped(entry: Entry | undefined): entry is SteppedEntry {
  return entry !== undefined && "steps" in entry.queued[0];
}

/** Those from there on, up to the second one of a view: it has to see the first one's work. */
function takeStepped(entries: readonly Entry[], start: number): SteppedEntry[] {
  const taken = new Map<BatchInstance | undefined, SteppedEntry>();
  for (let next = start; next < entries.length; next++) {
    const entry = entries[next];
    if (!isStepped(entry) || taken.has(entry.instance)) break;
    taken.set(entry.instance, entry);
  }
  return [...taken.values()];
}

/** The innermost first: what is around them measures what they have become. */
function groupByDepth(entries: readonly SteppedEntry[]): SteppedEntry[][] {
  const layers: SteppedEntry[][] = [];
  for (const entry of entries) {
    const depth = entry.queued[0].getDepth();
    layers[depth] ??= [];
    layers[depth].push(entry);
  }
  return Object.values(layers).reverse();
}

function findNextChange(steps: RedrawSteps): Promise<unknown> | undefined {
  try {
    let step = steps.next();
    while (!step.done && !step.value) step = steps.next();
    return step.value || undefined;
  } catch (error) {
    console.error(error);
    return undefined;
  }
}

/** False for what is not wanted any more. */
function begin({ queued, instance }: Entry): boolean {
  const [, isCancelled] = queued;
  if (isCancelled || instance?.willComponentUnmount) return false;
  settle(queued, instance);
  return true;
}

function callCommand(entry: Entry): Promise<unknown> | undefined {
  if (!begin(entry)) return undefined;
  const [command] = entry.queued;
  if (typeof command !== "function") return "promise" in command ? command.promise : undefined;
  try {
    const result = command();
    return result instanceof Promise ? result : undefined;
  } catch (error) {
    console.error(error);
    return undefined;
  }
}

function settle(queued: QueuedCommand, instance: BatchInstance | undefined): void {
  if (instance?.queuedCommand !== queued) return;
  instance.queuedCommand = null;
  instance.queueCount = 0;
}

/** A view that leaves the page while its re-render is awaited never answers. */
function withinTime(promise: Promise<unknown>, tag: string): Promise<unknown> {
  return new Promise((resolve, reject) => {
    const timer = setTimeout(() => {
      console.warn("Timeout on processing", tag);
      resolve(undefined);
    }, 2000);
    promise.then(resolve, reject).finally(() => clearTimeout(timer));
  });
}
