// Model content as text for the clipboard, and copies of it. Ids that the content had are dropped
// on the way out and made anew on the way in.

import { mathCharacters } from "../edit/mathCharacters.ts";
import { turnToScript } from "../edit/rtlDetector.ts";
import { blockContents, type ContentPlace, type HeldEditor } from "./blockContents.ts";
import { blockKinds } from "./blockKinds.ts";
import { citedSources } from "./citedSources.ts";
import { corruptionRecovery } from "./corruptionRecovery.ts";
import { graphemeText } from "./graphemeText.ts";
import { idGenerator } from "./idGenerator.ts";
import { type IsFree, isGeneratedId, isReferenceTarget, renewIds } from "./idRenewal.ts";
import { isRecord } from "./isRecord.ts";
import { modelFactory } from "./modelFactory.ts";
import { modelQueries } from "./modelQueries.ts";
import { placeRules } from "./placeRules.ts";
import { isRuntimeKey, parseForeignJson } from "./savedDocument.ts";
import { theoremRules } from "./theoremRules.ts";
import type {
  Block,
  ClipboardEnvelope,
  CompositeBlock,
  EditingContext,
  EditorModel,
  LineModel,
  TheoremDefinition,
} from "./types.ts";

/** Tells our clipboard text from any other. */
const marker = "/*!)-*&~n/";

interface StripOptions {
  /** Copies carry no notes of the document. */
  readonly stripAnnotations?: boolean;
  /** Collects the kinds of the theorems met. */
  readonly theoremKeys?: Set<string>;
}

/** What a copy asks of the editor's state. */
type CopyContext = Pick<
  EditingContext,
  | "model"
  | "insideCodeSection"
  | "findInlineMathScope"
  | "isRootLineSelected"
  | "isPlainTextOnly"
  | "isTabularCellsSelected"
  | "getJointSelected"
>;

export const modelSerializer = {
  stringifyStripId,

  cloneBlocks: (blocks: readonly Block[]): readonly Block[] => clone({ blocks }).blocks,
  cloneLine: (line: LineModel): LineModel => clone(line),
  cloneEditor: (editor: EditorModel): EditorModel => clone(editor),

  toCopyText,
  /** @param isFree as for `renewIds` */
  fromPasteText(
    text: string,
    isTextModeSelected: boolean,
    autoRtl: boolean,
    isFree?: IsFree,
  ): ClipboardEnvelope {
    if (!text.startsWith(marker)) return handlePureText(text, isTextModeSelected, autoRtl);
    const envelope = checkEnvelope(parseForeignJson(text.slice(marker.length)));
    // Before the repair, which makes an id that is missing from all that a record holds: copies have none.
    renewIds(envelope, isFree);
    return corruptionRecovery.repairDocument(envelope);
  },
  handlePureText,

  /** An editor that a service answered with; it is checked as pasted content is. */
  parseForeignEditor(text: string): EditorModel {
    const value = parseForeignJson(text);
    if (!isRecord(value) || !isLineList(value.lines)) throw new Error("The answer holds no lines");
    const editor = corruptionRecovery.repairDocument({ id: "", lines: value.lines });
    renewIds(editor);
    return { ...editor, id: idGenerator.nextId() };
  },
};

function stringifyStripId(value: unknown, options: StripOptions = {}): string {
  return JSON.stringify(value, function (this: unknown, key, item) {
    if (key === "theoremKey" && typeof item === "string") options.theoremKeys?.add(item);
    const isAnnotation = key.startsWith("annotation:") || key === "annotations";
    if (options.stripAnnotations && isAnnotation) return undefined;
    const isOldId =
      key === "id" && isGeneratedId(item) && !isReferenceTarget(this) && !isWork(this);
    return isRuntimeKey(key) || isOldId ? undefined : item;
  });
}

/** Imported ones had ids like those of blocks, and their citations name them. */
const isWork = (value: unknown): boolean => isRecord(value) && isRecord(value.cslObj);

/** The same content with fresh ids and without notes. */
function clone<T>(value: T): T {
  const copy = parseForeignJson(stringifyStripId(value, { stripAnnotations: true }));
  renewIds(copy);
  return copy as T;
}

