import type { ContainerModel } from "../../editor-view/editor/ContainerModel.ts";
import { insertRemoveOps } from "../../model/edit/insertRemoveOps.ts";
import { decimalComma } from "../../model/records/decimalComma.ts";
import { graphemeText } from "../../model/records/graphemeText.ts";
import { modelNeighbours } from "../../model/records/modelNeighbours.ts";
import { modelQueries } from "../../model/records/modelQueries.ts";
import { placeRules } from "../../model/records/placeRules.ts";
import type { CursorRoute, EditResult } from "../../model/records/types.ts";
import { tabularKeys } from "../../model/tables/tabularKeys.ts";
import { takesNext } from "../../symbols/bareScript.ts";
import { symbolRegistry } from "../../symbols/symbolRegistry.ts";
import { stepOutMover } from "../arrows/stepOutMover.ts";
import { findBraceGroup } from "./braceGroups.ts";
import {
  depthOf,
  isInScript,
  keyOf,
  leaveTo,
  moveBy,
  pathOf,
  placeOf,
  removeBefore,
  stepOut,
  toEdit,
} from "./caretSteps.ts";
import { findElement } from "./elementSwitchController.ts";
import { environmentSteps } from "./environmentSteps.ts";
import { type Input, isScript, plainText, scriptContent, textToCaret } from "./scriptContent.ts";
import { type InsertAt, termEdits } from "./termEdits.ts";
import { TypedEnvironments } from "./typedEnvironments.ts";

/** What the input leads the caret into. */
export type Lead =
  | { readonly kind: "script" }
  /** From its "\begin" on, and up to its "\end". Another one may have begun around it at once. */
  | { readonly kind: "environment"; readonly isNested: boolean }
  /** `next` ended the name of the command, where that was typed as in LaTeX. */
  | { readonly kind: "argument"; readonly next: string | undefined };

/** A part of a formula that typing has led into, or a bracket that holds the caret in one. */
interface Open {
  /** Where typing has led. It counts by identity: every other move makes a new one. */
  readonly caret: CursorRoute;
  /**
   * What ends it: the next sign, a number or a sign, the bracket, the user's move. A limit goes on
   * until a term follows a term, one that came with its word until a blank behind its relation.
   * Behind a formula among words these go on.
   */
  readonly until: "sign" | "number" | ")" | "}" | "words" | "move" | "term" | "relation";
}

/** What the caret has just left, for as long as it stays where that has led. */
interface Closed {
  /** Behind the last sign, which may be that of a part in it: the 2 of "\sqrt{x^2}". */
  readonly inside: CursorRoute;
  readonly behind: CursorRoute;
  /** What was open there. */
  readonly open: readonly Open[];
  /** A number and another script go on in it: it is a script without braces. */
  readonly goesOn: boolean;
  /** Typed since. A point, or a comma in braces, belongs to the number in the script once a digit
   * follows. */
  readonly point?: string;
}

/**
 * Knows what the next sign of a formula belongs to.
 *
 * As in LaTeX, a part without braces takes one term: an argument one sign, as in "\frac12"; a power
 * or an index also a number, and a sign before it. What is inserted whole is one term, and a part
 * that is complete may complete the one around it. A bracket at the start holds the caret until it is
 * closed; braces only do that, and aren't kept. A limit goes on, as in "k=1" or "n-1", until the user
 * leaves it or a term follows a term. Blanks there aren't kept, but part the terms: "^1 2x" is 2x
 * behind the limit. Nor is a single blank that only ends something, or stands beside a sign with
 * room of its own.
 */
