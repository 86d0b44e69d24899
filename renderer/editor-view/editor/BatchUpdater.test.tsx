/*
 * Pins down the order in which queued work runs, by letting commands and steps append words to one
 * shared `log` and comparing the whole array. The first group drives a `BatchUpdaterLevel` by
 * hand: fill it, call `process`, await it. The second group drives a `BatchUpdater`, which starts
 * its own cycles, so its tests wait with `waitFree` or a timer before they look. The last test
 * puts a real React component behind the queue.
 */
import { Component } from "react";
import { createRoot } from "react-dom/client";
import { afterEach, beforeEach, describe, expect, test, vi } from "vitest";
import { batchedUpdates } from "../../ui/dom/batchedUpdates.ts";
import type { BatchInstance } from "../types.ts";
import { BatchUpdater, type UpdateSteps } from "./BatchUpdater.ts";
import { BatchUpdaterLevel } from "./BatchUpdaterLevel.ts";

let log: string[];
/**
 * Reads `log` only when the returned function runs, so it writes to the array that `beforeEach`
 * made for the current test.
 */
const note = (text: string) => () => void log.push(text);
/**
 * Even 0 ms goes through a timer, so promise callbacks that are already due run first.
 */
const wait = (ms = 0) => new Promise((resolve) => setTimeout(resolve, ms));

beforeEach(() => {
  log = [];
});
afterEach(() => vi.restoreAllMocks());

/** Draws its height, and queues a command after each of its own re-renders. */
class Delimiter extends Component<{ updater: BatchUpdater<string> }, { height: number }> {
  override state = { height: 1 };
  /**
   * React doesn't call this for the first mount, so height 1 is never logged.
   */
  override componentDidUpdate(): void {
    this.props.updater.push(note(`drawn ${this.state.height}`));
  }
  /**
   * Resolves once React has committed the new height, which lets a command that returns this
   * promise hold up those behind it.
   */
  grow = (height: number) =>
    new Promise<void>((resolve) => this.setState({ height }, () => resolve()));
  override render = () => this.state.height;
}

describe("a level of the queue", () => {
  test("runs commands in order, awaits promises, draws last and serves what was queued meanwhile", async () => {
    const level = new BatchUpdaterLevel();
    // Queued first but logged fourth: tail commands wait for the ordinary ones.
    level.pushToEnd(note("drawing"), {});
    level.push(() => {
      log.push("measure");
      // The level is processing by now, so this lands in its sub level, which runs after the tail.
      level.push(note("queued meanwhile"));
      return wait(5).then(note("measured"));
    });
    level.push(note("next"));
    await level.process();
    expect(log).toEqual(["measure", "measured", "next", "drawing", "queued meanwhile"]);
  });

  test("runs only the newest command of an instance, and the eleventh however many follow", async () => {
    const level = new BatchUpdaterLevel();
    const redrawn: BatchInstance = {};
    const restless: BatchInstance = {};
    for (let i = 1; i <= 3; i++) level.pushToEnd(note(`redrawn ${i}`), redrawn);
    // Each push cancels the one before it until the count exceeds 10. Push 11 sees a count of 10
    // and still replaces the tenth; push 12 sees 11 and is dropped, so "restless 11" runs.
    for (let i = 1; i <= 12; i++) level.pushToEnd(note(`restless ${i}`), restless);
    level.push(note("gone"), { willComponentUnmount: true });
    await level.process();
    expect(log).toEqual(["redrawn 3", "restless 11"]);
  });

  test("goes on behind a command that throws, ends at a rejection and is ready again", async () => {
    const error = vi.spyOn(console, "error").mockImplementation(() => {});
    const level = new BatchUpdaterLevel();
    const instance: BatchInstance = {};
    level.push(() => {
      throw new Error("broken");
    });
    level.push(note("behind"));
    // Unlike the throw above, which is caught around its own command, a rejection ends the run,
    // and the tail commands are lost.
    level.push(() => Promise.reject(new Error("rejected")));
    // Twelve pushes bring the instance to its replacement limit. Unless the failed run reset that
    // count, the push of "again" below would be dropped.
    for (let i = 0; i < 12; i++) level.pushToEnd(note("lost"), instance);
    await level.process();
    expect(error.mock.lastCall?.[0]).toBe("Something happen inside batch");

    level.pushToEnd(note("again"), instance);
    await level.process();
    expect(log).toEqual(["behind", "again"]);
  });

  test("measures many lines between two drawings, those inside others first", async () => {
    const error = vi.spyOn(console, "error").mockImplementation(() => {});
    // Stands in for drawing after each stretch. A stretch that logged nothing adds no second
    // "drawn".
    const level = new BatchUpdaterLevel("", (run) => {
      run();
      if (log.length > 0 && log.at(-1) !== "drawn") log.push("drawn");
    });
    const pushLine = (name: string, depth: number, instance: BatchInstance = {}) => {
      function* steps() {
        log.push(`${name} 1`);
        // A promise ends the stretch, so "inner 1" and "broken 1" come before either line's second
        // step.
        yield Promise.resolve();
        // An empty yield doesn't end the stretch: the generator is resumed at once.
        yield undefined;
        log.push(`${name} 2`);
        if (name === "broken") throw new Error(name);
      }
      level.push({ steps, getDepth: () => depth }, instance);
    };
    const twice: BatchInstance = {};
    pushLine("inner", 1);
    pushLine("outer", 0, twice);
    pushLine("broken", 1);
    pushLine("gone", 1, { willComponentUnmount: true });
    // Shares its instance with "outer", so it can't join the first group and starts only when that
    // one is finished.
    pushLine("outer again", 0, twice);
    level.push(note("next"));
    await level.process();
    const expected = [
      ["inner 1", "broken 1", "drawn", "inner 2", "broken 2", "drawn"],
      ["outer 1", "drawn", "outer 2", "drawn"],
      ["outer again 1", "drawn", "outer again 2", "drawn", "next", "drawn"],
    ];
    expect(log).toEqual(expected.flat());
    expect(error).toHaveBeenCalledOnce();
  });

  test("refuses a second run and endless nesting", async () => {
    const warn = vi.spyOn(console, "warn").mockImplementation(() => {});
    const error = vi.spyOn(console, "error").mockImplementation(() => {});
    const level = new BatchUpdaterLevel();
    // Every run queues itself one sub level deeper, until the constructor refuses level 100 and
    // that error is logged.
    const again = () => level.push(again);
    again();
    const run = level.process();
    expect(level.process()).toBeUndefined();
    expect(warn).toHaveBeenCalledTimes(2);
    await run;
    expect(String(error.mock.calls)).toContain("sub level >100");
  });
});

