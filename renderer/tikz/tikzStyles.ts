/*
 * Turns the style of an entity into bracketed TikZ options and sets them before a path that is
 * already in TikZ syntax. Outline, fill and shadow are worked out apart from each other and then
 * joined as text, which works because an absent colour, dash pattern or shadow gives an empty
 * string. Patterns and gradients also bring definitions, which travel beside the command up to the
 * caller. Lengths pass through toPoints on the way.
 */
import { entityStyles } from "../diagram/entities/entityStyles.tsx";
import type { BoxShadow, EntityStyle, ShaftType } from "../diagram/types.ts";
import { rounding } from "../model/geometry/rounding.ts";
import type { ColorValue } from "../model/records/types.ts";
import { colorUtils } from "../model/styles/colorUtils.ts";
import { gradientToTikzShading, type TikzShading } from "./tikzGradients.ts";
import { toOptions, toPoints, toTikzColor } from "./tikzOptions.ts";
import { writePattern } from "./tikzPatterns.ts";

/** A command, and the definitions that have to stand in front of it. */
export interface TikzPathInfo {
  /**
   * May hold more than one command: a shading with a fading gives two, and a coloured blurred
   * shadow puts a scope around them.
   */
  readonly d: string;
  readonly defs: readonly string[];
}

/**
 * Draws a path in the style of an entity. What the style leaves out, the picture sets. The name,
 * unique in the document, is for definitions.
 */
export function drawWithD(path: string, style: EntityStyle, name: string): TikzPathInfo {
  const { boxShadow, fillColor, fillRule } = style;
  const stroke = getStrokeOptions(style);
  // Falsy for a missing colour, for "none" and for a pattern; a sharp shadow is then drawn as an
  // outline instead of a filled shape.
  const hasBody = fillColor && fillColor !== "none" && !entityStyles.isPattern(fillColor);
  const shadow = getBoxShadow(boxShadow, hasBody ? "fill" : "draw");
  // The scope ends the effect of the \tikzset inside it, so the shadow colour does not reach the
  // commands that follow.
  const wrap = (d: string) =>
    shadow.recolor ? `\\begin{scope}\n${shadow.recolor}\n${d}\n\\end{scope}` : d;
  if (!entityStyles.isGradient(fillColor)) {
    const pattern = entityStyles.isPattern(fillColor) ? writePattern(fillColor) : undefined;
    // The options of a pattern take the place of a fill colour, so colorOptions is asked only when
    // there is no pattern.
    const fill = pattern?.options ?? colorOptions(fillColor as ColorValue, "fill", fillRule);
    const d = command("draw", stroke + fill + shadow.option, path);
    return { d: wrap(d), defs: pattern?.defs ?? [] };
  }
  // With a fading, the shadow goes with the \path that carries the shading, and the outline
  // follows as a second command on top.
  const shading = gradientToTikzShading(fillColor, name);
  const fill = getShadingOptions(shading, fillRule);
  // A fading would take the outline along.
  const d = shading.fading
    ? `${command("path", fill + shadow.option, path)}\n${command("draw", stroke, path)}`
    : command("draw", stroke + fill + shadow.option, path);
  return { d: wrap(d), defs: shading.defs };
}

/** The look of lines and plain colours, which needs no definition. */
export const getPlainOptions = (style: EntityStyle): string =>
  getStrokeOptions(style) + colorOptions(style.fillColor as ColorValue, "fill", style.fillRule);

export const command = (name: "draw" | "path", options: string, path: string): string =>
  `\\${name}${options} ${path};`;

/**
 * The kind "text" shares the color key with strokes in colorOptions, but has its own key for
 * opacity.
 */
const opacityKeys = { fill: "fill opacity", stroke: "draw opacity", text: "opacity" };

export function colorOptions(
  color: ColorValue | undefined,
  kind: keyof typeof opacityKeys,
  fillRule?: EntityStyle["fillRule"],
): string {
  // A draw command strokes its path unless told otherwise, so a stroke of "none" has to be made
  // transparent, while a missing fill option already means no fill.
  if (color === "none") return kind === "stroke" ? "[draw opacity=0]" : "";
  if (!color) return "";
  const [, , , alpha = 1] = colorUtils.colorToArr(color, colorUtils.blackArr);
  return toOptions(
    `${kind === "fill" ? "fill" : "color"}=${toTikzColor(color)}`,
    alpha !== 1 && `${opacityKeys[kind]}=${rounding.round2(alpha)}`,
    fillRule === "evenodd" && "even odd rule",
  );
}

