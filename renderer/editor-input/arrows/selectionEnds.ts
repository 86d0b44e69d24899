// Moves while something is selected. A formula or a table that a selection reaches into from outside
// belongs to it as a whole, so the selection ends beside that, wherever in it the caret may be.
import { LineChars } from "../../editor-view/caret/charPositionSearch.ts";
import type { Side } from "../../editor-view/caret/lineDirectionSides.ts";
import { editAreaDom } from "../../editor-view/editAreaDom.ts";
import type { ContainerModel } from "../../editor-view/editor/ContainerModel.ts";
import { routeCorrector } from "../../editor-view/editor/routeCorrector.ts";
import { SelectionRange } from "../../model/edit/SelectionRange.ts";
import { modelQueries } from "../../model/records/modelQueries.ts";
import type { CursorRoute } from "../../model/records/types.ts";
import { cursorInformationBuilder } from "../selection/cursorInformationBuilder.ts";
import { renderedEditorFinder } from "../selection/renderedEditorFinder.ts";
import type { MoveTarget } from "./renderedTreeVisitor.ts";
import { SideExitVisitor } from "./sideExitVisitor.ts";

type Way = Side | "up" | "down";

export const selectionEnds = {
  /** The end at which a key without Shift leaves the selection; none when nothing is selected. */
  find(cm: ContainerModel, way: Way): CursorRoute | undefined {
    const { cursorSelected: main, extendedCursorSelected: extended } = cm;
    if (main && cm.isListBulletSelected()) {
      return modelQueries.changeLeafSelected(main, {
        controlled: undefined,
        listTypeSelect: undefined,
      });
    }
    if (!main || !extended || routeCorrector.isTheSameLineAndChar(main, extended)) return undefined;
    const range = new SelectionRange(main, extended);
    const [start, end] = cm.isTabularCellsSelected()
      ? [range.fromSelected, range.toSelected]
      : [range.getJoinStartSelected(), range.getJoinEndSelected()];
    if (way === "up" || way === "down") return way === "up" ? start : end;
    return selectionEnds.atSide(cm, way, start, end);
  },

  /** The one of two places that is drawn on that side of what stands between them. */
  atSide: (cm: ContainerModel, side: Side, start: CursorRoute, end: CursorRoute): CursorRoute =>
    findFlow(cm, start, end) === side ? end : start,

  /** The state from which a move goes on: with the caret there, or else at the end that it has. */
  start(cm: ContainerModel, end = findMovingEnd(cm)): ContainerModel {
    return end ? placeAt(cm, end) : cm;
  },

  /** For the end that moves, a block that the selection began outside of is a letter. */
  stepOver(cm: ContainerModel, target: MoveTarget, side: Side): MoveTarget {
    const { cursorPos: caret, cursorSelected, extendedCursorSelected } = cm;
    const root = cm.getEditorHtmlElement();
    const fixedEnd = extendedCursorSelected ?? cursorSelected;
    if (target?.type !== "cursor-position" || !caret || !root || !fixedEnd) return target;
    const fixedArea = renderedEditorFinder.getSelectedEditor(root, fixedEnd, "closest");
    let entered: HTMLElement | undefined;
    let block = editAreaDom.closestSymbolContainerOrRoot(target.editor);
    while (block && fixedArea && !block.contains(fixedArea)) {
      entered = block;
      block = editAreaDom.closestSymbolContainerOrRoot(block);
    }
    return entered ? new SideExitVisitor(caret, side).findPlaceBeside(entered) : target;
  },
};

/** The side where the selected text ends, which in mixed text may be another one than the line's. */
function findFlow(cm: ContainerModel, start: CursorRoute, end: CursorRoute): Side {
  const root = cm.getEditorHtmlElement();
  const [area, first] =
    (root && renderedEditorFinder.getSelectedEditorWithLeafSelected(root, start)) ?? [];
  const line = area && first && editAreaDom.findLineByIndex(area, first.lineIndex);
  if (!line) return "right";
  const last = modelQueries.findLeafSelected(end);
  const chars = new LineChars(line, editAreaDom.findBlocks(line), cm.getDocZoomContainer());
  if (first.lineIndex === last.lineIndex && first.charIndex < last.charIndex) {
    const { flow } = chars.rangeAt(first.charIndex);
    if (chars.rangeAt(last.charIndex - 1).flow === flow) return flow;
  }
  return chars.lineDir === "ltr" ? "right" : "left";
}

function findMovingEnd(cm: ContainerModel): CursorRoute | undefined {
  const { cursorSelected: main, extendedCursorSelected: extended } = cm;
  if (!main || !extended) return undefined;
  const isLast = new SelectionRange(main, extended).toSelected === main;
  return leaveEntered(main, extended, isLast ? 1 : 0);
}

/** Out of the blocks in which the other end isn't. */
function leaveEntered(route: CursorRoute, other: CursorRoute, offset: 0 | 1): CursorRoute {
  const { charIndex, key, lineIndex, selected } = route;
  if (!selected) return route;
  const isInBlock =
    other.selected && lineIndex === other.lineIndex && charIndex === other.charIndex;
  if (!isInBlock) return { lineIndex, charIndex: charIndex + offset };
  return key === other.key
    ? { ...route, selected: leaveEntered(selected, other.selected, offset) }
    : route;
}

/** Where that isn't drawn yet, from the caret's place. */
function placeAt(cm: ContainerModel, route: CursorRoute): ContainerModel {
  const { cursorPos: caret, cursorSelected } = cm;
  const place = cm.withCaret(route);
  const root = cm.getEditorHtmlElement();
  if (!root || routeCorrector.isTheSameLineAndChar(route, cursorSelected)) return place;
  const context = {
    direction: caret?.direction,
    maxRelativeXAxisPosition: caret?.maxRelativeXAxisPosition,
  };
  const { buildFullCursorInformation } = cursorInformationBuilder;
  const found = buildFullCursorInformation(root, route, cm.getDocZoomContainer(), context);
  if (found === "not-matched") return cm;
  place.cursorPos = found;
  return place;
}
