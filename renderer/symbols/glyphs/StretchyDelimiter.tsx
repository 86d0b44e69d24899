// One delimiter at whatever height its box has: from the font, or from an outline of our own, or
// from pieces of text.
import { Component, type CSSProperties, type ReactElement, type ReactNode } from "react";
import type { FixedContextHandler } from "../../editor-view/types.ts";
import { getMathFontFamily } from "../../model/fonts/mathFontFamilies.ts";
import { strokeWidthForFontSize } from "../../ui/dom/elementGeometry.ts";
import { bracketSizes } from "./bracketSizes.ts";
import type { DelimiterName } from "./delimiterName.ts";
import { stretchedDelimiterPath } from "./delimiterOutlines.ts";
import { MeasuredSvg } from "./MeasuredSvg.tsx";
import { delimiterDrawing, stretchedToParent } from "./openTypeDelimiter.tsx";
import { VerticalComposedSymbol } from "./VerticalComposedSymbol.tsx";
import "./delimiters.css";

export interface StretchyDelimiterProps {
  readonly delimiter: DelimiterName;
  /**
   * The name of the math font family. It is looked up for the font's own drawing and handed on by
   * name to the outlines.
   */
  readonly baseMathModeFontFamily: string;
  /** In pixels. */
  readonly fontSize: number;
  /** Font-size factor of pieces of text, or a function of the measured height. */
  readonly fontSizeEm?: number | ((height: number) => number) | undefined;
  readonly fixedContextHandler: FixedContextHandler;
  /** A change means that the drawing must be made again. */
  readonly notifyData?: unknown;
  readonly zIndex?: number | undefined;
  /**
   * Makes the box take its height from its parent instead of from its own style.
   */
  readonly stretchToParent?: boolean | undefined;
  /** Angles keep a larger margin at their tip. */
  /** Follows its parent only when family, font size, shape or `notifyData` change. */
  readonly updateOnlyOnNotifyDataChanged?: boolean | undefined;
}

/**
 * Tries three ways in a fixed order and takes the first that gives an element. The outlines and
 * the text pieces get their final size only after layout, through the batch updater of the context
 * handler.
 */
export class StretchyDelimiter extends Component<StretchyDelimiterProps> {
  /**
   * With the flag set, a change of any other prop, such as zIndex or stretchToParent, waits until
   * one of these four changes too. The comparison is by identity, so a notifyData record made anew
   * at each render defeats the flag.
   */
  override shouldComponentUpdate(next: Readonly<StretchyDelimiterProps>): boolean {
    const { baseMathModeFontFamily, fontSize, delimiter, notifyData } = this.props;
    return (
      !next.updateOnlyOnNotifyDataChanged ||
      next.baseMathModeFontFamily !== baseMathModeFontFamily ||
      next.fontSize !== fontSize ||
      next.delimiter !== delimiter ||
      next.notifyData !== notifyData
    );
  }

  /**
   * Only the text pieces use the family's constructionFallback. The outlines are still asked for
   * under the original name.
   */
  override render(): ReactElement {
    const { baseMathModeFontFamily } = this.props;
    const family = getMathFontFamily(baseMathModeFontFamily);
    return (
      delimiterDrawing(family, this.props) ??
      this.#renderOutline() ??
      this.#renderPieces(family.constructionFallback ?? baseMathModeFontFamily)
    );
  }

  #renderOutline(): ReactElement | undefined {
    const { delimiter, fixedContextHandler, notifyData, zIndex, stretchToParent } = this.props;
    // "open-brace" gives the side "open" and the shape "brace". The lookup respects case:
    // "open-vert" is drawn as a bar, while "open-Vert" finds no outline and goes on to the pieces.
    const [side, shape = ""] = delimiter.split("-");
    const draw = outlineDrawings[shape];
    if (!draw) return undefined;
    // The test is against undefined because a zIndex of 0 must be kept.
    const style: CSSProperties = {
      ...(zIndex !== undefined && { zIndex }),
      ...(stretchToParent && stretchedToParent),
    };
    // The font size given to renderSvg is the one computed on the SVG element, and the drawing
    // functions use that, not the fontSize prop.
    return (
      <MeasuredSvg
        fixedContextHandler={fixedContextHandler}
        className={`stretchy-delimiter ${shape}`}
        heightShouldNotBeSmall
        changedData={notifyData}
        style={style}
        renderSvg={(width, height, fontSize) =>
          draw({ ...this.props, isOpening: side === "open" }, width, height, fontSize)
        }
      />
    );
  }

  #renderPieces(family: string): ReactElement {
    const { delimiter, fixedContextHandler, zIndex, fontSize, stretchToParent } = this.props;
    // A caller's factor wins, whether a number or a function. Otherwise the factor is worked out
    // from the height once that is measured.
    const fontSizeEm =
      this.props.fontSizeEm ??
      ((height: number) => bracketSizes.fontSizeEmByHeight(height, fontSize, delimiter));
    return (
      <VerticalComposedSymbol
        fixedContextHandler={fixedContextHandler}
        baseMathModeFontFamily={family}
        zIndex={zIndex}
        fontSizeEm={fontSizeEm}
        fontSize={fontSize}
        className={delimiter}
        stretchToParent={stretchToParent}
        {...slotPieces[delimiter]}
      />
    );
  }
}

interface OutlineOptions extends StretchyDelimiterProps {
  readonly isOpening: boolean;
}

/**
 * Sizes are in pixels of the SVG box with y pointing down, and the result becomes the content of
 * that SVG.
 */
