// Chooses how a stretchy glyph covers a length: by a ready-made size variant, or by parts put
// together, of which some repeat. Lengths are in font units; the axis is y, or x when horizontal.
import type {
  GlyphBounds,
  GlyphPart,
  GlyphVariant,
  MathFontSource,
  StretchEntry,
} from "../../model/fonts/mathFontRecord.ts";

export interface GlyphConstruction {
  readonly mode: "variant" | "assembly";
  readonly placements: readonly GlyphPlacement[];
  /** The ink of all placed glyphs. */
  readonly bounds: GlyphBounds;
  /** The factor that makes the construction exactly as long as asked for. */
  readonly fit: number;
  /** At each joint of an assembly, in order. */
  readonly overlaps: readonly number[];
  /** How often each extender stands in the assembly. */
  readonly repeats: number;
}

interface GlyphPlacement {
  readonly glyph: string;
  readonly x: number;
  readonly y: number;
}

const maximumParts = 1024;

/** Nothing when the font can't reach the target: the caller then draws in another way. */
export function buildGlyphConstruction(
  source: MathFontSource,
  char: string,
  target: number,
  horizontal = false,
  minimumOverlap = source.minConnectorOverlap,
): GlyphConstruction | undefined {
  const entry = stretchEntry(source, char, horizontal);
  if (!entry || !isLength(target)) return undefined;

  const variant = entry.variants.find(({ advance }) => advance >= target);
  if (variant) {
    const placements = [{ glyph: variant.glyph, x: 0, y: 0 }];
    return withFit(source, "variant", placements, target, horizontal, [], 0);
  }
  const assembly = assembleGlyphParts(entry.parts ?? [], target, minimumOverlap);
  if (!assembly) return undefined;
  const placements = assembly.parts.map(({ part, offset }) => {
    const along = offset - (part.origin ?? 0);
    return { glyph: part.glyph, x: horizontal ? along : 0, y: horizontal ? 0 : along };
  });
  const { overlaps, repeats } = assembly;
  return withFit(source, "assembly", placements, target, horizontal, overlaps, repeats);
}

/** The variant whose ink is nearest to the target, provided that some variant reaches it. */
export function nearestGlyphVariant(
  source: MathFontSource,
  char: string,
  target: number,
  horizontal = false,
): GlyphVariant | undefined {
  const variants = stretchEntry(source, char, horizontal)?.variants ?? [];
  if (!isLength(target) || !variants.some(({ advance }) => advance >= target)) return undefined;
  let nearest: GlyphVariant | undefined;
  let least = Number.POSITIVE_INFINITY;
  for (const variant of variants) {
    const bounds = source.glyphs[variant.glyph]?.bounds;
    const distance = bounds ? Math.abs(extent(bounds, horizontal) - target) : least;
    if (distance < least) [nearest, least] = [variant, distance];
  }
  return nearest;
}

export interface GlyphAssembly {
  readonly parts: readonly { readonly part: GlyphPart; readonly offset: number }[];
  readonly overlaps: readonly number[];
  readonly repeats: number;
  readonly length: number;
}

/** The assembly with the fewest repeats that reaches the target. Every joint gives the same share
 * of the play it has, so the parts spread evenly. */
export function assembleGlyphParts(
  parts: readonly GlyphPart[],
  target: number,
  minimumOverlap: number,
): GlyphAssembly | undefined {
  if (!parts.length || !isLength(target)) return undefined;
  const extenders = parts.filter((part) => part.extender).length;
  const mostRepeats = extenders
    ? Math.floor((maximumParts - (parts.length - extenders)) / extenders)
    : 0;
  for (let repeats = 0; repeats <= mostRepeats; repeats++) {
    const sequence = parts.flatMap((part) =>
      part.extender ? new Array<GlyphPart>(repeats).fill(part) : [part],
    );
    const isLast = repeats === mostRepeats;
    const assembly = joinParts(sequence, target, minimumOverlap, isLast);
    if (assembly) return { ...assembly, repeats };
  }
  return undefined;
}

function joinParts(
  sequence: readonly GlyphPart[],
  target: number,
  minimumOverlap: number,
  mayFallShort: boolean,
): Omit<GlyphAssembly, "repeats"> | undefined {
  if (!sequence.length) return undefined;
  const largest = sequence
    .slice(1)
    .map((part, index) => Math.min(sequence[index]?.end ?? 0, part.start));
  if (largest.some((overlap) => overlap < minimumOverlap)) return undefined;

  const advances = sequence.reduce((sum, part) => sum + part.advance, 0);
  const longest = advances - largest.length * minimumOverlap;
  if (longest < target && !mayFallShort) return undefined;
  const play = largest.reduce((sum, overlap) => sum + overlap - minimumOverlap, 0);
  const length = Math.min(Math.max(target, longest - play), longest);
  const share = play ? (longest - length) / play : 0;
  const overlaps = largest.map((overlap) => minimumOverlap + (overlap - minimumOverlap) * share);

  let offset = 0;
  const parts = sequence.map((part, index) => {
    const placed = { part, offset };
    offset += part.advance - (overlaps[index] ?? 0);
    return placed;
  });
  return { parts, overlaps, length };
}

function withFit(
  source: MathFontSource,
  mode: GlyphConstruction["mode"],
  placements: readonly GlyphPlacement[],
  target: number,
  horizontal: boolean,
  overlaps: readonly number[],
  repeats: number,
): GlyphConstruction | undefined {
  const bounds = inkBounds(source, placements);
  const length = bounds ? extent(bounds, horizontal) : 0;
  if (!bounds || !(length > 0)) return undefined;
  return { mode, placements, bounds, fit: target / length, overlaps, repeats };
}

function inkBounds(
  source: MathFontSource,
  placements: readonly GlyphPlacement[],
): GlyphBounds | undefined {
  let union: GlyphBounds | undefined;
  for (const { glyph, x, y } of placements) {
    const bounds = source.glyphs[glyph]?.bounds;
    if (!bounds) continue;
    const [left, bottom, right, top] = [bounds[0] + x, bounds[1] + y, bounds[2] + x, bounds[3] + y];
    union = union
      ? [
          Math.min(union[0], left),
          Math.min(union[1], bottom),
          Math.max(union[2], right),
          Math.max(union[3], top),
        ]
      : [left, bottom, right, top];
  }
  return union;
}

function stretchEntry(
  source: MathFontSource,
  char: string,
  horizontal: boolean,
): StretchEntry | undefined {
  return (horizontal ? source.horizontal : source.vertical)[char];
}

function extent(bounds: GlyphBounds, horizontal: boolean): number {
  return horizontal ? bounds[2] - bounds[0] : bounds[3] - bounds[1];
}

function isLength(value: number): boolean {
  return Number.isFinite(value) && value > 0;
}
