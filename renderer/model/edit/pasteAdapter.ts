/*
 * Turns copied or imported lines into lines that the place at the caret can hold, and says whether
 * something had to change. process and fit read the place from the editing context and describe
 * the source; both lead to processLinesTo, which chooses by the kind of place and by whether the
 * lines come from text or a formula. narrowPlaces does the narrowing, and report turns its
 * `change` into a status and a message. No state is kept between calls.
 */
import { blockContents } from "../records/blockContents.ts";
import { blockKinds } from "../records/blockKinds.ts";
import { modelFactory } from "../records/modelFactory.ts";
import { modelNeighbours } from "../records/modelNeighbours.ts";
import { modelQueries } from "../records/modelQueries.ts";
import {
  type FittedLines,
  narrowPlaces,
  toInnerGrid,
  toSourceLines,
} from "../records/narrowPlaces.ts";
import { type PlaceKind, placeRules } from "../records/placeRules.ts";
import type {
  Block,
  ClipboardEnvelope,
  CompositeBlock,
  EditingContext,
  LineModel,
} from "../records/types.ts";
import { takesCells } from "./lineInsertion.ts";

type Lines = readonly LineModel[];

export interface PasteSource {
  readonly isTextMode: boolean;
  /**
   * Outweighs the other flags: such lines are returned as they are for every kind of place.
   */
  readonly isPureText: boolean;
  readonly isInsideInlineMath: boolean;
  /**
   * Counts only together with isInsideInlineMath; a displayed formula gets no such style from it.
   */
  readonly inlineMathDisplayStyle: boolean;
  readonly lines: Lines;
}

export interface PasteTarget {
  readonly kind: PlaceKind;
  readonly isTheorem: boolean;
  readonly isTable: boolean;
  /** Other words or formulas stand in the same line. */
  readonly isInWords?: boolean | undefined;
  /** The only commands that a restricted editor takes. */
  readonly rootSymbolSupports?: readonly string[] | undefined;
}

/**
 * `lines` are there with "info" too, already fitted, so a caller can insert them in either case.
 */
export interface PasteResult {
  readonly status: "ok" | "info";
  readonly lines: Lines;
  /** Tells the user that something did not fit. */
  readonly message?: string | undefined;
  /** Nothing is left of some block. */
  readonly isLost?: boolean | undefined;
}

/** Fits lines to the place that they are about to be put into. */
export const pasteAdapter = {
  process(
    envelope: ClipboardEnvelope,
    context: EditingContext,
    { rootSymbolSupports }: Pick<PasteTarget, "rootSymbolSupports"> = {},
  ): PasteResult {
    const { insideInlineMath, inlineMathDisplayStyle } = envelope;
    const source = {
      ...envelope,
      isInsideInlineMath: !!insideInlineMath,
      inlineMathDisplayStyle: !!inlineMathDisplayStyle,
    };
    const target = { ...describeTarget(context), rootSymbolSupports };
    // In a formula a table becomes a matrix, whose cells fit.
    const isMatrix = source.isTextMode && target.kind === "math";
    // Cells are fitted one by one, which keeps the grid around them. On the way into a formula the
    // table itself has to change, so it goes through whole.
    return takesCells(context, envelope) && !isMatrix
      ? fitCells(envelope.lines, (lines) => processLinesTo({ ...source, lines }, target))
      : processLinesTo(source, target);
  },
  /** The same for lines of the mode that the place has, such as imported LaTeX. */
  fit(lines: Lines, context: EditingContext): PasteResult {
    const target = describeTarget(context);
    // Taking the mode from the place means that nothing is wrapped as a formula here. In math,
    // just a lone environment is still narrowed.
    const source = {
      isTextMode: target.kind !== "math",
      isPureText: false,
      isInsideInlineMath: false,
      inlineMathDisplayStyle: false,
      lines,
    };
    return processLinesTo(source, target);
  },
  processLinesTo,
};

/** Cells of another kind of table may hold what these can't. */
function fitCells(lines: Lines, process: (lines: Lines) => PasteResult): PasteResult {
  // Stays "ok" unless a cell reports something; one such cell is enough to tell the user.
  let result: PasteResult = unchanged(lines);
  const fitBlock = (block: Block) =>
    blockContents.map(block, (cell, { kind }) => {
      // Parts of a block that aren't elements stay as they are.
      if (kind !== "element") return cell;
      const fitted = process(cell.lines);
      if (fitted.status === "info") result = fitted;
      return { ...cell, lines: fitted.lines };
    });
  const fittedLines = lines.map((line) => ({ ...line, blocks: line.blocks.map(fitBlock) }));
  // `result` is filled while the lines above are mapped, so it is read after that. `lines` must
  // follow the spread, or the lines of a single cell would stand in for the whole table.
  return { ...result, lines: fittedLines };
}

const describeTarget = (context: EditingContext): PasteTarget => ({
  kind: placeRules.placeKind(context),
  isTheorem: context.isInsideTheorem(),
  isTable: context.isTableSelected(),
  isInWords: isInWords(context),
});

function isInWords({ cursorSelected, model }: EditingContext): boolean {
  // Without a caret there is no line, and the answer is false. An empty line, or one with nothing
  // but blocks that fill a line, has no words either.
  const line = cursorSelected && modelQueries.getSelectedLineFromRoot(model, cursorSelected);
  return !!line?.blocks.some((block) => !blockKinds.isSingeLineBlock(block));
}

