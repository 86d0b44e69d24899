/*
 * Mounts the search highlight over an editor that can be edited and turns the scroll requests it
 * makes into an animated scroll. The highlight gets requestScrollTo as a prop and setHighlight as
 * its ref, so the handler holds the instance only while it is mounted, and refreshRects does
 * nothing at other times. cleanUp stops an animation that is running, while a scroll that still
 * waits in the scheduler looks at the deactivated flag before it starts.
 */
import type { ReactNode } from "react";
import { EditorHandler } from "../../editor-view/editor/EditorHandler.ts";
import type { ZoomPos } from "../../editor-view/types.ts";
import { scheduler } from "../../model/environment/scheduler.ts";
import { domQuery } from "../../ui/dom/domQuery.ts";
import { highlightViewport } from "./highlightViewport.ts";
import { RegionHighlight } from "./RegionHighlight.tsx";

/** Puts the highlight of a search over the page and scrolls to the current match. */
export class RegionHighlightHandler extends EditorHandler {
  override readonly isForReaders = false;
  private highlight: RegionHighlight | null = null;

  getRegionHighlight = (): RegionHighlight | null => this.highlight;
  refreshRects = (): void => this.highlight?.refreshRects();

  render(): ReactNode {
    const { target } = this;
    if (this.deactivated || target.isReadOnly() || target.isRestrictedView()) return null;
    return (
      <RegionHighlight
        ref={this.setHighlight}
        editor={target}
        requestScrollTo={this.requestScrollTo}
      />
    );
  }

  private readonly setHighlight = (highlight: RegionHighlight | null): void => {
    this.highlight = highlight;
  };

  private readonly requestScrollTo = (pos: ZoomPos): void => {
    const { target } = this;
    const scrollSelector = target.getScrollSelector();
    const findAndReplaceElement = target.props.getFindAndReplaceElement?.();
    const offsets = highlightViewport.calculate({ pos, findAndReplaceElement, scrollSelector });
    // On the way to another match, the page would leave this one.
    domQuery.stopAnimation(scrollSelector);
    // Without offsets there is nowhere to scroll to, but the animation before it has been stopped
    // all the same.
    if (Object.keys(offsets).length === 0) return;
    scheduler.waitABit(() => {
      // Asked after the wait, because the handler may have been deactivated in the meantime.
      if (!this.deactivated) domQuery.animateTo(scrollSelector, offsets);
    });
  };

  override cleanUp(): void {
    this.deactivateHandler();
    domQuery.stopAnimation(this.target.getScrollSelector());
  }
}
