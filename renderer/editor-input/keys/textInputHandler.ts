/*
 * Turns typed text, text from an input method and chosen symbols into edits of the document model.
 * Typed text first passes the "$" rules and the shortcuts; what remains goes through
 * `insertInput`, which adds waiting styles and lets the term tracking decide about the place.
 * Chosen entries are either typed like text or inserted as blocks, characters or LaTeX templates.
 * Between calls the handler remembers the composed text, the place as typed before signs were
 * replaced, and the last "$" that led out of a formula. These memories belong to particular
 * `CursorRoute` objects and are compared by identity, so an equal route built anew doesn't match
 * them.
 */
import type { ContainerModel } from "../../editor-view/editor/ContainerModel.ts";
import type { HandledResults } from "../../editor-view/editor/handlers.ts";
import type { KeyHandledResult } from "../../editor-view/types.ts";
import { insertRemoveOps } from "../../model/edit/insertRemoveOps.ts";
import { typedFormat } from "../../model/edit/typedFormat.ts";
import { blockKinds } from "../../model/records/blockKinds.ts";
import { blockUtils } from "../../model/records/blockUtils.ts";
import { graphemeText } from "../../model/records/graphemeText.ts";
import { modelFactory } from "../../model/records/modelFactory.ts";
import { modelQueries } from "../../model/records/modelQueries.ts";
import { placeRules } from "../../model/records/placeRules.ts";
import type {
  Block,
  BlockStyle,
  CursorRoute,
  EditResult,
  LineModel,
} from "../../model/records/types.ts";
import { symbolRegistry } from "../../symbols/symbolRegistry.ts";
import type { SymbolInfo } from "../../symbols/types.ts";
import { blockPlaces } from "../clipboard/blockPlaces.ts";
import { imageUploadSlot } from "../images/imageUploadSlot.ts";
import { emptyFormula } from "../selection/emptyFormula.ts";
import type { BlockStyleCapture } from "./blockStyleCapture.ts";
import { placeOf } from "./caretSteps.ts";
import { environmentSteps } from "./environmentSteps.ts";
import { formulaEdges } from "./formulaEdges.ts";
import { takeOutOfFormula } from "./formulaToText.ts";
import { insertInfixFraction } from "./infixFraction.ts";
import { keyHandledResults } from "./keyHandledResults.ts";
import { findSignInWords } from "./latexInWords.ts";
import { placeLimits } from "./limitPlacement.ts";
import { mtTemplateController } from "./mtTemplateController.ts";
import { proofEnds } from "./proofEnds.ts";
import { scriptContent } from "./scriptContent.ts";
import { type Lead, TermTyping } from "./termTyping.ts";
import { typeDollarOverSelection } from "./typeDollarOverSelection.ts";
import { typedTextShortcuts, withDisplayStyle } from "./typedTextShortcuts.ts";

const { toKeyHandledResult } = keyHandledResults;

/** What was composed before was only begun, and is in the change or gone with it. */
const composedInfo = { undo: "taken-back" } as const;

export interface TextInputSettings {
  /** The caret stays in a typed script until it is moved out. */
  readonly isDisablePowerIndexOneChar?: boolean | undefined;
  /** Formulas inside text are written in display style. */
  readonly displayStyleForInlineMath?: boolean | undefined;
}

/** Puts typed text, composed text and chosen symbols into the document. */
export class TextInputHandler {
  /** The text that an input method has composed so far, which its next text replaces. */
  inputComposition: { readonly text: string } | null = null;
  /**
   * Read anew at each input, so a replaced object counts from the next one on. With the empty
   * default both options are off.
   */
  settings: TextInputSettings = {};
  /**
   * Handed in from outside, so a style set through the same object elsewhere is also found here.
   */
  private readonly blockStyleCapture: BlockStyleCapture;
  /**
   * Keeps state from one input to the next, and the tracking of environments is reached through
   * it. Symbols and typed text must therefore share this one instance.
   */
  private readonly terms = new TermTyping();
  /** Behind signs that became others, with the place behind them as they were typed. */
  private replaced: { readonly caret: CursorRoute; readonly typed: ContainerModel } | undefined;
  /** Carets behind typed signs that became others: undo leads there, and they stay then. */
  private readonly refused = new WeakSet<CursorRoute>();
  /** The "$" that has just led out of a formula. */
  private dollar: { readonly behind: CursorRoute; readonly inside: CursorRoute } | undefined;

