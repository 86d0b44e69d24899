// The seven math font families, and the record that answers every unknown one. The first four are
// plain fonts whose stretchy symbols are put together from pieces; the other three carry glyph
// data of their own (see `openTypeMathFonts`).

import type { MathFontFamilyId } from "../records/types.ts";
import type { MathFontFamilyRecord, RadicalSettings, ScriptSettings } from "./mathFontRecord.ts";
import { openTypeMathFonts } from "./openTypeMathFonts.ts";

const legacyRadical: RadicalSettings = {
  renderer: "legacy",
  legacyShape: "asana",
  degree: {
    hookTopEm: 0.85,
    clearanceEm: 0.1,
    kernAfterEm: -0.7,
    kernGrowthPerEm: 0.125,
    kernGrowthMaxEm: 0.25,
  },
  initialHeightEm: 1.2,
};

const legacyScripts: ScriptSettings = {
  scale: 0.7,
  primeMargins: { "''": 0.5, "'": 0.25, "′": 0.3, "″": 0.5, "‴": 0.7, "⁗": 0.9 },
};

const latinModernScripts: ScriptSettings = {
  ...legacyScripts,
  leaningLetters: {
    ...{ F: 0.11, J: 0.08, M: 0.07, N: 0.08, P: 0.11 },
    ...{ T: 0.12, U: 0.08, V: 0.19, W: 0.1, Y: 0.18 },
  },
};

const defaultRecord: MathFontFamilyRecord = {
  id: "legacy",
  legacyPositionFamily: "Asana",
  radical: legacyRadical,
  scripts: legacyScripts,
  arrows: { centerDoubleRight: false },
  arcs: { thinAtEnd: true, smallUnderMarginEm: -0.15 },
};

const registry: ReadonlyMap<string, MathFontFamilyRecord> = new Map(
  [
    { ...defaultRecord, id: "Asana" as const, arrows: { centerDoubleRight: true } },
    {
      ...defaultRecord,
      id: "LatinModern" as const,
      legacyPositionFamily: "LatinModern" as const,
      scripts: latinModernScripts,
    },
    {
      ...defaultRecord,
      id: "ThickerLm" as const,
      legacyPositionFamily: "LatinModern" as const,
      scripts: latinModernScripts,
    },
    {
      ...defaultRecord,
      id: "Sans" as const,
      legacyPositionFamily: "Sans" as const,
      radical: {
        ...legacyRadical,
        legacyShape: "sans" as const,
        degree: { ...legacyRadical.degree, hookTopEm: 0.7 },
      },
      scripts: {
        ...legacyScripts,
        primeMargins: { "''": 0.42, "'": 0.25, "′": 0.3, "″": 0.44, "‴": 0.62, "⁗": 0.77 },
      },
      arcs: { ...defaultRecord.arcs, thinAtEnd: false },
    },
    ...openTypeMathFonts,
  ].map((record: MathFontFamilyRecord) => [record.id, record]),
);

/** The family's record; an unknown or missing id gives the default one, whose id is "legacy". */
export function getMathFontFamily(id: string | undefined): MathFontFamilyRecord {
  return (id && registry.get(id)) || defaultRecord;
}

export function listMathFontFamilies(): MathFontFamilyRecord[] {
  return [...registry.values()];
}

/** The family that a computed font-family value names first. Faces are the family's id, alone or
 * followed by "-" and a suffix. */
export function mathFontFamilyFromCss(fontFamily: string): MathFontFamilyRecord {
  for (const name of fontFamily.split(",")) {
    const face = name.trim().replace(/^["']|["']$/g, "");
    const record = registry.get(face.split("-", 1)[0] as MathFontFamilyId);
    if (record) return record;
  }
  return defaultRecord;
}
