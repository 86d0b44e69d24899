import type { ContainerModel } from "../../editor-view/editor/ContainerModel.ts";
import type { HandledResults } from "../../editor-view/editor/handlers.ts";
import type { KeyHandledResult } from "../../editor-view/types.ts";
import { emptyZoomInfo } from "../../editor-view/zoomRectGeometry.ts";
import { editorVisitor } from "../../model/edit/editorVisitor.ts";
import { lineOps } from "../../model/edit/lineOps.ts";
import { idGenerator } from "../../model/records/idGenerator.ts";
import { modelQueries } from "../../model/records/modelQueries.ts";
import type {
  CompositeBlock,
  ControlSelectedInfo,
  CursorRoute,
  Point,
} from "../../model/records/types.ts";
import { writesSign } from "../../ui/dom/writesSign.ts";
import { findLabelPlace } from "./diagramLabelRoute.ts";
import type { KeyCommand, KeyPress } from "./keyCommandMapper.ts";
import { keyHandledResults } from "./keyHandledResults.ts";

/** The operations on a diagram's shapes, which the diagram editor hands over at start. */
export interface DiagramOperations {
  getAllSelectableEntityIds(diagram: CompositeBlock): readonly string[];
  moveEntitiesByIds(
    diagram: CompositeBlock,
    ids: ReadonlySet<string>,
    delta: Point,
    zoom: { readonly zoomRatio: number },
  ): { readonly diagram: CompositeBlock };
  removeEntitiesAndRelating(diagram: CompositeBlock, ids: ReadonlySet<string>): CompositeBlock;
  getEntityById(diagram: CompositeBlock, id: string): unknown;
  changeEntityInData(diagram: CompositeBlock, entity: unknown): CompositeBlock;
  moveMainControlPoint(entity: unknown, index: number, point: undefined, delta: Point): unknown;
  /** What stands for an entity when it is selected, such as its group. */
  findSelectableId(diagram: CompositeBlock, id: string): string;
  /** The entity itself when the point has to stay. */
  removeControlPoint(entity: unknown, point: LinePoint): unknown;
}

interface LinePoint {
  readonly type: "line-point";
  readonly index: number;
}

let operations: DiagramOperations | undefined;

export function setDiagramOperations(services: DiagramOperations): void {
  operations = services;
}

const leftToTheEditor = new Set<KeyCommand>(["paste", "copy", "cut", "undo", "redo"]);
const arrows: Partial<Record<KeyCommand, Point>> = {
  left: { x: -1, y: 0 },
  right: { x: 1, y: 0 },
  up: { x: 0, y: -1 },
  down: { x: 0, y: 1 },
};

/** Keys while a diagram is selected: Tab leads from shape to shape, the others move and remove what is
 * selected. Nothing leaves a key to the text around the diagram. */
