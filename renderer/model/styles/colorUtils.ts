import type { ColorValue } from "../records/types.ts";

// A stored colour is shown as it was written; it is parsed only where a caller needs numbers.

type ColorArray = Exclude<ColorValue, string>;

const black: ColorArray = [0, 0, 0];

/** Turns colours into CSS texts, hexadecimal texts and numbers. */
export const colorUtils = {
  blackArr: black,
  whiteArr: [255, 255, 255] as ColorArray,
  greenArr: [0, 255, 0] as ColorArray,

  getHtmlColor,

  /** The opaque colour and its opacity, for SVG attributes and controls that keep them apart. */
  getHtmlColorWithOpacity(color: ColorValue | null | undefined): {
    color: string | undefined;
    opacity: number;
  } {
    if (color == null) return { color: undefined, opacity: 1 };
    if (color === "none") return { color, opacity: 1 };
    const [red, green, blue, alpha = 1] = colorToArr(color, black);
    return { color: getHtmlColor([red, green, blue]), opacity: alpha };
  },

  /** A chosen ground, and the colour of text on it that has none of its own: a document in dark
   * colours writes light, which nobody could read on a light ground. `editor.css` knows of that. */
  getGroundStyle(ground: ColorValue): {
    readonly backgroundColor: string;
    readonly color?: string;
  } {
    const isLight = getBrightness(ground) > 127;
    return {
      // With a word that browsers don't know, an element would keep the ground it had.
      backgroundColor: getHtmlColor(ground, "transparent"),
      ...(isLight && { color: "var(--text-on-light, inherit)" }),
    };
  },

  getBrightness,

  /** What `getGroundStyle` has given a light ground. */
  lightGroundSelector: "[style*='--text-on-light']",

  colorToArr,
  colorToHex: (color: ColorValue, fallback: ColorArray): string =>
    colorArrToHex(colorToArr(color, fallback)),
  colorArrToHex,

  /** Also true for names and texts that can't be read, which LaTeX writers therefore leave out. */
  isBlackColor(color: ColorValue | null | undefined): boolean {
    if (!color) return false;
    const [red, green, blue] = colorToArr(color, black);
    return red === 0 && green === 0 && blue === 0;
  },

  setAlpha: ([red, green, blue]: ColorArray, alpha: number): ColorArray => [
    red,
    green,
    blue,
    alpha,
  ],
};

/** From 0 to 255, as people see it; of what shines through, as on black. */
function getBrightness(color: ColorValue): number {
  const [red, green, blue, alpha = 1] = colorToArr(color, black);
  return (0.299 * red + 0.587 * green + 0.114 * blue) * alpha;
}

function getHtmlColor(color: ColorValue, fallback?: ColorValue): string {
  if (color === "none") return fallback && fallback !== "none" ? getHtmlColor(fallback) : "none";
  if (typeof color === "string") return color;
  return `${color.length === 4 ? "rgba" : "rgb"}(${color.join(",")})`;
}

function colorToArr(color: ColorValue, fallback: ColorArray): ColorArray {
  return typeof color === "string" ? stringToRgbaArr(color, fallback) : color;
}

function stringToRgbaArr(text: string, fallback: ColorArray): ColorArray {
  const parts =
    /^rgba\((\d+),\s*(\d+),\s*(\d+),\s*(\d*\.?\d+|\d+\.)\)/.exec(text) ??
    /^rgb\((\d+),\s*(\d+),\s*(\d+)\)/.exec(text);
  if (parts) {
    const [, red, green, blue, alpha = 1] = parts;
    return [Number(red), Number(green), Number(blue), Number(alpha)];
  }
  if (!text.startsWith("#")) return fallback;
  const withAlpha = hexToRgba(text);
  if (withAlpha) {
    const { r, g, b, a } = withAlpha;
    return [r, g, b, Math.round((a / 255) * 100) / 100];
  }
  const opaque = hexToRgb(text);
  return opaque ? [opaque.r, opaque.g, opaque.b, 1] : fallback;
}

function hexToRgb(text: string): { r: number; g: number; b: number } | undefined {
  const bytes = hexBytes(text, 3);
  return bytes && { r: bytes[0] as number, g: bytes[1] as number, b: bytes[2] as number };
}

function hexToRgba(text: string): { r: number; g: number; b: number; a: number } | undefined {
  const bytes = hexBytes(text, 4);
  return (
    bytes && {
      r: bytes[0] as number,
      g: bytes[1] as number,
      b: bytes[2] as number,
      a: bytes[3] as number,
    }
  );
}

function hexBytes(text: string, count: number): readonly number[] | undefined {
  const digits = /^#?([0-9a-f]+)$/i.exec(text)?.[1];
  if (digits?.length !== count && digits?.length !== 2 * count) return undefined;
  const pairs =
    digits.length === count ? [...digits].map((digit) => digit + digit) : digits.match(/../g);
  return pairs?.map((pair) => Number.parseInt(pair, 16));
}

function colorArrToHex([red, green, blue, alpha]: ColorArray): string {
  const opaque = `#${byteHex(red)}${byteHex(green)}${byteHex(blue)}`;
  return alpha === undefined ? opaque : opaque + byteHex(Math.round(alpha * 255));
}

function byteHex(value: number): string {
  const byte = Math.min(255, Math.max(0, value));
  return byte.toString(16).toUpperCase().padStart(2, "0");
}
