/*
 * Renders an area in which many lines may be placeholders of cached sizes. `opmLines` in the state
 * holds the candidates for that: "all", records by line id, or undefined when the lines are drawn.
 * New props take changed lines out of it, and a refresh works it out anew from what the window
 * shows. Rendering weighs it against the caret, temporary requests and known sizes, and notes
 * lines without a size, for which mounting or updating then asks for measuring. Refreshes and
 * temporary draws set the state first and then await the `process` they were given.
 */
import type { ReactNode } from "react";
import { corruptionRecovery } from "../../model/records/corruptionRecovery.ts";
import type { CursorRoute, LineModel, LineSizeInfo } from "../../model/records/types.ts";
import { batchedUpdates } from "../../ui/dom/batchedUpdates.ts";
import { editAreaDom } from "../editAreaDom.ts";
import type { BatchProcess } from "../editor/BatchUpdater.ts";
import { EditArea, type LinePlace } from "../lines/EditArea.tsx";
import type { EditAreaProps } from "../types.ts";
import { LazyLinePlaceholder } from "./LazyLinePlaceholder.tsx";
import { lazyAreaVisibility } from "./lazyAreaVisibility.ts";
import { lazyLineRules } from "./lazyLineRules.ts";
import { lazyLineVisibilityRunner, type RefreshParams } from "./lazyLineVisibilityRunner.ts";

export interface LazyEditAreaProps extends EditAreaProps {
  /** Without it the area draws every line, as a plain one does. */
  readonly delayEnabled?: boolean | undefined;
  readonly inlineMath?: boolean | undefined;
  readonly insideSingleLine?: boolean | undefined;
}

type LinesById = Readonly<Record<string, LineModel | undefined>>;

/** The lines that may be placeholders, with the records they stand for. */
export type PlaceholderCandidates = "all" | LinesById | undefined;

/** Which lines are drawn for a moment, though they are placeholders otherwise. */
export type TempRenderRequest =
  | "full-visible"
  | "on-unsized"
  | {
      /**
       * "lines-visible" draws the whole range, "no-size-only" just those lines of it that have no
       * cached size.
       */
      readonly type: "lines-visible" | "no-size-only";
      readonly fromLineIdx: number;
      readonly toLineIdx: number;
    };

interface LazyEditAreaState {
  /**
   * Undefined means no candidates, whereas an empty map still lets lines without a size be
   * placeholders.
   */
  readonly opmLines: PlaceholderCandidates;
  readonly requestTempRender: TempRenderRequest | undefined;
  /** What `opmLines` was last brought in line with. */
  readonly lines: readonly LineModel[];
  readonly selected: CursorRoute | undefined;
}

/** Of a line that was never drawn. */
const unknownSize: LineSizeInfo = { h: 17, w: 2 };

/**
 * An area that draws only the lines near the window. For the others stand placeholders of the
 * saved sizes, so that the page doesn't move when lines come and go. `delayRenderHandler` asks it
 * to look again when the view has moved, and has it measure lines without a size.
 */
export class LazyEditArea extends EditArea<LazyEditAreaProps, LazyEditAreaState> {
  override state: LazyEditAreaState;
  /**
   * Set while a refresh runs. It keeps a second one from starting and lets an update cancel the
   * first.
   */
  private refresh: RefreshParams | undefined;
  private registerCalculateLineDisabled = false;
  /**
   * Found out while rendering and read after it, so it is a plain field: as state it would cause
   * another render.
   */
  private hasUnsizedLine = false;

  constructor(props: LazyEditAreaProps) {
    super(props);
    // Must come before `lines` is read, so that the state starts with what this call leaves in the
    // data.
    corruptionRecovery.makeSureLines(props.data);
    const { lines } = props.data;
    const isLazy = props.delayEnabled && !lazyLineRules.shouldAlwaysShown(lines);
    this.state = {
      opmLines: isLazy ? "all" : undefined,
      requestTempRender: undefined,
      lines,
      selected: props.selected,
    };
  }

  /** The caret's line is drawn, and so is a changed one, which is then measured again. */
  static getDerivedStateFromProps(
    { data, delayEnabled, selected }: LazyEditAreaProps,
    state: LazyEditAreaState,
  ): Partial<LazyEditAreaState> | null {
    const { lines } = data;
    // Both are compared by identity, so an edit has to bring a new array of lines to be noticed.
    if (!delayEnabled || (lines === state.lines && selected === state.selected)) return null;
    const seen = { lines, selected };
    // Without candidates there is nothing to take away, and "all" may stay as long as no caret is
    // here and the lines are the same.
    if (!state.opmLines || (state.opmLines === "all" && !selected && lines === state.lines)) {
      return seen;
    }
    const before = state.opmLines === "all" ? mapById(state.lines) : state.opmLines;
    const selectedLine = selected && lines[selected.lineIndex];
    // A line stays a candidate only while its record is the same object. Of the lines a, b and c,
    // with b replaced and the caret in c, just a is kept. A line that the caret leaves stays drawn
    // until a refresh lists it again.
    const kept = lines.filter((line) => before[line.id] === line && line !== selectedLine);
    return { ...seen, opmLines: mapById(kept) };
  }

