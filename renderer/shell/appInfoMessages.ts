import type { ReactNode } from "react";
import type { DocumentNode, MaintainInfo } from "../model/records/storeTypes.ts";
import type { DocumentError } from "../workspace/types.ts";

/** What the workspace has to say above the documents, with what closes it. */
export interface AppInfoMessages {
  readonly activeDocumentError?: Partial<DocumentError> | undefined;
  readonly networkOffline?: boolean | undefined;
  readonly maintainInfo?: MaintainInfo | undefined;
  /** The backups have grown large. */
  readonly dataBackupInfo?: ReactNode;
  /** An earlier run ended before it could save these. */
  readonly unsavedDocuments?: readonly DocumentNode[] | undefined;
  readonly tolvaneImportErrorMessage?: string | undefined;
  /** What becomes of a file that documents are saved to or come from. */
  readonly archiveInfo?: string | undefined;
  readonly newVersion?: NewVersion | undefined;
  /** Why a shared document can't be written in. */
  readonly colInfo?: string | undefined;
  readonly onClearDocumentError: (documentId: string) => void;
  readonly onMaintainClose: () => void;
  readonly onDataBackupInfoClose: () => void;
  readonly onUnsavedDocumentsClose: () => void;
  readonly onTolvaneImportErrorMessageClose: () => void;
  readonly onArchiveInfoClose: () => void;
  readonly onNewVersionClose: () => void;
  readonly onColInfoClose: (documentId: string) => void;
}

/** The host has heard of it, and perhaps of where it can be had. */
export interface NewVersion {
  readonly version: string;
  readonly address?: string | undefined;
}

const shownFields = [
  "activeDocumentError",
  "maintainInfo",
  "dataBackupInfo",
  "unsavedDocuments",
  "tolvaneImportErrorMessage",
  "archiveInfo",
  "newVersion",
  "colInfo",
  "networkOffline",
] as const;

/** The service tells its reasons by these sentences alone. One that isn't here is shown as it comes. */
const collaborationAccess: ReadonlyMap<string | undefined, string> = new Map([
  [
    "Number of sessions exceeded, current document is READ-ONLY. If you're owner, please turn off sharing to update Document",
    "This document is read-only because the collaboration service has reached its session limit. Try reloading later. If you own the document, you can turn off collaboration sharing to edit it on your own.",
  ],
  [
    "As many users connected, realtime document updating is DISABLED, current document is only a snapshot",
    "This document is a read-only snapshot because the collaboration session has reached its connection limit. Live changes will not appear here. Reload after another participant disconnects to try joining again.",
  ],
  [
    "As many users connected to update Document, Current Document is in READONLY mode",
    "You have read-only access because this collaboration session has reached its editor limit. Reload after another editor disconnects to try joining as an editor.",
  ],
]);

export const appInfoMessagesUtil = {
  anyInfoNeedToDisplayed: (messages: AppInfoMessages): boolean =>
    shownFields.some((field) => messages[field]),

  /** The workspace's messages as one tab shows them: with its own error in place of another's. */
  mergeWithLoadingError(
    messages: AppInfoMessages,
    tabError?: Partial<DocumentError>,
    colMessage?: string,
  ): AppInfoMessages {
    const { activeDocumentError: common } = messages;
    return {
      ...messages,
      activeDocumentError: common?.notLoggedIn
        ? { ...tabError, notLoggedIn: true, message: common.message }
        : tabError,
      colInfo: appInfoMessagesUtil.describeCollaborationAccess(colMessage),
    };
  },

  /** Says what the reader can do where the service only gives its reason. */
  describeCollaborationAccess: (text?: string): string | undefined =>
    collaborationAccess.get(text) ?? text,

  /** Whether two records show different things; their callbacks don't count. */
  anyChange: (a: AppInfoMessages, b: AppInfoMessages): boolean =>
    a !== b && shownFields.some((field) => a[field] !== b[field]),
};