export const diagramController = {
  /** That they are open is part of the selection. Opened by undo, they would take the next undo. */
  closePlotSettings(route: CursorRoute | undefined): CursorRoute | undefined {
    if (!route) return undefined;
    const { controlSelectedInfo: info, selected } = route;
    if (selected) return { ...route, selected: diagramController.closePlotSettings(selected) };
    const isOpen = (info?.subSelection as { readonly type?: string } | undefined)?.type === "plot";
    return isOpen ? { ...route, controlSelectedInfo: { selectedIds: info?.selectedIds } } : route;
  },

  handleKeyForDiagram(
    cm: ContainerModel,
    command: KeyCommand | null,
    event: KeyPress | undefined,
    deleteDiagram: () => HandledResults,
  ): HandledResults {
    const services = operations;
    if (!services || (command && leftToTheEditor.has(command))) return undefined;
    // To the ends of the document, which the full view of a diagram hasn't.
    if (command === "home" || command === "end")
      return cm.target.oneMode ? keyHandledResults.emptyResult() : undefined;
    const diagram = cm.selectedBlockModel as CompositeBlock;
    if (command === "select-all") {
      const selectedIds = services.getAllSelectableEntityIds(diagram);
      return changeDiagram(cm, diagram, { selectedIds });
    }
    const info = cm.leafCursorSelected?.controlSelectedInfo;
    const [first] = info?.selectedIds ?? [];
    if (event?.key === "Tab" && !event.ctrlKey) {
      const ids = services.getAllSelectableEntityIds(diagram);
      const next = findNext(event.shiftKey ? ids.toReversed() : ids, first);
      return next === undefined ? undefined : changeDiagram(cm, diagram, { selectedIds: [next] });
    }
    const isRemoving = command === "backspace" || command === "delete";
    if (first === undefined && isRemoving) {
      // Who has just removed a shape must not lose the others, and no frame to a key that is still held.
      const isEmpty = services.getAllSelectableEntityIds(diagram).length === 0;
      const isKept = info && (event?.repeat || !isEmpty);
      return isKept ? keyHandledResults.emptyResult() : deleteDiagram();
    }
    if (!info || first === undefined) return undefined;

    const isWriting = command === "enter" || (command === null && event && writesSign(event));
    if (isWriting && !diagramController.keepsText(cm)) return undefined;
    if (command === "enter")
      return diagramController.enterLabel(cm) ?? keyHandledResults.emptyResult();

    const direction = command ? arrows[command] : undefined;
    const step = event?.shiftKey ? 10 : 1;
    const delta = direction && { x: direction.x * step, y: direction.y * step };
    if (!delta && !isRemoving) return keyHandledResults.emptyResult();
    const change = () => changeEntities(services, cm, diagram, info, delta);
    if (!isLinePoint(info.subSelection)) return change();
    return (
      changePoint(services, cm, diagram, first, info.subSelection, delta) ??
      // A line of two points goes as a whole, but not while its points go one after the other.
      (delta || event?.repeat ? keyHandledResults.emptyResult() : change())
    );
  },

  /** Whoever works on the shapes of a diagram writes nothing behind it. */
  keepsText({
    isDiagramSelected,
    leafCursorSelected,
    selectedBlockModel,
  }: ContainerModel): boolean {
    const diagram = selectedBlockModel as CompositeBlock;
    return Boolean(isDiagramSelected) && diagramController.isAtShapes(diagram, leafCursorSelected);
  },

  /** A plot that is the only shape stands for its diagram. */
  isAtShapes(diagram: CompositeBlock, route: CursorRoute | undefined): boolean {
    const [first] = route?.controlSelectedInfo?.selectedIds ?? [];
    return first !== undefined && !isOnlyPlot(diagram, first);
  },

  /** A plot with nothing beside it is cut with its caption and its frame, unless the editor shows
   * nothing but the drawing. */
  isWhole({ leafCursorSelected, selectedBlockModel, target }: ContainerModel): boolean {
    const diagram = selectedBlockModel as CompositeBlock;
    const [first = "", ...others] = leafCursorSelected?.controlSelectedInfo?.selectedIds ?? [];
    const isAlone = operations?.getAllSelectableEntityIds(diagram).length === 1;
    return target.oneMode !== "diagram" && isAlone && !others.length && isOnlyPlot(diagram, first);
  },

  /** The caret goes behind the text of the only selected label, as Escape came out of it. */
  enterLabel(cm: ContainerModel): KeyHandledResult | undefined {
    const { cursorSelected, leafCursorSelected, selectedBlockModel } = cm;
    const [key = "", ...others] = leafCursorSelected?.controlSelectedInfo?.selectedIds ?? [];
    const label = (selectedBlockModel as CompositeBlock).elements[key];
    const isLabel = idGenerator.isStrictDiagramEditorId(key) && others.length === 0;
    if (!cursorSelected || !label || !isLabel) return undefined;
    return keyHandledResults.setSelected(
      modelQueries.changeLeafSelected(cursorSelected, {
        controlled: undefined,
        controlSelectedInfo: undefined,
        key,
        selected: modelQueries.getEndOfEditor(label),
      }),
    );
  },

  findSelectableId: (diagram: CompositeBlock, id: string): string =>
    operations?.findSelectableId(diagram, id) ?? id,

  /** While the text of a label is edited, "select all" means that text. */
  selectLabelText({ cursorSelected, model }: ContainerModel): KeyHandledResult | undefined {
    const place = cursorSelected && findLabelPlace(model, cursorSelected);
    if (!place) return undefined;
    const { id: key, label, selectInDiagram } = place;
    const start = { lineIndex: 0, charIndex: 0 };
    return keyHandledResults.selection(
      selectInDiagram({ key, selected: start }),
      selectInDiagram({ key, selected: modelQueries.getEndOfEditor(label) }),
    );
  },
};