/** @param stripAnnotations false for content that only moves: a copy carries no notes. */
function toCopyText(
  lines: readonly LineModel[],
  context: CopyContext,
  stripAnnotations = true,
): string {
  if (context.insideCodeSection()) return lines.map(toCode).join("\n");

  const theoremKeys = new Set<string>();
  const linesText = stringifyStripId(lines, { stripAnnotations, theoremKeys });
  const inlineMath = context.findInlineMathScope();
  const { id, theoremInfo } = context.model;
  const start = context.getJointSelected();
  // The lines are long and written already, so the envelope is put together around them.
  const front = stringifyStripId({
    isRoot: context.isRootLineSelected(),
    // The words of a formula are text, too.
    isTextMode: placeRules.placeKind(context) !== "math",
    isTabularCellsSelected: context.isTabularCellsSelected(),
    isPureText: false,
    isFromLineStart: !!start && modelQueries.findLeafSelected(start).charIndex === 0,
    insideInlineMath: !!inlineMath,
  });
  const back = stringifyStripId({
    rootEditorId: id,
    inlineMathDisplayStyle: inlineMath?.style && inlineMath.style.mathModeType === "\\displaystyle",
    theoremInfo:
      theoremKeys.size > 0
        ? { theorems: theoremRules.findCounted(theoremInfo, (key) => theoremKeys.has(key)) }
        : undefined,
    citedSources: citedSources.collect(lines, context.model),
  });
  return `${marker}${front.slice(0, -1)},"lines":${linesText},${back.slice(1)}`;
}

function toCode(line: LineModel): string {
  return line.blocks
    .map((block) => (blockKinds.isTextBlockModel(block) ? block.text : " "))
    .join("");
}

/** Any program can write our marker, so nothing of the content is taken on trust. */
function checkEnvelope(value: unknown): ClipboardEnvelope {
  if (!isRecord(value) || !isLineList(value.lines)) {
    throw new Error("The clipboard holds no lines");
  }
  const theorems = isRecord(value.theoremInfo) ? value.theoremInfo.theorems : undefined;
  return {
    isRoot: value.isRoot === true,
    isTextMode: value.isTextMode === true,
    isTabularCellsSelected: value.isTabularCellsSelected === true,
    isPureText: value.isPureText === true,
    isFromLineStart: value.isFromLineStart === true,
    insideInlineMath: value.insideInlineMath === true,
    lines: value.lines,
    rootEditorId: typeof value.rootEditorId === "string" ? value.rootEditorId : undefined,
    inlineMathDisplayStyle: value.inlineMathDisplayStyle === true,
    theoremInfo: isTheoremList(theorems) ? { theorems } : undefined,
    citedSources: citedSources.isList(value.citedSources) ? value.citedSources : undefined,
  };
}

function isLineList(value: unknown): value is LineModel[] {
  return Array.isArray(value) && value.length > 0 && value.every(isLine);
}

function isLine(value: unknown): boolean {
  return isRecord(value) && Array.isArray(value.blocks) && value.blocks.every(isBlock);
}

function isBlock(value: unknown): boolean {
  if (!isRecord(value) || typeof value.text !== "string") return false;
  switch (value.type) {
    case undefined:
      graphemeText.throwInvalidInsertedStr(value.text);
      return true;
    case "single":
    case "unknown-command":
      return true;
    case "composite":
      return (
        isRecord(value.elements) &&
        blockContents
          .list(value as unknown as CompositeBlock)
          .every(({ editor, place }) => isLineList(editor.lines) || isEmptyList(editor, place))
      );
    default:
      return false;
  }
}

/** Only an editor needs a line for the caret. */
const isEmptyList = ({ lines }: HeldEditor, { kind }: ContentPlace): boolean =>
  (kind === "footnote" || kind === "entries") && Array.isArray(lines) && lines.length === 0;

function isTheoremList(value: unknown): value is TheoremDefinition[] {
  const isText = (item: unknown) => typeof item === "string";
  return (
    Array.isArray(value) &&
    value.every((item) => isRecord(item) && [item.key, item.name, item.env].every(isText))
  );
}

/** Plain text from elsewhere: as it is in text, with its signs turned into blocks in math. */
function handlePureText(
  text: string,
  isTextModeSelected: boolean,
  autoRtl: boolean,
): ClipboardEnvelope {
  const clean = graphemeText.clean(text).replaceAll("\t", "  ");
  return {
    isRoot: false,
    isTextMode: false,
    isTabularCellsSelected: false,
    isPureText: true,
    lines: isTextModeSelected ? toTextLines(clean, autoRtl) : toMathLines(clean),
  };
}

function toTextLines(text: string, autoRtl: boolean): readonly LineModel[] {
  const lines = text.split(/\r\n|\n|\r/).map((piece) => modelFactory.createPureTextLine(piece));
  return autoRtl ? lines.map(turnToScript) : lines;
}

function toMathLines(text: string): readonly LineModel[] {
  const lines = text.replaceAll("\r", "").split("\n");
  // A final line feed ends the last line and begins no other.
  if (!lines.at(-1)) lines.pop();
  return lines.map((line) => modelFactory.createLineFromBlocks(mathCharacters.toBlocks(line)));
}
