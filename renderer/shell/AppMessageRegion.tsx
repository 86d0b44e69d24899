/*
 * Draws the stack of notices above a document or an empty workspace, from one object that carries
 * both the messages and the callbacks that close them. It keeps no state: a close mark calls the
 * owner's callback, and the notice goes once new props come without its message. Several notices
 * can show at once, in a fixed order from the offline warning down to colInfo.
 */
import type { ReactNode } from "react";
import "./AppMessageRegion.css";
import { type AppInfoMessages, appInfoMessagesUtil } from "./appInfoMessages.ts";
import "./elements.ts";
import { MessageCard } from "./MessageCard.tsx";
import { makeRoom } from "./makeRoom.ts";

interface AppMessageRegionProps {
  /** Pixels from the top of the workspace. */
  readonly top: number;
  /** The document whose error its close mark clears; "none" for the workspace. */
  readonly documentId: string;
  /**
   * The callbacks for the document error and for colInfo take documentId, because those two belong
   * to a document. The other close callbacks are called without an id.
   */
  readonly appInfoMessages: AppInfoMessages;
}

/** Warnings and errors above the document. */
export function AppMessageRegion({ top, documentId, appInfoMessages }: AppMessageRegionProps) {
  // With nothing to show, not even the empty region element is drawn. A new kind of message must
  // be known to this check too, or it stays unseen when it is the only one.
  if (!appInfoMessagesUtil.anyInfoNeedToDisplayed(appInfoMessages)) return null;
  const { activeDocumentError: error, maintainInfo, newVersion } = appInfoMessages;
  const { tolvaneImportErrorMessage, unsavedDocuments } = appInfoMessages;
  // These two stay until the user has reacted to them.
  const isErrorClosable = !error?.notLoggedIn && !error?.saveConflict;
  return (
    <warning-error-region ref={makeMessageRoom} style={{ top }}>
      {appInfoMessages.networkOffline && (
        <AppMessageItem type="warning" smallerFont>
          Your network appears to be offline
        </AppMessageItem>
      )}
      {error && (
        <AppMessageItem
          type="error"
          smallerFont
          onClose={
            isErrorClosable ? () => appInfoMessages.onClearDocumentError(documentId) : undefined
          }
        >
          {error.message}
        </AppMessageItem>
      )}
      {maintainInfo && (
        <AppMessageItem type="info" onClose={appInfoMessages.onMaintainClose}>
          {"Tolvane maintenance plan:\nWebsite will be unavailable on "}
          <b>{new Date(maintainInfo.startTime).toLocaleString()}</b>
          {", for "}
          <b>{maintainInfo.durationInHours}</b>
          {" hours. "}
          {maintainInfo.reason && `\n Reason: ${maintainInfo.reason}`}
        </AppMessageItem>
      )}
      {appInfoMessages.dataBackupInfo && (
        <AppMessageItem type="warning" smallerFont onClose={appInfoMessages.onDataBackupInfoClose}>
          {appInfoMessages.dataBackupInfo}
        </AppMessageItem>
      )}
      {unsavedDocuments && (
        <AppMessageItem
          type="warning"
          smallerFont
          onClose={appInfoMessages.onUnsavedDocumentsClose}
        >
          The program ended before all changes were saved. The saved texts are safe, and the changed
          ones were kept. To go on with them, please open:{" "}
          {unsavedDocuments.map(({ name }) => `"${name}"`).join(", ")}
        </AppMessageItem>
      )}
      {tolvaneImportErrorMessage && (
        <AppMessageItem
          type="error"
          smallerFont
          onClose={appInfoMessages.onTolvaneImportErrorMessageClose}
        >
          {tolvaneImportErrorMessage}
        </AppMessageItem>
      )}
      {appInfoMessages.archiveInfo && (
        <AppMessageItem type="info" smallerFont onClose={appInfoMessages.onArchiveInfoClose}>
          {appInfoMessages.archiveInfo}
        </AppMessageItem>
      )}
      {newVersion && (
        <AppMessageItem type="info" smallerFont onClose={appInfoMessages.onNewVersionClose}>
          Tolvane Notebook {newVersion.version} is available.{" "}
          {newVersion.address && (
            <a href={newVersion.address} target="_blank" rel="noopener noreferrer">
              Open its page
            </a>
          )}
        </AppMessageItem>
      )}
      {appInfoMessages.colInfo && (
        <AppMessageItem type="warning" onClose={() => appInfoMessages.onColInfoClose(documentId)}>
          {appInfoMessages.colInfo}
        </AppMessageItem>
      )}
    </warning-error-region>
  );
}

/**
 * Defined outside the component so that the ref keeps its identity. A function made during render
 * would be a new ref at each drawing, and React would detach and attach it every time.
 */
const makeMessageRoom = (region: HTMLElement) => makeRoom(region, "--message-room");

interface AppMessageItemProps {
  readonly type: "error" | "warning" | "info";
  readonly smallerFont?: boolean;
  /**
   * Left undefined for the offline warning, which goes when networkOffline does, and for an error
   * the user has to react to.
   */
  readonly onClose?: (() => void) | undefined;
  readonly children: ReactNode;
}

/**
 * The type is passed on twice, as the card's type and as its element name; the layout test finds
 * an error card by that name. The text is 12 pixels with smallerFont and 13 without.
 */
function AppMessageItem({ type, smallerFont, onClose, children }: AppMessageItemProps) {
  return (
    <MessageCard
      type={type}
      element={type}
      style={{ fontSize: smallerFont ? 12 : 13 }}
      onClose={onClose}
    >
      {children}
    </MessageCard>
  );
}
