import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { DelayAnalyzer } from "./DelayAnalyzer.ts";
import { WsConnectionStatusChecker } from "./WsConnectionStatusChecker.ts";

beforeEach(() => void vi.useFakeTimers());
afterEach(() => void vi.useRealTimers());

test.each([
  [[9000], "ok"],
  [[1000, 4000], "ok"],
  [[2500, 4000], "slow"],
  [[3000, 3000], "slow"],
  [[9000, 2999], "ok"],
  [[1000, 9000, 3500], "slow"],
])("answers after %j milliseconds are %s", (delays, status) => {
  const analyzer = new DelayAnalyzer();
  for (const delay of delays) analyzer.add(delay);
  expect(analyzer.inferStatus()).toBe(status);
});

test("a slow connection without other traffic is asked until it is fast again", () => {
  const statuses = vi.fn();
  const checks: string[] = [];
  const checker = new WsConnectionStatusChecker(statuses, (text) => checks.push(text));
  checker.start();
  checker.notifySent(1, 1);
  checker.notifySent(1, 2);
  vi.advanceTimersByTime(9000);
  expect(statuses.mock.calls).toEqual([["slow"]]);
  expect(checks).toHaveLength(1);
  const answer = () => checker.notifyServerReceived(checks.at(-1)?.split(":")[1] ?? "");
  answer();
  vi.advanceTimersByTime(3000);
  expect(statuses).toHaveBeenLastCalledWith("ok");
  checker.stop();
});
