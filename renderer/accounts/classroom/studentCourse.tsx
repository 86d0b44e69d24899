// What a student finds beside the documents: those of the instructor, and what was submitted.
import { Component, type ReactNode } from "react";
import { Icon } from "../../ui/icons/icons.tsx";
import { AccessKeyPopup } from "./AccessKeyPopup.tsx";
import { CourseDocumentEntry } from "./CourseDocumentEntry.tsx";
import { CourseList } from "./CourseList.tsx";
import { timeAgo } from "./courseControls.tsx";
import { LtiCourseAction } from "./LtiCourseAction.tsx";
import { ltiApi } from "./ltiApi.ts";
import type { CoursePanel, CoursePanelProps, DocOpenRequest, LtiInsSDoc } from "./types.ts";

/** Keys that the service accepted, by document. They are gone with the page. */
const accessKeyCache = new Map<string, string>();
/**
 * Both panels put this same object into the requests they raise.
 */
const session = { ownerFullname: "" };

interface InsSDocViewState {
  /** What waits for its key. */
  readonly asked?: { readonly doc: LtiInsSDoc; readonly isOriginal: boolean } | undefined;
}

/** The documents that the instructor distributed. The student works in a copy of each. */
class InsSDocViewContainer extends Component<CoursePanelProps, InsSDocViewState> {
  /**
   * Nothing is asked at first. `openDoc` sets `asked` when a key is missing, and the popup's
   * `onClose` clears it.
   */
  override state: InsSDocViewState = {};

  /**
   * Either raises the "open" action or, when a needed key isn't known yet, stores the wish in the
   * state and stops. The popup then calls this again with the same arguments once the key is
   * cached.
   */
  private openDoc(doc: LtiInsSDoc, isOriginal: boolean) {
    // With id "a" and oid "b", the original opens as "b" and the student's copy as "a". A document
    // without an oid uses its id for both.
    const docId = isOriginal ? (doc.oid ?? doc.id) : doc.id;
    // The comparison with undefined below lets an empty cached key count as known.
    const accessKey = accessKeyCache.get(docId);
    if (doc.needAccessKey && accessKey === undefined) {
      this.setState({ asked: { doc, isOriginal } });
      return;
    }
    // The type has to fit the id chosen above, as it tells which of the two documents that id
    // names.
    const type = isOriginal ? "ins-sdoc-original" : "ins-sdoc-current-std";
    const rq: DocOpenRequest = { type, session, accessKey };
    this.props.dockingManager.raiseAction({ type: "open", docId, rq });
  }

  private readonly renderEntry = (doc: LtiInsSDoc): ReactNode => {
    const { selectedDocId } = this.props;
    // The map is no React state, so adding a key to it renders nothing by itself. The icon shows
    // what was cached when the entry was rendered.
    const isUnlocked = accessKeyCache.has(doc.id);
    return (
      <CourseDocumentEntry
        name={doc.name}
        time={timeAgo(doc.createdDate, "created")}
        mark={doc.needAccessKey && <Icon name={isUnlocked ? "unlock" : "lock"} size={12} />}
        isOpen={[doc.id, doc.oid].includes(selectedDocId)}
        onOpen={() => this.openDoc(doc, false)}
        onOpenOriginal={() => this.openDoc(doc, true)}
      />
    );
  };

  override render() {
    const { asked } = this.state;
    return (
      <>
        <CourseList
          load={ltiApi.fetchShareInsDocToStds}
          getName={getName}
          renderEntry={this.renderEntry}
          emptyText="No Shared Documents"
        />
        {asked && (
          <AccessKeyPopup
            openWithKey={async (key) => {
              // Both values come from the `asked` of this rendering, so the document that gets
              // opened is the one the key was asked for.
              const { doc, isOriginal } = asked;
              // A refused key throws here, so it is neither cached nor used for opening.
              await ltiApi.verifyAccessKey(doc.id, key);
              // The key is stored under the id and, if there is one, the oid, because `openDoc`
              // looks it up under either. This must precede `openDoc`, which would otherwise ask
              // again.
              accessKeyCache.set(doc.id, key);
              if (doc.oid) accessKeyCache.set(doc.oid, key);
              this.openDoc(doc, isOriginal);
            }}
            onClose={() => this.setState({ asked: undefined })}
          />
        )}
      </>
    );
  }
}

/** What the student handed in. */
function DocSubmitViewContainer({ dockingManager, selectedDocId }: CoursePanelProps) {
  // Id and type go in pairs: `id` with the submitted document, `oid` with the one it was submitted
  // from. No access key is involved here.
  const open = (docId: string, type: DocOpenRequest["type"]) =>
    dockingManager.raiseAction({ type: "open", docId, rq: { type, session } });
  return (
    <CourseList
      load={ltiApi.fetchSubmitDocs}
      getName={getName}
      emptyText="No Submitted Documents"
      renderEntry={({ id, oid, name, createdDate }) => (
        <CourseDocumentEntry
          name={name}
          time={timeAgo(createdDate, "created")}
          isOpen={[id, oid].includes(selectedDocId)}
          onOpen={() => open(id, "doc-submit-current-std")}
          onOpenOriginal={() => open(oid, "original-doc-submit-current-std")}
        />
      )}
    />
  );
}

/**
 * Standing outside the components, this stays the same function from one rendering to the next.
 */
const getName = ({ name }: { readonly name: string }) => name;

const coursePanels: readonly CoursePanel[] = [
  { key: "insSDocs", name: "Ins Shared Docs", View: InsSDocViewContainer },
  { key: "submitDocs", name: "Submitted Docs", View: DocSubmitViewContainer },
];

export const studentCourse = { coursePanels, LtiCourseAction };
