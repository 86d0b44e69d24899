/*
 * Turns copied lines into something that the place at the caret can hold. `process` and `fit`
 * describe the source and the target and pass both to `processLinesTo`, which chooses a conversion
 * by the kind of the target. A conversion either hands the lines back as they are or builds new
 * ones, and a result with the status "info" carries a message for the user. No state is kept and
 * the document isn't touched: putting the lines in is left to the caller.
 */
import type { EditingContext } from "../editor-view/types.ts";
import { joinBlocksAndNormalizeStyleForLine } from "./blockJoining.ts";
import { blockKinds } from "./blockKinds.ts";
import { blockUtils } from "./blockUtils.ts";
import { takesCells } from "./lineInsertion.ts";
import { mathCharacters } from "./mathCharacters.ts";
import { modelFactory } from "./modelFactory.ts";
import { modelNeighbours } from "./modelNeighbours.ts";
import { fitToNarrowPlace, toInnerGrid, toSourceLines } from "./narrowPlaces.ts";
import { type PlaceKind, placeRules } from "./placeRules.ts";
import type { Block, ClipboardEnvelope, CompositeBlock, LineModel } from "./types.ts";

type Lines = readonly LineModel[];

export interface PasteSource {
  readonly isTextMode: boolean;
  readonly isPureText: boolean;
  readonly isInsideInlineMath: boolean;
  /**
   * Counts only together with `isInsideInlineMath`; `putMathIntoText` ignores it otherwise.
   */
  readonly inlineMathDisplayStyle: boolean;
  readonly lines: Lines;
}

export interface PasteTarget {
  readonly kind: PlaceKind;
  readonly isTheorem: boolean;
  readonly isTable: boolean;
  /** The only commands that a restricted editor takes. */
  readonly rootSymbolSupports?: readonly string[] | undefined;
}

export interface PasteResult {
  readonly status: "ok" | "info";
  readonly lines: Lines;
  /**
   * The lines before the conversion. Results from `stripped` and `asText` leave it out.
   */
  readonly originalLines?: Lines | undefined;
  /** Tells the user that something did not fit. */
  readonly message?: string | undefined;
}

/** Fits lines to the place that they are about to be put into. */
export const pasteAdapter = {
  process(
    envelope: ClipboardEnvelope,
    context: EditingContext,
    { rootSymbolSupports }: Pick<PasteTarget, "rootSymbolSupports"> = {},
  ): PasteResult {
    // Comes before the target is described, so none of the conversions below touches these lines.
    if (takesCells(context, envelope)) return unchanged(envelope.lines);
    const { insideInlineMath, inlineMathDisplayStyle } = envelope;
    return processLinesTo(
      {
        ...envelope,
        isInsideInlineMath: !!insideInlineMath,
        inlineMathDisplayStyle: !!inlineMathDisplayStyle,
      },
      { ...describeTarget(context), rootSymbolSupports },
    );
  },
  /** The same for lines of the mode that the place has, such as imported LaTeX. */
  fit: (lines: Lines, context: EditingContext): PasteResult =>
    processLinesTo(
      {
        isTextMode: context.isTextModeSelected(),
        isPureText: false,
        isInsideInlineMath: false,
        inlineMathDisplayStyle: false,
        lines,
      },
      describeTarget(context),
    ),
  processLinesTo,
};

const describeTarget = (context: EditingContext): PasteTarget => ({
  kind: placeRules.placeKind(context),
  isTheorem: context.isInsideTheorem(),
  isTable: context.isTableSelected(),
});

function processLinesTo(source: PasteSource, target: PasteTarget): PasteResult {
  // Kinds without a case of their own, and text going to a "plain" place, leave the switch and are
  // fitted as narrow places further down.
  const { isTextMode, lines } = source;
  if (source.isPureText) return unchanged(lines);
  switch (target.kind) {
    case "text":
      return isTextMode ? putTextIntoText(lines, target) : putMathIntoText(source);
    case "math": {
      // Mathematics normally enters mathematics as it is. A lone block with an inner grid is the
      // exception: it goes through `stripLines`, which replaces it by that grid.
      const isEnvironment = toInnerGrid(onlyBlockOf(lines)) !== undefined;
      return isTextMode || isEnvironment ? stripLines(lines) : unchanged(lines);
    }
    case "plain":
      if (!isTextMode) return putMathIntoPlainText(lines);
      break;
  }
  // Mathematics is wrapped in its container first, so `fitToNarrowPlace` gets lines of text mode
  // in both cases.
  const text = isTextMode ? lines : putMathIntoText(source).lines;
  const { change, lines: fitting } = fitToNarrowPlace(text, target.kind);
  return change === "as-text" ? asText(fitting) : stripped(fitting, change === "lost");
}

function unchanged(lines: Lines): PasteResult {
  return { status: "ok", lines, originalLines: lines };
}

function stripped(lines: Lines, isLost: boolean): PasteResult {
  if (!isLost) return { status: "ok", lines };
  return {
    status: "info",
    lines,
    message: "Some contents have been strip while pasting to this area",
  };
}

