import type { CaretMove, ZoomPos } from "../types.ts";

/** One drawn caret place; the attached element's font size sets the caret's height. */
export interface AttachedCaret {
  readonly relativeGeoPosition: ZoomPos;
  readonly attachGeoPosElement: HTMLElement;
  /** What the position's top marks: "middle", "baseline", "bottom", or the caret's top. */
  readonly positionType: string;
}

/** Where the caret of an editor stands, kept after each change. */
export interface FullCursorInformation extends AttachedCaret {
  readonly lineIndex: number;
  readonly charIndex: number;
  readonly editor: HTMLElement;
  readonly line: HTMLElement;
  readonly isTextMode: boolean;
  /** The other place of the same position, at a wrap or a change of direction. */
  readonly subSCursor?: AttachedCaret | undefined;
  readonly maxRelativeXAxisPosition: ZoomPos;
  readonly mathTypeElement: HTMLElement | null;
  readonly direction?: CaretMove | undefined;
}
