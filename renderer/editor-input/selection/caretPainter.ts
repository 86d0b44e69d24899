// The box of a drawn caret. Its height is the font size where it stands.
import type { AttachedCaret, FullCursorInformation } from "../../editor-view/caret/caretTypes.ts";
import { editAreaDom } from "../../editor-view/editAreaDom.ts";
import type { CursorContext, FixedContextHandler } from "../../editor-view/types.ts";
import { colorUtils } from "../../model/styles/colorUtils.ts";

export interface CaretFlags {
  readonly insideDiagram: boolean;
  readonly isTextModeSelected: boolean;
  readonly isCursorControlled: boolean;
  readonly insideCodeSection: boolean;
  readonly insideCodeSectionDarkTheme: boolean;
  readonly cursorContext: CursorContext;
}

/** The caret's box in the editor's own pixels. */
export interface DrawnCaret {
  readonly left: number;
  readonly top: number;
  readonly cursorHeight: number;
}

export interface CaretStyle {
  readonly height: number;
  readonly transform: string;
  readonly borderColor: string;
}

type PaintFlags = Pick<
  CaretFlags,
  "isTextModeSelected" | "insideCodeSection" | "insideCodeSectionDarkTheme"
>;

export const caretPainter = {
  draw(info: FullCursorInformation, flags: PaintFlags, context?: FixedContextHandler) {
    const borderColor = getColor(info, flags, context);
    const box = getBox(info, flags.isTextModeSelected);
    const subBox = info.subSCursor && getBox(info.subSCursor, flags.isTextModeSelected);
    return {
      cursorStyle: toStyle(box, borderColor),
      drawnPosition: box,
      subCursorStyle: subBox && toStyle(subBox, borderColor),
    };
  },

  /** The caret of another person. */
  drawRemote(info: AttachedCaret, { color }: { readonly color: string }) {
    const height = editAreaDom.getComputedFontSize(info.attachGeoPosElement);
    return {
      height,
      left: info.relativeGeoPosition.left - 1,
      top: caretPainter.calculateTop(info, height, true),
      borderColor: color,
    };
  },

  /** The shares of the font size are those of a letter's box around its baseline. */
  calculateTop(
    { positionType, relativeGeoPosition }: Omit<AttachedCaret, "attachGeoPosElement">,
    fontSize: number,
    isTextMode: boolean,
  ): number {
    const { top } = relativeGeoPosition;
    const drop = isTextMode ? 0 : fontSize / 15;
    if (positionType === "middle") return top - fontSize / 2 + drop;
    if (positionType === "bottom") return top - (fontSize - fontSize / 15) + drop;
    return (positionType === "baseline" ? top - fontSize / 1.1 : top) + drop;
  },
};

function getColor(
  { attachGeoPosElement: element }: AttachedCaret,
  flags: PaintFlags,
  context: FixedContextHandler | undefined,
): string {
  if (flags.insideCodeSection) {
    // It may have its theme from the page.
    const isDark = flags.insideCodeSectionDarkTheme || element.closest(".theme-tomorrow-night");
    return isDark ? "#e0e0e0" : "black";
  }
  if (!flags.isTextModeSelected) return context?.getMathCursorColor() ?? "";
  // Also in a dark document
  if (element.closest(colorUtils.lightGroundSelector)) return "black";
  return context?.getTextCursorColor() ?? "black";
}

function getBox(caret: AttachedCaret, isTextMode: boolean): DrawnCaret {
  const element = caret.attachGeoPosElement;
  const fontSize = editAreaDom.getComputedFontSize(element);
  // The letters of a script in text are small, but its line is as high as the text around it.
  const growth = editAreaDom.isSubSuperScript(element) ? 1.45 : 1;
  return {
    left: caret.relativeGeoPosition.left,
    top: caretPainter.calculateTop(caret, fontSize, isTextMode),
    cursorHeight: fontSize * growth,
  };
}

/** The drawn border is two pixels wide, around the caret's place. */
function toStyle({ left, top, cursorHeight }: DrawnCaret, borderColor: string): CaretStyle {
  return { height: cursorHeight, transform: `translate(${left - 1}px, ${top}px)`, borderColor };
}
