/*
 * Shows a picture or a placeholder, follows its loading and upload, and offers resizing and
 * settings when it is selected. A file from the slot or the hidden input goes through upload(),
 * which puts the resulting url into a new block. The new url comes back as props and starts
 * loading, and the load event then fits the block to the picture's proportions. That fit is a
 * change of the block too, and onFitted waits until it has been drawn.
 */
import {
  type ChangeEvent,
  Component,
  type CSSProperties,
  createRef,
  type MouseEvent,
  type ReactNode,
} from "react";
import { imageLibraryCache } from "../../editor-input/images/imageLibraryCache.ts";
import { imageUploadSlot } from "../../editor-input/images/imageUploadSlot.ts";
import { reverseZoomStyles } from "../../editor-view/reverseZoomStyles.ts";
import { SettingsBulb } from "../../editor-view/SettingsBulb.tsx";
import type { ChangeInfo, MathTypeFuncs } from "../../editor-view/types.ts";
import { appEnvironment } from "../../model/environment/appEnvironment.ts";
import { asyncUtils, CancellationToken } from "../../model/environment/asyncUtils.ts";
import { colorUtils } from "../../model/styles/colorUtils.ts";
import { imageUploader } from "../../services/imageUploader.ts";
import { imageUrlResolver } from "../../services/imageUrlResolver.ts";
import { uploadService } from "../../services/uploadService.ts";
import { Icon } from "../../ui/icons/icons.tsx";
import { BlockActions } from "../BlockActions.tsx";
import { GhostViewer } from "./GhostViewer.tsx";
import "../elements.ts";
import { ImagePreviewDialog } from "../../ui/dialogs/ImagePreviewDialog.tsx";
import { ImageSettingsPanel } from "./ImageSettingsPanel.tsx";
import type { ImageBlock, ImageBorder, ImageSize } from "./imageRecords.ts";
import { imageSizes } from "./imageSizes.ts";
import "./images.css";
import { LoadingOverlay } from "../../ui/controls/LoadingOverlay.tsx";
import { ProgressIndicator } from "../../ui/controls/ProgressIndicator.tsx";

interface ImageViewerProps {
  readonly data: ImageBlock;
  /** The block itself is selected. */
  readonly isSelected: boolean;
  readonly inline: boolean;
  readonly editor: MathTypeFuncs;
  readonly onSelected: (event: MouseEvent) => void;
  /**
   * The info says how undo treats the change; without it the change is an ordinary one.
   */
  readonly onDataChanged: (block: ImageBlock, info?: ChangeInfo) => void;
  /** The block has taken the proportions of its picture. */
  readonly onFitted: () => void;
  readonly onSwitchInlineContainer: () => void;
}

/**
 * Loading and uploading can be on together. While uploaded has a value, the ring with the
 * percentage takes the place of the loading overlay.
 */
interface ImageViewerState {
  readonly isLoading: boolean;
  readonly fullscreen: boolean;
  /** The fraction that the online host has of the file. */
  readonly uploaded?: number | undefined;
}

/** Of a block that has none. */
const fallbackSize: ImageSize = { width: 300, height: 300 };

/**
 * The picture of an image block with what sizes and frames it. It changes nothing itself: each edit
 * is a new block for its owner. A pasted or dropped file that waits for its picture goes to the
 * first viewer that mounts, which has the host store it.
 */
export class ImageViewer extends Component<ImageViewerProps, ImageViewerState> {
  /**
   * A waiting file counts as loading from the first render, before componentDidMount takes it.
   * getAddress has to stay a method: an arrow field declared further down would not exist yet
   * here.
   */
  override state: ImageViewerState = {
    isLoading: Boolean(this.getAddress() || imageUploadSlot.requestFileUpload),
    fullscreen: false,
  };
  /** The picture has loaded, and the block is about to be drawn in its proportions. */
  private isFitting = false;
  /**
   * Empty while the placeholder is shown, which getNaturalSize allows for.
   */
  private readonly picture = createRef<HTMLImageElement>();
  private readonly fileInput = createRef<HTMLInputElement>();
  /**
   * Filled only while the settings are drawn, so closing through it must allow for null.
   */
  private readonly bulb = createRef<SettingsBulb>();
  /**
   * An upload can end after the viewer is gone. This flag then keeps its result from changing the
   * block or the state.
   */
  private isMounted = false;
  /**
   * One token for the life of the viewer. Only the upload to the library is given it.
   */
  private readonly uploading = new CancellationToken();

  override componentDidMount(): void {
    this.isMounted = true;
    const file = imageUploadSlot.requestFileUpload;
    if (!file) return;
    // Emptied before the upload starts, so that another viewer that mounts meanwhile doesn't store
    // the same file again.
    imageUploadSlot.requestFileUpload = undefined;
    // The image was inserted for it, and is nothing to undo without it.
    this.upload(file, { undo: "taken-back" });
  }

