/*
 * Puts the history list of one document into a frame without an overlay that can be moved and
 * resized. The frame reports its position and size, the state keeps them, and the next render
 * passes them back as style. Choosing an entry dispatches a request to open that version in a new
 * tab.
 */
import { Component } from "react";
import type { DocumentHistoryEntry } from "../../model/storeTypes.ts";
import { requestEditingDocument } from "../../services/documentOpener.ts";
import { DialogFrame } from "../../ui/DialogFrame.tsx";
import { appStore } from "../state/appStore.ts";
import { DocHistoryView } from "./DocHistoryView.tsx";

interface DocumentHistoryWindowProps {
  docId: string;
  docName: string;
  selectedDocId: string;
  onClose: () => void;
}

/** Floats above the workspace, which stays usable: versions are compared with the document. */
export class DocumentHistoryWindow extends Component<DocumentHistoryWindowProps> {
  /**
   * Starts near the right edge: in a window 1280 wide, x is 900, and a width of 340 leaves 40
   * pixels free. Below 380 the difference would be negative, so x stays 0.
   */
  override state = {
    pos: { x: Math.max(0, window.innerWidth - 380), y: 120 },
    size: { x: 340, y: 320 },
  };

  /**
   * The version is opened under its own key as the document id. The id and name of the document it
   * belongs to travel along in byHistory.
   */
  private readonly openVersion = ({ docKey, lastUpdated }: DocumentHistoryEntry) => {
    const { docId, docName } = this.props;
    const byHistory = { originalDocId: docId, docName, createdDate: lastUpdated };
    void appStore.dispatch(requestEditingDocument({ docId: docKey, newTab: true, byHistory }));
  };

  override render() {
    const { pos, size } = this.state;
    const { docId, docName, selectedDocId, onClose } = this.props;
    return (
      <DialogFrame
        show
        title="Document History"
        noOverlay
        showOk={false}
        showCancel={false}
        resizeAndMoveable={{ pos, size }}
        onPosSizeChange={(newPos, newSize) => this.setState({ pos: newPos, size: newSize })}
        style={{
          position: "fixed",
          left: pos.x,
          top: pos.y,
          width: size.x,
          height: size.y,
          minWidth: 300,
          minHeight: 200,
        }}
        onClose={onClose}
      >
        <DocHistoryView
          docId={docId}
          docName={docName}
          selectedDocId={selectedDocId}
          onRequestHistoryDoc={this.openVersion}
        />
      </DialogFrame>
    );
  }
}
