import type { ZoomPos } from "../editor-view/types.ts";

/** Where the caret was when the suggestion box opened, as far as it decides what can be inserted. */
export interface CursorInsertionState {
  readonly isTextMode: boolean;
  readonly isInsideDiagram: boolean;
  readonly isInsideLatexTable: boolean;
  readonly isInsideRawLatex: boolean;
  readonly isAtTextModeGroupInline: boolean;
  readonly isAtCaption: boolean;
  readonly insideZSpec: boolean;
  readonly isRestrictedTextMode: boolean;
  readonly isRestrictedTextModeInMath: boolean;
  readonly insidePlotFunction: boolean;
}

/** The open suggestion box, in the editor's state. */
export interface AutoCompleteInfo {
  readonly cursorInsertionState: CursorInsertionState;
  readonly autoCompleteLeftTop: ZoomPos;
}

export interface TabItem<Key extends string = string> {
  readonly key: Key;
  readonly value: string;
}
