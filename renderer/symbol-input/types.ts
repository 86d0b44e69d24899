import type { ZoomPos } from "../editor-view/types.ts";
import type { PlaceKind } from "../model/records/placeRules.ts";
import type { SymbolInfo } from "../symbols/types.ts";

/** Where the caret was when the suggestion box opened, as far as that decides what comes of it. */
export interface CursorInsertionState {
  readonly placeKind: PlaceKind;
  readonly isInsideDiagram: boolean;
  readonly insideZSpec: boolean;
  readonly insidePlotFunction: boolean;
  /** In no formula that stands in a text. */
  readonly isDisplayed: boolean;
  /** The text of the line up to the caret, when nothing is selected. */
  readonly before: string;
  /** The line goes on behind the caret. */
  readonly goesOn: boolean;
  readonly isInSelection: boolean;
}

/** The open suggestion box, in the editor's state. */
export interface AutoCompleteInfo {
  readonly cursorInsertionState: CursorInsertionState;
  readonly autoCompleteLeftTop: ZoomPos;
  /** Commands that the next sign completes at once, such as "\\" where that ends a row. */
  readonly ends: readonly SymbolInfo[];
  /** As in "\\server", which is text with both. */
  readonly isBehindBackslash: boolean;
}

export interface TabItem<Key extends string = string> {
  readonly key: Key;
  readonly value: string;
}