  constructor(blockStyleCapture: BlockStyleCapture) {
    this.blockStyleCapture = blockStyleCapture;
  }

  /** What is typed next stays in the script or limit that the caret is in. */
  stayInScript(): void {
    this.terms.end();
  }

  /** Also what can't be seen, such as the "$" behind a formula. */
  removeTypedSign(cm: ContainerModel): EditResult | undefined {
    // Only the caret goes back inside; the model stays as it is, because the "$" that led out was
    // never written. If the caret has another route by now, the removal is left to the terms.
    return this.dollar && this.dollar.behind === cm.cursorSelected
      ? { editorModel: cm.model, editorSelected: this.dollar.inside }
      : this.terms.removeSign(cm);
  }

  /**
   * This and the arrow properties below keep their `this` when they are handed on as bare
   * functions.
   */
  endRow = (cm: ContainerModel): EditResult | undefined => this.terms.endRow(cm);
  isInGrid = (cm: ContainerModel): boolean => this.terms.environments.isInGrid(cm);
  endByEnter = (cm: ContainerModel) => this.terms.environments.endByEnter(cm);
  endLimit = (cm: ContainerModel) => this.terms.endLimit(cm);
  takesEnter = (caret: CursorRoute): boolean => this.terms.environments.takesEnter(caret);
  startLineWithin = (cm: ContainerModel) => this.terms.environments.startLineWithin(cm);
  /** The caret stays. */
  holdsTab = (cm: ContainerModel): boolean =>
    this.terms.hasLedOn(cm) || this.terms.environments.isIndenting(cm);
  hasTypedLimits = (cm: ContainerModel): boolean => this.terms.hasTypedLimits(cm);

  handleTextInput(typed: string, cm: ContainerModel): HandledResults {
    const text = sanitizeTextInput(typed);
    // Empty text still counts during a composition, where it replaces what was composed so far.
    if (!text && !this.inputComposition) return keyHandledResults.emptyResult();
    if (cm.isBlockSelected()) return this.writeBehindBlock(text, cm);
    // A "$" is offered in turn to the terms, to leaving a formula, to display formulas and to the
    // selection; the first result wins. If none takes it, it goes on as ordinary text and may
    // still be a shortcut. While composing, these steps are skipped.
    const isDollar = text === "$" && !this.inputComposition;
    const words = isDollar ? this.terms.takeDollar(cm) : undefined;
    if (words) return toKeyHandledResult(words, { clearHiddenIputText: true });
    const left = isDollar
      ? (this.leaveFormula(cm) ?? this.typeDisplay(cm) ?? typeDollarOverSelection(cm))
      : undefined;
    if (left) return left;
    const shortcut = this.insertShortcut(text, cm);
    if (shortcut) {
      // The composition has to be stopped before the shortcut's edit is applied, hence the order
      // in the array.
      return this.inputComposition ? [keyHandledResults.stopComposition(), shortcut] : shortcut;
    }
    if (this.inputComposition) return this.handleCompositionTextInput(text, cm);
    const place = this.findTypedPlace(text, cm);
    // Where primes can stand, one double quote is written as two single ones, so x" becomes x''.
    const input = text === '"' && scriptContent.takesPrimes(place) ? "''" : text;
    const result = toKeyHandledResult(this.insertInput(input, place), {
      clearHiddenIputText: true,
    });
    // A `place` other than `cm` means that the edit was built on the model with the signs as they
    // were typed. The replacement made before isn't part of it, so the result's own change info is
    // overridden.
    const changeInfo = place === cm ? result.changeInfo : composedInfo;
    return { ...result, changeInfo, isOneLineChanged: true };
  }

  /** Where the signs before the caret have become others too early, the place behind them as typed. */
  private findTypedPlace(text: string, cm: ContainerModel): ContainerModel {
    // Testing `typed` matters: with nothing remembered, `caret` is undefined and would equal a
    // missing selection.
    const { caret, typed } = this.replaced ?? {};
    const isHere = typed && caret === cm.cursorSelected;
    return isHere && scriptContent.keepsSignsBefore(text, typed) ? typed : cm;
  }

