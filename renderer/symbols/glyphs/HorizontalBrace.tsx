/*
 * Draws a curly brace of a given width over or under a formula. Rendering first asks the math font
 * for a construction, and only when that gives nothing does it build a row of text pieces: first
 * end, run, point, the same run again, last end. Both routes work from the pixel width and font
 * size in the props, so nothing is measured and no state is kept.
 */
import { type CSSProperties, PureComponent, type ReactElement } from "react";
import { getMathFontFamily } from "../../model/fonts/mathFontFamilies.ts";
import { mathFontTables } from "../../model/fonts/mathFontTables.ts";
import { bracketSizes } from "./bracketSizes.ts";
import { repeatedPieceEm } from "./ComposedSymbol.tsx";
import { horizontalBraceConstruction } from "./horizontalBraceConstruction.tsx";
import "./composedSymbols.css";

export interface HorizontalBraceProps {
  /** The single brace character, whatever the width. */
  readonly isNormal?: boolean | undefined;
  /** Sizes in pixels. */
  readonly width?: number | undefined;
  readonly fontSize?: number | undefined;
  /** The brace under a formula, its point downward. */
  readonly isReverse?: boolean | undefined;
  readonly mathFontFamily: string;
}

const defaultFontSize = 17;
const pieces = {
  over: { single: "\u23e5", first: "\u23dc", repeated: "\u23df", point: "\u23dd", last: "\u23de" },
  under: { single: "\u23e6", first: "\u23e0", repeated: "\u23e3", point: "\u23e1", last: "\u23e2" },
};

/** The brace over or under a formula: from the font, or a row of pieces of text. */
export class HorizontalBrace extends PureComponent<HorizontalBraceProps> {
  override render(): ReactElement {
    const { width, fontSize = defaultFontSize, isReverse = false, mathFontFamily } = this.props;
    const family = getMathFontFamily(mathFontFamily);
    // Without a width the brace is one font size long, so 17 pixels when both sizes are left out.
    const length = width ?? fontSize;
    return (
      horizontalBraceConstruction(family, length, fontSize, isReverse) ??
      this.#renderPieces(length, fontSize)
    );
  }

  #renderPieces(width: number, fontSize: number): ReactElement {
    const { isNormal, isReverse, mathFontFamily } = this.props;
    const { single, first, repeated, point, last } = pieces[isReverse ? "under" : "over"];
    const style: CSSProperties = {
      fontFamily: mathFontTables.getOverBracketFontFamily(mathFontFamily),
      fontStyle: "normal",
    };
    // This applies to the text route alone: a brace built by the font has returned before isNormal
    // is read.
    if (isNormal || bracketSizes.shouldUseSingleBracket(width, fontSize)) {
      return <brace-top-wrapper style={{ ...style, height: "0.4em" }}>{single}</brace-top-wrapper>;
    }
    const factor =
      mathFontFamily === "Sans"
        ? 0.8
        : bracketSizes.fontSizeEmByHeight(width, fontSize, "open-brace");
    const step = factor * fontSize;
    // Pieces needed to cover half the width, plus one so that rounding down leaves no gap: at
    // width 100 with pieces 5 pixels wide, 100 / 2 / 5 + 1 = 11 on each side.
    const count = Math.floor(width / 2 / (repeatedPieceEm * step)) + 1;
    const run = (
      <middle-wrapper>
        <fixed>
          {Array.from({ length: count }, (_, index) => (
            // biome-ignore lint/suspicious/noArrayIndexKey: the pieces are all the same
            <middle-inside key={index}>{repeated}</middle-inside>
          ))}
        </fixed>
      </middle-wrapper>
    );
    // The wrapper's own font size is the factor, so its em equals step when the surrounding text
    // has fontSize. At factor 0.8 and 20 pixels, step is 16 and a width of 100 becomes 6.25em.
    return (
      <brace-top-wrapper
        style={{
          ...style,
          fontSize: `${factor}em`,
          width: `${Math.round(width) / step}em`,
          height: "0.65em",
        }}
      >
        <first>{first}</first>
        {run}
        <middle>{point}</middle>
        {run}
        <last>{last}</last>
      </brace-top-wrapper>
    );
  }
}
