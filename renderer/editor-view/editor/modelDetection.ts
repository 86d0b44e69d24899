/*
 * Walks down the caret's route from the root model and gathers what its place means. `scan` makes
 * one result object, and `traverseDown` calls itself for the element that the route enters,
 * writing into the same object, so outer findings stay unless a deeper step overwrites them. Flags
 * about ancestors can come from any step. Flags about the innermost composite and its table are
 * set where the route names several cells or where its next step is the last one.
 */
import { blockKinds } from "../../model/records/blockKinds.ts";
import { idGenerator } from "../../model/records/idGenerator.ts";
import { modelQueries } from "../../model/records/modelQueries.ts";
import { placeRules } from "../../model/records/placeRules.ts";
import type {
  CompositeBlock,
  CursorRoute,
  EditorModel,
  LineModel,
  TabularBlock,
} from "../../model/records/types.ts";
import { tabularKeys } from "../../model/tables/tabularKeys.ts";

/** What the place of the caret means for keys, menus and pastes. */
export interface DetectionResult {
  // Anywhere on the way to the caret
  insideDiagram?: boolean;
  insideRawLatex?: boolean;
  insideTextSymbol?: boolean;
  insideTheorem?: boolean;
  insideZSpec?: boolean;
  // Of the innermost composite
  isTextMode?: boolean;
  isRestrictedTextMode?: boolean;
  isAtCaption?: boolean;
  isAtTextModeGroup?: boolean;
  isAtUnderlineSection?: boolean;
  isAtBoxedContainer?: boolean;
  isAtExercise?: boolean;
  isAtSubSuperScript?: boolean;
  isAtLongDivision?: boolean;
  insideCodeSection?: boolean;
  insideCodeSectionDarkTheme?: boolean;
  // Tables
  isAtTabularCell?: boolean;
  isLastTabularCell?: boolean;
  isAtTabularCellPreferSingleLine?: boolean;
  isAtPlotCases?: boolean;
  quickRowColumnInsertSupport?: boolean;
  selectedTableBlock?: CompositeBlock;
  selectedMergeableTabularBlock?: TabularBlock;
  selectedBinomBlock?: CompositeBlock;
  selectedLatexTableBlock?: CompositeBlock;
  /**
   * Filled from the route's `keys`, so a caret inside a single cell leaves it unset.
   */
  selectedTabularCellKeys?: readonly string[];
  // The leaf
  isRootLineSelected?: boolean;
  /**
   * The line where the route ends. With cells selected through `keys` and no deeper step, that is
   * the line holding their table.
   */
  selectedLine?: LineModel;
}

export interface DetectionInput {
  readonly model: EditorModel;
  readonly joinSelected: CursorRoute | undefined;
  readonly isCursorControlled: boolean;
}

export const modelDetection = {
  scan(input: DetectionInput): DetectionResult {
    const result: DetectionResult = {};
    // Without a route the result stays empty: its flags are then undefined, not false.
    if (input.joinSelected) traverseDown(input.model, input.joinSelected, input, result);
    return result;
  },
};

function traverseDown(
  editor: EditorModel,
  route: CursorRoute,
  input: DetectionInput,
  result: DetectionResult,
): void {
  const line = editor.lines[route.lineIndex];
  if (!route.selected) {
    // A caret directly in a root line enters no composite, so `detectInnermost` never runs for it
    // and text mode is set here. Selected cells are left out, as their table decides.
    if (editor === input.model && !route.keys) {
      result.isTextMode = true;
      result.isRootLineSelected = true;
    }
    if (line) result.selectedLine = line;
  }
  // Runs before the block is looked up, so the key counts even if the route no longer finds its
  // block.
  if (route.key !== undefined) detectByKey(route.key, result);
  if (route.keys) result.selectedTabularCellKeys = route.keys;

  const block = line && modelQueries.blockFromIndex(line, route.charIndex)?.block;
  if (!block) return;
  const inner = route.selected;
  // True when the next step is the route's end. For `{ key: "theorem", selected: { lineIndex: 0,
  // charIndex: 3 } }` the inner route has no `selected`, so this block is the innermost composite.
  const isAtLeaf = inner !== undefined && !inner.selected;
  const entered = block.type === "composite" ? block : undefined;
  const element = route.key === undefined ? undefined : entered?.elements[route.key];

  if (entered && (inner || route.keys) && blockKinds.isZSpec(entered)) result.insideZSpec = true;
  if (entered && route.keys) {
    detectTable(entered, route.keys, input, result);
    detectInnermost(entered, route, result);
  } else if (entered && isAtLeaf) {
    // A caret within one cell is treated like a selection of just that cell.
    if (route.key !== undefined && tabularKeys.isKeyInTabularFormat(route.key)) {
      detectTable(entered, [route.key], input, result);
    }
    detectInnermost(entered, route, result);
  }
  if (inner && element) traverseDown(element, inner, input, result);
}

