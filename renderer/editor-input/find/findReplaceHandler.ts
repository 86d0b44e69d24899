import type { KeyboardEvent } from "react";
import { EditorHandler } from "../../editor-view/editor/EditorHandler.ts";
import type { FindInput, FindMode, FoundInfo } from "../../editor-view/types.ts";
import { scheduler } from "../../model/environment/scheduler.ts";
import type { CursorRoute, EditorModel } from "../../model/records/types.ts";
import { batchedUpdates } from "../../ui/dom/batchedUpdates.ts";
import { getController } from "../editorContainerController.ts";
import { keyCommandMapper } from "../keys/keyCommandMapper.ts";
import type { RegionHighlight } from "../selection/RegionHighlight.tsx";
import type { RegionHighlightHandler } from "../selection/regionHighlightHandler.tsx";
import { selectionRectsBuilder } from "../selection/selectionRectsBuilder.ts";
import { documentFinder, type FindResult } from "./documentFinder.ts";
import { fitReplacement } from "./fitReplacement.ts";
import { replaceAllMatches } from "./replaceAllMatches.ts";
import { unseenText } from "./unseenText.ts";

interface LastFind {
  readonly search: FindInput;
  readonly mode: FindMode;
  readonly result: FindResult;
  readonly unseen: FoundInfo["unseen"];
  /** The document in which the result was found. */
  readonly model: EditorModel;
  /** What has just taken the place of the current match. */
  readonly replacement?: FindInput | undefined;
  /** How many matches have just been replaced at once. */
  readonly replaced?: number | undefined;
  /** How soon to search again after the change on its way. */
  readonly delay?: number | undefined;
}

/** The search of an editor. From `find` on it goes on with every edit, until it is closed. */
export class FindReplaceHandler extends EditorHandler {
  private lastFind: LastFind | undefined;
  /** Where the caret and the page were when the search began. */
  private origin:
    | { readonly caret: CursorRoute | undefined; readonly goBack: (() => void) | undefined }
    | undefined;
  private readonly nextFind = scheduler.createLaterRunObject("latest", 100);
  /** The replacements that the keys of undo and redo are for, as long as its user stays in the search. */
  private readonly steps = { undo: 0, redo: 0 };

  private get highlight(): RegionHighlight | null | undefined {
    const handler = this.target.handlers.regionHighlightHandler;
    return (handler as RegionHighlightHandler | undefined)?.getRegionHighlight();
  }

  find(search: FindInput, mode: FindMode): FoundInfo {
    const { lastFind, target } = this;
    const caret = target.getSafeSelected();
    if (!lastFind || this.origin?.caret !== caret) {
      this.origin = { caret, goBack: target.handlers.editorScrollHandler?.keepPosition() };
    }
    const { result, unseen } = this.search(search, mode);
    const index = this.highlight?.fromFindResult(result);
    // A match of the first letters has led away, or is about to.
    if (lastFind?.result.total && result.total === 0) {
      scheduler.waitABit(() => this.origin?.goBack?.());
    }
    return { result, unseen, index };
  }

  private search(search: FindInput, mode: FindMode): LastFind {
    this.nextFind.cancel();
    const model = this.target.getModel();
    const result = documentFinder.find(model.lines, search, mode);
    const unseen = unseenText.find(model, search, mode);
    this.lastFind = { search, mode, result, unseen, model };
    return this.lastFind;
  }

  findNext(): number | undefined {
    this.catchUp();
    return this.highlight?.findNext();
  }

  findPrevious(): number | undefined {
    this.catchUp();
    return this.highlight?.findPrevious();
  }

  /** Selects the match that is shown, for whoever writes on there. */
  selectCurrent(): void {
    this.catchUp();
    const range = this.findCurrentRange();
    if (range) this.target.handlers.selectionHandler?.setSelection(range.from, range.to);
  }

  /** Without a match the highlight still knows the last one. */
  private findCurrentRange() {
    const { result } = this.lastFind ?? {};
    const position = this.highlight?.getSelectedInfo().currentFindPosition;
    return result?.total && position
      ? selectionRectsBuilder.buildCursorSelectedFindResultPosition(result.results, position)
      : undefined;
  }

  refreshRectsOnFind = (): void => this.highlight?.refreshRects();

