// Big operators of displayed formulas, drawn from the font at the height that the family sets.
import type { ReactElement } from "react";
import type { MathFontFamilyRecord, SourceGlyph } from "../../model/fonts/mathFontRecord.ts";
import { bigOperatorSigns } from "../../model/records/bigOperatorSigns.ts";
import { DrawnGlyph, GlyphPath, inkHeight } from "./placeConstruction.tsx";

/**
 * Resolving picks one of the font's vertical variants of an operator sign and works out its scale,
 * width and axis in em. The element function multiplies these by the font size and sets the glyph
 * as an SVG in the line of text. Both give undefined where there is nothing to draw, which leaves
 * the caller to show the sign as text.
 */
export interface DisplayOperatorGlyph {
  readonly char: string;
  readonly name: string;
  readonly glyph: SourceGlyph;
  readonly heightEm: number;
  /** Em per font unit. */
  readonly scale: number;
  readonly widthEm: number;
  readonly axisEm: number;
  /** 1 means the glyph at its design size. */
  readonly glyphScale: number;
}

export const operatorCharacters: ReadonlyMap<string, string> = new Map([
  ["\\int", "∫"],
  ["\\iint", "∬"],
  ["\\iiint", "∭"],
  ["\\oint", "∮"],
  ["\\oiint", "∯"],
  ["\\oiiint", "∰"],
  ...Object.entries(bigOperatorSigns),
]);

export function resolveDisplayOperatorGlyph(
  family: MathFontFamilyRecord,
  command: string,
  style: "inline" | "display",
): DisplayOperatorGlyph | undefined {
  const source = family.source?.();
  const sizes = family.displayOperators;
  const char = operatorCharacters.get(command);
  // Inline style, a family without glyph data or display sizes, and a command that isn't in the
  // map all end here.
  if (style !== "display" || !source || !sizes || !char) return undefined;

  // The first variant in list order that reaches the font's minimum display height wins, otherwise
  // the last one. With advances 1000 and 2000, a minimum of 1800 gives the second, and so does
  // 2500. An empty list leaves the variant undefined.
  const variants = source.vertical[char]?.variants ?? [];
  const variant =
    variants.find(({ advance }) => advance >= source.displayOperatorMinHeight) ?? variants.at(-1);
  const glyph = variant && source.glyphs[variant.glyph];
  if (!glyph) return undefined;

  // The font's own integral table decides which pair of sizes applies, not the sign itself.
  const isIntegral = Object.hasOwn(source.integrals, command);
  const heightEm = isIntegral ? sizes.integralHeightEm : sizes.largeOperatorHeightEm;
  const axisOffset = isIntegral ? sizes.integralAxisOffsetEm : sizes.largeOperatorAxisOffsetEm;
  // The ink, not the advance, is brought to the family's height. Ink 2000 units high at 1.4 em
  // gives 0.0007 em per unit, which is a glyphScale of 0.7 at 1000 units per em.
  const scale = heightEm / inkHeight(glyph.bounds);
  return {
    char,
    name: variant.glyph,
    glyph,
    heightEm,
    scale,
    widthEm: glyph.width * scale,
    axisEm: source.axisHeight / source.unitsPerEm + (axisOffset ?? 0),
    glyphScale: scale * source.unitsPerEm,
  };
}

export function displayOperatorElement(
  family: MathFontFamilyRecord,
  command: string,
  fontSize: number,
  inline: boolean,
): ReactElement | undefined {
  const operator = resolveDisplayOperatorGlyph(family, command, inline ? "inline" : "display");
  if (!operator) return undefined;
  const { char, name, glyph, heightEm, widthEm, axisEm, scale } = operator;
  const size = { width: widthEm * fontSize, height: heightEm * fontSize };
  const pixelScale = scale * fontSize;
  // The SVG is a block, so the span has no line box and stands on its bottom edge. Lowering that
  // edge to the axis less half the height centres the operator: an axis of 0.25 em and a height of
  // 1.4 em give -0.45 em, so the box runs from -0.45 to 0.95.
  return (
    <span
      data-native-display-operator={command}
      role="img"
      aria-label={char}
      style={{
        display: "inline-block",
        lineHeight: 0,
        ...size,
        verticalAlign: `${axisEm - heightEm / 2}em`,
      }}
    >
      <svg aria-hidden="true" {...size} style={{ display: "block", overflow: "visible" }}>
        <DrawnGlyph
          family={family}
          char={char}
          mode="display-variant"
          bounds={glyph.bounds}
          scale={pixelScale}
          // The ink keeps its side bearing
          x={glyph.bounds[0] * pixelScale}
          y={0}
          attributes={{ "data-source-glyph": name }}
        >
          <GlyphPath path={glyph.path} />
        </DrawnGlyph>
      </svg>
    </span>
  );
}