  override shouldComponentUpdate(next: LazyEditAreaProps, nextState: LazyEditAreaState): boolean {
    // State changes by refreshes and temporary requests must get through even when the props are
    // the same.
    return nextState !== this.state || super.shouldComponentUpdate(next, nextState);
  }

  override componentDidMount(): void {
    if (!this.isLazy()) return;
    this.getMtFuncs().registerDelayEditArea(this);
    this.getMtFuncs().registerRefreshVisible(this);
    // The first render has already noted whether a line lacks its size.
    this.requestMeasuring();
  }

  override componentDidUpdate(previous: LazyEditAreaProps): void {
    if (!this.isLazy()) return;
    if (previous.data.lines !== this.props.data.lines) {
      // A running refresh decides for lines that are gone; it stops, and another one follows.
      if (this.refresh) this.refresh.cancel = true;
      // With the caret in the area, changed lines alone ask for no refresh, so typing does not
      // start one each time. A cancelled refresh is followed up in either case.
      if (this.refresh || !this.props.selected) this.getMtFuncs().registerRefreshVisible(this);
    }
    this.requestMeasuring();
  }

  override componentWillUnmount(): void {
    if (this.isLazy()) this.getMtFuncs().unregisterDelayEditArea(this, this.props.data.id);
  }

  private requestMeasuring(): void {
    // The second flag lets measuring be held back while lines without a size are still there.
    if (this.hasUnsizedLine && !this.registerCalculateLineDisabled) {
      this.getMtFuncs().registerRecalculateSize(this);
    }
  }

  private isLazy(): boolean {
    return Boolean(this.props.delayEnabled);
  }

  getLineCount = (): number => this.props.data.lines.length;
  initCacheAllMap = (): LinesById => mapById(this.props.data.lines);
  fetchCacheSize = (lineId: string): LineSizeInfo | undefined =>
    this.getMtFuncs().fetchCacheSize(this.props.data.id, lineId);

  disableRegisterCalulateLine(): void {
    this.registerCalculateLineDisabled = true;
  }
  enableRegisterCalulateLine(): void {
    this.registerCalculateLineDisabled = false;
  }

  // Rendering

  protected override getBaseClassname(): string {
    // `LazyDisableMap` finds the area by "lazyable", so that class stays even when no line is a
    // placeholder.
    return this.isLazy() && this.state.opmLines ? "lazy lazyable" : "lazyable";
  }

  protected override shouldStoreCacheSize(): boolean {
    return true;
  }

  protected override renderLines(): ReactNode {
    // Cleared before the lines are rendered, because `getPlaceholderSize` sets it again for those
    // still without a size.
    this.hasUnsizedLine = false;
    return super.renderLines();
  }

  protected override renderLine(index: number, place: LinePlace): ReactNode {
    const { data, inlineMath, insideSingleLine } = this.props;
    const line = data.lines[index] as LineModel;
    const size = this.getPlaceholderSize(line, index);
    if (!size) return super.renderLine(index, place);
    return (
      <LazyLinePlaceholder
        key={line.id}
        lineId={line.id}
        areaId={data.id}
        size={size}
        inlineMath={inlineMath}
        insideSingleLine={insideSingleLine}
      />
    );
  }

  /** Nothing when the line itself is drawn. */
  private getPlaceholderSize(line: LineModel, index: number): LineSizeInfo | undefined {
    const { dgTextInfo, extendedSelected, selected } = this.props;
    const { opmLines } = this.state;
    // These reasons come first: neither the candidates nor a request can turn such a line into a
    // placeholder.
    const isDrawn =
      !this.isLazy() ||
      !opmLines ||
      dgTextInfo?.inDgFullView ||
      index === selected?.lineIndex ||
      index === extendedSelected?.lineIndex ||
      lazyLineRules.shouldAlwaysShownOn1Line(line);
    if (isDrawn) return undefined;
    const size = this.fetchCacheSize(line.id);
    if (this.isTemporarilyDrawn(index, size !== undefined)) return undefined;
    if (!size) {
      this.hasUnsizedLine = true;
      return unknownSize;
    }
    return opmLines === "all" || opmLines[line.id] ? size : undefined;
  }

  private isTemporarilyDrawn(index: number, hasSize: boolean): boolean {
    const { requestTempRender: request } = this.state;
    if (!request) return false;
    if (request === "full-visible") return true;
    if (request === "on-unsized") return !hasSize;
    const isInRange = request.fromLineIdx <= index && index <= request.toLineIdx;
    return isInRange && (request.type === "lines-visible" || !hasSize);
  }

  // Which lines are placeholders

