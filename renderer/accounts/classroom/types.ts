// A course of a learning platform, as the service tells it, and what its panels ask of the workspace.
import type { ComponentType } from "react";
import type { DocumentInfo, LtiRequest } from "../../model/records/storeTypes.ts";

export type CourseRole = "instructor" | "student";

export interface LtiStudent {
  readonly id: string;
  readonly fullname: string;
}

/** A document that one student shared with the instructor. */
export interface LtiStudentSDoc {
  readonly id: string;
  readonly name: string;
  readonly lastUpdated?: number | string | undefined;
}

/** A document that the instructor distributed to the students. */
export interface LtiInsSDoc {
  readonly id: string;
  /** The instructor's original; told to students only. */
  readonly oid?: string | undefined;
  readonly name: string;
  readonly createdDate?: number | string | undefined;
  readonly needAccessKey?: boolean | undefined;
}

/** One student's copy of a distributed document. */
export interface LtiInsSDocCopy {
  /** The student's. */
  readonly id: string;
  readonly fullname: string;
  readonly docId: string;
  /** Absent until the student changes it. */
  readonly updatedDate?: number | string | undefined;
}

export interface LtiSubmitDoc {
  readonly id: string;
  /** What it was submitted from. */
  readonly oid: string;
  readonly name: string;
  readonly createdDate?: number | string | undefined;
}

/** How a document of the course is read. The service answers each kind from its own address. */
export interface DocOpenRequest extends LtiRequest {
  readonly type:
    | "ins-sdoc-current-std"
    | "ins-sdoc-original"
    | "doc-submit-current-std"
    | "original-doc-submit-current-std"
    | "std-sdoc-current-ins"
    | "ins-sdoc"
    | "doc-submit"
    | "original-doc-submit-ins";
}

export type DockElementAction =
  | { readonly type: "open"; readonly docId: string; readonly rq: DocOpenRequest }
  | { readonly type: "share-to-ins"; readonly docId: string; readonly shared: boolean };

/** What the panels and the menu of a course can have done around them. */
export interface CourseDockingManager {
  raiseAction(action: DockElementAction): void;
  requestCurrentDocumentInfo(): DocumentInfo | undefined;
  /** Shows the panels again. */
  openContainer(): void;
}

export interface CoursePanelProps {
  readonly dockingManager: CourseDockingManager;
  /** The document in the selected tab. */
  readonly selectedDocId: string;
}

export interface CoursePanel {
  readonly key: string;
  readonly name: string;
  readonly View: ComponentType<CoursePanelProps>;
}
