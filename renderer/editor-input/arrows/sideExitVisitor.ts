/*
 * Works out where the caret goes when a left or right move runs past the end of the area it is in.
 * visitEditArea climbs from the area to its container, and visitComposite then looks for a
 * neighbouring element on the side of travel. When there is one, a SideEntryVisitor enters it from
 * the facing end; otherwise findPlaceBeside puts the caret in the line around the composite. The
 * point of the caret and the side are fixed at construction, so an instance serves a single move.
 * An undefined result means that there is no target.
 */
import { CursorPositionBuilder } from "../../editor-view/caret/CursorPositionBuilder.ts";
import type { FullCursorInformation } from "../../editor-view/caret/caretTypes.ts";
import { domCharIndex } from "../../editor-view/caret/domCharIndex.ts";
import { geoPositionBuilder } from "../../editor-view/caret/geoPositionBuilder.ts";
import { lineDirectionSides, type Side } from "../../editor-view/caret/lineDirectionSides.ts";
import { linePointResolver } from "../../editor-view/caret/linePointResolver.ts";
import { nearestRectSearch } from "../../editor-view/caret/nearestRectSearch.ts";
import { editAreaDom } from "../../editor-view/editAreaDom.ts";
import type { ZoomPos } from "../../editor-view/types.ts";
import { zoomRectGeometry } from "../../editor-view/zoomRectGeometry.ts";
import { blockKinds } from "../../model/records/blockKinds.ts";
import type { TabularBlock } from "../../model/records/types.ts";
import { tableOps } from "../../model/tables/tableOps.ts";
import { tabularKeys } from "../../model/tables/tabularKeys.ts";
import { renderedEditorFinder } from "../selection/renderedEditorFinder.ts";
import { type MoveTarget, RenderedTreeVisitor } from "./renderedTreeVisitor.ts";
import { SideEntryVisitor } from "./sideEntryVisitor.ts";

/** Leaves an area at its left or right end: to the next element of its composite, or to the place
 * beside that composite. The document has no way out. */
export class SideExitVisitor extends RenderedTreeVisitor {
  private readonly side: Side;

  constructor(caret: FullCursorInformation, side: Side) {
    super(zoomRectGeometry.geoPosFromCursor(caret, "middle"));
    this.side = side;
  }

  override visitEditArea(area: HTMLElement): MoveTarget {
    const container = editAreaDom.closestSymbolContainerOrRoot(area);
    return container && this.visit(container, area);
  }

  override visitEditLine(): MoveTarget {
    return undefined;
  }

  override visitComposite(composite: HTMLElement, from: HTMLElement): MoveTarget {
    // An editor that holds the caret in lets only a caption out, and then straight to the place
    // beside the composite, without a try at its other elements.
    if (editAreaDom.shouldNotMoveOutsideEditor(composite)) {
      return editAreaDom.isCaption(from) ? this.findPlaceBeside(composite) : undefined;
    }
    if (isStacked(composite)) return this.leaveStacked(composite, from);
    const next = this.findNextElement(composite, from);
    return next ? this.enter(next, this.pos) : this.findPlaceBeside(composite);
  }

  /** The texts of an exercise are read from top to bottom. */
  private leaveStacked(composite: HTMLElement, from: HTMLElement): MoveTarget {
    // Going back from the first text reads index -1 and going on from the last reads one past the
    // end. Both give undefined, which leads out of the composite.
    const areas = editAreaDom.findEditors(composite);
    const isForwards = this.isForwards(composite);
    const next = areas[areas.indexOf(from) + (isForwards ? 1 : -1)];
    if (!next) return this.findPlaceBeside(composite);
    // Reading forwards starts at the top of the next text and backwards at the bottom of the
    // previous one, 1 inside the edge in y, so that the entry picks its first or last line and not
    // the one level with the old caret.
    const corner = geoPositionBuilder
      .fromRect(zoomRectGeometry.getBCRect(next, this.dzc))
      .pickBuild(this.entrySide, isForwards ? "top" : "bottom", { x: 1, y: isForwards ? 1 : -1 });
    return this.enter(next, corner);
  }

