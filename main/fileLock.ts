import Database from "better-sqlite3";

export interface FileLock {
  release(): void;
}

/**
 * Holds a small file for this process alone; nothing while another one has it. The system drops the
 * lock with the process, so a crash leaves nothing to clean up.
 */
export function lockFile(path: string): FileLock | undefined {
  const database = new Database(path, { timeout: 0 });
  try {
    // The lock needs no journal file, which a full disk would refuse.
    database.pragma("journal_mode = MEMORY");
    database.exec("BEGIN EXCLUSIVE");
  } catch (error) {
    database.close();
    if ((error as { code?: string }).code !== "SQLITE_BUSY") throw error;
    return undefined;
  }
  return { release: () => void database.close() };
}
