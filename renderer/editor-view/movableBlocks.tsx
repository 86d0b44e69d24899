// React can't move a drawn block to another line, and building a table, a diagram or an image anew
// takes long and loses what it has loaded. So these blocks are drawn beside the lines, and the line
// that a block is in adopts its element: after an Enter or a joined line it is the same one.
import { type ReactElement, type ReactNode, useInsertionEffect } from "react";
import { createPortal } from "react-dom";
import type { Block, LineModel } from "../model/records/types.ts";
import { editAreaDom } from "./editAreaDom.ts";
import type { FrameProps } from "./lines/BlockGuard.tsx";

/**
 * The movable blocks of one area. Its lines report theirs while they are drawn. React draws the
 * layer behind them, in the same pass, so that these blocks mount and update with all others.
 */
export class MovableBlocks {
  private readonly viewsByLine = new Map<string, readonly ReactElement[]>();
  private readonly elements = new Map<string, Element>();
  /** The place of the block that went last, until lines are drawn again. */
  private left:
    | { readonly blockId: string; readonly parent: Element; readonly next: Element | null }
    | undefined;

  setViews(lineId: string, views: readonly ReactElement[]): void {
    if (views.length > 0) this.viewsByLine.set(lineId, views);
    else this.viewsByLine.delete(lineId);
  }

  /** Called before the area draws other lines than it did: these, instead of the former ones. */
  keepLines(lines: readonly LineModel[], former: Iterable<string> = this.viewsByLine.keys()): void {
    if (this.viewsByLine.size === 0) return;
    const ids = new Set(lines.map((line) => line.id));
    for (const lineId of former) {
      if (!ids.has(lineId)) this.viewsByLine.delete(lineId);
    }
  }

  readonly Layer = (): ReactNode => [...this.viewsByLine.values()].flat();

  readonly Frame = ({ block, children }: FrameProps): ReactNode =>
    createPortal(
      <MovableBlock blockId={block.id} blocks={this}>
        {children}
      </MovableBlock>,
      document.body,
    );

  /** What comes in place of a view that failed gets its place: the line may not change for that. */
  adopt(blockId: string, element: Element): void {
    this.elements.set(blockId, element);
    const { left } = this;
    this.left = undefined;
    if (left?.blockId === blockId && left.parent.isConnected) move(element, left.parent, left.next);
  }

  release(blockId: string, element: Element): void {
    const { nextElementSibling: next, parentElement: parent } = element;
    this.elements.delete(blockId);
    this.left = parent ? { blockId, parent, next } : undefined;
    document.body.append(element);
  }

  /** Puts the line's movable blocks between those that React draws into it, one element each. */
  place(line: HTMLElement, { blocks, id }: LineModel): void {
    this.left = undefined;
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
  readonly blocks: MovableBlocks;
  readonly children: ReactNode;
}

/**
 * React puts the block at the end of the page's body and takes it from there in the end. The lines
 * adopt it in between, before any view inside it hears that it has mounted. The body also hears
 * the events of all lines, which React needs of the place that it knows.
 */
function MovableBlock({ blockId, blocks, children }: MovableBlockProps): ReactNode {
  useInsertionEffect(() => {
    const element = document.body.lastElementChild as Element;
    blocks.adopt(blockId, element);
    return () => blocks.release(blockId, element);
  }, [blockId, blocks]);
  return children;
}

/** Within the page a move keeps the focus, scroll positions and frames. */
function move(element: Element, parent: Element, next: Element | null): void {
  if (element.isConnected && parent.isConnected) parent.moveBefore(element, next);
  else parent.insertBefore(element, next);
}
