/*
 * Gives the toolbar and the dialogs their access to a diagram view. Changes to the diagram go
 * through edit, which either only shows the outcome or hands it to the document; transform wraps
 * edit for changes that work on the framed selection. Adding a caption goes to the view directly,
 * and the remaining entries set view state or pass requests on.
 */
import { frameSelection, putBack } from "../diagram/entities/selectionTransforms.ts";
import type { DiagramSettingsHost } from "../diagram-settings/settingsHost.ts";
import { captionStart, createCaption } from "../doc-composites/captions/AddCaption.tsx";
import { requestTikzExport } from "../tikz/requestTikzExport.ts";
import type { DiagramHost } from "./diagramHost.ts";
import { handleMenuRequest } from "./diagramMenu.ts";

/** What the toolbar and the dialogs change, always from the document's diagram on. */
export function createSettingsHost(view: DiagramHost): DiagramSettingsHost {
  const host: DiagramSettingsHost = {
    setPen: (freeDrawingInfo) => view.setState({ freeDrawingInfo }),
    openXyMatrixDialog: (xyMatrixDialogShapeId) => view.setState({ xyMatrixDialogShapeId }),
    edit: (change, { changing, isTyping, keepFocus, selectedIds } = {}) => {
      const data = change(view.props.data, view.getLabelRefMap());
      // While a control is still being moved, the outcome only goes into the view's state. The
      // props stay as they were, so the next step starts from the same diagram and the steps don't
      // add up. The last call has to come without changing, or the document never gets the result.
      if (changing) view.setState({ data });
      else
        view.raiseDataChanged(data, selectedIds, {
          focusAcquired: keepFocus || isTyping,
          undo: isTyping ? undefined : "own-step",
        });
    },
    transform: (change, mode) =>
      host.edit((data, refs) => {
        // The carrier is made from the very diagram that edit passes in, so the frame and the
        // putting back refer to the same entities.
        const carrier = view.createCarrier(data);
        return putBack(data, carrier, change(frameSelection(data, carrier, refs)));
      }, mode),
    handleMenuRequest: (menu, value) => handleMenuRequest(view, menu, value),
    addCaption: () => {
      const { data } = view.props;
      // The caption has a fixed key among the elements, so adding one again replaces the one that
      // is there.
      const elements = { ...data.elements, caption: createCaption() };
      view.changeDiagram({ ...data, elements }, captionStart);
    },
    getElement: () => view.canvas.current ?? undefined,
    exportTikz: (toClipboard) => requestTikzExport(view.props.data, view.getMtFuncs(), toClipboard),
  };
  return host;
}
