/*
 * Shows a block's caption in its frame, or, where there is none, a button to add it if the block
 * shows its controls and editing is allowed. It keeps no state: each action builds a changed copy
 * of the block and passes it to onChange. Adding a caption and deleting it also pass a route for
 * the caret, while a new position or prefix leaves the caret alone.
 */
import type { CSSProperties, MouseEvent, ReactNode } from "react";
import type { MathTypeFuncs } from "../../editor-view/types.ts";
import type { CaptionedBlock, CaptionKind } from "../../model/records/captionRecords.ts";
import type { CursorRoute } from "../../model/records/types.ts";
import { AddCaption, captionStart, createCaption } from "./AddCaption.tsx";
import { CaptionFrame } from "./CaptionFrame.tsx";
import "../images/images.css";

interface BlockCaptionProps<Block extends CaptionedBlock> {
  readonly kind: CaptionKind;
  readonly block: Block;
  readonly selected: CursorRoute | undefined;
  /** The block shows its controls. */
  readonly canAdd: boolean;
  readonly style: CSSProperties;
  readonly editor: MathTypeFuncs;
  /** The caret moves along when a route is given. */
  readonly onChange: (block: Block, selected?: Partial<CursorRoute>) => void;
  readonly onSelect: (route: Partial<CursorRoute>) => void;
  readonly renderText: () => ReactNode;
}

/** The caption of an image or a diagram, or the button that adds one. */
export function BlockCaption<Block extends CaptionedBlock>(
  props: BlockCaptionProps<Block>,
): ReactNode {
  const { block, canAdd, editor, kind, onChange, onSelect } = props;
  // Deleting a caption stores otherElements, so the key itself goes and isn't left with an
  // undefined value.
  const { caption, ...otherElements } = block.elements;
  if (!caption) {
    // A function, so that an empty caption is made when the button is pressed and not at each
    // render.
    const elements = () => ({ ...otherElements, caption: createCaption() });
    return canAdd && editor.allowEdit() ? (
      <AddCaption
        editor={editor}
        onAdd={() => onChange({ ...block, elements: elements() }, captionStart)}
      />
    ) : null;
  }
  // A press on the word or number puts the caret at the start of the text. The browser must not
  // set a selection of its own there, and the handlers further up must not see the press, or they
  // could move the caret elsewhere.
  const selectStart = (event: MouseEvent) => {
    event.preventDefault();
    event.stopPropagation();
    onSelect(captionStart);
  };
  return (
    <CaptionFrame
      cType={kind}
      blockId={block.id}
      capPos={block.capPos ?? "below"}
      captionInfo={block.cpi}
      firstLine={caption.lines[0]}
      selected={props.selected}
      mainStyle={props.style}
      editor={editor}
      onCaptionPrefixMouseDown={selectStart}
      onDeleteCaption={() => onChange({ ...block, elements: otherElements }, { controlled: true })}
      onCaptionPosChange={(capPos) => onChange({ ...block, capPos })}
      onCaptionInfoChange={(cpi) => onChange({ ...block, cpi })}
    >
      {props.renderText()}
    </CaptionFrame>
  );
}
