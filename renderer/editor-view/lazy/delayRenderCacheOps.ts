import type { DelayRenderCache, LineSizeInfo } from "../../model/records/types.ts";

type SizeMap = DelayRenderCache["map"];

/** What is done to the saved sizes of lines. The map is one object for all states of a document and
 * is changed in place, since undo must not bring old sizes back. */
export const delayRenderCacheOps = {
  set(map: SizeMap, areaId: string, lineId: string, size: LineSizeInfo): void {
    const area = map[areaId] ?? {};
    area[lineId] = size;
    map[areaId] = area;
  },

  unset(map: SizeMap, areaId: string, lineId: string): void {
    const area = map[areaId];
    if (!area) return;
    delete area[lineId];
    if (Object.keys(area).length === 0) delete map[areaId];
  },

  removeArea(map: SizeMap, areaId: string): void {
    delete map[areaId];
  },

  fetch(map: SizeMap, areaId: string, lineId: string): LineSizeInfo | undefined {
    const size = map[areaId]?.[lineId];
    return size === "d" ? undefined : size;
  },
};
