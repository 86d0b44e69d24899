/*
 * Lets the user choose two options, has `saveAsHtmlRunner` turn the open document into a zip and
 * downloads that. `save` reads the options when it starts, and the runner's progress, its message
 * or a failure come back through the state that `render` shows. `progress` also tells whether a
 * save is going on, as it is undefined before and after one.
 */
import { Component, type ReactNode } from "react";
import type { MathEditor } from "../../editor-view/editor/MathEditor.tsx";
import { logService } from "../../model/environment/logService.ts";
import { CheckBox } from "../../ui/controls/CheckBox.tsx";
import { DialogFrame } from "../../ui/dialogs/DialogFrame.tsx";
import { modalService } from "../../ui/dialogs/modalService.tsx";
import { downloadFile } from "../../ui/dom/downloadFile.ts";
import { saveAsHtmlRunner } from "./saveAsHtmlRunner.ts";

interface SaveAsHtmlDialogProps {
  readonly editor: MathEditor;
  readonly documentName: string;
  readonly onClose: () => void;
}

interface SaveAsHtmlDialogState {
  readonly keepDocumentWidth: boolean;
  readonly embededMathml: boolean;
  /** The part that is done, while the page is being made. */
  readonly progress?: number | undefined;
  /**
   * Holds either what the runner says about a saved file or the text of a failure; `isWarning`
   * tells the two apart.
   */
  readonly message?: string | undefined;
  readonly isWarning?: boolean | undefined;
  /**
   * Undefined until the first attempt, then true only if the latest one got as far as the
   * download.
   */
  readonly isSaved?: boolean | undefined;
}

const DialogLayer = modalService.getModalDialog();
const fileName = "online-document.zip";

/** Saves the open document as a web page. */
export class SaveAsHtmlDialog extends Component<SaveAsHtmlDialogProps, SaveAsHtmlDialogState> {
  override state: SaveAsHtmlDialogState = { keepDocumentWidth: true, embededMathml: false };

  private readonly save = async (): Promise<void> => {
    const { documentName, editor } = this.props;
    const { embededMathml, keepDocumentWidth } = this.state;
    const mathTypeElement = editor.getMathTypeHtmlElement();
    // Without the document's element there is nothing to save, so the click changes nothing, not
    // even an earlier message.
    if (!mathTypeElement) return;
    // Removes the message and the saved text of an earlier attempt. The 0 matters: undefined would
    // mean that nothing is going on, and the frame would show no progress until the runner's first
    // report.
    this.setState({ progress: 0, message: undefined, isSaved: false });
    try {
      // `documentWidth` is the editor's present width in pixels, or undefined when the box isn't
      // ticked or the editor has no element. The second argument turns the runner's counts into a
      // part: 3 of 12 gives 0.25.
      const { zip, message } = await saveAsHtmlRunner.run(
        {
          updater: editor.rootBatchUpdater,
          mathTypeElement,
          documentName,
          documentWidth: keepDocumentWidth ? editor.getEditorHtmlElement()?.offsetWidth : undefined,
          model: editor.getModel(),
          embedMathml: embededMathml,
        },
        (done, total) => this.setState({ progress: done / total }),
      );
      downloadFile(zip, fileName);
      // A message at this point doesn't mean failure. The file has been handed to the browser, so
      // the message counts as a warning and the saved text shows as well.
      this.setState({ message, isWarning: true, isSaved: true });
    } catch (error) {
      logService.error(error);
      // If what was thrown has no message, its JSON text is shown instead. `isSaved` stays false
      // from the start of the attempt.
      const { message } = error as Partial<Error>;
      this.setState({ message: message || JSON.stringify(error), isWarning: false });
    } finally {
      // Needed after success and failure alike, or the frame would go on showing progress.
      this.setState({ progress: undefined });
    }
  };

  override render(): ReactNode {
    const { keepDocumentWidth, embededMathml, progress, message, isWarning } = this.state;
    // The browser keeps an earlier file, and names this one "online-document (1).zip".
    const savedText = `Saved in your downloads folder, as the newest ${fileName}.`;
    return (
      <DialogLayer show>
        <DialogFrame
          show
          title="Save as HTML"
          size="small"
          style={modalService.getCenterStyle()}
          okLabel="Save HTML"
          cancelLabel="Close"
          message={message}
          isMessageWarning={isWarning}
          isProgressing={progress === undefined ? undefined : { progress }}
          onOk={this.save}
          onClose={this.props.onClose}
        >
          <div className="save-as-html">
            <CheckBox
              name="Keep Document Width"
              checked={keepDocumentWidth}
              onValueChanged={(checked) => this.setState({ keepDocumentWidth: checked })}
            />
            <CheckBox
              name="Embed mathml in each Math Container"
              checked={embededMathml}
              onValueChanged={(checked) => this.setState({ embededMathml: checked })}
            />
            <div role="status">{this.state.isSaved && savedText}</div>
          </div>
        </DialogFrame>
      </DialogLayer>
    );
  }
}