type DrawOutline = (
  options: OutlineOptions,
  width: number,
  height: number,
  fontSize: number,
) => ReactNode;

/**
 * Keyed by the part of the delimiter name after the hyphen. A shape that isn't listed falls
 * through to the text pieces.
 */
const outlineDrawings: Readonly<Record<string, DrawOutline | undefined>> = {
  parenthesis: drawPieces("parenthesis"),
  bracket: drawPieces("bracket"),
  brace: drawPieces("brace"),
  vert: drawBar,
  angle: drawAngle,
  slash: drawSlash,
};

/**
 * Runs once per shape while the table is built. The returned function picks the side at each
 * drawing and leaves the width unused, because the path is fitted by height and font size.
 */
function drawPieces(shape: "parenthesis" | "bracket" | "brace"): DrawOutline {
  return ({ baseMathModeFontFamily, isOpening }, _width, height, fontSize) => {
    const side = isOpening ? "left" : "right";
    const path = stretchedDelimiterPath(baseMathModeFontFamily, shape, side, height, fontSize);
    return <path d={path} fill="currentColor" stroke="none" />;
  };
}

/**
 * One bar serves both sides. It is centred, so a stroke of 1 in a box of 10 starts at 4.5.
 */
function drawBar(_options: OutlineOptions, width: number, height: number, fontSize: number) {
  const stroke = strokeWidthForFontSize(fontSize);
  return (
    <rect
      x={(width - stroke) / 2}
      y={0}
      width={stroke}
      height={height}
      fill="currentColor"
      stroke="none"
    />
  );
}

/** A box lower than twice the font size gets a narrower angle, centred. */
function drawAngle({ isOpening }: OutlineOptions, width: number, height: number, fontSize: number) {
  // At width 10, height 20 and font size 20 the angle gets half the width, leaving 2.5 free on
  // each side. From a height of 40 on, the inset is 0.
  const inset = (width - Math.min(1, height / (2 * fontSize)) * width) / 2;
  // Keeps the tip off the edge, where the stroke would be cut, even when the inset is 0.
  const tip = Math.max(fontSize / 18, inset);
  const margin = fontSize / 9;
  // An opening angle has its ends on the right and its tip on the left, and a closing one is its
  // mirror image.
  const [end, point] = isOpening ? [width - inset, tip] : [inset, width - tip];
  return drawLine(fontSize, [
    [end, margin],
    [point, height / 2],
    [end, height - margin],
  ]);
}

/**
 * The opening slash leans like "/" and the closing one like "\". At font size 18 the margin is 2,
 * so in a box of 12 by 40 the opening one runs from (10, 1) to (2, 39).
 */
function drawSlash({ isOpening }: OutlineOptions, width: number, height: number, fontSize: number) {
  const margin = fontSize / 9;
  const [top, bottom] = isOpening ? [width - margin, margin] : [margin, width - margin];
  return drawLine(fontSize, [
    [top, margin / 2],
    [bottom, height - margin / 2],
  ]);
}

/**
 * The line is open and unfilled, so its points are joined in the order given and the ends stay
 * apart.
 */
function drawLine(fontSize: number, points: readonly (readonly [number, number])[]) {
  return (
    <polyline
      points={points.map(([x, y]) => `${x.toFixed(2)},${y.toFixed(2)}`).join(" ")}
      fill="none"
      stroke="currentColor"
      strokeWidth={strokeWidthForFontSize(fontSize)}
    />
  );
}

/**
 * Start and end are optional: a 0 in the table below is falsy, so its property is left out
 * altogether. A floor thus has a repeated piece and an end, a ceiling a start and a repeated
 * piece.
 */
interface SlotPieces {
  readonly heightChar: string;
  readonly startChar?: string;
  readonly repeatChar: string;
  readonly endChar?: string;
}

/** Character codes of the pieces, which the math-mode faces hold; 0 for a piece that isn't there. */
const slotPieces: Readonly<Partial<Record<DelimiterName, SlotPieces>>> = Object.fromEntries(
  (
    [
      ["open-Vert", 0, 0x23f0, 0],
      ["close-Vert", 0, 0x23f0, 0],
      ["open-floor", 0, 0x23f7, 0x23f6],
      ["close-floor", 0, 0x23f9, 0x23f8],
      ["open-ceil", 0x23f2, 0x23f3, 0],
      ["close-ceil", 0x23f4, 0x23f5, 0],
      ["open-uparrow", 0x23fa, 0x23fb, 0],
      ["close-uparrow", 0x23fa, 0x23fb, 0],
      ["open-downarrow", 0, 0x23fd, 0x23fc],
      ["close-downarrow", 0, 0x23fd, 0x23fc],
      ["open-updownarrow", 0x23fe, 0x2400, 0x23ff],
      ["close-updownarrow", 0x23fe, 0x2400, 0x23ff],
      ["open-Uparrow", 0x2401, 0x2402, 0],
      ["close-Uparrow", 0x2401, 0x2402, 0],
      ["open-Downarrow", 0, 0x2404, 0x2403],
      ["close-Downarrow", 0, 0x2404, 0x2403],
      ["open-Updownarrow", 0x2401, 0x2404, 0x2403],
      ["close-Updownarrow", 0x2401, 0x2404, 0x2403],
    ] as const
  ).map(([delimiter, start, repeat, end]) => [
    delimiter,
    {
      heightChar: bracketSizes.bracketNameUnicodeSymbol(delimiter),
      ...(start && { startChar: String.fromCodePoint(start) }),
      repeatChar: String.fromCodePoint(repeat),
      ...(end && { endChar: String.fromCodePoint(end) }),
    },
  ]),
);
