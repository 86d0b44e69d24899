import { afterEach, expect, test, vi } from "vitest";
import { installFakeTransport, settle } from "../../services/fakeTransport.ts";
import { renderForTest } from "../../ui/dom/renderForTest.tsx";
import { backupWarning } from "./backupWarning.tsx";

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test.each([
  [{ failure: "SQLITE_CORRUPT: page 5" }, "Older copies are safe"],
  [{ failure: "SQLITE_FULL: disk" }, "could not be made. The documents themselves are safe."],
  [{ backupFileCount: 501, backupFileSizeSumInMb: 90_000 }, "more than 500 backup files,"],
  [{ backupFileCount: 20, backupFileSizeSumInMb: 10_001 }, "20 backup files, total size more"],
])("backups of %j", async (info, text) => {
  vi.useFakeTimers();
  const transport = installFakeTransport();
  const check = backupWarning.startCheck();
  await vi.advanceTimersByTimeAsync(10_000);
  await transport.find("backup-info").answer(info);
  renderForTest(<p>{await check}</p>);
  await settle();
  expect(document.querySelector("p")?.textContent).toContain(text);
});

test("the copies are looked at again while nothing is wrong with them", async () => {
  vi.useFakeTimers();
  const transport = installFakeTransport();
  const check = backupWarning.startCheck();
  for (const info of [{}, { backupFileCount: 500, backupFileSizeSumInMb: 10_000 }]) {
    await vi.advanceTimersByTimeAsync(180_000);
    await transport.find("backup-info").answer(info);
  }
  await vi.advanceTimersByTimeAsync(3_600_000);
  await transport.find("backup-info").answer({ failure: "SQLITE_FULL: disk" });
  expect(await check).toBeTruthy();
});
