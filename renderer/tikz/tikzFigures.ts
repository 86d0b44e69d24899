/*
 * Writes a scientific figure as one region of TikZ commands. The geometry is worked out from the
 * shape and the page settings; its paths come first, so that the labels lie on top of them. Each
 * path combines its own style with that of the whole figure. Each label becomes a node, with text
 * that comes from an editor model where there is one and from the plain label otherwise.
 */
import { entityStyleInfo } from "../diagram/entities/entityStyleInfo.ts";
import type { EntityStyle } from "../diagram/types.ts";
import { buildFigureLabelModel } from "../figures/labels/figureLabelModels.ts";
import { placeBaseLine } from "../figures/labels/placeTextBox.ts";
import { showFigureGeometry } from "../figures/showFigureGeometry.ts";
import { getDrawingTemplate } from "../figures/templates/drawingTemplates.ts";
import { formatNumber } from "../figures/templates/interpretTemplate.ts";
import type { FigureLabel, FigurePath, FigureShape } from "../figures/types.ts";
import { mathAlphabets } from "../model/fonts/mathAlphabets.ts";
import { rounding } from "../model/geometry/rounding.ts";
import type { ColorValue } from "../model/records/types.ts";
import { colorUtils } from "../model/styles/colorUtils.ts";
import { pageSettingsDefaults } from "../model/styles/pageSettingsDefaults.ts";
import type { ConvertOptions, LatexWriter } from "../symbols/types.ts";
import { pathsTikz, pointD } from "./tikzPaths.ts";
import { getNodeTransform, type TikzShape, toTikzName } from "./tikzShapes.ts";
import { colorOptions, command, drawWithD, type TikzPathInfo } from "./tikzStyles.ts";
import { tikzEscapeText, unicodeToTex } from "./unicodeToTex.ts";

/** The lines of a scientific figure, and its labels as nodes on their base lines. */
export function writeFigure(
  shape: FigureShape,
  options: ConvertOptions,
  writer: LatexWriter,
): TikzShape {
  const { labels, paths } = showFigureGeometry(shape, options.pageSettings);
  const style = entityStyleInfo.getShownStyle(shape);
  return {
    regionDescription: `Scientific figure: ${getDrawingTemplate(shape.data.figure).name}`,
    commands: [
      ...paths.map((path) =>
        drawWithD(pathsTikz(path.lines), getPathStyle(path, style), toTikzName(shape.id)),
      ),
      ...labels.map((label) => writeFigureLabel(label, shape, options, writer)),
    ],
  };
}

/**
 * A path is filled only on request, and in the colour of the line if it names none. If the figure
 * has no line colour, its fills vanish as well. A path without its own `stroke` setting is
 * stroked.
 */
function getPathStyle({ auxiliary, style = {} }: FigurePath, entity: EntityStyle): EntityStyle {
  const { strokeColor } = entity;
  const { dashed, fill, fillColor = strokeColor, fillOpacity = 1, stroke } = style;
  return {
    ...entity,
    fillColor: fill && strokeColor !== "none" ? fade(fillColor, fillOpacity) : "none",
    strokeColor: stroke === false ? "none" : strokeColor,
    strokeType: auxiliary || dashed ? "--" : entity.strokeType,
  };
}

/**
 * Multiplies the opacity that the colour already has: 0.5 faded by 0.4 gives 0.2. A missing colour
 * counts as black.
 */
function fade(color: ColorValue | undefined, by: number): ColorValue {
  const [red, green, blue, alpha = 1] = colorUtils.colorToArr(color ?? "#000", colorUtils.blackArr);
  return [red, green, blue, alpha * by];
}

/**
 * The "base" anchors put the base line of the text, not the edge of its box, on the given point.
 */
const anchors = { start: "base west", middle: "base", end: "base east" };

function writeFigureLabel(
  label: FigureLabel,
  shape: FigureShape,
  options: ConvertOptions,
  writer: LatexWriter,
): TikzPathInfo {
  const { anchor, p } = placeBaseLine(label);
  const { fontName, subMathFontName } = pageSettingsDefaults.getOrDefault(options.pageSettings);
  // From pixels to points, with a line skip of 1.2 times the size: a label of 16 pixels gets 12pt
  // and 14.4pt.
  const [size, skip] = [0.75, 0.9].map((factor) => rounding.round2(factor * label.fontSize));
  // Math labels get no text family; their font is set by `setMathFont` inside the formula.
  const family = label.mode === "text" ? getFontFamily(fontName) : "";
  const node = [
    `anchor=${anchors[anchor]}`,
    ...getNodeTransform({ rotation: label.rotation }),
    "inner sep=0pt",
    `font=\\fontsize{${size}}{${skip}}\\selectfont${family}`,
  ];
  const text = writeText(label, shape, options, writer);
  const content =
    label.mode === "math" ? `\\ensuremath{${setMathFont(subMathFontName, text)}}` : text;
  const color = colorOptions(shape.style?.strokeColor, "text");
  return { d: command("draw", color, `${pointD(p)} node[${node}] {${content}}`), defs: [] };
}

function writeText(
  label: FigureLabel,
  { data, id }: FigureShape,
  options: ConvertOptions,
  writer: LatexWriter,
): string {
  const { generatedId, key, mode, prefix = "", text } = label;
  // The comparison with `undefined` matters, as a suffix of 0 has to be written too.
  const suffix = label.suffix === undefined ? "" : formatNumber(label.suffix);
  const { labelModels } = data;
  // A model stored under the key of the label wins. Otherwise one is built, with an id made of the
  // shape and the label, such as "scientific-s1-x" for shape "s1" and key "x", which keeps labels
  // of different shapes apart.
  const model =
    (key !== undefined && labelModels?.[key]) ||
    buildFigureLabelModel(label, `scientific-${id}-${key ?? generatedId}`, labelModels);
  if (!model) return tikzEscapeText(prefix + text + suffix);
  const converted = writer.toLatexFromEditor(model, {
    ...options,
    inMathExpression: mode === "math",
    newLineUsingBackSlash: true,
  });
  // Prefix and suffix are plain text and must be escaped. The converted part is LaTeX already, and
  // escaping it would turn its commands into visible text.
  return tikzEscapeText(prefix) + unicodeToTex(converted) + tikzEscapeText(suffix);
}

/**
 * Roman is the fallback for other fonts, and also for a value that isn't a string.
 */
function getFontFamily(fontName: unknown): string {
  if (fontName === "helvet" || fontName === "cmun-sans") return "\\sffamily";
  return fontName === "pcr" || fontName === "cmun-typewriter" ? "\\ttfamily" : "\\rmfamily";
}

/**
 * The font name itself serves as the command, so a name that isn't among the known alphabets must
 * leave the text as it is.
 */
const setMathFont = (font: string, text: string): string =>
  mathAlphabets.includes(font) ? `${font}{${text}}` : text;
