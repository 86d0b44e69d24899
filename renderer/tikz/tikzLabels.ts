/*
 * Turns a diagram label into TikZ paths: one or two outlines for its frame, and a node holding its
 * text or formula. The two exports work independently and return an empty list when there is
 * nothing to draw. For the node, the content comes first, because an empty one without a frame
 * ends the work; anchor, font and transform are then gathered as node options. Text goes through
 * the given LaTeX writer and then through unicodeToTex, and a box width decides whether it stands
 * in a minipage or directly in the node.
 */
import { entitySettings } from "../diagram/entities/entitySettings.ts";
import { entityStyleInfo } from "../diagram/entities/entityStyleInfo.ts";
import { getLabelScale } from "../diagram/entities/labelScale.ts";
import type { FrameShape } from "../diagram/snapping/editorFrameSnapShapes.ts";
import type { LabelAnchor, LabelEditorModel } from "../diagram/types.ts";
import { geometry } from "../model/geometry/geometry.ts";
import type { Point } from "../model/records/types.ts";
import { fontSizeResolver } from "../model/styles/fontSizeResolver.ts";
import { pageSettingsDefaults } from "../model/styles/pageSettingsDefaults.ts";
import type { ConvertOptions, LatexWriter } from "../symbols/types.ts";
import { toPoints } from "./tikzOptions.ts";
import { circleTikz, pointD } from "./tikzPaths.ts";
import { getNodeTransform, toTikzName } from "./tikzShapes.ts";
import { colorOptions, command, drawWithD, type TikzPathInfo } from "./tikzStyles.ts";
import { unicodeToTex } from "./unicodeToTex.ts";

/**
 * TikZ names the sides of a node by compass points, so "left-top" becomes "north west". An anchor
 * without an entry falls back to the center in writeLabel.
 */
const anchors: Readonly<Record<LabelAnchor, string>> = {
  center: "center",
  "left-top": "north west",
  top: "north",
  "top-right": "north east",
  left: "west",
  right: "east",
  "bottom-left": "south west",
  bottom: "south",
  "right-bottom": "south east",
};

// Around the text, in pixels; boxes with a size of their own have the padding
const border = 1;
/**
 * A label 100 pixels wide gets a minipage of 94 pixels, or 70.5pt, and an inner sep of border plus
 * padding, 4 pixels or 3pt, on each side.
 */
const padding = 3;

/** The frame as it was measured when the label was drawn last. */
export function writeFrame(label: LabelEditorModel): readonly TikzPathInfo[] {
  // The measurement isn't part of the model's type, hence the cast. A label that carries none gets
  // no frame, even if it has a frame type.
  const frame = (label as { readonly ___shapeInfo?: FrameShape }).___shapeInfo;
  if (!label.shape.frameType || !frame) return [];
  const { strokeType, ...style } = entityStyleInfo.getShownStyle(label);
  const radius = Number(entitySettings.getTextSetting(label, "cornerRadius"));
  return [frame.outsideShape, frame.shape].flatMap((outline) =>
    outline
      ? [drawWithD(getFramePath(outline, radius), { ...style, strokeType }, toTikzName(label.id))]
      : [],
  );
}

/**
 * The kinds of outline are told apart by their keys: "rect" for a rectangle, "r" for a circle, and
 * what remains is an ellipse with rx and ry.
 */
function getFramePath(outline: FrameShape["shape"], radius: number): string {
  if ("rect" in outline) {
    const { height, left, top, width } = outline.rect;
    // A radius of 0, or one that isn't a number, leaves the corners sharp; 8 pixels become 6pt.
    const corners = radius ? `[rounded corners=${toPoints(radius)}] ` : "";
    const end = pointD({ x: left + width, y: top + height });
    return `${corners}${pointD({ x: left, y: top })} rectangle ${end}`;
  }
  if ("r" in outline) return circleTikz(outline);
  const [rx, ry] = [outline.rx, outline.ry].map(geometry.round2);
  return `${pointD(outline.cp)} ellipse [x radius=${rx},y radius=${ry}]`;
}

/** How a label's node differs from what the canvas shows. */
interface NodeChanges {
  readonly name?: string | undefined;
  /** A frame and margins of its own. */
  readonly frame?: readonly string[] | undefined;
  /**
   * Added to the label's point in the diagram's coordinates, before the node is placed.
   */
  readonly delta?: Point | undefined;
  readonly scale?: number | undefined;
}

