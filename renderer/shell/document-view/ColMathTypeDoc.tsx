/*
 * Puts the document view inside the collaboration adapter, whose render callback adds the props of
 * a session to those of the owner. The owner and the adapter get the same view instance through
 * one ref function. Questions about the session go from the methods here to the adapter.
 */
import { Component, createRef, type ReactNode } from "react";
import { ColAdapter } from "../../collaboration/ColAdapter.tsx";
import type { RawModelJsonAnswer } from "../../collaboration/sessionTypes.ts";
import type { EditorModel } from "../../model/records/types.ts";
import { MathTypeDoc, type MathTypeDocProps } from "./MathTypeDoc.tsx";

interface ColMathTypeDocProps extends MathTypeDocProps {
  readonly onMathTypeRef: (view: MathTypeDoc | null) => void;
  readonly requestReloadDoc: () => void;
  /** The text that the store has of the document. */
  readonly requestRawModelJson: () => string;
  readonly onColRootModelChange: (model: EditorModel) => void;
  readonly onKeepCopy: (model: EditorModel) => Promise<void>;
}

/** The view of any open document: by itself, or within a session in which several people write. */
export class ColMathTypeDoc extends Component<ColMathTypeDocProps> {
  private readonly adapter = createRef<ColAdapter>();
  /** One function for good: React would detach the view for each new one. */
  private setView: ((view: MathTypeDoc | null) => void) | undefined;

  /**
   * False as long as the adapter isn't mounted, so callers need no check of their own.
   */
  isInColMode = (): boolean => !!this.adapter.current?.isInColMode();

  hasUnsentChanges = (): boolean => !!this.adapter.current?.hasUnsentChanges();

  requestColModeSave = async (): Promise<void> => this.adapter.current?.requestColModeSave();

  /**
   * Expects a document with colInfo and throws for one without. The store is asked for its text
   * only if colInfo isn't marked as having an empty model.
   */
  private readonly handleRequestRawModelJson = (): RawModelJsonAnswer => {
    const { colInfo } = this.props.activeLoadedDocumentData;
    if (!colInfo) throw new Error("ColInfo is missing");
    return colInfo.emptyModelAttachedToColInfo
      ? { status: "empty" }
      : { status: "exists", json: this.props.requestRawModelJson() };
  };

  override render(): ReactNode {
    const {
      onColRootModelChange,
      onKeepCopy,
      onMathTypeRef,
      requestRawModelJson,
      requestReloadDoc,
      ...viewProps
    } = this.props;
    return (
      <ColAdapter
        ref={this.adapter}
        activeLoadedDocumentData={viewProps.activeLoadedDocumentData}
        hidden={viewProps.hidden}
        onColRootModelChange={onColRootModelChange}
        onKeepCopy={onKeepCopy}
        onRequestRawModelJson={this.handleRequestRawModelJson}
        requestReloadDoc={requestReloadDoc}
        renderMathType={({ onMtRef, ...colProps }) => {
          // The owner's handler is read from the props at each call and may change, but onMtRef
          // stays the one of the first call.
          this.setView ??= (view) => {
            this.props.onMathTypeRef(view);
            onMtRef(view);
          };
          // The session's props are spread last, so they win over the owner's of the same name.
          return <MathTypeDoc key="mt-doc" ref={this.setView} {...viewProps} {...colProps} />;
        }}
      />
    );
  }
}