  closeFindSession(): void {
    this.nextFind.cancel();
    this.lastFind = undefined;
    this.forgetSteps();
    this.highlight?.closeFindSession();
  }

  // After an edit

  delayIncrementalFind(): void {
    if (!this.lastFind || !this.highlight) return;
    this.nextFind.later(() => this.findAgain(), this.lastFind.delay);
  }

  /** The search that follows an edit may still be on its way. */
  private catchUp(): void {
    if (this.lastFind && this.lastFind.model !== this.target.getModel()) this.findAgain();
  }

  private findAgain(): void {
    const { highlight, lastFind } = this;
    if (!lastFind || !highlight || this.target.unMounted) return;
    const { mode, replaced, replacement, search } = lastFind;
    const { result, unseen } = this.search(search, mode);
    let indexSuggestion: number | undefined;
    if (replacement !== undefined) {
      // Goes on behind what was just put in, even where that holds the search itself.
      const { repeatInReplacement } = documentFinder.analyzeReplacementInfo(
        search,
        replacement,
        mode,
      );
      const next = highlight.getSelectedInfo().currentIndexPosition + repeatInReplacement;
      indexSuggestion = next < result.total ? next : 0;
    }
    const index = highlight.fromFindResult(result, {
      isIncremental: true,
      requestScroll: replacement !== undefined,
      indexSuggestion,
    });
    this.target.props.onIncrementalFindInfoChanged?.({ index, result, replaced, unseen });
  }

  // Replacing

  /** The mode has to be that of the last search. */
  requestReplace(replacement: FindInput, mode: FindMode): void {
    const found = this.takeLastFind(mode);
    const range = this.findCurrentRange();
    if (!found || !range) return;
    const { from, text, to } = fitReplacement(replacement, found.search, found.model, range);
    this.lastFind = { ...found, replacement: text, delay: 10 };
    const controller = getController(this.target);
    const isPlainText = mode === "plain-text";
    this.target.handleResult(
      controller.replaceSearch(found.model, isPlainText, from, to, text),
      undefined,
      { focusAcquired: true, undo: "own-step" },
    );
    if (this.target.getModel() !== found.model) this.addStep();
  }

  requestReplaceAll(replacement: FindInput, mode: FindMode): void {
    const found = this.takeLastFind(mode);
    if (!found || !this.highlight) return;
    const { result, search } = found;
    const isPlainText = mode === "plain-text";
    const seen = replaceAllMatches(found.model, result.results, search, replacement, isPlainText);
    const { model, total } = unseenText.replaceAll(seen.model, search, replacement, mode);
    const replaced = result.total + total;
    if (replaced === 0) return;
    this.lastFind = { ...found, replaced, delay: 0 };
    const info = { focusAcquired: true, preventScroll: true, undo: "own-step" } as const;
    batchedUpdates.in(() => this.target.change({ ...seen, ...info, model }));
    this.addStep();
    this.target.handlers.delayRenderHandler?.refreshDelayRenderView();
  }

  private addStep(): void {
    this.steps.undo += 1;
    this.steps.redo = 0;
  }

  /** The keys are for the words of the search again. */
  forgetSteps(): void {
    Object.assign(this.steps, { undo: 0, redo: 0 });
  }

  /** Takes back what was replaced from the search, and nothing else. False for every other key. */
  takeUndoKey(event: KeyboardEvent): boolean {
    const { steps, target } = this;
    if (steps.undo + steps.redo === 0) return false;
    const cm = target.getContainerModel();
    const { action } = keyCommandMapper.getCommandFrom(event, cm);
    if (action !== "undo" && action !== "redo") return false;
    event.preventDefault();
    if (steps[action] === 0) return true;
    steps[action] -= 1;
    steps[action === "undo" ? "redo" : "undo"] += 1;
    const result = getController(target).handleKey(event, cm, action);
    target.handleResult(result, event, { focusAcquired: true });
    return true;
  }

  /** Nothing when nothing may be replaced. */
  private takeLastFind(mode: FindMode): LastFind | undefined {
    const { lastFind, target } = this;
    if (!lastFind || target.isNotEditable() || !target.isDocEnabled()) return undefined;
    const isFound = lastFind.result.total > 0 || lastFind.unseen;
    if (isFound && lastFind.mode !== mode) throw new Error("unexpected mode");
    this.catchUp();
    return this.lastFind;
  }
}
