/*
 * Samples two curves along a range and collects each stretch where the lower lies below the upper
 * as a closed outline. Where that changes between two samples, the border is narrowed down by
 * halving, so outlines end close to the crossing and not at the nearest sample.
 */
import type { Point } from "../../renderer/model/records/types.ts";
import type { PlotDomain, PlotRegion } from "../../renderer/plot/worker/types.ts";
import { spacedValues } from "./spacedValues.ts";

interface BandSample {
  readonly t: number;
  readonly lower: number;
  readonly upper: number;
}

const maxSamples = 20_000;
const halvings = 40;

/** The outlines of the area between two curves, wherever the lower one is below the upper one. */
export function traceBand(
  band: (t: number) => BandSample,
  { from, to }: PlotDomain,
  count: number,
): readonly PlotRegion[] {
  const outlines: PlotRegion[] = [];
  let samples: BandSample[] = [];
  let last: BandSample | undefined;
  const endStretch = () => {
    // One sample alone has no width.
    if (samples.length > 1) outlines.push(outline(samples));
    samples = [];
  };
  for (const t of spacedValues(from, to, Math.min(count, maxSamples))) {
    const sample = band(t);
    // Must come before the sample is handled: the border then opens a new stretch or is the last
    // point of the old one.
    if (last && isOpen(last) !== isOpen(sample)) samples.push(findEnd(band, last, sample));
    if (isOpen(sample)) samples.push(sample);
    else endStretch();
    last = sample;
  }
  // The area may reach the end of the range.
  endStretch();
  return outlines;
}

/**
 * False as well where a curve is NaN, so a gap in either curve ends the stretch.
 */
const isOpen = ({ lower, upper }: BandSample): boolean => lower < upper;

/** The outermost place, between two samples, where the area still is. */
function findEnd(band: (t: number) => BandSample, a: BandSample, b: BandSample): BandSample {
  // `inside` stays open throughout, so the result is a place where the area still exists.
  let [inside, outside] = isOpen(a) ? [a, b] : [b, a];
  for (let step = 0; step < halvings; step++) {
    const middle = band((inside.t + outside.t) / 2);
    if (isOpen(middle)) inside = middle;
    else outside = middle;
  }
  return inside;
}

/**
 * Along the lower curve and back along the upper one, so that the points go round the area.
 */
const outline = (samples: readonly BandSample[]): readonly Point[] => [
  ...samples.map(({ t, lower }) => ({ x: t, y: lower })),
  ...samples.map(({ t, upper }) => ({ x: t, y: upper })).reverse(),
];
