import type { HistoryEntry } from "../../editor-view/editor/handlers.ts";
import { insertRemoveOps } from "../../model/edit/insertRemoveOps.ts";
import { SelectionRange } from "../../model/edit/SelectionRange.ts";
import { findWordAtCaret } from "../../model/edit/wordAtCaret.ts";
import { blockKinds } from "../../model/records/blockKinds.ts";
import { findChangedElements, findChangedLines } from "../../model/records/changedParts.ts";
import { graphemeText } from "../../model/records/graphemeText.ts";
import { modelFactory } from "../../model/records/modelFactory.ts";
import { modelNeighbours } from "../../model/records/modelNeighbours.ts";
import { modelQueries } from "../../model/records/modelQueries.ts";
import { placeRules } from "../../model/records/placeRules.ts";
import type {
  Block,
  CompositeBlock,
  CursorRoute,
  EditorModel,
  LineModel,
} from "../../model/records/types.ts";
import { listBullets } from "../../model/styles/listBullets.ts";
import { tabularKeys } from "../../model/tables/tabularKeys.ts";

export interface SpokenState extends HistoryEntry {
  /** What the next Backspace removes. */
  readonly confirmDeleted?: CursorRoute | null | undefined;
}

/**
 * What a screen reader says once the text, the caret or the selection has changed. It finds nothing
 * to read itself, as the field that takes the typing is always empty. As in other text fields, that
 * is the character or the word behind the caret, or the line that it came to. Readers echo by
 * themselves what is typed.
 */
export function sayChange(former: SpokenState, now: SpokenState, isRestored: boolean): string {
  const { extendedMainSelected: extended, mainModel: model, mainSelected: route } = now;
  if (now.confirmDeleted) return `Press again to delete ${sayMarked(model, now.confirmDeleted)}`;
  const { added, isTyped, removed } = findEdit(former.mainModel, model, false);
  if (removed && !added) return `${removed} deleted`;
  if (isRestored && added) return removed ? `${removed} became ${added}` : `${added} inserted`;
  if (!route) return "";
  if (extended) return `${saySelected(model, route, extended)} selected`;

  const places = listPlaces(model, route);
  const place = places.at(-1);
  if (!place) return "";
  if (place.isObject) return `${sayAt(place)} selected`;
  const before = former.mainSelected ? listPlaces(former.mainModel, former.mainSelected) : [];
  const newLevel = places.findIndex(({ line }, level) => line.id !== before[level]?.line.id);
  if (newLevel >= 0) return sayArrival(places.slice(newLevel), before[newLevel]);
  if (before.length > places.length) return `${place.name}, ${sayAt(place)}`;

  const { charIndex, line } = before.at(-1) as Place;
  if (sayKind(place.line) !== sayKind(line)) return sayKind(place.line) || "text";
  const distance = Math.abs(place.charIndex - charIndex);
  if (added) return isTyped ? "" : added;
  if (distance === 0 && !former.extendedMainSelected) return "";
  const word = distance > 1 && sayAt(place) !== lineEnd && findWordAtCaret(model, route);
  return word ? saySelected(model, ...word) : sayAt(place);
}

/** In lines that the caret wasn't in. The first that says all it holds is read, of those inside it
 * only what they are. */
function sayArrival(places: readonly Place[], before: Place | undefined): string {
  const words: string[] = [];
  let isRead = false;
  for (const place of places) {
    if (place.editor.id !== before?.editor.id) words.push(place.name);
    if (!isRead) words.push(sayLine(place));
    isRead ||= !place.line.blocks.some(isOnlyNamed);
  }
  return words.filter((word, index) => word !== words[index - 1]).join(", ");
}

// Where the caret is

/** The caret's place in one of the editors that lie in one another. */
interface Place {
  /** Of the part of a block that the editor is, such as "numerator". */
  readonly name: string;
  readonly editor: EditorModel;
  readonly isMath: boolean;
  readonly line: LineModel;
  readonly charIndex: number;
  /** What is at the caret is selected as a whole: a picture, a diagram. */
  readonly isObject: boolean;
}

