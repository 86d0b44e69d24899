// Every font family that the application ships, its faces, and where their files are. Names are
// parsed by their form alone, so this needs no page.
import { getMathFontFamily, listMathFontFamilies } from "../../model/fonts/mathFontFamilies.ts";
import type { FontCatalogue } from "../../model/fonts/mathFontsDataHolder.ts";

export type FontParsedInfo =
  | { readonly fontMode: "system-text-mode" | "not-found"; readonly name: string }
  | TextFaceInfo
  | MathFaceInfo;

interface TextFaceInfo {
  readonly fontMode: "text-mode";
  readonly baseFontFamily: string;
  readonly bold: boolean;
  readonly italic: boolean;
}

interface MathFaceInfo {
  readonly fontMode: "math-mode";
  readonly baseFontFamily: string;
  /** Absent for the family's base face. */
  readonly postfix?: string;
  readonly fullFontName: string;
}

/** Fonts that most systems have, and the family of the page that is them or stands in for them. */
const systemFonts: ReadonlyMap<string, string> = new Map([
  ["pcr", "Courier New"],
  ["helvet", "Arial"],
  ["ptm", "Times New Roman"],
]);

/** Folder and files: regular, bold, italic, bold italic. */
const textFamilies: ReadonlyMap<string, readonly [folder: string, files: readonly string[]]> =
  new Map([
    ["Arial", standardFamily("Arimo")],
    ["Times New Roman", standardFamily("Tinos")],
    ["Courier New", standardFamily("Cousine")],
    ["Cousine", standardFamily("Cousine")],
    ["Computer Modern Serif", ["computer-modern/Serif", ["cmunrm", "cmunbx", "cmunti", "cmunbi"]]],
    ["Computer Modern Sans", ["computer-modern/Sans", ["cmunss", "cmunsx", "cmunsi", "cmunso"]]],
    [
      "Computer Modern Typewriter",
      ["computer-modern/Typewriter", ["cmuntt", "cmuntb", "cmunit", "cmuntx"]],
    ],
    [
      "Thicker Computer Modern Serif",
      [
        "computer-modern/BookSerif",
        ["NewCM10-Book", "NewCM10-Bold", "NewCM10-BookItalic", "NewCM10-BoldItalic"],
      ],
    ],
  ]);

function standardFamily(substitute: string): readonly [folder: string, files: readonly string[]] {
  const styles = ["400Regular", "700Bold", "400Regular_Italic", "700Bold_Italic"];
  return ["standard", styles.map((style) => `${substitute}_${style}`)];
}

const textEndings = ["", "-Bold", "-Italic", "-Bold-Italic"];

/** Files of the base face and the math-mode face, and how the names of the others begin. */
const sharedMathFamilies: ReadonlyMap<
  string,
  readonly [base: string, mode: string, prefix: string]
> = new Map([
  ["Asana", ["Asana-Math", "Asana-math-mode", "Asana"]],
  ["LatinModern", ["latinmodern-math", "latinmodern-math-mode", "latinmodern"]],
  ["ThickerLm", ["thickerlm-math", "thickerlm-math-mode", "thickerlm"]],
  ["Sans", ["Sans-Math", "Sans-Math-mode", "Sans"]],
]);
const sansOwnStyles = ["Mathit", "Mathbf", "Bold"];

const sharedPostfixes = [
  "Math",
  "Mathbb",
  "Mathit",
  "Mathcal",
  "Mathscr",
  "Mathfrak",
  "Mathsf",
  "Mathtt",
  "Mathrm",
  "Mathbf",
  "Bold",
];
/** "Math" comes last, since the others are looked for first. */
const postfixes = [...sharedPostfixes.slice(1), "Math"];

const mathFamilies = [
  "Asana",
  ...listMathFontFamilies()
    .filter(({ assets }) => assets)
    .map(({ id }) => id),
  "LatinModern",
  "ThickerLm",
  "Sans",
];

