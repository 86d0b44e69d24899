/*
 * Refreshes the lazy areas that ask for it, one after another, inside a task of the updater.
 * findWaiting collects and sorts them once that task starts; each optimizerRefresh then returns
 * the count that the next one is given. cancel reaches the loop through a flag and the area at
 * work through its params.
 */
import type { BatchUpdater } from "../editor/BatchUpdater.ts";
import type { LazyEditArea } from "./LazyEditArea.tsx";
import type { RefreshParams } from "./lazyLineVisibilityRunner.ts";
import { distanceToMiddle } from "./nearestFirstOrder.ts";

interface RunningRefresh {
  cancelled: boolean;
  params?: RefreshParams;
}

/** Looks through all lazy areas after the view has moved, the nearest to the window's middle first. */
export class VisibleFirstRefresher {
  private current: RunningRefresh | undefined;

  /** Waits until the editor has settled; someone who needs the page for himself stops it. */
  async run(
    areas: ReadonlySet<LazyEditArea>,
    updater: Pick<BatchUpdater, "withinDelayRenderNonBusy">,
  ): Promise<void> {
    const refresh: RunningRefresh = { cancelled: false };
    this.current = refresh;
    await updater.withinDelayRenderNonBusy(
      async (process) => {
        let count = 0;
        for (const { area, rect } of findWaiting(areas)) {
          if (refresh.cancelled) return;
          refresh.params = { rect, almostLineProcessingCount: count };
          count = await area.optimizerRefresh(process, refresh.params);
        }
        if (!refresh.cancelled) await process();
      },
      { cancel: this.cancel },
    );
    // A later run may have put its own record here, and that one must stay within reach of cancel.
    if (this.current === refresh) this.current = undefined;
  }

  readonly cancel = (): void => {
    if (!this.current) return;
    this.current.cancelled = true;
    // The area at work was given this same object, so the mark can reach it before the loop gets
    // its next turn.
    if (this.current.params) this.current.params.cancel = true;
    this.current = undefined;
  };
}

function findWaiting(areas: ReadonlySet<LazyEditArea>) {
  const middle = window.innerHeight / 2;
  return [...areas]
    .flatMap((area) => {
      const rect = area.requireRefresh();
      return rect === "no-processing" ? [] : [{ area, rect }];
    })
    .sort((a, b) => distanceToMiddle(a.rect, middle) - distanceToMiddle(b.rect, middle));
}
