/*
 * Leads the user from choosing image files to having them uploaded, with one step in the state
 * deciding what is drawn. Files arrive by drop or through a hidden file input, and both ways meet
 * in the same method, which also makes the local preview. An upload carries its own cancellation
 * token, so that a run which was cancelled or replaced can no longer change what is shown.
 * Finished images go to the parent one at a time, and the parent in turn supplies the total size
 * that the next check starts from.
 */
import { Component, createRef, type DragEvent, type ReactNode } from "react";
import { asyncUtils, CancellationToken } from "../../model/environment/asyncUtils.ts";
import { imageUploader, type UploadedImage } from "../../services/imageUploader.ts";
import { Button } from "../../ui/controls/Button.tsx";
import { ProgressIndicator } from "../../ui/controls/ProgressIndicator.tsx";
import { classNames } from "../../ui/dom/classNames.ts";
import { formatBytes } from "./formatBytes.ts";
import "./insertImageDialog.css";

interface ImageUploadZoneProps {
  /** Bytes of the images that are there already, and how many there may be. */
  readonly totalSize: number;
  /**
   * In bytes, for the stored and the chosen images together.
   */
  readonly maxToltalSize: number;
  readonly onUploadDone: (image: UploadedImage) => void;
  /** A local picture of the one file chosen; nothing for several. */
  readonly onImageSelect: (preview: string | undefined) => void;
}

/**
 * Progress is a fraction of the whole list, where 1 means finished.
 */
type Step =
  | { readonly name: "idle" | "chosen" | "done" }
  | { readonly name: "uploading"; readonly progress: number }
  | { readonly name: "failed"; readonly message: string };

interface ImageUploadZoneState {
  readonly files: readonly File[];
  readonly isDraggedOver: boolean;
  readonly step: Step;
}

/**
 * Further files of the same choice are dropped without a message.
 */
const maxFiles = 10;
/**
 * In bytes; a file of exactly this size is already refused.
 */
const fileLimit = 5_000_000;

/** Takes image files by drop or choice and uploads them one after the other. */
export class ImageUploadZone extends Component<ImageUploadZoneProps, ImageUploadZoneState> {
  override state: ImageUploadZoneState = {
    files: [],
    isDraggedOver: false,
    step: { name: "idle" },
  };
  private readonly input = createRef<HTMLInputElement>();
  /**
   * Belongs to the latest upload, and stays set after that has ended.
   */
  private operation: CancellationToken | undefined;
  /**
   * An object URL owned by this component. The parent may show it until the next choice or until
   * this component is unmounted, when it is revoked.
   */
  private preview: string | undefined;

  /**
   * Cancelling keeps an upload that is still running from setting state or reporting images
   * afterwards.
   */
  override componentWillUnmount(): void {
    this.operation?.cancel();
    this.releasePreview();
  }

  /**
   * An object URL keeps its file in memory until it is revoked. Clearing the field makes a second
   * call harmless.
   */
  private releasePreview(): void {
    if (this.preview) URL.revokeObjectURL(this.preview);
    this.preview = undefined;
  }

  private choose(list: FileList | null): void {
    const files = [...(list ?? [])].slice(0, maxFiles);
    const [file] = files;
    // A closed chooser or a drop without files leaves the earlier choice in place.
    if (!file) return;
    this.releasePreview();
    if (files.length === 1) this.preview = URL.createObjectURL(file);
    this.setState({ files, step: { name: "chosen" } });
    // For several files the preview is undefined here, which tells the parent to drop the picture
    // of an earlier choice.
    this.props.onImageSelect(this.preview);
  }

  /**
   * Worked out at each drawing from current props. With 499,000,000 bytes stored, two files of
   * 600,000 make 500,200,000, which is over a limit of 500,000,000. The total is checked before
   * the single files, so its message wins when both apply.
   */
  private getProblem(): string | undefined {
    const { files } = this.state;
    const { maxToltalSize, totalSize } = this.props;
    if (totalSize + sizeOf(files) > maxToltalSize) {
      return "Exceed limit of total max size is 500MB";
    }
    return files.some(({ size }) => size >= fileLimit) ? "File too big! (Max 5MB)" : undefined;
  }