/** From the document inwards. */
function listPlaces(
  editor: EditorModel,
  route: CursorRoute,
  [name, isMath]: readonly [string, boolean] = ["text", false],
): readonly Place[] {
  const { charIndex, controlled, key = "", lineIndex, selected } = route;
  const line = editor.lines[lineIndex];
  if (!line) return [];
  const isObject = Boolean(controlled && !route.listTypeSelect);
  const place = { name, editor, isMath, line, charIndex, isObject };
  const block = modelQueries.blockFromIndex(line, charIndex)?.block;
  const inner = block?.type === "composite" ? block.elements[key] : undefined;
  if (!inner || !selected) return [place];
  const part = [namePart(block as CompositeBlock, key), isMathInside(block, key)] as const;
  return [place, ...listPlaces(inner, selected, part)];
}

const partNames: Readonly<Record<string, string>> = {
  mathValue: "formula",
  powerValue: "exponent",
  indexValue: "index",
  from: "lower limit",
  to: "upper limit",
  top: "above",
  bottom: "below",
  caption: "caption",
};

function namePart(block: CompositeBlock, key: string): string {
  if (tabularKeys.isKeyInTabularFormat(key)) {
    const { column, row } = tabularKeys.getTabularCellIndexFromKey(key);
    return `row ${row + 1}, column ${column + 1}`;
  }
  if (/^\\[cdt]?frac$/.test(block.text)) return key === "value" ? "numerator" : "denominator";
  return partNames[key] ?? nameBlock(block);
}

function nameBlock(block: Block): string {
  // A lemma is a theorem, too. Kinds of the user's own have no word as their key.
  const kind = block.type === "composite" && /^[a-z]+$/.exec(block.theoremKey ?? "")?.[0];
  return kind || block.text.replace("\\", "").replaceAll("-", " ");
}

const isMathInside = (block: Block | undefined, key: string): boolean =>
  block?.type === "composite" && placeRules.kindInside(block, key) === "math";

// What stands there

const lineEnd = "end of line";

function sayAt({ charIndex, isMath, line }: Place): string {
  const found = modelQueries.blockFromIndex(line, charIndex);
  if (!found) return line.blocks.length ? lineEnd : "empty";
  const { block, startIndex } = found;
  if (!blockKinds.isTextBlockModel(block)) return sayText(sayBlocks([block], isMath));
  const text = graphemeText.getGraphemeString(block).charAt(charIndex - startIndex);
  return sayText(isMath ? sayBlocks([{ ...block, text }], true) : text);
}

function sayLine({ isMath, line }: Place): string {
  const words = sayBlocks(line.blocks, isMath).trim() || "empty";
  return [sayKind(line), words].filter(Boolean).join(", ");
}

function sayKind({ style }: LineModel): string {
  const { indentIndex = 0, listType } = style ?? {};
  if (listType === "section") return `heading level ${indentIndex + 1}`;
  if (!listBullets.isBulletListType(listType)) return "";
  return indentIndex > 0 ? `list item level ${indentIndex + 1}` : "list item";
}

function sayMarked(model: EditorModel, route: CursorRoute): string {
  const { columnDeleteSelected, key } = modelQueries.findLeafSelected(route);
  if (key && tabularKeys.isKeyInTabularFormat(key))
    return columnDeleteSelected ? "the column" : "the row";
  const place = listPlaces(model, route).at(-1);
  return place ? sayAt(place) : "";
}

function saySelected(model: EditorModel, from: CursorRoute, to: CursorRoute): string {
  const selection = { cursorSelected: from, extendedCursorSelected: to, isInSelection: () => true };
  const lines = insertRemoveOps.getSelectionData({ model, ...selection });
  if (lines.length > mostLines) return `${lines.length} lines`;
  const start = new SelectionRange(from, to).getJoinStartSelected();
  const isMath = Boolean(listPlaces(model, start).at(-1)?.isMath);
  return sayText(lines.map(({ blocks }) => sayBlocks(blocks, isMath)).join("\n"));
}

/** More of them are only counted. */
const mostLines = 10;

const sayText = (text: string): string =>
  graphemeText.isSingleChar(text) ? sayCharacter(text) : text.trim() || (text && "space");

/** Formulas as LaTeX: their letters alone say neither what is raised nor what is a fraction. */
const sayBlocks = (blocks: readonly Block[], isMath: boolean): string =>
  isMath
    ? write([modelFactory.createLineFromBlocks(blocks)], true)
    : blocks.map(sayBlockOfText).join("");

const write = (lines: readonly LineModel[], isMath: boolean): string =>
  modelNeighbours.writePlainText(lines, isMath).trim().replace(/\s+/g, " ");

