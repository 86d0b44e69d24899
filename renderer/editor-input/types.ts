// Records that the parts of the input side share.
import type { ChangeInfo, DocZoomContainer } from "../editor-view/types.ts";
import type { CursorRoute } from "../model/records/types.ts";

/** What to highlight, and where. */
export type SelectionHighlightInfo = {
  /** The root area of the editor. */
  readonly rootEditor: HTMLElement;
  readonly selected: CursorRoute;
  /** The `math-type` element, at whose corner the highlight is drawn. */
  readonly elementToCalculate: HTMLElement;
  readonly dzContainer: DocZoomContainer;
} & (
  | { readonly type: "text-selection"; readonly extendSelected: CursorRoute }
  | { readonly type: "list-type-selection"; readonly leafSelected: CursorRoute }
);

interface Place {
  readonly lineIndex: number;
  readonly charIndex: number;
}

/** A match, up to and including the character at `to`; `key` is the element that holds it. */
interface FindMatch {
  readonly key?: string | undefined;
  readonly from: Place;
  readonly to: Place;
  /** It ends with the subscript of a block whose superscript isn't part of it: R₁ in R₁². */
  readonly exceptPower?: boolean | undefined;
}

/** A composite that holds matches. */
interface FindComposite extends Place {
  readonly key?: string | undefined;
  readonly children: readonly FindEntry[];
}

export type FindEntry = FindMatch | FindComposite;

/** A match as routes: from its first character to just behind its last. */
export interface MatchRange {
  readonly from: CursorRoute;
  readonly to: CursorRoute;
  readonly exceptPower?: boolean | undefined;
}

/** Names one match of a search. */
export interface FindPosition {
  readonly resultIndex: number;
  readonly nestedPosition?: FindPosition | undefined;
}

/** A rendered table. Selected cells can be named; otherwise it takes that of the caret. A removal that
 * would leave nothing asks to remove the whole table. */
export interface RowColumnView {
  insertRowAbove?(info?: ChangeInfo, keys?: readonly string[]): void;
  insertRowBelow?(movesCaret: boolean, info?: ChangeInfo, keys?: readonly string[]): void;
  insertColumnOnLeft?(info?: ChangeInfo, keys?: readonly string[]): void;
  insertColumnOnRight?(movesCaret: boolean, info?: ChangeInfo, keys?: readonly string[]): void;
  removeCurrentRow?(keys?: readonly string[]): { readonly removeSelf?: boolean } | undefined;
  removeCurrentColumn?(keys?: readonly string[]): { readonly removeSelf?: boolean } | undefined;
}
