/*
 * Answers keys, typed text, symbols, pasted content and style commands with result objects,
 * leaving the detailed work to specialised handlers. A key passes a filter for read-only use, then
 * the handling of a selected block, then Left and Right with their way back, and last a switch
 * over the commands; the first step that answers ends the chain. The moves work out a start from
 * the selection, look for a target and wrap it as a cursor result. Text input and styles share one
 * style capture, which keeps the format for the next letter, so edits, headings and row ends must
 * keep it current. Many results carry an undo role, while the entries for undo and redo come in
 * through a separate call.
 */
import type { FullCursorInformation } from "../editor-view/caret/caretTypes.ts";
import { cursorPositionResolver } from "../editor-view/caret/cursorPositionResolver.ts";
import type { Side } from "../editor-view/caret/lineDirectionSides.ts";
import { editAreaDom } from "../editor-view/editAreaDom.ts";
import type { ContainerModel } from "../editor-view/editor/ContainerModel.ts";
import type { HandledResults, HistoryEntry } from "../editor-view/editor/handlers.ts";
import type { MathEditor } from "../editor-view/editor/MathEditor.tsx";
import type {
  ChangeInfo,
  CursorPosition,
  EditorChangeInfo,
  KeyHandledResult,
  KeyInfo,
} from "../editor-view/types.ts";
import { insertRemoveOps } from "../model/edit/insertRemoveOps.ts";
import { pasteAdapter } from "../model/edit/pasteAdapter.ts";
import { typedFormat } from "../model/edit/typedFormat.ts";
import { writtenEnd } from "../model/edit/writtenEnd.ts";
import type {
  Block,
  BlockStyle,
  CursorRoute,
  EditResult,
  LineModel,
  SelectionContext,
} from "../model/records/types.ts";
import { symbolRegistry } from "../symbols/symbolRegistry.ts";
import type { SymbolInfo } from "../symbols/types.ts";
import { leftMover, rightMover } from "./arrows/horizontalMovers.ts";
import { lineEdgeMover } from "./arrows/lineEdgeMover.ts";
import type { MoveTarget } from "./arrows/renderedTreeVisitor.ts";
import { selectionEnds } from "./arrows/selectionEnds.ts";
import { stepOutMover } from "./arrows/stepOutMover.ts";
import { downMover, upMover } from "./arrows/verticalMovers.ts";
import { wordBreakMover } from "./arrows/wordBreakMover.ts";
import { blockPlaces } from "./clipboard/blockPlaces.ts";
import { clipboardEdits } from "./clipboard/clipboardEdits.ts";
import { BackspaceDeleteController } from "./keys/backspaceDeleteController.ts";
import { BlockStyleCapture } from "./keys/blockStyleCapture.ts";
import { placeOf } from "./keys/caretSteps.ts";
import { handleKeyForControlledSelected, selectBlockBeside } from "./keys/controlledBlockKeys.ts";
import { CursorHistory } from "./keys/cursorHistory.ts";
import { diagramController } from "./keys/diagramController.ts";
import { diagramEscapeHandler } from "./keys/diagramEscapeHandler.ts";
import { elementSwitchController } from "./keys/elementSwitchController.ts";
import { formulaEdges } from "./keys/formulaEdges.ts";
import { HistoryHandler } from "./keys/historyHandler.ts";
import { type KeyCommand, type KeyPress, keyCommandMapper } from "./keys/keyCommandMapper.ts";
import { keyHandledResults } from "./keys/keyHandledResults.ts";
import {
  entersLineBlock,
  leaveCaption,
  leaveTextInCell,
  stayInText,
  stopAtLineBlock,
} from "./keys/lineBlockExit.ts";
import { lineDuplicator } from "./keys/lineDuplicator.ts";
import { lineStyleHandler } from "./keys/lineStyleHandler.ts";
import { longDivisionEnter } from "./keys/longDivisionEnter.ts";
import { SetStyleHandler } from "./keys/setStyleHandler.ts";
import { tabularController } from "./keys/tabularController.ts";
import { TextInputHandler, type TextInputSettings } from "./keys/textInputHandler.ts";
import { sameStyleSelectionExpander } from "./selection/sameStyleSelectionExpander.ts";
import { wordGap } from "./selection/wordGap.ts";

/**
 * An empty result is still an object: it stops a `??` chain and uses the key up, where undefined
 * lets the next handler or the browser have it.
 */
const { emptyResult, toKeyHandledResult } = keyHandledResults;

/** What an editor that may only be selected in still answers to. */
const selectOnlyCommands = new Set<KeyCommand>([
  "copy",
  "left",
  "right",
  "up",
  "down",
  "select-all",
  "first-line",
  "previous-break",
  "home",
  "end-line",
  "next-break",
  "end",
]);

/**
 * These commands share one follow-up in `handleMeasuredKey`: the gap is marked and the result gets
 * the undo role "removal". "cut" is not among them, because as a key it yields undefined and
 * `cutAction` marks the gap itself.
 */
const removals = new Set<KeyCommand>(["backspace", "word-backspace", "delete", "word-delete"]);

/**
 * Turns what the user does into results: keys, typed text, symbols, pasted content, styles. It
 * computes from the given snapshot and applies nothing; the editor's `handleResult` does. Nothing
 * as an answer to a key leaves that key to the browser, which types it or fires a clipboard event.
 */
