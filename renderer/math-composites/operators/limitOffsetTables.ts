// Where the limits of a big operator stand in the families without glyph data, set by hand. In em:
// the bottom margin of the upper limit, the top margin of the lower one, and the left margin of
// both when they stand beside the sign.
import type { MathFontFamilyRecord, PerStyle } from "../../model/fonts/mathFontRecord.ts";

type Offsets = readonly [upper: number, lower: number, left?: number];

interface OffsetTable {
  readonly limits: PerStyle<Offsets>;
  readonly side: PerStyle<Offsets>;
  /** By command, what differs from the family's other operators. */
  readonly own: Readonly<
    Record<string, { limits?: Partial<PerStyle<Offsets>>; side?: Partial<PerStyle<Offsets>> }>
  >;
}

/** Signs in a circle are the widest. */
const forCircled = (own: OffsetTable["own"][string]): OffsetTable["own"] => ({
  "\\bigoplus": own,
  "\\bigotimes": own,
  "\\bigodot": own,
});

const asana: OffsetTable = {
  limits: { inline: [-0.2, 0.07], display: [-0.45, 0.1] },
  side: { inline: [-0.6, -0.45, 0.9], display: [-1.2, -0.55, 1.3] },
  own: {
    "\\prod": { side: { inline: [-0.6, -0.45, 1.1], display: [-1.2, -0.55, 1.5] } },
    "\\coprod": { side: { inline: [-0.6, -0.45, 1.1], display: [-1.2, -0.55, 1.5] } },
    "\\bigcup": { side: { inline: [-0.6, -0.45, 1], display: [-1.2, -0.55, 1.4] } },
    "\\bigcap": { side: { inline: [-0.6, -0.45, 1], display: [-1.2, -0.55, 1.4] } },
    ...forCircled({
      limits: { inline: [0, 0.07], display: [-0.15, 0.1] },
      side: { inline: [-0.6, -0.45, 1.4], display: [-1.2, -0.55, 2] },
    }),
  },
};
const latinModern: OffsetTable = {
  limits: { inline: [-0.2, 0.1], display: [-0.4, 0.16] },
  side: { inline: [-0.6, -0.4, 0.9], display: [-1.2, -0.55, 1.35] },
  own: {
    "\\sum": { side: { inline: [-0.6, -0.4, 1.1], display: [-1.2, -0.55, 1.6] } },
    "\\prod": { side: { inline: [-0.6, -0.4, 1], display: [-1.2, -0.55, 1.5] } },
    "\\coprod": { side: { inline: [-0.6, -0.4, 1], display: [-1.2, -0.55, 1.5] } },
    ...forCircled({ side: { inline: [-0.6, -0.4, 1.15], display: [-1.2, -0.55, 1.7] } }),
  },
};
// The left margins are those of this family's own signs.
const sans: OffsetTable = {
  limits: { inline: [-0.2, 0.07], display: [-0.45, -0.1] },
  side: { inline: [-0.6, -0.45, 0.9], display: [-1.2, -0.65, 1.3] },
  own: {
    "\\prod": { side: { inline: [-0.6, -0.45, 0.95], display: [-1.2, -0.65, 1.4] } },
    "\\coprod": { side: { inline: [-0.6, -0.45, 0.95], display: [-1.2, -0.65, 1.4] } },
    "\\bigcup": {
      limits: { inline: [-0.2, -0.2] },
      side: { inline: [-0.6, -0.45, 0.8], display: [-1.2, -0.55, 1.2] },
    },
    "\\bigcap": {
      limits: { inline: [-0.2, -0.2] },
      side: { inline: [-0.6, -0.45, 0.8], display: [-1.2, -0.55, 1.2] },
    },
    "\\bigvee": {
      limits: { inline: [-0.2, -0.2] },
      side: { inline: [-0.6, -0.55, 0.95], display: [-1.2, -0.65, 1.4] },
    },
    "\\bigwedge": {
      limits: { inline: [-0.2, -0.2] },
      side: { inline: [-0.6, -0.55, 0.95], display: [-1.2, -0.65, 1.4] },
    },
    ...forCircled({ side: { inline: [-0.6, -0.45, 1.1], display: [-1.2, -0.65, 1.6] } }),
  },
};
const tables: Readonly<Record<string, OffsetTable>> = {
  Asana: asana,
  LatinModern: latinModern,
  ThickerLm: latinModern,
  Sans: sans,
};

export interface LimitMargins {
  readonly upper: number;
  readonly lower: number;
  readonly upperLeft: number;
  readonly lowerLeft: number;
}

export function findLimitOffsets(
  family: Pick<MathFontFamilyRecord, "legacyPositionFamily">,
  command: string,
  placement: "limits" | "side",
  mode: "inline" | "display",
): LimitMargins {
  const table = tables[family.legacyPositionFamily] ?? asana;
  const [upper, lower, left = 0] =
    table.own[command]?.[placement]?.[mode] ?? table[placement][mode];
  return { upper, lower, upperLeft: left, lowerLeft: left };
}