  /** "Let $x^2$ be", as LaTeX has it. Elsewhere in the formula "$" is the sign. */
  private leaveFormula(cm: ContainerModel): KeyHandledResult | undefined {
    const words = takeOutOfFormula(cm);
    if (words) return toKeyHandledResult(words, { clearHiddenIputText: true });
    const place = formulaEdges.findPlaceBehind(this.terms.leaveWords(cm), true);
    // In an empty formula nothing is done here, so `handleTextInput` goes on to `typeDisplay`,
    // where a second "$" can make a display formula of it.
    if (!place || !cm.cursorSelected || isInEmptyFormula(cm)) return undefined;
    this.terms.end();
    // Both routes are kept because `removeTypedSign` recognises the place behind and leads back to
    // the one inside.
    this.dollar = { behind: place, inside: cm.cursorSelected };
    return keyHandledResults.cursorPosition(place, false);
  }

  /** "$$" begins a formula on a line of its own, and ends it. */
  private typeDisplay(cm: ContainerModel): KeyHandledResult | undefined {
    const command = "\\math-container";
    const place = formulaEdges.findPlaceOfDisplay(cm);
    if (!place) return undefined;
    // Outside a block of its own a new display formula is begun; inside one, the code goes on
    // below and ends it.
    if (!blockKinds.isSingleBlock(cm.getStyleCascadeContext().at(-1))) {
      const info = symbolRegistry.getByName(command);
      if (!info || !placeRules.mayStand(command, placeRules.placeKind(place))) return undefined;
      const result = this.insertSymbol(info, this.terms.environments.findPlaceOfBlock(place));
      const caret = result.editorChangeInfo?.selected;
      if (caret) this.terms.environments.startLine(caret, true);
      // The plain "$$" is written at the same place as a second version of the edit and travels
      // along in the change info. It uses the model helper directly, so the typing state of this
      // handler isn't touched by a version that isn't shown.
      const typed = insertRemoveOps.insertInput("$$", place);
      const asTyped = typed && {
        mainModel: typed.editorModel,
        mainSelected: typed.editorSelected,
      };
      return { ...result, changeInfo: { undo: "taken-back", asTyped } };
    }
    const edit = this.terms.endEnvironment(place, true);
    return toKeyHandledResult(edit, { clearHiddenIputText: true });
  }

  /** A picture or a drawing is selected when it has come in, and its user writes on. */
  private writeBehindBlock(text: string, cm: ContainerModel): KeyHandledResult {
    // During a composition no place is looked for and the text is dropped with an empty result.
    const place = this.inputComposition ? undefined : blockPlaces.behindBlock(cm);
    if (!place) return keyHandledResults.emptyResult();
    const result =
      this.insertShortcut(text, place) ??
      toKeyHandledResult(this.insertInput(text, place), { clearHiddenIputText: true });
    return { ...result, isOneLineChanged: false };
  }

  private insertShortcut(text: string, cm: ContainerModel): KeyHandledResult | undefined {
    // A composition hands over its whole text each time, so only its end can be the newly typed
    // sign: of "ab/" just "/" is looked up.
    const typed = this.inputComposition ? text.slice(-1) : text;
    const displayStyle = Boolean(this.settings.displayStyleForInlineMath);
    const block = typedTextShortcuts.handleText(typed, cm, displayStyle);
    if (!block) return undefined;
    // The "script" lead lets the caret leave the script after one sign. With
    // `isDisablePowerIndexOneChar` set no lead is given, and the caret stays.
    const isScript = blockUtils.isPowerIndex(block) && !this.settings.isDisablePowerIndexOneChar;
    const lead = isScript ? ({ kind: "script" } as const) : undefined;
    const edit = this.insertInput(block, cm, undefined, lead);
    // For a lone "$" the plain sign goes along as `asTyped`. It is added after `insertInput` has
    // returned, so `keepTyped` doesn't run for it. With a selection or a composition the edit
    // stands alone.
    const isSign = typed === "$" && !this.inputComposition && !cm.isInSelection();
    const asTyped = isSign ? insertRemoveOps.insertInput(typed, cm) : undefined;
    return toKeyHandledResult(
      edit && asTyped ? { ...edit, customData: { ...edit.customData, asTyped } } : edit,
      { clearHiddenIputText: true },
    );
  }

