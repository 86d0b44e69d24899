// Font keys as documents store them, turned into CSS stacks and into the names that menus show.

import type { TextFontKey } from "../records/types.ts";
import { getMathFontFamily } from "./mathFontFamilies.ts";
import { mathStylePostfix } from "./openTypeMathFonts.ts";

type LegacyFamily = "Asana" | "LatinModern" | "ThickerLm" | "Sans";
export type MathFontUsage = "characters" | "use-custom-symbol";

/**
 * Doubles as a marker: `replaceWithBaseTextModeFont` recognizes text inside math by comparing a
 * stack with this exact string, so `legacyStack` must return it unaltered for `\text`.
 */
const sansTextStack =
  "arial, verdana, geneva, lucida, 'lucida grande', arial, helvetica, sans-serif";
const timesStack = "'Times New Roman', Times, serif";

const textFonts: ReadonlyMap<string, { readonly stack: string; readonly display: string }> =
  new Map([
    ["default", { stack: timesStack, display: "(font default)" }],
    ["ptm", { stack: timesStack, display: "Times New Roman" }],
    ["pcr", { stack: "Courier New, Courier, monospace", display: "Courier New" }],
    ["helvet", { stack: "Arial, Helvetica, sans-serif", display: "Arial" }],
    ["cmun-serif", shipped("Computer Modern Serif")],
    ["cmun-sans", shipped("Computer Modern Sans")],
    ["cmun-typewriter", shipped("Computer Modern Typewriter")],
    ["thickercm-serif", shipped("Thicker Computer Modern Serif")],
  ]);

/**
 * The keys also decide membership: `legacyFamily` takes a name for a legacy family only if it
 * stands here.
 */
const legacyDisplayNames: Readonly<Record<LegacyFamily, string>> = {
  Asana: "Asana",
  LatinModern: "Latin Modern (similar to Latex)",
  ThickerLm: "Thicker Latin Modern (similar to Latex)",
  Sans: "Sans Serif (similar to Arial)",
};

export const mathFontTables = {
  /** The stack for a math style command, "default", "raw" or `\text`. Asana stands behind every
   * family for the characters that it lacks, and for a family that this machine doesn't have. */
  mathFontFamilyFromKey(
    styleKey: string,
    family: string | undefined,
    usage: MathFontUsage = "characters",
    baseTextFont?: TextFontKey,
  ): string {
    const { styles } = getMathFontFamily(family);
    if (!styles) {
      // Reached by the four plain families and by unknown ids, which `legacyFamily` turns into
      // Asana.
      const stack = legacyStack(styleKey, legacyFamily(family));
      return mathFontTables.replaceWithBaseTextModeFont(stack, baseTextFont);
    }
    if (styleKey === "\\text") {
      // The text families, Asana and LatinModern, have no `styles`, so the second call ends in
      // `legacyStack` and the base text font can still replace the result.
      return mathFontTables.mathFontFamilyFromKey(styleKey, styles.textFamily, usage, baseTextFont);
    }
    const supplier = own(styles.fallbackStyles, styleKey);
    // The base text font can be left out here, because `\text` has returned above and no other
    // style yields the sans text stack.
    if (supplier) return mathFontTables.mathFontFamilyFromKey(styleKey, supplier, usage);
    if (styleKey === "raw") return styles.raw;
    const postfix = own(styles.postfix, styleKey);
    // `family` is a registered id here, since the default record has no `styles`. Fira with
    // `\mathbf` gives "Fira-Mathbf" before the normal stack; a key without a suffix, such as
    // "default", gives the normal stack alone.
    return postfix ? `${family}-${postfix}, ${styles.normal}` : styles.normal;
  },

  /** Text inside math is set in the document's text font, when there is one. */
  replaceWithBaseTextModeFont: (stack: string, baseTextFont?: TextFontKey): string =>
    baseTextFont && stack === sansTextStack
      ? mathFontTables.textFontFamilyFromKey(baseTextFont)
      : stack,

  textFontFamilyFromKey: (font: TextFontKey | undefined): string =>
    mathFontTables.isLocalFont(font)
      ? mathFontTables.getFontFamilyFromLocalFontName(font.name)
      : (textFonts.get(font ?? "")?.stack ?? timesStack),
  textFontDisplayFromKey: (font: TextFontKey | undefined): string =>
    mathFontTables.isLocalFont(font)
      ? font.name
      : (textFonts.get(font ?? "")?.display ?? "Times New Roman"),

  // Legacy records have no `displayName`, so their labels come from the table; an unknown family
  // is shown as "Asana".
  mathFontDisplayFromKey: (family: string | undefined): string =>
    getMathFontFamily(family).displayName ?? legacyDisplayNames[legacyFamily(family)],
  getOverBracketFontFamily(family: string | undefined): string {
    const legacy = legacyFamily(family);
    // For LatinModern this gives "LatinModern-Math, LatinModern", with no Asana behind it, unlike
    // the stacks for styles.
    return getMathFontFamily(family).constructionFont ?? `${legacy}-Math, ${legacy}`;
  },

  /** Without faces of its own for the math styles, a family gets a synthesized italic. */
  mathFontFamilySupportSubFont: (family: string | undefined): boolean =>
    !family || getMathFontFamily(family).id !== "legacy",
  defaultMathUsageFamily: (): string =>
    mathFontTables.mathFontFamilyFromKey("default", "Asana", "characters"),

  // Only the opening double quote is tested and the last character is dropped with it, so a quoted
  // name must be closed. Single quotes stay.
  getFontNameWithoutQuote: (name: string): string =>
    name.startsWith('"') ? name.slice(1, -1) : name,
  getFontNameOrLocalName: (font: TextFontKey): string =>
    mathFontTables.isLocalFont(font) ? font.name : font,
  isLocalFont: (value: unknown): value is { readonly name: string } =>
    typeof value === "object" && value !== null,
  getFontFamilyFromLocalFontName: (name: string): string => `${name}, Arial, Helvetica, sans-serif`,
};

function legacyStack(styleKey: string, family: LegacyFamily): string {
  if (styleKey === "\\text") return sansTextStack;
  if (styleKey === "raw") return family === "Asana" ? "Asana" : `${family}, Asana`;
  const postfix = own(mathStylePostfix, styleKey);
  const normal = `${family}-Math, ${family}`;
  const stack = postfix ? `${family}-${postfix}, ${normal}` : normal;
  // Sans with `\mathbf` becomes "Sans-Mathbf, Sans-Math, Sans, Asana-Math, Asana"; Asana itself
  // needs no second mention of its faces.
  return family === "Asana" ? stack : `${stack}, Asana-Math, Asana`;
}

function legacyFamily(family: string | undefined): LegacyFamily {
  return family && Object.hasOwn(legacyDisplayNames, family) ? (family as LegacyFamily) : "Asana";
}

/**
 * Looks at own keys only, so that a style key like "toString" doesn't find a method inherited from
 * `Object.prototype`.
 */
function own<T>(record: Readonly<Record<string, T>> | undefined, key: string): T | undefined {
  return record && Object.hasOwn(record, key) ? record[key] : undefined;
}

/**
 * The name serves both as CSS family and as menu label, so changing it for the menu also changes
 * which face is asked for.
 */
function shipped(family: string) {
  return { stack: `${family}, serif`, display: family };
}
