// Colours as LaTeX names and mixes them, with those that a text defines.
import type { BlockStyle } from "../../model/records/types.ts";

/**
 * Whole numbers from 0 to 255, as toChannels makes them.
 */
type Channels = readonly [red: number, green: number, blue: number];

/** The usual names; LaTeX has its numbers from 0 to 1. */
const usual: Readonly<Record<string, Channels>> = {
  black: [0, 0, 0],
  red: [255, 0, 0],
  green: [0, 255, 0],
  blue: [0, 0, 255],
  cyan: [0, 255, 255],
  magenta: [255, 0, 255],
  yellow: [255, 255, 0],
  orange: [255, 128, 0],
  purple: [191, 0, 64],
  violet: [128, 0, 128],
  brown: [191, 128, 64],
  gray: [128, 128, 128],
  darkgray: [64, 64, 64],
  lightgray: [191, 191, 191],
  white: [255, 255, 255],
};

/**
 * The groups are name and model of a "\definecolor", the new name of a "\colorlet", and last the
 * value of either. A "\colorlet" leaves the model undefined, and so its value is mixed instead of
 * read as numbers.
 */
const definition =
  /\\(?:definecolor\s*\{([^{}]*)\}\s*\{([^{}]*)\}|colorlet\s*\{([^{}]*)\})\s*\{([^{}]*)\}/g;

export class LatexColors {
  private readonly own = new Map<string, Channels>();
  /** As the text defines them, by their names. */
  readonly definitions = new Map<string, string>();

  /** @param text without comments */
  constructor(text: string) {
    // Goes in the order of the text, so a colour can be mixed from those defined before it, and a
    // later definition of the same name wins.
    for (const [written, name, model, copy, value = ""] of text.matchAll(definition)) {
      const color = model ? readNumbers(model, value) : this.mix(value);
      const key = (name ?? copy ?? "").trim();
      this.definitions.set(key, written);
      // A definition whose value can't be read is still listed in `definitions`, but gives no
      // colour here.
      if (color) this.own.set(key, color);
    }
  }

  /** The style of what stands behind "\color"; none for a colour that nobody knows. */
  read(model: string | undefined, value: string): BlockStyle {
    const color = model ? readNumbers(model, value) : this.mix(value);
    return color ? { color } : {};
  }

  /** "red!20!blue" is a fifth of red in blue, "red!20" in white. */
  private mix(value: string): Channels | undefined {
    // Works from left to right and rounds after each step. "red!20!blue" has the parts "20" and
    // "blue": 0.2 * 255 = 51 of red and 0.8 * 255 = 204 of blue give [51, 0, 204].
    const [name = "", ...parts] = value.split("!").map((part) => part.trim());
    let color = this.find(name);
    for (let index = 0; index < parts.length && color; index += 2) {
      const share = Number(parts[index]) / 100;
      const other = this.find(parts[index + 1] ?? "white");
      // Written with a negation so that NaN, from a share that is no number, fails too.
      if (!other || !(share >= 0 && share <= 1)) return undefined;
      color = toChannels(color.map((part, at) => share * part + (1 - share) * (other[at] ?? 0)));
    }
    return color;
  }

  /**
   * The text's own colours come first, so it can redefine "red". Without hasOwn, a name like
   * "constructor" would find what every object inherits.
   */
  private find = (name: string): Channels | undefined =>
    this.own.get(name) ?? (Object.hasOwn(usual, name) ? usual[name] : undefined);
}

function readNumbers(model: string, value: string): Channels | undefined {
  if (model === "HTML") {
    const parts = /^\s*([\da-f]{2})([\da-f]{2})([\da-f]{2})\s*$/i.exec(value)?.slice(1);
    return parts && toChannels(parts.map((part) => Number.parseInt(part, 16)));
  }
  // An empty part counts as 0, since Number("") is 0.
  const parts = value.split(",").map(Number);
  if (parts.some(Number.isNaN)) return undefined;
  const [first = 0, second = 0, third = 0, black = 0] = parts;
  if (model === "RGB") return toChannels(parts);
  if (model === "rgb") return toChannels(parts.map((part) => part * 255));
  if (model === "gray") return toChannels([first, first, first].map((part) => part * 255));
  if (model !== "cmyk") return undefined;
  // "0,0.5,1,0" gives 255, 127.5 and 0, rounded to [255, 128, 0].
  return toChannels([first, second, third].map((part) => 255 * (1 - part) * (1 - black)));
}

/**
 * Missing channels become 0, and those beyond the third are dropped.
 */
const toChannels = (parts: readonly number[]): Channels =>
  [0, 1, 2].map((at) =>
    Math.min(Math.max(Math.round(parts[at] ?? 0), 0), 255),
  ) as unknown as Channels;