export class EditorContainerController {
  /**
   * Created in the constructor and not here, since it needs the interval that is passed in.
   */
  readonly historyHandler: HistoryHandler;
  /**
   * Holds the places that Left and Right have come from, filed under the direction that leads back
   * to them.
   */
  readonly cursorHistory = new CursorHistory();
  /**
   * One instance for both typing and styling, so a style chosen in the toolbar reaches the next
   * typed letter. It must stay above the two fields below, because field initialisers run in order
   * and they take it as an argument.
   */
  readonly blockStyleCapture = new BlockStyleCapture();
  private readonly textInput = new TextInputHandler(this.blockStyleCapture);
  private readonly styles = new SetStyleHandler(this.blockStyleCapture);
  /**
   * It gets the controller while that is still being built: the move functions further down and
   * `historyHandler` are not assigned yet, so its constructor must not read them.
   */
  private readonly backspaceDeleteController = new BackspaceDeleteController(this);

  constructor(groupingIntervalMs?: number) {
    this.historyHandler = new HistoryHandler(groupingIntervalMs);
  }

  /**
   * The settings are replaced on the living handler, so a running composition and pending styles
   * are kept.
   */
  changeSettings(settings: TextInputSettings): void {
    this.textInput.settings = settings;
  }

  // Keys

  handleKey(
    event: KeyPress,
    cm: ContainerModel,
    command = keyCommandMapper.getCommandFrom(event, cm).action,
  ): HandledResults {
    // Each element is measured at most once per key.
    return editAreaDom.cacheGetElementRectWithin(() => this.handleMeasuredKey(event, cm, command));
  }

  /**
   * Runs within the measuring cache of `handleKey`. The handlers compute the answer first; only
   * then is the state for the next typed letter brought up to date.
   */
  private handleMeasuredKey(
    event: KeyPress,
    cm: ContainerModel,
    command: KeyCommand | null,
  ): HandledResults {
    if (!cm.cursorSelected) return emptyResult();
    // A null command, which is plain typing, is refused here as well: the letter "a" gets an empty
    // result, not undefined, so the browser doesn't type it. "copy" passes and ends as undefined
    // in the switch, so the browser still copies.
    if (cm.selectOnly() && !(command && selectOnlyCommands.has(command))) return emptyResult();

    // The order counts. A selected block may give an arrow or Delete its own meaning, and Left and
    // Right must look at their history before the general switch would simply move.
    const result =
      this.handleKeyForSelectedBlock(event, cm, command) ??
      this.handleLeftRight(event, cm, command) ??
      this.innerHandleKey(event, cm, command);
    // After any other key the next letter no longer belongs to a script typed before it.
    const hasResult = Array.isArray(result) || (result as KeyHandledResult | undefined)?.action;
    // A move that leads nowhere answers with `{ keyInfo }` and no action, so it doesn't count as
    // another key here. Backspace is left out, as correcting a letter is part of typing it.
    if (hasResult && command !== "backspace") {
      this.textInput.stayInScript();
    }
    if (!command || !removals.has(command)) return result;
    // The mark needs the model and the selection after the removal, so it is read from the result.
    // A result that changes nothing in the model has no such info, and `markRemoval` then does
    // nothing.
    if (result && "action" in result) this.markRemoval(cm, result.editorChangeInfo);
    return withUndo(result, "removal");
  }

  /** Who writes there next puts it in place of what went. */
  private markRemoval(
    cm: ContainerModel,
    { model, selected }: Partial<EditorChangeInfo> = {},
  ): void {
    // `cm` is still the state before the removal and `model` the one after it; `afterRemoval`
    // needs both to tell which format went. The gap is marked in formulas too, the waiting style
    // only in text.
    if (!model || !selected) return;
    wordGap.mark(cm, model, selected);
    if (!cm.isTextModeSelected()) return;
    const style = typedFormat.afterRemoval(cm.model, model, selected);
    this.blockStyleCapture.waitAt(selected, style);
  }

  /**
   * Gives undefined when no block or diagram claims the key, so the caller goes on with its usual
   * meaning.
   */
  private handleKeyForSelectedBlock(
    event: KeyPress,
    cm: ContainerModel,
    command: KeyCommand | null,
  ): HandledResults {
    // Undefined for every key but Escape, which makes the `escaped && ...` steps below give
    // undefined, so that `??` passes on to the next one.
    const escaped = event.key === "Escape" ? cm.cursorSelected : undefined;
    if (cm.isDiagramSelected) {
      const result =
        (escaped && diagramEscapeHandler.handleEscapeForDiagram(escaped)) ??
        (escaped && diagramEscapeHandler.leaveEntities(escaped)) ??
        this.handleKeyForDiagram(cm, command, event);
      if (result) return result;
    } else if (escaped) {
      const result = diagramEscapeHandler.leaveLabelText(cm.model, escaped);
      if (result) return result;
    }
    // Also reached when a selected diagram had no answer, so a block that is both still gets its
    // general keys.
    return cm.isCursorControlled ? handleKeyForControlledSelected(cm, command) : undefined;
  }

  /**
   * The callback calls the delete controller directly. `this.handleDelete` would lead back here
   * for as long as a diagram is selected. `event` is missing when the call comes from a deletion
   * or a cut and not from a key.
   */
  private handleKeyForDiagram(cm: ContainerModel, command: KeyCommand | null, event?: KeyPress) {
    return diagramController.handleKeyForDiagram(cm, command, event, () =>
      this.backspaceDeleteController.handleDelete(cm),
    );
  }

