/*
 * Turns one editor state, a document model plus the route of the caret through it, into answers
 * about where the caret stands. The constructor derives the leaf of the route and, when no range
 * is selected, the block at the caret. Questions about the surroundings rest on two results worked
 * out on first demand and then kept: a scan by `modelDetection`, and the list of composites that
 * the route passes through. Both start from the same joint route, so a range is judged by one
 * place. The `with` methods build a new snapshot from the stored input instead of altering this
 * one.
 */
import { SelectionRange } from "../../model/edit/SelectionRange.ts";
import { blockKinds } from "../../model/records/blockKinds.ts";
import { modelQueries } from "../../model/records/modelQueries.ts";
import type {
  Block,
  BlockStyle,
  CompositeBlock,
  CursorRoute,
  EditingContext,
  EditorModel,
  ListDefaultsProvider,
  ShortcutMatcher,
} from "../../model/records/types.ts";
import { blockStyles } from "../../model/styles/blockStyles.ts";
import { tableOps } from "../../model/tables/tableOps.ts";
import { tabularKeys } from "../../model/tables/tabularKeys.ts";
import type { FullCursorInformation } from "../caret/caretTypes.ts";
import { compositeElementIterator } from "../compositeElementIterator.ts";
import type { DocZoomContainer, FixedContextHandler } from "../types.ts";
import type { MathEditorProps } from "./editorProps.ts";
import { type DetectionResult, modelDetection } from "./modelDetection.ts";
import { routeCorrector } from "./routeCorrector.ts";

/** What a snapshot is built from. */
export interface ContainerModelInput {
  readonly mainModel: EditorModel;
  readonly mainSelected?: CursorRoute | undefined;
  /**
   * Its mere presence means that a range is selected: `isInSelection` tests nothing else.
   */
  readonly extendedMainSelected?: CursorRoute | undefined;
  readonly cursorPos?: FullCursorInformation | undefined;
  readonly confirmDeleted?: CursorRoute | null | undefined;
  readonly selectOnly: boolean;
  readonly isRestrictedView: boolean;
  readonly isPlainTextOnly: boolean;
  readonly isOneLineOnly: boolean;
  readonly shortcutMatcher?: ShortcutMatcher | undefined;
  /**
   * `newContainerModel` in the coordinator sets neither this nor `chosenStyle`; they come in
   * through `withoutShortcuts` and `withChosenStyle`.
   */
  readonly keepsTyped?: boolean | undefined;
  readonly chosenStyle?: BlockStyle | undefined;
  readonly editorHtmlElement: HTMLElement | null;
  readonly inColMode: boolean;
  readonly disableAutoAlignRTL: boolean;
  readonly oneMode?: string | undefined;
  readonly docWidth: number;
  readonly liDefaultsProvider?: ListDefaultsProvider | undefined;
  readonly docZoomContainer: DocZoomContainer;
  readonly fixedContextHandler: FixedContextHandler;
  readonly targetProps: MathEditorProps;
}

/** An ancestor of the caret, with the way to it. */
export interface RouteScope {
  readonly block: CompositeBlock;
  /**
   * Names the element of `block` that the route goes on through, so `block.elements[key]` is the
   * inner editor around the caret.
   */
  readonly key: string;
}

/**
 * One state of an editor and everything that keys, menus and operations ask about the place of its
 * caret. It is never changed once made; the next change has a snapshot of its own.
 */
export class ContainerModel implements EditingContext {
  /**
   * Kept whole because derived snapshots are spread from it. Its `cursorPos` is the one given at
   * construction and may be older than the field of this class.
   */
  readonly target: ContainerModelInput;
  readonly model: EditorModel;
  readonly cursorSelected: CursorRoute | undefined;
  readonly extendedCursorSelected: CursorRoute | undefined;
  readonly leafCursorSelected: CursorRoute | undefined;
  /**
   * Stays undefined without a caret, with a range, or where the route leads to no block.
   */
  readonly selectedBlockModel: Block | undefined;
  /**
   * Undefined, not false, without a caret or with a range, so readers that need a boolean wrap it
   * in `Boolean`.
   */
  readonly isCursorControlled: boolean | undefined;
  readonly isDiagramSelected: boolean | undefined;
  readonly isImageContainerSelected: boolean | undefined;
  readonly isInlineImageSelected: boolean | undefined;
  readonly shortcutMatcher: ShortcutMatcher | undefined;
  readonly keepsTyped: boolean | undefined;
  readonly chosenStyle: BlockStyle | undefined;
  readonly liDefaultsProvider: ListDefaultsProvider | undefined;
  readonly fixedContextHandler: FixedContextHandler;
  readonly docWidth: number;
  readonly disableAutoAlignRTL: boolean;
  /** Filled in once, right after the caret has been computed from this snapshot. */
  cursorPos: FullCursorInformation | undefined;
  private detected: DetectionResult | undefined;
  private scopes: readonly RouteScope[] | undefined;

