import type { SelectionRange } from "../edit/SelectionRange.ts";
import { mathFontTables } from "../fonts/mathFontTables.ts";
import { rounding } from "../geometry/rounding.ts";
import { blockKinds } from "../records/blockKinds.ts";
import { modelQueries } from "../records/modelQueries.ts";
import { theoremRules } from "../records/theoremRules.ts";
import type {
  Block,
  BlockStyle,
  ColorValue,
  CompositeBlock,
  EditorModel,
  FontSizeValue,
  LineAlign,
  LineModel,
  LineStyle,
  ListType,
  TabularBlock,
  TextDirection,
  TextFontKey,
  TheoremInfo,
} from "../records/types.ts";
import { tableOps } from "../tables/tableOps.ts";
import { annotationStyles } from "./annotationStyles.ts";
import { colorUtils } from "./colorUtils.ts";
import { emptyLineFormat } from "./emptyLineFormat.ts";
import { fontSizeResolver } from "./fontSizeResolver.ts";
import { listBullets } from "./listBullets.ts";
import { StyleAccumulator } from "./StyleAccumulator.ts";

/** The part of a style attribute that formatting of the document sets. */
export interface CssStyle {
  fontFamily?: string;
  fontSize?: string | number;
  fontWeight?: "bold" | "normal";
  fontStyle?: "italic" | "normal";
  textDecoration?: string;
  color?: string;
  stroke?: string;
  borderColor?: string;
  fill?: string;
  backgroundColor?: string;
}

type Decoration = string | false | null | undefined;
type Style = BlockStyle | null | undefined;

const linkColor = "#1a73e8";
const unstyled: CssStyle = {};

/** A font size that differs over a selection shows as blank in the toolbar; other keys vanish. */
const reportedKeys = ["fontSize"];

/** Reads and writes the formatting of blocks, lines and cells, and turns it into CSS. */
export const blockStyles = {
  // Lines
  getLineStyle,
  setLineStyle: <K extends keyof LineStyle>(line: LineModel, key: K, value: LineStyle[K]) =>
    withStyle(line, { ...line.style, [key]: value }),
  setListType,
  isItem: ({ style }: LineModel): boolean => listBullets.isBulletListType(style?.listType),
  /** Whether it belongs to the item above it. */
  isPart: (line: LineModel): boolean => blockStyles.isItem(line) && !!line.style?.listTypeSkip,
  /** The line as a part of the item above it, without a mark of its own. */
  goOnWithItem: (line: LineModel, item = line): LineModel =>
    withStyle(line, {
      ...item.style,
      ...line.style,
      listTypeSkip: true,
      listItemResetIndex: undefined,
    }),
  /** The line as an item of its own, if it was a part of one. */
  beginItem: (line: LineModel): LineModel =>
    line.style?.listTypeSkip ? withStyle(line, { ...line.style, listTypeSkip: undefined }) : line,
  /** Text that stands at the side where it began goes to the other one. */
  setTextDirection(line: LineModel, textDirection: TextDirection | undefined): LineModel {
    const { align, textDirection: before } = line.style ?? {};
    const isAtStart = !align || align === (before === "rtl" ? "right" : "left");
    const start = textDirection === "rtl" ? "right" : undefined;
    return withStyle(line, { ...line.style, textDirection, align: isAtStart ? start : align });
  },
  getLineAlign: (
    settings: { readonly align?: LineAlign | undefined } | undefined,
    defaultValue: LineAlign,
  ): LineAlign => settings?.align ?? defaultValue,
  addStyleForBulletLine: <K extends keyof BlockStyle>(
    line: LineModel,
    key: K,
    value: BlockStyle[K],
  ): LineModel =>
    blockStyles.setLineStyle(
      line,
      "listBulletStyle",
      normalizeStyle({ ...line.style?.listBulletStyle, [key]: value }),
    ),

  // Indents count from 0. Lists have a marker, sections a number for each of their levels.
  getMaxIndentLevelByListType,
  getMaxLineIndentLevel: () => 4,
  getMaxNestedListLevel: () => 3,
  getMaxNestedSectionLevel: () => 2,

  // Blocks
  safeGetBlockStyle: <K extends keyof BlockStyle>(
    block: Block | undefined,
    key: K,
  ): BlockStyle[K] | undefined => block?.style?.[key],
  hasHyperLink: (block: Block | undefined): boolean => !!block?.style?.hyperLink,
  addStyle: <T extends { readonly style?: object | undefined }>(
    record: T,
    key: string,
    value: unknown,
  ): T => ({ ...record, style: { ...record.style, [key]: value } }),
  normalizeStyle,
  withStyle,
  /** The first style over the second. */
  mergeStyle(style: Style, base: Style): BlockStyle | undefined {
    if (!style || !base) return style ?? base ?? undefined;
    return { ...base, ...normalizeStyle(style) };
  },
  overrideStyle,
  mergeWithAncestorBlockStyles,
  /** What switches a key off: where a surrounding block sets it, only an explicit "no" does. */
  getUnsetValue: (styleCascadeContext: string | undefined): false | undefined =>
    styleCascadeContext === "inherit" ? false : undefined,

  getHtmlFromBlockStyle,
  getHtmlFromStyle: (
    block: { readonly style?: BlockStyle | undefined },
    inheritedDecoration?: Decoration,
    baseMathFont?: string,
    baseTextFont?: TextFontKey,
  ): CssStyle =>
    getHtmlFromBlockStyle(block.style, false, inheritedDecoration, baseMathFont, baseTextFont),
  getHtmlFromStyleForBullet,
  getSharedTypeface,
  basicMathStyle,

  // Selections
  getIntersectStyle,
  setStyleForTabular: (table: TabularBlock, keys: readonly string[], key: string, value: unknown) =>
    tableOps.modifyEditors(table, keys, (cell) => blockStyles.addStyle(cell, key, value)),
  /** Cells are centred unless they say otherwise, as in the LaTeX that is written of them. */
  getLatexTableCellStyle: (cell: EditorModel, key: string): unknown =>
    cell.style?.[key] ?? (key === "align" ? "center" : undefined),

  // LaTeX
  lineStyleToLatex,
  styleToLatex,
};