  /** Left and Right first go back on the way that the other of the two has come. The editor clears
   * that history whenever anything else moves the caret. */
  private handleLeftRight(
    event: KeyPress,
    cm: ContainerModel,
    command: KeyCommand | null,
  ): KeyHandledResult | undefined {
    if (command !== "left" && command !== "right") return undefined;
    // The caret's way is none for the end of a selection, nor the other way round.
    if (event.shiftKey !== cm.isInSelection()) this.cursorHistory.clear();
    // With a selection and no Shift the key goes to `move`, which only collapses the selection to
    // one end. No way is recorded for that, and the result lacks the flag below, so the editor is
    // free to clear the history.
    if (!event.shiftKey && selectionEnds.find(cm, command)) return undefined;
    // Without this flag the editor would clear the history after this very move, and the way back
    // would be lost at once.
    const changeInfo = { surpressClearCursorHistory: true };
    // A remembered place wins over a newly computed one, so the caret returns exactly where it
    // was, even where the mover would find another place.
    const remembered = this.cursorHistory.handle(command);
    if (remembered) {
      const keyInfo = { selection: event.shiftKey, clearHiddenIputText: true };
      const result = this.handledResultFromCursorPos(remembered, command, keyInfo);
      return { ...result, changeInfo };
    }
    // The cast holds because for "left" and "right" the switch returns what `moveLeft` or
    // `moveRight` gives, and that is an object in each case. Reading `action` below relies on it.
    const result = this.innerHandleKey(event, cm, command) as KeyHandledResult;
    // A key that moved nothing must not be recorded. `cm` is the state before the move, so Right
    // from A to B stores A under "left", which is the name a following Left asks for.
    if (result.action && cm.cursorPos) {
      const start = cursorPositionResolver.fullPosToDomPos(cm.cursorPos);
      this.cursorHistory.push(start, command === "left" ? "right" : "left");
    }
    return { ...result, changeInfo };
  }

  /**
   * Besides the key path, `leaveInCell` calls this with a container whose caret stands elsewhere,
   * so the cases must work from the given `cm` and not from any remembered caret.
   */
  innerHandleKey(event: KeyPress, cm: ContainerModel, command: KeyCommand | null): HandledResults {
    const { shiftKey: shift, ctrlKey, repeat: isRepeated } = event;
    // `selection` is no more than the state of Shift. The moves read it as extending the
    // selection, `handleTab` hands it to the code section as Shift+Tab.
    const keyInfo = { selection: shift, clearHiddenIputText: true, ctrlKey, isRepeated };
    switch (command) {
      case null:
      case "copy":
      case "cut":
      case "paste":
        return undefined;
      // A key that is taken without effect, unless it would move between cells or step out from
      // behind the text of the cell.
      case "none":
        return this.leaveInCell(event, cm) ?? emptyResult();

      case "left":
        return this.moveLeft(cm, keyInfo);
      case "right":
        return this.moveRight(cm, keyInfo);
      case "up":
        return this.moveUp(cm, keyInfo);
      case "down":
        return this.moveDown(cm, keyInfo);
      case "previous-break":
        return this.moveToPreviousBreak(cm, shift, keyInfo);
      case "next-break":
        return this.moveToNextBreak(cm, shift, keyInfo);
      case "home":
        return lineEdgeMover.moveHome(cm, shift);
      case "first-line":
        return lineEdgeMover.moveFirstLine(cm, shift);
      case "end-line":
        return lineEdgeMover.moveEndLine(cm, shift);
      case "end":
        return lineEdgeMover.moveEndEditor(cm, shift);
      case "select-all":
        // From the narrowest scope to the widest: the text of a label, then a code section, then
        // the whole content.
        return (
          diagramController.selectLabelText(cm) ??
          keyHandledResults.selectCode(cm) ??
          this.selectAll(cm)
        );
      case "step-out":
      case "next-element":
        // While the text input holds Tab, the caret is set where it already is. The key is thereby
        // used up and neither steps out nor jumps to another element.
        if (cm.cursorSelected && this.textInput.holdsTab(cm)) {
          return keyHandledResults.cursorPosition(cm.cursorSelected, false);
        }
        // Behind typed limits "next-element" acts like "step-out". Both ask the cell first, so
        // that Tab in a formula within a table can reach the next cell.
        return command === "step-out" || this.textInput.hasTypedLimits(cm)
          ? (this.leaveInCell(event, cm) ?? handleStepOut(cm))
          : elementSwitchController.next(cm);
      case "previous-element":
        return elementSwitchController.previous(cm);
      case "next-cell":
        return tabularController.handleNextCell(cm);
      case "previous-cell":
        return tabularController.handlePreviousCell(cm);

      case "enter":
        return cm.cursorSelected && this.textInput.takesEnter(cm.cursorSelected)
          ? keyHandledResults.cursorPosition(cm.cursorSelected, false)
          : this.handleEnter(cm, keyInfo);
      case "enter-clear":
        // Skips all the special cases of `handleEnter`, such as list items, scripts and one-line
        // editors, and breaks the line directly with the flag set.
        return toKeyHandledResult(insertRemoveOps.insertNewLine(cm, true), keyInfo);
      case "tab":
        // Three meanings in order: Tab held by the text input, a move between cells, then a tab or
        // an indent.
        return cm.cursorSelected && this.textInput.holdsTab(cm)
          ? keyHandledResults.cursorPosition(cm.cursorSelected, false)
          : (this.leaveInCell(event, cm) ?? this.handleTab(cm, keyInfo));
      case "duplicate-line":
        return toKeyHandledResult(lineDuplicator.handle(cm), {});
      case "backspace": {
        // The text input may first take back a sign it has typed itself. Only when it has none
        // does the ordinary deletion run.
        const edit = this.textInput.removeTypedSign(cm);
        const result = edit
          ? toKeyHandledResult(edit, keyInfo)
          : this.backspaceDeleteController.handleBackspace(cm, keyInfo);
        // Who corrects a letter is still typing.
        if (result && "editorChangeInfo" in result) {
          this.blockStyleCapture.goOnAt(result.editorChangeInfo?.selected);
        }
        return result;
      }
      case "word-backspace":
        return this.backspaceDeleteController.handleWordBackspace(cm, keyInfo);
      case "delete":
        return this.handleDelete(cm, keyInfo);
      case "word-delete":
        return this.backspaceDeleteController.handleWordDelete(cm, keyInfo);
      case "undo":
        return this.handleUndo(cm);
      case "redo":
        return cm.isExternalUndoRedo()
          ? keyHandledResults.externalUndoRedo("ExternalRedoRequest")
          : this.requestRedo();

      default:
        // Outdent asks the cell first, since the same key may mean the previous cell there. The
        // other commands go straight to the styles. What is left at this point must fit
        // `StyleCommand`, so a new command of another kind fails to compile until it has its own
        // case.
        return (
          (command === "outdent" ? this.leaveInCell(event, cm) : undefined) ??
          withUndo(this.handleStyleCommand(cm, command), "own-step")
        );
    }
  }

