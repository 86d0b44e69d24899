/*
 * Draws an image block and carries what happens in it to the editor. The picture and the caption
 * each hand back a changed block or a new selection, which goes out through onDataChanged and
 * onSelectedChanged. Nothing is kept here, so a change shows once the owner passes the new block
 * in as props. The command in data.text decides the form, and the class name, the caption's style
 * and its selection follow from it.
 */
import type { MouseEvent, ReactNode } from "react";
import { CompositeBlockView } from "../../editor-view/CompositeBlockView.tsx";
import { editAreaDom } from "../../editor-view/editAreaDom.ts";
import { EditArea } from "../../editor-view/lines/EditArea.tsx";
import type { CursorRoute } from "../../model/records/types.ts";
import { batchedUpdates } from "../../ui/dom/batchedUpdates.ts";
import { classNames } from "../../ui/dom/classNames.ts";
import { CursorEventInfoBuilder } from "../../ui/dom/cursorEventInfo.ts";
import { pointerEvents } from "../../ui/dom/pointerEvents.ts";
import { BlockCaption } from "../captions/BlockCaption.tsx";
import type { ImageBlock } from "./imageRecords.ts";
import "./images.css";
import { ImageViewer } from "./ImageViewer.tsx";

/**
 * Puts the caption at the same side as the picture. A block without align counts as "left", which
 * gives "flex-start".
 */
const justifyContent = { left: "flex-start", center: "center", right: "flex-end" };

/**
 * A picture with its caption above or below, on a line of its own or in the text. One view draws
 * both forms, so that a picture stays loaded when it goes from one to the other.
 */
export class ImageContainer extends CompositeBlockView<ImageBlock> {
  override isInlineMode = (): boolean => false;

  /**
   * The command is the one mark of the form, and switchForm changes the form by writing this same
   * field.
   */
  private isInText = (): boolean => this.props.data.text === "\\inline-image";

  protected override getClassName = (): string | undefined =>
    classNames("image-container", this.isInText() && "inline", "no-cursor-selected no-editor");

  /**
   * The viewer keeps the key "image-view" between two places for the caption, so it stays mounted
   * when the caption changes sides. After a fit the block is scrolled into view only if it is
   * selected, so a picture that loads elsewhere doesn't move the reader.
   */
  protected override renderComponent(): ReactNode {
    const { data } = this.props;
    const isInText = this.isInText();
    const isAbove = data.capPos === "above";
    // Spread before the viewer's own info, which therefore adds to it or wins: { undo: "none" }
    // goes out with focusAcquired and preventScroll beside it.
    const changeInfo = { focusAcquired: true, preventScroll: true };
    return (
      <>
        {isAbove && this.renderCaption("cap-above")}
        <ImageViewer
          key="image-view"
          data={data}
          inline={isInText}
          isSelected={this.isSelectModeOnly()}
          editor={this.getMtFuncs()}
          onSelected={this.select}
          onDataChanged={(block, info) =>
            this.props.onDataChanged(block, { ...changeInfo, ...info })
          }
          onFitted={() => this.isSelectModeOnly() && this.comeIntoView()}
          onSwitchInlineContainer={this.switchForm}
        />
        {!isAbove && this.renderCaption("cap-below")}
      </>
    );
  }

  private readonly select = (event: MouseEvent): void => {
    if (this.getMtFuncs().isReadOnly()) return;
    // A press with another button on a highlight leaves the selection as it is.
    if (!pointerEvents.isLeftButton(event) && editAreaDom.isOnHighlight(event)) return;
    const info = CursorEventInfoBuilder.getBuilder(pointerEvents.getCustomEventInfo(event));
    // The mark goes on the event before the selection is reported, and is built on the info the
    // event already carries.
    pointerEvents.setCustomInfo(event, info.withHandledCursorSelected().build());
    this.props.onSelectedChanged({ controlled: true });
  };

  /**
   * Only the command changes. Size, border, caption and align are copied, so a centered picture
   * that goes into the text and back is centered again.
   */
  private readonly switchForm = (): void => {
    const text = this.isInText() ? "\\image-container" : "\\inline-image";
    this.props.onDataChanged({ ...this.props.data, text });
  };

  /**
   * The key also tells the side. A caption that moves from above to below gets another key and is
   * mounted anew.
   */
  private renderCaption(key: string): ReactNode {
    const { data, onDataChanged, onSelectedChanged } = this.props;
    const isInText = this.isInText();
    const route = this.getCaptionRoute();
    return (
      <BlockCaption
        key={key}
        kind="image"
        block={data}
        selected={route}
        canAdd={route !== undefined}
        style={
          isInText
            ? {
                justifyContent: "center",
                float: key === "cap-below" ? "left" : undefined,
                width: "100%",
              }
            : { justifyContent: justifyContent[data.align ?? "left"] }
        }
        editor={this.getMtFuncs()}
        onSelect={onSelectedChanged}
        onChange={(block, selected) =>
          batchedUpdates.in(() => {
            // The block goes first, because the selection may point into a caption that only the
            // new block has.
            onDataChanged(block);
            if (selected) onSelectedChanged(selected);
          })
        }
        renderText={() => (
          <EditArea
            {...this.buildMetaDataFromName("caption")}
            className="image-caption"
            style={{ minWidth: 50, display: "inline" }}
            isTextMode
            showBorder={false}
            showBorderOnSelected={false}
          />
        )}
      />
    );
  }

  /** The caret beside a picture in the text is that of the text. */
  private getCaptionRoute(): CursorRoute | undefined {
    // With the caret beside an in-text picture all three tests fail, so the route is undefined and
    // canAdd is false.
    const isOwn = !this.isInText() || this.isSelectModeOnly() || this.isChildSelected();
    return isOwn ? this.props.selected : undefined;
  }
}
