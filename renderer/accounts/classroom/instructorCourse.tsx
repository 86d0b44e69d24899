// What an instructor finds beside the documents: the students' work, and what was given to them.
import { Component, type ReactNode } from "react";
import { ConfirmDialog } from "../../ui/dialogs/ConfirmDialog.tsx";
import { modalService } from "../../ui/dialogs/modalService.tsx";
import { Icon } from "../../ui/icons/icons.tsx";
import { SidebarIcon } from "../../ui/icons/sidebarIcons.tsx";
import { AccessKeyDialog } from "./AccessKeyDialog.tsx";
import { CourseDocumentEntry } from "./CourseDocumentEntry.tsx";
import { CourseList } from "./CourseList.tsx";
import { getOpenButton, timeAgo } from "./courseControls.tsx";
import { ExpandableEntry } from "./ExpandableEntry.tsx";
import { LtiCourseAction } from "./LtiCourseAction.tsx";
import { ltiApi } from "./ltiApi.ts";
import type {
  CourseDockingManager,
  CoursePanel,
  CoursePanelProps,
  DocOpenRequest,
  LtiInsSDoc,
  LtiStudent,
} from "./types.ts";

/** The students of the course, each with a list below. */
function StudentListView({ renderStudent }: { renderStudent: (student: LtiStudent) => ReactNode }) {
  // getFullname is a const declared further down, which works because this body runs only on
  // rendering, when the whole module has been evaluated. The same text serves for a course without
  // students and for a filter that matches none.
  return (
    <CourseList
      load={ltiApi.fetchStudents}
      getName={getFullname}
      renderEntry={renderStudent}
      emptyText="No Record found"
      unmatchedText="No Record found"
    />
  );
}

const renderTitle = ({ fullname }: LtiStudent) => (
  <>
    <SidebarIcon name="person" />
    <span className="course-name">{fullname}</span>
  </>
);

/**
 * Two levels of loading: the students come first, and a student's shared documents are requested
 * when that row is first opened. The closure keeps the student at hand for openOf, since the
 * document entries don't name their owner here.
 */
function StudentsShareViewContainer({ dockingManager, selectedDocId }: CoursePanelProps) {
  return (
    <StudentListView
      renderStudent={(student) => (
        <ExpandableEntry
          title={renderTitle(student)}
          load={() => ltiApi.fetchStudentDocs(student.id)}
          emptyText="No Shared Documents"
          renderItem={({ id, name, lastUpdated }) => (
            <CourseDocumentEntry
              name={name}
              time={timeAgo(lastUpdated, "updated")}
              isOpen={id === selectedDocId}
              onOpen={() => openOf(dockingManager, student, id, "std-sdoc-current-ins")}
            />
          )}
        />
      )}
    />
  );
}

/**
 * Works like the shared view, but a submission has two ids: id for what was handed in and oid for
 * the document it was made from. With id "a" and oid "b", the entry is drawn as open when either
 * "a" or "b" is selected. Each has its own way to open and its own request type.
 */
function StudentsSubmitViewContainer({ dockingManager, selectedDocId }: CoursePanelProps) {
  return (
    <StudentListView
      renderStudent={(student) => (
        <ExpandableEntry
          title={renderTitle(student)}
          load={() => ltiApi.fetchStudentSubmitDocs(student.id)}
          emptyText="No Submitted Documents"
          renderItem={({ id, oid, name, createdDate }) => (
            <CourseDocumentEntry
              name={name}
              time={timeAgo(createdDate, "created")}
              isOpen={[id, oid].includes(selectedDocId)}
              onOpen={() => openOf(dockingManager, student, id, "doc-submit")}
              onOpenOriginal={() => openOf(dockingManager, student, oid, "original-doc-submit-ins")}
            />
          )}
        />
      )}
    />
  );
}

interface InsSDocViewState {
  /**
   * Id of the document whose key is shown; while it is absent the key dialog isn't mounted.
   */
  readonly keyShownFor?: string | undefined;
  /**
   * The whole entry rather than its id, because the question to the user also shows the name.
   */
  readonly confirmDeleteInsSDoc?: LtiInsSDoc | undefined;
}

const Modal = modalService.getModalDialog();

/** The documents distributed to the students; below each the students' copies. */
class InsSDocViewContainer extends Component<CoursePanelProps, InsSDocViewState> {
  override state: InsSDocViewState = {};
  /**
   * Needed to load the list again after a deletion, as the list keeps its entries to itself.
   */
  private list: CourseList<LtiInsSDoc> | null = null;

