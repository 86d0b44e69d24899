import { blockKinds } from "./blockKinds.ts";
import { blockSpecs } from "./blockSpecs.ts";
import { modelQueries } from "./modelQueries.ts";
import type { CompositeBlock, CursorRoute, EditorModel } from "./types.ts";

/**
 * - "plain": code, a text inside mathematics, a field for plain text
 * - "raw-latex": LaTeX that is written as it stands
 * - "inline-only": captions, labels, raised text and whatever else keeps to a line
 * - "text": the document itself and the areas of its blocks
 */
export type PlaceKind = "plain" | "raw-latex" | "inline-only" | "text" | "math";

export interface PlaceContext {
  readonly model: EditorModel;
  getJointSelected(): CursorRoute | undefined;
  isPlainTextOnly(): boolean;
}

/**
 * What may stand where. Whatever puts content into a document asks here: typing, pasting, dropping,
 * the suggestion box, the bars and the dialogs. What a place doesn't take becomes its text or goes
 * where it can stand, and the user is told.
 */
export const placeRules = {
  placeKind: (context: PlaceContext): PlaceKind =>
    context.isPlainTextOnly()
      ? "plain"
      : findKind(context.model, context.getJointSelected(), "text"),

  kindInside,

  /** Whether words stand there, and no code or formula. */
  holdsWords: (kind: PlaceKind): boolean => kind === "text" || kind === "inline-only",

  /** Whether the place offers to insert that block of text. */
  isOffered: (command: string, kind: PlaceKind): boolean =>
    kind === "text" || Boolean(blockSpecs[command]?.offeredIn?.includes(kind)),

  /** Whether that block of text can be seen and edited there, so that it may be pasted. */
  mayStand: (command: string, kind: PlaceKind): boolean =>
    placeRules.isOffered(command, kind) ||
    (kind === "inline-only" && Boolean(blockSpecs[command]?.isBroughtAlong)) ||
    // It marks the caret's place in a shortcut, and is never stored.
    command === "\\cursor-placement",
};

/** What the element of a block takes, wherever the block stands. */
function kindInside(block: CompositeBlock, key: string): PlaceKind {
  if (key === "caption") return "inline-only";
  if (blockKinds.isDiagramBlock(block)) {
    return block.elements[key]?.isTextMode ? "inline-only" : "math";
  }
  return blockSpecs[block.text]?.inside ?? "math";
}

/** Text inside a narrow place is as narrow. */
function findKind(
  editor: EditorModel | undefined,
  route: CursorRoute | undefined,
  around: PlaceKind,
): PlaceKind {
  const key = route?.key ?? route?.keys?.[0];
  if (!editor || !route || key === undefined) return around;
  const { charIndex, lineIndex, selected } = route;
  const block = modelQueries.getBlockFromLineCharIndex(editor, lineIndex, charIndex);
  if (block?.type !== "composite") return around;
  const inside = kindInside(block, key);
  const kind = inside === "text" && around !== "math" ? around : inside;
  return findKind(block.elements[key], selected, kind);
}
