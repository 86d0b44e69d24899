/*
 * Renders a read-only editor with the given model, its page settings replaced by those being
 * edited. The merged model is kept in state, apart from the props, so that redrawing can be
 * delayed while settings change quickly.
 */
import { Component, type ReactNode } from "react";
import { MathEditor } from "../editor-view/editor/MathEditor.tsx";
import { scheduler } from "../model/environment/scheduler.ts";
import type { EditorModel, PageSettings } from "../model/records/types.ts";
import "./DocumentPreview.css";

interface DocumentPreviewProps {
  readonly model: EditorModel;
  readonly pageSettings: PageSettings;
  readonly height: number;
}

/** A small page that shows what settings do. It follows once the user pauses. */
export class DocumentPreview extends Component<DocumentPreviewProps, { model: EditorModel }> {
  override state = { model: this.getShownModel() };
  private readonly runLater = scheduler.createLaterRunObject("latest", 400);

  /**
   * Makes a shallow copy, so the caller's model keeps its own page settings.
   */
  private getShownModel(): EditorModel {
    const { model, pageSettings } = this.props;
    return { ...model, pageSettings };
  }

  override componentDidUpdate(previous: DocumentPreviewProps) {
    const { pageSettings } = this.props;
    // Compares by content, since an equal object may be a new one. The check also ends the cycle
    // after setState below, as the props are then unchanged. A new model alone doesn't refresh the
    // preview.
    if (JSON.stringify(pageSettings) === JSON.stringify(previous.pageSettings)) return;
    // The model is built when the delayed call runs, so it takes the props of that moment.
    this.runLater.later(() => this.setState({ model: this.getShownModel() }));
  }

  override componentWillUnmount() {
    // Keeps a waiting call from setting the state after the component is gone.
    this.runLater.cancel();
  }

  override render(): ReactNode {
    return (
      <div className="document-preview">
        <div className="caption">Preview:</div>
        <div className="page" style={{ height: this.props.height }}>
          <MathEditor readOnly preventFocusOnCreated model={this.state.model} />
        </div>
      </div>
    );
  }
}