  /**
   * There is no default on purpose of type checking: with strict null checks a new `StyleCommand`
   * without a case here doesn't compile.
   */
  private handleStyleCommand(cm: ContainerModel, command: StyleCommand): KeyHandledResult {
    switch (command) {
      case "order-list":
        // The host's list defaults win; without a provider, or when it gives none, the plain type
        // name is used.
        return handleListAction(cm, cm.liDefaultsProvider?.getOrderDefaults() ?? "order");
      case "unorder-list":
        return handleListAction(cm, cm.liDefaultsProvider?.getUnOrderDefaults() ?? "unorder");
      case "section-level-1":
      case "section-level-2":
      case "section-level-3":
        this.beginHeading(cm);
        // The level is the last character of the command, "section-level-2" giving 2, so this
        // works for levels of one digit only.
        return lineStyleHandler.handleSectionAction(cm, Number(command.at(-1)));
      case "indent":
        return lineStyleHandler.indentLine(cm);
      case "outdent":
        return lineStyleHandler.outdentLine(cm);
      case "align-left":
        return lineStyleHandler.changeLineAlignment(cm, "left");
      case "align-middle":
        return lineStyleHandler.changeLineAlignment(cm, "center");
      case "align-right":
        return lineStyleHandler.changeLineAlignment(cm, "right");
      case "align-justify":
        return lineStyleHandler.changeLineAlignment(cm, "justify");
      case "toggle-bold":
        return this.styles.toggleSetStyle(cm, "isBold", true);
      case "toggle-italic":
        return this.styles.toggleSetStyle(cm, "isItalic", true);
      case "toggle-underline":
        return this.styles.toggleSetStyle(cm, "textDecoration", "underline");
      case "toggle-mathbf":
        return this.styles.toggleSetStyle(cm, "mathType", "\\mathbf");
      case "toggle-mathbb":
        return this.styles.toggleSetStyle(cm, "mathType", "\\mathbb");
      case "toggle-mathcal":
        return this.styles.toggleSetStyle(cm, "mathType", "\\mathcal");
      case "toggle-mathrm":
        return this.styles.toggleSetStyle(cm, "mathType", "\\mathrm");
    }
  }

  /**
   * The checks run from special to general and each one returns, so their order decides what Enter
   * means. The plain line break comes last.
   */
  private handleEnter(cm: ContainerModel, keyInfo: KeyInfo): KeyHandledResult {
    const line = cm.getSelectedLine();
    // True only with the caret at the start of a text line in which nothing is written.
    const isEmptyItem =
      cm.isCursorBeginInTextLine() && line !== undefined && writtenEnd(line) === 0;
    // Enter in an empty list item goes one level out or ends the list, where a line break would
    // add another empty item.
    if (isEmptyItem && cm.isSelectedLineListType()) {
      return lineStyleHandler.outdentOrRemoveListType(cm);
    }
    // On an empty line Enter may end what the text input has open there; elsewhere it may only end
    // a limit. Either way the edit replaces the line break.
    const behind = isEmptyItem ? this.textInput.endByEnter(cm) : this.textInput.endLimit(cm);
    if (behind) return toKeyHandledResult(behind, keyInfo);
    if (cm.quickRowColumnInsertionSupport()) return keyHandledResults.insertRowColumnIndication();
    if (cm.isAtLongDivision()) {
      return toKeyHandledResult(longDivisionEnter.handleEnter(cm), keyInfo);
    }
    // Starts over with the caret beside the formula, so that the checks above judge the new place.
    // It must come before the one-line check, which would otherwise swallow the key.
    const besideFormula = formulaEdges.leaveOneLine(cm);
    if (besideFormula) return this.handleEnter(besideFormula, keyInfo);
    if (cm.isOneLine()) return emptyResult();
    // The rendered table adds the row by itself, hence the empty result. The optional calls cover
    // a table that isn't found or can't insert rows; the key is used up all the same.
    if (keyInfo.ctrlKey && (cm.isInsideLatexTable() || cm.isTableSelected()) && cm.cursorPos) {
      const table = editAreaDom.findTabularComponentInstance(cm.cursorPos) as
        | RowInserter
        | undefined;
      table?.insertRowBelow?.(true);
      return emptyResult();
    }
    // A script takes no line break, but the key must not reach the browser either.
    if (cm.isAtSubSuperScript()) return emptyResult();
    // From within a caption the break is made outside of it; elsewhere `leaveCaption` gives
    // nothing and `cm` itself is used.
    const edit = insertRemoveOps.insertNewLine(leaveCaption(cm) ?? cm);
    if (edit && cm.isTextModeSelected()) {
      const { editorModel, editorSelected } = edit;
      // The chosen style is read at the old caret and must then wait at the new one, because a
      // waiting style is tied to a place. Without this the first letter of the new line would lose
      // a format chosen before Enter.
      const chosen = this.blockStyleCapture.getStyleObj(cm.cursorSelected);
      const style = typedFormat.afterBreak(editorModel, editorSelected, chosen);
      this.blockStyleCapture.waitAt(editorSelected, style);
      this.textInput.startLineWithin(placeOf(cm, edit));
    }
    return toKeyHandledResult(edit, keyInfo);
  }

