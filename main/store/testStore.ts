/*
 * Gives tests a real service on a temporary folder and ways to talk to it. Requests go through
 * `send`, as text where they have a body, and `runSql` reaches the database file directly for
 * states that no request is asked to make. Clean-up is registered with the running test, so these
 * helpers must be called inside one.
 */
import { mkdtempSync, rmSync } from "node:fs";
import { tmpdir } from "node:os";
import { join } from "node:path";
import Database from "better-sqlite3";
import { onTestFinished } from "vitest";
import type { InitAnswer } from "../../renderer/model/records/storeTypes.ts";
import type { LocalServiceRequest } from "../types.ts";
import { type LocalServiceOptions, startLocalService } from "./localService.ts";

export function makeFolder(): string {
  const folder = mkdtempSync(join(tmpdir(), "tolvane-store-"));
  // Vitest runs these hooks in reverse order, so a service opened on the folder later is closed
  // before its files are deleted.
  onTestFinished(() => rmSync(folder, { recursive: true, force: true }));
  return folder;
}

/** The whole store as the host starts it, on real files. */
export function openTestStore(folder = makeFolder(), options: Partial<LocalServiceOptions> = {}) {
  const service = startLocalService({
    dataFolder: folder,
    backupFolder: join(folder, "backups"),
    mayCreateStore: true,
    supportAddress: "help@example.org",
    appLogFolder: "",
    serviceLogFolder: "",
    getLastBackupTime: () => undefined,
    setBackupTimeNow: () => {},
    ...options,
  });
  onTestFinished(() => service.close());

  /** The answer; a refusal is thrown with the text that the user sees. */
  async function ask<Answer = unknown>(
    method: LocalServiceRequest["method"],
    url: string,
    body?: unknown,
  ): Promise<Answer> {
    // A string is sent unchanged, which lets a test send broken JSON; other values become JSON,
    // and no body stays none.
    const text = body === undefined || typeof body === "string" ? body : JSON.stringify(body);
    return (await service.send({ method, url, body: text })) as Answer;
  }

  return {
    folder,
    service,
    ask,
    readTree: async () => (await ask<InitAnswer>("get", "/api/init2?sharedLink=")).tree,
    /** Changes the file behind the store's back. */
    runSql(sql: string, parameters: object = {}) {
      // A connection of its own, closed again after the one statement.
      const database = new Database(join(folder, "database.sqlite"));
      database.prepare(sql).run(parameters);
      database.close();
    },
  };
}

/**
 * Ids follow the position: `documentText("x", "y")` gives lines l0 and l1 with the blocks b0 and
 * b1.
 */
export function documentText(...lines: string[]): string {
  return JSON.stringify({
    id: "root",
    lines: lines.map((text, index) => ({ id: `l${index}`, blocks: [{ id: `b${index}`, text }] })),
  });
}
