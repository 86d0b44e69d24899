import { blockContents, type HeldEditor } from "../records/blockContents.ts";
import { blockKinds } from "../records/blockKinds.ts";
import { immutableUpdate } from "../records/immutableUpdate.ts";
import { modelQueries } from "../records/modelQueries.ts";
import type { Block, BlockStyle, CursorRoute, EditorModel, LineModel } from "../records/types.ts";
import { annotationStyles } from "./annotationStyles.ts";
import { blockStyles } from "./blockStyles.ts";
import { emptyLineFormat } from "./emptyLineFormat.ts";
import { fontSizeResolver } from "./fontSizeResolver.ts";

const { mapItems, merge, setFromProps } = immutableUpdate;

/** The line with the style that a block around it has given it, for when the block doesn't any longer. */
export function inheritStyle(line: LineModel, around: BlockStyle): LineModel {
  const inherit = (style: BlockStyle | undefined) =>
    blockStyles.normalizeStyle<BlockStyle>({
      ...blockStyles.mergeStyle(style, annotationStyles.stripAnnotationStyles(around)),
      fontSize: fontSizeResolver.getNestedSize(style?.fontSize, around.fontSize),
    });
  const styled = emptyLineFormat.restyle(line, (block) =>
    handStyleDown({ ...block, style: inherit(block.style) }),
  );
  return blockStyles.isItem(line)
    ? blockStyles.setLineStyle(styled, "listBulletStyle", inherit(line.style?.listBulletStyle))
    : styled;
}

/**
 * A table or a box hands its style to its lines, or nobody could take it off a word in there. Links and
 * notes are those of the whole. Theorems style their name and number, too, and keep it.
 */
export function handStyleDown<B extends Block>(block: B): B {
  const style = blockStyles.normalizeStyle(block.style);
  const { hyperLink, ...around } = annotationStyles.stripAnnotationStyles(style) ?? {};
  if (!blockKinds.isTextFrame(block) || Object.keys(around).length === 0) return block;
  const kept = { hyperLink, ...annotationStyles.pickAnnotationStyles(block.style) };
  return blockContents.map(
    blockStyles.withStyle(block, kept),
    (editor) =>
      merge<HeldEditor>(editor, {
        lines: mapItems(editor.lines, (line) => inheritStyle(line, around)),
      }) as typeof editor,
  );
}

/** The same for those around a place that have theirs from LaTeX or an older version. */
export function handStyleDownTo(editor: EditorModel, route: CursorRoute): EditorModel {
  const { charIndex, key = "", keys, lineIndex, selected } = route;
  const line = editor.lines[lineIndex];
  const { block, blockIndex } = (line && modelQueries.blockFromIndex(line, charIndex)) ?? {};
  if (!blockKinds.isComposite(block) || !(selected || keys)) return editor;
  const inner = block.elements[key];
  const opened =
    selected && inner
      ? setFromProps(block, ["elements", key], handStyleDownTo(inner, selected))
      : block;
  return setFromProps(
    editor,
    ["lines", lineIndex, "blocks", blockIndex as number],
    handStyleDown(opened),
  );
}
