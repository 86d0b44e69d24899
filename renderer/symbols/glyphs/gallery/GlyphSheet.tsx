// Every stretchy symbol of one math font family at 1, 2, 4 and 10 em, to be looked at: joints,
// stroke widths, and the place of the symbols beside text.
import { type ReactElement, type ReactNode, useEffect, useRef } from "react";
import type { MathFontFamilyRecord } from "../../../model/fonts/mathFontRecord.ts";
import { mathFontTables } from "../../../model/fonts/mathFontTables.ts";
import { accentArrowConstruction } from "../accentArrows.tsx";
import { accentConstruction, accentDrawing } from "../accents.tsx";
import { arcPathBuilder } from "../arcPathBuilder.ts";
import { arcDrawing } from "../arcs.tsx";
import type { DelimiterName } from "../delimiterName.ts";
import { displayOperatorElement, operatorCharacters } from "../displayOperator.tsx";
import type { Drawing } from "../drawingRefFactory.ts";
import { HorizontalBrace } from "../HorizontalBrace.tsx";
import { HorizontalComposedSymbol } from "../HorizontalComposedSymbol.tsx";
import { MeasuredSvg } from "../MeasuredSvg.tsx";
import { radicalRenderer } from "../radicalRenderer.tsx";
import { StretchyDelimiter } from "../StretchyDelimiter.tsx";
import { createSheetServices } from "./sheetServices.ts";
import "./GlyphSheet.css";

/**
 * Lays out one family's symbols in titled groups, with a row for each length or each symbol.
 * Arrows, arcs and operators are first asked for as drawings from the family's own data; where
 * that gives nothing, composed characters, a computed arc or plain text take their place. Some
 * symbols are told their length in pixels, while others find it from a box sized in em. Radicals
 * are rendered first and updated once their box can be measured. The font size, the lengths and
 * the services are shared by all sheets on the page.
 */
const fontSize = 20;
const lengths = [1, 2, 4, 10];
/**
 * Made once for the module, so its identity stays the same over renders and the drawings of all
 * sheets go through one queue.
 */
const services = createSheetServices();

/**
 * The literal types matter: they let the template strings `open-${shape}` and `close-${shape}` be
 * checked against DelimiterName, which a plain string array would not allow.
 */
const shapes = [
  "parenthesis",
  "bracket",
  "brace",
  "angle",
  "vert",
  "Vert",
  "floor",
  "ceil",
  "slash",
  "uparrow",
  "downarrow",
  "updownarrow",
  "Uparrow",
  "Downarrow",
  "Updownarrow",
] as const;

/** Families without glyph data show the combining character as text. */
const accents = [
  ["\\dot", "\u0307"],
  ["\\ddot", "\u0308"],
  ["\\dddot", "\u20db"],
  ["\\ddddot", "\u20dc"],
  ["\\ring", "\u030a"],
  ["\\check", "\u030c"],
  ["\\small-hat", "\u0302"],
  ["\\small-tilde", "\u0303"],
  ["\\acute", "\u0301"],
  ["\\grave", "\u0300"],
  ["\\breve", "\u0306"],
] as const;

/** Arrow, and the pieces that make it where the family has no glyph data. */
const arrows: readonly (readonly [char: string, start: number, repeat: number, end: number])[] = [
  ["→", 0, 0x23ea, 0x23eb],
  ["←", 0x23ee, 0x23ed, 0],
  ["↔", 0x23ee, 0x23ed, 0x23eb],
  ["⇒", 0, 0x2426, 0x2425],
  ["⇐", 0x2424, 0x2426, 0],
  ["⇔", 0x2424, 0x2426, 0x2425],
  ["⇄", 0x2427, 0x242b, 0x2428],
  ["⇆", 0x2429, 0x242b, 0x242a],
  ["=", 0, 0x242c, 0],
  ["↩", 0x242d, 0x2431, 0x242e],
  ["↪", 0x242f, 0x2431, 0x2430],
  ["↦", 0x2432, 0x2434, 0x2433],
  ["↽", 0x2435, 0x2437, 0],
  ["⇁", 0, 0x2437, 0x2436],
  ["↼", 0x2438, 0x243a, 0],
  ["⇀", 0, 0x243a, 0x2439],
  ["⇋", 0x243b, 0x243f, 0x243c],
  ["⇌", 0x243d, 0x243f, 0x243e],
];

