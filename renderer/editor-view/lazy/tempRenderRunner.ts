/*
 * Opens lines for a callback that needs them in the page. run finds the area, turns off its line
 * registration, has runTempRender draw either everything in one go or fifty lines at a time, and
 * hands the lines in the requested range to onLineVisible. Registration is turned on again at the
 * end, also after an error.
 */
import { appEnvironment } from "../../model/environment/appEnvironment.ts";
import { editAreaDom } from "../editAreaDom.ts";
import type { BatchProcess } from "../editor/BatchUpdater.ts";
import type { ViewElement } from "../types.ts";
import type { LazyEditArea, TempRenderRequest } from "./LazyEditArea.tsx";
import { lazyLineRules } from "./lazyLineRules.ts";

export type OnProgress = (done: number, total: number) => void;

interface TempRenderOptions {
  readonly numberOfLinesToSeparate?: number | undefined;
  readonly onLineVisibleAsPromise?: boolean | undefined;
}

type OnLineVisible = (
  line: HTMLElement,
  index: number,
  lines: readonly HTMLElement[],
) => void | Promise<void>;

const chunkSize = 50;

/** Draws the lines of a lazy area for as long as it takes to measure or copy them. A long area is
 * drawn in pieces, with pauses that let the page answer. */
export const tempRenderRunner = {
  async run(
    target: LazyEditArea | HTMLElement,
    type: "full-visible" | "on-unsized",
    process: BatchProcess,
    onLineVisible: OnLineVisible,
    onProgress?: OnProgress,
    options: TempRenderOptions = {},
  ): Promise<void> {
    const area =
      target instanceof HTMLElement
        ? (target as ViewElement<LazyEditArea>).componentInstance
        : target;
    // An area without an editor element or without startTempRender is passed over silently, with
    // no call of onProgress.
    if (!area?.editor || !area.startTempRender) return;
    const count = area.getLineCount();
    const limit =
      options.numberOfLinesToSeparate ?? appEnvironment.numberOfLinesToUseLazySeparateLines();

    const show = (request: TempRenderRequest, from: number, to: number) =>
      area.runTempRender(
        process,
        async () => {
          // The lines are looked up anew for each request; from and to are positions in this whole
          // list, not within a chunk.
          const lines = area.editor ? editAreaDom.findEditLines(area.editor, true) : [];
          for (const [index, line] of lines.entries()) {
            if (index < from || index > to) continue;
            const done = onLineVisible(line, index, lines);
            // Without the option a returned promise isn't awaited, so the drawing may end before
            // an asynchronous callback has finished.
            if (options.onLineVisibleAsPromise) await done;
          }
        },
        request,
      );

    area.disableRegisterCalulateLine();
    try {
      if (count <= limit) {
        await show(type, 0, count - 1);
      } else {
        const chunkType = type === "full-visible" ? "lines-visible" : "no-size-only";
        for (let from = 0; from < count; from += chunkSize) {
          // Both ends are inclusive: 120 lines give 0 to 49, 50 to 99 and 100 to 119, with
          // progress 50, 100 and 120.
          const to = Math.min(from + chunkSize, count) - 1;
          await show({ type: chunkType, fromLineIdx: from, toLineIdx: to }, from, to);
          onProgress?.(to + 1, count);
          await lazyLineRules.delay();
        }
      }
      onProgress?.(count, count);
    } finally {
      area.enableRegisterCalulateLine();
    }
  },
};
