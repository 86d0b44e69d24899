/*
 * Checks when deferred callbacks run, how list walks limit and order their steps, and how
 * cancellation ends a wait. The runners are driven by fake time or by microtasks, the walks by
 * short real delays.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from "vitest";
import { AbortError, asyncUtils, CancellationToken } from "./asyncUtils.ts";
import { scheduler } from "./scheduler.ts";

describe("deferred runners", () => {
  beforeEach(() => {
    vi.useFakeTimers();
  });
  // The walks below wait on real timeouts and would hang if the fake ones stayed.
  afterEach(() => {
    vi.useRealTimers();
  });

  test.each([
    ["latest", ["3"]],
    ["first-request", ["1"]],
  ] as const)("%s", (policy, expected) => {
    const runner = scheduler.createLaterRunObject(policy, "a-little-while");
    const ran: string[] = [];
    for (const name of ["1", "2", "3"]) runner.later(() => ran.push(name));
    // The delay is 100 ms and no fake time passes between the three requests, so under both
    // policies nothing has run at 99.
    vi.advanceTimersByTime(99);
    expect([ran, runner.delayExists()]).toEqual([[], true]);
    vi.advanceTimersByTime(1);
    expect([ran, runner.delayExists()]).toEqual([expected, false]);
    runner.later(() => ran.push("cancelled"));
    runner.cancel();
    vi.runAllTimers();
    expect(ran).toEqual(expected);
  });

  test("a callback that throws does not block the next", () => {
    const runner = scheduler.createLaterRunObject("first-request", 1);
    runner.later(() => {
      throw new Error("failed");
    });
    // The runner must free its timer although the callback throws, or it would drop the next
    // request as one made meanwhile.
    expect(() => vi.runAllTimers()).toThrow("failed");
    const next = vi.fn();
    runner.later(next);
    vi.runAllTimers();
    expect(next).toHaveBeenCalledOnce();
  });

  test("in a microtask the newest request of a stretch runs", async () => {
    const runner = scheduler.createPromiseLaterRubObject();
    const ran: number[] = [];
    runner.later(() => ran.push(1));
    runner.later(() => ran.push(2));
    // Both queued microtasks run before the test goes on; the first finds the generation at 2, not
    // its own 1, and returns. Later, cancelling moves the generation from 3 to 4, so the third
    // request is skipped too.
    await Promise.resolve();
    runner.later(() => ran.push(3));
    runner.cancel();
    await Promise.resolve();
    expect(ran).toEqual([2]);
  });
});

describe("walks over lists", () => {
  test("keep to the number of steps at a time and to the order of the items", async () => {
    let running = 0;
    let most = 0;
    const step = async (item: number) => {
      most = Math.max(most, ++running);
      // Item 1 waits 4 ms and item 2 only 3, so steps finish out of order and the results must be
      // placed by index.
      await asyncUtils.delay(5 - item);
      running--;
      return item * 2;
    };
    const items = Promise.resolve([1, Promise.resolve(2), 3, 4]);
    // A concurrency of 2.5 is rounded down to 2.
    expect(await asyncUtils.mapWithConcurrency(items, step, { concurrency: 2.5 })).toEqual([
      2, 4, 6, 8,
    ]);
    expect(most).toBe(2);
    expect(await asyncUtils.eachSeries(items, step)).toEqual([1, 2, 3, 4]);
    // The limit is checked before any item is taken, so even an empty list is refused.
    await expect(asyncUtils.mapWithConcurrency([], step, { concurrency: 0 })).rejects.toThrow(
      "Concurrency must be at least one",
    );
  });

  test("end at the first failure", async () => {
    const started: number[] = [];
    const walk = asyncUtils.mapSeries([1, 2, 3], (item) => {
      started.push(item);
      if (item === 2) throw new Error("failed");
    });
    await expect(walk).rejects.toThrow("failed");
    expect(started).toEqual([1, 2]);
  });
});

test("a cancelled token ends waits at once and calls late listeners", async () => {
  const token = new CancellationToken();
  // This promise never settles, so cancelling is all that can end the wait.
  const wait = token.wait(new Promise(() => {}));
  token.cancel();
  await expect(wait).rejects.toThrow(AbortError);
  const late = vi.fn();
  token.onCancel(late);
  expect(late).toHaveBeenCalledOnce();
  expect(token.signal.aborted).toBe(true);
  expect(() => token.check()).toThrow("Operation cancelled");
});
