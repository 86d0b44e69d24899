import type { RadicalDegreeSettings } from "../fonts/mathFontRecord.ts";
import { rounding } from "./rounding.ts";

export interface RadicalDegreeBoxStyle {
  readonly paddingLeft?: string;
  readonly marginRight: string;
  readonly minWidth: string;
  readonly paddingBottom: string;
}

/** Where the degree of a root stands over the radical sign. */
export const radicalGeometry = {
  /** The taller the sign, the further its hook leans away, and the less the degree overlaps it. */
  radicalDegreeBoxStyle(
    heightEm: number,
    settings: RadicalDegreeSettings,
    degreeWidthEm?: number,
  ): RadicalDegreeBoxStyle {
    const growth = Math.min(settings.kernGrowthMaxEm, (heightEm - 1) * settings.kernGrowthPerEm);
    let kern = settings.kernAfterEm + growth;
    if (settings.limitOverlapToDegreeWidth && isWidth(degreeWidthEm)) {
      kern = Math.max(kern, -degreeWidthEm);
    }
    return {
      ...(settings.kernBeforeEm !== undefined && { paddingLeft: em(settings.kernBeforeEm) }),
      marginRight: em(kern),
      minWidth: em(Math.max(0, -kern)),
      paddingBottom: em(settings.hookTopEm + settings.clearanceEm),
    };
  },
};

function em(length: number): string {
  return `${rounding.round4(length)}em`;
}

function isWidth(width: number | undefined): width is number {
  return width !== undefined && Number.isFinite(width) && width >= 0;
}
