import { afterEach, expect, test, vi } from "vitest";
import { installFakeTransport, settle } from "../../services/fakeTransport.ts";
import { renderForTest } from "../../ui/renderForTest.tsx";
import { backupWarning } from "./backupWarning.tsx";

afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

test.each([
  [{}, ""],
  [{ backupFileCount: 500, backupFileSizeSumInMb: 10_000 }, ""],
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
  const shown = document.querySelector("p")?.textContent ?? "";
  if (text) expect(shown).toContain(text);
  else expect(shown).toBe("");
});
