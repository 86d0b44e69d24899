/*
 * Lets a course user pick another course and reloads the page in it. Mounting fetches the list,
 * the select box keeps the choice in state, and OK posts the chosen id. Both requests report a
 * failure as a message in the dialog, which stays open. What is shown as busy or disabled follows
 * from whether courses have arrived and whether a switch is under way.
 */
import { Component } from "react";
import { httpClient } from "../services/httpClient.ts";
import { SelectBox } from "../ui/controls/SelectBox.tsx";
import { DialogFrame } from "../ui/dialogs/DialogFrame.tsx";
import { modalService } from "../ui/dialogs/modalService.tsx";
import { answerReader, type Fields } from "./answerReader.ts";
import { pageReload } from "./pageReload.ts";
import { joinNames } from "./UserPopup.tsx";

interface SwitchCourseDialogProps {
  readonly currentContextId: string | undefined;
  readonly onClose: () => void;
}

interface SwitchCourseDialogState {
  /**
   * Missing until the list has arrived, and for good when loading failed; an empty array means
   * that the service named no courses.
   */
  readonly courses?: readonly LtiContextOverview[];
  readonly selectedId: string | undefined;
  readonly isSwitching: boolean;
  readonly errorMessage?: string | undefined;
}

interface LtiContextOverview {
  readonly contextId: string;
  readonly contextLabel?: string | undefined;
  readonly contextTitle?: string | undefined;
}

/**
 * An entry without a contextId makes the whole list fail, while label and title may be missing.
 */
const fields: Fields<LtiContextOverview> = {
  contextId: "text",
  contextLabel: "text?",
  contextTitle: "text?",
};
const Modal = modalService.getModalDialog();

/** Changes to another course of the same platform; the page starts anew in it. */
export class SwitchCourseDialog extends Component<
  SwitchCourseDialogProps,
  SwitchCourseDialogState
> {
  override state: SwitchCourseDialogState = {
    selectedId: this.props.currentContextId,
    isSwitching: false,
  };

  override async componentDidMount() {
    try {
      const answer = httpClient.httpGet("/api/lti/context/overviews");
      const courses = await answerReader.records(answer, fields);
      // The default applies just when nothing is selected yet: with "c2" selected, "c2" stays;
      // with undefined and the courses "c1" and "c2", it becomes "c1". An empty list leaves it
      // undefined.
      this.setState(({ selectedId = courses[0]?.contextId }) => ({ courses, selectedId }));
    } catch (error) {
      this.setState({ errorMessage: (error as Error).message });
    }
  }

  private readonly switchCourse = async () => {
    const { currentContextId, onClose } = this.props;
    const { selectedId } = this.state;
    // With no choice, or the course one is already in, there is nothing to post, so OK merely
    // closes the dialog.
    if (!selectedId || selectedId === currentContextId) {
      onClose();
      return;
    }
    this.setState({ isSwitching: true, errorMessage: undefined });
    try {
      await httpClient.httpPost("/api/lti/context/switch", selectedId, {
        "Content-Type": "text/plain",
      });
      // isSwitching stays true after success, which keeps the controls disabled until the reload
      // takes the page away. The catch sets it back, so that the user can try again.
      pageReload.now();
    } catch (error) {
      this.setState({ isSwitching: false, errorMessage: (error as Error).message });
    }
  };

  override render() {
    // A failed load leaves courses undefined: the progress ends because of the message, yet OK
    // stays disabled and cancelling remains. After a failed switch the courses are still there, so
    // OK works again.
    const { courses, selectedId, isSwitching, errorMessage } = this.state;
    return (
      <Modal show>
        <DialogFrame
          show
          title="Switch course"
          size="medium"
          style={{ ...modalService.getCenterStyle(), width: 440 }}
          message={errorMessage}
          isProgressing={isSwitching || (!courses && !errorMessage)}
          isOkDisabled={!courses || isSwitching}
          onOk={this.switchCourse}
          onCancel={this.props.onClose}
        >
          <div className="account-text">
            <p>Please select Course to switch:</p>
            <SelectBox
              width={400}
              focusOnMount
              ariaLabel="Course"
              disabled={!courses || isSwitching}
              data={courses?.map(({ contextId, contextLabel, contextTitle }) => ({
                key: contextId,
                value: joinNames(contextLabel, contextTitle),
              }))}
              value={selectedId}
              onChange={(id) => this.setState({ selectedId: id })}
            />
          </div>
        </DialogFrame>
      </Modal>
    );
  }
}
