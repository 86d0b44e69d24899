import { type CharTuple, LineChars } from "../../editor-view/caret/charPositionSearch.ts";
import { type IVLine, visualCursorBuilder } from "../../editor-view/caret/visualCursorBuilder.ts";
import {
  type VisualLine,
  visualLineExtractor,
} from "../../editor-view/caret/visualLineExtractor.ts";
import { editAreaDom } from "../../editor-view/editAreaDom.ts";
import type { DocZoomContainer } from "../../editor-view/types.ts";

/** One caret position of a line: the characters around it, and where its caret is drawn. */
export interface LinePosition {
  readonly tuple: CharTuple;
  readonly ivline: IVLine;
}

/** The drawn line that a move goes along. What was measured once serves all its steps. */
export class LineLayout {
  readonly rows: readonly VisualLine[];
  readonly chars: LineChars;
  private readonly zc: DocZoomContainer;
  private readonly positions = new Map<number, LinePosition>();

  constructor(line: HTMLElement, zc: DocZoomContainer) {
    const blocks = editAreaDom.findBlocks(line);
    this.zc = zc;
    this.rows = visualLineExtractor.extract(line, blocks, zc);
    this.chars = new LineChars(line, blocks, zc);
  }

  readonly positionAt = (index: number): LinePosition => {
    const known = this.positions.get(index);
    if (known) return known;
    const tuple = this.chars.tupleAt(index);
    const position = { tuple, ivline: visualCursorBuilder.extractVLine(tuple, this.rows, this.zc) };
    this.positions.set(index, position);
    return position;
  };
}
