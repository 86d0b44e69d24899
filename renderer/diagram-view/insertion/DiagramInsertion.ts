/*
 * Turns a choice from the palette, an image, a figure, a line or a label into a changed copy of
 * the diagram's data and hands that to the view's raiseDataChanged. Shapes are appended first and
 * then moved by their id to a free place, except dropped images and shapes given to addShape,
 * which stay where they are. Labels go into the diagram's elements instead of its shapes and take
 * the caret. The current data is read from the view when the change is made, so images that finish
 * loading later build on what is there by then.
 */
import { diagramNeighbours } from "../../diagram/diagramNeighbours.ts";
import { compositeShapeRegistry } from "../../diagram/entities/compositeShapeRegistry.ts";
import { entityBounds } from "../../diagram/entities/entityBounds.ts";
import { entityClassifier } from "../../diagram/entities/entityClassifier.ts";
import { shapeInteriors } from "../../diagram/entities/shapeInteriors.ts";
import { shapePlacement } from "../../diagram/shapePlacement.ts";
import type { CompositeShapeEntity, DiagramBlock, ShapeEntity } from "../../diagram/types.ts";
import type { FigureShape } from "../../figures/types.ts";
import { logService } from "../../model/environment/logService.ts";
import { modelQueries } from "../../model/records/modelQueries.ts";
import type { Box, Point } from "../../model/records/types.ts";
import { uploadService } from "../../services/uploadService.ts";
import { batchedUpdates } from "../../ui/dom/batchedUpdates.ts";
import type { FigureInsertion } from "../bars/ScientificFiguresButton.tsx";
import type { PaletteEntry } from "../bars/shapePalettes.ts";
import type { DiagramHost } from "../diagramHost.ts";
import { moveToFreePlace, type NewEntity } from "./freePlace.ts";
import { createImageShape, uploadImageShape } from "./imageShapes.ts";
import {
  isLineKind,
  keepOnCanvas,
  type LabelKind,
  type LineKind,
  newEntities,
} from "./newEntities.ts";

/** Puts new things into a diagram. */
export class DiagramInsertion {
  private readonly view: DiagramHost;

  constructor(view: DiagramHost) {
    this.view = view;
  }

  readonly insert = (entry: PaletteEntry): void => {
    if (isLineKind(entry.type)) this.insertLine(entry.type);
    else this.insertShape(entry);
  };

  private readonly insertShape = ({ sides, type, variant }: PaletteEntry): void => {
    const management = compositeShapeRegistry.getCompositeShapeManagementFromType(type);
    const info = { ...this.view.getShapeCreationInfo(), customData: variant };
    // The shape is fitted to the canvas before its sides are set, and insertNew then measures the
    // final shape.
    const shape = keepOnCanvas(
      management.createShape(info),
      this.view.canvas.current as HTMLElement,
    );
    this.insertNew(sides ? management.changeShapeData(shape, "sides", sides) : shape);
  };

  /** Where it hides nothing, which may be beside its usual place. */
  private readonly insertNew = (
    shape: ShapeEntity | CompositeShapeEntity<object>,
    box = entityBounds.get(shape as ShapeEntity, {}) as Box,
  ): void => {
    // The shape has to be in the diagram before the move, which finds it by its id. The same id
    // keeps it from counting as an obstacle to itself.
    const changed = this.appendShape(shape);
    this.view.raiseDataChanged(this.moveToFreePlace(changed, { id: shape.id, box }), [shape.id]);
  };

  /**
   * Builds a new array and a new block, so the data in the props stays unchanged. A diagram
   * without shapes starts from an empty list, and the new shape comes last.
   */
  private appendShape(shape: ShapeEntity | CompositeShapeEntity<object>): DiagramBlock {
    const { data } = this.view.props;
    const shapes = [...(data.shapes ?? []), shape as ShapeEntity];
    // Some shapes bring labels along.
    return diagramNeighbours.normalizeDiagram({ ...data, shapes });
  }

  private readonly moveToFreePlace = (diagram: DiagramBlock, entity: NewEntity): DiagramBlock =>
    moveToFreePlace(
      diagram,
      entity,
      shapePlacement.extractBoundary(this.view.getShapeCreationInfo()),
      this.view.getLabelRefMap(),
    );

  readonly requestImage = (): void =>
    this.view.getMtFuncs().requestImageSelection(undefined, async (url) => {
      // The creation info is read once the user has picked an image, not when the selection opens,
      // so it fits the view of that moment.
      const shape = await createImageShape(url, this.view.getShapeCreationInfo());
      // Loading the picture takes time, and the diagram may be gone when it ends. Then nothing is
      // inserted.
      if (!this.view.willComponentUnmount) this.insertNew(shape);
    });

