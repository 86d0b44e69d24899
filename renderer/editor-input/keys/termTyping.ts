import { ContainerModel } from "../../editor-view/editor/ContainerModel.ts";
import { insertRemoveOps } from "../../model/edit/insertRemoveOps.ts";
import { modelQueries } from "../../model/records/modelQueries.ts";
import type { CursorRoute, EditResult } from "../../model/records/types.ts";
import { tabularKeys } from "../../model/tables/tabularKeys.ts";
import { stepOutMover } from "../arrows/stepOutMover.ts";
import { confirmedDeletion } from "./confirmedDeletion.ts";
import { findElement } from "./elementSwitchController.ts";
import { type Input, scriptContent } from "./scriptContent.ts";

type InsertAt = (place: ContainerModel) => EditResult | undefined;

/** A part of a formula that typing has led into, for as long as the caret stands at its start. */
interface Part {
  /** It counts by identity: every other move makes a new one. */
  readonly caret: CursorRoute;
  readonly kind: "argument" | "limit" | "script";
  /** One term is all that it takes: the next one belongs behind it. */
  readonly isOneTerm: boolean;
  /** What is complete with this part, as the power in "x^\frac12". */
  readonly outer?: Part | undefined;
  /** It has something already, as a minus or what Backspace has left. Only a term goes on in it. */
  readonly isBegun?: boolean;
  /** Typing has led on to it from the part before. */
  readonly isFollowing?: boolean;
  /** Backspace has taken the only sign of a script. */
  readonly isEmptied?: boolean;
}

/** A bracket at the start of a part, which holds the caret there until it is closed. */
interface Group {
  readonly path: string;
  readonly part: Part;
  readonly bracket: "(" | "{";
}

/** A part that the caret has just left, for as long as it stays where that has led. */
interface LeftPart {
  /** Behind the last sign, which may be that of a part in it: the 2 of "\sqrt{x^2}". */
  readonly inside: CursorRoute;
  readonly behind: CursorRoute;
  readonly part: Part;
  /** No number goes on in it, as it does in a script without braces. */
  readonly isClosed: boolean;
  /** A point was typed since; it belongs to the number in the script once a digit follows. */
  readonly hasPoint?: boolean;
}

interface Limit {
  /** A caret in it. */
  readonly caret: CursorRoute;
  /** It came with its word, as that of "lim": only a blank behind its relation ends it. */
  readonly isGiven: boolean;
}

/**
 * Knows what the next sign of a formula belongs to.
 *
 * As in LaTeX, a part without braces takes one term: an argument one sign, as in "\frac12"; a power
 * or an index also a number, and a sign before it. What is inserted whole is one term, and a part
 * that is complete may complete the one around it. A bracket at the start holds the caret until it is
 * closed; braces only do that, and aren't kept. A limit goes on, as in "k=1" or "n-1", until the user
 * leaves it or a term follows a term. Blanks there aren't kept, but part the terms: "^1 2x" is 2x
 * behind the limit.
 */
export class TermTyping {
  private part: Part | undefined;
  private groups: readonly Group[] = [];
  private left: LeftPart | undefined;
  private limit: Limit | undefined;
  private isNextLimit = false;
  /** The caret in a limit behind a blank. */
  private behindBlank: CursorRoute | undefined;
  /** The last input has led into itself; with the part that holds it, if it is all of that. */
  private entered: { readonly outer?: Part | undefined } | undefined;

  /** @param caret where "^" or "_" has taken it */
  beginScript(caret: CursorRoute): void {
    if (isLimit(caret) || this.isNextLimit) this.beginLimit(caret);
    else this.begin({ caret, kind: "script", isOneTerm: true, outer: this.entered?.outer });
  }

  /**
   * @param edit has inserted a command
   * @param next what ended the name of the command, where that was typed as in LaTeX
   */
  beginArgument(edit: EditResult, cm: ContainerModel, next: string | undefined): EditResult {
    const { editorModel, editorSelected: caret } = edit;
    if (!this.entered) return edit;
    if (isLimit(caret)) {
      // "\sup A" has nothing below.
      if (next && !/[_^]$/.test(next)) return stepOut(edit);
      this.limit = { caret, isGiven: true };
      return edit;
    }
    const place = moveCaret(cm, caret, editorModel);
    const isCell = tabularKeys.isKeyInTabularFormat(keyOf(caret));
    if (isCell && !place.findNextElementNameOfComposite()) return edit;
    const isOneTerm = next !== undefined && !place.isInsideTextSymbol();
    this.begin({ caret, kind: "argument", isOneTerm, outer: this.entered.outer });
    return edit;
  }

  private beginLimit(caret: CursorRoute): void {
    this.limit = { caret, isGiven: false };
    this.begin({ caret, kind: "limit", isOneTerm: false });
  }