function sayBlockOfText(block: Block): string {
  if (block.type !== "composite") return block.text;
  const formula = block.elements.mathValue;
  if (formula) return write(formula.lines, true);
  if (isOnlyNamed(block)) return nameBlock(block);
  const text = write([modelFactory.createLineFromBlock(block)], false);
  // References are written as they show, other things among words as commands.
  if (!text.startsWith("\\") || blockKinds.isSingleBlock(block)) return text;
  const parts = Object.values(block.elements).flatMap((part) => part?.lines ?? []);
  return ` ${nameBlock(block)} ${parts.map((line) => sayBlocks(line.blocks, false)).join(" ")} `;
}

/** Tables, theorems, diagrams and the like: what they hold is said where the caret comes to it. */
const isOnlyNamed = (block: Block): boolean =>
  !blockKinds.isPartOfText(block) &&
  !blockKinds.isSingleBlock(block) &&
  !blockKinds.isMultiline(block);

/** Screen readers pass over these where they stand alone. */
const signNames: Readonly<Record<string, string>> = {
  ...{ " ": "space", "\t": "tab", "\n": "line break", ".": "full stop", ",": "comma" },
  ...{ ";": "semicolon", ":": "colon", "!": "exclamation mark", "?": "question mark" },
  ...{ "'": "apostrophe", '"': "quote", "-": "minus", _: "underscore", "/": "slash" },
  ...{ "(": "left parenthesis", ")": "right parenthesis", "[": "left bracket" },
  ...{ "]": "right bracket", "{": "left brace", "}": "right brace", "|": "bar" },
  ...{ "\\": "backslash", "^": "caret", "~": "tilde", "`": "grave", "*": "star" },
};

function sayCharacter(character: string): string {
  const isCapital = character !== character.toLowerCase();
  return signNames[character] ?? (isCapital ? `capital ${character}` : character);
}

// What came and went

interface Edit {
  readonly removed: string;
  readonly added: string;
  /** Only characters came. */
  readonly isTyped: boolean;
}

/** In the innermost editor that holds all of it. */
function findEdit(former: EditorModel, now: EditorModel, isMath: boolean): Edit {
  const { end, formerEnd, start } = findChangedLines(now.lines, former.lines);
  const [before, after] = [former.lines.slice(start, formerEnd), now.lines.slice(start, end)];
  const more = after.length - before.length;
  if (Math.max(before.length, after.length) > mostLines) {
    const say = (count: number) => (count > 0 ? `${count} lines` : "");
    return { removed: say(-more), added: say(more), isTyped: false };
  }
  const inner = more === 0 && before.length === 1 && findEditInBlock(before[0], after[0]);
  if (inner) return inner;

  const [gone, come] = [listSigns(before), listSigns(after)];
  const shorter = Math.min(gone.length, come.length);
  let [first, last] = [0, 0];
  while (first < shorter && gone[first] === come[first]) first++;
  while (last < shorter - first && gone.at(-1 - last) === come.at(-1 - last)) last++;
  const say = (signs: readonly Sign[]) =>
    sayText(signs.map((sign) => (isCharacter(sign) ? sign : sayBlocks([sign], isMath))).join(""));
  const news = come.slice(first, come.length - last);
  const removed = say(gone.slice(first, gone.length - last));
  return {
    removed,
    added: say(news),
    isTyped: news.every((sign) => isCharacter(sign) || sign.type === "single"),
  };
}

function findEditInBlock(former?: LineModel, now?: LineModel): Edit | undefined {
  const changed = now?.blocks.filter((block) => !former?.blocks.includes(block)) ?? [];
  const [block] = changed;
  const before = former?.blocks.find(({ id }) => id === block?.id);
  if (changed.length > 1 || block?.type !== "composite" || before?.type !== "composite") return;
  const elements = Object.entries(findChangedElements(block.elements, before.elements));
  const [[key, editor] = ["", undefined]] = elements;
  const formerEditor = before.elements[key];
  if (elements.length > 1 || !editor || !formerEditor) return;
  return findEdit(formerEditor, editor, isMathInside(block, key));
}

type Sign = string | Block;

const isCharacter = (sign: Sign): sign is string => typeof sign === "string";

/** Characters, and the blocks between them. */
function listSigns(lines: readonly LineModel[]): readonly Sign[] {
  return lines.flatMap(({ blocks }, index) => [
    ...(index > 0 ? ["\n"] : []),
    ...blocks.flatMap((block): Sign[] =>
      blockKinds.isTextBlockModel(block) ? [...block.text] : [block],
    ),
  ]);
}