function getLineStyle<K extends keyof LineStyle>(line: LineModel, key: K): LineStyle[K];
function getLineStyle<K extends keyof LineStyle>(
  line: LineModel,
  key: K,
  defaultValue: NonNullable<LineStyle[K]>,
): NonNullable<LineStyle[K]>;
function getLineStyle<K extends keyof LineStyle>(
  line: LineModel,
  key: K,
  defaultValue?: LineStyle[K],
) {
  return line.style?.[key] ?? defaultValue;
}

/**
 * Makes a line an item of a list, or ends that. With `isReset` it takes part in the numbering
 * anew, whatever it did in the list before.
 */
function setListType(
  line: LineModel,
  listType: ListType | null | undefined,
  isReset: boolean,
): LineModel {
  const { indentIndex, ...unindented } = line.style ?? {};
  // The indent of a heading is its level, and means nothing to what it becomes.
  const indent =
    line.style?.listType === "section" && listType !== "section" ? undefined : indentIndex;
  if (!listType || listType === "none") {
    const { listType: _type, listTypeSkip: _skip, ...rest } = unindented;
    const { listItemResetIndex: _reset, listBulletStyle: _bullet, ...style } = rest;
    return withStyle(line, { ...style, indentIndex: indent });
  }
  return withStyle(line, {
    ...line.style,
    listType,
    indentIndex: indent && Math.min(indent, getMaxIndentLevelByListType(listType)),
    ...(isReset && { listTypeSkip: undefined, listItemResetIndex: undefined }),
  });
}

function getMaxIndentLevelByListType(listType: ListType | undefined): number {
  if (!listType || listType === "none") return blockStyles.getMaxLineIndentLevel();
  return listType === "section"
    ? blockStyles.getMaxNestedSectionLevel()
    : blockStyles.getMaxNestedListLevel();
}

/** A record without style has no such key, so that equal records look equal when saved. */
function withStyle<T extends { readonly style?: object | undefined }>(record: T, style: object): T {
  const normalized = normalizeStyle(style);
  if (normalized) return { ...record, style: normalized };
  const { style: _style, ...rest } = record;
  return rest as T;
}

/** The style without keys that hold no value; nothing when no key is left. */
function normalizeStyle<S extends object>(style: S | null | undefined): S | undefined {
  const entries = Object.entries(style ?? {});
  // A decoration of null means "explicitly none".
  const held = entries.filter(([key, value]) =>
    key === "textDecoration" ? value !== undefined : value != null,
  );
  if (held.length === 0) return undefined;
  return held.length === entries.length ? (style as S) : (Object.fromEntries(held) as S);
}