  /** The one way in for texts and blocks. */
  insertInput(
    input: string | Block,
    cm: ContainerModel,
    info?: SymbolInfo,
    lead?: Lead,
  ): EditResult | undefined {
    if (typeof input === "string" && cm.isBlockSelected()) return undefined;
    // A sign found within the words starts the insertion over, with its own place, before any
    // state below is changed.
    const written = typeof input === "string" ? findSignInWords(input, cm) : undefined;
    if (written) return this.insertInput(written.sign, written.place, info, lead);
    const { cursorSelected: caret } = cm;
    const typed = typeof input === "string" ? input : input.text;
    // What was remembered serves one input only: `findTypedPlace` has read it by now, and
    // `keepTyped` sets it again at the end if this edit replaces signs too.
    this.replaced = undefined;
    const isRefused = caret !== undefined && this.refused.has(caret);
    // The terms may choose another place than `cm`, so style and final place are worked out for
    // the place that they pass in. A block counts as a line that is begun there, a string as none.
    const insertAt = (place: ContainerModel) => {
      const isStyled = this.blockStyleCapture.holdsFor(typed, place.cursorSelected);
      const styled = isStyled ? this.withPendingStyle(input, place) : input;
      const begun = typeof styled === "string" ? [] : [modelFactory.createLineFromBlock(styled)];
      return insertRemoveOps.insertInput(styled, this.findPlace(place, begun), info);
    };
    const apart = this.terms.keepBlankBefore(this.withPendingStyle(input, cm), cm);
    // Behind signs whose replacement was undone, shortcuts are switched off, or the same
    // replacement would happen again at once.
    const place = isRefused ? apart.withoutShortcuts() : apart;
    const edit = this.terms.insert(input, place, insertAt, lead);
    // The waiting style has to move to the new caret first; `goOnInItem` may then set another one
    // for that same caret.
    this.blockStyleCapture.goOnAt(edit?.editorSelected);
    if (edit?.customData?.isReplaced) this.goOnInItem(edit, cm);
    if (edit?.customData?.asTyped) this.keepTyped(edit, edit.customData.asTyped, cm);
    return edit;
  }

  /** The signs that have made an item of the line are gone, as if they had been removed. */
  private goOnInItem({ editorModel, editorSelected: caret }: EditResult, cm: ContainerModel): void {
    const line = modelQueries.getSelectedLineFromRoot(editorModel, caret);
    // Applies in text only, and only if the line at the new caret is empty. A line that isn't
    // found also ends here, as its length is undefined and not 0.
    if (!cm.isTextModeSelected() || line?.blocks.length !== 0) return;
    const style = typedFormat.afterRemoval(cm.model, editorModel, caret);
    this.blockStyleCapture.waitAt(caret, style);
  }

  private findPlace = (cm: ContainerModel, begun: readonly LineModel[]): ContainerModel =>
    proofEnds.findPlace(cm, begun, this.terms.environments.isInProof(cm));

  private keepTyped(
    { editorSelected: caret }: EditResult,
    { editorModel, editorSelected }: EditResult,
    cm: ContainerModel,
  ): void {
    // Two different carets are kept. The one behind the plain signs goes into `refused`, which
    // `insertInput` asks; the one behind their replacement goes into `replaced`, which
    // `findTypedPlace` asks. The weak set lets go of routes that nothing else holds.
    this.refused.add(editorSelected);
    this.replaced = { caret, typed: cm.withCaret(editorSelected, editorModel) };
  }

  /** What waits at the caret for whatever is put in there. */
  findPendingStyle(cm: ContainerModel): BlockStyle | undefined {
    const { cursorSelected: caret } = cm;
    const isInText = caret && !cm.isInSelection() && cm.isTextModeSelected();
    // The style that an empty line gives is the base, and what was chosen at the caret overrides
    // it property by property. With a selection or in a formula only the chosen style counts.
    const given = isInText ? typedFormat.inEmptyLine(cm.model, caret) : undefined;
    const chosen = this.blockStyleCapture.getStyleObj(caret);
    return given ? { ...given, ...chosen } : chosen;
  }

