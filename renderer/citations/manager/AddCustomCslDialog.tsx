/*
 * A modal form that takes a citation style as a name and its CSL XML, or shows an existing style
 * read-only. The fields are held in state and filled once, when the dialog mounts. Confirming
 * checks both fields and hands the new style with its XML to the owner; a failed check leaves the
 * dialog open with a message. What becomes of the style, and taking the dialog away, is left to
 * the owner.
 */
import { Component, type ReactNode } from "react";
import type { CslStyleRef } from "../../model/records/citationRecords.ts";
import { TextArea, TextInput } from "../../ui/controls/formParts.tsx";
import { DialogFrame } from "../../ui/dialogs/DialogFrame.tsx";
import { modalService } from "../../ui/dialogs/modalService.tsx";
import { citationEngine } from "./citationEngine.ts";
import { cslStyles } from "./cslStyles.ts";

interface AddCustomCslDialogProps {
  /** A style to show; without one the user enters a new one. */
  readonly shownStyle?: CslStyleRef | undefined;
  readonly onOk?: ((style: CslStyleRef, xml: string) => void) | undefined;
  readonly onClose: () => void;
}

interface AddCustomCslDialogState {
  readonly name: string;
  readonly xml: string;
  readonly errorMessage: string;
}

/**
 * Taken once for the module: were it a different component type in another render, React would
 * mount everything inside it anew, and the field being typed in would lose focus.
 */
const DialogLayer = modalService.getModalDialog();
const longestName = 500;

/** A citation style as text. */
export class AddCustomCslDialog extends Component<
  AddCustomCslDialogProps,
  AddCustomCslDialogState
> {
  /**
   * Read at mount and not again, so showing another style needs a new mount. Where the engine
   * gives no XML for the key, the field stays empty.
   */
  override state: AddCustomCslDialogState = {
    name: this.props.shownStyle?.display ?? "",
    xml: (this.props.shownStyle && citationEngine.getCslStyleXml(this.props.shownStyle.key)) ?? "",
    errorMessage: "",
  };

  private readonly save = (): void => {
    const { xml } = this.state;
    // Cuts an overlong name rather than refusing it: of 600 characters the first 500 are handed
    // on, while the field still shows what was typed.
    const display = this.state.name.slice(0, longestName);
    if (!display || !xml) {
      this.setState({ errorMessage: "Name or Xml is empty" });
      return;
    }
    try {
      // Throws for text it does not accept; the message of that error is shown, and onOk is not
      // reached.
      citationEngine.validateXml(xml);
    } catch (error) {
      const { message } = error as Error;
      this.setState({
        errorMessage: `XMl is not in correct format, Internal Error: ${message}`,
      });
      return;
    }
    // The random part gives two custom styles of the same name different keys.
    this.props.onOk?.({ key: `${cslStyles.customKey}${Math.random()}`, display }, xml);
  };

  override render(): ReactNode {
    const { onClose, shownStyle } = this.props;
    const { errorMessage, name, xml } = this.state;
    return (
      <DialogLayer show>
        <DialogFrame
          show
          title="Add Custom CSL"
          size="medium"
          scroll="body"
          style={{ ...modalService.getCenterStyle(), width: 530 }}
          showOk={!shownStyle}
          okLabel="Ok"
          cancelLabel={shownStyle ? "Close" : "Cancel"}
          message={errorMessage}
          hasChanges={() => !shownStyle && xml !== ""}
          onOk={this.save}
          onCancel={onClose}
        >
          <div className="bib-panel">
            <div className="bib-row">
              <span>Name:</span>
              <TextInput
                autoFocus
                aria-label="Name"
                disabled={shownStyle !== undefined}
                value={name}
                onChange={(event) => this.setState({ name: event.target.value })}
              />
            </div>
            <TextArea
              aria-label="Csl xml"
              className="bib-source"
              style={{ height: 400 }}
              placeholder="Csl xml"
              spellCheck={false}
              readOnly={shownStyle !== undefined}
              value={xml}
              onChange={(event) => this.setState({ xml: event.target.value })}
            />
          </div>
        </DialogFrame>
      </DialogLayer>
    );
  }
}
