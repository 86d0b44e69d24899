import { Component, type ReactNode } from "react";
import type { MathEditor } from "../../editor-view/editor/MathEditor.tsx";
import { drawWholePage } from "../../editor-view/lazy/drawWholePage.ts";
import type { ZoomPos, ZoomRect } from "../../editor-view/types.ts";
import { zoomRectGeometry } from "../../editor-view/zoomRectGeometry.ts";
import { scheduler } from "../../model/environment/scheduler.ts";
import { documentFinder, type FindResult } from "../find/documentFinder.ts";
import "../elements.ts";
import { highlightViewport } from "./highlightViewport.ts";
import "./RegionHighlight.css";
import type { FindEntry, FindPosition } from "../types.ts";
import { selectionRectsBuilder } from "./selectionRectsBuilder.ts";

interface RegionHighlightProps {
  readonly editor: MathEditor;
  readonly requestScrollTo: (position: ZoomPos) => void;
}

interface EntryRects {
  readonly rects: readonly ZoomRect[];
}

interface Highlight {
  /** For each top-level entry of the result. */
  readonly lineRects: readonly EntryRects[];
  readonly currentLineRect: EntryRects | null;
  readonly currentFindPosition: FindPosition | null;
  readonly currentIndexPosition: number;
}

interface ShowOptions {
  /** The document has changed under the search: the page stays where it is. */
  readonly isIncremental?: boolean | undefined;
  readonly requestScroll?: boolean | undefined;
  /** Without it the first match in view becomes the current one. */
  readonly indexSuggestion?: number | undefined;
}

const noHighlight: Highlight = {
  lineRects: [],
  currentLineRect: null,
  currentFindPosition: null,
  currentIndexPosition: 0,
};

/** Draws the matches of a search over the page and knows which of them is the current one. */
export class RegionHighlight extends Component<RegionHighlightProps, Highlight> {
  override state = noHighlight;
  /** The newest highlight asked for; React may still be on its way there. */
  private highlight = noHighlight;
  /** What is shown, also when nothing was found; absent outside a search. */
  private result: FindResult | undefined;
  private readonly refreshTimer = scheduler.createLaterRunObject("latest", 50);

  /** The index of the current match, when there is one. */
  fromFindResult(result: FindResult, options: ShowOptions = {}): number | undefined {
    const { indexSuggestion, isIncremental, requestScroll } = options;
    this.result = result;
    const { results: entries, total } = result;
    const lineRects = this.buildRects(entries);
    if (total === 0) {
      this.show({ lineRects, currentLineRect: null });
      return undefined;
    }
    const scrollSelector = this.props.editor.getScrollSelector();
    const index =
      indexSuggestion === undefined
        ? highlightViewport.findRectIndexInView({ entries, lineRects, scrollSelector })
        : Math.max(0, Math.min(indexSuggestion, total - 1));
    const position = documentFinder.getFindResultPositionFromIndex(entries, index);
    this.show({ lineRects });
    this.setCurrent(position ?? null, index, !isIncremental || Boolean(requestScroll));
    return index;
  }

  findNext = (): number | undefined => this.step(1);
  findPrevious = (): number | undefined => this.step(-1);

  private step(by: 1 | -1): number | undefined {
    const { currentFindPosition: position, currentIndexPosition } = this.highlight;
    const { result } = this;
    if (!result?.total || !position) return undefined;
    const find = by === 1 ? documentFinder.findNext : documentFinder.findPrevious;
    const index = (currentIndexPosition + by + result.total) % result.total;
    this.setCurrent(find(result, position), index, true);
    return index;
  }

  private setCurrent(position: FindPosition | null, index: number, scrolls: boolean): void {
    const currentLineRect = this.buildCurrentRects(position);
    this.show({
      currentFindPosition: position,
      currentIndexPosition: index,
      currentLineRect,
    });
    const first = currentLineRect?.rects[0];
    if (first && scrolls) this.props.requestScrollTo(zoomRectGeometry.leftTopOf(first));
  }

  getSelectedInfo = (): Highlight => this.highlight;

  /** Lines were drawn or have moved. */
  refreshRects(): void {
    this.refreshTimer.later(() => {
      if (!this.result) return;
      this.show({
        lineRects: this.buildRects(this.result.results),
        currentLineRect: this.buildCurrentRects(this.highlight.currentFindPosition),
      });
    });
  }

  closeFindSession(): void {
    this.result = undefined;
    this.show(noHighlight);
  }

  private show(change: Partial<Highlight>): void {
    this.refreshTimer.cancel();
    this.highlight = { ...this.highlight, ...change };
    this.setState(this.highlight);
  }

  private buildCurrentRects(position: FindPosition | null): EntryRects | null {
    const { results = [] } = this.result ?? {};
    const entry = position && documentFinder.getFindResultFromPosition(results, position);
    return (entry && this.buildRects([entry])[0]) ?? null;
  }

  private buildRects(entries: readonly FindEntry[]): readonly EntryRects[] {
    const { editor } = this.props;
    const root = editor.getEditorHtmlElement();
    const anchor = editor.getMathTypeHtmlElement();
    if (!root || !anchor || entries.length === 0) return [];
    drawWholePage(anchor);
    const origin = zoomRectGeometry.getBCRect(anchor, editor.getDocZoomContainer());
    return selectionRectsBuilder.buildRectsFromFindResults(root, entries, origin);
  }

  override componentDidMount(): void {
    // The page may have been built anew in the middle of a search.
    this.props.editor.handlers.findReplaceHandler?.delayIncrementalFind();
  }

  override shouldComponentUpdate(_props: RegionHighlightProps, next: Highlight): boolean {
    return next !== this.state;
  }

  override componentWillUnmount(): void {
    this.refreshTimer.cancel();
    this.result = undefined;
  }

  override render(): ReactNode {
    const { currentLineRect, lineRects } = this.state;
    return (
      <region-highlight-container>
        <rhc-all>
          {lineRects
            .flatMap(({ rects }) => rects)
            .map((rect, index) => (
              // biome-ignore lint/suspicious/noArrayIndexKey: a box has no identity but its place.
              <rh-rect key={index} style={getBox(rect)} />
            ))}
        </rhc-all>
        {currentLineRect?.rects.map((rect, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: a box has no identity but its place.
          <rh-selected-rect key={index} style={getBox(rect)} />
        ))}
      </region-highlight-container>
    );
  }
}

function getBox(rect: ZoomRect) {
  return {
    left: rect.left,
    top: rect.top,
    width: zoomRectGeometry.widthOf(rect),
    height: zoomRectGeometry.heightOf(rect),
  };
}