  private withPendingStyle(input: string | Block, cm: ContainerModel): string | Block {
    const style = this.findPendingStyle(cm);
    if (!style) return input;
    if (typeof input === "string") return modelFactory.createTextBlock(input, { style });
    // In text, blocks that are part of the text take the style; in a formula, those without a
    // style of their own. The block's own properties win: with red and bold waiting, a blue block
    // becomes blue and bold.
    const isStyled = cm.isTextModeSelected() ? blockKinds.isPartOfText(input) : !input.style;
    return isStyled ? { ...input, style: { ...style, ...input.style } } : input;
  }

  // Composition

  startComposition(): void {
    // The empty text means that a composition has begun without content, unlike null, which means
    // that there is none.
    this.inputComposition = { text: "" };
  }

  private handleCompositionTextInput(text: string, cm: ContainerModel): HandledResults {
    const previous = this.inputComposition?.text ?? "";
    if (text === previous) return keyHandledResults.emptyResult();
    // The first text is inserted like typed text. Later ones replace the previous text in the
    // model, which `insertInput` would leave standing.
    const edit = previous ? replaceComposedText(text, previous, cm) : this.insertInput(text, cm);
    this.inputComposition = { text };
    // `insertInput` has already done this for the first text; a replacement goes past it and needs
    // it here.
    if (previous && edit?.customData?.asTyped) this.keepTyped(edit, edit.customData.asTyped, cm);
    const result = toKeyHandledResult(edit, { clearHiddenIputText: false });
    // Spreading an empty `previous` adds nothing, so the first text keeps its own change info and
    // later ones are marked as taking the earlier state back.
    const composed = {
      ...result,
      changeInfo: { ...result.changeInfo, ...(previous && composedInfo) },
      isOneLineChanged: true,
    };
    return edit?.customData?.stopComposition
      ? [keyHandledResults.stopComposition(), composed]
      : composed;
  }

  /** The last update normally was the final text; what differs from it is typed anew. */
  composeEnd(finalText: string, cm: ContainerModel): HandledResults {
    const composition = this.inputComposition;
    // Cleared before anything else, so that `handleTextInput` below treats the final text as
    // ordinary typing.
    this.inputComposition = null;
    // If the final text equals the last update, the document already holds it and nothing is
    // returned. If "ni" was composed and "你" is final, the two signs are replaced by the one.
    if (!composition || composition.text === sanitizeTextInput(finalText)) return undefined;
    if (!composition.text) return this.handleTextInput(finalText, cm);
    return {
      ...toKeyHandledResult(
        replaceComposedText(sanitizeTextInput(finalText), composition.text, cm),
        { clearHiddenIputText: true },
      ),
      changeInfo: composedInfo,
      isOneLineChanged: true,
    };
  }

  // Symbols

  handleBySymbolInfo(info: SymbolInfo, cm: ContainerModel): HandledResults {
    // Entries of other types go the way of typed text, with shortcuts and "$" rules, unless
    // `forceCreateModel` asks for a block.
    const isTyped = !info.forceCreateModel && !insertedTypes.has(info.type);
    const result = this.terms.choose(() =>
      isTyped ? this.handleTextInput(info.symbol ?? "", cm) : this.insertSymbolInfo(info, cm),
    );
    // A blank that ended the command is reported to the terms at the new caret. A result that is
    // an array has no `editorChangeInfo` and is passed over.
    if (info.endedBy?.startsWith(" ") && result && "editorChangeInfo" in result) {
      this.terms.typeBlank(result.editorChangeInfo?.selected);
    }
    return result;
  }

  private insertSymbolInfo(info: SymbolInfo, caret: ContainerModel): KeyHandledResult {
    // Signs that the entry replaces are removed first, so everything below works with the caret
    // and model after the removal.
    const cm = withoutTextBefore(caret, info.replaced);
    switch (info.type) {
      case "composite":
      case "single":
        return this.insertSymbol(info, cm);
      case "template":
        return toKeyHandledResult(this.insertTemplate(info, cm), { clearHiddenIputText: true });
      case "mathxx":
        return this.insertCharacter(info, cm, { mathType: info.mathxxType });
      // Reached only with `forceCreateModel`, since `handleBySymbolInfo` types the remaining types
      // as text.
      default:
        return this.insertCharacter(info, cm);
    }
  }

