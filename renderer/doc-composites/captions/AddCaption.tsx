/*
 * Supplies what a block needs to get its first caption: the button, the empty centred text and the
 * route that puts the caret into it. The button only reports the press; its owner stores the
 * caption and moves the caret.
 */
import type { ReactNode } from "react";
import { reverseZoomStyles } from "../../editor-view/reverseZoomStyles.ts";
import type { MathTypeFuncs } from "../../editor-view/types.ts";
import { modelFactory } from "../../model/records/modelFactory.ts";
import type { CursorRoute } from "../../model/records/types.ts";
import { pressOrKey } from "../../ui/controls/pressOrKey.ts";
import "../images/images.css";

/** The caret's place in a caption that was added or entered. */
export const captionStart: Partial<CursorRoute> = {
  key: "caption",
  selected: { lineIndex: 0, charIndex: 0 },
};

/** An empty one, centred. */
export function createCaption() {
  // The alignment belongs to a line, not to the editor, so the first line is copied with it. An
  // editor without lines comes back as it is, not centred.
  const [line, ...others] = modelFactory.createEmptyEditor().lines;
  const editor = modelFactory.createEmptyEditor();
  return line
    ? { ...editor, lines: [{ ...line, style: { align: "center" as const } }, ...others] }
    : editor;
}

interface AddCaptionProps {
  readonly editor: MathTypeFuncs;
  readonly onAdd: () => void;
}

/** The button that adds a caption to the selected block. */
export function AddCaption({ editor, onAdd }: AddCaptionProps): ReactNode {
  const style = reverseZoomStyles.applyReverseZoomStyle(
    { transform: "translateX(-50%)" },
    editor.getDocZoomContainer(),
    "center",
  );
  return (
    <button
      type="button"
      className="add-caption no-print"
      style={style}
      {...pressOrKey(false, onAdd)}
    >
      Add Caption
    </button>
  );
}