describe("the cycle of an editor", () => {
  function createUpdater(steps: Partial<UpdateSteps<string>> = {}) {
    return new BatchUpdater<string>({
      batchUpdateAfterMount: note("mount 1"),
      delayRenderAfterMount: note("mount 2"),
      batchUpdateAfterChange: (change) => log.push(`${change} 1`),
      delayRenderAfterChange: (change, sizes) => log.push(`${change} 2${sizes ? " sizes" : ""}`),
      processAfterUpdate: async () => false,
      ...steps,
    });
  }

  test("runs both steps of every change in order, also when one comes while another waits", async () => {
    const updater = createUpdater();
    // Holds the mount's cycle open for 5 ms, so both changes arrive while it waits. Their first
    // steps run at once, hence "a 1" and "b 1" before "command".
    updater.push(() => wait(5).then(note("command")));
    updater.processMount();
    await wait();
    updater.processChange("a");
    updater.processChange("b");
    expect(updater.isBusy()).toBe(true);
    await updater.waitFree();
    expect(log).toEqual(["mount 1", "a 1", "b 1", "command", "mount 2", "a 2", "b 2"]);
  });

  test("reaches the second step whatever fails before it", async () => {
    vi.spyOn(console, "error").mockImplementation(() => {});
    const fail = () => {
      throw new Error("broken");
    };
    const updater = createUpdater({
      batchUpdateAfterChange: fail,
      // `async` turns the throw into a rejection, which is logged and counts as nothing measured,
      // so the log has "a 2" without "sizes".
      processAfterUpdate: async () => fail(),
    });
    updater.push(() => Promise.reject(new Error("rejected")));
    updater.processChange("a");
    await updater.waitFree();
    expect(log).toEqual(["a 2"]);
  });

  test("doesn't let typing wait for a long measuring pass, whose result a later step hears", async () => {
    let finish = (_hasMeasured: boolean) => {};
    const updater = createUpdater({
      processAfterUpdate: () =>
        new Promise<boolean>((resolve) => {
          finish = resolve;
        }),
    });
    updater.processChange("a");
    await wait();
    expect(log).toEqual(["a 1"]);
    // Releases a's second step from its wait, without sizes. The measuring goes on, and b's cycle
    // joins it instead of starting another.
    updater.processChange("b");
    await wait();
    expect(log).toEqual(["a 1", "b 1", "a 2"]);
    finish(true);
    await updater.waitFree();
    expect(log.at(-1)).toBe("b 2 sizes");
  });

  test("runs extra work and the commands of a view that drew itself without the steps", async () => {
    const updater = createUpdater();
    updater.push(note("command"));
    await updater.waitFree();
    // Only stores the work; `processOnly` starts the cycle that runs it.
    updater.requestExtraCycle(note("extra"));
    await updater.processOnly("drag");
    expect(log).toEqual(["command", "extra"]);
  });

  test("keeps the page for work that asks for it and resolves with its result", async () => {
    const updater = createUpdater();
    const cancel = vi.fn();
    void updater.withinDelayRenderNonBusy(() => wait(5).then(() => {}), { cancel });
    // The refresh first awaits a free page, so it needs this turn to begin and register `cancel`.
    // Its own 5 ms keep it running until the request below.
    await wait();
    expect(updater.isBusy()).toBe(false);
    const result = updater.requestBusyOfDelayRender(async (process) => {
      updater.push(note("command"));
      await process("print");
      // The copy is taken inside the work, which shows that `process` had run the command before
      // it resolved.
      return [...log];
    });
    expect(updater.isBusy()).toBe(true);
    expect(cancel).toHaveBeenCalled();
    expect(await result).toEqual(["command"]);
    expect(updater.isBusy()).toBe(false);
  });

  test("a command sees what the commands before it had redrawn", async () => {
    const updater = createUpdater();
    const host = document.createElement("div");
    let view: Delimiter | null = null;
    const ref = (mounted: Delimiter | null) => {
      // React passes null when it detaches a ref; the last mounted view is kept then.
      view = mounted ?? view;
    };
    batchedUpdates.in(() => createRoot(host).render(<Delimiter ref={ref} updater={updater} />));
    // `view` is looked up when the command runs, not when it is queued.
    updater.push(() => view?.grow(7));
    updater.push(() => log.push(`seen ${host.textContent}`));
    updater.processChange("a");
    await updater.waitFree();
    // "drawn 7" is pushed during the run and so goes to the sub level: behind "seen 7", but still
    // before the second step.
    expect(log).toEqual(["a 1", "seen 7", "drawn 7", "a 2"]);
  });
});