  /** In a formula, a box or a caption there Tab means what it means behind the text of the cell. */
  private leaveInCell(event: KeyPress, cm: ContainerModel): HandledResults {
    const behind = formulaEdges.leaveInCell(cm) ?? leaveTextInCell(cm);
    if (!behind) return undefined;
    // The same key press is looked up again as if the caret stood behind the formula or box. Tab
    // may mean "next-element" inside and "next-cell" there.
    const { action } = keyCommandMapper.getCommandFrom(event, behind);
    // Any other command at that place is ignored and undefined returned, so the caller keeps the
    // meaning the key had where the caret really is.
    return action === "next-cell" || action === "previous-cell" || action === "step-out"
      ? this.innerHandleKey(event, behind, action)
      : undefined;
  }

  private handleTab(cm: ContainerModel, keyInfo: KeyInfo): KeyHandledResult {
    // A tab in the place of whole paragraphs is never meant.
    if (!cm.insideCodeSection() && insertRemoveOps.getSelectionData(cm).length > 1) {
      return lineStyleHandler.indentLine(cm);
    }
    // In code Shift is passed on as the second argument. Elsewhere the tab character goes the way
    // of typed input, so it follows the same rules as a letter.
    return toKeyHandledResult(
      cm.insideCodeSection()
        ? insertRemoveOps.insertTabForCodeSection(cm, Boolean(keyInfo.selection))
        : this.insertInput("\t", cm),
      keyInfo,
    );
  }

  /**
   * Deletes without the additions of the key path: no typed sign is taken back first, no gap is
   * marked and no undo role is set.
   */
  handleBackspace(cm: ContainerModel, keyInfo?: KeyInfo): HandledResults {
    return this.backspaceDeleteController.handleBackspace(cm, keyInfo);
  }

  /** Of a selected diagram it takes what is selected in it. */
  handleDelete(cm: ContainerModel, keyInfo?: KeyInfo): HandledResults {
    return cm.isDiagramSelected
      ? this.handleKeyForDiagram(cm, "delete")
      : this.backspaceDeleteController.handleDelete(cm, keyInfo);
  }

  // Moves

  moveLeft = (cm: ContainerModel, keyInfo: KeyInfo = {}): KeyHandledResult =>
    this.move(cm, "left", keyInfo, (caret) => leftMover.move(caret, cm.getDocZoomContainer()));
  /**
   * The moves are arrow functions, so they keep their `this` when handed over as callbacks. The
   * zoom container goes along because the horizontal movers take it as an argument.
   */
  moveRight = (cm: ContainerModel, keyInfo: KeyInfo = {}): KeyHandledResult =>
    this.move(cm, "right", keyInfo, (caret) => rightMover.move(caret, cm.getDocZoomContainer()));
  moveUp = (cm: ContainerModel, keyInfo: KeyInfo = {}): KeyHandledResult =>
    this.moveVertically(cm, "up", keyInfo, upMover.move);
  moveDown = (cm: ContainerModel, keyInfo: KeyInfo = {}): KeyHandledResult =>
    this.moveVertically(cm, "down", keyInfo, downMover.move);

  /**
   * Unlike `move`, this goes on from the end of a selection: Down with a selection starts at its
   * lower end and still looks for the next line.
   */
  private moveVertically(
    cm: ContainerModel,
    direction: "up" | "down",
    keyInfo: KeyInfo,
    find: (caret: FullCursorInformation) => MoveTarget,
  ): KeyHandledResult {
    const end = keyInfo.selection ? undefined : selectionEnds.find(cm, direction);
    const from = selectionEnds.start(cm, end);
    const target = from.cursorPos && find(from.cursorPos);
    // Up into a line block is done as Left, and Down as Right, since the horizontal path can
    // select a block as a whole through `selectBlockBeside`.
    if (!keyInfo.selection && entersLineBlock(from, direction, target)) {
      return direction === "up" ? this.moveLeft(from, keyInfo) : this.moveRight(from, keyInfo);
    }
    // While extending, the selection halts at the line block instead of moving into it. Without
    // Shift this is false and skipped.
    const stop = keyInfo.selection && stopAtLineBlock(from, direction, target);
    if (stop) return keyHandledResults.cursorPosition(stop, true);
    const next = stayInText(from, direction, target);
    // With a selection in the last line, Down finds no target; the caret then goes to the end of
    // the selection instead of leaving it standing. Without a selection the key is only taken.
    return end && !next
      ? { ...keyHandledResults.cursorPosition(end, false), keyInfo }
      : this.handledResultFromDomCursorInfoFound(next, direction, keyInfo);
  }

