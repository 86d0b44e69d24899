/*
 * Draws an image block as a viewer with its caption, in one form for a line of its own and one for
 * a line of text. The shared base class renders both and turns what happens in them into data and
 * selection changes for the owner. The two subclasses supply what differs: the flag for the form,
 * the details sent with a change, when the caption shows its controls and where it stands.
 * Switching between the forms rewrites the block's command and keeps the rest of its data.
 */
import type { CSSProperties, MouseEvent, ReactNode } from "react";
import { CompositeBlockView } from "../editor-view/CompositeBlockView.tsx";
import { EditArea } from "../editor-view/EditArea.tsx";
import type { ChangeInfo } from "../editor-view/types.ts";
import type { CursorRoute } from "../model/types.ts";
import { batchedUpdates } from "../ui/batchedUpdates.ts";
import { CursorEventInfoBuilder } from "../ui/cursorEventInfo.ts";
import { pointerEvents } from "../ui/pointerEvents.ts";
import { ImageCaption } from "./ImageCaption.tsx";
import type { ImageBlock } from "./imageRecords.ts";
import "./images.css";
import { ImageViewer } from "./ImageViewer.tsx";

/** A picture with its caption above or below. */
abstract class ImageView extends CompositeBlockView<ImageBlock> {
  /**
   * Besides setting the viewer's form, this decides which command switchForm writes.
   */
  protected abstract readonly isInlineImage: boolean;
  protected abstract readonly changeInfo: ChangeInfo;
  /** What the caption shows its controls for. */
  protected abstract getCaptionRoute(): CursorRoute | undefined;
  protected abstract getCaptionPlace(): {
    readonly justifyContent: string;
    readonly style?: CSSProperties | undefined;
  };

  override isInlineMode = (): boolean => false;

  protected override renderComponent(): ReactNode {
    const { data } = this.props;
    // A block without a position counts as below, the same default that ImageCaption uses. The
    // caption has another key on each side, so moving it mounts it anew, while the viewer stays
    // mounted.
    const isAbove = data.capPos === "above";
    return (
      <>
        {isAbove && this.renderCaption("cap-above")}
        <ImageViewer
          key="image-view"
          data={data}
          inline={this.isInlineImage}
          isSelected={this.isSelectModeOnly()}
          editor={this.getMtFuncs()}
          onSelected={this.select}
          onDataChanged={(block) => this.props.onDataChanged(block, this.changeInfo)}
          onSwitchInlineContainer={this.switchForm}
        />
        {!isAbove && this.renderCaption("cap-below")}
      </>
    );
  }

  /**
   * In a read-only editor a press selects nothing. Otherwise the event is first marked as having
   * its cursor selection handled, for handlers that see it later, and then the image itself is
   * reported as selected.
   */
  private readonly select = (event: MouseEvent): void => {
    if (this.getMtFuncs().isReadOnly()) return;
    const info = CursorEventInfoBuilder.getBuilder(pointerEvents.getCustomEventInfo(event));
    pointerEvents.setCustomInfo(event, info.withHandledCursorSelected().build());
    this.props.onSelectedChanged({ controlled: true });
  };

  /**
   * An inline image gets the container's command and a container gets the inline one. The copy
   * keeps the caption, its position and all other data.
   */
  private readonly switchForm = (): void =>
    this.props.onDataChanged(
      {
        ...this.props.data,
        text: this.isInlineImage ? "\\image-container" : "\\inline-image",
      },
      { isOneLineChanged: true },
    );

  private renderCaption(key: string): ReactNode {
    const { data, onDataChanged, onSelectedChanged } = this.props;
    return (
      <ImageCaption
        key={key}
        block={data}
        selected={this.getCaptionRoute()}
        {...this.getCaptionPlace()}
        editor={this.getMtFuncs()}
        onSelect={onSelectedChanged}
        onChange={(block, selected) =>
          batchedUpdates.in(() => {
            // The data goes first, since a route into a new caption has no target until the
            // caption is in the block. The batch joins both changes into one update. Changes
            // without a route, such as a new caption position, leave the selection alone.
            onDataChanged(block);
            if (selected) onSelectedChanged(selected);
          })
        }
        renderCaption={() => (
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
}

/** On a line of its own. */
export class ImageContainer extends ImageView {
  protected override readonly containerClassName = "image-container no-cursor-selected no-editor";
  protected readonly isInlineImage = false;
  protected readonly changeInfo = {
    focusAcquired: true,
    isOneLineChanged: true,
    preventScroll: true,
  };
  /**
   * Unlike the inline form, this passes on any selection it has, so the caret beside the image
   * also brings up the caption's controls.
   */
  protected getCaptionRoute = () => this.props.selected;

  protected getCaptionPlace() {
    const { align } = this.props.data;
    // The alignment is turned into a flexbox value: "right" becomes "flex-end", and a block
    // without one is set to the left.
    const sides = { left: "flex-start", center: "center", right: "flex-end" };
    return { justifyContent: sides[align ?? "left"] };
  }
}

/** In a line of text. */
export class InlineImage extends ImageView {
  protected override readonly containerClassName =
    "image-container inline no-cursor-selected no-editor";
  protected readonly isInlineImage = true;
  /**
   * Unlike the container's, these details don't include isOneLineChanged.
   */
  protected readonly changeInfo = { focusAcquired: true, preventScroll: true };

  /** The caret beside it is that of the text. */
  protected getCaptionRoute = () =>
    this.isSelectModeOnly() || this.isChildSelected() ? this.props.selected : undefined;

  protected getCaptionPlace() {
    const isAbove = this.props.data.capPos === "above";
    // The float is set for a caption below, which includes a block without a position.
    // ImageCaption merges this style into the frame's main style after justifyContent.
    const style: CSSProperties = { float: isAbove ? undefined : "left", width: "100%" };
    return { justifyContent: "center", style };
  }
}
