/*
 * Runs lazy drawing for one editor: areas and lines report through `forBlocks`, and the sets here
 * hold their requests until a pass takes them. After a change, `processAfterUpdate` drops the
 * sizes of removed lines, then measures or refreshes. After scrolling or resizing,
 * `refreshDelayRenderView` has `delayRun` start `refreshView`, which first measures what had to
 * wait and then runs the refresher. Where a pass does both, it measures before it refreshes, since
 * a placeholder is drawn from a saved size. `isBusy` and `isRefreshing` keep either kind of pass
 * from overlapping itself.
 */
import { createRef, type ReactNode } from "react";
import { appEnvironment } from "../../model/environment/appEnvironment.ts";
import { scheduler } from "../../model/environment/scheduler.ts";
import type { DelayRenderCache, EditorModel, LineSizeInfo } from "../../model/records/types.ts";
import { domQuery } from "../../ui/dom/domQuery.ts";
import type { BatchProcess } from "../editor/BatchUpdater.ts";
import { EditorHandler } from "../editor/EditorHandler.ts";
import { ProcessingOverlay } from "../editor/ProcessingOverlay.tsx";
import type { MathTypeFuncs } from "../types.ts";
import { delayRenderCacheOps } from "./delayRenderCacheOps.ts";
import type { LazyEditArea } from "./LazyEditArea.tsx";
import { lineSizeCalculator } from "./lineSizeCalculator.ts";
import type { OnProgress } from "./tempRenderRunner.ts";
import { VisibleFirstRefresher } from "./visibleFirstRefresher.ts";

/** So many requests during measuring passes mean that measuring itself asks for more. */
const maxRequestsWhileBusy = 30;
/**
 * With 10 unsized areas `measureUnsized` still works without the overlay; the 11th brings it up.
 */
const manyAreas = 10;

/** What areas and lines call. */
const callsOfBlocks = [
  "registerRecalculateSize",
  "registerDelayEditArea",
  "unregisterDelayEditArea",
  "registerRefreshVisible",
  "setLineCacheSize",
  "unsetLineCacheSize",
  "fetchCacheSize",
  "delayRegisterLineRemoved",
  "delayRegisterLazyLineAdded",
  "refreshDelayRenderView",
] as const;

/**
 * Gives `MathTypeFuncs` the methods named in `callsOfBlocks` with the signatures they have here. A
 * name added to the list has to be a public member of the class, or this doesn't compile.
 */
declare module "../types.ts" {
  interface MathTypeFuncs extends Pick<DelayRenderHandler, (typeof callsOfBlocks)[number]> {}
}

/**
 * Lazy rendering of one editor. It keeps the saved sizes of lines, has new lines measured after
 * each change, and has the areas draw what comes near the window. A pass runs only while the
 * editor is displayed: in a hidden tab nothing has a size. What is asked for meanwhile waits.
 */
export class DelayRenderHandler extends EditorHandler {
  isBusy = false;
  isRefreshing = false;
  private movedMeanwhile = false;
  private wholePageRecreatedFlag = false;
  /**
   * Is never set back: at 30 `isUsable` still holds, the 31st request ends it.
   */
  private requestUnsizeOnBusyCount = 0;
  private readonly unsized = new Set<LazyEditArea>();
  private readonly toRefresh = new Set<LazyEditArea>();
  private readonly registered = new Set<LazyEditArea>();
  /** By area, the lines whose view went; one that comes back at once has only changed its form. */
  private readonly removedLines = new Map<string, Set<string>>();

  /** Counts the changes of saved sizes, so that a pass without any is not reported. */
  private revision = 0;

  private readonly delayRun = scheduler.createLaterRunObject("latest", 10);
  private readonly refresher = new VisibleFirstRefresher();
  private readonly overlay = createRef<ProcessingOverlay>();
  private viewObserver: ResizeObserver | undefined;

  override cleanUp(): void {
    this.deactivateHandler();
    this.delayRun.cancel();
    this.refresher.cancel();
    this.viewObserver?.disconnect();
    // `capture` must be the same as in `watchView`, or the listener would stay; `passive` plays no
    // part in finding it.
    document.removeEventListener("scroll", this.refreshDelayRenderView, { capture: true });
  }

  /** False for the rest of the editor's life once measuring went in circles. */
  isUsable = (): boolean => this.requestUnsizeOnBusyCount <= maxRequestsWhileBusy;
  private isOn = (): boolean =>
    !this.deactivated && this.isUsable() && this.target.deplayRenderEnabled();
  /**
   * An element inside `display: none` has no client rectangles, so an empty list means hidden.
   */
  private isDisplayed = (): boolean =>
    Boolean(this.target.getMathTypeHtmlElement()?.getClientRects().length);

  // Saved sizes

  private getMap(): DelayRenderCache["map"] {
    const root: { delayRenderCache?: DelayRenderCache | undefined } = this.target.getModel();
    root.delayRenderCache ??= { av: 0, map: {} };
    return root.delayRenderCache.map;
  }