  /**
   * Shift moves the free end only. Without it, a selection collapses and that is the whole move:
   * with "abc" selected, Left puts the caret before "a", not one place further.
   */
  private move(
    cm: ContainerModel,
    direction: Side,
    keyInfo: KeyInfo,
    find: (caret: FullCursorInformation) => MoveTarget,
  ): KeyHandledResult {
    if (keyInfo.selection) {
      const from = selectionEnds.start(cm);
      // `stepOver` gets the target last, so that the moving end takes in an element as a whole
      // where it has to. Without a caret position there is no target and the key is only taken.
      const target = selectionEnds.stepOver(cm, from.cursorPos && find(from.cursorPos), direction);
      return this.handledResultFromDomCursorInfoFound(target, direction, keyInfo);
    }
    const end = selectionEnds.find(cm, direction);
    if (end) return { ...keyHandledResults.cursorPosition(end, false), keyInfo };
    const target = cm.cursorPos && find(cm.cursorPos);
    // Selecting the block next to the caret comes before moving, as otherwise the caret would pass
    // or enter it.
    return (
      selectBlockBeside(cm, target) ??
      this.handledResultFromDomCursorInfoFound(target, direction, keyInfo)
    );
  }

  /** Without key info, as for the deletion of a word, no word's edge means no result. */
  moveToPreviousBreak = (cm: ContainerModel, extend: boolean, keyInfo?: KeyInfo) =>
    this.moveToBreak(cm, "left", extend, keyInfo);
  moveToNextBreak = (cm: ContainerModel, extend: boolean, keyInfo?: KeyInfo) =>
    this.moveToBreak(cm, "right", extend, keyInfo);

  private moveToBreak(
    cm: ContainerModel,
    direction: Side,
    extend: boolean,
    keyInfo: KeyInfo | undefined,
  ): KeyHandledResult | undefined {
    const from = selectionEnds.start(cm);
    const found = from.cursorPos && wordBreakMover.next(from, direction);
    // The mover has a finished selection here, so nothing is left to convert from a rendered
    // place.
    if (found?.type === "selected") {
      return keyHandledResults.cursorPosition(found.cloneSelected, extend);
    }
    if (found) {
      const target = extend ? selectionEnds.stepOver(cm, found.info, direction) : found.info;
      return this.handledResultFromDomCursorInfoFound(target, direction, keyInfo ?? {});
    }
    if (!keyInfo) return undefined;
    // With no word's edge to be found, the key still makes one ordinary step. `keyInfo` carries
    // Shift along, so an extending key goes on extending.
    return direction === "left" ? this.moveLeft(from, keyInfo) : this.moveRight(from, keyInfo);
  }

  /** Where a move leads nowhere, or to a line that is not drawn yet, the key is only taken. */
  handledResultFromDomCursorInfoFound(
    target: MoveTarget,
    direction: Direction,
    keyInfo: KeyInfo,
  ): KeyHandledResult {
    return target?.type === "cursor-position"
      ? this.handledResultFromCursorPos(target, direction, keyInfo)
      : { keyInfo };
  }

  handledResultFromCursorPos(
    cursorPos: CursorPosition,
    direction: Direction,
    keyInfo: KeyInfo,
  ): KeyHandledResult {
    // A direction that the position already has wins over that of the key.
    return {
      action: "CursorChagnedFromCharId",
      cursorPos: { ...cursorPos, direction: cursorPos.direction ?? direction },
      keyInfo,
    };
  }

  clearCursorHistory = (): void => this.cursorHistory.clear();

  /**
   * Borrowed as it is: when called through the controller, a function declared with `this` would
   * get the controller and not its own module. The same holds for the other fields below that are
   * plain references.
   */
  selectAll = keyHandledResults.selectAll;
  expandSelectionWithSameStyle = sameStyleSelectionExpander.expandSelectionWithSameStyle;

  // Text and content

  handleTextInput = (text: string, cm: ContainerModel): HandledResults =>
    this.textInput.handleTextInput(text, cm);

  startInputComposition = (): void => this.textInput.startComposition();
  isInInputComposition = (): boolean => this.textInput.inputComposition !== null;
  /**
   * Only forgets the composition; null is what `isInInputComposition` reads as none. `composeEnd`
   * is the call that gives a result for the composed text.
   */
  cleanInputComposition(): void {
    this.textInput.inputComposition = null;
  }
  composeEnd = (text: string, cm: ContainerModel): HandledResults =>
    this.textInput.composeEnd(text, cm);

  /** A step to undo by itself: the sign that ended the name of a command is typed right behind it, and
   * Cancel in settings that open with a block takes that back. */
  handleBySymbolInfo = (info: SymbolInfo, cm: ContainerModel): HandledResults =>
    withUndo(this.textInput.handleBySymbolInfo(info, cm), "own-step");

  /** Whether "\\" ends a row or a line there. In a text it doesn't, but in a grid typed as LaTeX. */
  endsRow = (cm: ContainerModel): boolean => cm.isMathModeSelected() || this.textInput.isInGrid(cm);

  /** As "\\" does. */
  endRow = (cm: ContainerModel): HandledResults => {
    // The next letter may come before the page stands.
    this.blockStyleCapture.clear();
    return withUndo(toKeyHandledResult(this.textInput.endRow(cm)), "own-step");
  };

