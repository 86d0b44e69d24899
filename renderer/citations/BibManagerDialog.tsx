import { Component, createRef, type ReactNode } from "react";
import { asyncUtils } from "../model/environment/asyncUtils.ts";
import { logService } from "../model/environment/logService.ts";
import type { BibDb, BibLineStyle } from "../model/records/citationRecords.ts";
import type { EditorModel } from "../model/records/types.ts";
import { DialogFrame } from "../ui/dialogs/DialogFrame.tsx";
import { modalService } from "../ui/dialogs/modalService.tsx";
import { bibManagerLoader } from "./bibManagerLoader.ts";
import type { DocumentHolder } from "./bibUpdateProcessor.ts";
import { LoadingNote } from "./LoadingNote.tsx";
import type { BibManager, BibManagerProps } from "./manager/BibManager.tsx";

interface BibManagerDialogProps extends BibManagerProps {
  /** Another bibliography of the document has the name. */
  readonly isNameTaken: (name: string) => boolean;
  /** Changes the document, or the one given. Fails with a message for the user. */
  readonly onOk: (
    bibDb: BibDb,
    lineStyle: BibLineStyle,
    document?: DocumentHolder,
  ) => Promise<void>;
  readonly onClose: () => void;
  readonly onCancel: () => void;
}

interface BibManagerDialogState {
  readonly Manager: typeof BibManager | undefined;
  readonly isProgressing: boolean;
  readonly errorMessage: string;
}

/** It stands beside the buttons, and would stretch the manager. */
const messageStyle = { maxWidth: 350 };

const DialogLayer = modalService.getModalDialog();

/** The frame of the bibliography manager, whose code comes when it opens. */
export class BibManagerDialog extends Component<BibManagerDialogProps, BibManagerDialogState> {
  override state: BibManagerDialogState = {
    Manager: undefined,
    isProgressing: false,
    errorMessage: "",
  };
  private readonly manager = createRef<BibManager>();

  override async componentDidMount(): Promise<void> {
    try {
      const { BibManager } = await bibManagerLoader.import(this.props.bibDb);
      this.setState({ Manager: BibManager });
    } catch (error) {
      logService.error(error);
      this.setState({ errorMessage: "Unable to load and open, Connection error" });
    }
  }

  private readonly save = async (): Promise<void> => {
    if (!this.manager.current) return;
    const { bibDb, lineStyle } = this.manager.current.extractItems();
    const problem = this.findNameProblem(bibDb.name);
    if (problem) {
      this.setState({ errorMessage: problem });
      return;
    }
    this.setState({ isProgressing: true, errorMessage: "" });
    // Hundreds of entries keep the page busy for a while: first it shows that it is.
    await asyncUtils.delay(20);
    try {
      await this.props.onOk(bibDb, lineStyle);
      this.props.onClose();
    } catch (error) {
      this.setState({ isProgressing: false, errorMessage: (error as Error).message });
    }
  };

  private readonly addTo = async (document: EditorModel): Promise<EditorModel> => {
    if (!this.manager.current) return document;
    const { bibDb, lineStyle } = this.manager.current.extractItems();
    // One that is still being typed may be that of another list.
    const name = this.findNameProblem(bibDb.name) ? this.props.bibDb.name : bibDb.name;
    let changed = document;
    await this.props.onOk({ ...bibDb, name }, lineStyle, {
      getCurrentRootModel: () => document,
      setCurrentRootModel: (model) => {
        changed = model;
      },
    });
    return changed;
  };

  /** LaTeX names a file by it. One that came with an import is the name of such a file. */
  private findNameProblem(name: string): string | undefined {
    if (!name) return "Name is empty";
    if (this.props.isNameTaken(name)) return "Name existed in another bibiliography";
    if (name === this.props.bibDb.name) return undefined;
    if (!/^[a-z0-9-]+$/i.test(name)) return "Name is only alphabet or number";
    if (name.length > 50) return "Name is max at 50 characters";
    return undefined;
  }

  override render(): ReactNode {
    const { isNameTaken, onCancel, onClose, onOk, ...managerProps } = this.props;
    const { errorMessage, isProgressing, Manager } = this.state;
    return (
      <DialogLayer show>
        <DialogFrame
          show
          title="Bibliography Database Manager"
          size="medium"
          scroll="body"
          style={{ ...modalService.getCenterStyle(), minWidth: 200, minHeight: 150, width: "auto" }}
          okLabel="OK"
          message={errorMessage}
          messageStyle={messageStyle}
          isProgressing={isProgressing}
          hasChanges={() => this.manager.current?.hasChanges() ?? false}
          addTo={this.addTo}
          onOk={this.save}
          onCancel={onCancel}
        >
          {Manager ? (
            <Manager ref={this.manager} {...managerProps} />
          ) : (
            !errorMessage && <LoadingNote />
          )}
        </DialogFrame>
      </DialogLayer>
    );
  }
}
