import { editAreaDom } from "../editAreaDom.ts";
import type { LazyDisableMap as Contract } from "../types.ts";

/** Which blocks hold a line in the page: a placeholder could not answer for them. */
export class LazyDisableMap implements Contract {
  private readonly blocksByLine = new Map<string, Set<string>>();
  private readonly lineByBlock = new Map<string, { editorId: string; lineId: string }>();

  add(editorId: string, lineId: string, blockId: string): void {
    const key = keyOf(editorId, lineId);
    const blocks = this.blocksByLine.get(key) ?? new Set();
    this.blocksByLine.set(key, blocks.add(blockId));
    this.lineByBlock.set(blockId, { editorId, lineId });
  }

  has(editorId: string, lineId: string): boolean {
    return this.blocksByLine.has(keyOf(editorId, lineId));
  }

  /** Tells of the block's line when no other block holds it any more. */
  remove(blockId: string, onFreed: (editorId: string, lineId: string) => void): void {
    const line = this.lineByBlock.get(blockId);
    if (!line) return;
    this.lineByBlock.delete(blockId);
    const key = keyOf(line.editorId, line.lineId);
    const blocks = this.blocksByLine.get(key);
    blocks?.delete(blockId);
    if (blocks && blocks.size > 0) return;
    this.blocksByLine.delete(key);
    onFreed(line.editorId, line.lineId);
  }

  /** The nearest lazy area around the element, and the line of it that the element is in. */
  static findClosetEditArea(
    element: Element,
  ): readonly [line: HTMLElement | undefined, area: HTMLElement | undefined] {
    let line: HTMLElement | undefined;
    let current = element.parentElement;
    while (current && !editAreaDom.isMathTypeElement(current)) {
      if (editAreaDom.isEditLine(current)) line = current;
      if (current.localName === "editarea" && current.classList.contains("lazyable")) {
        return [line, current];
      }
      current = current.parentElement;
    }
    return [line, undefined];
  }
}

const keyOf = (editorId: string, lineId: string): string => `${editorId} ${lineId}`;
