import { blockContents } from "../records/blockContents.ts";
import { blockUtils } from "../records/blockUtils.ts";
import type { Block, BlockStyle, CompositeBlock, LineModel } from "../records/types.ts";
import { annotationStyles } from "./annotationStyles.ts";
import { blockStyles } from "./blockStyles.ts";
import { listBulletService } from "./listBulletService.ts";

/** A change of style, as `selectionOps` applies it to everything that is selected. */
export interface StyleAction {
  modifyStyle(block: Block): Block;
  /** For mathematics in a text selection, which is styled as a whole. */
  modifyRootStyleForMath(block: CompositeBlock): CompositeBlock;
  /** For a line whose bullet is selected with it. */
  modifyPrefix(line: LineModel): LineModel;
}

/** Sets one key; without value it takes the key away. */
export function addStyleAction<K extends keyof BlockStyle>(
  key: K,
  value: BlockStyle[K],
): StyleAction {
  const isForBullets = listBulletService.getSupportedStyleNames().includes(key);
  return {
    modifyStyle: (block) => blockStyles.addStyle(block, key, value),
    modifyRootStyleForMath: (block) =>
      blockUtils.addRootStyleForMath(
        colors.includes(key) ? withoutInner([key], block) : block,
        key,
        value,
      ),
    modifyPrefix: (line) =>
      isForBullets ? blockStyles.addStyleForBulletLine(line, key, value) : line,
  };
}

/** Gives everything one look. */
export function overrideStyleAction(style: BlockStyle = {}): StyleAction {
  const bulletStyle = Object.fromEntries(
    listBulletService.getSupportedStyleNames().map((name) => [name, style[name]]),
  ) as BlockStyle;
  return {
    modifyStyle: (block) => blockStyles.overrideStyle(block, style),
    modifyRootStyleForMath: (block) =>
      blockUtils.overriddeRootStyleForMath(withoutInner(colors, block), style),
    modifyPrefix: (line) =>
      blockStyles.setLineStyle(line, "listBulletStyle", blockStyles.normalizeStyle(bulletStyle)),
  };
}

/** Clears the formatting. Links and annotations are content and stay. */
export const clearStyleAction: StyleAction = {
  modifyStyle: (block) => keepOfStyle(block, { hyperLink: block.style?.hyperLink }),
  modifyRootStyleForMath: (block) => keepOfStyle(withoutInner(colors, block), {}),
  modifyPrefix: (line) => keepOfStyle(line, {}),
};

const colors: readonly (keyof BlockStyle)[] = ["bgColor", "color"];

/** Those in a formula would outlast what the text around it gets. Its fonts have a meaning of their own. */
function withoutInner(names: readonly (keyof BlockStyle)[], formula: CompositeBlock) {
  const none = Object.fromEntries(names.map((name) => [name, undefined]));
  return blockContents.map(formula, (editor) =>
    blockContents.mapBlocks(editor, (block) =>
      names.some((name) => block.style?.[name])
        ? blockStyles.withStyle(block, { ...block.style, ...none })
        : block,
    ),
  );
}

function keepOfStyle<T extends Block | LineModel>(record: T, kept: BlockStyle): T {
  if (!record.style) return record;
  return blockStyles.withStyle(record, {
    ...kept,
    ...annotationStyles.pickAnnotationStyles(record.style),
  });
}
