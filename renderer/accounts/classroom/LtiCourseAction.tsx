/*
 * Draws the Course Action menu and the dialogs its commands open. The role fixes the menu's items;
 * run asks the docking manager for the current document and copies what a dialog needs into state,
 * from which renderDialog draws the dialog. Requests therefore concern the document that was
 * current when the command was chosen, even if another one is selected while the dialog is open.
 * Clearing the dialog state closes it.
 */
import { Component, type ReactNode } from "react";
import { logService } from "../../model/environment/logService.ts";
import { stringifyForSave } from "../../model/records/savedDocument.ts";
import type { DocumentInfo } from "../../model/records/storeTypes.ts";
import { FormField, TextInput } from "../../ui/controls/formParts.tsx";
import { InfoIconTooltip } from "../../ui/controls/InfoIconTooltip.tsx";
import { DocumentNameDialog } from "../../ui/dialogs/DocumentNameDialog.tsx";
import { modalService } from "../../ui/dialogs/modalService.tsx";
import { SidebarIcon } from "../../ui/icons/sidebarIcons.tsx";
import { MenuButton } from "../../ui/menus/MenuButton.tsx";
import type { MenuItem } from "../../ui/menus/MenuList.tsx";
import "./classroom.css";
import { ltiApi, type SubmissionType } from "./ltiApi.ts";
import { PrepareSharedDocDialog } from "./PrepareSharedDocDialog.tsx";
import type { CourseDockingManager, CourseRole } from "./types.ts";

interface LtiCourseActionProps {
  readonly initLtiRole: CourseRole;
  readonly dockingManager: CourseDockingManager;
}

interface NamedDocument {
  readonly docId: string;
  readonly docName: string;
}

/**
 * The type field tells the variants apart and lets renderDialog narrow to the right fields. As the
 * state holds a single value of this type, two of these dialogs can't be open together.
 */
type CourseDialog =
  | ({ readonly type: "distribute"; readonly accessKey: string } & NamedDocument)
  | { readonly type: "share-to-instructor"; readonly docId: string; readonly isShared: boolean }
  | ({
      readonly type: "submit";
      /** The text as it was when the menu was used. */
      readonly docData: string;
      readonly docType: SubmissionType;
    } & NamedDocument);

interface LtiCourseActionState {
  readonly dialog?: CourseDialog | undefined;
}

type CourseCommand = "distribute-docs" | "share-to-instructor" | "submit-doc" | "show-panel";

const Modal = modalService.getModalDialog();

/** What a member of a course can do with the open document. */
export class LtiCourseAction extends Component<LtiCourseActionProps, LtiCourseActionState> {
  override state: LtiCourseActionState = {};

  /**
   * Built once per instance, so a later change of initLtiRole has no effect on the menu. The
   * document is different: disabled and display are functions that ask for the current one
   * whenever they are called, so they follow a switch of tabs.
   */
  private readonly items: readonly MenuItem<CourseCommand>[] =
    this.props.initLtiRole === "instructor"
      ? [
          {
            value: "distribute-docs",
            display: "Distribute Current Document to Students",
            disabled: () => !isOwn(this.getDocument()),
          },
          { value: "show-panel", display: "Show Students/Docs Panel" },
        ]
      : [
          {
            value: "share-to-instructor",
            // The same command shares or unshares, depending on the document, so its label has to
            // be worked out from the document too.
            display: () =>
              isSharedToInstructor(this.getDocument()) ? (
                <span>
                  <b>Unshare</b> Current Document to Instructor
                </span>
              ) : (
                "Share Current Document to Instructor"
              ),
            disabled: () => !isOwn(this.getDocument()),
          },
          { value: "submit-doc", display: "Submit Current Document To Instructor" },
          { value: "show-panel", display: "Show Students/Docs Panel" },
        ];

  private getDocument() {
    return this.props.dockingManager.requestCurrentDocumentInfo();
  }

  private readonly close = () => this.setState({ dialog: undefined });

  private readonly run = (command: CourseCommand) => {
    // Handled before the document is fetched, because the panel can be opened with no document at
    // hand.
    if (command === "show-panel") {
      this.props.dockingManager.openContainer();
      return;
    }
    const document = this.getDocument();
    if (!document) return;
    // A document without a name gives "", so the name dialogs start with an empty name instead of
    // undefined.
    const { id: docId, name: docName = "", model, ltiRequest } = document;
    switch (command) {
      case "distribute-docs":
        return this.setState({ dialog: { type: "distribute", docId, docName, accessKey: "" } });
      case "share-to-instructor": {
        // Fixed here for the life of the dialog, so its action can't flip from share to unshare
        // while the request is under way.
        const isShared = isSharedToInstructor(document);
        return this.setState({ dialog: { type: "share-to-instructor", docId, isShared } });
      }
      case "submit-doc": {
        // Taken now, so that edits made while the name dialog is open don't get into the
        // submission.
        const docData = stringifyForSave(model);
        // A document that carries an ltiRequest was opened from the course and is submitted under
        // its own type.
        const docType = ltiRequest ? "lti-ins-doc" : "normal";
        // Until it is loaded there is nothing to hand in.
        if (!docData) return;
        return this.setState({ dialog: { type: "submit", docId, docName, docData, docType } });
      }
    }
  };

