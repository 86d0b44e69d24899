/*
 * Reduces the editor's selection to a flat record of strings and booleans. The menu chooses its
 * entries by it and compares an earlier record with a new one before it copies or cuts. The
 * container model supplies most of it, the selected diagram only what it allows.
 */
import type { ContainerModel } from "../../editor-view/editor/ContainerModel.ts";
import type { SelectedDiagram } from "../../editor-view/editor/MathEditor.tsx";
import { idGenerator } from "../../model/records/idGenerator.ts";
import type { Block } from "../../model/records/types.ts";

/**
 * The type field decides which of the two places the rest describes.
 */
export type ContextMenuContext = {
  readonly spellcheck: boolean;
  /** A block of the document's own lines is selected as a whole. */
  readonly selectedControlled: boolean;
  /** There is only the caret, which copies nothing and would have Delete take the next letter. */
  readonly isNothingSelected: boolean;
  readonly readOnly: boolean;
  readonly isMathModeSelected: boolean;
  readonly blockInfo: string;
} & (TextPlace | DiagramPlace);

interface TextPlace {
  readonly type: "default";
  readonly symbolCtx:
    | "binom"
    | "plot-cases"
    | "tab-cells"
    | "at-tabular-cell-controlled"
    | "image"
    | "default";
}

interface DiagramPlace {
  readonly type: "diagram";
  /**
   * Counts connections as well, unlike atLeast3EntitiesSelected.
   */
  readonly selectedType: "multiple-entities" | "group-entity" | "default";
  readonly allowRotateFlip: boolean;
  readonly allowArrange: boolean;
  readonly atLeast3EntitiesSelected: boolean;
}

interface CaptureOptions {
  readonly supportSpellCheck: boolean;
  readonly readOnly: boolean;
  readonly diagram: SelectedDiagram | undefined;
}

/** What the menu's entries depend on. Actions are refused when it is no longer what they showed. */
export const contextMenuContextCapture = {
  capture: (cm: ContainerModel, options: CaptureOptions): ContextMenuContext => ({
    spellcheck: options.supportSpellCheck && !cm.isInSelection() && !cm.isCursorControlled,
    selectedControlled: Boolean(cm.cursorSelected?.controlled),
    isNothingSelected: !cm.isInSelection() && !cm.isCursorControlled && !options.diagram,
    readOnly: options.readOnly,
    isMathModeSelected: cm.isMathModeSelected(),
    blockInfo: describeBlock(cm.selectedBlockModel),
    ...findPlace(cm, options.diagram),
  }),

  // Without an earlier context everything passes. Values are compared with ===, which suffices as
  // they are all strings or booleans. Going from text to a diagram already fails on the type,
  // whatever the other fields hold.
  isTheSameCtx: (earlier: ContextMenuContext | undefined, current: ContextMenuContext): boolean =>
    !earlier ||
    Object.entries({ ...earlier, ...current }).every(
      ([key, value]) => earlier[key as keyof ContextMenuContext] === value,
    ),
};

/**
 * A string rather than the block, so that it can be compared directly. Two blocks of the same kind
 * give the same one: every "\\align" block is "#composite-\\align".
 */
function describeBlock(block: Block | undefined): string {
  if (!block) return "#empty";
  if (block.type === "composite") return `#composite-${block.text}`;
  return block.type === "single" ? "#single" : "#text";
}

/**
 * The first match wins, so the order matters: a selected binom inside a table cell is reported as
 * "binom", not as the cell.
 */
function findPlace(
  cm: ContainerModel,
  diagram: SelectedDiagram | undefined,
): TextPlace | DiagramPlace {
  const inText = (symbolCtx: TextPlace["symbolCtx"]): TextPlace => ({ type: "default", symbolCtx });
  if (cm.findBinomSelected()) return inText("binom");
  if (cm.isPlotCasesSelected()) return inText("plot-cases");
  if (cm.isTabularCellsSelected()) return inText("tab-cells");
  if (cm.isAtTabularCell() && !cm.isCursorControlled) return inText("at-tabular-cell-controlled");
  if (cm.isImageContainerSelected || cm.isInlineImageSelected) return inText("image");
  if (!cm.isDiagramSelected) return inText("default");

  // Without selected ids the list is empty and the type is "default".
  const ids = cm.leafCursorSelected?.controlSelectedInfo?.selectedIds ?? [];
  const [id = ""] = ids;
  const isGroup = ids.length === 1 && idGenerator.isDiagramGroupId(id);
  // Two entities and the connection between them are three ids, hence "multiple-entities", but
  // only two entities, which is not yet three.
  const entities = ids.filter((entity) => !idGenerator.isDiagramConnectionId(entity));
  return {
    type: "diagram",
    selectedType: ids.length > 1 ? "multiple-entities" : isGroup ? "group-entity" : "default",
    allowRotateFlip: Boolean(diagram?.allowRequestAction?.("rotate-flip")),
    allowArrange: Boolean(diagram?.allowRequestAction?.("arrange")),
    atLeast3EntitiesSelected: entities.length > 2,
  };
}