export const fontsInfo = {
  parseFontInfo,
  isFontLoadable: (name: string): boolean => isShipped(parseFontInfo(name)),
  isFontBold(name: string): boolean {
    const info = parseFontInfo(name);
    if (info.fontMode === "text-mode") return info.bold;
    return info.fontMode === "math-mode" && (info.postfix === "Bold" || info.postfix === "Mathbf");
  },
  isTextModeFontItalic(name: string): boolean {
    const info = parseFontInfo(name);
    return info.fontMode === "text-mode" && info.italic;
  },
  isSystemFont: (name: string): boolean => parseFontInfo(name).fontMode === "system-text-mode",

  /** The faces of the family that the name belongs to; a system or unknown name stands alone. */
  getFontFullNameList(name: string): readonly string[] {
    const info = parseFontInfo(name);
    switch (info.fontMode) {
      case "text-mode":
        return fontsInfo.getTextFontFullNames(info.baseFontFamily);
      case "math-mode":
        return fontsInfo.getMathFontFullNames(info.baseFontFamily);
      default:
        return [name];
    }
  },
  getTextFontFullNames: (family: string): readonly string[] =>
    textEndings.map((ending) => family + ending),
  getMathFontFullNames: (family: string): readonly string[] =>
    getMathFontFamily(family).assets?.faces ?? [
      family,
      ...sharedPostfixes.map((postfix) => `${family}-${postfix}`),
    ],
  /** A system font gives the family of the page that serves for it. */
  fetchFontInfoOfFamily(name: string): readonly [family: string, faces: readonly FontParsedInfo[]] {
    const info = parseFontInfo(systemFonts.get(name) ?? name);
    const family = isShipped(info) ? info.baseFontFamily : name;
    return [family, fontsInfo.getFontFullNameList(family).map(parseFontInfo)];
  },
  constructFullFontName(
    name: string,
    { bold, italic }: { readonly bold: boolean; readonly italic: boolean },
  ): string {
    const info = parseFontInfo(name);
    if (info.fontMode !== "text-mode") return name;
    return info.baseFontFamily + (bold ? "-Bold" : "") + (italic ? "-Italic" : "");
  },

  /** The address of the face's file; nothing for a font that isn't shipped. */
  getFontUrl(name: string): string | undefined {
    const info = parseFontInfo(name);
    if (info.fontMode === "text-mode") return textFaceUrl(info);
    if (info.fontMode !== "math-mode") return undefined;
    const folder = assetFolder(info.baseFontFamily);
    return folder ? `${folder}${name}.otf` : sharedMathFaceUrl(info);
  },
  getFontStylesheetUrl(family: string): string | undefined {
    const folder = assetFolder(family);
    return folder && `${folder}fonts.css`;
  },
  /** What the stretchy symbols of the family are drawn from. */
  getGlyphDataUrl(family: string): string | undefined {
    const folder = assetFolder(family);
    return folder && `${folder}glyphs.json`;
  },
} satisfies FontCatalogue & Record<string, unknown>;

function parseFontInfo(name: string): FontParsedInfo {
  if (!name) return { fontMode: "not-found", name };
  if (systemFonts.has(name)) return { fontMode: "system-text-mode", name };

  // As style sheets write them, in any case.
  const textFamily = [...textFamilies.keys()].find((family) =>
    isFaceOf(family.toLowerCase(), name.toLowerCase()),
  );
  if (textFamily) {
    const isBoldItalic = name.endsWith("-Bold-Italic");
    return {
      fontMode: "text-mode",
      baseFontFamily: textFamily,
      bold: isBoldItalic || name.endsWith("-Bold"),
      italic: isBoldItalic || name.endsWith("-Italic"),
    };
  }
  const mathFamily = mathFamilies.find((family) => isFaceOf(family, name));
  if (!mathFamily) return { fontMode: "not-found", name };
  const postfix = postfixes.find((ending) => name.endsWith(ending));
  return {
    fontMode: "math-mode",
    baseFontFamily: mathFamily,
    ...(postfix && { postfix }),
    fullFontName: name,
  };
}

const isFaceOf = (family: string, name: string): boolean =>
  name === family || name.startsWith(`${family}-`);

function isShipped(info: FontParsedInfo): info is TextFaceInfo | MathFaceInfo {
  return info.fontMode === "text-mode" || info.fontMode === "math-mode";
}

function assetFolder(family: string): string | undefined {
  const { assets, developmentOnly } = getMathFontFamily(family);
  return developmentOnly ? undefined : assets?.publicPath;
}

function textFaceUrl({ baseFontFamily, bold, italic }: TextFaceInfo): string | undefined {
  const [folder, files = []] = textFamilies.get(baseFontFamily) ?? [];
  const file = files[(bold ? 1 : 0) + (italic ? 2 : 0)];
  return file && `/fonts/others-text-mode/${folder}/${file}.otf`;
}

function sharedMathFaceUrl({ baseFontFamily, postfix }: MathFaceInfo): string | undefined {
  const files = sharedMathFamilies.get(baseFontFamily);
  if (!files) return undefined;
  const [base, mode, ownPrefix] = files;
  if (!postfix) return `/fonts/${base}.otf`;
  if (postfix === "Math") return `/fonts/${mode}.otf`;
  // No sans font has the other alphabets: they are Asana's
  const isAsanas = baseFontFamily === "Sans" && !sansOwnStyles.includes(postfix);
  const prefix = isAsanas ? "Asana" : ownPrefix;
  return `/fonts/types-generated/${prefix}-${postfix.toLowerCase()}.otf`;
}
