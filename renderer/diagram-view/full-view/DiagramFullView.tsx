/*
 * Opens a diagram in a dialog of its own and connects that dialog with the document. Opening and
 * closing switch isFullViewOpen in the view's state, which render reads to decide whether the
 * dialog is there, and they limit and release undo in the editor around it. What the dialog stores
 * is raised as a change of the view's diagram. Separately, showControls hands controls for guides
 * and the place of the selection to the surrounding editor.
 */
import type { ReactNode } from "react";
import type { DiagramSettingsHost } from "../../diagram-settings/settingsHost.ts";
import { guidesMenuOf } from "../bars/guidesMenuOf.ts";
import type { DiagramHost } from "../diagramHost.ts";
import { FullViewControls } from "./FullViewControls.tsx";
import { FullViewDialog } from "./FullViewDialog.tsx";
import { getSelectionPlace, placeSelection } from "./selectionPlace.ts";

/** Takes a diagram into a window of its own. There another view draws it, with controls below. */
export class DiagramFullView {
  private readonly view: DiagramHost;
  private readonly settingsHost: DiagramSettingsHost;

  constructor(view: DiagramHost, settingsHost: DiagramSettingsHost) {
    this.view = view;
    this.settingsHost = settingsHost;
  }

  readonly open = (): void => {
    const { view } = this;
    // Paired with the release in close. Leaving by a way that skips close would keep undo limited.
    view.getMtFuncs().raiseMtColEvent({ type: "limit-undo-current" });
    view.selectedOf.selectDiagram();
    view.setState({ isFullViewOpen: true });
  };

  private readonly close = (): void => {
    const editor = this.view.getMtFuncs();
    editor.raiseMtColEvent({ type: "release-limit-undo-current" });
    // The refresh is passed as the callback for when the new state is drawn, so it runs after the
    // dialog has gone.
    this.view.setState({ isFullViewOpen: false }, editor.refreshDelayRenderView);
  };

  render(): ReactNode {
    const { view } = this;
    // The dialog isn't merely hidden: while closed it doesn't exist, and each opening starts it
    // afresh from the document's diagram.
    if (!view.state.isFullViewOpen) return null;
    const editor = view.getMtFuncs();
    // The width falls back to 0 as long as the canvas isn't mounted. Storing passes no ids to
    // select and marks the focus as acquired.
    return (
      <FullViewDialog
        model={view.props.data}
        pageSettings={editor.getPageSettings()}
        mtSettings={editor.getMtSettings()}
        MathTypeClss={editor.getMathTypeClss()}
        mtWidth={view.canvas.current?.offsetWidth ?? 0}
        inColMode={editor.inColMode()}
        DocumentInfo={editor.requestDocumentInfoCompClss?.()}
        requestDocSave={editor.requestSave}
        onUserSettingsChange={editor.onUserSettingsChange}
        onMtColEvent={editor.raiseMtColEvent}
        onStore={(block) => view.raiseDataChanged(block, undefined, { focusAcquired: true })}
        onClose={this.close}
      />
    );
  }

  /** Hands what stands below the diagram to the window that it is alone in. */
  showControls(): void {
    const { view } = this;
    const { data } = view.props;
    // An editor without requestRenderDiagramExtraControls skips the call, and then the controls
    // aren't even built. The place shown comes from the current data, but a change of place makes
    // a new carrier for the diagram that edit passes in, so it doesn't rely on the one from this
    // rendering.
    view
      .getMtFuncs()
      .requestRenderDiagramExtraControls?.(
        <FullViewControls
          {...guidesMenuOf(view)}
          place={getSelectionPlace(data, view.createCarrier(data), view.getLabelRefMap())}
          onPlaceChange={(to, from, isTyping) =>
            this.settingsHost.edit(
              (diagram) => placeSelection(diagram, view.createCarrier(diagram), from, to),
              { keepFocus: true, isTyping },
            )
          }
        />,
      );
  }
}