/** Gives a block a new style. It keeps its own link, or has none, and its annotations. */
function overrideStyle<B extends Block>(block: B, newStyle: BlockStyle = {}): B {
  const { hyperLink, ...look } = newStyle;
  const ownLink = block.style?.hyperLink;
  let { color, textDecoration } = look;
  if (hyperLink && !ownLink) {
    color ??= linkColor;
    textDecoration ??= "underline";
  } else if (ownLink && !hyperLink) {
    color ??= "rgb(0, 0, 0)";
    textDecoration ??= false;
  }
  return withStyle(block, {
    ...annotationStyles.stripAnnotationStyles({ ...look, color, textDecoration }),
    hyperLink: ownLink,
    ...annotationStyles.pickAnnotationStyles(block.style),
  });
}

/** What the style leaves open comes from the nearest enclosing block that sets it. */
function mergeWithAncestorBlockStyles(
  style: BlockStyle,
  ancestors: readonly CompositeBlock[],
  theoremInfo: TheoremInfo | undefined,
): BlockStyle {
  let merged = style;
  for (const ancestor of ancestors.filter(blockKinds.styleInheritToChildren).reverse()) {
    const { fontSize: _size, ...inherited } = getInheritedStyle(ancestor, theoremInfo);
    const isAdding = Object.keys(inherited).some((key) => !Object.hasOwn(merged, key));
    if (isAdding) merged = { ...inherited, ...merged };
  }
  return merged;
}

function getInheritedStyle(
  block: CompositeBlock,
  theoremInfo: TheoremInfo | undefined,
): BlockStyle {
  if (!blockKinds.isTheorem(block) || block.style?.isItalic !== undefined) return block.style ?? {};
  const theorem = theoremRules.getTheoremOrDefault(block.theoremKey, theoremInfo);
  return theoremRules.theoremShouldItalic(theoremInfo, theorem)
    ? { ...block.style, isItalic: true }
    : (block.style ?? {});
}

/** The style with what a link adds to it; decorations that mean "none" are left out. */
function getComputedStyle(style: Style): BlockStyle {
  if (!style) return {};
  if (!style.hyperLink && !style.textDecoration) return style;
  const { hyperLink, textDecoration: own, ...computed } = style;
  const textDecoration = hyperLink && own === undefined ? "underline" : own;
  return {
    ...computed,
    ...(hyperLink && { color: style.color ?? linkColor }),
    ...(textDecoration && textDecoration !== "none" && { textDecoration }),
  };
}

function getHtmlFromBlockStyle(
  style: Style,
  isColorOnly = false,
  inheritedDecoration?: Decoration,
  baseMathFont?: string,
  baseTextFont?: TextFontKey,
): CssStyle {
  const inherited = inheritedDecoration === "none" ? undefined : inheritedDecoration;
  if (!style) return inherited ? { textDecoration: inherited } : unstyled;
  const computed = getComputedStyle(style);
  const css: CssStyle = computed.mathType
    ? getMathFontCss(computed.mathType, baseMathFont, baseTextFont)
    : {};

  const isExplicitlyNone = style.textDecoration === null || style.textDecoration === false;
  const decoration = isExplicitlyNone ? "none" : computed.textDecoration || inherited;
  if (decoration) css.textDecoration = decoration;

  if (computed.fontName) css.fontFamily = mathFontTables.textFontFamilyFromKey(computed.fontName);
  fillFontSizeStyle(computed.fontSize, css);
  if (computed.isBold !== undefined) css.fontWeight = computed.isBold ? "bold" : "normal";
  if (computed.isItalic !== undefined) css.fontStyle = computed.isItalic ? "italic" : "normal";

  if (computed.color) {
    css.color = colorUtils.getHtmlColor(computed.color);
    // Symbols that are drawn take their colour from these.
    if (!isColorOnly) css.stroke = css.borderColor = css.fill = css.color;
  }
  return computed.bgColor ? { ...colorUtils.getGroundStyle(computed.bgColor), ...css } : css;
}

/** An underline is not drawn on bullets. */
function getHtmlFromStyleForBullet(line: LineModel): CssStyle {
  const style = line.style?.listBulletStyle;
  const css = getSharedTypeface(line);
  if (!style) return css;
  if (style.color) css.color = colorUtils.getHtmlColor(style.color);
  if (style.textDecoration === "line-through") css.textDecoration = "line-through";
  if (style.fontName) css.fontFamily = mathFontTables.textFontFamilyFromKey(style.fontName);
  fillFontSizeStyle(style.fontSize, css);
  if (style.isBold) css.fontWeight = "bold";
  if (style.isItalic) css.fontStyle = "italic";
  return css;
}

/** For the number or name before the line: the typeface that all of its text has. */
function getSharedTypeface(line: LineModel | undefined): CssStyle {
  const { fontName } = intersectStyles(line?.blocks ?? [], true) as BlockStyle;
  return fontName ? { fontFamily: mathFontTables.textFontFamilyFromKey(fontName) } : {};
}

