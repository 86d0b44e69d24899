/*
 * Sends the areas one by one through tempRenderRunner.run with the size callback from
 * lazyLineRules. The two entry points differ in the type they pass on, for unsized lines or for
 * all. Each area is awaited before the next begins.
 */
import type { BatchProcess } from "./BatchUpdater.ts";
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
  for (const [index, area] of areas.entries()) {
    await tempRenderRunner.run(
      area,
      type,
      process,
      lazyLineRules.tryRunStoreCacheSizeOnHtmlLine,
      onProgress && ((done, total) => onProgress(index + done, areas.length + total)),
    );
    // With 60 areas this reports and pauses after indexes 0, 25, 50 and 59; without onProgress
    // there is no pause between areas here.
    if (!onProgress || (index % 25 !== 0 && index !== areas.length - 1)) continue;
    onProgress(index, areas.length);
    await lazyLineRules.delay();
  }
}