  /** Each state of a document has the same sizes; another document brings its own. */
  setCacheIfChanged(model: EditorModel): void {
    // Has to run while the target still returns the previous model. Once the new one is in place
    // both are the same object, and no sizes are handed over.
    const current = this.target.getModel();
    const cache = current.delayRenderCache;
    if (model === current || model.id !== current.id || !cache) return;
    const root: { delayRenderCache?: DelayRenderCache | undefined } = model;
    root.delayRenderCache = cache;
    cache.av = model.av;
  }

  setLineCacheSize = (areaId: string, lineId: string, size: LineSizeInfo): void => {
    if (this.deactivated) return;
    const known = delayRenderCacheOps.fetch(this.getMap(), areaId, lineId);
    const isSame =
      typeof known === "object" && known.w === size.w && known.h === size.h && known.bl === size.bl;
    if (isSame) return;
    delayRenderCacheOps.set(this.getMap(), areaId, lineId, size);
    this.revision += 1;
  };

  unsetLineCacheSize = (areaId: string, lineId: string): void => {
    if (!this.deactivated) delayRenderCacheOps.unset(this.getMap(), areaId, lineId);
  };

  private removeArea(areaId: string): void {
    if (!this.deactivated) delayRenderCacheOps.removeArea(this.getMap(), areaId);
  }

  fetchCacheSize = (areaId: string, lineId: string): LineSizeInfo | undefined =>
    delayRenderCacheOps.fetch(this.getMap(), areaId, lineId);

  // What areas and lines tell and ask

  registerDelayEditArea = (area: LazyEditArea): void => {
    this.registered.add(area);
  };

  unregisterDelayEditArea = (area: LazyEditArea, areaId: string): void => {
    // An area that goes must not be drawn by a later pass. A pass already under way works on its
    // own copy of the list.
    for (const areas of [this.registered, this.unsized, this.toRefresh]) areas.delete(area);
    this.removedLines.delete(areaId);
    this.removeArea(areaId);
  };

  delayRegisterLineRemoved = (areaId: string, lineId: string): void => {
    const lines = this.removedLines.get(areaId) ?? new Set();
    this.removedLines.set(areaId, lines.add(lineId));
  };

  /**
   * A placeholder calls this once it is mounted and so takes back the note that its line went;
   * otherwise `forgetRemovedLines` would drop the very size it stands on. The removal must have
   * been noted before, or there is nothing to take back.
   */
  delayRegisterLazyLineAdded = (areaId: string, lineId: string): void => {
    this.removedLines.get(areaId)?.delete(lineId);
  };

  registerRefreshVisible = (area: LazyEditArea): void => {
    this.toRefresh.add(area);
  };

  registerRecalculateSize = (area: LazyEditArea): void => {
    if (!this.isUsable() || this.unsized.has(area)) return;
    this.unsized.add(area);
    // Outside a measuring pass a request is ordinary and isn't counted.
    if (!this.isBusy) return;
    this.requestUnsizeOnBusyCount += 1;
    console.warn("Something wrong here");
    if (this.isUsable()) return;
    console.warn("we should disable lazy rendering");
    // Comes about once at most, since from now on the first check turns requests away. The editor
    // may be gone when the second is over, hence the check inside.
    setTimeout(() => {
      if (!this.deactivated) this.target.requestRecreateWholePage();
    }, 1000);
  };

  registerWholePageRecreated(): void {
    if (this.isOn()) this.wholePageRecreatedFlag = true;
  }

  // Measuring

  /** True when saved sizes changed. */
  async processAfterUpdate(process: BatchProcess): Promise<boolean> {
    if (!this.isOn()) return false;
    // Stands before the checks for work and display, so that sizes of removed lines go even when
    // no pass follows. The sets are left as they are on an early return and wait for the next
    // call.
    this.forgetRemovedLines();
    if (this.registered.size > 0) this.watchView();
    const hasWork = this.wholePageRecreatedFlag || this.unsized.size > 0 || this.toRefresh.size > 0;
    if (!hasWork || this.isBusy || !this.isDisplayed()) return false;
    const { revision } = this;
    if (this.wholePageRecreatedFlag) {
      this.wholePageRecreatedFlag = false;
      await this.runPass(() => this.recalculateWholePage(process));
    } else if (this.unsized.size > 0) {
      await this.runPass(() => this.measureUnsized(process));
    } else {
      // Runs outside `runPass`: requests to measure that come up here don't count towards
      // `maxRequestsWhileBusy`.
      await refreshInSeries(takeAll(this.toRefresh), process);
      return false;
    }
    this.target.coordinator.notifyForDelayRender();
    return this.revision !== revision;
  }

  private forgetRemovedLines(): void {
    for (const [areaId, lines] of this.removedLines) {
      for (const lineId of lines) this.unsetLineCacheSize(areaId, lineId);
    }
    this.removedLines.clear();
  }

  /**
   * Errors are logged and go no further. `isBusy` has to fall back in `finally`, or each later
   * pass would be refused.
   */
  private async runPass(measure: () => Promise<void>): Promise<void> {
    this.isBusy = true;
    try {
      await measure();
    } catch (error) {
      console.error(error);
    } finally {
      this.overlay.current?.hide();
      this.isBusy = false;
    }
  }

