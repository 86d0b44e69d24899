import type { RefObject } from "react";
import type { SelectionCarrier } from "../diagram/entities/SelectionCarrier.ts";
import type { FreeDrawingInfo } from "../diagram/paths/freeDrawing.ts";
import type {
  DiagramBlock,
  DiagramEntity,
  LabelRefMap,
  ShapeCreationInfo,
} from "../diagram/types.ts";
import type {
  ChangeInfo,
  CompositeViewProps,
  DocZoomContainer,
  MathTypeFuncs,
} from "../editor-view/types.ts";
import type { CursorRoute, Point } from "../model/records/types.ts";
import type { DiagramSelectionController } from "./DiagramSelectionController.ts";

export interface DiagramViewState {
  /** What a drag has made of the diagram so far. Its end hands it to the document. */
  readonly data?: DiagramBlock | undefined;
  readonly snapPoints?: readonly Point[] | undefined;
  readonly hidesGuides?: boolean | undefined;
  /** While the hand draws. */
  readonly freeDrawingInfo?: FreeDrawingInfo | undefined;
  /** The diagram is edited in a window of its own, and only looked at here. */
  readonly isFullViewOpen?: boolean | undefined;
  /** Of the commutative diagram whose dialog is open. */
  readonly xyMatrixDialogShapeId?: string | undefined;
}

/** The view of a diagram, as its gestures, its menu and what inserts into it know it. */
export interface DiagramHost {
  /** With the document's diagram. */
  readonly props: CompositeViewProps<DiagramBlock>;
  readonly state: DiagramViewState;
  readonly canvas: RefObject<HTMLElement | null>;
  readonly selectedOf: DiagramSelectionController;
  readonly willComponentUnmount: boolean;
  /** The diagram as it is shown. */
  getModel(): DiagramBlock;
  createCarrier(diagram: DiagramBlock): SelectionCarrier;
  getLabelRefMap(): LabelRefMap;
  getShapeCreationInfo(): ShapeCreationInfo;
  getDzContainer(): DocZoomContainer;
  getMtFuncs(): MathTypeFuncs;
  selectElement(id: string, caret?: CursorRoute): void;
  /** False when what is selected holds no text. */
  writeInside(place?: Point): boolean;
  /** Shows what a gesture has made of the diagram so far. */
  setState(state: DiagramViewState, whenDrawn?: () => void): void;
  /** Hands what is shown to the document. */
  commitShown(): void;
  /** One step to undo. */
  raiseDataChanged(block: DiagramBlock, selectedIds?: readonly string[], info?: ChangeInfo): void;
  changeDiagram(block: DiagramBlock, selected?: Partial<CursorRoute>): void;
  onEntityChanged(entity: DiagramEntity): void;
}
