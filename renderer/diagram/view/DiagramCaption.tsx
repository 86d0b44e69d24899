/*
 * Frames a diagram with its caption, or offers a button that adds one when there is none. It keeps
 * no state: a change is made as a new block for onChange, along with a route for the caret when
 * the caption comes or goes. A press on the prefix changes the selection and leaves the block
 * alone.
 */
import type { MouseEvent, ReactNode } from "react";
import { AddCaption, captionStart, createCaption } from "../../doc-composites/AddCaption.tsx";
import { CaptionFrame } from "../../doc-composites/CaptionFrame.tsx";
import type { CaptionInfo } from "../../doc-composites/captionRecords.ts";
import type { MathTypeFuncs } from "../../editor-view/types.ts";
import type { CursorRoute } from "../../model/types.ts";
import type { DiagramBlock } from "../types.ts";

interface DiagramCaptionProps {
  readonly block: DiagramBlock;
  readonly selected: CursorRoute | undefined;
  readonly editor: MathTypeFuncs;
  /** The caret moves along when a route is given. */
  readonly onChange: (block: DiagramBlock, selected?: Partial<CursorRoute>) => void;
  readonly onSelect: (route: Partial<CursorRoute>) => void;
  readonly children: ReactNode;
}

/** The caption of a diagram, or the button that adds one. */
export function DiagramCaption(props: DiagramCaptionProps): ReactNode {
  const { block, children, editor, onChange, onSelect, selected } = props;
  // What remains in others is the elements without the caption, which is the block's content after
  // the caption is deleted.
  const { caption, ...others } = block.elements;
  if (!caption) {
    // The button needs the diagram selected with nothing inside it selected, and the right to
    // edit. Otherwise the result is falsy and React draws nothing.
    const isShown = selected?.controlled && !selected.controlSelectedInfo && editor.allowEdit();
    return (
      isShown && (
        <AddCaption
          editor={editor}
          onAdd={() =>
            onChange(
              { ...block, elements: { ...block.elements, caption: createCaption() } },
              captionStart,
            )
          }
        />
      )
    );
  }
  const { name, textStyle } = editor.getCaptionInfo("diagram");
  // The browser must not place its own caret, and handlers further out must not see the press, or
  // they could select something else than the start of the caption.
  const selectStart = (event: MouseEvent) => {
    event.preventDefault();
    event.stopPropagation();
    onSelect(captionStart);
  };
  // Deleting the caption selects the diagram as a whole, because the caret has no caption left to
  // stand in.
  return (
    <CaptionFrame
      cType="diagram"
      blockId={block.id}
      capPos={block.capPos ?? "below"}
      captionPrefix={name}
      psTextStyle={textStyle}
      captionInfo={block.cpi as CaptionInfo | undefined}
      textAlignFirstLine={caption.lines[0]?.style?.align ?? "left"}
      selected={selected}
      mainStyle={{ width: "100%" }}
      requestPickerSettings={editor.requestColorPickerSettings}
      notifyCaptionNumbering={editor.notifyCaptionNumbering}
      onCaptionPrefixMouseDown={selectStart}
      onDeleteCaption={() => onChange({ ...block, elements: others }, { controlled: true })}
      onEditCaptionPrefix={() => editor.notifyCaptionNumbering("request-prefix-edit", "diagram")}
      onCaptionPosChange={(capPos) => onChange({ ...block, capPos })}
      onCaptionInfoChange={(cpi) => onChange({ ...block, cpi })}
    >
      {children}
    </CaptionFrame>
  );
}