  private insertTemplate(info: SymbolInfo, cm: ContainerModel): EditResult | undefined {
    const { environments } = this.terms;
    const { label, step } = info;
    const [latex = ""] = info.names;
    // A label leaves the caret at the start of what it names.
    const isAtStart = cm.cursorSelected && environments.startsAt(cm.cursorSelected);
    // Read as: with a label, `isAtStart` decides; without one, any step or a leading "\begin"
    // does. `isAtStart` is asked before `insertLatex`, which may change what the environments
    // remember.
    const leadsOn = label ? isAtStart : step || latex.startsWith("\\begin");
    const edit = this.insertLatex(info, cm);
    // The lookahead demands the end of the command name: "\centering" matches, "\centerings"
    // doesn't.
    if (edit && /\\(?:centering|raggedleft)(?![a-zA-Z])/.test(latex)) {
      environments.keepAlignment(cm, placeOf(cm, edit));
    }
    const caret = edit?.editorSelected;
    // Behind a blank, that of the command is none.
    const isDoubled = edit && scriptContent.isBehindBlank(placeOf(cm, edit));
    const isStart = caret && modelQueries.findLeafSelected(caret).charIndex === 0;
    if (caret && (isStart || isDoubled)) {
      if (info.endedBy === " ") environments.startLine(caret);
      // In an empty item Enter leaves the list.
      const takesEnter = !/^(?:end(?!-display)|item)/.test(step ?? "");
      // False for the steps "end", "end-list", "end-lines", "end-proof" and "item"; true for
      // "end-display", for the others and without a step.
      if (leadsOn) environments.startLineWithin(placeOf(cm, edit), takesEnter);
    }
    return edit;
  }

