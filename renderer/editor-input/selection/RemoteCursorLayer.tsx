/*
 * Keeps the latest cursor of each remote site and turns those that can be placed into tags for
 * drawing. Cursors come in through setRemoteCursors or are built again by placeAnew, and both end
 * in redraw, which makes the state from the party list and the drawn places. The user's own caret
 * arrives separately and, after a short delay, decides which names fade. Rendering then joins tags
 * with equal coordinates into one group.
 */
import { Component, type ReactNode } from "react";
import { editAreaDom } from "../../editor-view/editAreaDom.ts";
import type { MathEditor } from "../../editor-view/editor/MathEditor.tsx";
import type { Party, RemoteCursor, ZoomPos } from "../../editor-view/types.ts";
import { scheduler } from "../../model/environment/scheduler.ts";
import { classNames } from "../../ui/dom/classNames.ts";
import { RemoteCursorGroup, type RemoteCursorTag } from "./RemoteCursorGroup.tsx";
import "./RemoteCursorLayer.css";
import { buildRemoteCursor, type DrawnRemoteCursor } from "./remoteCursorBuilder.ts";

interface RemoteCursorLayerProps {
  readonly editor: MathEditor;
  readonly isZoomed: boolean;
}

interface RemoteCursorLayerState {
  readonly cursors: readonly RemoteCursorTag[];
  /** Their names would cover the place where the user writes. */
  readonly transparentSiteIds: readonly number[];
}

const nobody: RemoteCursorLayerState = { cursors: [], transparentSiteIds: [] };

/** Draws the carets, names and selections of the people who write in the same document. */
export class RemoteCursorLayer extends Component<RemoteCursorLayerProps, RemoteCursorLayerState> {
  override state = nobody;
  private parties: readonly Party[] = [];
  /** Of each site. The page may lack the line still: a long document comes bit by bit. */
  private readonly newest = new Map<number, RemoteCursor>();
  /** The newest place of each site that the page could show. */
  private readonly drawn = new Map<number, DrawnRemoteCursor>();
  private ownCaret: ZoomPos | undefined;
  private readonly fadeTimer = scheduler.createLaterRunObject("latest", 200);

  getParties = (): readonly Party[] => this.parties;
  getSiteIds = (): readonly number[] => [...this.newest.keys()];
  getDrawnCursors = (): readonly DrawnRemoteCursor[] => [...this.drawn.values()];

  /** @param cursors those that have moved; who has none yet stands at the start of the document */
  setRemoteCursors(parties: readonly Party[], cursors: readonly RemoteCursor[]): void {
    this.parties = parties;
    for (const cursor of cursors) this.place(cursor);
    const present = new Set(parties.map(({ siteId }) => siteId));
    for (const siteId of present) {
      // This runs after the moved cursors are stored, so a site whose first cursor came in this
      // same call is not sent to the start of the document.
      if (!this.newest.has(siteId)) {
        this.place({ siteId, selected: { lineIndex: 0, charIndex: 0 } });
      }
    }
    // Drops sites that have left, and also a cursor just placed for a site that is not among the
    // parties. A Map allows deleting entries while its keys are walked.
    for (const siteId of this.newest.keys()) {
      if (present.has(siteId)) continue;
      this.newest.delete(siteId);
      this.drawn.delete(siteId);
    }
    this.redraw();
  }

  /** The document has changed around the cursors. */
  placeAnew(): void {
    if (this.newest.size === 0) return;
    for (const cursor of this.newest.values()) this.place(cursor);
    this.redraw();
  }

  private place(cursor: RemoteCursor): void {
    // Stored even when it cannot be drawn yet, so that placeAnew can try again. Until that
    // succeeds, the former drawn place stays and the caret is shown there.
    this.newest.set(cursor.siteId, cursor);
    const drawn = buildRemoteCursor(this.props.editor, cursor);
    if (drawn) this.drawn.set(cursor.siteId, drawn);
  }

  private redraw(): void {
    const cursors = this.parties.flatMap(({ displayName, siteId }): RemoteCursorTag[] => {
      const cursor = this.drawn.get(siteId);
      if (!cursor) return [];
      const { position, rects, style } = cursor;
      const namePosition = findDiagramAround(position.attachGeoPosElement) ? "left" : "right";
      return [{ siteId, name: displayName || "Anonymous", style, rects, namePosition }];
    });
    // Uses the new tags, because this.state still holds the former ones at this point.
    this.setState({ cursors, transparentSiteIds: this.findSitesToFade(cursors) });
  }

  clear(): void {
    this.parties = [];
    this.newest.clear();
    this.drawn.clear();
    // The own caret is kept, so cursors that arrive later are checked against it at once.
    this.setState(nobody);
  }

  /** @param position nothing while a block is selected as a whole */
  notifyMainSelectedPosition(position: ZoomPos | undefined): void {
    // Stored before the delay, so a redraw in the meantime already fades names by the new place.
    this.ownCaret = position;
    this.fadeTimer.later(() => {
      const transparentSiteIds = this.findSitesToFade(this.state.cursors);
      // Each search returns a new array, so the lists are compared as text: [3, 7] becomes "3,7".
      // An unchanged list then causes no drawing.
      if (String(transparentSiteIds) !== String(this.state.transparentSiteIds)) {
        this.setState({ transparentSiteIds });
      }
    });
  }

  private findSitesToFade(cursors: readonly RemoteCursorTag[]): readonly number[] {
    const { ownCaret: own } = this;
    if (!own) return [];
    return cursors
      .filter(({ style: { left, top } }) => {
        // The area reaches 100 pixels to the right of the remote caret, and from 50 above its top
        // to 20 below. For a remote caret at left 300 and top 200, the name fades while the own
        // caret has a left from 300 up to but not including 400, and a top from 150 up to but not
        // including 220.
        const isBeside = own.left >= left && own.left < left + 100;
        return isBeside && own.top >= top - 50 && own.top < top + 20;
      })
      .map(({ siteId }) => siteId);
  }

  override shouldComponentUpdate(
    { isZoomed }: RemoteCursorLayerProps,
    next: RemoteCursorLayerState,
  ): boolean {
    return next !== this.state || isZoomed !== this.props.isZoomed;
  }

  override componentWillUnmount(): void {
    this.fadeTimer.cancel();
  }

  override render(): ReactNode {
    const { cursors, transparentSiteIds } = this.state;
    const groups = new Map<string, [RemoteCursorTag, ...RemoteCursorTag[]]>();
    for (const tag of cursors) {
      // Only exactly equal coordinates share a group. Fading depends on these two numbers alone,
      // so the first tag can answer for the whole group.
      const place = `${tag.style.left}-${tag.style.top}`;
      const group = groups.get(place);
      if (group) group.push(tag);
      else groups.set(place, [tag]);
    }
    return (
      <div className={classNames("remote-cursor-container", this.props.isZoomed && "zoomed")}>
        {Array.from(groups, ([place, tags]) => (
          <RemoteCursorGroup
            key={place}
            tags={tags}
            isFaded={transparentSiteIds.includes(tags[0].siteId)}
          />
        ))}
      </div>
    );
  }
}

/** The innermost diagram that holds the element, or is it. */
export function findDiagramAround(element: Element): HTMLElement | undefined {
  const composite = element.closest<HTMLElement>("compositeblock");
  if (!composite || editAreaDom.isDiagram(composite)) return composite ?? undefined;
  // The search goes on from the parent, because closest begins with the element itself and would
  // find the same block again.
  return composite.parentElement ? findDiagramAround(composite.parentElement) : undefined;
}
