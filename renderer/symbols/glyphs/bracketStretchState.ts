// From the extent that a delimiter must cover to the numbers of its box: how tall it is in em, and
// where the baseline lies in it.
import { bracketSizes } from "./bracketSizes.ts";

/** Empty while the delimiter isn't stretched. Extents are in pixels. */
export interface BracketStretchState {
  readonly heightTop?: number;
  readonly heightBottom?: number;
  /** The stretch is centred on the math axis. */
  readonly symmetric?: boolean;
  /** Ascent of the hidden character that sets the box's baseline, when the family measures it. */
  readonly baselineAscentEm?: number | undefined;
  readonly hiddenSpanMarginTop?: string;
  readonly hiddenSpanAlignSelf?: "flex-start" | undefined;
  readonly calculatedHalfTop?: number;
  readonly calculatedHalfBottom?: number;
  readonly fontSize?: number;
  /** Font-size factor of the drawing. */
  readonly fontSizeEm?: number;
  readonly height?: string;
}

const defaultAscentEm = 1.05;

/** Of the math axis above the baseline. */
const axisEm = 0.3;

export const bracketStretchState = {
  constructManageState(
    heightTop: number,
    heightBottom: number,
    fontSize: number,
    symmetric: boolean,
    delimiter: string | undefined,
    previous: BracketStretchState,
    baselineAscentEm?: number,
  ): BracketStretchState | "unchanged" {
    if (
      previous.heightTop === heightTop &&
      previous.heightBottom === heightBottom &&
      previous.symmetric === symmetric &&
      previous.baselineAscentEm === baselineAscentEm
    ) {
      return "unchanged";
    }
    const box = symmetric
      ? symmetricBox(heightTop, heightBottom, fontSize, baselineAscentEm)
      : baselineBox(heightTop, heightBottom, fontSize, baselineAscentEm);
    const { totalHeight, ...placed } = box;
    // Whole pixels, unless the family's own ascent places the box exactly
    const height = baselineAscentEm === undefined ? Math.ceil(totalHeight) : totalHeight;
    return {
      heightTop,
      heightBottom,
      symmetric,
      baselineAscentEm,
      ...placed,
      fontSize,
      fontSizeEm: bracketSizes.fontSizeEmByHeight(totalHeight, fontSize, delimiter),
      height: `${height / fontSize}em`,
    };
  },

  clearCustomHeight: (state: BracketStretchState): BracketStretchState | "unchanged" =>
    state.heightTop || state.heightBottom || state.symmetric ? {} : "unchanged",
};

function symmetricBox(
  heightTop: number,
  heightBottom: number,
  fontSize: number,
  baselineAscentEm: number | undefined,
) {
  const { halfTop, halfBottom } = bracketSizes.getSymmetricBracketHeightInfo(
    heightTop,
    heightBottom,
    fontSize,
  );
  const calculatedHalfTop = halfTop - fontSize / 10;
  const calculatedHalfBottom = halfBottom + fontSize / 10;
  const half = Math.max(calculatedHalfTop, calculatedHalfBottom);
  return {
    ...(baselineAscentEm === undefined
      ? { hiddenSpanMarginTop: "-0.2em" }
      : hangBaseline(half + axisEm * fontSize, fontSize, baselineAscentEm)),
    calculatedHalfTop,
    calculatedHalfBottom,
    totalHeight: 2 * half,
  };
}

function baselineBox(
  heightTop: number,
  heightBottom: number,
  fontSize: number,
  baselineAscentEm: number | undefined,
) {
  return {
    ...hangBaseline(heightTop, fontSize, baselineAscentEm),
    calculatedHalfTop: heightTop,
    calculatedHalfBottom: heightBottom,
    totalHeight: heightTop + heightBottom,
  };
}

/** The hidden character hangs from the box's top, pushed down until its baseline is right. */
function hangBaseline(
  belowTop: number,
  fontSize: number,
  baselineAscentEm: number | undefined,
): Pick<BracketStretchState, "hiddenSpanMarginTop" | "hiddenSpanAlignSelf"> {
  const exact = belowTop - fontSize * (baselineAscentEm ?? defaultAscentEm);
  const margin = baselineAscentEm === undefined ? Math.round(exact) : exact;
  return { hiddenSpanMarginTop: `${margin / fontSize}em`, hiddenSpanAlignSelf: "flex-start" };
}
