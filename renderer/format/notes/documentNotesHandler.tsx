/*
 * Renders the notes rail from the editor's current main model and passes requests for a new note
 * on to it through a ref.
 */
import { createRef, type ReactNode } from "react";
import { EditorHandler } from "../../editor-view/editor/EditorHandler.ts";
import { NotesRail } from "./NotesRail.tsx";

/** Gives the editor of a document its notes. */
export class DocumentNotesHandler extends EditorHandler {
  private readonly rail = createRef<NotesRail>();

  /**
   * Does nothing while the rail isn't mounted, as the ref is then null.
   */
  addDocumentNote(): void {
    this.rail.current?.create();
  }

  render(): ReactNode {
    const { target } = this;
    return (
      <NotesRail
        ref={this.rail}
        model={target.state.mainModel}
        target={target}
        readOnly={target.isNotEditable()}
        zoom={target.props.docZoomPercentage || 100}
      />
    );
  }
}
