/*
 * Shows an image with the choice to insert it as it is, convert it to an equation or cancel. It
 * keeps no state: the texts and the disabled flag come in as props, and each choice goes out
 * through a callback, so the caller has to close the dialog and update the error.
 */
import type { ReactElement } from "react";
import { Button } from "../ui/controls/Button.tsx";
import { DialogFrame } from "../ui/dialogs/DialogFrame.tsx";
import { modalService } from "../ui/dialogs/modalService.tsx";
import "./equationImage.css";

interface InsertImageChoiceDialogProps {
  /**
   * Used as the source of the preview only. If it is an object URL, the caller must keep it valid
   * while the dialog is shown.
   */
  readonly imageUrl: string;
  readonly error: string | undefined;
  /** Why the image can't become an equation. */
  readonly obstacle: string | undefined;
  /**
   * Separate from the obstacle, which only shows a text: a caller that wants the conversion
   * blocked must set this too.
   */
  readonly isEquationDisabled: boolean;
  readonly onImage: () => void;
  readonly onEquation: () => void;
  readonly onClose: () => void;
}

/**
 * Taken once at module level, so renders share one component type; React would remount the content
 * if the type changed between renders.
 */
const ModalDialog = modalService.getModalDialog();

/** Asks what a pasted or dropped image is to be: an image, or the equation that it shows. */
export function InsertImageChoiceDialog({
  error,
  imageUrl,
  isEquationDisabled,
  obstacle,
  onClose,
  onEquation,
  onImage,
}: InsertImageChoiceDialogProps): ReactElement {
  return (
    <ModalDialog show>
      <DialogFrame
        show
        title="Insert image"
        size="medium"
        scroll="body"
        style={{ ...modalService.getCenterStyle(), maxWidth: "95%" }}
        onClose={onClose}
        renderFooterContent={() => (
          <div className="ui-dialog-buttons">
            <Button dialogAction onClick={onClose}>
              Cancel
            </Button>
            <Button dialogAction disabled={isEquationDisabled} onClick={onEquation}>
              Convert to equation
            </Button>
            <Button dialogAction variant="primary" onClick={onImage}>
              Insert as image
            </Button>
          </div>
        )}
      >
        <div className="equation-image-choice">
          {obstacle && <p>{obstacle}</p>}
          <div className="equation-image-preview">
            <img src={imageUrl} alt="As it was pasted" />
          </div>
          {error && (
            <p role="alert" className="equation-image-error">
              {error}
            </p>
          )}
        </div>
      </DialogFrame>
    </ModalDialog>
  );
}
