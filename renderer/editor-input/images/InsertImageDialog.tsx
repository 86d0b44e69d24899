/*
 * Lets the user pick one image, by address or from the online library, and hands its reference to
 * the caller. What is picked lives in one tagged value, from which the open tab, the preview and
 * the reference for Insert are derived at each drawing. Uploads and clicks in the library change
 * that value through the same method, which also remembers it for its tab. The list of images is
 * fetched on mounting unless a cache shared between dialogs has it, and changes to the list go
 * back into that cache.
 */
import { Component, type DragEvent, type ReactNode } from "react";
import type { UploadedImage } from "../../services/imageUploader.ts";
import { imageUrlResolver } from "../../services/imageUrlResolver.ts";
import { type LibraryImage, uploadService } from "../../services/uploadService.ts";
import { FormField, TextInput } from "../../ui/controls/formParts.tsx";
import { ToggleButtonGroup } from "../../ui/controls/ToggleButtonGroup.tsx";
import { ConfirmDialog } from "../../ui/dialogs/ConfirmDialog.tsx";
import { DialogFrame } from "../../ui/dialogs/DialogFrame.tsx";
import { ImagePreviewDialog } from "../../ui/dialogs/ImagePreviewDialog.tsx";
import { modalService } from "../../ui/dialogs/modalService.tsx";
import { ImageLibraryList } from "./ImageLibraryList.tsx";
import { ImageUploadZone } from "./ImageUploadZone.tsx";
import { imageLibraryCache } from "./imageLibraryCache.ts";
import "./insertImageDialog.css";

interface InsertImageDialogProps {
  /** Of the image that is to be changed. */
  readonly url: string | undefined;
  /**
   * Gets the trimmed address, or the reference built from key and folder for a library image.
   */
  readonly onUrlChanged: (reference: string) => void;
  readonly onCancel: () => void;
}

/**
 * An empty list of keys means that nothing is chosen. The folder travels with the keys, so an
 * image from another folder keeps its reference even when the library lists a different one.
 */
type SelectedImage =
  | { readonly type: "from-library"; readonly keys: readonly string[]; readonly folder: string }
  | { readonly type: "from-url"; readonly url: string }
  /** A dropped file, which has to be uploaded first. */
  | { readonly type: "temp"; readonly preview: string };

interface InsertImageDialogState {
  readonly images: readonly LibraryImage[];
  readonly folder: string;
  readonly isLoading: boolean;
  readonly loadingError?: string | undefined;
  readonly selected: SelectedImage;
  readonly isDeleting: boolean;
  readonly isPreviewShown: boolean;
}

/**
 * In bytes; the upload zone compares it with the stored and the chosen files together.
 */
const maxLibrarySize = 500_000_000;
const nothingSelected: SelectedImage = { type: "from-library", keys: [], folder: "" };
/**
 * Taken once for the module: if the component type changed between two drawings, React would mount
 * the dialog anew and lose its state.
 */
const DialogLayer = modalService.getModalDialog();

/**
 * The keys are also types of SelectedImage and keys of lastSelected; the three must agree.
 */
const tabs = [
  { key: "from-url", element: "From Url" },
  { key: "from-library", element: "Upload and use From Library" },
] as const;

/** An image by its address, or one of the user's images on the online host. */
export class InsertImageDialog extends Component<InsertImageDialogProps, InsertImageDialogState> {
  /**
   * Has to stand before lastSelected, whose initial value reads it. With a filled cache the images
   * are there at the first drawing, without a loading phase.
   */
  override state: InsertImageDialogState = {
    images: imageLibraryCache.lastImagesInfo?.images ?? [],
    folder: imageLibraryCache.lastImagesInfo?.folder ?? "",
    isLoading: !imageLibraryCache.lastImagesInfo,
    selected: parseSelected(this.props.url),
    isDeleting: false,
    isPreviewShown: false,
  };
  /** What each tab showed last. */
  private readonly lastSelected = {
    "from-url": { type: "from-url", url: "" } as SelectedImage,
    "from-library": nothingSelected,
    [this.state.selected.type]: this.state.selected,
  };
  /**
   * Keeps answers that arrive after unmounting from setting state.
   */
  private isClosed = false;

  override componentDidMount(): void {
    // React may mount the same instance again, as strict mode does in development, and the flag
    // would then still be set.
    this.isClosed = false;
    // A cached list is used as it is; Refresh fetches a new one.
    if (!imageLibraryCache.lastImagesInfo) this.fetchImages();
  }

