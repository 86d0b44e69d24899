import type { PageSettings } from "../records/types.ts";
import { type MergedPageSettings, pageSettingsDefaults } from "./pageSettingsDefaults.ts";

const merged = new WeakMap<PageSettings, MergedPageSettings>();

/** As `getOrDefault`, but once for each record: all that draws asks for it many times. */
export function mergePageSettings(settings: PageSettings | undefined): MergedPageSettings {
  if (!settings) return pageSettingsDefaults.default;
  const known = merged.get(settings);
  if (known) return known;
  const complete = pageSettingsDefaults.getOrDefault(settings);
  merged.set(settings, complete);
  merged.set(complete, complete);
  return complete;
}