export function GlyphSheet({ family }: { readonly family: MathFontFamilyRecord }): ReactElement {
  const fontFamily = mathFontTables.mathFontFamilyFromKey("\\mathnormal", family.id);
  // The section's font size must be the same constant that the drawings get. Only then do
  // `${length}em` and length * fontSize mean the same extent: length 4 is 80 pixels either way.
  return (
    <section className="glyph-sheet" style={{ fontFamily, fontSize }}>
      <h2>{mathFontTables.mathFontDisplayFromKey(family.id)}</h2>
      <Group title="Delimiters">
        {lengths.map((length) => (
          <div key={length} className="glyph-row">
            {shapes.map((shape) => (
              <span key={shape} className="glyph-pair" style={{ height: `${length}em` }}>
                <Delimiter family={family} delimiter={`open-${shape}`} />
                <span>x</span>
                <Delimiter family={family} delimiter={`close-${shape}`} />
              </span>
            ))}
          </div>
        ))}
      </Group>
      <Group title="Radicals">
        <div className="glyph-row">
          {lengths.map((length) => (
            <Radical key={length} family={family} length={length} />
          ))}
        </div>
      </Group>
      <Group title="Braces">
        {lengths.map((length) => (
          <div key={length} className="glyph-row">
            {[false, true].map((isReverse) => (
              <HorizontalBrace
                key={String(isReverse)}
                width={length * fontSize}
                fontSize={fontSize}
                isReverse={isReverse}
                mathFontFamily={family.id}
              />
            ))}
          </div>
        ))}
      </Group>
      <Group title="Arrows">
        {arrows.map(([char, ...pieces]) => (
          <div key={char} className="glyph-row">
            {lengths.map((length) => (
              <span key={length} className="glyph-box" style={{ width: `${length}em` }}>
                <Arrow family={family} char={char} pieces={pieces} length={length} />
              </span>
            ))}
          </div>
        ))}
      </Group>
      <Group title="Accents and arcs">
        {["\\widehat", "\\widetilde", "over", "under"].map((command) => (
          <div key={command} className="glyph-row">
            {lengths.map((length) => (
              <MeasuredSvg
                key={length}
                fixedContextHandler={services}
                className="glyph-box"
                style={{ width: `${length}em` }}
                renderSvg={(width, height, size) => drawOver(family, command, width, height, size)}
              />
            ))}
          </div>
        ))}
        <div className="glyph-row">
          {accents.map(([command, char]) => (
            <span key={command} className="glyph-accent">
              {accentDrawing(family, {
                command,
                fontSize,
                base: undefined,
                fixedContextHandler: services,
              })}
              {family.accents ? "a" : `a${char}`}
            </span>
          ))}
        </div>
      </Group>
      <Group title="Operators">
        <div className="glyph-line">
          x
          {[...operatorCharacters].map(([command, char]) => (
            <span key={command}>
              {displayOperatorElement(family, command, fontSize, false) ?? (
                <span style={{ fontSize: "1.5em" }}>{char}</span>
              )}
              x
            </span>
          ))}
        </div>
      </Group>
    </section>
  );
}

function Group({ title, children }: { readonly title: string; readonly children: ReactNode }) {
  return (
    <>
      <h3>{title}</h3>
      {children}
    </>
  );
}

/**
 * No length is passed on. The wanted height stands only in the style of the span around the pair,
 * so a delimiter has to be placed inside such a box.
 */
function Delimiter(props: {
  readonly family: MathFontFamilyRecord;
  readonly delimiter: DelimiterName;
}) {
  return (
    <StretchyDelimiter
      delimiter={props.delimiter}
      baseMathModeFontFamily={props.family.id}
      fontSize={fontSize}
      fixedContextHandler={services}
    />
  );
}

