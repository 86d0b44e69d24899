/*
 * Lays a single picture over a darkened window, with its name and a button below it. The component
 * keeps only whether the picture is still loading; the owner decides whether the view exists, and
 * each way of closing ends in its `onClose`. Loading ends with the image's own load or error
 * event, which takes the overlay away.
 */
import { Component, type ReactNode } from "react";
import { Button } from "../controls/Button.tsx";
import { DialogFrame } from "./DialogFrame.tsx";
import { modalService } from "./modalService.tsx";
import "./ImagePreviewDialog.css";
import { LoadingOverlay } from "../controls/LoadingOverlay.tsx";

interface ImagePreviewDialogProps {
  readonly fullUrl: string;
  /**
   * When empty, the caption is left out and the alternative text becomes "Preview".
   */
  readonly imageName: string;
  readonly onClose: () => void;
}

/**
 * Taken once for the module, so that the component type is the same in each render; React would
 * remount the content if it changed.
 */
const DialogLayer = modalService.getModalDialog();

/** One image as large as the window allows. A click beside it closes the view. */
export class ImagePreviewDialog extends Component<
  ImagePreviewDialogProps,
  { readonly isLoading: boolean }
> {
  override state = { isLoading: true };

  /**
   * Serves failure as well as success, or the overlay would stay over a picture that cannot be
   * loaded.
   */
  private readonly endLoading = (): void => this.setState({ isLoading: false });

  override render(): ReactNode {
    const { fullUrl, imageName, onClose } = this.props;
    // Closing reacts to the press, not the click. The image stops its own press from bubbling, so
    // pressing on the picture leaves the view open.
    return (
      <DialogLayer show>
        <DialogFrame
          show
          title="Image preview"
          size="wide"
          headerHidden
          backDrop
          className="image-preview-dialog"
          overlayStyle={{ background: "rgb(0 0 0 / 80%)" }}
          style={{
            ...modalService.getCenterStyle(),
            width: "calc(100vw - 60px)",
            height: "calc(100vh - 100px)",
          }}
          renderFooterContent={() => null}
          onCancel={onClose}
        >
          <div className="image-preview" onMouseDown={onClose}>
            <div className="image-preview-picture">
              <img
                src={fullUrl}
                alt={imageName || "Preview"}
                onLoad={this.endLoading}
                onError={this.endLoading}
                onMouseDown={(event) => event.stopPropagation()}
              />
              {this.state.isLoading && <LoadingOverlay />}
            </div>
            <div className="image-preview-footer">
              {imageName && <span>{imageName}</span>}
              <Button onClick={onClose}>Close</Button>
            </div>
          </div>
        </DialogFrame>
      </DialogLayer>
    );
  }
}
