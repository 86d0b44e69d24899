// Some families come with large downloads, and some can't be had on every machine. The set-up says
// what is there; it may still be fetching while the page is open, so the answer isn't kept.
import { staticAssets } from "../../model/environment/staticAssets.ts";

/** Families that are shipped but not on this machine. */
export async function missingFontFamilies(): Promise<ReadonlySet<string>> {
  const address = staticAssets.resolveStaticAssetPath("/fonts/families.json");
  const response = await fetch(address, { cache: "no-store" });
  const summary: unknown = response.ok ? await response.json() : undefined;
  const missing = (summary as { missing?: unknown } | undefined)?.missing;
  return new Set(Array.isArray(missing) ? missing.map(String) : []);
}