export class TermTyping {
  readonly environments = new TypedEnvironments();
  /** The innermost last. */
  private open: readonly Open[] = [];
  private closed: Closed | undefined;
  /** The caret behind a single blank, which may have been left out. One that has ended a script is room
   * before words and units. */
  private blank:
    | { readonly caret: CursorRoute; readonly isKept: boolean; readonly isRoom?: boolean }
    | undefined;
  /** Behind the first letter of what may be a unit, with the blank before it left out. */
  private unit: CursorRoute | undefined;
  /** In new words that stand behind a blank, and need none of their own: at their start or behind that. */
  private wordsBehindBlank: CursorRoute | undefined;
  /** The braces closed last, and whether they have been taken away already. */
  private group:
    | { readonly caret: CursorRoute; readonly isEmpty: boolean; readonly isRemoved: boolean }
    | undefined;
  /** What comes in was chosen. */
  private isChosen = false;
  /** Words before "$" has made a formula of their end, until typing goes on behind that. */
  private typedWords: { readonly edit: EditResult; readonly open: readonly Open[] } | undefined;
  /** The script typed last behind "{}", which has nothing before it. */
  private looseScript: string | undefined;
  /** The right side that a relation has led to without an "&", and the caret behind one typed since. */
  private guess: { readonly side: string; readonly next?: CursorRoute } | undefined;

  /** What is typed next stays in the part that the caret is in. */
  end(): void {
    this.closed = undefined;
    this.open = this.open.slice(0, 1 + this.open.findLastIndex(isBracket));
  }

  /** The name of the last symbol was ended by a blank. */
  typeBlank(caret: CursorRoute | undefined): void {
    if (caret) this.blank = { caret, isKept: false };
  }

  /** What is put in meanwhile was chosen, or typed as a command: "\}" ends a set, and no group. */
  choose<T>(insert: () => T): T {
    this.isChosen = true;
    const result = insert();
    this.isChosen = false;
    return result;
  }

  /** The last command came with "{}" behind it, as "\to{}" does. */
  endEmptyGroup(caret: CursorRoute): void {
    this.group = { caret, isEmpty: true, isRemoved: true };
  }

  /** Has the input inserted at the place that it belongs to. */
  insert(
    input: Input,
    cm: ContainerModel,
    insertAt: InsertAt,
    lead?: Lead,
  ): EditResult | undefined {
    const { cursorSelected: caret } = cm;
    if (!caret) return insertAt(cm);
    this.keepOpen(caret);
    if (cm.isInSelection()) {
      // A command takes in what is selected, but not when its parts are typed as in LaTeX.
      const isWritten = lead?.kind === "argument" && lead.next !== undefined;
      const rest = isWritten ? insertRemoveOps.insertInput("", cm) : undefined;
      if (rest) {
        const place = cm.withCaret(rest.editorSelected, rest.editorModel);
        return this.insert(input, place, insertAt, lead);
      }
      const edit = insertAt(cm);
      const isInside = edit && depthOf(edit.editorSelected) > depthOf(caret);
      return isInside && lead ? this.enter(edit, cm, lead) : edit;
    }
    if (input === " " && this.environments.startsAt(caret)) return toEdit(cm);
    if (this.wordsBehindBlank === caret) {
      if (input === " " && scriptContent.isEmpty(cm)) {
        const edit = insertAt(cm);
        this.wordsBehindBlank = edit?.editorSelected;
        return edit;
      }
      // One of the two is enough, and none before a comma.
      const edit = scriptContent.isEmpty(cm)
        ? scriptContent.endsWord(input) && termEdits.removeBlankBeforePart(cm)
        : /^[^\s}]/.test(plainText(input)) && removeBefore(cm);
      if (edit) return this.insert(input, this.goOnIn(cm, edit), insertAt, lead);
    }
    const isInEnvironment = this.environments.isIn(caret);
    const code = input === "}" && isInEnvironment ? environmentSteps.takeCodeEnd(cm) : undefined;
    if (code) return this.endEnvironment(placeOf(cm, code), true);
    const isNextCell = input === "&" && (isInEnvironment || isInMathGrid(cm));
    if (isNextCell || scriptContent.needsNoBlankBefore(input, cm)) {
      const place = this.takeBlank(cm, isNextCell);
      if (place !== cm) return this.insert(input, place, insertAt, lead);
    }
    if (isNextCell) {
      const edit = environmentSteps.enterNextCell(cm);
      if (edit) {
        const side = pathOf(caret);
        this.guess = this.guess?.side === side ? { side, next: edit.editorSelected } : undefined;
        this.environments.startLine(edit.editorSelected);
        return edit;
      }
    }
    const blank = this.blank?.caret === caret ? this.blank : undefined;
    this.blank = undefined;
    if (this.open.at(-1)?.until === "words") {
      this.typedWords = undefined;
      this.open = this.open.slice(0, -1);
      return scriptContent.isBrace(input, "}")
        ? toEdit(cm)
        : this.insert(input, this.goOnWithWords(cm), insertAt, lead);
    }
    // That of "\right\}" is a sign.
    const brace = Array.isArray(input) ? undefined : this.takeBrace(input, cm, caret);
    const step = brace ?? this.skipSign(input, cm, caret);
    if (step) return step;
    if (input === " " && placeRules.placeKind(cm) === "math") {
      return this.insertBlank(cm, caret, insertAt, blank);
    }
    if (this.guess?.next === caret && scriptContent.isRelation(input)) {
      const edit = environmentSteps.rejoinLeftSide(cm);
      if (edit) return this.insert(input, placeOf(cm, edit), insertAt, lead);
    }
    const relation = termEdits.findGivenRelation(input, cm, isInEnvironment);
    if (relation) {
      const behind = termEdits.passGivenRelation(input, relation);
      const side = relation === cm ? undefined : behind.cursorSelected;
      this.guess = side && { side: pathOf(side) };
      const isGiven = input === "=" && behind !== relation;
      return isGiven ? toEdit(behind) : this.insert(input, behind, insertAt, lead);
    }

