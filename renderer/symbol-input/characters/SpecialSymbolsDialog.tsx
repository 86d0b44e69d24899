/*
 * Loads the character catalog when mounted and shows the picker once it is there, with a message
 * in its place while loading or after a failure. The picker reports each change of its text, which
 * is kept here and goes to onOk when the user confirms. The dialog asks for a disabled OK button
 * as long as that text is empty, so also while there is no picker.
 */
import { Component, type ReactNode } from "react";
import type { FixedContextHandler } from "../../editor-view/types.ts";
import { logService } from "../../model/environment/logService.ts";
import { DialogFrame } from "../../ui/dialogs/DialogFrame.tsx";
import { modalService } from "../../ui/dialogs/modalService.tsx";
import { type CharacterCatalog, characterCatalog } from "./characterCatalog.ts";
import { SpecialSymbols } from "./SpecialSymbols.tsx";

interface SpecialSymbolsDialogProps {
  readonly fixedContextHandler: FixedContextHandler;
  readonly selectMode: "multiple" | "single";
  readonly onOk: (text: string) => void;
  readonly onClose: () => void;
}

interface SpecialSymbolsDialogState {
  readonly catalog: CharacterCatalog | "loading" | "failed";
  readonly text: string;
}

/**
 * Taken once for the module, so that every render uses the same component type; with a new type
 * React would mount the content anew and lose the picker's state.
 */
const ModalDialog = modalService.getModalDialog();

/** Lets the user choose characters that the keyboard doesn't have. */
export class SpecialSymbolsDialog extends Component<
  SpecialSymbolsDialogProps,
  SpecialSymbolsDialogState
> {
  override state: SpecialSymbolsDialogState = { catalog: "loading", text: "" };

  override async componentDidMount(): Promise<void> {
    // React ignores the promise this method returns, so a failure has to be caught here.
    try {
      this.setState({ catalog: await characterCatalog.load() });
    } catch (error) {
      logService.error(error);
      // Lasts until the dialog is closed. Mounting it again calls load anew, which has dropped the
      // failed promise by then.
      this.setState({ catalog: "failed" });
    }
  }

  override render(): ReactNode {
    const { onOk, onClose } = this.props;
    const { catalog, text } = this.state;
    return (
      <ModalDialog show>
        <DialogFrame
          show
          title="Special symbols"
          size="medium"
          scroll="body"
          className="confirm-dialog"
          style={{ ...modalService.getCenterStyle(), width: 560, maxWidth: "95vw" }}
          isProgressing={catalog === "loading"}
          preventDisableButtonOnProgressing
          isOkDisabled={text === ""}
          onOk={() => onOk(text)}
          onCancel={onClose}
        >
          {this.renderBody()}
        </DialogFrame>
      </ModalDialog>
    );
  }

  private renderBody(): ReactNode {
    const { catalog } = this.state;
    if (catalog === "loading") {
      return <div className="special-symbols-message">Loading Special characters...</div>;
    }
    if (catalog === "failed") {
      return (
        <div role="alert" className="special-symbols-message failed">
          Error on loading special characters, please close and try again
        </div>
      );
    }
    // Mounted only now, because the picker reads its first group from the catalog while it is
    // being constructed.
    return (
      <SpecialSymbols
        catalog={catalog}
        fixedContextHandler={this.props.fixedContextHandler}
        selectMode={this.props.selectMode}
        onSelectedTextChange={(text) => this.setState({ text })}
      />
    );
  }
}