  private enter(area: HTMLElement, pos: ZoomPos): MoveTarget {
    return new SideEntryVisitor(pos, this.entrySide).visitEditArea(area);
  }

  /**
   * A caret that leaves to the right comes in at the left end of the next element, and the other
   * way round.
   */
  private get entrySide(): Side {
    return lineDirectionSides.positionOposite(this.side);
  }

  /**
   * Right in left-to-right text and left in any other direction both count as forwards; left in
   * left-to-right text gives false === true, hence backwards.
   */
  private isForwards(element: HTMLElement): boolean {
    return (this.side === "right") === (editAreaDom.getTextDirectionFromLine(element) === "ltr");
  }

  private findNextElement(composite: HTMLElement, from: HTMLElement): HTMLElement | undefined {
    if (composite.classList.contains("integral-like-symbol")) return undefined;
    const key = editAreaDom.viewOf(from)?.getKeyName?.();
    if (editAreaDom.isTabularComposite(composite) && key && tabularKeys.isKeyInTabularFormat(key)) {
      // A null key means that the table has no cell on that side, so the caret leaves it. A key
      // without a rendered editor falls through to the geometric search below.
      const cellKey = this.findCellKey(composite, key);
      if (cellKey === null) return undefined;
      const cell = renderedEditorFinder.findElementEditor(composite, cellKey);
      if (cell) return cell;
    }
    // The area being left is taken out first, or it could be found as its own neighbour.
    const others = editAreaDom.findEditors(composite).filter((editor) => editor !== from);
    const rects = zoomRectGeometry.getWrappedRects(others, this.dzc);
    const nearest =
      this.side === "left"
        ? nearestRectSearch.findNearestLeftRects(rects, this.pos, "strict-as-in-sibling")
        : nearestRectSearch.findNearestRightRects(rects, this.pos, "strict-as-in-sibling");
    return nearest?.element;
  }

  private findCellKey(table: HTMLElement, key: string): string | null {
    const model = editAreaDom.viewOf(table)?.getModel?.() as TabularBlock;
    return this.side === "left"
      ? tableOps.getLeftAvailableCellKey(key, model)
      : tableOps.getRightAvailableCellKey(key, model);
  }

  findPlaceBeside(composite: HTMLElement): MoveTarget {
    const line = editAreaDom.closetEditLine(composite);
    if (!line) return undefined;
    // A long superscript wraps, and is left at the end of its last row.
    const rects = zoomRectGeometry.getBCRects(composite, this.dzc);
    // The row at the end of travel counts: the last rectangle when moving forwards in the
    // surrounding line, the first when moving backwards. A composite without rectangles falls back
    // to its bounding one.
    const rect =
      rects.at(this.isForwards(line) ? -1 : 0) ?? zoomRectGeometry.getBCRect(composite, this.dzc);
    const pos = geoPositionBuilder.fromRect(rect).pickBuild(this.side, "middle");
    if (this.side === "right" || !editAreaDom.isLeftOverlapped(composite)) {
      return linePointResolver.build(line, pos);
    }
    // A composite overlapped on its left gets its position from the index where its block starts,
    // not from the point, which could resolve to something else there. The point is still handed
    // on as the requested one.
    return new CursorPositionBuilder()
      .withLine(line)
      .withCharIndex(domCharIndex.findStartCharIndexOfBlock(line, composite))
      .withRequestGeoPos(pos)
      .build();
  }
}

/** A grid has rows, too, and its own order. */
const isStacked = (composite: HTMLElement): boolean =>
  blockKinds.isSingeLineBlock(editAreaDom.viewOf(composite)?.getModel?.()) &&
  !editAreaDom.isTabularComposite(composite);
