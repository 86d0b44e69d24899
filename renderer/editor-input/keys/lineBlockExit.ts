import type { ContainerModel } from "../../editor-view/editor/ContainerModel.ts";
import type { KeyHandledResult, KeyInfo } from "../../editor-view/types.ts";
import { blockKinds } from "../../model/records/blockKinds.ts";
import { modelQueries } from "../../model/records/modelQueries.ts";
import type { CursorRoute } from "../../model/records/types.ts";
import type { MoveTarget } from "../arrows/renderedTreeVisitor.ts";
import { keyHandledResults } from "./keyHandledResults.ts";

/**
 * A table or a theorem may fill the document's first or last line, with nothing drawn beyond it.
 * Up and Down then lead to its own line, before or behind it, where the user writes on.
 */
export function leaveLineBlock(
  { cursorSelected: route, model, target }: ContainerModel,
  direction: "up" | "down",
  keyInfo: KeyInfo,
): KeyHandledResult | undefined {
  const lineIndex = direction === "up" ? 0 : model.lines.length - 1;
  const line = model.lines[lineIndex];
  if (target.oneMode || !line || !route?.selected || route.lineIndex !== lineIndex)
    return undefined;
  const block = modelQueries.getBlockFromLineCharIndex(model, lineIndex, route.charIndex);
  if (!blockKinds.isSingeLineBlock(block)) return undefined;
  const charIndex = direction === "up" ? 0 : modelQueries.getTotalChar(line.blocks);
  const selection = Boolean(keyInfo.selection);
  return { ...keyHandledResults.cursorPosition({ lineIndex, charIndex }, selection), keyInfo };
}

/**
 * Who selects line by line doesn't mean the formula or the table that the next line consists of. The
 * selection ends at that, and takes it in with the next key.
 */
export function stopAtLineBlock(
  { cursorPos, cursorSelected: route, model }: ContainerModel,
  direction: "up" | "down",
  target: MoveTarget,
): CursorRoute | undefined {
  if (!route || !cursorPos || target?.type !== "cursor-position") return undefined;
  const { editor, line } = cursorPos;
  const entersOther = editor !== target.editor && editor.contains(target.editor);
  if (!entersOther || line.contains(target.editor)) return undefined;
  const { charIndex, lineIndex } = modelQueries.findLeafSelected(route);
  const next = { lineIndex: lineIndex + (direction === "up" ? -1 : 1), charIndex: 0 };
  const nextRoute = modelQueries.changeLeafSelected(route, next);
  const isAtBlock = modelQueries.isSingeLineBlockInLine(
    modelQueries.getSelectedLineFromRoot(model, nextRoute),
  );
  if (!isAtBlock) return undefined;
  const isBehindWords = direction === "up" && charIndex > 0;
  return isBehindWords ? modelQueries.changeLeafSelected(route, { charIndex: 0 }) : nextRoute;
}

/** The way back into it. */
export function isBesideLineBlock(
  { cursorSelected: route, model }: ContainerModel,
  direction: "up" | "down",
): boolean {
  if (!route || route.selected) return false;
  const charIndex = direction === "up" ? route.charIndex - 1 : route.charIndex;
  const block = modelQueries.getBlockFromLineCharIndex(model, route.lineIndex, charIndex);
  return charIndex >= 0 && blockKinds.isSingeLineBlock(block);
}
