import type { CursorPosition } from "../../editor-view/types.ts";

type HistoryDirection = "left" | "right";

interface RememberedPosition {
  readonly cursorPosition: CursorPosition | undefined;
  /** The key that returns there. */
  readonly historyDirection: HistoryDirection;
}

/**
 * Remembers moves with Left and Right, so that the opposite key leads back exactly, also where the
 * layout would compute another place: at a change of writing direction, beside composites.
 */
export class CursorHistory {
  private stack: readonly RememberedPosition[] = [];

  handle(direction: string): CursorPosition | null {
    if (direction !== "left" && direction !== "right") {
      this.clear();
      return null;
    }
    const last = this.stack.at(-1);
    if (last?.historyDirection !== direction) return null;
    this.stack = this.stack.slice(0, -1);
    return last.cursorPosition ?? null;
  }

  push(cursorPosition: CursorPosition | undefined, historyDirection: HistoryDirection): void {
    const last = this.stack.at(-1);
    if (last && this.isTheSame(last.cursorPosition, cursorPosition)) return;
    const kept = last?.historyDirection === historyDirection ? this.stack : [];
    this.stack = [...kept, { cursorPosition, historyDirection }];
  }

  clear(): void {
    this.stack = [];
  }

  isTheSame(a: CursorPosition | undefined, b: CursorPosition | undefined): boolean {
    if (!a || !b) return !a && !b;
    return a.lineIndex === b.lineIndex && a.charIndex === b.charIndex && a.editor === b.editor;
  }
}
