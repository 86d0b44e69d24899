import type { LazyDisableMap as Contract } from "./types.ts";

/** Which blocks hold a line in the page: a placeholder could not answer for them. */
export class LazyDisableMap implements Contract {
  private readonly lineByBlock = new Map<string, { editorId: string; lineId: string }>();

  add(editorId: string, lineId: string, blockId: string): void {
    this.lineByBlock.set(blockId, { editorId, lineId });
  }

  /** Tells of the block's line when no other block holds it any more. */
  remove(blockId: string, onFreed: (editorId: string, lineId: string) => void): void {
    const line = this.lineByBlock.get(blockId);
    if (!line) return;
    this.lineByBlock.delete(blockId);
    const isHeld = [...this.lineByBlock.values()].some(
      (other) => other.lineId === line.lineId && other.editorId === line.editorId,
    );
    if (!isHeld) onFreed(line.editorId, line.lineId);
  }
}