  constructor(input: ContainerModelInput) {
    this.target = input;
    this.model = input.mainModel;
    this.cursorSelected = input.mainSelected;
    this.extendedCursorSelected = input.extendedMainSelected;
    this.shortcutMatcher = input.shortcutMatcher;
    this.keepsTyped = input.keepsTyped;
    this.chosenStyle = input.chosenStyle;
    this.liDefaultsProvider = input.liDefaultsProvider;
    this.fixedContextHandler = input.fixedContextHandler;
    this.docWidth = input.docWidth;
    this.disableAutoAlignRTL = input.disableAutoAlignRTL;
    this.cursorPos = input.cursorPos;

    const route = input.mainSelected;
    // The early returns decide which fields get a value. Without a route none of the fields below
    // are set; the ones above are already copied from the input by then.
    if (!route) return;
    this.leafCursorSelected = modelQueries.findLeafSelected(route);
    // The leaf is known for a range too, but the block and the flags below describe a single caret
    // only.
    if (input.extendedMainSelected) return;
    const block = modelQueries.getSelectedBlockFromRoot(this.model, route);
    const isControlled = Boolean(this.leafCursorSelected.controlled);
    this.selectedBlockModel = block;
    this.isCursorControlled = isControlled;
    if (!block) return;
    this.isDiagramSelected = isControlled && blockKinds.isDiagramBlock(block);
    this.isImageContainerSelected = isControlled && blockKinds.isImageContainerBlock(block);
    this.isInlineImageSelected = isControlled && blockKinds.isInlineImageBlock(block);
  }

  /** The state with the caret elsewhere, and nothing selected. */
  withCaret(mainSelected: CursorRoute, mainModel = this.model): ContainerModel {
    // The caret position is read from this snapshot and spread after `target`, because it may have
    // been filled in after construction and the input would bring back the earlier one.
    const { cursorPos, target } = this;
    const input = { ...target, cursorPos, mainModel, mainSelected };
    return new ContainerModel({ ...input, extendedMainSelected: undefined });
  }

  /** The same place, where typed signs don't become others. */
  withoutShortcuts(): ContainerModel {
    const { cursorPos, target } = this;
    return new ContainerModel({ ...target, cursorPos, keepsTyped: true });
  }

  /** The same place, where new content has this style. */
  withChosenStyle(chosenStyle: BlockStyle | undefined): ContainerModel {
    const { cursorPos, target } = this;
    // Without a style the same instance comes back, so a style chosen earlier stays in force and
    // callers can't count on getting a copy.
    return chosenStyle ? new ContainerModel({ ...target, cursorPos, chosenStyle }) : this;
  }

  get detectionResult(): DetectionResult {
    // The scan runs once per snapshot. Keeping its result is sound only because the model and both
    // routes stay as they are, so nothing may reassign or mutate them.
    this.detected ??= modelDetection.scan({
      model: this.model,
      joinSelected: this.getJointSelected(),
      isCursorControlled: Boolean(this.isCursorControlled),
    });
    return this.detected;
  }

  // The editor

  selectOnly = () => this.target.selectOnly;
  isOneLine = () => this.target.isOneLineOnly;
  isPlainTextOnly = () => this.target.isPlainTextOnly;
  /**
   * The coordinator records no undo entries under `inColMode`, so the editor's own history doesn't
   * follow edits there.
   */
  isExternalUndoRedo = () => this.target.inColMode;
  isToolbarBasic = () => Boolean(this.target.targetProps.toolbarBasic);
  getEditorHtmlElement = () => this.target.editorHtmlElement;
  getDocZoomContainer = () => this.target.docZoomContainer;
  confirmDeleted = () => this.target.confirmDeleted;

  // The selection

  isSelected = () => this.cursorSelected !== undefined;
  isInSelection = () => this.extendedCursorSelected !== undefined;

  getJointSelected(): CursorRoute | undefined {
    const { cursorSelected: main, extendedCursorSelected: extended } = this;
    // With both ends present the range yields one route for its joint start. With a caret alone
    // that is the caret's route, and without a main route it is undefined even if an extended one
    // exists.
    return main && extended ? new SelectionRange(main, extended).getJoinStartSelected() : main;
  }

  isListBulletSelected = () =>
    Boolean(this.leafCursorSelected?.controlled && this.leafCursorSelected.listTypeSelect);

