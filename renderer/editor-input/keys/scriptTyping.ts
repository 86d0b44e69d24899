import { ContainerModel } from "../../editor-view/editor/ContainerModel.ts";
import { insertRemoveOps } from "../../model/edit/insertRemoveOps.ts";
import { modelQueries } from "../../model/records/modelQueries.ts";
import type { CursorRoute, EditResult } from "../../model/records/types.ts";
import { stepOutMover } from "../arrows/stepOutMover.ts";
import { type Input, scriptContent } from "./scriptContent.ts";

interface NewScript {
  /** It counts by identity: every other move makes a new one. */
  readonly caret: CursorRoute;
  /** The script itself, and those that it was typed behind. */
  readonly levels: number;
}

/** A script that the caret has just left, for as long as it stays right behind that. */
interface LeftScript {
  readonly inside: CursorRoute;
  readonly behind: CursorRoute;
  readonly levels: number;
  /** A point was typed since; it belongs to the number in the script once a digit follows. */
  readonly hasPoint?: boolean;
}

/**
 * Takes the caret out of a typed power, index or limit once that is complete.
 *
 * A power or an index takes one character, with a sign before it, or a number; the power of a power
 * stands on it. A bracket at the start holds the caret until it is closed; braces only keep things
 * together, and vanish then. A limit goes on, as in "k=1" or "n-1", until the user leaves it or a
 * term follows a term. Blanks there aren't kept, but part the terms: "^1 2x" is 2x behind the limit.
 */
export class ScriptTyping {
  private script: NewScript | undefined;
  private left: LeftScript | undefined;
  /** Of the script whose bracket was opened last. */
  private heldLevels = 1;
  /** Of the script that the next one is typed behind. */
  private outerLevels = 0;
  /** A caret in the new limit. */
  private limit: CursorRoute | undefined;
  private isNextLimit = false;
  /** The caret in a limit behind a blank. */
  private behindBlank: CursorRoute | undefined;

  /** @param caret where "^" or "_" has taken it */
  begin(caret: CursorRoute): void {
    if (isLimit(caret) || this.isNextLimit) {
      this.limit = caret;
      this.heldLevels = 1;
    } else this.script = { caret, levels: this.outerLevels + 1 };
  }

  /** What is typed next stays in the power or index that the caret is in. */
  stayInScript(): void {
    this.script = undefined;
    this.left = undefined;
  }

  end(): void {
    this.stayInScript();
    this.limit = undefined;
    this.heldLevels = 1;
  }

  /** Has the input inserted at the place that it belongs to. */
  insert(
    input: Input,
    cm: ContainerModel,
    insertAt: (place: ContainerModel) => EditResult | undefined,
  ): EditResult | undefined {
    const { cursorSelected: caret } = cm;
    if (!caret || cm.isInSelection()) return insertAt(cm);
    const closed = isScriptOrLimit(caret) && scriptContent.findClosedBracket(input, cm);
    if (closed === "{") return leaveBraces(cm, caret, this.takeHeldLevels());

    const isInLimit = this.isInLimit(caret) || scriptContent.isEmptyLimit(cm);
    const isBehindBlank = this.behindBlank === caret;
    this.behindBlank = isInLimit && input === " " ? caret : undefined;
    // The signs there bring their own room.
    if (isInLimit && (input === " " || scriptContent.isOwnSign(input, cm))) {
      return { editorModel: cm.model, editorSelected: caret };
    }

    const isBehindLimit = isInLimit && scriptContent.leavesLimit(input, cm, isBehindBlank);
    const place = this.goBack(input, cm) ?? (isBehindLimit ? stepOutMover.move(cm) : cm);
    this.isNextLimit = scriptContent.isIndexOfWord(input, place);
    const edit = insertAt(place);
    if (closed === "(" && !isInLimit && !isLimit(caret)) {
      return edit && this.leave(edit, this.takeHeldLevels());
    }
    return edit && this.leaveWhenComplete(input, place, edit);
  }

  /** With both limits typed, Tab goes on behind the operator. */
  hasTypedLimits = (cm: ContainerModel): boolean =>
    this.isInLimit(cm.cursorSelected) && scriptContent.hasBothLimits(cm);

  /** Backspace right behind a typed number takes its last digit, not the script. */
  removeDigit(cm: ContainerModel): EditResult | undefined {
    const { left } = this;
    if (!left || left.behind !== cm.cursorSelected || left.hasPoint) return undefined;
    const place = moveCaret(cm, left.inside);
    const edit = scriptContent.endsWithDigits(place, 2) ? removeBefore(place) : undefined;
    return edit && this.leave(edit, left.levels);
  }

