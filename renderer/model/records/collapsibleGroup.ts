import { modelFactory } from "./modelFactory.ts";
import type { CompositeBlock, CursorRoute, EditorModel, LineModel } from "./types.ts";

/** A part of the document that can be folded to a short placeholder, which the user may edit. */
export interface CollapsibleBlock extends CompositeBlock {
  readonly collapsed?: boolean | undefined;
  /** What does not show: the content while folded, else the placeholder. */
  readonly hiddenData?: EditorModel | undefined;
}

type Mode = "math" | "text";

const placeholder = " ? ";

export const collapsibleGroupHelper = {
  isCollapsed: (block: CollapsibleBlock): boolean => !!block.collapsed,
  getCompositeBlockClassName: () => "group-symbol-collapsed",

  /** The folded or unfolded block, and where the caret goes in it. */
  toggleShowHide(
    block: CollapsibleBlock,
    mode: Mode,
  ): { readonly data: CollapsibleBlock; readonly selected: CursorRoute } {
    const value = block.hiddenData ?? createEmptyTextElement(mode);
    const data = {
      ...block,
      elements: { ...block.elements, value },
      collapsed: !block.collapsed,
      hiddenData: block.elements.value,
    };
    const charIndex = isUntouchedPlaceholder(value) ? placeholder.length - 1 : 0;
    return {
      data,
      selected: { lineIndex: 0, charIndex: 0, key: "value", selected: { lineIndex: 0, charIndex } },
    };
  },

  /** Older documents have the summary as an element of its own. The block is put right in place, as
   * a damaged one is: this is no edit. */
  upgrade(block: CollapsibleBlock): void {
    const { collapsedValue, textValue, ...elements } = block.elements;
    const summary = textValue
      ? { ...textValue, lines: assignDefaultStyle(textValue.lines, "text") }
      : collapsedValue;
    if (!summary) return;
    const { value } = elements;
    Object.assign(block, {
      elements: { ...elements, value: block.collapsed ? summary : value },
      hiddenData: block.collapsed ? value : summary,
    });
  },
};

function createEmptyTextElement(mode: Mode): EditorModel {
  const editor = modelFactory.createOneTextEditor(placeholder);
  return { ...editor, lines: assignDefaultStyle(editor.lines, mode) };
}

/** The lines in the look of a placeholder, whatever style they had. */
function assignDefaultStyle(lines: readonly LineModel[], mode: Mode): readonly LineModel[] {
  return lines.map((line) => ({
    ...line,
    ...(mode === "text" && { style: { align: "center" } }),
    blocks: line.blocks.map((block) => ({ ...block, style: { color: "rgb(128, 128, 128)" } })),
  }));
}

function isUntouchedPlaceholder(editor: EditorModel): boolean {
  const blocks = editor.lines[0]?.blocks ?? [];
  return blocks.length === 1 && blocks[0]?.text === placeholder;
}