    const isClosing = scriptContent.closesBracket(input, cm) && this.open.at(-1)?.until === ")";
    const found = this.findPlace(input, cm, caret, blank !== undefined);
    // "x < -2" has no arrow.
    const behind = blank && !blank.isKept ? found.withoutShortcuts() : found;
    const place = this.looseScript
      ? termEdits.giveToLetter(input, behind, this.looseScript)
      : behind;
    const isLimitOfWord = scriptContent.isIndexOfOperator(input, place);
    const group = this.group?.caret === caret ? this.group : undefined;
    const isOfGroup = group && isScript(input);
    const inserted = scriptContent.isPrimeBehindIndex(input, place)
      ? termEdits.insertBeforeIndex(place, insertAt)
      : isOfGroup && group.isRemoved
        ? termEdits.insertBehindBraces(place, insertAt)
        : insertAt(place);
    if (!inserted) return undefined;
    const edit =
      scriptContent.isBrace(input, "}") && !this.isChosen
        ? this.closeGroup(inserted, place)
        : group && !group.isRemoved
          ? removeGroup(inserted, place, input)
          : inserted;
    if (isOfGroup && group.isEmpty) {
      this.looseScript = placeOf(place, edit).getStyleCascadeContext().at(-1)?.id;
    }
    const { editorSelected } = edit;
    if (blank?.isKept && scriptContent.findWords(input) === "") {
      this.wordsBehindBlank = editorSelected;
    }
    if (blank?.isRoom && scriptContent.mayBeginUnit(input, place)) this.unit = editorSelected;
    if (this.closed) this.closed = { ...this.closed, behind: editorSelected };
    if (isClosing) {
      this.open = this.open.slice(0, -1);
      return this.leave(edit, cm);
    }
    if (depthOf(editorSelected) > depthOf(place.cursorSelected)) {
      return lead ? this.enter(edit, cm, lead, isLimitOfWord) : edit;
    }
    const part = this.open.at(-1);
    return takesOneTerm(part) && part.caret === place.cursorSelected
      ? this.leaveWhenComplete(input, edit, cm, part)
      : edit;
  }

  private enter(
    edit: EditResult,
    cm: ContainerModel,
    lead: Lead,
    isLimitOfWord = false,
  ): EditResult {
    const { editorModel, editorSelected: caret } = edit;
    const begin = (until: Open["until"]) => {
      this.open = [...this.open, { caret, until }];
      return edit;
    };
    if (lead.kind === "script") return begin(isLimit(caret) || isLimitOfWord ? "term" : "number");
    if (lead.kind === "environment") {
      const outer = lead.isNested ? stepOut(edit).editorSelected : caret;
      const isInOuter = lead.isNested && depthOf(outer) > depthOf(cm.cursorSelected);
      if (isInOuter) this.environments.begin(outer, cm);
      this.environments.begin(caret, isInOuter ? cm.withCaret(outer, editorModel) : cm);
      return edit;
    }
    const { next } = lead;
    // "\sup A" has nothing below.
    if (isLimit(caret)) return next && !/[_^]$/.test(next) ? stepOut(edit) : begin("relation");
    const place = cm.withCaret(caret, editorModel);
    const isCell = tabularKeys.isKeyInTabularFormat(keyOf(caret));
    if (isCell && !place.findNextElementNameOfComposite()) return edit;
    return begin(next !== undefined && !place.isInsideTextSymbol() ? "sign" : "move");
  }

  private leaveWhenComplete(
    input: Input,
    edit: EditResult,
    cm: ContainerModel,
    part: Open,
  ): EditResult {
    const { editorSelected: caret } = edit;
    // "e^\sin x" has x in its power, too.
    if (scriptContent.isFunction(input) && keyOf(caret) === "powerValue") return edit;
    if (scriptContent.isOpening(input)) this.open = [...this.open, { caret, until: ")" }];
    else if (input === "-" || (input === "." && part.until === "number")) this.goOnAt(caret);
    else return this.leave(edit, cm);
    return edit;
  }

  /**
   * Leads on from the innermost part, which is complete: to the next one of its command, or behind
   * that. What takes one term is complete with it.
   */
  private leave(edit: EditResult, cm: ContainerModel, isBraced = false): EditResult {
    const { open } = this;
    let result = edit;
    let next: CursorRoute | undefined;
    do {
      const part = this.open.at(-1) as Open;
      this.open = this.open.slice(0, -1);
      const { editorModel, editorSelected } = result;
      const place = cm.withCaret(editorSelected, editorModel);
      const isArgument = part.until === "sign" || part.until === "move";
      next = isArgument
        ? findElement(editorSelected, place.findNextElementNameOfComposite())
        : undefined;
      if (next) this.open = [...this.open, { ...part, caret: next }];
      result = next ? leaveTo(next, result) : stepOut(result);
    } while (!next && takesOneTerm(this.open.at(-1)));
    const goesOn = open.at(-1)?.until === "number" && !isBraced;
    this.closed = { inside: edit.editorSelected, behind: result.editorSelected, open, goesOn };
    return result;
  }

  // Environments

  endRow(cm: ContainerModel, takesRest = false): EditResult | undefined {
    const edit = environmentSteps.enterNextRow(this.takeBlank(cm), takesRest);
    if (edit) this.environments.startLine(edit.editorSelected, true);
    return edit;
  }

  endEnvironment = (cm: ContainerModel, takesEnter = false): EditResult | undefined =>
    this.environments.end(this.takeBlank(cm), takesEnter);

  /** The place without the single blank before it. That of a text means nothing where its cell ends. */
  private takeBlank(cm: ContainerModel, endsCell = true): ContainerModel {
    const { blank } = this;
    const isOfText = endsCell && cm.isTextModeSelected() && this.environments.isInGrid(cm);
    if (
      !(isOfText && scriptContent.isBehindBlank(cm)) &&
      (!blank?.isKept || blank.caret !== cm.cursorSelected)
    )
      return cm;
    this.blank = undefined;
    const edit = removeBefore(cm);
    return edit ? placeOf(cm, edit) : cm;
  }

  // What is open

  /** Drops what the caret has left by another way than typing. */
  private keepOpen(caret: CursorRoute): void {
    const path = pathOf(caret);
    const { typedWords } = this;
    // Undo has led back into them.
    if (typedWords && path === pathOf(typedWords.edit.editorSelected)) this.open = typedWords.open;
    const isAround = (part: Open) =>
      path.startsWith(pathOf(part.caret)) && (part.caret === caret || !isWaiting(part));
    this.open = this.open.slice(0, 1 + this.open.findLastIndex(isAround));
  }

  /** The innermost part isn't complete yet. */
  private goOnAt(caret: CursorRoute): void {
    this.open = this.open.map((part, index) =>
      index === this.open.length - 1 ? { ...part, caret } : part,
    );
  }

  /** The caret's part has moved, and what is open there with it. */
  private goOnIn(cm: ContainerModel, edit: EditResult): ContainerModel {
    const { editorSelected: caret } = edit;
    this.open = this.open.map((part) =>
      part.caret === cm.cursorSelected ? { ...part, caret } : part,
    );
    return placeOf(cm, edit);
  }

  /** A brace at the start of a part, or the one that closes it. All others are signs. */
  private takeBrace(input: Input, cm: ContainerModel, caret: CursorRoute): EditResult | undefined {
    const part = this.open.at(-1);
    const isWaitingHere = part?.caret === caret && !isBracket(part);
    if (scriptContent.isBrace(input, "{") && isWaitingHere) {
      this.open = [...this.open, { caret, until: "}" }];
      return toEdit(cm);
    }
    if (!scriptContent.isBrace(input, "}")) return undefined;
    if (scriptContent.isBehindBracedComma(cm)) return this.closeBracedComma(cm, caret);
    if (scriptContent.hasOpenBrace(cm)) return undefined;
    const brace = this.open.findLastIndex(({ until }) => until === "}");
    if (brace > 0) return this.closeBrace(brace, cm, caret);
    if (isWaitingHere && takesOneTerm(part) && isBegun(caret)) {
      return this.leave(toEdit(cm), cm, true);
    }
    // The caret has been elsewhere, or has left the script already.
    if (isInScript(caret) || isLimit(caret)) return stepOut(toEdit(cm));
    return this.closed?.behind === caret ? toEdit(cm) : undefined;
  }

  /** LaTeX has the comma of a number in braces, which aren't kept. */
  private closeBracedComma(cm: ContainerModel, caret: CursorRoute): EditResult | undefined {
    const brace = removeBefore(cm);
    const comma = brace && removeBefore(placeOf(cm, brace));
    const edit = comma && insertRemoveOps.insertInput(decimalComma, placeOf(cm, comma));
    if (edit && this.closed?.behind === caret) {
      this.closed = { ...this.closed, behind: edit.editorSelected, point: decimalComma };
    }
    return edit;
  }

  private closeGroup(inserted: EditResult, place: ContainerModel): EditResult {
    const edit = removeGroup(inserted, placeOf(place, inserted));
    const isRemoved = edit !== inserted;
    const isEmpty = textToCaret(place).endsWith("{");
    this.group = { caret: edit.editorSelected, isEmpty, isRemoved };
    if (!isRemoved || !this.looseScript) return edit;
    const { model } = termEdits.giveToLetter([], placeOf(place, edit), this.looseScript);
    return { ...edit, editorModel: model };
  }

  /** Also ends what stands open in it, as the limit in "{\sum_n}". */
  private closeBrace(brace: number, cm: ContainerModel, caret: CursorRoute): EditResult {
    const last = this.closed?.behind === caret ? this.closed : undefined;
    const depth = depthOf(this.open[brace]?.caret);
    let edit = toEdit(cm);
    while (depthOf(edit.editorSelected) > depth) edit = stepOut(edit);
    this.open = this.open.slice(0, brace);
    const result = this.leave(edit, cm, true);
    if (this.closed && last) {
      const { inside, open } = last;
      this.closed = { ...this.closed, inside, open: open.filter((_part, at) => at !== brace) };
    }
    return result;
  }

  /** "\text{for $n$ so}" becomes two texts, with the formula between them. A "$" alone is a sign. */
  takeDollar(cm: ContainerModel): EditResult | undefined {
    const { cursorSelected: caret, model } = cm;
    if (!caret || cm.isInSelection() || !cm.isInsideTextSymbol()) return undefined;
    this.keepOpen(caret);
    const { open } = this;
    const part = open.at(-1);
    const isInBraces = part?.until === "}" && pathOf(part.caret) === pathOf(caret);
    const latex = isInBraces ? scriptContent.findFormulaInWords(cm) : undefined;
    const [formula] = latex ? modelNeighbours.readFormula(latex, true) : [];
    if (!latex || !formula?.blocks.length) return undefined;
    const words = insertRemoveOps.removeSelection({
      model,
      cursorSelected: moveBy(caret, -graphemeText.length(`$${latex}`)),
      extendedCursorSelected: caret,
      isInSelection: () => true,
    });
    if (!words) return undefined;
    const place = placeOf(cm, words);
    const rest = scriptContent.isEmpty(place)
      ? termEdits.removeEmptyScript(place, words.editorSelected)
      : undefined;
    const edit = insertRemoveOps.insertLines([formula], placeOf(cm, rest ?? stepOut(words)));
    if (!edit) return undefined;
    this.closed = undefined;
    // The command of the words is open around their braces.
    this.open = [...open.slice(0, -2), { caret: edit.editorSelected, until: "words" }];
    this.typedWords = { edit: toEdit(cm), open };
    const asTyped = insertRemoveOps.insertInput("$", cm);
    return { ...edit, customData: { ...edit.customData, asTyped } };
  }

  /** Words without braces end with the formula: "5\\text", Enter, " seconds$". */
  leaveWords(cm: ContainerModel): ContainerModel {
    const path = cm.cursorSelected && pathOf(cm.cursorSelected);
    const isInBraces = this.open.some(
      ({ caret, until }) => until === "}" && pathOf(caret) === path,
    );
    const isAtEnd = cm.isInsideTextSymbol() && !cm.isInSelection() && scriptContent.endsWords(cm);
    return isAtEnd && !isInBraces ? stepOutMover.move(cm) : cm;
  }

  /** The place in a new text. */
  private goOnWithWords(cm: ContainerModel): ContainerModel {
    const text = symbolRegistry.getModelByName("\\text");
    const edit = text && insertRemoveOps.insertInput(text, cm);
    if (!edit) return cm;
    const { editorSelected: caret } = edit;
    this.open = [...this.open, { caret, until: "move" }, { caret, until: "}" }];
    return placeOf(cm, edit);
  }

  // Limits and blanks

  private isInLimit(caret: CursorRoute): boolean {
    const path = pathOf(caret);
    return this.open.some((part) => isOpenLimit(part) && pathOf(part.caret) === path);
  }

  /** What means nothing there: the sign of a limit in that, a blank before a term. */
  private skipSign(input: Input, cm: ContainerModel, caret: CursorRoute): EditResult | undefined {
    const isInLimit = this.isInLimit(caret) || scriptContent.isEmptyLimit(cm);
    if (isInLimit && scriptContent.isOwnSign(input, cm)) {
      const around = this.open.filter(({ caret: at }) => pathOf(at) !== pathOf(caret));
      this.open = [...around, { caret, until: "term" }];
      return toEdit(cm);
    }
    if (input !== " ") return undefined;
    if (isInLimit) this.blank = { caret, isKept: false };
    const part = this.open.at(-1);
    const isBeforeTerm = takesOneTerm(part) && part.caret === caret && !isBegun(caret);
    return isInLimit || isBeforeTerm ? toEdit(cm) : undefined;
  }

  /** Two in a row are meant as room, wherever they stand. */
  private insertBlank(
    cm: ContainerModel,
    caret: CursorRoute,
    insertAt: InsertAt,
    last: TermTyping["blank"],
  ): EditResult | undefined {
    const { closed } = this;
    const isClosing = closed?.behind === caret;
    const isIdle =
      isClosing || scriptContent.needsNoBlankBehind(cm) || scriptContent.isBeforeGivenRelation(cm);
    if (!last && isIdle) {
      const isRoom = isClosing && !scriptContent.isDegree(cm.withCaret(closed.inside));
      this.blank = { caret, isKept: false, isRoom };
      if (isClosing) this.closed = { ...closed, goesOn: false };
      return toEdit(cm);
    }
    const edit = insertAt(cm);
    if (!edit || last?.isKept || scriptContent.isBehindBlank(cm)) return edit;
    if (last) return insertAt(cm.withCaret(edit.editorSelected, edit.editorModel));
    this.blank = { caret: edit.editorSelected, isKept: true };
    return edit;
  }

  /** Before words and units, the blank that has ended a script is room as well: "10^3 \\text{kN}". */
  keepBlankBefore(input: Input, cm: ContainerModel): ContainerModel {
    const { blank, unit } = this;
    if (unit && unit === cm.cursorSelected && scriptContent.isLetter(input)) {
      const edit = insertRemoveOps.insertInput(" ", cm.withCaret(moveBy(unit, -1)));
      return edit ? this.goOnIn(cm, { ...edit, editorSelected: moveBy(unit, 1) }) : cm;
    }
    const isRoom = blank?.isRoom && blank.caret === cm.cursorSelected;
    const edit =
      isRoom && scriptContent.needsRoomBefore(input, cm)
        ? insertRemoveOps.insertInput(" ", cm)
        : undefined;
    if (!edit) return cm;
    this.closed = undefined;
    this.blank = { caret: edit.editorSelected, isKept: true };
    return placeOf(cm, edit);
  }

  /** Enter ends a limit, which may have ended at its brace. What is open in braces, or was left before,
   * gets another line. */
  endLimit(cm: ContainerModel): EditResult | undefined {
    const { cursorSelected: caret } = cm;
    if (!caret || cm.isInSelection()) return undefined;
    if (this.closed?.behind === caret && isOpenLimit(this.closed.open.at(-1))) return toEdit(cm);
    this.keepOpen(caret);
    const part = this.open.at(-1);
    const isInLimit = isOpenLimit(part) && pathOf(part.caret) === pathOf(caret);
    return isInLimit ? stepOut(toEdit(cm)) : undefined;
  }

  /** With both limits typed, Tab goes on behind the operator. */
  hasTypedLimits = (cm: ContainerModel): boolean =>
    cm.cursorSelected !== undefined &&
    this.isInLimit(cm.cursorSelected) &&
    scriptContent.hasBothLimits(cm);

  // Places

  private findPlace(
    input: Input,
    cm: ContainerModel,
    caret: CursorRoute,
    isBehindBlank: boolean,
  ): ContainerModel {
    const { closed } = this;
    this.closed = undefined;
    const inScript = closed?.behind === caret ? this.goBack(closed, input, cm) : undefined;
    if (inScript) return inScript;
    const part = this.open.at(-1);
    if (takesOneTerm(part) && isBegun(caret)) {
      if (takesNext(findScript(cm), scriptContent.toNext(input), true)) return cm;
      const { editorSelected } = this.leave(toEdit(cm), cm);
      this.closed = undefined;
      return cm.withCaret(editorSelected);
    }
    const isGiven = part?.until === "relation";
    const isBehindLimit =
      isOpenLimit(part) &&
      pathOf(part.caret) === pathOf(caret) &&
      scriptContent.leavesLimit(input, cm, isBehindBlank, isGiven);
    if (!isBehindLimit) return cm;
    this.open = this.open.slice(0, -1);
    return stepOutMover.move(cm);
  }

  /** The place in the script when a number goes on there, or a script like it belongs to it. */
  private goBack(closed: Closed, input: Input, cm: ContainerModel): ContainerModel | undefined {
    const { goesOn, inside, open, point = "" } = closed;
    if (!goesOn) return undefined;
    const place = cm.withCaret(inside);
    const next = point + scriptContent.toNext(input);
    const mayBePoint = /^(?:\.|\{,?)$/.test(next) && scriptContent.endsWithDigits(place, 1);
    if (mayBePoint) this.closed = { ...closed, point: next };
    if (!takesNext(findScript(place), next)) return undefined;
    const back = point ? termEdits.takePointIn(cm, inside, point) : place;
    if (!back?.cursorSelected) return undefined;
    this.open = open;
    this.goOnAt(back.cursorSelected);
    return back;
  }

  /**
   * Backspace right behind what was typed takes its last sign, and the next one comes in its place.
   * An empty script goes.
   */
  removeSign(cm: ContainerModel): EditResult | undefined {
    const { blank, closed } = this;
    const { cursorSelected: caret } = cm;
    if (!caret || cm.isInSelection()) return undefined;
    this.blank = undefined;
    // It can't be seen, but who has typed it takes it back first.
    if (blank?.caret === caret && !blank.isKept) return toEdit(cm);
    this.keepOpen(caret);
    if (this.open.at(-1)?.until === "words" && this.typedWords) {
      this.open = this.typedWords.open;
      return this.typedWords.edit;
    }
    if (isInScript(caret) && scriptContent.isEmpty(cm)) return this.removeScript(cm, caret);
    if (!closed || closed.behind !== caret || closed.point) return undefined;
    const place = cm.withCaret(closed.inside);
    const edit = scriptContent.endsWithSign(place) ? removeBefore(place) : undefined;
    if (!edit) return undefined;
    this.closed = undefined;
    this.open = closed.open;
    if (closed.goesOn && scriptContent.endsWithDigits(place, 2)) return this.leave(edit, cm);
    const { editorModel, editorSelected } = edit;
    this.goOnAt(editorSelected);
    const isInBracket = scriptContent.hasOpenBracket(cm.withCaret(editorSelected, editorModel));
    if (isInBracket && takesOneTerm(this.open.at(-1))) {
      this.open = [...this.open, { caret: editorSelected, until: ")" }];
    }
    return edit;
  }

  private removeScript(cm: ContainerModel, caret: CursorRoute): EditResult | undefined {
    const edit = termEdits.removeEmptyScript(cm, caret);
    if (!edit) return undefined;
    const path = pathOf(caret);
    this.open = this.open.filter((part) => !pathOf(part.caret).startsWith(path));
    if (takesOneTerm(this.open.at(-1))) this.goOnAt(edit.editorSelected);
    return edit;
  }

  /** Whether the caret is where Tab should lead, as in "\frac1", Tab. It stays there from then on. */
  hasLedOn = (cm: ContainerModel): boolean => {
    const { cursorSelected: caret } = cm;
    const part = this.open.at(-1);
    const isHere = caret && part?.caret === caret && part.until === "sign" && !isBegun(caret);
    return Boolean(isHere && cm.findPreviousElementNameOfComposite());
  };
}

