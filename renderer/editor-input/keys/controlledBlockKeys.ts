/*
 * Lets the keyboard treat a block as one unit. `selectBlockBeside` turns an arrow step across a
 * drawing or picture into a selection marked `controlled`, and `handleKeyForControlledSelected`
 * answers the keys pressed while a block is selected. Changes of the route apply to its deepest
 * level, so a block inside another composite is handled like one in plain text.
 */
import type { ContainerModel } from "../../editor-view/editor/ContainerModel.ts";
import type { KeyHandledResult } from "../../editor-view/types.ts";
import { editorVisitor } from "../../model/edit/editorVisitor.ts";
import { insertRemoveOps } from "../../model/edit/insertRemoveOps.ts";
import { lineOps } from "../../model/edit/lineOps.ts";
import { blockKinds } from "../../model/records/blockKinds.ts";
import { modelQueries } from "../../model/records/modelQueries.ts";
import type { CursorRoute } from "../../model/records/types.ts";
import type { MoveTarget } from "../arrows/renderedTreeVisitor.ts";
import { selectionEnds } from "../arrows/selectionEnds.ts";
import type { KeyCommand } from "./keyCommandMapper.ts";
import { keyHandledResults } from "./keyHandledResults.ts";

/**
 * Keys while a block, an image for example, is selected as a whole: it is removed, left to either
 * side, or followed by a new line. Nothing leaves a key to the ordinary way.
 */
export function handleKeyForControlledSelected(
  cm: ContainerModel,
  command: KeyCommand | null,
): KeyHandledResult | undefined {
  const { cursorSelected: route, selectedBlockModel: block } = cm;
  if (!route || !block || cm.isListBulletSelected()) return undefined;
  switch (command) {
    case "backspace":
    case "word-backspace":
    case "delete":
    case "word-delete":
      return removeBlock(cm);
    case "left":
    case "right": {
      // A block takes up one index in its line: selected at 4, it has its sides at 4 and 5.
      const [start, end] = [placeBeside(route, 0), placeBeside(route, 1)];
      return keyHandledResults.cursorPosition(selectionEnds.atSide(cm, command, start, end), false);
    }
    case "enter":
      return blockKinds.isSingeLineBlock(block)
        ? keyHandledResults.toKeyHandledResult(insertRemoveOps.insertLineBelow(cm), {
            clearHiddenIputText: true,
          })
        : undefined;
    default:
      return undefined;
  }
}

/** Left and Right stop at a drawing or a picture that the caret would pass, and select it: without a
 * mouse there is no other way into it. */
export function selectBlockBeside(
  { cursorPos: caret, cursorSelected: route, extendedCursorSelected, model }: ContainerModel,
  target: MoveTarget,
): KeyHandledResult | undefined {
  // While a selection is being extended, the arrow has to move its end and not pick a block.
  if (!caret || !route || extendedCursorSelected) return undefined;
  if (target?.type !== "cursor-position" || target.line !== caret.line) return undefined;
  const { charIndex } = modelQueries.findLeafSelected(route);
  // Only a step across exactly one index can pass a single block; a longer jump is left alone.
  if (Math.abs(charIndex - target.charIndex) !== 1) return undefined;
  // The block lies at the smaller of the two indexes, whichever way the caret goes: between 3 and
  // 4 it is the one at 3.
  const selected = modelQueries.changeLeafSelected(route, {
    charIndex: Math.min(charIndex, target.charIndex),
    controlled: true,
  });
  const block = modelQueries.getSelectedBlockFromRoot(model, selected);
  return selectedByAPress.some((isKind) => isKind(block))
    ? keyHandledResults.setSelected(selected)
    : undefined;
}

/**
 * A block of another kind isn't selected by an arrow, and the caret moves as usual.
 */
const selectedByAPress = [
  blockKinds.isDiagramBlock,
  blockKinds.isImageContainerBlock,
  blockKinds.isInlineImageBlock,
];

/**
 * All four deleting commands end here, since the direction makes no difference to a block selected
 * as a whole. The caret is written anew without `controlled`, so it is a plain caret where the
 * block began.
 */
function removeBlock(cm: ContainerModel): KeyHandledResult {
  const edit = editorVisitor.handleEditor(cm, ({ editorModel, editorSelected }) => {
    const { lineIndex, charIndex } = editorSelected;
    const line = editorModel.lines[lineIndex];
    const blockIndex = line && modelQueries.blockIndexFromCharIndex(line, charIndex);
    if (blockIndex === undefined) return undefined;
    return {
      editorModel: lineOps.removeCompositeBlockInEditor(editorModel, lineIndex, blockIndex),
      editorSelected: { lineIndex, charIndex },
      customData: { isOneLineChanged: true },
    };
  });
  return keyHandledResults.toKeyHandledResult(edit, { clearHiddenIputText: true });
}

/**
 * Goes down to the last level and builds that one afresh, so that `controlled` and any other mark
 * on it are dropped. The levels above are kept.
 */
function placeBeside(route: CursorRoute, offset: 0 | 1): CursorRoute {
  const { lineIndex, charIndex, selected } = route;
  return selected
    ? { ...route, selected: placeBeside(selected, offset) }
    : { lineIndex, charIndex: charIndex + offset };
}
