/*
 * Turns stored styles into CSS properties for SVG elements, plus definitions for fills that need
 * them. The caller's keys decide which fields are considered, and missing values fall back to
 * defaults. Fill and stroke go through the same step, which sorts a value into pattern, gradient
 * or plain colour. A pattern or gradient is referred to by the id passed in, so the returned
 * definitions must be rendered along with the style.
 */
import type { CSSProperties, ReactElement } from "react";
import { rounding } from "../../model/geometry/rounding.ts";
import { colorUtils } from "../../model/styles/colorUtils.ts";
import type {
  BoxShadow,
  EntityStyle,
  FillGradient,
  FillPattern,
  FillValue,
  HtmlStyleInfo,
  ShaftType,
} from "../types.ts";
import { fillPatterns } from "./fillPatterns.tsx";

type Defaulted = Required<Pick<EntityStyle, "strokeColor" | "thickness" | "strokeType">> &
  Omit<EntityStyle, "strokeColor" | "thickness" | "strokeType">;

const defaults: Defaulted = { strokeColor: "#000", thickness: 1, strokeType: "-" };

let lastStyleId = 0;

/** Reads the style of entities and turns it into SVG. */
export const entityStyles = {
  // A stored null falls back to the default just as a missing field does.
  getStyle: <Key extends keyof Defaulted>(
    style: EntityStyle | undefined,
    key: Key,
  ): Defaulted[Key] => (style?.[key] as Defaulted[Key] | null | undefined) ?? defaults[key],

  getEntityStyle: <Key extends keyof Defaulted>(
    entity: { readonly style?: EntityStyle | undefined },
    key: Key,
  ): Defaulted[Key] => entityStyles.getStyle(entity.style, key),

  isPattern: (fill: FillValue | undefined): fill is FillPattern =>
    typeof fill === "object" && "name" in fill,
  isGradient: (fill: FillValue | undefined): fill is FillGradient =>
    typeof fill === "object" && "stops" in fill,

  /** Only what the keys name. The id tells the definitions of one entity from those of others. */
  getReactStyleInfo(
    style: EntityStyle | undefined,
    keys: readonly string[],
    defaultBorderColor: string | undefined,
    id: string,
  ): HtmlStyleInfo {
    const has = (key: keyof EntityStyle) => keys.includes(key);
    const fill = has("fillColor") ? paint(style?.fillColor ?? "none", id) : undefined;
    const stroke = has("strokeColor")
      ? paint(style?.strokeColor ?? defaultBorderColor ?? defaults.strokeColor, id)
      : undefined;
    // Read even when the keys don't name it, because the dashes are measured by it.
    const thickness = entityStyles.getStyle(style, "thickness");
    return {
      style: {
        ...(stroke && { stroke: stroke.color, strokeOpacity: stroke.opacity }),
        ...(fill && { fill: fill.color, fillOpacity: fill.opacity, fillRule: style?.fillRule }),
        ...(has("thickness") && { strokeWidth: thickness }),
        ...(has("strokeType") && {
          strokeDasharray: entityStyles.getStrokeDasharrayFromStrokeType(
            style?.strokeType,
            thickness,
          ),
        }),
        ...(has("lineJoin") && { strokeLinejoin: style?.lineJoin }),
        ...(has("lineCap") && { strokeLinecap: style?.lineCap }),
        ...(has("boxShadow") && style?.boxShadow && { filter: toShadow(style.boxShadow) }),
      },
      defs: fill?.def && <defs>{fill.def}</defs>,
    };
  },

  /** Dots as long as the line is thick; nothing for a line without gaps. */
  getStrokeDasharrayFromStrokeType(
    type: ShaftType | undefined,
    thickness: number,
  ): string | undefined {
    // Given lengths are used unscaled: [4, 2] becomes "4 2", and an empty list means no dashes.
    if (typeof type === "object") return type.pattern.join(" ") || undefined;
    // At thickness 2, a type ending in a dot gives "2 4" and one ending in two dashes gives "8 6".
    // The default "-" matches neither and stays solid.
    if (type?.endsWith(".")) return `${thickness} ${2 * thickness}`;
    return type?.endsWith("--") ? `${4 * thickness} ${3 * thickness}` : undefined;
  },

  hasFillColor: ({ fill }: CSSProperties): boolean => !!fill && fill !== "none",

  // The counter lasts as long as the module, so no number is used twice.
  generateStyleId(): string {
    lastStyleId++;
    return `entity-style-${lastStyleId}`;
  },

  /** Of the icons in palettes, which are 23 × 20 pixels. */
  getIconSvgStyle: (): CSSProperties => ({
    fill: "none",
    stroke: "currentColor",
    strokeWidth: 1,
  }),
};