function getStrokeTypeTikz(type: ShaftType | undefined, thickness = 1): string {
  const dashes = entityStyles.getStrokeDasharrayFromStrokeType(type, thickness)?.split(" ") ?? [];
  if (dashes.length === 0) return "";
  // The list must end with a gap, so one of odd length is written twice: 5 3 2 becomes on 5 off 3
  // on 2 off 5 on 3 off 2, before the change to points.
  const pairs = dashes.length % 2 ? [...dashes, ...dashes] : dashes;
  const lengths = pairs.map(
    (dash, index) => `${index % 2 ? "off" : "on"} ${toPoints(Number(dash))}`,
  );
  return `[dash pattern={${lengths.join(" ")}}]`;
}

const lineJoins = { miter: "miter", round: "round", bevel: "bevel" };
/**
 * TikZ calls the square cap "rect".
 */
const lineCaps = { butt: "butt", round: "round", square: "rect" };

function getStrokeOptions(style: EntityStyle): string {
  const { lineCap, lineJoin, strokeColor, strokeType, thickness } = style;
  // Documents may come from anywhere, so only known words get into the text.
  const join = lineJoins[lineJoin as keyof typeof lineJoins];
  const cap = lineCaps[lineCap as keyof typeof lineCaps];
  // A thickness of 0 hides the line through its opacity and drops out of the line width; an
  // undefined one leaves the width to the picture, though dashes are then measured for a thickness
  // of 1.
  return [
    colorOptions(thickness === 0 ? "none" : strokeColor, "stroke"),
    getStrokeTypeTikz(strokeType, thickness),
    thickness && `[line width=${toPoints(thickness)}]`,
    join && `[line join=${join}]`,
    cap && `[line cap=${cap}]`,
  ]
    .filter(Boolean)
    .join("");
}

const getShadingOptions = ({ fading, options }: TikzShading, fillRule: EntityStyle["fillRule"]) =>
  toOptions(options, fading, fillRule === "evenodd" && "even odd rule");

interface Shadow {
  readonly option: string;
  /** Blurred shadows are black unless their scope says otherwise. */
  readonly recolor?: string | undefined;
}

/** Where light shines through a shape, only its lines cast a shadow. */
function getBoxShadow(
  { blur = 0, fill = "#000", xOffset = 0, yOffset = 0 }: BoxShadow = {},
  caster: "fill" | "draw",
): Shadow {
  // A colour alone makes no shadow; it takes a blur or an offset.
  if (!blur && !xOffset && !yOffset) return { option: "" };
  const [, , , alpha = 1] = colorUtils.colorToArr(fill, colorUtils.blackArr);
  // The y axis of TikZ points up and that of the canvas down, hence the minus: a yOffset of 4
  // moves the shadow down.
  const place = `shadow xshift=${toPoints(xOffset)},shadow yshift=${toPoints(-yOffset)}`;
  if (!blur) {
    const look = `${caster}=${toTikzColor(fill)},opacity=${rounding.round2(alpha)}`;
    return { option: `[general shadow={${look},${place}}]` };
  }
  // Keeps the steps from 4 to 20: a blur of 2 gives 4, 7.6 gives 8 and 50 gives 20.
  const steps = Math.min(Math.max(4, Math.round(blur)), 20);
  // The opacity of a blurred shadow is a percentage, so an alpha of 0.35 is written as 35, where
  // the sharp shadow above takes 0.35.
  const look = `shadow blur radius=${toPoints(blur)},shadow blur steps=${steps}`;
  return {
    option: `[blur shadow={${place},${look},shadow opacity=${Math.round(100 * alpha)}}]`,
    recolor: colorUtils.isBlackColor(fill)
      ? undefined
      : `\\tikzset{render blur shadow/.prefix code={\\colorlet{black}${toTikzColor(fill)}}}`,
  };
}
