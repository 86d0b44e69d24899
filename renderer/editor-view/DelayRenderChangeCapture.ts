import type { LineSizeInfo } from "../model/types.ts";

/** By edit area and line: a new size, or that the entry goes. */
export type DelayRenderChanges = {
  [areaId: string]: "removed" | { [lineId: string]: LineSizeInfo | "removed" };
};

/** Collects the size changes of an editor that shows a part of another editor's document. */
export class DelayRenderChangeCapture {
  private changes: DelayRenderChanges = {};

  set(areaId: string, lineId: string, size: LineSizeInfo): void {
    const area = this.changes[areaId];
    this.changes[areaId] = { ...(area === "removed" ? undefined : area), [lineId]: size };
  }

  unset(areaId: string, lineId: string): void {
    const area = this.changes[areaId];
    if (area !== "removed") this.changes[areaId] = { ...area, [lineId]: "removed" };
  }

  removeArea(areaId: string): void {
    this.changes[areaId] = "removed";
  }

  consume(): DelayRenderChanges {
    const { changes } = this;
    this.changes = {};
    return changes;
  }
}
