/*
 * Shows the application's name, its version and the credits for material it uses. The credits are
 * fixed data, while the version is requested once after mounting and reaches the frame through
 * state, together with the end of the progress display.
 */
import { Component } from "react";
import { appEnvironment } from "../../model/environment/appEnvironment.ts";
import { httpClient } from "../../services/httpClient.ts";
import { DialogFrame } from "../../ui/dialogs/DialogFrame.tsx";
import { modalService } from "../../ui/dialogs/modalService.tsx";
import "./AboutDialog.css";

interface AboutDialogState {
  readonly isLoading: boolean;
  /**
   * Undefined while the request runs and also after it failed; isLoading tells the two apart.
   */
  readonly version?: string | undefined;
}

/**
 * Each address doubles as the React key of its row, so two entries must not share one. The texts
 * end in a space because JSX drops the line break between the text and the link.
 */
const credits = [
  {
    text: "Spell check using hunspell and dictionaries can be found at ",
    name: "Github project",
    address: "https://github.com/wooorm/dictionaries",
  },
  {
    text: "Citations are formatted by citeproc-js, copyright (c) 2009-2019 Frank Bennett, unchanged and used under the CPAL 1.0. Its source: ",
    name: "Github project",
    address: "https://github.com/Juris-M/citeproc-js",
  },
  {
    text: "The citation styles come from the Citation Style Language project, under CC BY-SA 3.0: ",
    name: "CitationStyles.org",
    address: "https://citationstyles.org/",
  },
  {
    text: "The fonts Arimo, Noto Sans Math and STIX Two Math come from ",
    name: "Google Fonts",
    address: "https://github.com/expo/google-fonts",
  },
  {
    text: "The Computer Modern fonts can be found at ",
    name: "Github project",
    address: "https://github.com/stevenpetryk/computer-modern",
  },
  {
    text: "The recogniser of drawn symbols learned its script letters from the Hershey Fonts, originally created by Dr. A. V. Hershey while working at the U. S. National Bureau of Standards: ",
    name: "Debian package",
    address: "https://packages.debian.org/hershey-fonts-data",
  },
];

/**
 * Fetched once at module level so that the component type stays the same between renders; a new
 * type on each render would make React remount the whole dialog.
 */
const ModalDialog = modalService.getModalDialog();

export class AboutDialog extends Component<{ readonly onClose: () => void }, AboutDialogState> {
  override state: AboutDialogState = { isLoading: true };

  override async componentDidMount() {
    // The catch covers a failed request as well as an unreadable answer and turns both into
    // undefined. The await therefore doesn't throw for them, and the setState below still ends the
    // progress display, leaving the version blank.
    const version = await httpClient
      .httpGet("/api/commands/about-info")
      .then((answer) => answer.json())
      .then((info) => info.version as string)
      .catch(() => undefined);
    this.setState({ isLoading: false, version });
  }

  override render() {
    const { isLoading, version } = this.state;
    const { onClose } = this.props;
    // Both show flags are constant, so the dialog has no closed state of its own: cancelling only
    // calls onClose, and the owner has to stop rendering it.
    return (
      <ModalDialog show>
        <DialogFrame
          show
          title="About Tolvane"
          size="large"
          style={modalService.getCenterStyle()}
          showOk={false}
          cancelLabel="Close"
          isProgressing={isLoading}
          preventDisableButtonOnProgressing
          onCancel={onClose}
        >
          <div className="about-dialog">
            <img src="/notebook.svg" alt="" height={50} />
            <div className="about-name">Tolvane Notebook</div>
            <div>Version: {version}</div>
            {appEnvironment.graphingDisabled() && (
              <div className="about-warning">All Graphing features are disabled for this build</div>
            )}
            <div className="about-credits">
              Note*:
              {credits.map(({ text, name, address }) => (
                <div key={address}>
                  - {text}
                  <a href={address} target="_blank" rel="noopener noreferrer">
                    {name}
                  </a>
                </div>
              ))}
              And multiple opensource libraries...
            </div>
          </div>
        </DialogFrame>
      </ModalDialog>
    );
  }
}