/** The text or formula as a node that hangs on the same point as on the page. */
export function writeLabel(
  label: LabelEditorModel,
  options: ConvertOptions,
  writer: LatexWriter,
  { delta = { x: 0, y: 0 }, frame, name, scale = 1 }: NodeChanges = {},
): readonly TikzPathInfo[] {
  const { anchor = "center", data, style } = label.shape;
  const content = label.xyMatrixHidden ? "" : writeContent(label, options, writer);
  // A node with a frame of its own is written even without content, so that the frame still
  // appears.
  if (!content && !frame) return [];
  const nodeOptions = [
    ...(name ? [`name=${name}`] : []),
    `anchor=${anchors[anchor] ?? anchors.center}`,
    ...(frame ?? [`inner sep=${toPoints(data.size ? border + padding : border)}`]),
    ...(scale === 1 ? [] : [`scale=${scale}`]),
    `align=${getAlign(label)}`,
    `font=${getFont(label, options)}`,
    ...getNodeTransform(data),
  ];
  const color = colorOptions(style?.textColor, "text");
  const node = `node[${nodeOptions}] {${content}}`;
  return [
    { d: command("draw", color, `${pointD(geometry.addPoint(data.p, delta))} ${node}`), defs: [] },
  ];
}

function getAlign({ lines }: LabelEditorModel): string {
  const align = lines[0]?.style?.align;
  return align === "center" || align === "right" ? align : "left";
}

/** As large as on the page, whatever the size of the document around the picture is. */
function getFont(label: LabelEditorModel, { pageSettings }: ConvertOptions): string {
  const settings = pageSettingsDefaults.getOrDefault(pageSettings);
  const base = label.isTextMode ? settings.fontSize : settings.mathFontSize;
  const size = entitySettings.getTextSetting(label, "fontSize");
  const absolute = fontSizeResolver.getAbsoluteFontSize(size, base);
  // Pixels become points by 0.75: 16 pixels at a label scale of 1 give 12, and a line height of
  // 1.5 makes the skip 18.
  const points = 0.75 * absolute * getLabelScale(label);
  const skip = points * settings.textLineHeight;
  return `\\fontsize{${geometry.round2(points)}}{${geometry.round2(skip)}}\\selectfont`;
}

function writeContent(label: LabelEditorModel, given: ConvertOptions, writer: LatexWriter): string {
  const options: ConvertOptions = { ...given, tikzNode: true, inTable: true };
  if (!label.isTextMode) {
    const displayMode = Boolean(label.isMathDisplayMode);
    const formula = writer.toLatexFromEditor(label, {
      ...options,
      inMathExpression: true,
      displayMode,
    });
    const style = displayMode ? "\\displaystyle " : "";
    // A formula of blanks only gives an empty string, which lets writeLabel drop the node.
    return formula.trim() && `\\strut$${style}${unicodeToTex(formula)}$`;
  }
  const width = getBoxWidth(label, given);
  const textOptions = { ...options, inMathExpression: false, newLineUsingBackSlash: !width };
  // A node aligns its lines itself; environments can stand in a box only.
  const lines = width ? label.lines : label.lines.map(({ style: _style, ...line }) => line);
  const text = unicodeToTex(writer.toLatexFromEditor({ ...label, lines }, textOptions)).trim();
  if (!text || !width) return text && `\\strut ${text}\\strut`;
  const { size } = label.shape.data;
  const box = size
    ? `[c][${toPoints(size.height - 2 * padding)}][t]{${toPoints(size.width - 2 * padding)}}`
    : `{${toPoints(width)}}`;
  return `\\begin{minipage}${box}\\raggedright\\strut ${text}\\end{minipage}`;
}

/** Of texts that break their lines or hold lists. */
function getBoxWidth({ id, lines, shape }: LabelEditorModel, { mathTypeHtml }: ConvertOptions) {
  const { size } = shape.data;
  if (size) return size.width;
  // No width means no minipage: the lines are then broken by backslashes and aligned by the node.
  if (!lines.some(({ style }) => style?.listType && style.listType !== "none")) return undefined;
  if (!mathTypeHtml) return 300;
  const selector = `dg-editor-container[data-editor-id="${CSS.escape(id)}"]`;
  // Lists need some width, so 300 pixels stand in when the label's element isn't found.
  return mathTypeHtml.querySelector<HTMLElement>(selector)?.offsetWidth ?? 300;
}