  /**
   * Steps that act on the surroundings come first, then labels, tags and alignment. What is left
   * is content to insert. An undefined result means that there was nothing to do at this place.
   */
  private insertLatex(info: SymbolInfo, caret: ContainerModel): EditResult | undefined {
    // A heading ends the theorem that it is typed in.
    const isHeading = info.insertedLines?.[0]?.style?.listType === "section";
    const ended =
      isHeading && caret.isInsideTheorem() ? this.terms.endEnvironment(caret) : undefined;
    // If a theorem was ended, the rest must work with the model and caret behind it, not with
    // those handed in.
    const cm = ended ? placeOf(caret, ended) : caret;
    switch (info.step) {
      case "row":
        return this.terms.endRow(cm, true);
      case "no-number":
        return environmentSteps.removeNumber(cm);
      case "rule":
      case "booktab-rule":
        return environmentSteps.addRule(cm, info.step === "booktab-rule");
      case "end":
        return this.terms.endEnvironment(cm);
      case "end-display":
        return this.terms.endEnvironment(cm, true);
      case "end-list":
        return this.terms.environments.endList(cm);
      case "end-lines":
        return environmentSteps.endLines(cm);
      case "end-proof":
        return proofEnds.end(cm) ?? environmentSteps.endLines(cm);
      case "below": {
        // The environment is ended first, then the same entry is inserted behind it. Clearing the
        // step keeps the second call from coming here again.
        const edit = this.terms.endEnvironment(cm);
        return edit && this.insertLatex({ ...info, step: undefined }, placeOf(cm, edit));
      }
      case "limits":
      case "nolimits":
        return placeLimits(cm, info.step === "limits");
      case "item": {
        // An item with lines of its own needs two edits: the item is begun, then its mark is
        // inserted at the new caret, again without the step.
        const mark = info.insertedLines && { ...info, step: undefined };
        const edit = this.terms.environments.beginItem(cm, Boolean(mark));
        return edit && mark ? this.insertLatex(mark, placeOf(cm, edit)) : edit;
      }
    }
    if (info.label) return environmentSteps.nameTarget(info.label, cm);
    const blocks = info.insertedLines?.flatMap((line) => line.blocks) ?? [];
    const [first] = blocks;
    if (info.step === "above" && first) return environmentSteps.replaceAbove(first, cm);
    if (info.step?.startsWith("infix") && blockKinds.isComposite(first))
      return insertInfixFraction(first, cm, info.step === "infix-group");
    // Tag and alignment count only if the entry has no blocks; otherwise its lines are inserted as
    // content.
    const tag = blocks.length === 0 && info.insertedLines?.[0]?.tagInfo;
    if (tag) return environmentSteps.setTag(tag, cm);
    const align = blocks.length === 0 && info.insertedLines?.[0]?.style?.align;
    if (align) return environmentSteps.alignLine(align, cm);
    // At most one line and no blocks means that there is nothing to write. The unchanged model is
    // returned as an edit, so the command still counts as handled. An entry without
    // `insertedLines` goes on to the insertion.
    const isNothing = info.insertedLines && info.insertedLines.length < 2 && blocks.length === 0;
    if (isNothing && cm.cursorSelected) {
      return { editorModel: cm.model, editorSelected: cm.cursorSelected };
    }
    const [latex = ""] = info.names;
    // Both splits give one piece more than there are matches, so the difference is the number of
    // environments left open. "\begin{a}\begin{b}" gives 3 - 1 = 2 and is nested; with "\end{b}"
    // behind it, 3 - 2 = 1 and it isn't.
    const openCount = latex.split("\\begin").length - latex.split("\\end").length;
    const lead = latex.startsWith("\\begin")
      ? ({ kind: "environment", isNested: openCount > 1 } as const)
      : undefined;
    const hasLines = lead || /^\\(?:proof|itemize|enumerate)(?![a-zA-Z])/.test(latex);
    // Lists, proofs, environments and blocks that fill a line get a place for blocks, but only in
    // text. In a formula they are inserted at the caret like other content.
    const isBlock = (hasLines || blockKinds.isSingeLineBlock(first)) && cm.isTextModeSelected();
    const edit = this.terms.insert(
      blocks,
      isBlock
        ? this.terms.environments.findPlaceOfBlock(cm)
        : this.terms.keepBlankBefore(blocks, cm),
      (place) =>
        mtTemplateController.handle(
          info,
          this.findPlace(place, info.insertedLines ?? []).withChosenStyle(
            this.findPendingStyle(place),
          ),
        ),
      lead,
    );
    // Needs the caret after the insertion, so it can't be done within the callback.
    if (edit && lead) this.terms.environments.beginLines(placeOf(cm, edit));
    // A command that ends in empty braces, such as "\textbf{}" or "\textbf{ }", leaves a group
    // that is still to be filled.
    if (edit && /\{\s*\}$/.test(latex)) this.terms.endEmptyGroup(edit.editorSelected);
    const last = cm.isTextModeSelected() ? blocks.at(-1) : undefined;
    // Concerns plain text blocks that a command has styled, in text only. What is typed behind
    // them would otherwise go on in that style.
    if (edit && last && !last.type && last.style && info.names[0]?.startsWith("\\")) {
      // The style ends with the brace of its command.
      const style = withoutStyle(last, cm, this.findPendingStyle(cm));
      this.blockStyleCapture.waitAt(edit.editorSelected, style);
    }
    const { theoremInfo } = info;
    // Theorem definitions belong to the whole document, so they are set on the model and not on
    // the inserted blocks.
    return edit && theoremInfo
      ? { ...edit, editorModel: { ...edit.editorModel, theoremInfo } }
      : edit;
  }

  private insertSymbol(info: SymbolInfo, cm: ContainerModel): KeyHandledResult {
    const [command = ""] = info.names;
    const isImage = command === "\\image-container" || command === "\\inline-image";
    // Without an image address or a way to upload, no block is made; the result asks for the image
    // library instead.
    if (isImage && !info.imageUrl && !imageUploadSlot.requestFileUpload) {
      return keyHandledResults.requestImageLibrary(command === "\\inline-image");
    }
    // A proof has one sign, and who types another ends it.
    const ended = command === "\\qed" && cm.isTextModeSelected() ? proofEnds.end(cm) : undefined;
    if (ended) return toKeyHandledResult(ended, { clearHiddenIputText: true });
    const place = blockPlaces.find(cm, command);
    if (!place) return { message: "This can't be inserted here." };
    // `blockPlaces.find` returning another place than `cm` means that the block goes elsewhere,
    // and the user gets a message. A selected block is the exception.
    const isMoved = place !== cm && !cm.isBlockSelected();
    const isInsideMathDisplayMode = place.isSelectedInDisplayMathContainer();
    const model = symbolRegistry.getModelByInfo({
      ...info,
      isInsideMathDisplayMode,
      restrictedView: cm.target.isRestrictedView,
      document: cm.model,
    });
    if (!model) return keyHandledResults.emptyResult();
    const isDisplayed = command === "\\inline-math" && this.settings.displayStyleForInlineMath;
    // A reference stands for what was written in its place, such as "(1)".
    const replacesSelection = info.tagId !== undefined && !place.isTabularCellsSelected();
    // Decides whether the block is put in with the selection or behind it. It takes the selection
    // as a reference outside table cells, anywhere in a formula, or if it has an editor inside and
    // isn't marked `noInnerInsert`. Otherwise the selected text stays.
    const takesSelection =
      replacesSelection ||
      !place.isTextModeSelected() ||
      (blockUtils.isCompositeBlockWithNestedEditor(model) &&
        !symbolRegistry.getMetaDataByName(model.text)?.noInnerInsert);
    const edit = this.insertInput(
      isDisplayed ? withDisplayStyle(model) : model,
      takesSelection ? place : blockPlaces.behindSelection(place),
      info,
      place.isTextModeSelected() ? undefined : { kind: "argument", next: info.endedBy },
    );
    return {
      ...toKeyHandledResult(edit, { clearHiddenIputText: false }),
      isOneLineChanged: !isMoved && !modelQueries.isTheoremLatexName(command),
      ...(isMoved && { message: blockPlaces.movedMessage }),
    };
  }