  override componentWillUnmount(): void {
    this.isClosed = true;
  }

  /**
   * Serves the first load and Refresh. A failure leaves the images shown so far and adds its
   * message. Library images have no reference while loading, so Insert is disabled for them until
   * the end.
   */
  private readonly fetchImages = async (): Promise<void> => {
    this.setState({ isLoading: true, loadingError: undefined });
    try {
      const { folder, images } = await uploadService.getImageList();
      if (!this.isClosed) this.setImages(images, folder);
    } catch (error) {
      const { message } = error as { readonly message?: string };
      const loadingError = message || "The images could not be listed.";
      if (!this.isClosed) this.setState({ loadingError });
    }
    // Runs after success and failure alike.
    if (!this.isClosed) this.setState({ isLoading: false });
  };

  private setImages(unordered: readonly LibraryImage[], folder = this.state.folder): void {
    // Newest first: times 1 and 2 come out as 2, 1. The sort works on a copy, so the list passed
    // in stays as it was.
    const images = unordered.toSorted((a, b) => b.lastModified - a.lastModified);
    // Without a folder the list is shown but not cached, as the thumbnails of a later dialog need
    // both.
    if (folder) imageLibraryCache.lastImagesInfo = { images, folder };
    this.setState({ images, folder });
  }

  private select(selected: SelectedImage): void {
    // A temporary preview is not remembered. Going to the address tab unmounts the upload zone,
    // which revokes the preview URL, so coming back shows the last library selection instead.
    if (selected.type !== "temp") this.lastSelected[selected.type] = selected;
    this.setState({ selected });
  }

  /**
   * Keys from the list belong to the folder that was loaded with it.
   */
  private readonly selectKeys = (keys: readonly string[]): void =>
    this.select({ type: "from-library", keys, folder: this.state.folder });

  /**
   * Called once for each uploaded file, so after several the last one is selected.
   */
  private readonly handleUploaded = ({ folderName, ...image }: UploadedImage): void => {
    // An image with the same key is replaced; two entries would also clash as React keys.
    const others = this.state.images.filter(({ key }) => key !== image.key);
    this.setImages([image, ...others], folderName);
    // Takes the folder from the upload, since the state set just before may not have been applied
    // yet.
    this.select({ type: "from-library", keys: [image.key], folder: folderName });
  };

  /**
   * What Insert would hand over; undefined disables the button. An address of blanks counts as
   * none.
   */
  private getReference(): string | undefined {
    const { isLoading, selected } = this.state;
    if (selected.type === "from-url") return selected.url.trim() || undefined;
    if (selected.type === "temp" || isLoading) return undefined;
    // Several images can be selected for deletion, but the first alone is inserted.
    const [key] = selected.keys;
    return key && imageUrlResolver.getComponentUrl(key, selected.folder);
  }

  /** Of the small picture, and of the full view. */
  private getAddress(isThumbnail: boolean): string | undefined {
    // Unlike the reference, this is available for a file not yet uploaded and while the list is
    // loading.
    const { selected } = this.state;
    if (selected.type === "temp") return selected.preview;
    if (selected.type === "from-url") return selected.url || undefined;
    const [key] = selected.keys;
    if (!key) return undefined;
    // The reference of a library image is meant for the document, so the full view turns it into a
    // raw URL first.
    return isThumbnail
      ? imageUrlResolver.getThumbnailUrl(key, selected.folder)
      : imageUrlResolver.getComponentUrlToRawUrl(
          imageUrlResolver.getComponentUrl(key, selected.folder),
        );
  }

  private readonly showPreview = (): void => this.setState({ isPreviewShown: true });