/** The font of a whole math area. */
function basicMathStyle(key: string, baseMathFont?: string): CssStyle {
  const css = getMathFontCss(key, baseMathFont);
  const hasOwnFaces = mathFontTables.mathFontFamilySupportSubFont(baseMathFont);
  return key === "\\boldsymbol" && !hasOwnFaces ? { ...css, fontStyle: "italic" } : css;
}

function getMathFontCss(key: string, family?: string, baseTextFont?: TextFontKey): CssStyle {
  const fontFamily = mathFontTables.mathFontFamilyFromKey(key, family, "characters", baseTextFont);
  if (key === "\\boldsymbol" || key === "\\mathbf") return { fontFamily, fontWeight: "bold" };
  return key === "\\mathit" && !mathFontTables.mathFontFamilySupportSubFont(family)
    ? { fontFamily, fontStyle: "italic" }
    : { fontFamily };
}

function fillFontSizeStyle(value: FontSizeValue | null | undefined, css: CssStyle): void {
  const fontSize = fontSizeResolver.getCssFontSizeStyle(value);
  if (fontSize !== undefined) css.fontSize = fontSize;
}

/**
 * The style that the blocks of a selection share. In text, composites that aren't styled like a
 * letter have a say only where nothing else is selected.
 */
function getIntersectStyle(
  lines: readonly LineModel[],
  range: SelectionRange,
  isTextMode: boolean,
): Record<string, unknown> {
  if (range.isTabularRoute()) return getIntersectStyleForTabular(lines, range, isTextMode);
  const { fromLineIndex, toLineIndex } = range.withoutOuterBreaks(lines);
  const selected = lines.slice(fromLineIndex, toLineIndex + 1);
  return intersectStyles(withWaiting(range.getBlocks(lines), selected), isTextMode);
}

function getIntersectStyleForTabular(
  lines: readonly LineModel[],
  range: SelectionRange,
  isTextMode: boolean,
): Record<string, unknown> {
  const line = lines[range.fromLineIndex];
  const table = line && modelQueries.blockFromIndex(line, range.fromCharIndex)?.block;
  if (table?.type !== "composite") return {};
  const cells = range.getTabularSelectedKeys().map((key) => table.elements[key]);
  const cellLines = cells.flatMap((cell) => cell?.lines ?? []);
  const blocks = cellLines.flatMap((cellLine) => cellLine.blocks);
  return intersectStyles(withWaiting(blocks, cellLines), isTextMode);
}

/** Where nothing is written yet, the lines show what was chosen for them. */
const withWaiting = (blocks: readonly Block[], lines: readonly LineModel[]): readonly Block[] =>
  blocks.length > 0 ? blocks : lines.map(emptyLineFormat.letterOf);

function intersectStyles(blocks: readonly Block[], isTextMode: boolean): Record<string, unknown> {
  const accumulator = new StyleAccumulator(reportedKeys);
  const letters = isTextMode ? blocks.filter(isStyledLikeLetter) : blocks;
  for (const { style } of letters.length > 0 ? letters : blocks) {
    if (accumulator.next(style) === "stop") break;
  }
  return accumulator.end();
}

function isStyledLikeLetter(block: Block): boolean {
  return block.type !== "composite" || blockKinds.isRootCompositeBlockAsTextBlockProperty(block);
}

/** The environment around lines of this list type or alignment. */
function lineStyleToLatex(
  key: "listType" | "align",
  value: ListType | LineAlign | undefined,
): string {
  if (key === "listType") {
    const isNumbered = Array.isArray(value) ? /[a-z0-9]/i.test(value[0]) : value === "order";
    return isNumbered ? "enumerate" : "itemize";
  }
  if (value === "center") return "center";
  return value === "right" ? "flushright" : "flushleft";
}

/** The command that opens a style in math; "{" follows it. A style that math lacks is a group. */
function styleToLatex(key: string, value: unknown): string {
  switch (key) {
    case "mathType":
    case "mathModeType":
      return String(value);
    case "isBold":
      return value ? "\\mathbf" : "";
    case "isItalic":
      return value ? "\\mathit" : "";
    case "textDecoration":
      if (value === "line-through") return "\\cancel";
      return value === "underline" ? "\\underline" : "";
    case "color": {
      const [red, green, blue] = colorUtils.colorToArr(value as ColorValue, colorUtils.blackArr);
      const channels = [red, green, blue].map((channel) => rounding.round2(channel / 255));
      return `\\textcolor[rgb]{${channels.join(",")}}`;
    }
    default:
      return "";
  }
}