  /**
   * Returns the bare edit, undefined when the input has no place. Callers wrap it with their own
   * key info.
   */
  insertInput = (
    input: string | Block,
    cm: ContainerModel,
    info?: SymbolInfo,
  ): EditResult | undefined => this.textInput.insertInput(input, cm, info);

  /** Where the suggestion box opens while a block is selected as a whole: where letters go, too. */
  leaveBlock(cm: ContainerModel): KeyHandledResult | undefined {
    // A diagram that keeps typed text for itself is not left, since letters go into it and not
    // behind it.
    if (!cm.isBlockSelected() || diagramController.keepsText(cm)) return undefined;
    // Model and selection are taken from the same container, because a selection fits only the
    // model it was made for. Without a place behind the block the present one is used.
    const { cursorSelected, model } = blockPlaces.behindBlock(cm) ?? cm;
    if (!cursorSelected) return undefined;
    return toKeyHandledResult({ editorModel: model, editorSelected: cursorSelected });
  }

  insertText = (text: string, cm: ContainerModel): HandledResults => this.handleTextInput(text, cm);
  insertBlock = (block: Block, cm: ContainerModel): KeyHandledResult =>
    toKeyHandledResult(this.insertInput(block, cm), {});
  /** For content that was made for the caret's place. No result when it has none there.
   * @param areCells a table whose cells go over those at the caret */
  insertLines(
    lines: readonly LineModel[],
    cm: ContainerModel,
    areCells = false,
  ): KeyHandledResult | undefined {
    // The table is dressed up as copied cells, so that the adapter and the insertion treat it like
    // a paste of cells and put the contents over the cells at the caret.
    const cells = areCells
      ? {
          lines,
          isTextMode: true,
          isPureText: false,
          isTabularCellsSelected: true,
          keepsCellFormat: true,
        }
      : undefined;
    const { lines: fitting, message } = cells
      ? pasteAdapter.process(cells, cm)
      : pasteAdapter.fit(lines, cm);
    // Inserts what the adapter has let through, not the lines as given, and with the style that is
    // still waiting for input.
    const edit = blockPlaces.insertLines(fitting, this.withChosenStyle(cm), cells);
    // The adapter's message travels with the result; when nothing is inserted it is dropped with
    // it.
    return edit && { ...toKeyHandledResult(edit, {}), message };
  }
  /** For an image that waits in the upload slot, or has its address already. */
  insertImageContainer(
    cm: ContainerModel,
    { imageUrl, isInlineImage }: { imageUrl?: string; isInlineImage?: boolean } = {},
  ): HandledResults {
    const info = symbolRegistry.getByName(isInlineImage ? "\\inline-image" : "\\image-container");
    // `imageUrl` comes after the spread, so without an address it is set to undefined even if the
    // symbol had one. An unregistered name gives undefined.
    return info && this.handleBySymbolInfo({ ...info, imageUrl }, cm);
  }
  replaceLines = (
    range: SelectionContext,
    isTextMode: boolean,
    lines: readonly LineModel[],
  ): KeyHandledResult =>
    toKeyHandledResult(insertRemoveOps.replaceLines(range, isTextMode, lines), {});

  /**
   * A style that is chosen but not yet used by a letter is written into the container, so that
   * pasted or inserted content takes it on too.
   */
  private withChosenStyle = (cm: ContainerModel): ContainerModel =>
    cm.withChosenStyle(this.textInput.findPendingStyle(cm));

  // Clipboard and find

  pasteAction: typeof clipboardEdits.pasteAction = (text, cm, options) =>
    clipboardEdits.pasteAction(text, this.withChosenStyle(cm), options);
  copyAction = clipboardEdits.copyAction;
  cutAction(cm: ContainerModel) {
    // In a diagram cutting removes what is selected in it, through the same path as Delete.
    const outcome = clipboardEdits.cutAction(
      cm,
      () => this.handleKeyForDiagram(cm, "delete") as KeyHandledResult | undefined,
    );
    // The "cut" key itself is left to the browser, so the marking in `handleMeasuredKey` doesn't
    // see it and has to be done here. The outcome is returned unchanged.
    this.markRemoval(cm, outcome);
    return outcome;
  }
  replaceSearch = clipboardEdits.replaceSearch;
  getSelectionData = (cm: ContainerModel): readonly LineModel[] =>
    insertRemoveOps.getSelectionData(cm);

  // Styles, lists and tables

  setStyle = <K extends keyof BlockStyle>(cm: ContainerModel, name: K, value: BlockStyle[K]) =>
    this.styles.setStyle(cm, name, value);
  toggleStyle = <K extends keyof BlockStyle>(cm: ContainerModel, name: K, value: BlockStyle[K]) =>
    this.styles.toggleSetStyle(cm, name, value);
  overrideStyle = (cm: ContainerModel, style: BlockStyle) => this.styles.overrideStyle(cm, style);
  clearStyle = (cm: ContainerModel) => this.styles.clearStyle(cm);
  getShownStyle = (cm: ContainerModel): BlockStyle => this.styles.getShownStyle(cm);
  /**
   * Without a route the whole capture is cleared, otherwise the route is handed on to limit it.
   */
  clearTemporarySelectedBlockStyle = (route?: CursorRoute): void =>
    this.blockStyleCapture.clear(route);