/** Without the braces that end at the place, when they are a group. Undo brings them back. */
function removeGroup(edit: EditResult, place: ContainerModel, next?: Input): EditResult {
  const length = findBraceGroup(place, next);
  if (!length) return edit;
  const removed = termEdits.removeBraces(edit, place, length);
  return { ...removed, customData: { ...removed.customData, asTyped: edit } };
}

/** Directly in a cell that has room for others beside it. */
const isInMathGrid = (cm: ContainerModel): boolean =>
  cm.isAtTabularCell() && cm.quickRowColumnInsertionSupport() && !cm.isPlotCasesSelected();

const isBracket = ({ until }: Open): boolean => /^[)}]$/.test(until);
const isOpenLimit = (part: Open | undefined): part is Open =>
  part?.until === "term" || part?.until === "relation";
const takesOneTerm = (part: Open | undefined): part is Open =>
  part?.until === "sign" || part?.until === "number";
/** It counts only while the caret stands where typing has led. */
const isWaiting = (part: Open): boolean =>
  /^(?:move|words)$/.test(part.until) || takesOneTerm(part);

const findScript = (cm: ContainerModel) => scriptContent.findScript(cm, stepOutMover.move(cm));
const isBegun = (caret: CursorRoute): boolean => modelQueries.findLeafSelected(caret).charIndex > 0;
const isLimit = (caret: CursorRoute) => /^(from|to)$/.test(keyOf(caret));