  override render(): ReactNode {
    const { onCancel, onUrlChanged } = this.props;
    const { isPreviewShown, selected } = this.state;
    const reference = this.getReference();
    const thumbnail = this.getAddress(true);
    // Also decides whether the preview can be opened, so a double click with nothing selected
    // shows no dialog.
    const fullUrl = this.getAddress(false);
    // A dropped file belongs to the library tab, where it is to be uploaded.
    const tab = selected.type === "from-url" ? "from-url" : "from-library";
    return (
      <DialogLayer show>
        <DialogFrame
          show
          title="Insert image"
          size="wide"
          scroll="body"
          style={{
            ...modalService.getCenterStyle(),
            width: "min(100vw - 100px, 1340px)",
            height: "min(100vh - 100px, 830px)",
          }}
          okLabel="Insert"
          isOkDisabled={!reference}
          onOk={() => reference && onUrlChanged(reference)}
          onCancel={onCancel}
        >
          <div
            className="insert-image"
            onDragEnter={stopDrag}
            onDragOver={stopDrag}
            onDragLeave={stopDrag}
            onDrop={stopDrag}
          >
            <button
              type="button"
              className="insert-image-preview"
              aria-label="Show the image"
              disabled={!fullUrl}
              onClick={this.showPreview}
            >
              {thumbnail && <img src={thumbnail} alt="" />}
            </button>
            <ToggleButtonGroup
              ariaLabel="Source"
              items={tabs}
              selectedKeys={[tab]}
              onSelect={({ key }) => this.select(this.lastSelected[key])}
            />
            {selected.type === "from-url" ? (
              <FormField label="Url: " labelWidth={40}>
                <TextInput
                  value={selected.url}
                  onChange={({ target }) => this.select({ type: "from-url", url: target.value })}
                />
              </FormField>
            ) : (
              this.renderLibrary(selected)
            )}
          </div>
          {isPreviewShown && fullUrl && (
            <ImagePreviewDialog
              fullUrl={fullUrl}
              imageName={getName(selected)}
              onClose={() => this.setState({ isPreviewShown: false })}
            />
          )}
        </DialogFrame>
      </DialogLayer>
    );
  }

  private renderLibrary(selected: Exclude<SelectedImage, { type: "from-url" }>): ReactNode {
    const { folder, images, isDeleting, isLoading, loadingError } = this.state;
    // While a dropped file is previewed no library image is marked, and Delete is therefore
    // disabled.
    const keys = selected.type === "from-library" ? selected.keys : [];
    return (
      <>
        <ImageUploadZone
          totalSize={images.reduce((total, { size }) => total + size, 0)}
          maxToltalSize={maxLibrarySize}
          onUploadDone={this.handleUploaded}
          onImageSelect={(preview) =>
            this.select(preview ? { type: "temp", preview } : nothingSelected)
          }
        />
        <ImageLibraryList
          images={images}
          imageFolder={folder}
          selectedKeys={keys}
          isLoading={isLoading}
          error={loadingError}
          onSelect={this.selectKeys}
          onDoubleClick={this.showPreview}
          onRemove={() => this.setState({ isDeleting: true })}
          onRefresh={this.fetchImages}
        />
        <ConfirmDialog
          show={isDeleting}
          title="Delete images"
          label="Do you confirm to delete selected Images, other documents may use these images"
          okLabel="Delete"
          okVariant="danger"
          onOk={(onSuccess, onError) => {
            // The server deletes first. If that fails, list and selection stay, and the message
            // goes to the confirmation dialog.
            uploadService.deleteImages(keys).then(
              () => {
                // Filters the current list, which may have changed since the request was sent, by
                // the keys that were sent.
                this.setImages(this.state.images.filter(({ key }) => !keys.includes(key)));
                // Otherwise Insert would still offer a deleted image. It also clears what the
                // library tab remembers.
                this.select(nothingSelected);
                onSuccess();
              },
              ({ message }) => onError(message),
            );
          }}
          onClose={() => this.setState({ isDeleting: false })}
        />
      </>
    );
  }
}

/** The document beneath would take what is dropped here. */
const stopDrag = (event: DragEvent): void => {
  // Keeps the browser from opening a file dropped beside the upload zone. The zone lies inside
  // this element, so its own handler has run by the time the event gets here.
  event.preventDefault();
  event.stopPropagation();
};

/**
 * Decides which tab opens. An internal address becomes a library selection with its one key; for
 * others the parsed key serves as the address. Without an address the library opens with nothing
 * selected.
 */
function parseSelected(url: string | undefined): SelectedImage {
  if (!url) return nothingSelected;
  const { imageFolder = "", key, type } = imageUrlResolver.parseUrlToImageInfo(url);
  return type === "internal"
    ? { type: "from-library", keys: [key], folder: imageFolder }
    : { type: "from-url", url: key };
}

function getName(selected: SelectedImage): string {
  if (selected.type === "from-url") return selected.url;
  // Several keys are named after the first, the same one whose picture is shown.
  const [key = ""] = selected.type === "from-library" ? selected.keys : [];
  return imageUrlResolver.getImageDisplayName(key);
}
