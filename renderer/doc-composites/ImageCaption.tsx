/*
 * Renders an image's caption in its frame, or a button to add one when the block has none. It
 * keeps no state: each edit builds a changed copy of the block and hands it to onChange, with a
 * route when the caret has to move too. The caption's text comes from the owner through
 * renderCaption.
 */
import type { CSSProperties, MouseEvent, ReactNode } from "react";
import type { MathTypeFuncs } from "../editor-view/types.ts";
import type { CursorRoute } from "../model/types.ts";
import { AddCaption, captionStart, createCaption } from "./AddCaption.tsx";
import { CaptionFrame } from "./CaptionFrame.tsx";
import type { ImageBlock } from "./imageRecords.ts";
import "./images.css";

interface ImageCaptionProps {
  readonly block: ImageBlock;
  /** Nothing while the image shows no controls. */
  readonly selected: CursorRoute | undefined;
  readonly justifyContent: CSSProperties["justifyContent"];
  readonly style?: CSSProperties | undefined;
  readonly editor: MathTypeFuncs;
  /** The caret moves along when a route is given. */
  readonly onChange: (block: ImageBlock, selected?: Partial<CursorRoute>) => void;
  readonly onSelect: (route: Partial<CursorRoute>) => void;
  readonly renderCaption: () => ReactNode;
}

/** The caption of an image, or the button that adds one. */
export function ImageCaption(props: ImageCaptionProps): ReactNode {
  const { block, editor, onChange, onSelect, selected } = props;
  // The other elements are set apart so that deleting the caption can write the block back with
  // everything but the caption.
  const { caption, ...otherElements } = block.elements;
  if (!caption) {
    // The button needs both a selected image and an editor that allows edits; otherwise a hidden
    // element takes its place.
    if (!selected || !editor.allowEdit()) return <div hidden />;
    return (
      <AddCaption
        editor={editor}
        onAdd={() => onChange({ ...block, elements: { caption: createCaption() } }, captionStart)}
      />
    );
  }
  const { name, textStyle } = editor.getCaptionInfo("image");
  // A press on the prefix puts the caret at the start of the caption. The browser's own handling
  // is prevented and the event goes no further up, so handlers of the elements around it can't
  // select something else.
  const selectStart = (event: MouseEvent) => {
    event.preventDefault();
    event.stopPropagation();
    onSelect(captionStart);
  };
  return (
    <CaptionFrame
      cType="image"
      blockId={block.id}
      capPos={block.capPos ?? "below"}
      captionPrefix={name}
      psTextStyle={textStyle}
      captionInfo={block.cpi}
      textAlignFirstLine={caption.lines[0]?.style?.align ?? "left"}
      selected={selected}
      mainStyle={{ justifyContent: props.justifyContent, ...props.style }}
      requestPickerSettings={editor.requestColorPickerSettings}
      notifyCaptionNumbering={editor.notifyCaptionNumbering}
      onCaptionPrefixMouseDown={selectStart}
      onDeleteCaption={() => onChange({ ...block, elements: otherElements }, { controlled: true })}
      onEditCaptionPrefix={() => editor.notifyCaptionNumbering("request-prefix-edit", "image")}
      onCaptionPosChange={(capPos) => onChange({ ...block, capPos })}
      onCaptionInfoChange={(cpi) => onChange({ ...block, cpi })}
    >
      {props.renderCaption()}
    </CaptionFrame>
  );
}
