/*
 * Checks with fake timers when PageStart loads a silent page again and when it stops.
 */
import { afterEach, expect, test, vi } from "vitest";
import { PageStart } from "./pageStart.ts";

afterEach(() => vi.useRealTimers());

test("a page that asks for nothing is loaded again until it speaks, with more time for each load", () => {
  vi.useFakeTimers();
  const load = vi.fn(async () => {});
  const start = new PageStart();
  start.begin(load);
  vi.advanceTimersByTime(19_000);
  start.hear("index.html");
  vi.advanceTimersByTime(19_000);
  expect(load).not.toHaveBeenCalled();
  vi.advanceTimersByTime(2_000);
  expect(load).toHaveBeenCalledTimes(1);
  start.hear("index.html");
  // The request just before restarted the doubled wait of 40 seconds; without that, the second
  // load would already come within these 39.
  vi.advanceTimersByTime(39_000);
  expect(load).toHaveBeenCalledTimes(1);
  vi.advanceTimersByTime(2_000);
  expect(load).toHaveBeenCalledTimes(2);
  start.hear("api/init2");
  start.hear("index.html");
  vi.advanceTimersByTime(99_000);
  expect(load).toHaveBeenCalledTimes(2);
});
