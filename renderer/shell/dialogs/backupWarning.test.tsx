/*
 * Runs one backup check against fake timers and a fake transport: each row of a table gives an
 * answer of the host and the text it must bring, if there is one. The rows share that running
 * check, so their order matters: what was told before decides what is told next.
 */
import type { ReactNode } from "react";
import { afterEach, expect, test, vi } from "vitest";
import { installFakeTransport, settle } from "../../services/fakeTransport.ts";
import { renderForTest } from "../../ui/dom/renderForTest.tsx";
import { backupWarning } from "./backupWarning.tsx";

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

const minute = 60_000;
const full = { backupFileCount: 20, backupFileSizeSumInMb: 10_001 };

test("a failure is told each time that it comes, and the size of the copies once", async () => {
  vi.useFakeTimers();
  const transport = installFakeTransport();
  const told: ReactNode[] = [];
  const end = backupWarning.startCheck((warning) => told.push(warning));
  const answers: readonly (readonly [info: object | undefined, text: string | undefined])[] = [
    [{}, undefined],
    [undefined, undefined],
    [full, "20 backup files, total size more"],
    [{ backupFileCount: 501, backupFileSizeSumInMb: 90_000 }, undefined],
    [{ ...full, failure: "SQLITE_CORRUPT: page 5" }, "Older copies are safe"],
    [{ ...full, failure: "SQLITE_CORRUPT: page 5" }, undefined],
    [{ ...full, failure: "SQLITE_FULL: disk" }, "could not be made. The documents themselves"],
    [full, undefined],
    [{ ...full, failure: "SQLITE_FULL: disk" }, "could not be made. The documents themselves"],
  ];
  for (const [index, [info, text]] of answers.entries()) {
    // Requests go out 10 s and 190 s after the start and then hourly, so the clock at 180 s, 360 s
    // and 3,960 s has met one, two and three of them.
    await vi.advanceTimersByTimeAsync(index < 2 ? 3 * minute : 60 * minute);
    const request = transport.find("backup-info");
    // A single request that fails ends nothing.
    await (info ? request.answer(info) : request.drop());
    await vi.advanceTimersByTimeAsync(1);
    expect(told).toHaveLength(text ? 1 : 0);
    if (!text) continue;
    // Taking the warning out leaves the list empty for the count of the next row.
    renderForTest(<p>{told.pop()}</p>);
    await settle();
    expect(document.querySelector("p")?.textContent).toContain(text);
  }
  end();
});