  private begin(part: Part): void {
    this.part = part;
    const path = pathOf(part.caret);
    this.groups = this.groups.filter((group) => !group.path.startsWith(path));
  }

  /** What is typed next stays in the part that the caret is in. */
  stay(): void {
    this.part = undefined;
    this.left = undefined;
  }

  end(): void {
    this.stay();
    this.limit = undefined;
  }

  /** The name of the last symbol was ended by a blank. */
  typeBlank(caret: CursorRoute | undefined): void {
    if (this.isInLimit(caret)) this.behindBlank = caret;
  }

  /** Has the input inserted at the place that it belongs to. */
  insert(input: Input, cm: ContainerModel, insertAt: InsertAt): EditResult | undefined {
    const { cursorSelected: caret } = cm;
    if (!caret || cm.isInSelection()) return insertAt(cm);
    const step = this.takeBrace(input, cm, caret) ?? this.skipSign(input, cm, caret);
    if (step) return step;
    if (scriptContent.isBeforeGivenRelation(cm)) {
      const behind = passGivenRelation(input, cm, caret);
      return input === "=" ? toEdit(behind) : this.insert(input, behind, insertAt);
    }

    const isClosing = scriptContent.closesBracket(input, cm);
    const place = this.findPlace(input, cm, caret);
    const part = this.part?.caret === place.cursorSelected ? this.part : undefined;
    this.part = undefined;
    this.isNextLimit = scriptContent.isIndexOfOperator(input, place);
    const edit = scriptContent.isPrimeBehindIndex(input, place)
      ? insertBeforeIndex(place, insertAt)
      : insertAt(place);
    if (!edit) return undefined;
    const group = isClosing ? this.takeGroup(caret, "(") : undefined;
    if (group) return this.complete(edit, cm, group.part);
    if (this.left) this.left = { ...this.left, behind: edit.editorSelected, hasPoint: true };
    if (depthOf(edit.editorSelected) > depthOf(place.cursorSelected)) {
      this.entered = { outer: part ?? this.entered?.outer };
      return edit;
    }
    return part?.isOneTerm ? this.leaveWhenComplete(input, edit, cm, part) : edit;
  }

  private leaveWhenComplete(
    input: Input,
    edit: EditResult,
    cm: ContainerModel,
    part: Part,
  ): EditResult {
    const { editorSelected: caret } = edit;
    // "e^\sin x" has x in its power, too.
    if (scriptContent.isFunction(input) && keyOf(caret) === "powerValue") return edit;
    if (scriptContent.isOpening(input)) this.hold(part, "(");
    else if (input === "-") this.part = { ...part, caret, isBegun: true };
    else if (input === "." && part.kind === "script") this.part = { ...part, caret };
    else return this.complete(edit, cm, part);
    return edit;
  }

  /** Leads on from a part that is complete: to the next one of its command, or behind that. */
  private complete(edit: EditResult, cm: ContainerModel, part: Part, isClosed = false): EditResult {
    const { editorModel, editorSelected: inside } = edit;
    const place = moveCaret(cm, inside, editorModel);
    const isLast = this.left?.behind === inside && this.left.part.kind !== "limit";
    const last = isLast ? this.left : undefined;
    const next =
      part.kind === "argument" && findElement(inside, place.findNextElementNameOfComposite());
    if (next) this.begin({ ...part, caret: next, isFollowing: true });
    const behind = next ? leaveTo(next, edit) : stepOut(edit);
    const result = part.outer && !next ? this.complete(behind, cm, part.outer) : behind;
    const isScript = part.kind === "script" && !isClosed;
    this.left = {
      inside: last?.inside ?? inside,
      behind: result.editorSelected,
      part: last ? within(last.part, part) : part,
      isClosed: !isScript,
    };
    return result;
  }

  // Brackets

  private hold(part: Part, bracket: Group["bracket"]): void {
    this.groups = [...this.groups, { path: pathOf(part.caret), part, bracket }];
    this.part = undefined;
  }

  private takeGroup(caret: CursorRoute, bracket: Group["bracket"]): Group | undefined {
    const path = pathOf(caret);
    // A brace also ends what stands open in it, as the limit in "{\sum_n}".
    const group = this.groups.findLast(
      (held) =>
        held.bracket === bracket &&
        (bracket === "{" ? path.startsWith(held.path) : path === held.path),
    );
    if (group) this.groups = this.groups.slice(0, this.groups.indexOf(group));
    return group;
  }

