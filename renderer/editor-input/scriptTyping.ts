import { ContainerModel } from "../editor-view/ContainerModel.ts";
import { insertRemoveOps } from "../model/insertRemoveOps.ts";
import { modelQueries } from "../model/modelQueries.ts";
import type { CursorRoute, EditResult } from "../model/types.ts";
import { type Input, scriptContent } from "./scriptContent.ts";
import { stepOutMover } from "./stepOutMover.ts";

/** A number at the end of a script, for as long as the caret stays right behind that. */
interface TypedNumber {
  /** The caret behind its last digit. */
  readonly inside: CursorRoute;
  readonly behind: CursorRoute;
  /** A point was typed since; it belongs to the number once a digit follows. */
  readonly hasPoint?: boolean;
}

/**
 * Takes the caret out of a typed power, index or limit once that is complete.
 *
 * A power or an index takes one character, with a sign before it, or a number. A bracket at its
 * start holds the caret until it is closed; braces only keep things together, and vanish then. A
 * limit goes on, as in "k=1" or "n-1", until the user leaves it or a term follows a term.
 */
export class ScriptTyping {
  /** The caret in a new power or index. It counts by identity: every other move makes a new one. */
  private script: CursorRoute | undefined;
  private number: TypedNumber | undefined;
  /** A caret in the new limit. */
  private limit: CursorRoute | undefined;

  /** @param caret where "^" or "_" has taken it */
  begin(caret: CursorRoute): void {
    if (isLimit(caret)) this.limit = caret;
    else this.script = caret;
  }

  /** What is typed next stays in the power or index that the caret is in. */
  stayInScript(): void {
    this.script = undefined;
    this.number = undefined;
  }

  end(): void {
    this.stayInScript();
    this.limit = undefined;
  }

  /** Has the input inserted at the place that it belongs to. */
  insert(
    input: Input,
    cm: ContainerModel,
    insertAt: (place: ContainerModel) => EditResult | undefined,
  ): EditResult | undefined {
    const { cursorSelected: caret } = cm;
    if (!caret || cm.isInSelection()) return insertAt(cm);
    const closed = isScript(caret) && scriptContent.findClosedBracket(input, cm);
    if (closed === "{") return leaveBraces(cm, caret);

    const isInLimit = this.isInLimit(caret);
    // Blanks there only part what is typed: its signs bring their own room.
    if ((isInLimit && input === " ") || scriptContent.standsForLimit(input, cm)) {
      return { editorModel: cm.model, editorSelected: caret };
    }

    const isBehindLimit = isInLimit && scriptContent.leavesLimit(input, cm);
    const place = isBehindLimit ? stepOutMover.move(cm) : (this.findNumber(input, cm) ?? cm);
    const edit = insertAt(place);
    if (closed === "(" && !isLimit(caret)) return edit && leave(edit);
    return edit && this.leaveWhenComplete(input, place, edit);
  }

  /** With both limits typed, Tab goes on behind the operator. */
  hasTypedLimits = (cm: ContainerModel): boolean =>
    this.isInLimit(cm.cursorSelected) && scriptContent.hasBothLimits(cm);

  private isInLimit(caret: CursorRoute | undefined): boolean {
    if (this.limit && !isWithin(this.limit, caret)) this.limit = undefined;
    return this.limit !== undefined && depthOf(this.limit) === depthOf(caret);
  }

  /** The place in the script when a digit goes on with the number there. */
  private findNumber(input: Input, cm: ContainerModel): ContainerModel | undefined {
    const { number } = this;
    this.number = undefined;
    if (!number || number.behind !== cm.cursorSelected || typeof input !== "string")
      return undefined;
    if (input === "." && !number.hasPoint) this.number = number;
    if (!/^\d/.test(input)) return undefined;
    const place = number.hasPoint ? takePointIn(cm, number.inside) : moveCaret(cm, number.inside);
    this.script = place?.cursorSelected;
    return place;
  }

  private leaveWhenComplete(input: Input, place: ContainerModel, edit: EditResult): EditResult {
    const { editorSelected: caret } = edit;
    const isNew = this.script !== undefined && this.script === place.cursorSelected;
    this.script = isNew && input === "-" ? caret : undefined;
    if (this.number) this.number = { ...this.number, behind: caret, hasPoint: true };
    const isStillThere = depthOf(caret) === depthOf(place.cursorSelected);
    if (!isNew || this.script || !isStillThere || scriptContent.isOpening(input)) return edit;

    const left = leave(edit);
    if (typeof input === "string" && /\d$/.test(input)) {
      this.number = { inside: caret, behind: left.editorSelected };
    }
    return left;
  }
}

// Places

const keyOf = (caret: CursorRoute) => modelQueries.findLeafParentSelected(caret)?.key ?? "";
const isLimit = (caret: CursorRoute) => /^(from|to)$/.test(keyOf(caret));
const isScript = (caret: CursorRoute) =>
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
const leave = (edit: EditResult): EditResult => ({
  ...edit,
  editorSelected: stepOutMover.changeSelected(edit.editorSelected),
  customData: { ...edit.customData, stopComposition: true },
});

function leaveBraces(cm: ContainerModel, caret: CursorRoute): EditResult | undefined {
  const behindBrace = modelQueries.changeLeafSelected(caret, { lineIndex: 0, charIndex: 1 });
  const edit = removeBefore(moveCaret(cm, behindBrace));
  return edit && leave(edit);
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
