// A figure of one picture comes in as that picture with its caption, and so does a picture alone in the
// middle or at an edge of the page. Its file lies beside the LaTeX text, where the program can't see it,
// so the block keeps the command until the user gives it one.
import { modelFactory } from "../../model/records/modelFactory.ts";
import type { Block, CompositeBlock } from "../../model/records/types.ts";
import { findGroupEnd } from "./latexGroups.ts";
import { toPoints } from "./latexLengths.ts";

/** Before the pictures of a figure that has several, in braces. No text has such a sign. */
export const joinedPictures = "\\\ufdd2";

export const figures = /^(?:sideways)?figure\*?$/;
const figureEnd = /\\end\s*\{(?:sideways)?figure\*?\}/;
const alignEnd = /\\end\s*\{(?:center|flushleft|flushright)\}/;
const longestFigure = 30_000;
const longestAligned = 2000;

const captionStart = /\\caption(?:\*|of\s*\{figure\})?\s*(?:\[[^\]]{0,500}\]\s*)?\{/;
const layout =
  /[\s~{}]|\\(?:\\|centering|centerline|center|small|footnotesize|hfill?|q?quad|par|noindent|leavevmode)(?![a-zA-Z])|\\(?:[vh]space\*?|label|(?:begin|end)(?=\s*\{center\}))\s*\{[^{}]*\}/;
const picture = /\\includegraphics\*?\s*(?:\[[^\]]{0,500}\]\s*){0,2}\{[^{}]*\}/;
const onePicture = new RegExp(`^(?:${layout.source})*${picture.source}(?:${layout.source})*$`);

const onlyLayout = new RegExp(`^(?:${layout.source})*$`);
/** Nothing of it is text or a picture. */
export const isLayout = (text: string): boolean => onlyLayout.test(text);

/** @param start behind "\begin" and the name of the environment */
export function isPlainFigure(text: string, start: number, name = "figure"): boolean {
  const isFigure = figures.test(name);
  const ahead = text.slice(start, start + (isFigure ? longestFigure : longestAligned));
  const end = (isFigure ? figureEnd : alignEnd).exec(ahead)?.index;
  if (end === undefined) return false;
  const body = ahead.slice(0, end).replace(/^\s*\[[^\]]{0,500}\]/, "");
  if (body.includes(joinedPictures)) return true;
  const caption = captionStart.exec(body);
  if (!caption) return onePicture.test(body);
  // An alignment with another caption belongs to the figure around it
  if (!isFigure && !caption[0].startsWith("\\captionof")) return false;
  const captionEnd = findGroupEnd(body, caption.index + caption[0].length);
  if (captionEnd === undefined) return false;
  return onePicture.test(body.slice(0, caption.index) + body.slice(captionEnd + 1));
}

export const isBoxedFigure = (text: string, start: number): boolean =>
  text.slice(start, start + longestAligned).includes("\\captionof{figure}");

const boxedTable = /\s*\\(?:begin\{tabular\}|captionof\{table\})/y;
const alignEdge = /\\(begin|end)\s*\{(?:center|flushleft|flushright)\}/g;
const longestTable = 20_000;

/** Inside a box, where nothing floats, the program writes a table with its caption so. */
export function isBoxedTable(text: string, start: number): boolean {
  boxedTable.lastIndex = start;
  if (!boxedTable.test(text)) return false;
  const ahead = text.slice(start, start + longestTable);
  let depth = 1;
  for (const { 1: side, index } of ahead.matchAll(alignEdge)) {
    depth += side === "begin" ? 1 : -1;
    if (depth === 0) return ahead.slice(0, index).includes("\\captionof{table}");
  }
  return false;
}

/** In points, of LaTeX's usual page. */
const lineWidth = 345;
const pixelsPerPoint = 4 / 3;

/** The block of a picture that only its command tells of. */
export function createPicture(
  { text: latex }: Block,
  command: "\\image-container" | "\\inline-image" = "\\image-container",
): CompositeBlock {
  const [, share, width = ""] =
    /[[,\s]width\s*=\s*(?:([\d.]*)\s*\\(?:text|line|column|h)(?:width|size)|([^,\]]*))/.exec(
      latex,
    ) ?? [];
  const points = share === undefined ? toPoints(width) : Number(share || 1) * lineWidth;
  const isOne = /^\\includegraphics(?![\s\S]*\\includegraphics)/.test(latex);
  const shown = isOne ? Math.min(Math.max(points ?? 225, 40), lineWidth) : lineWidth;
  const pixels = Math.round(shown * pixelsPerPoint);
  return {
    ...modelFactory.createComposite(command),
    align: "center",
    imageSize: { width: pixels, height: Math.round(pixels * 0.6) },
    latex,
    scaleOption: "width",
    url: "",
  } as CompositeBlock;
}