  setLineStyle: typeof lineStyleHandler.setLineStyle = (cm, name, value) => {
    // Must run before the line changes: a format waiting at the caret would otherwise go to the
    // first letter of the heading.
    if (value === "section") this.beginHeading(cm);
    return lineStyleHandler.setLineStyle(cm, name, value);
  };
  /** The format that Enter has kept from a title is for a paragraph. */
  private beginHeading({ cursorSelected: caret }: ContainerModel): void {
    // Ends only the waiting at this caret, where `clear()` would drop more of the capture.
    if (caret) this.blockStyleCapture.stopWaitingAt(caret);
  }
  handleSetLineListType = lineStyleHandler.handleSetLineListType;
  setBulletLine = lineStyleHandler.setBulletLine;
  /**
   * The only list method of this group that sets an undo role, so adding checkboxes is taken back
   * by itself.
   */
  addCheckboxes = (cm: ContainerModel) => withUndo(lineStyleHandler.addCheckboxes(cm), "own-step");
  setListItemResetIndex = lineStyleHandler.setListItemResetIndex;
  changeLineAlignment = lineStyleHandler.changeLineAlignment;
  indentLine = lineStyleHandler.indentLine;
  outdentLine = lineStyleHandler.outdentLine;

  setTabularEditorsStyle = tabularController.setTabularEditorsStyle;
  mergeTableCells = tabularController.mergeTableCells;
  unmergeTableCells = tabularController.unmergeTableCells;
  removeMostNestedTabular = tabularController.removeMostNestedTabular;

  // History

  addToHistory(entry: HistoryEntry, previous?: HistoryEntry, role?: ChangeInfo["undo"]): void {
    // `role` is the value that `withUndo` puts into a result's change info; the caller has to hand
    // it over, since nothing here links a result to its entry.
    this.historyHandler.push(entry, previous, role);
  }
  /**
   * When the host keeps the history, only a request goes out and the own entries aren't touched.
   */
  handleUndo = (cm: ContainerModel): KeyHandledResult =>
    cm.isExternalUndoRedo()
      ? keyHandledResults.externalUndoRedo("ExternalUndoRequest")
      : this.requestUndo();
  /**
   * Goes to the own history without asking whether the host keeps one. With nothing to undo the
   * handler gives null, which becomes an empty result.
   */
  requestUndo = (): KeyHandledResult => toUndoRedo(this.historyHandler.undo());
  requestRedo = (): KeyHandledResult => toUndoRedo(this.historyHandler.redo());
  canUndo = (): boolean => this.historyHandler.canUndo();
  canRedo = (): boolean => this.historyHandler.canRedo();
  /**
   * Replaces the whole history by this one entry, so nothing before it can be brought back.
   */
  resetHistoryToCurrent = (entry: HistoryEntry): void =>
    this.historyHandler.setContentArray([entry]);
}

/** The controller of an editor, with all that this floor and those above call of it. */
export function getController(editor: MathEditor): EditorContainerController {
  // The cast is not checked at run time.
  return editor.handlers.editorContainerController as EditorContainerController;
}

type Direction = NonNullable<CursorPosition["direction"]>;

/**
 * Picked from `KeyCommand` by pattern: "toggle-bold", "unorder-list" and "indent" all match. A new
 * command with such a name joins by itself and then needs a case in `handleStyleCommand`.
 */
type StyleCommand = Extract<
  KeyCommand,
  | `toggle-${string}`
  | `align-${string}`
  | `section-${string}`
  | `${string}-list`
  | `${"in" | "out"}dent`
>;

/**
 * Returns a copy and keeps other change info, such as the flag that spares the cursor history; an
 * earlier undo role is overwritten. Arrays, undefined and results without an action, as `{ keyInfo
 * }`, pass unchanged, as they get no role.
 */
const withUndo = (result: HandledResults, undo: ChangeInfo["undo"]): HandledResults =>
  result && "action" in result ? { ...result, changeInfo: { ...result.changeInfo, undo } } : result;

function handleListAction(
  cm: ContainerModel,
  listType: Parameters<typeof lineStyleHandler.toggleListType>[1],
): KeyHandledResult {
  // No lists in formulas or across selected cells. The key is used up there, so the browser
  // doesn't act on it.
  if (!cm.isTextModeSelected() || cm.isTabularCellsSelected()) return emptyResult();
  return lineStyleHandler.toggleListType(cm, listType);
}

function handleStepOut(cm: ContainerModel): KeyHandledResult {
  // Without a selected inner part there is nothing to step out of.
  if (!cm.cursorSelected?.selected) return emptyResult();
  const route = stepOutMover.changeSelected(cm.cursorSelected) as CursorRoute;
  return keyHandledResults.stepOut(cm.model, route);
}

/** A rendered table. */
interface RowInserter {
  /**
   * Optional, because a component found at the caret need not offer it; Enter passes true to take
   * the caret along.
   */
  insertRowBelow?(movesCaret: boolean): void;
}

function toUndoRedo(entry: HistoryEntry | null): KeyHandledResult {
  if (!entry) return emptyResult();
  const { mainModel: model, mainSelected, extendedMainSelected } = entry;
  // The stored selection may date from a moment when a plot's dialog or settings were open. It
  // passes through both closers, here and below, so that undo restores the content without opening
  // them again.
  const selected = mainSelected && diagramEscapeHandler.closePlotDialog(mainSelected);
  // Built alike for undo and redo: the entry holds a full model with its selection, so the result
  // sets a state and doesn't reverse single edits.
  return {
    action: "UndoRedo",
    editorChangeInfo: {
      model,
      selected: diagramController.closePlotSettings(selected),
      extendedSelected: extendedMainSelected,
    },
  };
}