  private async recalculateWholePage(process: BatchProcess): Promise<void> {
    this.unsized.clear();
    this.toRefresh.clear();
    const map = this.getMap();
    // Empties the map in place, as other states of the document share it. With nothing known any
    // more, each size stored next raises `revision`, even one equal to the old.
    for (const areaId of Object.keys(map)) delayRenderCacheOps.removeArea(map, areaId);
    if (this.registered.size === 0) return;
    await lineSizeCalculator.recalculateAll([...this.registered], process, this.showProgress());
    await refreshInSeries([...this.registered], process);
  }

  private async measureUnsized(process: BatchProcess): Promise<void> {
    const unsized = takeAll(this.unsized);
    const toRefresh = takeAll(this.toRefresh);
    const limit = appEnvironment.numberOfLinesToUseLazySeparateLines();
    if (unsized.length > manyAreas || unsized.some((area) => area.getLineCount() > limit)) {
      await lineSizeCalculator.calculateForUnsizeOnly(unsized, process, this.showProgress());
      // Goes before the refresh, which may take long too; `runPass` hides it again in case
      // measuring failed.
      this.overlay.current?.hide();
      // Covers the areas taken from `toRefresh` as well, as all registered ones have their turn.
      await refreshInSeries([...this.registered], process);
    } else {
      const areas = [...new Set([...unsized, ...toRefresh])];
      await lineSizeCalculator.calculateForUnsizeOnly(areas, process);
      await refreshInSeries(areas, process);
    }
  }

  private showProgress(): OnProgress {
    const [scroller] = domQuery.toElements(this.target.getScrollSelector());
    const rect = scroller?.getBoundingClientRect();
    // The overlay gets the middle of the scroller: left 200 and width 600 give 500. Without a
    // scroller it gets `undefined`.
    this.overlay.current?.show(rect && rect.left + rect.width / 2);
    return (done, total) => this.overlay.current?.setState({ progress: done / total });
  }

  renderProcessingDialog = (): ReactNode => <ProcessingOverlay ref={this.overlay} />;

  // The view moves

  /** An editor without lazy areas watches nothing. */
  private watchView(): void {
    const element = this.target.getMathTypeHtmlElement();
    if (this.viewObserver || !element) return;
    // Also reports when the element goes from hidden to shown, which is how requests from a hidden
    // tab get their pass.
    this.viewObserver = new ResizeObserver(this.refreshDelayRenderView);
    this.viewObserver.observe(element);
    // Scroll events of inner elements don't bubble, so the document hears them only while
    // capturing.
    const options = { capture: true, passive: true };
    document.addEventListener("scroll", this.refreshDelayRenderView, options);
  }

  readonly refreshDelayRenderView = (): void => {
    if (this.isOn() && this.registered.size > 0) this.delayRun.later(this.refreshView);
  };

  /**
   * Has to stay below the arrow functions it lists: fields are set in order, and one further down
   * would be read here as `undefined`.
   */
  override readonly forBlocks: Partial<MathTypeFuncs> = Object.fromEntries(
    callsOfBlocks.map((name) => [name, this[name]]),
  );

  private readonly refreshView = async (): Promise<void> => {
    if (!this.isOn() || !this.isDisplayed()) return;
    if (this.isRefreshing) {
      // The view moved during a refresh, whose choice of lines is now out of date. It is stopped,
      // and the run that is ending asks for a new one instead of notifying the coordinator.
      this.refresher.cancel();
      this.movedMeanwhile = true;
      return;
    }
    this.isRefreshing = true;
    this.movedMeanwhile = false;
    try {
      await this.measureWaiting();
      await this.refresher.run(this.registered, this.target.rootBatchUpdater);
    } finally {
      this.isRefreshing = false;
    }
    if (this.movedMeanwhile) this.refreshDelayRenderView();
    else if (!this.deactivated) this.target.coordinator.notifyForDelayRender();
  };

  /** A tab that was hidden when its lines asked for a size has them measured when it is shown. */
  private async measureWaiting(): Promise<void> {
    // Areas in `toRefresh` alone are no reason for a pass here, since the refresher is given all
    // registered areas next.
    if (this.unsized.size === 0 && !this.wholePageRecreatedFlag) return;
    await this.target.rootBatchUpdater.withinDelayRenderNonBusy(async (process) => {
      const hasMeasured = await this.processAfterUpdate(process);
      if (hasMeasured) this.target.coordinator.reportSizes();
    });
  }
}

async function refreshInSeries(
  areas: readonly LazyEditArea[],
  process: BatchProcess,
): Promise<void> {
  for (const area of areas) await area.optimizerRefresh(process);
}

/**
 * The set is emptied before the work starts, so that an area asking again meanwhile stays for the
 * next pass.
 */
function takeAll(areas: Set<LazyEditArea>): LazyEditArea[] {
  const taken = [...areas];
  areas.clear();
  return taken;
}