  override componentDidUpdate(previous: ImageViewerProps): void {
    // A new url means another load event is to come, so the overlay returns until then. A url that
    // was cleared has nothing to wait for.
    if (previous.data.url !== this.props.data.url) {
      this.setState({ isLoading: Boolean(this.getAddress()) });
    }
    // The sizes are compared as objects, which works because fitBlock makes a new one for each
    // change. At this point the new size is in the page, so the owner can scroll to the block at
    // its real height.
    if (this.isFitting && previous.data.imageSize !== this.props.data.imageSize) {
      this.isFitting = false;
      this.props.onFitted();
    }
  }

  override componentWillUnmount(): void {
    this.isMounted = false;
    this.uploading.cancel();
  }

  /**
   * Closing the file dialog without a choice gives no file and changes nothing. Only the first
   * file is used.
   */
  private readonly takeFile = ({ target }: ChangeEvent<HTMLInputElement>): void => {
    const [file] = target.files ?? [];
    if (!file) return;
    this.setState({ isLoading: true });
    this.upload(file);
  };

  /**
   * Stores the file through the service or in the library, whichever the environment names, and
   * gives the block its url. Loading is not ended on success: the new url starts it again, and the
   * picture's load or error event ends it.
   */
  private async upload(file: File, info?: ChangeInfo): Promise<void> {
    try {
      const url = appEnvironment.isUploadHandleByService()
        ? await uploadService.requestFileUploadFromService(undefined, file)
        : await this.uploadToLibrary(file);
      // The block is read after the wait, so edits made during the upload are kept.
      if (this.isMounted) this.props.onDataChanged({ ...this.props.data, url }, info);
    } catch (error) {
      // An abort, such as the one at unmount, is no failure to report.
      if (asyncUtils.isAbortError(error)) return;
      console.warn("The image was not stored", error);
      this.props.editor.showMessage(uploadService.describeFailure(error), "error");
      if (this.isMounted) this.setState({ isLoading: false });
    }
  }

  /**
   * Uploads to the library with progress and returns the address of the stored file.
   */
  private async uploadToLibrary(file: File): Promise<string> {
    const showProgress = (uploaded: number) => this.setState({ uploaded });
    // Shows the ring at 0% at once, before the first report arrives.
    showProgress(0);
    try {
      const { folderName, key } = await imageUploader.uploadImage(
        file,
        showProgress,
        this.uploading,
      );
      // Reached only after a successful upload, so a failed one leaves the cached info in place.
      imageLibraryCache.lastImagesInfo = undefined;
      return imageUrlResolver.getComponentUrl(key, folderName);
    } finally {
      // Runs on success and on failure. On success the ring is taken away before upload() passes
      // on the url.
      if (this.isMounted) this.setState({ uploaded: undefined });
    }
  }

  private getAddress(): string | undefined {
    return imageUrlResolver.getComponentUrlToRawUrl(this.props.data.url);
  }

  // Sizes

  private getShownSize = (): ImageSize => this.props.data.imageSize ?? fallbackSize;

  /**
   * An image that hasn't loaded, or couldn't, reports 0 for both sides. The shown size then stands
   * in, so that a fit keeps the present proportions instead of dividing by zero.
   */
  private readonly getNaturalSize = (): ImageSize => {
    const { naturalHeight: height = 0, naturalWidth: width = 0 } = this.picture.current ?? {};
    return width && height ? { width, height } : this.getShownSize();
  };

  /**
   * Serves the error event as well, so a picture that can't be loaded doesn't leave the overlay
   * on.
   */
  private readonly endLoading = (): void => this.setState({ isLoading: false });

  /**
   * A new block is shown at 300 by 300 until its picture loads. If that is 400 by 100, the width
   * leads and the block becomes 300 by 75. When editing isn't allowed the block keeps its size.
   */
  private readonly handleLoad = (): void => {
    this.endLoading();
    if (!this.props.editor.allowEdit()) return;
    // Nobody asked for it: undo takes the picture back, and not its proportions.
    this.isFitting = this.resize(this.getShownSize(), { undo: "none" });
  };

  /**
   * Returns whether a change was sent out, which handleLoad needs to know if a redraw will follow.
   * A block without a scaleOption counts as changed even at the right size, because fitBlock
   * writes "width" into it.
   */
  private readonly resize = (size: ImageSize, info?: ChangeInfo): boolean => {
    const { data, onDataChanged } = this.props;
    const option = imageSizes.getOption(data);
    const block = imageSizes.fitBlock(data, size, option, this.getNaturalSize());
    // Relies on fitBlock returning the very same object when nothing changes.
    if (block === data) return false;
    onDataChanged(block, info);
    return true;
  };

  // Rendering

