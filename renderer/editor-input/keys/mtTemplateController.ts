/*
 * Puts ready-made content at the caret or around the selection, by two routes that both end in
 * insertRemoveOps.insertAround. A dynamic template brings its own lines, which are fitted to the
 * place, cloned, filled with the selection and searched for a caret marker. Other symbols are put
 * together from the blocks of the commands they name, split at one index for the caret or the
 * selected lines. On the first route, lines that come into a list item may be restyled to stay in
 * it.
 */
import type { ContainerModel } from "../../editor-view/editor/ContainerModel.ts";
import { cursorPlacement } from "../../model/edit/cursorPlacement.ts";
import { fillMarker } from "../../model/edit/enclosing.ts";
import { insertRemoveOps } from "../../model/edit/insertRemoveOps.ts";
import { pasteAdapter } from "../../model/edit/pasteAdapter.ts";
import { blockKinds } from "../../model/records/blockKinds.ts";
import { modelFactory } from "../../model/records/modelFactory.ts";
import { modelQueries } from "../../model/records/modelQueries.ts";
import { modelSerializer } from "../../model/records/modelSerializer.ts";
import type { Block, EditResult, LineModel } from "../../model/records/types.ts";
import { blockStyles } from "../../model/styles/blockStyles.ts";
import { symbolRegistry } from "../../symbols/symbolRegistry.ts";
import type { SymbolInfo } from "../../symbols/types.ts";
import { blockPlaces } from "../clipboard/blockPlaces.ts";
import { environmentSteps } from "./environmentSteps.ts";

/** Inserts ready pieces of mathematics: the user's own templates and those of the registry. */
export const mtTemplateController = {
  handle(info: SymbolInfo, cm: ContainerModel): EditResult | undefined {
    if (info.templateDynamic) return insertLinesWithMarker(info.insertedLines ?? [], cm);

    // The registry's entry for the first name wins over the info passed in, which serves only when
    // there is no such entry.
    const { commandBlocks, selected } = symbolRegistry.getByName(info.names[0] ?? "") ?? info;
    if (!commandBlocks) throw new Error("Not implmented");
    const blocks = commandBlocks.flatMap((name) => symbolRegistry.getModelByName(name) ?? []);
    // One number is both the split point among the blocks and the caret's index in the new line.
    // With two blocks and index 1 a selection lands between them; without an index it comes behind
    // both.
    const charIndex = selected?.charIndex ?? blocks.length;
    return insertRemoveOps.insertAround(cm, (enclosed) =>
      enclosed.length > 0
        ? { lines: encloseLines(blocks.slice(0, charIndex), enclosed, blocks.slice(charIndex)) }
        : {
            lines: [modelFactory.createLineFromBlocks(blocks)],
            delta: { lineIndex: 0, charIndex },
          },
    );
  },
};

/**
 * A single line gets both ends; of two lines, the first gets the opening blocks and the second the
 * closing ones. An empty list would lose both, so the caller comes here only with enclosed lines.
 */
function encloseLines(
  open: readonly Block[],
  lines: readonly LineModel[],
  close: readonly Block[],
): readonly LineModel[] {
  return lines.map((line, index) => ({
    ...line,
    blocks: [
      ...(index === 0 ? open : []),
      ...line.blocks,
      ...(index === lines.length - 1 ? close : []),
    ],
  }));
}

/** Content that is kept outside the document goes in with fresh ids, the caret at its marker. There
 * it takes in what is selected. */
export function insertLinesWithMarker(
  lines: readonly LineModel[],
  cm: ContainerModel,
): EditResult | undefined {
  // As with its own command, a theorem may stand in another one.
  const isTheorem = blockKinds.isTheorem(lines[0]?.blocks[0]);
  const isAccepted = isTheorem && blockPlaces.accepts(cm, "\\theorem");
  const fitting = isAccepted ? lines : pasteAdapter.fit(lines, cm).lines;
  const [line] = fitting;
  // A line without blocks passes too, since every() holds for an empty array. Its style alone then
  // matters, and nothing is inserted here.
  const isBegun = fitting.length === 1 && line?.blocks.every(blockKinds.isCursorPlacement);
  if (isBegun && line?.style) return environmentSteps.beginLine(line.style, cm);
  // Behind words a heading or an item would be one of them.
  const isOwnLine = line?.style?.listType ?? line?.style?.align;
  const start = cm.getJointSelected();
  const isBehindWords =
    cm.isTextModeSelected() && !!start && modelQueries.findLeafSelected(start).charIndex > 0;
  // The empty line takes the place behind the words, so the heading or item starts on the line
  // after it.
  const begun = isOwnLine && isBehindWords ? [modelFactory.createEmptyLine(), ...fitting] : fitting;
  return insertRemoveOps.insertAround(cm, (selected) => {
    const fresh = begun.map((fitted) => modelSerializer.cloneLine(fitted));
    const filled = fillMarker(fresh, selected, cm);
    const marked = filled && cursorPlacement.processCursorReplacement(filled);
    // A caret that goes to a keyed element skips the fitting to the item.
    if (!marked || marked.delta?.key !== undefined) return marked;
    return { ...marked, lines: keepInItem(marked.lines, cm) };
  });
}

/** Lines without a list of their own belong to the item that they come into. */
function keepInItem(lines: readonly LineModel[], cm: ContainerModel): readonly LineModel[] {
  const item = cm.getSelectedLine();
  const isEmpty = item?.blocks.length === 0;
  const isBeforeWords = !isEmpty && cm.leafCursorSelected?.charIndex === 0;
  const hasList = lines.some(({ style }) => style?.listType);
  if (!item || !blockStyles.isItem(item) || isBeforeWords || hasList) return lines;
  // In an empty item the first line takes over the item's style, but its own settings win where
  // both have one.
  return lines.map((line, index) =>
    index === 0 && isEmpty
      ? { ...line, style: { ...item.style, ...line.style } }
      : blockStyles.goOnWithItem(line, item),
  );
}
