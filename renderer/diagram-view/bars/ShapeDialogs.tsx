/*
 * Decides from the selection which settings button or dialog belongs to a shape with inner
 * settings. Plots, charts and commutative diagrams keep their open state in different places: a
 * plot in the sub-selection, a commutative diagram in an id held by the owner, and a chart wholly
 * with the owner, who is only asked to edit it. Changes made in the dialogs rendered here go
 * through the settings host, as functions applied to the diagram it supplies.
 */
import type { ReactNode } from "react";
import { entityClassifier } from "../../diagram/entities/entityClassifier.ts";
import { entityUpdater } from "../../diagram/entities/entityUpdater.ts";
import type { SelectionCarrier } from "../../diagram/entities/SelectionCarrier.ts";
import type { CompositeShapeEntity, DiagramBlock } from "../../diagram/types.ts";
import type { DiagramSettingsHost } from "../../diagram-settings/settingsHost.ts";
import { XyMatrixDialog } from "../../diagram-settings/xymatrix/XyMatrixDialog.tsx";
import { xyMatrixService } from "../../diagram-shapes/xymatrix/xyMatrixService.ts";
import type { FixedContextHandler } from "../../editor-view/types.ts";
import { geometry } from "../../model/geometry/geometry.ts";
import { FunctionPlotSettingsDialog } from "../../plot/settings/FunctionPlotSettingsDialog.tsx";
import type { FunctionPlotShape } from "../../plot/types.ts";
import { batchedUpdates } from "../../ui/dom/batchedUpdates.ts";
import type { DiagramSelectionController } from "../DiagramSelectionController.ts";
import { ShapeSettingsButton } from "./ShapeSettingsButton.tsx";

interface ShapeDialogsProps {
  /** Of the document. */
  readonly diagram: DiagramBlock;
  /**
   * Answers what is selected and, for a plot, whether its dialog is open.
   */
  readonly carrier: SelectionCarrier;
  /** Of the commutative diagram whose dialog is open. */
  readonly xyMatrixId: string | undefined;
  /** The diagram is selected and can be edited here. */
  readonly hasSizeHandles: boolean;
  readonly fixedContextHandler: FixedContextHandler;
  readonly settingsHost: DiagramSettingsHost;
  readonly selectedOf: DiagramSelectionController;
  readonly onEditChart: (chart: CompositeShapeEntity) => void;
  readonly onXyMatrixChange: (id: string | undefined) => void;
  readonly onCancel: () => void;
}

/** The dialogs of shapes whose content has settings of its own, and the buttons that open them. */
export function ShapeDialogs(props: ShapeDialogsProps): ReactNode {
  // Exactly one composite shape has to be selected. With nothing selected entity is undefined, and
  // with two shapes others has one element; in both cases no button or plot dialog appears. The
  // commutative diagram's dialog depends on its id alone and can stay open regardless.
  const [entity, ...others] = props.carrier.getSelectedEntities();
  const single =
    entity && others.length === 0 && entityClassifier.isCompositeShape(entity) ? entity : undefined;
  return (
    <>
      {single?.type === "plot" && renderPlotSettings(single, props)}
      {single && props.hasSizeHandles && renderButton(single, props)}
      {renderXyMatrixDialog(props)}
    </>
  );
}

/** Open as long as the plot is selected for it. */
function renderPlotSettings(plot: CompositeShapeEntity, props: ShapeDialogsProps): ReactNode {
  // Plots check the editor's permission themselves, since this path doesn't look at hasSizeHandles
  // as the buttons of the other shapes do.
  const { carrier, fixedContextHandler, selectedOf, settingsHost } = props;
  const editor = fixedContextHandler.getMtFuncs();
  if (!editor.allowEdit()) return null;
  // The sub-selection is the open flag: the button sets it to "plot", and the next rendering shows
  // the dialog in place of the button.
  if (carrier.getSubSelection()?.type !== "plot") {
    const open = () => selectedOf.setSubSelection({ type: "plot" });
    return <ShapeSettingsButton title="Plot settings" corner={plot.data.p1} onPress={open} />;
  }
  const apply = (changed: FunctionPlotShape) =>
    settingsHost.edit((diagram) => entityUpdater.changeEntityInData(diagram, changed), {
      keepFocus: true,
    });
  // The id as key gives another plot a fresh dialog, so no input is carried over from the previous
  // one.
  return (
    <FunctionPlotSettingsDialog
      key={plot.id}
      plot={plot as FunctionPlotShape}
      MathTypeClss={editor.getMathTypeClss()}
      fixedContextHandler={fixedContextHandler}
      onApply={apply}
      onClose={(changed) =>
        batchedUpdates.in(() => {
          // Closing may come without a changed plot; then only the selection is set. Batching
          // groups the edit and the selection into one update.
          if (changed) apply(changed);
          selectedOf.selectGroup([plot.id]);
        })
      }
    />
  );
}

/** Of a chart or commutative diagram. */
function renderButton(shape: CompositeShapeEntity, props: ShapeDialogsProps): ReactNode {
  if (shape.type === "xymatrix") {
    // The corner is taken from normalized points here, while plots and charts use their p1 as it
    // is stored.
    const { p1 } = geometry.normalizePointTupple(shape.data);
    return (
      <ShapeSettingsButton
        title="Diagram settings"
        corner={p1}
        onPress={() => props.onXyMatrixChange(shape.id)}
      />
    );
  }
  // Any other composite shape, including a plot, gets no button from here.
  if (shape.type !== "plotly") return null;
  return (
    <ShapeSettingsButton
      title="Chart settings"
      corner={shape.data.p1}
      onPress={() => props.onEditChart(shape)}
    />
  );
}

function renderXyMatrixDialog(props: ShapeDialogsProps): ReactNode {
  const { diagram, fixedContextHandler, settingsHost, xyMatrixId: id } = props;
  const close = () => props.onXyMatrixChange(undefined);
  // No id, or an id whose shape isn't found in the diagram, leaves the dialog out.
  const shape = id && xyMatrixService.getShape(diagram, id);
  return (
    shape && (
      <XyMatrixDialog
        diagram={diagram}
        shape={shape}
        MathTypeClss={fixedContextHandler.getMtFuncs().getMathTypeClss()}
        onApply={(edited) =>
          settingsHost.edit((current) => xyMatrixService.putBack(current, edited, id), {
            selectedIds: [id],
          })
        }
        onClose={close}
        onCancel={() => {
          // Cancelling clears the id before the owner's own cancel handler runs; a plain close
          // doesn't call that handler.
          close();
          props.onCancel();
        }}
      />
    )
  );
}
