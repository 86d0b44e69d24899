import { Component, type ReactNode } from "react";
import "../../editor-view/elements.ts";
import { httpClient } from "../../services/httpClient.ts";
import { Button } from "../../ui/controls/Button.tsx";
import "./DocumentGuard.css";

interface DocumentGuardProps {
  readonly onFailure: () => void;
  readonly onReload: () => void;
  /** The document stood on the page and was written in, so its stored text is sound. */
  readonly hasOwnWork: () => boolean;
  readonly children: ReactNode;
}

/**
 * Stands around the view of one document. When that can't be drawn, a message takes its place, and
 * the rest of the window goes on.
 */
export class DocumentGuard extends Component<DocumentGuardProps, { readonly hasFailed: boolean }> {
  override state = { hasFailed: false };

  static getDerivedStateFromError = () => ({ hasFailed: true });

  override componentDidCatch() {
    this.props.onFailure();
  }

  override render(): ReactNode {
    if (!this.state.hasFailed) return this.props.children;
    return (
      <div className="failed-document">
        <math-type-error role="alert">
          {this.props.hasOwnWork() ? (
            "The last change could not be shown. Everything that was written before it is kept."
          ) : (
            <CorruptedMessage />
          )}
        </math-type-error>
        <Button onClick={this.props.onReload}>Open the document again</Button>
      </div>
    );
  }
}

class CorruptedMessage extends Component<object, { readonly supportAddress?: string }> {
  override state: { readonly supportAddress?: string } = {};

  /** Without an answer the message names nobody. */
  override async componentDidMount() {
    try {
      const answer = await httpClient.httpGet("/api/commands/about-info");
      this.setState({ supportAddress: (await answer.json()).supportAddress });
    } catch {}
  }

  override render(): ReactNode {
    const { supportAddress } = this.state;
    if (!supportAddress) {
      return "This document has been corrupted, sorry for this issue. What is stored of it stays as it is.";
    }
    return (
      <>
        This document has been corrupted, please report to <b>{supportAddress}</b> for recovery,
        sorry for this issue.
        <br />
        Please send your <b>username</b> and <b>name</b> of this document.
      </>
    );
  }
}