  /** A brace at the start of a part, or the one that closes it. All others are signs. */
  private takeBrace(input: Input, cm: ContainerModel, caret: CursorRoute): EditResult | undefined {
    if (scriptContent.isBrace(input, "{") && this.part?.caret === caret) {
      this.hold(this.part, "{");
      return toEdit(cm);
    }
    if (!scriptContent.isBrace(input, "}") || scriptContent.hasOpenBrace(cm)) return undefined;
    const group = this.takeGroup(caret, "{");
    if (group) {
      let edit = toEdit(cm);
      while (depthOf(edit.editorSelected) > depthOf(group.part.caret)) edit = stepOut(edit);
      return this.complete(edit, cm, group.part, true);
    }
    if (this.part?.isBegun && this.part.caret === caret) {
      return this.complete(toEdit(cm), cm, this.part, true);
    }
    // The caret has been elsewhere, or has left the script already.
    if (isScript(caret) || isLimit(caret)) return stepOut(toEdit(cm));
    return this.left?.behind === caret ? toEdit(cm) : undefined;
  }

  // Limits and blanks

  private isInLimit(caret: CursorRoute | undefined): boolean {
    const path = caret && pathOf(caret);
    const limit = this.limit && pathOf(this.limit.caret);
    if (!limit || !path?.startsWith(limit)) this.limit = undefined;
    return limit !== undefined && path === limit;
  }

  /** What means nothing there: the sign of a limit in that, a blank before a term. */
  private skipSign(input: Input, cm: ContainerModel, caret: CursorRoute): EditResult | undefined {
    const isInLimit = this.isInLimit(caret) || scriptContent.isEmptyLimit(cm);
    if (isInLimit && scriptContent.isOwnSign(input, cm)) {
      this.beginLimit(caret);
      return toEdit(cm);
    }
    if (input !== " ") return undefined;
    if (isInLimit) this.behindBlank = caret;
    const isBeforeTerm = this.part?.caret === caret && this.part.isOneTerm && !this.part.isBegun;
    return isInLimit || isBeforeTerm ? toEdit(cm) : undefined;
  }

  /** With both limits typed, Tab goes on behind the operator. */
  hasTypedLimits = (cm: ContainerModel): boolean =>
    this.isInLimit(cm.cursorSelected) && scriptContent.hasBothLimits(cm);

  // Places

  private findPlace(input: Input, cm: ContainerModel, caret: CursorRoute): ContainerModel {
    const { left, limit, part } = this;
    this.left = undefined;
    this.entered = undefined;
    const inScript = left?.behind === caret ? this.goBack(left, input, cm) : undefined;
    if (inScript) return inScript;
    const around = part?.caret === caret && part.isBegun ? stepOutMover.move(cm) : undefined;
    if (around && part && scriptContent.followsTerm(input, around)) {
      const { editorSelected } = this.complete(toEdit(cm), cm, part);
      this.left = undefined;
      return moveCaret(cm, editorSelected);
    }
    const path = pathOf(caret);
    const isHeld = this.groups.some((group) => group.path === path);
    const isBehindLimit =
      !isHeld &&
      this.isInLimit(caret) &&
      scriptContent.leavesLimit(input, cm, this.behindBlank === caret, Boolean(limit?.isGiven));
    return isBehindLimit ? stepOutMover.move(cm) : cm;
  }

  /** The place in the script when a number goes on there, or a script like it belongs to it. */
  private goBack(left: LeftPart, input: Input, cm: ContainerModel): ContainerModel | undefined {
    const { hasPoint, inside, isClosed, part } = left;
    if (isClosed) return undefined;
    const place = moveCaret(cm, inside);
    if (!hasPoint && scriptContent.isSameScript(input, keyOf(inside))) {
      this.entered = { outer: part };
      return place;
    }
    if (!scriptContent.endsWithDigits(place, 1)) return undefined;
    if (input === "." && !hasPoint) this.left = left;
    if (typeof input !== "string" || !/^\d/.test(input)) return undefined;
    const goesOn = hasPoint ? takePointIn(cm, inside) : place;
    this.part = goesOn?.cursorSelected && { ...part, caret: goesOn.cursorSelected };
    return goesOn;
  }

  /**
   * Backspace right behind what was typed takes its last sign, and the next one comes in its place.
   * Once more, and an empty script goes.
   */
  removeSign(cm: ContainerModel): EditResult | undefined {
    const { left, part } = this;
    if (part?.isEmptied && part.caret === cm.cursorSelected) {
      const edit = removeEmptyScript(cm, part.caret);
      const { outer } = part;
      this.part = edit && outer && { ...outer, caret: edit.editorSelected, isBegun: true };
      return edit;
    }
    if (!left || left.behind !== cm.cursorSelected || left.hasPoint) return undefined;
    const place = moveCaret(cm, left.inside);
    const edit = scriptContent.endsWithSign(place) ? removeBefore(place) : undefined;
    if (!edit) return undefined;
    this.left = undefined;
    if (!left.isClosed && scriptContent.endsWithDigits(place, 2)) {
      return this.complete(edit, cm, left.part);
    }
    const { editorModel, editorSelected: caret } = edit;
    const rest = moveCaret(cm, caret, editorModel);
    if (left.part.kind === "limit") this.beginLimit(caret);
    else {
      const isEmpty = scriptContent.isEmpty(rest);
      const isEmptied = left.part.kind === "script" && isEmpty;
      this.part = { ...left.part, caret, isBegun: !isEmpty, isEmptied, isFollowing: false };
      if (scriptContent.hasOpenBracket(rest)) this.hold(this.part, "(");
    }
    return edit;
  }

