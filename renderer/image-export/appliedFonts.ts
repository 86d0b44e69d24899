// The fonts of the program that an element's text is set in, opened for their outlines.
import type { Font } from "fontkit";
import { mathFontsDataHolder } from "../model/fonts/mathFontsDataHolder.ts";

export interface ParsedFontEntry {
  /** The face's full name. */
  readonly name: string;
  readonly font: Font;
}

const parsedFonts = new Map<string, ParsedFontEntry>();

/** In the order in which the browser looks for a character. System fonts can't be opened. */
export async function getAppliedFonts(
  familyList: string,
  isBold: boolean,
  isItalic: boolean,
): Promise<readonly ParsedFontEntry[]> {
  const catalogue = mathFontsDataHolder.getFontsInfo();
  const loader = mathFontsDataHolder.getFontsDataLoader();
  const names = splitFamilyNames(familyList).filter((name) => catalogue?.isFontLoadable(name));
  const [{ create }, ...faces] = await Promise.all([
    import("fontkit"),
    ...names.map((name) => loader?.loadFontDataIfRequire(name, isBold, isItalic)),
  ]);
  return faces.flatMap((face) => {
    if (!face) return [];
    const known = parsedFonts.get(face.fullName);
    if (known) return [known];
    const font = create(new Uint8Array(face.data));
    if (!("layout" in font)) return [];
    const entry = { name: face.fullName, font };
    parsedFonts.set(face.fullName, entry);
    return [entry];
  });
}

function splitFamilyNames(list: string): string[] {
  return list.split(",").map((name) => name.trim().replace(/^["']|["']$/g, ""));
}
