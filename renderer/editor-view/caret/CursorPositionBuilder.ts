/*
 * Collects a line, an editor and a character index through chained setters and turns them into a
 * caret position in `build`. What was not given is looked up in the rendered tree: first the
 * editor from the line, then the line's index within that editor. The static methods are shortcuts
 * through the same chain.
 */
import { editAreaDom } from "../editAreaDom.ts";
import type { CursorPosition, LazyPosition, PreviousCaret, ZoomPos } from "../types.ts";

/** Fills in what a caret position needs and its maker doesn't know from the rendered tree. */
export class CursorPositionBuilder {
  line: HTMLElement | undefined;
  editor: HTMLElement | undefined;
  charIndex = 0;
  /**
   * Found on the first `build` and kept, so one builder serves one line: a later `withLine`
   * doesn't clear it.
   */
  lineIndex: number | undefined;
  requestGeoPos: ZoomPos | undefined;
  prevCursorPos: PreviousCaret | undefined;

  withLine(line: HTMLElement): this {
    this.line = line;
    return this;
  }

  withEditor(editor: HTMLElement): this {
    this.editor = editor;
    return this;
  }

  withCharIndex(charIndex: number): this {
    this.charIndex = charIndex;
    return this;
  }

  withRequestGeoPos(pos: ZoomPos | undefined): this {
    this.requestGeoPos = pos;
    return this;
  }

  withPrevCursorPos(previous: PreviousCaret | undefined): this {
    this.prevCursorPos = previous;
    return this;
  }

  build(): CursorPosition {
    // Comes first because the line index is counted within this editor.
    const editor = this.#findEditor();
    return {
      type: "cursor-position",
      line: this.line as HTMLElement,
      lineIndex: this.#findLineIndex(editor),
      charIndex: this.charIndex,
      editor,
      requestGeoPos: this.requestGeoPos,
      prevPos: this.prevCursorPos,
    };
  }

  #findEditor(): HTMLElement {
    // An editor that was set wins over the one found from the line; with neither, `build` throws.
    const editor = this.editor ?? (this.line && editAreaDom.closestEditor(this.line));
    if (!editor) throw new Error("can not detect editor, missing and editor id");
    return editor;
  }

  #findLineIndex(editor: HTMLElement): number {
    if (this.lineIndex !== undefined) return this.lineIndex;
    if (!this.line) throw new Error("can not detect lineindex, missing line");
    this.lineIndex = editAreaDom.findEditLineIndex(editor, this.line);
    if (this.lineIndex < 0) throw new Error("something wrong with line index");
    return this.lineIndex;
  }

  static emptyLine(line: HTMLElement): CursorPosition {
    return new CursorPositionBuilder().withLine(line).build();
  }

  static fromCharIndex(charIndex: number, line: HTMLElement, editor: HTMLElement): CursorPosition {
    return new CursorPositionBuilder()
      .withCharIndex(charIndex)
      .withLine(line)
      .withEditor(editor)
      .build();
  }

  static readonly lazyLine: LazyPosition = { type: "lazy" };
}