  /** Whether the caret is where Tab should lead, as in "\frac1", Tab. It stays there from then on. */
  hasLedOn = ({ cursorSelected }: ContainerModel): boolean =>
    this.part?.isFollowing === true && this.part.caret === cursorSelected;
}

/** The part as the last one in another: that is complete with it. */
const within = (part: Part, outer: Part): Part => ({
  ...part,
  outer: part.outer ? within(part.outer, outer) : outer,
});

const keyOf = (caret: CursorRoute) => modelQueries.findLeafParentSelected(caret)?.key ?? "";
const isLimit = (caret: CursorRoute) => /^(from|to)$/.test(keyOf(caret));
const isScript = (caret: CursorRoute) => /^(power|index)Value$/.test(keyOf(caret));

function depthOf(route: CursorRoute | undefined): number {
  return route ? 1 + depthOf(route.selected) : 0;
}

/** The way to the part that the caret is in. What lies in it begins with the same. */
const pathOf = ({ charIndex, key, lineIndex, selected }: CursorRoute): string =>
  selected ? `${lineIndex}:${charIndex}:${key}/${pathOf(selected)}` : "";

// Moves

function moveCaret(cm: ContainerModel, caret: CursorRoute, model = cm.model): ContainerModel {
  const { cursorPos, target } = cm;
  return new ContainerModel({ ...target, mainModel: model, mainSelected: caret, cursorPos });
}

const toEdit = ({ cursorSelected, model }: ContainerModel): EditResult => ({
  editorModel: model,
  editorSelected: cursorSelected as CursorRoute,
});

function moveBy(caret: CursorRoute, offset: 1 | -1): CursorRoute {
  const { charIndex } = modelQueries.findLeafSelected(caret);
  return modelQueries.changeLeafSelected(caret, { charIndex: charIndex + offset });
}

/** What an input method has composed ends where the caret leaves it. */
const leaveTo = (editorSelected: CursorRoute, edit: EditResult): EditResult => ({
  ...edit,
  editorSelected,
  customData: { ...edit.customData, stopComposition: true },
});
const stepOut = (edit: EditResult): EditResult =>
  leaveTo(stepOutMover.changeSelected(edit.editorSelected), edit);

function insertBeforeIndex(place: ContainerModel, insertAt: InsertAt): EditResult | undefined {
  const { cursorSelected: caret } = place;
  const edit = caret && insertAt(moveCaret(place, moveBy(caret, -1)));
  return edit && { ...edit, editorSelected: moveBy(edit.editorSelected, 1) };
}

/** Behind the "=" that the cell came with. Another relation takes its place. */
function passGivenRelation(input: Input, cm: ContainerModel, caret: CursorRoute): ContainerModel {
  const behind = moveCaret(cm, moveBy(caret, 1));
  const isOther = input !== "=" && scriptContent.isRelation(input);
  const removed = isOther ? removeBefore(behind) : undefined;
  return removed ? moveCaret(cm, removed.editorSelected, removed.editorModel) : behind;
}

/** The point behind a script becomes that of the number in it. */
function takePointIn(cm: ContainerModel, inside: CursorRoute): ContainerModel | undefined {
  const removed = removeBefore(cm);
  const place = removed && moveCaret(cm, inside, removed.editorModel);
  const edit = place && insertRemoveOps.insertInput(".", place);
  return edit && moveCaret(cm, edit.editorSelected, edit.editorModel);
}

/** An index beside an empty power stays, and the caret goes behind it. */
function removeEmptyScript(cm: ContainerModel, caret: CursorRoute): EditResult | undefined {
  const pending = insertRemoveOps.removeCurrent(cm);
  if (!pending || !("selected" in pending)) return undefined;
  const rest = confirmedDeletion.removeAt(cm.model, pending.selected);
  if (!rest) return undefined;
  const { editor, selected } = rest;
  const isInOther = depthOf(selected) === depthOf(caret);
  return {
    editorModel: editor,
    editorSelected: isInOther ? stepOutMover.changeSelected(selected) : selected,
  };
}

function removeBefore(cm: ContainerModel): EditResult | undefined {
  const removed = insertRemoveOps.removeCurrent(cm, true);
  return removed && "editorModel" in removed ? removed : undefined;
}
