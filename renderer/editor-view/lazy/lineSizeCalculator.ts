/*
 * Measures lazy areas by drawing their lines for a while. Both entry points lead to `measure`,
 * which packs the areas into groups: a lone area goes to `tempRenderRunner`, several go to
 * `measureTogether`, and either way the same callback lets a drawn line store its own size.
 * Nothing is returned but the end of the work.
 */
import { appEnvironment } from "../../model/environment/appEnvironment.ts";
import { batchedUpdates } from "../../ui/dom/batchedUpdates.ts";
import { editAreaDom } from "../editAreaDom.ts";
import type { BatchProcess } from "../editor/BatchUpdater.ts";
import type { LazyEditArea } from "./LazyEditArea.tsx";
import { lazyLineRules } from "./lazyLineRules.ts";
import { type OnProgress, tempRenderRunner } from "./tempRenderRunner.ts";

/** Has lazy areas draw their lines for a moment, so that each line stores its size. */
export const lineSizeCalculator = {
  calculateForUnsizeOnly: (
    areas: readonly LazyEditArea[],
    process: BatchProcess,
    onProgress?: OnProgress,
  ): Promise<void> => measure(areas, "on-unsized", process, onProgress),

  recalculateAll: (
    areas: readonly LazyEditArea[],
    process: BatchProcess,
    onProgress?: OnProgress,
  ): Promise<void> => measure(areas, "full-visible", process, onProgress),
};

async function measure(
  areas: readonly LazyEditArea[],
  type: "on-unsized" | "full-visible",
  process: BatchProcess,
  onProgress?: OnProgress,
): Promise<void> {
  let done = 0;
  for (const group of groupShortAreas(areas)) {
    if (group.length > 1) await measureTogether(group, type, process);
    else {
      await tempRenderRunner.run(
        group[0] as LazyEditArea,
        type,
        process,
        lazyLineRules.tryRunStoreCacheSizeOnHtmlLine,
        onProgress && ((lines, count) => onProgress(done + lines, areas.length + count)),
      );
    }
    done += group.length;
    if (!onProgress) continue;
    onProgress(done, areas.length);
    await lazyLineRules.delay();
  }
}

/** The cells of equations are thousands of areas with a line or two. */
function groupShortAreas(areas: readonly LazyEditArea[]): LazyEditArea[][] {
  const mostLines = appEnvironment.numberOfLinesToUseLazySeparateLines();
  const groups: LazyEditArea[][] = [];
  let room = 0;
  for (const area of areas) {
    const count = area.getLineCount();
    if (count > room) {
      groups.push([]);
      // With a limit of 10, areas of 4, 5, 3, 20 and 1 lines form the groups 4 and 5, 3, 20, 1.
      // The area of 20 leaves `room` at -10, so the next one starts a new group.
      room = mostLines;
    }
    groups.at(-1)?.push(area);
    room -= count;
  }
  return groups;
}

/** All are drawn, then all are measured: the page is laid out once and not for each. */
async function measureTogether(
  areas: readonly LazyEditArea[],
  type: "on-unsized" | "full-visible",
  process: BatchProcess,
): Promise<void> {
  const requestDrawing = (request: typeof type | undefined) =>
    batchedUpdates.in(() => {
      for (const area of areas) area.requestTempRender(request);
    });
  for (const area of areas) area.disableRegisterCalulateLine();
  try {
    requestDrawing(type);
    await process("lines of lazy areas");
    // Lines are looked up only after `process` has finished, since the drawing was merely
    // requested before.
    for (const { editor } of areas) {
      const lines = editor ? editAreaDom.findEditLines(editor, true) : [];
      lines.forEach(lazyLineRules.tryRunStoreCacheSizeOnHtmlLine);
    }
  } finally {
    // Also after a failure the areas must leave their temporary drawing, and this is requested
    // before they may register again.
    requestDrawing(undefined);
    for (const area of areas) area.enableRegisterCalulateLine();
  }
}
