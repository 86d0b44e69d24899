import type { StripInfo } from "../../model/records/types.ts";

const interned = new Map<string, StripInfo>();

/**
 * Which vertical space a stacked area trims from its lines. Equal requests are one record, so that
 * an area whose request did not change is not drawn again.
 */
export const stripInfoCache = {
  stripUp: (): StripInfo => stripInfoCache.mergeWithCache({ stripUp: true }),
  stripDown: (): StripInfo => stripInfoCache.mergeWithCache({ stripDown: true }),

  /** What the request leaves open comes from the inherited record. */
  mergeWithCache(request: StripInfo | undefined, inherited?: StripInfo): StripInfo {
    const stripUp = request?.stripUp || inherited?.stripUp;
    const stripUpEm = request?.stripUpEm || inherited?.stripUpEm;
    const stripDown = request?.stripDown || inherited?.stripDown;
    const key = `${!!stripUp} ${stripUpEm ?? ""} ${!!stripDown}`;
    const known = interned.get(key);
    if (known) return known;
    const info: StripInfo = {
      ...(stripUp && { stripUp }),
      ...(stripUpEm && { stripUpEm }),
      ...(stripDown && { stripDown }),
    };
    interned.set(key, info);
    return info;
  },
};
