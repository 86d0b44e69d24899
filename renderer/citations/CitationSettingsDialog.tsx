/*
 * Shows its frame at once and loads the code that selects the sources after mounting. Without a
 * bibliography it loads nothing and offers just a note and a Close button. On OK it asks the
 * loaded component, through a ref, for the new citation info and passes that to its owner, which
 * has to close the dialog.
 */
import { Component, createRef, type ReactNode } from "react";
import { logService } from "../model/environment/logService.ts";
import type { BibDb, CslInfo } from "../model/records/citationRecords.ts";
import { DialogFrame } from "../ui/dialogs/DialogFrame.tsx";
import { modalService } from "../ui/dialogs/modalService.tsx";
import { bibManagerLoader } from "./bibManagerLoader.ts";
import { LoadingNote } from "./LoadingNote.tsx";
import type { BibCitesSelect, BibCitesSelectProps } from "./manager/BibCitesSelect.tsx";

/**
 * The select component's own props pass through, except two: bibDb may be missing here, and
 * initInfo is called info.
 */
interface CitationSettingsDialogProps extends Omit<BibCitesSelectProps, "bibDb" | "initInfo"> {
  /** Shown first; none when the document has no bibliography. */
  readonly bibDb: BibDb | undefined;
  readonly info: CslInfo;
  readonly onOk: (info: CslInfo) => void;
  readonly onClose: () => void;
}

interface CitationSettingsDialogState {
  readonly Select: typeof BibCitesSelect | undefined;
  readonly errorMessage: string;
}

/**
 * Fetched once, outside render: a component type that differed between renders would make React
 * mount the whole dialog anew.
 */
const DialogLayer = modalService.getModalDialog();

/** Chooses what a citation cites. */
export class CitationSettingsDialog extends Component<
  CitationSettingsDialogProps,
  CitationSettingsDialogState
> {
  override state: CitationSettingsDialogState = { Select: undefined, errorMessage: "" };
  private readonly select = createRef<BibCitesSelect>();

  override async componentDidMount(): Promise<void> {
    const { bibDb } = this.props;
    if (!bibDb) return;
    try {
      // Given the database, the loader also puts the style XML stored in it into the style cache,
      // before the select component is first drawn.
      const { BibCitesSelect } = await bibManagerLoader.import(bibDb);
      this.setState({ Select: BibCitesSelect });
    } catch (error) {
      logService.error(error);
      this.setState({ errorMessage: "Unable to load and open, Connection error" });
    }
  }

  private readonly save = async (): Promise<void> => {
    try {
      // The ref is empty until the code has loaded, so OK does nothing before that. A failure
      // while extracting leaves the dialog open with its message.
      const info = await this.select.current?.extractBibCiteCslInfo();
      if (info) this.props.onOk(info);
    } catch (error) {
      this.setState({ errorMessage: (error as Error).message });
    }
  };

  override render(): ReactNode {
    const { bibDb, onClose } = this.props;
    return (
      <DialogLayer show>
        <DialogFrame
          show
          title="Citation Settings"
          size="medium"
          scroll="body"
          style={{ ...modalService.getCenterStyle(), minWidth: 200, minHeight: 150, width: "auto" }}
          okLabel="OK"
          cancelLabel={bibDb ? "Cancel" : "Close"}
          showOk={Boolean(bibDb)}
          message={this.state.errorMessage}
          onOk={this.save}
          onCancel={onClose}
        >
          {bibDb ? this.renderSelect(bibDb) : noBibliography}
        </DialogFrame>
      </DialogLayer>
    );
  }

  private renderSelect(bibDb: BibDb): ReactNode {
    const { info, onClose, onOk, ...selectProps } = this.props;
    const { errorMessage, Select } = this.state;
    // After a failed load this draws nothing, since the frame already shows the error.
    if (!Select) return !errorMessage && <LoadingNote />;
    return <Select ref={this.select} {...selectProps} bibDb={bibDb} initInfo={info} />;
  }
}

const noBibliography = (
  <div style={{ padding: 20, textAlign: "center" }}>
    There is no bibliography in this document to cite, please create one by using \bibliography
  </div>
);
