import type { ZoomPos } from "../editor-view/types.ts";
import type { PlaceKind } from "../model/records/placeRules.ts";

/** Where the caret was when the suggestion box opened, as far as it decides what can be inserted. */
export interface CursorInsertionState {
  readonly placeKind: PlaceKind;
  readonly isInsideDiagram: boolean;
  readonly insideZSpec: boolean;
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
