/*
 * Goes through a document depth first and reports editors, lines and blocks before going into
 * them. Lines lead to blocks, and a block that goes on with text mode leads to the editors it
 * holds, whose lines are walked the same way.
 */
import { blockContents, type HeldEditor } from "./blockContents.ts";
import { blockKinds } from "./blockKinds.ts";
import { textModeBlocks } from "./textModeBlocks.ts";
import type { Block, EditorModel, LineModel } from "./types.ts";

export interface TextModeVisits {
  /**
   * The outermost editor and its lines reach only the two root callbacks, so whoever needs every
   * line has to give visitLine too.
   */
  visitRootEditor?(editor: EditorModel): void;
  visitRootLine?(line: LineModel): void;
  visitEditor?(editor: HeldEditor): void;
  visitLine?(line: LineModel): void;
  visitBlock?(block: Block): void;
}

/** Walks the text of a document: its lines, and all inside blocks that goes on with their text mode. */
export const textModeVisitor = {
  visitTextModeFromRootEditor(editor: EditorModel, visits: TextModeVisits): void {
    visits.visitRootEditor?.(editor);
    for (const line of editor.lines) {
      visits.visitRootLine?.(line);
      visitTextModeLine(line, visits);
    }
  },
};

function visitTextModeFromEditor(editor: HeldEditor, visits: TextModeVisits): void {
  visits.visitEditor?.(editor);
  for (const line of editor.lines) {
    visits.visitLine?.(line);
    visitTextModeLine(line, visits);
  }
}

function visitTextModeLine(line: LineModel, visits: TextModeVisits): void {
  for (const block of line.blocks) {
    visits.visitBlock?.(block);
    // Stands after visitBlock, so a block whose content is skipped is still reported itself.
    if (!textModeBlocks.blockStillTextModeFromRootIncludeDiagram(block)) continue;
    for (const { editor, place } of blockContents.list(block)) {
      // A diagram also holds labels in math mode.
      const isText =
        !blockKinds.isDiagramBlock(block) || place.key === "caption" || editor.isTextMode;
      // Set-aside content is left out even where it is text.
      if (isText && place.kind !== "set-aside") visitTextModeFromEditor(editor, visits);
    }
  }
}