  private isInLimit(caret: CursorRoute | undefined): boolean {
    if (this.limit && !isWithin(this.limit, caret)) this.limit = undefined;
    return this.limit !== undefined && depthOf(this.limit) === depthOf(caret);
  }

  private takeHeldLevels(): number {
    const levels = this.heldLevels;
    this.heldLevels = 1;
    return levels;
  }

  /** The place in the script when a number goes on there, or a script like it belongs to it. */
  private goBack(input: Input, cm: ContainerModel): ContainerModel | undefined {
    const { left } = this;
    this.left = undefined;
    this.outerLevels = 0;
    if (!left || left.behind !== cm.cursorSelected) return undefined;
    const { hasPoint, inside, levels } = left;
    const place = moveCaret(cm, inside);
    if (!hasPoint && scriptContent.isSameScript(input, keyOf(inside))) {
      this.outerLevels = levels;
      return place;
    }
    if (!scriptContent.endsWithDigits(place, 1)) return undefined;
    if (input === "." && !hasPoint) this.left = left;
    if (typeof input !== "string" || !/^\d/.test(input)) return undefined;
    const goesOn = hasPoint ? takePointIn(cm, inside) : place;
    this.script = goesOn?.cursorSelected && { caret: goesOn.cursorSelected, levels };
    return goesOn;
  }

  private leaveWhenComplete(input: Input, place: ContainerModel, edit: EditResult): EditResult {
    const { editorSelected: caret } = edit;
    const script = this.script?.caret === place.cursorSelected ? this.script : undefined;
    const goesOn = typeof input === "string" && /^[-.]$/.test(input);
    this.script = script && goesOn ? { ...script, caret } : undefined;
    if (this.left) this.left = { ...this.left, behind: caret, hasPoint: true };
    const isStillThere = depthOf(caret) === depthOf(place.cursorSelected);
    if (!script || this.script || !isStillThere) return edit;

    const { levels } = script;
    if (scriptContent.isOpening(input)) {
      this.heldLevels = levels;
      return edit;
    }
    return this.leave(edit, levels);
  }

  private leave(edit: EditResult, levels: number): EditResult {
    const result = stepOut(edit, levels);
    this.left = { inside: edit.editorSelected, behind: result.editorSelected, levels };
    return result;
  }
}

// Places

const keyOf = (caret: CursorRoute) => modelQueries.findLeafParentSelected(caret)?.key ?? "";
const isLimit = (caret: CursorRoute) => /^(from|to)$/.test(keyOf(caret));
const isScriptOrLimit = (caret: CursorRoute) =>
  isLimit(caret) || /^(power|index)Value$/.test(keyOf(caret));

function depthOf(route: CursorRoute | undefined): number {
  return route ? 1 + depthOf(route.selected) : 0;
}

/** Whether the caret is in the element that the route leads into, or deeper. */
function isWithin(route: CursorRoute, caret: CursorRoute | undefined): boolean {
  if (!route.selected || !caret) return caret !== undefined;
  const { lineIndex, charIndex, key } = route;
  const isSame =
    caret.lineIndex === lineIndex && caret.charIndex === charIndex && caret.key === key;
  return isSame && isWithin(route.selected, caret.selected);
}

// Moves

function moveCaret(cm: ContainerModel, caret: CursorRoute, model = cm.model): ContainerModel {
  const { cursorPos, target } = cm;
  return new ContainerModel({ ...target, mainModel: model, mainSelected: caret, cursorPos });
}

/** What an input method has composed ends where the caret leaves it. */
function stepOut(edit: EditResult, levels: number): EditResult {
  let { editorSelected } = edit;
  for (let level = 0; level < levels; level++) {
    editorSelected = stepOutMover.changeSelected(editorSelected);
  }
  return { ...edit, editorSelected, customData: { ...edit.customData, stopComposition: true } };
}

function leaveBraces(
  cm: ContainerModel,
  caret: CursorRoute,
  levels: number,
): EditResult | undefined {
  const behindBrace = modelQueries.changeLeafSelected(caret, { lineIndex: 0, charIndex: 1 });
  const edit = removeBefore(moveCaret(cm, behindBrace));
  return edit && stepOut(edit, levels);
}

/** The point behind a script becomes that of the number in it. */
function takePointIn(cm: ContainerModel, inside: CursorRoute): ContainerModel | undefined {
  const removed = removeBefore(cm);
  const place = removed && moveCaret(cm, inside, removed.editorModel);
  const edit = place && insertRemoveOps.insertInput(".", place);
  return edit && moveCaret(cm, edit.editorSelected, edit.editorModel);
}

function removeBefore(cm: ContainerModel): EditResult | undefined {
  const removed = insertRemoveOps.removeCurrent(cm, true);
  return removed && "editorModel" in removed ? removed : undefined;
}