  override render() {
    // Named deleted, but it is the document the user is being asked about; nothing has been
    // removed yet.
    const { keyShownFor, confirmDeleteInsSDoc: deleted } = this.state;
    // The dialogs stand beside the list rather than in its rows, so they outlast a reload that
    // takes the rows down. The delete dialog's elements are created even while there is nothing to
    // delete, hence deleted?.name and the check in onOk. Whatever the reason a deletion fails, the
    // user gets the same message.
    return (
      <>
        <CourseList<LtiInsSDoc>
          ref={(list) => {
            this.list = list;
          }}
          load={ltiApi.fetchShareInsDocToStds}
          getName={({ name }) => name}
          renderEntry={this.renderDocument}
          emptyText="No Shared Documents"
        />
        {keyShownFor && (
          <AccessKeyDialog
            docId={keyShownFor}
            onClose={() => this.setState({ keyShownFor: undefined })}
          />
        )}
        <Modal show={!!deleted}>
          <ConfirmDialog
            show
            title="Delete shared document"
            okLabel="Delete"
            okVariant="danger"
            label={
              <>
                This shared Document: <b>{deleted?.name}</b> only can be deleted if NON of students
                have opened/interacted this document. Are you sure to delete?
              </>
            }
            onOk={(onSuccess, onError) =>
              deleted &&
              ltiApi
                .deleteInsSDoc(deleted.id)
                .then(onSuccess, () =>
                  onError(
                    "Could not delete this document as students have opened/interacted with this document",
                  ),
                )
            }
            onClose={(isDeleted) => {
              this.setState({ confirmDeleteInsSDoc: undefined });
              // Only a deletion that went through loads the list again; after a cancel the rows
              // stay as they are. Reloading removes the rows while the answer is on its way, so
              // rows that were open come back closed.
              if (isDeleted) void this.list?.reload();
            }}
          />
        </Modal>
      </>
    );
  }

  /**
   * An arrow property, because it is handed to CourseList as a plain function and still needs this
   * for the props and for setState.
   */
  private readonly renderDocument = (doc: LtiInsSDoc): ReactNode => {
    const { dockingManager, selectedDocId } = this.props;
    const { id, name, createdDate, needAccessKey } = doc;
    // Opening the original and showing the key are possible on a closed row, while Delete is among
    // the openActions and appears only once the row is open. In a student's copy, id identifies
    // the student and docId the document: that is why openOf gets the copy in the place of a
    // student and copy.docId separately. A copy without an updatedDate makes timeAgo return null,
    // and "not modified" is shown instead.
    return (
      <ExpandableEntry
        title={
          <>
            <SidebarIcon name={id === selectedDocId ? "documentOutlined" : "copies"} />
            {needAccessKey && <Icon name="lock" size={12} />}
            <span className="course-name">{name}</span>
            {timeAgo(createdDate, "created")}
          </>
        }
        actions={
          <>
            {getOpenButton(
              () =>
                dockingManager.raiseAction({
                  type: "open",
                  docId: id,
                  rq: { type: "ins-sdoc-original", session: {} },
                }),
              "Open Original",
            )}
            {needAccessKey && getOpenButton(() => this.setState({ keyShownFor: id }), "Show Key")}
          </>
        }
        openActions={
          <button
            type="button"
            className="sidebar-button"
            title="Delete"
            aria-label="Delete"
            onClick={() => this.setState({ confirmDeleteInsSDoc: doc })}
          >
            <SidebarIcon name="trash" width={12} />
          </button>
        }
        load={() => ltiApi.fetchStudentDocsByInsSDoc(id)}
        getItemName={getFullname}
        emptyText="No Student's Documents"
        renderItem={(copy) => (
          <CourseDocumentEntry
            name={`by ${copy.fullname}`}
            time={
              timeAgo(copy.updatedDate, "updated") ?? (
                <span className="course-time">not modified</span>
              )
            }
            isOpen={copy.docId === selectedDocId}
            onOpen={() => openOf(dockingManager, copy, copy.docId, "ins-sdoc")}
          />
        )}
      />
    );
  };
}

/**
 * Asks only for a fullname, so it serves both the students and the copies of a distributed
 * document.
 */
const getFullname = ({ fullname }: { readonly fullname: string }) => fullname;

/**
 * Turns a click on a student's document into an "open" action for the docking manager; the type
 * says in what relation the document stands to the course.
 */
function openOf(
  dockingManager: CourseDockingManager,
  { id: stdId, fullname: ownerFullname }: LtiStudent,
  docId: string,
  type: DocOpenRequest["type"],
) {
  // A document that the student shared is found without naming the student.
  const owner = type === "std-sdoc-current-ins" ? undefined : stdId;
  // For student { id: "s1", fullname: "Grace Hopper" }, type "doc-submit" gives stdId "s1", while
  // "std-sdoc-current-ins" leaves stdId undefined. The session carries the name "Grace Hopper" in
  // both cases.
  const rq: DocOpenRequest = { type, stdId: owner, session: { ownerFullname } };
  dockingManager.raiseAction({ type: "open", docId, rq });
}

/**
 * A panel can be looked up by its key, so keys must stay distinct; name is the text that goes with
 * it.
 */
const coursePanels: readonly CoursePanel[] = [
  { key: "students", name: "Students/Shared", View: StudentsShareViewContainer },
  { key: "studentsSubmit", name: "Students/Submit", View: StudentsSubmitViewContainer },
  { key: "insSDocs", name: "Ins Shared Docs", View: InsSDocViewContainer },
];

/**
 * Bundles the panels with the course menu. The menu component isn't specific to instructors: it
 * picks its items by the initLtiRole it is given.
 */
export const instructorCourse = { coursePanels, LtiCourseAction };