  private insertCharacter(
    { symbol = "" }: SymbolInfo,
    cm: ContainerModel,
    style?: BlockStyle,
  ): KeyHandledResult {
    // A block and not a string, so `insertInput` neither looks for signs in words nor returns
    // early when a block is selected.
    const block = modelFactory.createTextBlock(symbol, style && { style });
    return toKeyHandledResult(this.insertInput(block, cm), { clearHiddenIputText: false });
  }
}

const isInEmptyFormula = ({ cursorSelected, model }: ContainerModel) =>
  cursorSelected !== undefined && emptyFormula.find(model, cursorSelected) !== undefined;

/** Other entries only stand for the text that they show. */
const insertedTypes = new Set<SymbolInfo["type"]>(["composite", "single", "template", "mathxx"]);

/** The block's style undone, as far as it isn't that of the words before or chosen. */
function withoutStyle(
  { style }: Block,
  cm: ContainerModel,
  chosen: BlockStyle | undefined,
): BlockStyle {
  const line = cm.getSelectedLine();
  // The sign before the caret gives the style, so with the caret at 5 it is the block at index 4.
  // At the start of the line the index stays 0.
  const index = Math.max(0, (cm.leafCursorSelected?.charIndex ?? 0) - 1);
  const before = { ...(line && modelQueries.blockFromIndex(line, index)?.block.style), ...chosen };
  const names = Object.keys(style ?? {}) as (keyof BlockStyle)[];
  // Each property of the block is listed, with undefined where neither the words before nor the
  // choice set it. Leaving it out would not undo it when the styles are merged.
  return Object.fromEntries(names.map((name) => [name, before[name]])) as BlockStyle;
}

function withoutTextBefore(cm: ContainerModel, count = 0): ContainerModel {
  // One removal for each turn, with the count going down; 2 means two removals in a row. If a
  // removal gives no model, the place reached so far is returned.
  const edit = count > 0 ? insertRemoveOps.removeCurrent(cm, true) : undefined;
  return edit && "editorModel" in edit
    ? withoutTextBefore(cm.withCaret(edit.editorSelected, edit.editorModel), count - 1)
    : cm;
}

function replaceComposedText(
  text: string,
  previous: string,
  cm: ContainerModel,
): EditResult | undefined {
  // Counted in graphemes, so a sign made of several code units is one. The caret must stand right
  // behind the composed text: at 5 with a previous length of 2, the replacement starts at 3. The
  // lower bound keeps the start from going below 0.
  const length = graphemeText.length(previous);
  const end = cm.leafCursorSelected?.charIndex ?? 0;
  return insertRemoveOps.replaceTextForComposition(text, Math.max(0, end - length), length, cm);
}

/** Line breaks inside become blanks. */
function sanitizeTextInput(text: string): string {
  // Breaks at both ends are dropped before the inner ones become blanks, or they would leave
  // blanks at the ends. A run of breaks gives a single blank, and text of breaks alone becomes
  // empty.
  return graphemeText
    .clean(text)
    .replace(/^[\r\n]+|[\r\n]+$/g, "")
    .replace(/[\r\n]+/g, " ");
}