/**
 * Works in two steps, since the size is known only after layout: render puts out the elements and
 * collects the refs, then the effect measures the box and hands everything to update.
 */
function Radical(props: { readonly family: MathFontFamilyRecord; readonly length: number }) {
  const { family, length } = props;
  const box = useRef<HTMLSpanElement>(null);
  const polygon = useRef<SVGPolygonElement>(null);
  const drawing = useRef<Drawing>(null);
  // Rendering and updating have to go through the same renderer, as update works on the elements
  // that render put out.
  const renderer = radicalRenderer(family);
  // Without a dependency list the effect runs after each render, so a changed family or length is
  // measured anew. By then React has filled the refs.
  useEffect(() => {
    if (!box.current) return;
    // These are whole pixels without borders, so a height that is a fraction of a pixel reaches
    // the renderer rounded.
    const { clientWidth: width, clientHeight: height } = box.current;
    renderer.update(family, {
      fontSize,
      width,
      height,
      polygon: polygon.current,
      drawing: drawing.current,
    });
  });
  return (
    <span ref={box} className="glyph-radical" style={{ height: `${length}em` }}>
      {renderer.render(family, {
        fontSize,
        fixedContextHandler: services,
        polygonRef: polygon,
        // The drawing is kept in a ref and not in state, so its arrival causes no further render;
        // the effect reads it afterwards. Null arrives when the drawing goes away.
        drawingRef: (current) => {
          drawing.current = current;
        },
      })}
    </span>
  );
}

function Arrow(props: {
  readonly family: MathFontFamilyRecord;
  readonly char: string;
  readonly pieces: readonly number[];
  readonly length: number;
}) {
  const { family, char, pieces, length } = props;
  // The length becomes pixels here, 10 em being 200, because this drawing isn't measured from its
  // box.
  const drawn = accentArrowConstruction(family, char, length * fontSize, fontSize, fontSize);
  // A 0 in the table means that the arrow has no such piece. It must become undefined, because
  // String.fromCodePoint(0) would give a real NUL character. For "=" both ends are undefined and
  // only the repeated piece is left.
  const [startChar, repeatChar = "", endChar] = pieces.map((code) =>
    code ? String.fromCodePoint(code) : undefined,
  );
  // The composed symbol gets no length, only the surrounding box has one. Its characters come from
  // the fallback family if the record names one, otherwise from the family itself.
  return drawn ? (
    <svg aria-hidden="true">{drawn}</svg>
  ) : (
    <HorizontalComposedSymbol
      fixedContextHandler={services}
      baseMathModeFontFamily={family.constructionFallback ?? family.id}
      startChar={startChar}
      repeatChar={repeatChar}
      endChar={endChar}
    />
  );
}

/**
 * Called by MeasuredSvg with the measured size, and returns only what goes inside its SVG element.
 */
function drawOver(
  family: MathFontFamilyRecord,
  command: string,
  width: number,
  height: number,
  size: number,
): ReactNode {
  // The test is for a single leading backslash, which tells accent commands from the plain words
  // "over" and "under". An accent's result is returned as it is, even if empty, and never falls
  // through to the arcs.
  if (command.startsWith("\\")) {
    return accentConstruction(family, command, width, height, size, true);
  }
  // Anything but "under" counts as an arc above.
  const isUnder = command === "under";
  const drawn = arcDrawing(family, width, height, size, isUnder);
  if (drawn) return drawn;
  // Reached only if the family has no arc drawing of its own. The path builder may leave the fill
  // open, in which case the arc takes the text colour; its stroke width is in em, unlike the sizes
  // passed in.
  const arc = arcPathBuilder.getPathInfo(width, height, size, isUnder, family.arcs.thinAtEnd);
  return (
    <path
      d={arc.path}
      fill={arc.fill ?? "currentColor"}
      stroke="currentColor"
      strokeWidth={`${arc.strokeWidth}em`}
    />
  );
}
