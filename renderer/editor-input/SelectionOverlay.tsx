/*
 * Keeps the last selection it was told of and paints the boxes computed from it. Either setter
 * stores the info and turns it into rects in the state, from which render makes one element per
 * box. Refreshing runs the same path again with the stored info, and clearing empties only the
 * rects. Whether the highlight looks active is a separate flag that changes after a delay.
 */
import { Component, type ReactNode } from "react";
import type { MathEditor } from "../editor-view/MathEditor.tsx";
import type { ZoomRect } from "../editor-view/types.ts";
import { scheduler } from "../model/scheduler.ts";
import { classNames } from "../ui/classNames.ts";
import "./elements.ts";
import "./SelectionOverlay.css";
import { selectionRectsBuilder } from "./selectionRectsBuilder.ts";
import type { SelectionHighlightInfo } from "./types.ts";

type InfoOf<Type> = Extract<SelectionHighlightInfo, { readonly type: Type }>;

interface SelectionOverlayProps {
  readonly editor: MathEditor;
}

interface SelectionOverlayState {
  readonly rects: readonly ZoomRect[];
  readonly active: boolean;
}

/**
 * One shared array, so that clearing an empty highlight again keeps the same identity and draws
 * nothing.
 */
const noRects: readonly ZoomRect[] = [];

/** Draws the highlight of the selection over the page. */
export class SelectionOverlay extends Component<SelectionOverlayProps, SelectionOverlayState> {
  override state: SelectionOverlayState = { rects: noRects, active: true };
  /**
   * Outlives clearInfo; the empty rects are what keep refresh from bringing an old highlight back.
   */
  private info: SelectionHighlightInfo | undefined;
  private readonly activeTimer = scheduler.createLaterRunObject("latest", "a-little-while");

  setTextSelectionInfo = (info: InfoOf<"text-selection">): void => this.setInfo(info);
  setListTypeSelectionInfo = (info: InfoOf<"list-type-selection">): void => this.setInfo(info);

  private setInfo(info: SelectionHighlightInfo): void {
    this.info = info;
    this.setState({
      rects: selectionRectsBuilder.buildSelectionRectsFromEditor(info) ?? noRects,
    });
  }

  clearInfo(): void {
    this.setState({ rects: noRects });
  }

  /** The layout changed under the highlight. */
  refresh(): void {
    if (this.info && this.state.rects.length > 0) this.setInfo(this.info);
  }

  /** Late, since the focus leaves one field before it reaches the next. */
  setActive(active: boolean): void {
    // When calls follow each other quickly the latest wins, so a short loss of focus doesn't show.
    this.activeTimer.later(() => this.setState({ active }));
  }

  override shouldComponentUpdate(
    _next: SelectionOverlayProps,
    { active, rects }: SelectionOverlayState,
  ): boolean {
    // Rects are compared by identity, so a newly built array draws again even with equal boxes.
    // Props are left out, as render doesn't read them.
    return rects !== this.state.rects || active !== this.state.active;
  }

  override componentWillUnmount(): void {
    // A pending call would otherwise set the state of an unmounted component.
    this.activeTimer.cancel();
  }

  override render(): ReactNode {
    const { active, rects } = this.state;
    return (
      <selection-wrapper className={classNames(!active && "inactive")}>
        {rects.map((rect, index) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: a box has no identity but its place.
          <selection key={index} style={{ transform: getTransform(rect) }} />
        ))}
      </selection-wrapper>
    );
  }
}

/** From a box of 100 by 100 pixels: moving and scaling one costs no layout. */
function getTransform({ bottom, left, right, top }: ZoomRect): string {
  const place = `translate(${Math.round(left)}px, ${Math.round(top)}px)`;
  // A box from 20 to 70 across and 10 to 29 down becomes translate(20px, 10px) scale(0.5, 0.2).
  // The scale stands last, so it leaves the offset as it is.
  return `${place} scale(${(right - left) / 100}, ${(bottom - top + 1) / 100})`;
}
