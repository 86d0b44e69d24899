import type { Component, ReactElement } from "react";
import type { EditorContextValue } from "../../editor-view/types.ts";
import { getMathFontFamily } from "../../model/fonts/mathFontFamilies.ts";
import { batchedUpdates } from "../../ui/dom/batchedUpdates.ts";
import { getElementRect } from "../../ui/dom/elementGeometry.ts";
import { type BracketStretchState, bracketStretchState } from "../glyphs/bracketStretchState.ts";
import type { DelimiterName } from "../glyphs/delimiterName.ts";

export interface StretchRequest {
  /** Pixels above and below the baseline. */
  readonly heightTop: number;
  readonly heightBottom: number;
  /** Of the line, in pixels. */
  readonly fontSize: number;
  /** Centred on the math axis, as braces are in families that don't fit them to their content. */
  readonly symmetric: boolean;
  readonly shape: DelimiterName | undefined;
}

/**
 * How far a mounted delimiter is stretched; a change draws its view anew. The view's box gets its
 * baseline from an invisible character, its first child, which hangs from the top of the box. How
 * far below the top of its own line the character's baseline lies differs with the font, so it is
 * measured.
 */
export class DelimiterStretch {
  state: BracketStretchState = {};
  private readonly view: Component;
  private readonly getContext: () => EditorContextValue;
  private isMounted = false;
  private finishChange: (() => void) | undefined;
  private hiddenSpan: HTMLElement | null = null;
  private baselineMarker: HTMLElement | null = null;

  constructor(view: Component, getContext: () => EditorContextValue) {
    this.view = view;
    this.getContext = getContext;
  }

  mount(): void {
    this.isMounted = true;
  }

  /** The line waits for the promise of a change, also when the delimiter goes meanwhile. */
  unmount(): void {
    this.isMounted = false;
    this.finishChange?.();
  }

  isNormal(): boolean {
    return !this.state.heightTop;
  }

  /**
   * Resolves when the new stretch is on the page; nothing when there is none. The first one guesses
   * the character's ascent, so the same request has to come again when that is drawn.
   */
  set(request: StretchRequest): Promise<void> | undefined {
    const { fontSize, heightBottom, heightTop, shape, symmetric } = request;
    const { contentSizedBraces } =
      getMathFontFamily(this.getContext().baseMathModeFontFamily).svg ?? {};
    return this.change(
      bracketStretchState.constructManageState(
        heightTop,
        heightBottom,
        fontSize,
        symmetric && !contentSizedBraces,
        shape,
        this.state,
        this.measureAscentEm(fontSize),
      ),
    );
  }

  clear(): Promise<void> | undefined {
    return this.change(bracketStretchState.clearCustomHeight(this.state));
  }

  renderHiddenSpan(character: string): ReactElement {
    const { hiddenSpanAlignSelf, hiddenSpanMarginTop } = this.state;
    return (
      <hidden-span
        ref={this.setHiddenSpan}
        style={{ marginTop: hiddenSpanMarginTop, alignSelf: hiddenSpanAlignSelf }}
      >
        {character}
        <span ref={this.setBaselineMarker} className="baseline-marker" />
      </hidden-span>
    );
  }

  private readonly setHiddenSpan = (element: HTMLElement | null): void => {
    this.hiddenSpan = element;
  };
  private readonly setBaselineMarker = (element: HTMLElement | null): void => {
    this.baselineMarker = element;
  };

  private measureAscentEm(fontSize: number): number | undefined {
    if (!this.hiddenSpan || !this.baselineMarker) return undefined;
    const { zoomRatio } = this.getContext().fixedContextHandler.getMtFuncs().getDocZoomContainer();
    const ascent = getElementRect(this.baselineMarker).top - getElementRect(this.hiddenSpan).top;
    // Where the block stands on the page must not make it another number
    return Math.round((1000 * ascent) / zoomRatio / fontSize) / 1000;
  }

  private change(next: BracketStretchState | "unchanged"): Promise<void> | undefined {
    if (next === "unchanged" || !this.isMounted) return undefined;
    this.state = next;
    return new Promise((resolve) => {
      this.finishChange = resolve;
      batchedUpdates.in(() => this.view.forceUpdate(resolve));
    });
  }
}