  /** A picture, a diagram or the like is selected as a whole. */
  isBlockSelected = () => Boolean(this.isCursorControlled) && !this.isListBulletSelected();

  isHyperLinkSelected(): boolean {
    if (!this.isTextModeSelected()) return false;
    // This is set only when no range is selected. A range gets past here and must have both ends
    // at the same line and character before the block on its main route is asked.
    if (this.selectedBlockModel) return blockStyles.hasHyperLink(this.selectedBlockModel);
    const { cursorSelected: main, extendedCursorSelected: extended } = this;
    if (!main || !routeCorrector.isTheSameLineAndChar(main, extended)) return false;
    const block = modelQueries.getSelectedBlockFromRoot(this.model, main);
    return block !== undefined && blockStyles.hasHyperLink(block);
  }

  // The context of the caret

  isTextModeSelected = () => Boolean(this.detectionResult.isTextMode);
  /**
   * Not the plain opposite of `isTextModeSelected`: without a caret this is false whatever the
   * scan says.
   */
  isMathModeSelected = () => this.isSelected() && !this.detectionResult.isTextMode;
  /** The caret is in the one line of a small field, and in no fraction or root there. */
  isFieldLineSelected(): boolean {
    const { isOneLineOnly, oneMode } = this.target;
    const isFormula = oneMode === "math-mode";
    // In "math-mode" the field's line lies one level down. A route of two levels gives its second
    // level here, which has no `selected`, so the answer is true; a third level, as inside a
    // fraction, makes it false. Without a mode the first level must already be the last, and any
    // other mode fails the test below.
    const route = isFormula ? this.cursorSelected?.selected : this.cursorSelected;
    return isOneLineOnly && (isFormula || !oneMode) && route !== undefined && !route.selected;
  }
  isRootLineSelected = () => Boolean(this.detectionResult.isRootLineSelected);
  isInsideDiagram = () => Boolean(this.detectionResult.insideDiagram);
  isInsideTextSymbol = () => Boolean(this.detectionResult.insideTextSymbol);
  isInsideRawLatex = () => Boolean(this.detectionResult.insideRawLatex);
  isInsideTheorem = () => Boolean(this.detectionResult.insideTheorem);
  insideZSpec = () => Boolean(this.detectionResult.insideZSpec);
  insideCodeSection = () => Boolean(this.detectionResult.insideCodeSection);
  insideCodeSectionDarkTheme = () => Boolean(this.detectionResult.insideCodeSectionDarkTheme);
  isAtCaption = () => Boolean(this.detectionResult.isAtCaption);
  isAtSubSuperScript = () => Boolean(this.detectionResult.isAtSubSuperScript);
  isAtTextModeGroup = () => Boolean(this.detectionResult.isAtTextModeGroup);
  isAtUnderlineSection = () => Boolean(this.detectionResult.isAtUnderlineSection);
  isAtBoxedContainer = () => Boolean(this.detectionResult.isAtBoxedContainer);
  isAtExercise = () => Boolean(this.detectionResult.isAtExercise);
  isAtLongDivision = () => Boolean(this.detectionResult.isAtLongDivision);
  isRestrictedTextMode = () => Boolean(this.detectionResult.isRestrictedTextMode);

  /** Symbols inserted there are drawn in display style. */
  isSelectedInDisplayMathContainer = () =>
    this.getScopes().some(
      ({ block }) => blockKinds.isMathContainer(block) && Boolean(block.displayMode),
    );

  findInlineMathScope(): CompositeBlock | undefined {
    // Scopes run from the outside in, so `findLast` gives the innermost inline formula.
    return this.getScopes().findLast(({ block }) => isInlineMathArea(block))?.block;
  }

  /** The composites around the caret, outermost first, whose styles reach down to it. */
  getStyleCascadeContext(): readonly CompositeBlock[] {
    // `map` makes a new array, so callers never get hold of the cached scopes.
    const around: CompositeBlock[] = this.getScopes().map(({ block }) => block);
    // Selected cells stand in their table, though the selection begins beside it.
    const table =
      this.isTabularCellsSelected() && this.detectionResult.selectedMergeableTabularBlock;
    // The table goes last, as the innermost composite, and is left out if the route already passes
    // through it, so that its styles don't count twice.
    return table && !around.includes(table) ? [...around, table] : around;
  }

  // The line of the caret

  getSelectedLine = () => this.detectionResult.selectedLine;

  isSelectedLineListType(): boolean {
    // A line without a style or list type counts as no list, just like "none". A "section" line
    // does count, so both this and `isSelectedLineSection` are true for it.
    const listType = this.getSelectedLine()?.style?.listType;
    return listType !== undefined && listType !== "none";
  }

