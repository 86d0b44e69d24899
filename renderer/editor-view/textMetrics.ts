import { glyphExtentClasses } from "./glyphExtentClasses.ts";

/** A text, or its graphemes. */
type AnyText = { toString(): string };

const ellipsis = "...";
let canvas: HTMLCanvasElement | undefined;

export const textMetrics = {
  /** Never on the page. */
  getMeasureCanvas(): HTMLCanvasElement {
    if (!canvas) {
      canvas = document.createElement("canvas");
      canvas.style.width = "0px";
      canvas.style.height = "0px";
    }
    return canvas;
  },

  isAnyUpperBig: (text: AnyText): boolean => Array.from(text.toString()).some(isTall),
  isAnyLowerBig: (text: AnyText): boolean => Array.from(text.toString()).some(isDeep),
  isUpperSmall: (text: AnyText): boolean => !textMetrics.isAnyUpperBig(text),

  /** One letter whose tall stroke stands left, or right. */
  isUpperLeftSign: (text: string): boolean => /^[bhk]$/.test(text),
  isUpperRightSign: (text: string): boolean => /^[dfj]$/.test(text),

  // The baseline of a line box stands at five sixths of its height.
};

/** Cuts texts to two lines of a width. */
export class TextEllipsisScope {
  readonly #measure: (text: string) => number;
  readonly #width: number;

  constructor(measure: (text: string) => number, width: number) {
    this.#measure = measure;
    this.#width = width;
  }

  getText(text: string): string {
    const pieces = text.split(/\b|(?=\W)/);
    const first = this.#countFitting(pieces, this.#width);
    const rest = pieces.slice(first);
    const second = this.#countFitting(rest, this.#width - this.#measure(ellipsis));
    if (second === rest.length) return text;
    return pieces.slice(0, first + second).join("") + ellipsis;
  }

  #countFitting(pieces: readonly string[], width: number): number {
    let used = 0;
    const end = pieces.findIndex((piece) => {
      used += this.#measure(piece);
      return used > width;
    });
    return end < 0 ? pieces.length : end;
  }
}

function isTall(character: string): boolean {
  const extent = glyphExtentClasses.get(character.charCodeAt(0));
  if (extent) return extent !== "l";
  return !/[a-z+\-=<>~\u2190-\u22ff\u27c0-\u27ff\u2900-\u2aff\u{1d400}-\u{1d7ff}]/u.test(character);
}

function isDeep(character: string): boolean {
  const extent = glyphExtentClasses.get(character.charCodeAt(0));
  return extent === "b" || extent === "l";
}
