import { stepOutMover } from "../editor-input/arrows/stepOutMover.ts";
import type { ContainerModel } from "../editor-view/editor/ContainerModel.ts";
import { getShownLine } from "../model/numbering/getShownLine.ts";
import { modelQueries } from "../model/records/modelQueries.ts";
import type { LineAlign, LineModel, ListType, ParagraphSpacing } from "../model/records/types.ts";
import { blockStyles } from "../model/styles/blockStyles.ts";

/** The kinds of places of the caret that differ in what can be set of its line. */
export type LineContextKind =
  | "list-bullet"
  | "root"
  | "table"
  | "latex-table"
  | "text-mode-grouping"
  | "boxed-container"
  | "exercise"
  | "underline-section"
  | "at-caption"
  | "inside-diagram-text"
  | "restricted-text"
  | "none";

/** The caret's line as the toolbar shows it. */
export interface LineInfo {
  readonly listType: ListType;
  readonly maxIndentIndex: number;
  readonly align: LineAlign;
  readonly indentIndex: number;
  readonly lineHeight?: number | undefined;
  readonly listItemResetIndex?: number | undefined;
  /** Whether the line can be aligned where its kind of place leaves that open. */
  readonly allowAlign: boolean;
  readonly pSpacing?: ParagraphSpacing | undefined;
  /** Lists are made within a cell, not of several selected ones. */
  readonly areCells?: boolean;
}

export interface LineContext {
  readonly kind: LineContextKind;
  readonly lineInfo: LineInfo;
}

const nullLineInfo: LineInfo = {
  align: "left",
  indentIndex: 0,
  listType: "none",
  maxIndentIndex: blockStyles.getMaxLineIndentLevel(),
  allowAlign: false,
};

type Description = (cm: ContainerModel) => LineInfo | undefined;

/** The first whose test holds describes the caret's place. */
const contexts: readonly {
  readonly kind: LineContextKind;
  readonly holds: (cm: ContainerModel) => boolean;
  readonly describe: Description;
}[] = [
  { kind: "list-bullet", holds: (cm) => cm.isListBulletSelected(), describe: describeMarker },
  { kind: "root", holds: (cm) => cm.isRootLineSelected(), describe: describeLine },
  { kind: "table", holds: (cm) => cm.isTableSelected(), describe: describeLine },
  { kind: "latex-table", holds: (cm) => cm.isInsideLatexTable(), describe: describeLatexCell },
  { kind: "text-mode-grouping", holds: (cm) => cm.isAtTextModeGroup(), describe: describeLine },
  { kind: "boxed-container", holds: (cm) => cm.isAtBoxedContainer(), describe: describeLine },
  { kind: "exercise", holds: (cm) => cm.isAtExercise(), describe: describeLine },
  {
    kind: "underline-section",
    holds: (cm) => cm.isAtUnderlineSection(),
    describe: describeWithoutList,
  },
  { kind: "at-caption", holds: (cm) => cm.isAtCaption(), describe: describeWithoutList },
  {
    kind: "inside-diagram-text",
    holds: (cm) => cm.isInsideDiagram() && cm.isTextModeSelected(),
    describe: describeWithoutList,
  },
  {
    kind: "restricted-text",
    holds: (cm) => cm.isRestrictedTextMode() || cm.isInsideTheorem(),
    describe: describeWithoutList,
  },
];

/** Tells what the toolbar offers at the caret, and what it shows as set. */
export const lineContext = {
  /** Where nothing can be set. */
  none: { kind: "none", lineInfo: nullLineInfo } satisfies LineContext,

  describe(cm: ContainerModel): LineContext {
    const around = cm.isAtSubSuperScript() ? stepOutMover.move(cm) : undefined;
    if (around?.isAtCaption()) return lineContext.describe(around);
    const context = contexts.find(({ holds }) => holds(cm));
    const lineInfo = context?.describe(cm);
    if (!context || !lineInfo) return lineContext.none;
    const isFixed = cm.isInsideRawLatex() || cm.isAtSubSuperScript();
    return {
      kind: context.kind,
      lineInfo: isFixed ? { ...lineInfo, allowAlign: false } : lineInfo,
    };
  },
};

function describeLine(cm: ContainerModel): LineInfo {
  const line = getCaretLine(cm);
  const listType = line?.style?.listType ?? "none";
  return {
    ...describeWithoutList(cm),
    listType,
    maxIndentIndex: blockStyles.getMaxIndentLevelByListType(listType),
    listItemResetIndex: line?.style?.listItemResetIndex,
    areCells: cm.isTabularCellsSelected(),
  };
}

/** The list buttons show what the marker is, and a press on the pressed one ends the list. */
function describeMarker(cm: ContainerModel): LineInfo {
  return { ...describeLine(cm), allowAlign: false };
}

function describeWithoutList(cm: ContainerModel): LineInfo {
  const line = getCaretLine(cm);
  return {
    listType: "none",
    maxIndentIndex: blockStyles.getMaxIndentLevelByListType("none"),
    align: blockStyles.getLineAlign(line?.style, "left"),
    indentIndex: line ? (line.style?.indentIndex ?? 0) : 0,
    lineHeight: line?.style?.lineHeightEm,
    allowAlign: true,
    pSpacing: line?.style?.pSpacing,
  };
}

/** There the cell is aligned, not its lines. */
function describeLatexCell({ model, cursorSelected: route }: ContainerModel): LineInfo | undefined {
  const table = route && modelQueries.findTabularBlock(model, route);
  const leaf = route && modelQueries.findLeafSelected(route);
  const key = leaf?.keys?.[0] ?? (route && modelQueries.findLeafParentSelected(route)?.key);
  const cell = key === undefined ? undefined : table?.elements[key];
  if (!cell) return undefined;
  return {
    listType: "none",
    maxIndentIndex: blockStyles.getMaxIndentLevelByListType("none"),
    align: blockStyles.getLatexTableCellStyle(cell, "align") as LineAlign,
    indentIndex: 0,
    allowAlign: true,
  };
}

/** With the level that it shows. */
function getCaretLine({ model, cursorSelected: route }: ContainerModel): LineModel | undefined {
  const lines = route && modelQueries.getSelectedEditor(model, route)?.lines;
  const index = route ? modelQueries.findLeafSelected(route).lineIndex : 0;
  return lines?.[index] && getShownLine(lines, index);
}