function asText(lines: Lines): PasteResult {
  return { status: "info", lines, message: "What can't stand here was pasted as text." };
}

function onlyBlockOf(lines: Lines): Block | undefined {
  return lines.length === 1 && lines[0]?.blocks.length === 1 ? lines[0].blocks[0] : undefined;
}

function putTextIntoText(lines: Lines, target: PasteTarget): PasteResult {
  // A theorem is unwrapped here instead of being put inside another theorem or a table. This
  // branch returns before the supported commands are looked at, so they have no effect in such a
  // place.
  if (target.isTheorem || target.isTable) {
    let hasTheorem = false;
    const flattened = lines.map((line) => {
      if (!line.blocks.some(blockKinds.isTheorem)) return line;
      hasTheorem = true;
      return { ...line, blocks: line.blocks.flatMap(contentOfTheorem) };
    });
    return hasTheorem ? stripped(flattened, true) : unchanged(lines);
  }
  const { rootSymbolSupports: commands } = target;
  if (!commands) return unchanged(lines);
  // An inline formula passes under its own text or under `\inline-math`. Other blocks need their
  // exact command in the list, except text, which needs no entry.
  const isSupported = (block: Block) =>
    blockUtils.isTextBlock(block) ||
    commands.includes(block.text) ||
    (blockKinds.isInlineMathArea(block) && commands.includes("\\inline-math"));
  return {
    status: "ok",
    lines: lines.map((line) => ({ ...line, blocks: line.blocks.filter(isSupported) })),
    originalLines: lines,
  };
}

function contentOfTheorem(block: Block): readonly Block[] {
  return blockKinds.isTheorem(block) ? (block.elements.theorem?.lines[0]?.blocks ?? []) : [block];
}

function putMathIntoPlainText(lines: Lines): PasteResult {
  const source = toSourceLines(lines, true);
  // The source lines are the same either way; this decides only whether the user is told. Plain
  // symbols go in quietly, while a single composite block, such as a fraction, brings the message.
  const isText = lines.every(({ blocks }) => !blocks.some(blockKinds.isComposite));
  return isText ? { status: "ok", lines: source } : asText(source);
}

function putMathIntoText(source: PasteSource): PasteResult {
  const { lines, isInsideInlineMath, inlineMathDisplayStyle } = source;
  // Undefined unless exactly one block was copied, and then the lines are wrapped below. A lone
  // block of these kinds can stand in text by itself and gets no second container.
  const only = onlyBlockOf(lines);
  const standsInText =
    blockKinds.isGather(only) ||
    blockKinds.isAlign(only) ||
    blockKinds.isMathContainer(only) ||
    blockKinds.isMultiline(only);
  if (standsInText) return unchanged(lines);

  const container = modelNeighbours.getModelByName("\\math-container") as CompositeBlock;
  // From an inline formula in display style the container gets no `displayMode` but the style
  // `\displaystyle`. From any other inline formula it gets neither, and from elsewhere
  // `displayMode` is true.
  const isDisplayStyle = isInsideInlineMath && inlineMathDisplayStyle;
  const wrapped: CompositeBlock = {
    ...container,
    elements: { ...container.elements, mathValue: modelFactory.createEditorWith(lines) },
    displayMode: isInsideInlineMath ? undefined : true,
    ...(isDisplayStyle && { style: { ...container.style, mathModeType: "\\displaystyle" } }),
  };
  return {
    status: "ok",
    lines: [modelFactory.createLineFromBlock(wrapped)],
    originalLines: lines,
  };
}

interface Stripped {
  readonly blocks: readonly Block[];
  readonly isLost: boolean;
}

function stripLines(lines: Lines): PasteResult {
  let isLost = false;
  const kept = lines.map((line) => {
    const blocks = line.blocks.flatMap((block) => {
      const rest = stripForMath(block);
      isLost ||= rest.isLost;
      return rest.blocks;
    });
    // Blocks of different origin become neighbours once their wrappers are gone, so each line is
    // joined and its styles normalized after the stripping.
    return joinBlocksAndNormalizeStyleForLine(modelFactory.createLineFromBlocks(blocks));
  });
  return stripped(kept, isLost);
}

function stripForMath(block: Block): Stripped {
  if (blockUtils.isTextBlock(block)) {
    return { blocks: mathCharacters.toBlocks(block.text), isLost: false };
  }
  if (blockKinds.isMathContainer(block) || blockKinds.isInlineMathArea(block)) {
    const lines = block.elements.mathValue?.lines ?? [];
    // A container with three lines gives the blocks of the first and counts as a loss, since 3 >
    // 1. An empty one gives no blocks and loses nothing.
    return { blocks: lines[0]?.blocks ?? [], isLost: lines.length > 1 };
  }
  const grid = toInnerGrid(block);
  if (grid) return { blocks: [grid], isLost: false };
  // Whatever gets this far is dropped. The commands in `spacing` go without a message.
  return { blocks: [], isLost: !spacing.has(block.text) };
}

/** What only shapes the text; nobody misses it in a formula. */
const spacing = new Set([
  "\\line-break",
  "\\page-break",
  "\\horizontal-line",
  "\\cursor-placement",
]);