  readonly figureInsertion: FigureInsertion = {
    // Makes the figure without adding it to the diagram; that happens in insert below.
    create: () =>
      compositeShapeRegistry
        .getCompositeShapeManagementFromType("scientific-figure")
        .createShape(this.view.getShapeCreationInfo()) as FigureShape,
    getPageSettings: () => this.view.getMtFuncs().getPageSettings(),
    getWidth: () => {
      const canvas = this.view.canvas.current as HTMLElement;
      // An inline diagram is measured by the line group around it. Without such an ancestor,
      // closest gives null and the canvas is measured, as for other diagrams.
      const text = this.view.props.data.isInline && canvas.closest<HTMLElement>("line-group");
      return (text || canvas).offsetWidth;
    },
    // The box as drawn replaces the one that insertNew would work out from the entity.
    insert: (figure, drawn) => this.insertNew(figure, drawn),
  };

  private readonly insertLine = (kind: LineKind): void =>
    this.insertNew(newEntities.createLine(kind, this.view.getShapeCreationInfo()));

  /** The caret goes into it. It stands in the middle of the selected shape, if that is free. */
  readonly insertLabel = (kind: LabelKind, place?: Point): void => {
    const { data } = this.view.props;
    const shape = this.view.createCarrier(data).singleEntity();
    // A given place wins over the middle of the selected shape. If there is neither, center stays
    // undefined and the label is moved to a free place below.
    const center = place ?? (shape && shapeInteriors.findFreeMiddle(data, shape));
    const { box, label } = newEntities.createLabel(kind, this.view.getShapeCreationInfo(), center);
    const { id } = label;
    const changed = { ...data, elements: { ...data.elements, [id]: label } };
    // The data goes first, as the label must be in the diagram before it can be selected. Batching
    // makes both one update.
    batchedUpdates.in(() => {
      this.view.raiseDataChanged(center ? changed : this.moveToFreePlace(changed, { id, box }));
      this.view.selectElement(id);
    });
  };

  /** The caret goes into the selected shape, behind its text, if that can hold one. Among
   * other things in there the text stands at the place. */
  readonly writeInside = (place?: Point): boolean => {
    const { data } = this.view.props;
    const shape = this.view.createCarrier(data).singleEntity();
    const canWrite =
      shape && entityClassifier.isCompositeShape(shape) && shapeInteriors.findMiddle(shape);
    // Nothing has changed up to here, so false leaves the caller free to do something else.
    // Whether editing is allowed is asked last, when there is a shape to write in.
    if (!canWrite || !this.view.getMtFuncs().allowEdit()) return false;
    // Of several texts in the shape the first one is taken. With none, a new label is made, and
    // outside frames the place is dropped so that insertLabel looks for the middle.
    const [label] = shapeInteriors.findTexts(data, new Set([shape.id]));
    if (label) {
      const end = modelQueries.getEndOfEditor(label);
      batchedUpdates.in(() => this.view.selectElement(label.id, end));
    } else this.insertLabel("text", shapeInteriors.isFrame(data, shape) ? place : undefined);
    return true;
  };

  readonly insertImages = (
    files: readonly File[],
    dropped?: { readonly left: number; readonly top: number },
  ): void => {
    const info = this.view.getShapeCreationInfo();
    for (const [index, file] of files.entries()) {
      // Files dropped together are fanned out by 20 per index: with a drop at left 100, the third
      // file lands at 140.
      const aside = 20 * index;
      const place = dropped && { left: dropped.left + aside, top: dropped.top + aside };
      // The uploads run side by side and may end in another order than the files have. One that
      // fails shows its message and leaves the others alone.
      uploadImageShape(file, info, place).then(
        (shape) => {
          if (this.view.willComponentUnmount) return;
          // A dropped image stays where the user let it go, even on top of others; without a drop
          // point a free place is sought.
          if (dropped) this.addShape(shape);
          else this.insertNew(shape);
        },
        (error) => {
          logService.warn(error);
          this.view.getMtFuncs().showMessage(uploadService.describeFailure(error), "error");
        },
      );
    }
  };

  /** Where it is. */
  readonly addShape = (shape: CompositeShapeEntity<object>): void => {
    // While the hand draws, no handles get in its way.
    const selectedIds = this.view.state.freeDrawingInfo ? undefined : [shape.id];
    this.view.raiseDataChanged(this.appendShape(shape), selectedIds);
  };
}