  override render(): ReactNode {
    const { data, inline, isSelected, onSelected } = this.props;
    // uploaded is compared with undefined further down, not tested for truth, so that 0 still
    // draws the ring.
    const { fullscreen, isLoading, uploaded } = this.state;
    // Only the width is set in pixels; the height comes from the ratio, such as 4 for 300 by 75.
    // The box thus has its size before the picture arrives.
    const { height, width } = this.getShownSize();
    const address = this.getAddress();
    return (
      <image-viewer className={inline ? "inline" : undefined} onMouseDown={this.handlePress}>
        <image-container className={data.align}>
          <div className="image-content" style={{ width, aspectRatio: width / height }}>
            {address ? (
              <img
                ref={this.picture}
                src={address}
                title={data.accessibility?.title || undefined}
                alt={data.accessibility?.description ?? ""}
                draggable={false}
                style={{ border: getCssBorder(data.border), borderRadius: data.cornerRadius ?? 0 }}
                onLoad={this.handleLoad}
                onError={this.endLoading}
                onMouseDown={onSelected}
              />
            ) : (
              <div className="image-missing" title={data.latex} onMouseDown={onSelected}>
                <Icon name="image" size={32} />
                {data.latex && <code>{data.latex}</code>}
              </div>
            )}
            {isLoading && uploaded === undefined && <LoadingOverlay onMouseDown={onSelected} />}
            {uploaded !== undefined && (
              <ProgressIndicator
                shape="circle"
                strokeWidth={10}
                progress={uploaded}
                text={`${Math.round(uploaded * 100)}%`}
                style={progressPlace}
              />
            )}
            {isSelected && this.renderGhost()}
            {isSelected && this.props.editor.allowEdit() && this.renderSettings(address)}
          </div>
          {fullscreen && address && (
            <ImagePreviewDialog
              fullUrl={address}
              imageName=""
              onClose={() => this.setState({ fullscreen: false })}
            />
          )}
        </image-container>
      </image-viewer>
    );
  }

  /** A press beside the open settings closes them. */
  private readonly handlePress = (): void => this.bulb.current?.closeChildren();

  /**
   * The size under the pointer and the final one pass through the same fit, so the block ends up
   * as the ghost showed it. Without the right to edit, the ghost only marks the selection.
   */
  private renderGhost(): ReactNode {
    const { data, editor } = this.props;
    const scaleOption = imageSizes.getOption(data);
    return (
      <GhostViewer
        scaleOption={scaleOption}
        selectOnly={!editor.allowEdit()}
        requestZoom={editor.getDocZoomContainer}
        keepProportions={(size) => imageSizes.fit(size, scaleOption, this.getNaturalSize())}
        onResized={this.resize}
      />
    );
  }

  /**
   * Each action is spread from a list of one or none. Full screen needs an address, and choosing a
   * file is offered only for a LaTeX picture without one.
   */
  private renderSettings(address: string | undefined): ReactNode {
    const { data, editor, inline, onDataChanged, onSwitchInlineContainer } = this.props;
    const zoom = editor.getDocZoomContainer();
    return (
      <div
        className="image-settings-bar no-print"
        style={reverseZoomStyles.applyReverseZoomStyle(undefined, zoom, "left bottom")}
      >
        <SettingsBulb ref={this.bulb} keepOpenKey={data.id} keepOpenTimeDuration={300}>
          <ImageSettingsPanel
            data={data}
            inline={inline}
            shownSize={this.getShownSize()}
            getNaturalSize={this.getNaturalSize}
            editor={editor}
            onDataChanged={onDataChanged}
            onSwitchInlineContainer={onSwitchInlineContainer}
          />
        </SettingsBulb>
        <BlockActions
          actions={[
            ...(address
              ? [
                  {
                    icon: "full-view" as const,
                    title: "Full screen",
                    onPress: () => this.setState({ fullscreen: true }),
                  },
                ]
              : []),
            // A picture that came in with LaTeX, without its file
            ...(data.latex && !address
              ? [
                  {
                    icon: "image" as const,
                    title: "Choose Image",
                    // Opens the browser's file dialog through the hidden input, whose change event
                    // leads to takeFile.
                    onPress: () => this.fileInput.current?.click(),
                  },
                ]
              : []),
            ...(appEnvironment.allowToChangeImage()
              ? [
                  {
                    icon: "edit" as const,
                    title: "Change Image",
                    // The url may come much later, so the block is read from the props at that
                    // moment and not from the data of this render.
                    onPress: () =>
                      editor.requestImageSelection(data.url, (url) =>
                        this.props.onDataChanged({ ...this.props.data, url }),
                      ),
                  },
                ]
              : []),
          ]}
        />
        <input ref={this.fileInput} type="file" accept="image/*" hidden onChange={this.takeFile} />
      </div>
    );
  }
}

/**
 * Half of the 50 pixels is taken off at the top and left, which centers the ring.
 */
const progressPlace: CSSProperties = {
  position: "absolute",
  top: "calc(50% - 25px)",
  left: "calc(50% - 25px)",
  width: 50,
  height: 50,
};

/**
 * A thickness of 2 with type "dashed" gives "2px dashed" and the color, black if there is none.
 * Undefined leaves the border out of the style.
 */
function getCssBorder(border: ImageBorder | undefined): string | undefined {
  if (!border || border.type === "none") return undefined;
  return `${border.thickness}px ${border.type} ${colorUtils.getHtmlColor(border.color ?? "#000")}`;
}
