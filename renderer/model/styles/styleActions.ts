import { blockContents, type HeldEditor } from "../records/blockContents.ts";
import { blockKinds } from "../records/blockKinds.ts";
import { blockUtils } from "../records/blockUtils.ts";
import { immutableUpdate } from "../records/immutableUpdate.ts";
import { placeRules } from "../records/placeRules.ts";
import type { Block, BlockStyle, CompositeBlock, LineModel } from "../records/types.ts";
import { annotationStyles } from "./annotationStyles.ts";
import { blockStyles } from "./blockStyles.ts";
import { emptyLineFormat } from "./emptyLineFormat.ts";
import { listBulletService } from "./listBulletService.ts";

const { mapItems, merge } = immutableUpdate;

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
    modifyStyle: (block) => blockStyles.addStyle(withoutInner([key], block), key, value),
    modifyRootStyleForMath: (block) =>
      blockUtils.addRootStyleForMath(withoutInner([key], block), key, value),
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
    modifyStyle: (block) => blockStyles.overrideStyle(withoutInner(formats, block), style),
    modifyRootStyleForMath: (block) =>
      blockUtils.overriddeRootStyleForMath(withoutInner(formats, block), style),
    modifyPrefix: (line) =>
      blockStyles.setLineStyle(line, "listBulletStyle", blockStyles.normalizeStyle(bulletStyle)),
  };
}

/** Clears the formatting. Links and annotations are content and stay. */
export const clearStyleAction: StyleAction = {
  modifyStyle: (block) =>
    keepOfStyle(withoutInner(formats, block), { hyperLink: block.style?.hyperLink }),
  modifyRootStyleForMath: (block) => keepOfStyle(withoutInner(formats, block), {}),
  modifyPrefix: (line) => keepOfStyle(line, {}),
};

type Names = readonly (keyof BlockStyle)[];

const colors: Names = ["bgColor", "color"];
const formats: Names = [
  ...colors,
  ...(["fontName", "fontSize", "isBold", "isItalic", "textDecoration"] as const),
];

/**
 * What has such a format inside of a table, a box or a formula would outlast what the text around it gets.
 * Fonts of formulas have a meaning of their own; drawings and notes have a look of their own.
 */
function withoutInner<B extends Block>(names: Names, block: B): B {
  if (block.type !== "composite" || blockKinds.isDiagramBlock(block)) return block;
  return blockContents.map(block, (editor, { key, kind }) => {
    const isFormula = placeRules.kindInside(block, key) === "math";
    const cleared = (isFormula ? colors : formats).filter((name) => names.includes(name));
    if (kind === "footnote" || cleared.length === 0) return editor;
    const lines = mapItems(editor.lines, (line) => clearLine(cleared, line));
    return merge<HeldEditor>(editor, { lines }) as typeof editor;
  });
}

function clearLine(names: Names, line: LineModel): LineModel {
  const none = Object.fromEntries(names.map((name) => [name, undefined]));
  const isStyled = (style: BlockStyle | undefined) =>
    names.some((name) => style?.[name] !== undefined);
  const cleared = emptyLineFormat.restyle(line, (block) =>
    withoutInner(
      names,
      isStyled(block.style) ? blockStyles.withStyle(block, { ...block.style, ...none }) : block,
    ),
  );
  const bullet = line.style?.listBulletStyle;
  if (!isStyled(bullet)) return cleared;
  const listBulletStyle = blockStyles.normalizeStyle({ ...bullet, ...none });
  return blockStyles.setLineStyle(cleared, "listBulletStyle", listBulletStyle);
}

function keepOfStyle<T extends Block | LineModel>(record: T, kept: BlockStyle): T {
  if (!record.style) return record;
  return blockStyles.withStyle(record, {
    ...kept,
    ...annotationStyles.pickAnnotationStyles(record.style),
  });
}