/** The one behind the last, or behind none, is the first. */
const findNext = (ids: readonly string[], id = ""): string | undefined =>
  ids[(ids.indexOf(id) + 1) % ids.length];

/** They are inserted by a dialog of their own, as all of their drawing. */
const plotTypes: readonly unknown[] = ["plot", "plotly", "xymatrix", "scientific-figure"];

/** Such a plot is selected when its dialog closes, and its user writes on. */
function isOnlyPlot(diagram: CompositeBlock, id: string): boolean {
  const { shapes = [] } = diagram as {
    readonly shapes?: readonly Readonly<Record<string, unknown>>[];
  };
  const [shape, ...others] = shapes;
  return plotTypes.includes(shape?.type) && shape?.id === id && others.length === 0;
}

/** Nothing when the point has to stay. */
function changePoint(
  { getEntityById, moveMainControlPoint, removeControlPoint, ...rest }: DiagramOperations,
  cm: ContainerModel,
  diagram: CompositeBlock,
  id: string,
  point: LinePoint,
  delta: Point | undefined,
): KeyHandledResult | undefined {
  const entity = getEntityById(diagram, id);
  const changed = delta
    ? moveMainControlPoint(entity, point.index, undefined, delta)
    : removeControlPoint(entity, point);
  if (changed === entity) return undefined;
  // After a removal the next point is selected, so that the key can go on.
  const info = cm.leafCursorSelected?.controlSelectedInfo;
  return changeDiagram(cm, rest.changeEntityInData(diagram, changed), info);
}

function changeEntities(
  { moveEntitiesByIds, removeEntitiesAndRelating }: DiagramOperations,
  cm: ContainerModel,
  diagram: CompositeBlock,
  info: ControlSelectedInfo,
  delta: Point | undefined,
): KeyHandledResult {
  const ids = new Set(info.selectedIds);
  return delta
    ? changeDiagram(cm, moveEntitiesByIds(diagram, ids, delta, emptyZoomInfo).diagram, info)
    : changeDiagram(cm, removeEntitiesAndRelating(diagram, ids), { selectedIds: [] });
}

function changeDiagram(
  cm: ContainerModel,
  diagram: CompositeBlock,
  controlSelectedInfo: ControlSelectedInfo | undefined,
): KeyHandledResult {
  const edit = editorVisitor.handleEditor(cm, ({ editorModel, editorSelected }) => {
    const { lineIndex, charIndex } = editorSelected;
    const line = editorModel.lines[lineIndex];
    const blockIndex = line && modelQueries.blockIndexFromCharIndex(line, charIndex);
    if (blockIndex === undefined) return undefined;
    return {
      editorModel: lineOps.replaceBlockInEditor(editorModel, diagram, lineIndex, blockIndex),
      editorSelected: { ...editorSelected, controlSelectedInfo },
    };
  });
  return {
    ...keyHandledResults.toKeyHandledResult(edit, { clearHiddenIputText: true }),
    isOneLineChanged: true,
  };
}

function isLinePoint(value: unknown): value is LinePoint {
  return (value as LinePoint | undefined)?.type === "line-point";
}
