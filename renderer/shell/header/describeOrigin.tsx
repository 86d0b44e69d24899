/*
 * Turns the sharing, history and course fields of a loaded document into one explanation, or into
 * nothing for a plain document, in which case the tab shows no icon. The first matching case wins,
 * so the order of the checks decides what is told when several fields are set.
 */
import type { ReactNode } from "react";
import type { LoadedDocument, LtiContext } from "../../model/records/storeTypes.ts";

/** What a reader should know of a document that isn't simply the user's own. */
export function describeOrigin(document: LoadedDocument): ReactNode {
  const { colInfo, isShared, isLTISharedToIns, historyInfo, ltiContext } = document;
  // Collaboration comes first: a document with colInfo that is also marked isShared is described
  // by its live access, not as a readonly snapshot.
  if (colInfo) {
    const access = colInfo.writeable ? "Read/Write" : "Readonly";
    return `This Document is shared to other people via shared link (Realtime Collboration ${access}).`;
  }
  // Both flags must be tested together before each alone, or the check for isShared would hide
  // that instructors can modify the document.
  if (isShared && isLTISharedToIns) {
    return (
      <>
        - This Document is shared to other people via shared link (readonly).
        <br />- This Document is shared to Instructor (able to modify).
      </>
    );
  }
  if (isShared) {
    return "This Document is shared to other people via shared link (as snapshot readonly).";
  }
  if (isLTISharedToIns) return "This Document is shared to Instructor (able to modify).";
  if (historyInfo) {
    // Given in UTC, while the tab's title shows the same date in local time.
    const date = new Date(historyInfo.createDate).toUTCString();
    return `This is history snapshot version. ${date}`;
  }
  return ltiContext && describeCourseWork(ltiContext);
}

function describeCourseWork({ type, session }: LtiContext): ReactNode {
  // A missing session leaves the name undefined, and the bold element is then empty. Only
  // "original-submit-doc" has its own wording for that.
  const { ownerFullname } = session ?? {};
  const owner = <b>{ownerFullname}</b>;
  switch (type) {
    case "ins-sdoc":
      return (
        <>
          This Document is original from Instructor, then it is shared/assigned as a copy to
          Student: {owner}
        </>
      );
    case "ins-sdoc-current-std":
      return "This Document is original from Instructor, then it is shared/assigned as a copy to you (as Student)";
    case "std-sdoc-current-ins":
      return <>This Document is shared from Student: {owner}</>;
    case "submit-doc-current-std":
      return "Document is submitted, and can only be changed by Instructor";
    case "submit-doc-for-ins":
      return <>This Document is submitted from Student: {owner}</>;
    case "original-submit-doc":
      return ownerFullname ? (
        <>Original Document is submitted from Student: {owner}</>
      ) : (
        "Original Document is submitted (Readonly)"
      );
    default:
      return "Original Document is shared by Instructor to Student (Readonly)";
  }
}