  isSelectedLineSection = () => this.getSelectedLine()?.style?.listType === "section";
  isListTypeSkip = () => Boolean(this.getSelectedLine()?.style?.listTypeSkip);
  /**
   * The index is that of the leaf, so the start of a line nested in a cell counts as well as the
   * start of a root line.
   */
  isCursorBeginInTextLine = () =>
    this.isTextModeSelected() && !this.isInSelection() && this.leafCursorSelected?.charIndex === 0;

  // Tables

  isAtTabularCell = () => Boolean(this.detectionResult.isAtTabularCell);
  isLastTabularCell = () => Boolean(this.detectionResult.isLastTabularCell);
  isAtTabularCellPreferSingleLine = () =>
    Boolean(this.detectionResult.isAtTabularCellPreferSingleLine);
  isTableSelected = () => this.detectionResult.selectedTableBlock !== undefined;
  isInsideLatexTable = () => this.detectionResult.selectedLatexTableBlock !== undefined;
  isTabularCellsSelected = () => this.detectionResult.selectedTabularCellKeys !== undefined;
  getTabularCellKeysSelected = () => this.detectionResult.selectedTabularCellKeys ?? [];
  isPlotCasesSelected = () => Boolean(this.detectionResult.isAtPlotCases);
  findBinomSelected = () => this.detectionResult.selectedBinomBlock;
  quickRowColumnInsertionSupport = () => Boolean(this.detectionResult.quickRowColumnInsertSupport);
  isCellsMergable(): boolean {
    // Merging takes a table that the scan found mergeable and at least two cells; only then is
    // `tableOps` asked whether these keys can be joined.
    const table = this.detectionResult.selectedMergeableTabularBlock;
    const keys = this.getTabularCellKeysSelected();
    return table !== undefined && keys.length > 1 && tableOps.isMergable(keys, table);
  }

  isMergedCell(): boolean {
    // Outside a grid the empty object leaves `block` and `key` undefined, and the answer falls
    // through to false.
    const { block, key } = this.findCellScope() ?? {};
    const cell = key === undefined ? undefined : block?.elements[key];
    return Boolean(cell?.colSpan || cell?.rowSpan);
  }

  /** The grid around the caret, which may stand deeper in its cell, as in a formula there. */
  findGridAround = (): CompositeBlock | undefined => this.findCellScope()?.block;

  /**
   * Looks for the innermost scope whose key has the form of a cell key. Deeper scopes with other
   * keys, such as a fraction within the cell, are passed over rather than ending the search.
   */
  private findCellScope = () =>
    this.getScopes().findLast(({ key }) => tabularKeys.isKeyInTabularFormat(key));

  // Composites

  findNextElementNameOfComposite(): string | null {
    // The last scope is the composite closest to the caret. Its key is where the iterator starts;
    // a caret directly in a root line has no scope and gives null.
    const scope = this.getScopes().at(-1);
    return scope ? compositeElementIterator.next(scope.block, scope.key) : null;
  }

  findPreviousElementNameOfComposite(): string | null {
    const scope = this.getScopes().at(-1);
    return scope ? compositeElementIterator.previous(scope.block, scope.key) : null;
  }

  private getScopes(): readonly RouteScope[] {
    // An empty list is kept as well, since `??=` computes only while the field is undefined.
    this.scopes ??= collectScopes(this.model, this.getJointSelected());
    return this.scopes;
  }
}

/**
 * Follows the route down from the root. For a first level with key "a" and a second level without
 * a key, it records the composite with "a", enters `elements["a"]`, then stops at the second
 * level: one scope.
 */
function collectScopes(model: EditorModel, route: CursorRoute | undefined): readonly RouteScope[] {
  const scopes: RouteScope[] = [];
  let editor: EditorModel | undefined = model;
  const levels: CursorRoute[] = [];
  for (let level = route; level && editor; level = level.selected) {
    const { key, lineIndex, charIndex } = level;
    const block = modelQueries.getBlockFromLineCharIndex(editor, lineIndex, charIndex);
    // The walk ends here instead of skipping a level, because the line and character indexes of a
    // deeper level mean something only within the element entered just before.
    if (key === undefined || block?.type !== "composite") break;
    scopes.push({ block, key });
    levels.push(level);
    // If the block has no element under this key, `editor` becomes undefined and the loop ends,
    // with this scope still in the list.
    editor = block.elements[key];
  }
  return scopes;
}

function isInlineMathArea(block: CompositeBlock): boolean {
  // Either sign is enough: the block's text or its kind.
  return block.text === "\\inline-math" || blockKinds.isInlineMath(block);
}