  requireRefresh(): DOMRect | "no-processing" {
    // The rect is handed back because a refresh can take it as `params.rect` and need not measure
    // the area again.
    const rect = this.editor?.getBoundingClientRect();
    return rect && this.getVisibility(rect) ? rect : "no-processing";
  }

  private getVisibility(rect: Pick<DOMRect, "top" | "bottom">) {
    const { lines } = this.props.data;
    return lazyAreaVisibility(rect, window.innerHeight, this.state.opmLines, lines);
  }

  /** Draws the lines near the window and puts placeholders for the others; tells how many lines
   * changed since the count that it was given. */
  async optimizerRefresh(process: BatchProcess, params?: RefreshParams): Promise<number> {
    if (this.refresh || !this.isLazy()) return 0;
    // The caller's own record is used, not a copy: its count grows in place, and a `cancel` set by
    // an update is seen wherever the record is passed.
    this.refresh = params ?? { almostLineProcessingCount: 0, noDelayToShowProgress: true };
    try {
      return await this.runRefresh(process, this.refresh);
    } finally {
      // Cleared after a failure too, or this area would never refresh again.
      this.refresh = undefined;
    }
  }

  private async runRefresh(process: BatchProcess, params: RefreshParams): Promise<number> {
    if (!this.editor) return params.almostLineProcessingCount;
    switch (this.getVisibility(params.rect ?? this.editor.getBoundingClientRect())) {
      case "full-visible":
        // The area counts as one step here, however many lines it has.
        params.almostLineProcessingCount += 1;
        await this.setCandidates(undefined, process, "opm-editarea full-visible");
        if (
          !params.noDelayToShowProgress &&
          lazyLineRules.shouldDelayToShowProgress(params.almostLineProcessingCount)
        ) {
          await lazyLineRules.delay();
        }
        return params.almostLineProcessingCount;
      case "invisible":
        // The caret's line has to stay out of the candidates, so the lines are decided one by one
        // instead of with "all".
        if (this.props.selected) return this.refreshLines(process, params);
        params.almostLineProcessingCount += 1;
        // Unlike the other cases, this one does not await `process` after setting the state.
        batchedUpdates.in(() => this.setState({ opmLines: "all" }));
        return params.almostLineProcessingCount;
      case "partial-visible":
        return this.refreshLines(process, params);
      default:
        return params.almostLineProcessingCount;
    }
  }

  private refreshLines(process: BatchProcess, params: RefreshParams): Promise<number> {
    const { opmLines } = this.state;
    const drawn = {
      elements: this.editor ? editAreaDom.findEditLines(this.editor, true) : [],
      lines: this.props.data.lines,
      selectedIndex: this.props.selected?.lineIndex,
      candidates: opmLines === "all" ? this.initCacheAllMap() : (opmLines ?? {}),
    };
    return lazyLineVisibilityRunner.run(drawn, params, (candidates) =>
      this.setCandidates(candidates, process, "handleSpecificLines"),
    );
  }

  private async setCandidates(
    opmLines: PlaceholderCandidates,
    process: BatchProcess,
    tag: string,
  ): Promise<void> {
    // The element may have gone while an earlier step was awaited; then there is nothing left to
    // update.
    if (!this.editor) return;
    batchedUpdates.in(() => this.setState({ opmLines }));
    await process(tag);
  }

  // Lines drawn for a moment

  async runTempRender(
    process: BatchProcess,
    work: (area: this) => void | Promise<void>,
    request: TempRenderRequest,
  ): Promise<void> {
    // Stands outside the `try`, since a failed start clears its own request and `work` must not
    // run then.
    const clear = await this.startTempRender(process, request);
    try {
      await work(this);
    } finally {
      clear();
    }
  }

  /** Resolves with what ends it, once the lines are on the page. */
  async startTempRender(process: BatchProcess, request: TempRenderRequest): Promise<() => void> {
    // A plain area draws its lines anyway, so there is nothing to request or to end.
    if (!this.isLazy()) return () => {};
    this.requestTempRender(request);
    try {
      await process("opm-editarea startTempRender");
    } catch (error) {
      // The caller gets no function to end the request when this fails, so it is ended here.
      this.clearTempRender();
      throw error;
    }
    return this.clearTempRender;
  }

  /**
   * There is room for one request: a later one replaces the earlier, and clearing ends whichever
   * is set.
   */
  requestTempRender(request: TempRenderRequest | undefined): void {
    batchedUpdates.in(() => this.setState({ requestTempRender: request }));
  }
  /**
   * An arrow function, because `startTempRender` hands it out to be called without the area.
   */
  clearTempRender = (): void => this.requestTempRender(undefined);
}

/**
 * If two lines share an id, the later one wins, and the earlier then fails the identity check for
 * kept candidates.
 */
function mapById(lines: readonly LineModel[]): LinesById {
  return Object.fromEntries(lines.map((line) => [line.id, line]));
}