interface Paint {
  readonly color: string | undefined;
  readonly opacity?: number | undefined;
  readonly def?: ReactElement | null | undefined;
}

function paint(value: FillValue, id: string): Paint {
  if (entityStyles.isPattern(value)) {
    // For an unknown pattern there is no definition, so the fill is none rather than a reference
    // to a missing id.
    const def = fillPatterns.renderPatternDefs(value, id);
    return { color: def ? `url(#${id})` : "none", def };
  }
  if (entityStyles.isGradient(value)) {
    return { color: `url(#${id})`, def: renderGradient(value, id) };
  }
  const { color, opacity } = colorUtils.getHtmlColorWithOpacity(value);
  return { color, opacity: opacity === 1 ? undefined : opacity };
}

function renderGradient(gradient: FillGradient, id: string): ReactElement {
  const { rotation = 0, center = { x: 50, y: 50 }, focal = { x: 0, y: 0 }, scale = 1 } = gradient;
  // Sorts a copy, since sort would reorder the stops of the stored style. SVG needs offsets that
  // don't decrease.
  const stops = [...gradient.stops]
    .sort((a, b) => a.pos - b.pos)
    .map(({ pos, color }, index) => {
      const { color: stopColor, opacity } = colorUtils.getHtmlColorWithOpacity(color);
      // biome-ignore lint/suspicious/noArrayIndexKey: stops have nothing else to tell them apart
      return <stop key={index} offset={pos} stopColor={stopColor} stopOpacity={opacity} />;
    });
  const [x, y] = [center.x / 100, center.y / 100];
  // Moves the scaled box back so that its middle stays put: scale 2 gives a shift of -0.5, and 0.5
  // maps to 2 × 0.5 - 0.5 = 0.5.
  const shift = rounding.round2(0.5 - 0.5 * scale);
  const grow = `matrix(${scale},0,0,${scale},${shift},${shift})`;
  if (gradient.type === "radial") {
    // The focal point is stored relative to the centre, in percent, so 0,0 means that both
    // coincide.
    return (
      <radialGradient
        id={id}
        cx={x}
        cy={y}
        fx={x + focal.x / 100}
        fy={y + focal.y / 100}
        gradientTransform={grow}
      >
        {stops}
      </radialGradient>
    );
  }
  // Transforms apply from right to left: the level line turns about the middle of the box, then
  // moves to the centre, then grows. A centre of 75, 50 moves it by 0.25, 0.
  const turn = `translate(${x - 0.5},${y - 0.5}) rotate(${rotation},0.5,0.5)`;
  return (
    <linearGradient id={id} x1={0} y1={0.5} x2={1} y2={0.5} gradientTransform={`${grow} ${turn}`}>
      {stops}
    </linearGradient>
  );
}

/**
 * An xOffset of 2 and a blur of 4 alone give offsets of 2px and 0px, a deviation of 2px and black.
 */
function toShadow({ xOffset = 0, yOffset = 0, blur = 0, fill = "#000" }: BoxShadow): string {
  // A box shadow's blur is twice the deviation that this filter takes.
  return `drop-shadow(${xOffset}px ${yOffset}px ${blur / 2}px ${colorUtils.getHtmlColor(fill)})`;
}