  private readonly upload = async (): Promise<void> => {
    this.operation?.cancel();
    // The closures below hold this local token, not the field. After a restart the field has the
    // new token, while late reports of the old run still meet their own cancelled one.
    const operation = new CancellationToken();
    this.operation = operation;
    const show = (step: Step) => {
      if (!operation.cancelled) this.setState({ step });
    };
    show({ name: "uploading", progress: 0 });
    try {
      await asyncUtils.mapSeries(this.state.files, async (file, index, count) => {
        // With two files, the second (index 1) half done gives (1 + 0.5) / 2 = 0.75, shown as 75%.
        const report = (fraction: number) =>
          show({ name: "uploading", progress: (index + fraction) / count });
        const image = await imageUploader.uploadImage(file, report, operation);
        // Files that were finished before a cancellation have been reported by then and stay with
        // the parent.
        if (!operation.cancelled) this.props.onUploadDone(image);
      });
      show({ name: "done" });
    } catch (error) {
      // If cancelling makes the upload throw, nothing appears, because show ignores a cancelled
      // run.
      show({ name: "failed", message: error instanceof Error ? error.message : String(error) });
    }
  };

  /**
   * The files are kept, so the upload can be started again, from the first file on. The token must
   * be cancelled first, or a late report could bring the progress back.
   */
  private readonly cancel = (): void => {
    this.operation?.cancel();
    this.setState({ step: { name: "chosen" } });
  };

  private readonly handleDrop = (event: DragEvent): void => {
    // Without this the browser would open the dropped file itself.
    event.preventDefault();
    this.setState({ isDraggedOver: false });
    // A drop during an upload is ignored: it would replace the files and the step under the
    // running operation.
    if (this.state.step.name !== "uploading") this.choose(event.dataTransfer.files);
  };

  override render(): ReactNode {
    const { isDraggedOver } = this.state;
    return (
      <div
        className={classNames("image-upload-zone", isDraggedOver && "dragged-over")}
        onDragOver={(event) => {
          // An element accepts drops only if the default action of dragover is prevented.
          event.preventDefault();
          this.setState({ isDraggedOver: true });
        }}
        onDragLeave={() => this.setState({ isDraggedOver: false })}
        onDrop={this.handleDrop}
      >
        <input
          ref={this.input}
          type="file"
          accept="image/*"
          multiple
          hidden
          onChange={({ target }) => {
            // Must come before the value is cleared, which empties the list; choose copies the
            // files into an array at once.
            this.choose(target.files);
            // The same file can be chosen again.
            target.value = "";
          }}
        />
        {this.renderStep()}
      </div>
    );
  }

  private renderStep(): ReactNode {
    const { files, step } = this.state;
    const name = files.length === 1 ? files[0]?.name : `${files.length} files`;
    const nameElement = <span className="image-upload-name">{name}</span>;
    const openChooser = () => this.input.current?.click();
    switch (step.name) {
      case "idle":
        return (
          <button type="button" className="image-upload-invitation" onClick={openChooser}>
            Drop file here, or click to select file (max 5MB).
          </button>
        );
      case "chosen": {
        // A problem blocks the button but not another drop, which replaces the choice.
        const problem = this.getProblem();
        return (
          <>
            {nameElement} [{formatBytes(sizeOf(files))}]
            <Button disabled={Boolean(problem)} onClick={this.upload}>
              Upload
            </Button>
            {problem && <span className="image-upload-problem">{problem}</span>}
          </>
        );
      }
      case "uploading":
        return (
          <>
            {nameElement} {Math.round(step.progress * 100)}%
            <ProgressIndicator progress={step.progress} style={{ width: 120 }} />
            <Button onClick={this.cancel}>Cancel</Button>
          </>
        );
      case "done":
        return (
          <>
            <span className="image-upload-success">Image has been uploaded successfully. </span>
            {nameElement}
            <Button onClick={openChooser}>Upload another one</Button>
          </>
        );
      // A second try uses the same files; the other button forgets them and returns to the
      // invitation.
      case "failed":
        return (
          <>
            <span className="image-upload-problem">{step.message}</span>
            <Button onClick={this.upload}>Try Again</Button>
            <Button onClick={() => this.setState({ files: [], step: { name: "idle" } })}>
              Upload another one
            </Button>
          </>
        );
    }
  }
}

/**
 * Gives 0 for no files.
 */
const sizeOf = (files: readonly File[]): number =>
  files.reduce((total, { size }) => total + size, 0);
