// React can't move a drawn block to another line, and building a table, a diagram or an image anew
// takes long and loses what it has loaded. So these blocks are drawn beside the lines, and the line
// that a block is in adopts its element: after an Enter or a joined line it is the same one.
import { type ReactElement, type ReactNode, useInsertionEffect } from "react";
import { createPortal } from "react-dom";
import type { Block, LineModel } from "../model/records/types.ts";
import { editAreaDom } from "./editAreaDom.ts";

export interface MovableView {
  readonly blockId: string;
  readonly view: ReactElement;
}

/**
 * The movable blocks of one area. Its lines report theirs while they are drawn. React draws the
 * layer behind them, in the same pass, so that these blocks mount and update with all others.
 */
export class MovableBlocks {
  private readonly viewsByLine = new Map<string, readonly MovableView[]>();
  private readonly elements = new Map<string, Element>();

  setViews(lineId: string, views: readonly MovableView[]): void {
    if (views.length > 0) this.viewsByLine.set(lineId, views);
    else this.viewsByLine.delete(lineId);
  }

  /** Called before the area draws other lines than it did. */
  keepLines(lines: readonly LineModel[]): void {
    if (this.viewsByLine.size === 0) return;
    const ids = new Set(lines.map((line) => line.id));
    for (const lineId of this.viewsByLine.keys()) {
      if (!ids.has(lineId)) this.viewsByLine.delete(lineId);
    }
  }

  readonly Layer = (): ReactNode =>
    [...this.viewsByLine.values()]
      .flat()
      .map(({ blockId, view }) =>
        createPortal(
          <MovableBlock blockId={blockId} view={view} elements={this.elements} />,
          document.body,
          blockId,
        ),
      );

  /** Puts the line's movable blocks between those that React draws into it, one element each. */
  place(line: HTMLElement, { blocks, id }: LineModel): void {
    const container = this.viewsByLine.has(id) && editAreaDom.getBlocksContainerElement(line);
    if (!container) return;
    const movable = new Set(this.elements.values());
    const others = editAreaDom.findBlocks(line).filter((element) => !movable.has(element));
    let next: Element | null = null;
    for (const block of blocks.toReversed()) {
      const element = this.findElement(block);
      if (element && (element.parentElement !== container || element.nextElementSibling !== next)) {
        move(element, container, next);
      }
      next = element ?? others.pop() ?? next;
    }
  }

  private findElement = ({ id }: Block): Element | undefined => this.elements.get(id);
}

interface MovableBlockProps {
  readonly blockId: string;
  readonly view: ReactElement;
  readonly elements: Map<string, Element>;
}

/**
 * React puts the block at the end of the page's body and takes it from there in the end. The lines
 * adopt it in between, before any view inside it hears that it has mounted. The body also hears
 * the events of all lines, which React needs of the place that it knows.
 */
function MovableBlock({ blockId, elements, view }: MovableBlockProps): ReactNode {
  useInsertionEffect(() => {
    const element = document.body.lastElementChild as Element;
    elements.set(blockId, element);
    return () => {
      elements.delete(blockId);
      document.body.append(element);
    };
  }, [blockId, elements]);
  return view;
}

/** Within the page a move keeps the focus, scroll positions and frames. */
function move(element: Element, parent: Element, next: Element | null): void {
  if (element.isConnected && parent.isConnected) parent.moveBefore(element, next);
  else parent.insertBefore(element, next);
}
