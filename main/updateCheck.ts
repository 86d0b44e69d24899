import type { HostMessages } from "./shell/types.ts";

type Update = HostMessages["update"];

/** Asks the feed, a JSON record with `version` and `address`, whether it names a newer version. */
export async function checkForUpdates(
  feed: string,
  currentVersion: string,
): Promise<Update | undefined> {
  const response = await fetch(feed, { signal: AbortSignal.timeout(20_000) });
  if (!response.ok) throw new Error(`The update feed answered ${response.status}.`);
  const { version, address } = (await response.json()) as Record<string, unknown>;
  if (typeof version !== "string" || !isNewer(version, currentVersion)) return undefined;
  return { version, address: typeof address === "string" ? address : undefined };
}

function isNewer(version: string, currentVersion: string): boolean {
  return version.localeCompare(currentVersion, "en", { numeric: true }) > 0;
}