function detectByKey(key: string, result: DetectionResult): void {
  if (key === "theorem") result.insideTheorem = true;
  else if (key === "textValue") result.insideTextSymbol = true;
  else if (key === "rawLatexValue") result.insideRawLatex = true;
  else if (idGenerator.isStrictDiagramEditorId(key)) result.insideDiagram = true;
}

function detectTable(
  block: CompositeBlock,
  keys: readonly string[],
  input: DetectionInput,
  result: DetectionResult,
): void {
  const [onlyKey] = keys;
  const isBinom = blockKinds.isBinom(block);
  // Its two cells are elements like those of a fraction: no rows come or go.
  if (!isBinom && keys.length === 1 && onlyKey !== undefined) {
    const { row, column } = tabularKeys.getTabularCellIndexFromKey(onlyKey);
    const table = block as TabularBlock;
    result.isAtTabularCell = true;
    result.isAtTabularCellPreferSingleLine = blockKinds.isTabularPreferCellAsSingleLine(block);
    // Indexes count from 0 and the sizes from 1: in a table of 2 rows and 3 columns, row 1 and
    // column 2 give 2 === 2 and 3 === 3.
    result.isLastTabularCell = row + 1 === table.row && column + 1 === table.column;
  }
  const isTable = blockKinds.isTable(block);
  const isLatexTable = blockKinds.isLatexTable(block);
  if (isTable) result.selectedTableBlock = block;
  if (isLatexTable) result.selectedLatexTableBlock = block;
  if (isTable || isLatexTable) result.selectedMergeableTabularBlock = block as TabularBlock;
  if (isBinom) result.selectedBinomBlock = block;
  if (blockKinds.isPlotCases(block)) result.isAtPlotCases = true;
  // What is left are the other tabular blocks, and these only while the cursor is not controlled.
  if (!isTable && !isLatexTable && !isBinom && !input.isCursorControlled) {
    result.quickRowColumnInsertSupport = true;
  }
}

/** What keys and menus ask about some composites when the caret is directly in them. */
const innermostFlags: Readonly<Record<string, DetectionResult>> = {
  "\\text-mode-group": { isAtTextModeGroup: true },
  "\\underline-section": { isAtUnderlineSection: true },
  "\\boxed-container": { isAtBoxedContainer: true },
  "\\exercise": { isAtExercise: true },
  "\\code-section": { insideCodeSection: true },
  "\\super-script": { isAtSubSuperScript: true },
  "\\sub-script": { isAtSubSuperScript: true },
  "\\longdivision": { isAtLongDivision: true },
};

function detectInnermost(
  block: CompositeBlock,
  { key = "", keys }: CursorRoute,
  result: DetectionResult,
): void {
  // A block without an entry adds nothing, since assigning undefined changes no field.
  Object.assign(result, innermostFlags[block.text]);
  // Of several selected cells, the first one stands for the rest.
  const kind = placeRules.kindInside(block, keys?.[0] ?? key);
  // Assigned even when false, so that the innermost composite has the last word.
  result.isTextMode = kind !== "math" && !blockKinds.isTextSymbol(block);
  result.isRestrictedTextMode = kind === "inline-only" || kind === "raw-latex";
  result.isAtCaption = key === "caption";
  if (blockKinds.isCodeSection(block)) {
    result.insideCodeSectionDarkTheme =
      (block as CompositeBlock & { theme?: string }).theme === "tomorrow-night";
  }
}