function processLinesTo(source: PasteSource, target: PasteTarget): PasteResult {
  const { isTextMode, lines } = source;
  const { kind } = target;
  if (source.isPureText) return unchanged(lines);
  if (kind === "math") {
    // An environment such as \align can't stand in a formula as it is, even if it was copied from
    // one: it has to become \aligned. Other formula content fits without a change.
    const isEnvironment = toInnerGrid(onlyBlockOf(lines)) !== undefined;
    return isTextMode || isEnvironment ? report(narrowPlaces.fitMath(lines)) : unchanged(lines);
  }
  // Has to come before wrapMath: code gets "x\sqrt{2}" from a copied formula, without the source
  // of a container around it.
  if (kind === "plain") return putIntoPlainText(source);
  const text = isTextMode ? lines : wrapMath(source, target);
  if (kind === "text") return isTextMode ? putTextIntoText(lines, target) : unchanged(text);
  // Reached by places such as a caption. Formula content has its container by now, so it is judged
  // by the same commands as text.
  return report(narrowPlaces.fitText(text, (command) => placeRules.mayStand(command, kind)));
}

const unchanged = (lines: Lines): PasteResult => ({ status: "ok", lines });

function report({ change, lines }: FittedLines): PasteResult {
  // No `change` means that everything fitted, and the user hears nothing.
  if (!change) return unchanged(lines);
  const isLost = change === "lost";
  const message = isLost
    ? "Some contents have been strip while pasting to this area"
    : "What can't stand here was pasted as text.";
  return { status: "info", lines, message, isLost };
}

function onlyBlockOf(lines: Lines): Block | undefined {
  // Undefined for several lines, for an empty one and for a block with neighbours, so callers
  // treat these as ordinary content.
  return lines.length === 1 && lines[0]?.blocks.length === 1 ? lines[0].blocks[0] : undefined;
}

function putTextIntoText(lines: Lines, target: PasteTarget): PasteResult {
  const { rootSymbolSupports: commands } = target;
  // The list of a restricted editor decides alone; the rule for theorems below isn't asked.
  if (commands) return report(narrowPlaces.fitText(lines, (name) => commands.includes(name)));
  const holdsTheorem = ({ blocks }: LineModel) => blocks.some(blockKinds.isTheorem);
  const takesTheorems = !target.isTheorem && !target.isTable;
  if (takesTheorems || !lines.some(holdsTheorem)) return unchanged(lines);
  // One line can become several: a theorem with the lines t and u, followed by a table, gives
  // three lines. Lines without a theorem are passed on untouched.
  const fitted = lines.flatMap((line) =>
    holdsTheorem(line) ? narrowPlaces.withoutTheorems(line) : [line],
  );
  return report({ lines: fitted, change: "as-text" });
}

function putIntoPlainText({ isTextMode, lines }: PasteSource): PasteResult {
  // A formula of mere characters reads the same in code, so it brings no message. A composite such
  // as \sqrt turns into its source, and the user is told.
  const isFormula = !isTextMode && lines.some(({ blocks }) => blocks.some(blockKinds.isComposite));
  // No command may stand in code, hence the answer false for each: "a", an inline z and "b" become
  // "a\inline-math{z}b".
  const fitted = isTextMode
    ? narrowPlaces.fitText(lines, () => false)
    : { lines: toSourceLines(lines, true), change: isFormula ? ("as-text" as const) : undefined };
  // Joins the texts of all blocks, so it relies on composites having been turned into text before.
  const toPlainLine = ({ blocks }: LineModel) =>
    modelFactory.createPureTextLine(blocks.map(({ text }) => text).join(""));
  return report({ ...fitted, lines: fitted.lines.map(toPlainLine) });
}

/** A line that comes between words becomes one of their formulas; others are displayed. */
function wrapMath(source: PasteSource, { isInWords }: PasteTarget): Lines {
  const { lines, isInsideInlineMath, inlineMathDisplayStyle } = source;
  const only = onlyBlockOf(lines);
  const standsInText =
    blockKinds.isGather(only) ||
    blockKinds.isAlign(only) ||
    blockKinds.isMathContainer(only) ||
    blockKinds.isMultiline(only);
  // These blocks stand in text by themselves; a container around them would put one formula into
  // another.
  if (standsInText) return lines;

  const container = modelNeighbours.getModelByName("\\math-container") as CompositeBlock;
  const isDisplayStyle = isInsideInlineMath && inlineMathDisplayStyle;
  // The copied elements and style are spread first, so that just the content, the mode and perhaps
  // the display style differ from a new container. One line among words gets no displayMode, two
  // lines get true, and content of an inline formula stays inline however many lines it has.
  const wrapped: CompositeBlock = {
    ...container,
    elements: { ...container.elements, mathValue: modelFactory.createEditorWith(lines) },
    displayMode: isInsideInlineMath || (isInWords && lines.length === 1) ? undefined : true,
    ...(isDisplayStyle && { style: { ...container.style, mathModeType: "\\displaystyle" } }),
  };
  // All the lines are inside the container now, so the text around it gets a single line.
  return [modelFactory.createLineFromBlock(wrapped)];
}