  override render() {
    const { dialog } = this.state;
    return (
      <div className="course-action no-print">
        <MenuButton<CourseCommand>
          icon={<SidebarIcon name="graduation" width={16} />}
          label="Course Action"
          containerStyle={{ width: 280 }}
          items={this.items}
          onItemSelect={this.run}
        />
        {dialog && this.renderDialog(dialog)}
      </div>
    );
  }

  private renderDialog(dialog: CourseDialog): ReactNode {
    // Each variant has a docId, so it can be read before the switch narrows the type.
    const { docId } = dialog;
    switch (dialog.type) {
      case "distribute":
        // The key being typed is part of the dialog state: each change stores a copy of the dialog
        // with the new accessKey, and onOk sends the one from the latest render. If the field is
        // left alone, an empty string is sent.
        return (
          <Modal show>
            <DocumentNameDialog
              title="Share document with students"
              okLabel="Share"
              label="Name of Document is shared to Student:"
              documentName={dialog.docName}
              placeHolder={
                <AccessKeyField
                  value={dialog.accessKey}
                  onChange={(accessKey) => this.setState({ dialog: { ...dialog, accessKey } })}
                />
              }
              onOk={(name) =>
                tell("Error on Creating Shared Document", () =>
                  ltiApi.shareInsToStd(docId, name, dialog.accessKey),
                )
              }
              onClose={this.close}
            />
          </Modal>
        );
      case "submit":
        // onOk returns the promise of tell, so a failed request reaches the name dialog as a
        // rejection with the message for the user. The name comes from the dialog, while type, id
        // and text are those stored by run.
        return (
          <Modal show>
            <DocumentNameDialog
              title="Submit document"
              okLabel="Submit"
              label="Name of Document is submitted to Instructor:"
              documentName={dialog.docName}
              onOk={(name) =>
                tell("Error on Submitting Document", () =>
                  ltiApi.submitDoc(dialog.docType, docId, name, dialog.docData),
                )
              }
              onClose={this.close}
            />
          </Modal>
        );
      case "share-to-instructor":
        // Closing this dialog within its first 200 ms cancels the request; after that the request
        // runs on and onDone is still called. The action is therefore raised in any case, while
        // the state is cleared only if it still holds this very dialog object.
        return (
          <PrepareSharedDocDialog
            docId={docId}
            action={dialog.isShared ? "unshare" : "share"}
            onDone={(shared) => {
              // Another dialog may be open by now.
              this.setState((state) => (state.dialog === dialog ? { dialog: undefined } : null));
              this.props.dockingManager.raiseAction({ type: "share-to-ins", docId, shared });
            }}
            onClose={this.close}
          />
        );
    }
  }
}

interface AccessKeyFieldProps {
  readonly value: string;
  readonly onChange: (key: string) => void;
}

function AccessKeyField({ value, onChange }: AccessKeyFieldProps) {
  return (
    <div className="course-key-field">
      <FormField
        label="Access Key:"
        labelWidth={80}
        action={
          <InfoIconTooltip msg="With protected key, only students have this key are able to access" />
        }
      >
        <TextInput
          style={{ width: 150 }}
          autoComplete="off"
          spellCheck={false}
          value={value}
          onChange={(event) => onChange(event.target.value)}
        />
      </FormField>
    </div>
  );
}

/** Neither a document of the course nor somebody else's. */
function isOwn(document: DocumentInfo | undefined): boolean {
  // No document counts as not own, which disables the items that depend on it. With { id: "d1" }
  // alone the result is true; adding an ltiRequest or notOwner makes it false.
  return !!document && !document.ltiRequest && !document.notOwner;
}

function isSharedToInstructor(document: DocumentInfo | undefined): boolean {
  // The flag is ignored on a document opened from the course, so the label stays at "Share" there,
  // next to isOwn disabling the item.
  return !!document && !document.ltiRequest && !!document.isLTISharedToIns;
}

/** The service's reason is for the log, the message for the user. */
async function tell(message: string, request: () => Promise<unknown>): Promise<void> {
  // The answer's value is dropped: callers learn only that it worked, or get a rejection.
  // Rethrowing matters, since swallowing the error would make a failed request look like a
  // success.
  try {
    await request();
  } catch (error) {
    logService.error(error);
    throw new Error(message);
  }
}
