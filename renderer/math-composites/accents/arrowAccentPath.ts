// Arrows over a value for the fonts that have no glyph data: a head at one end or both, and a bar.

export interface ArrowAccent {
  readonly char: string;
  readonly head: keyof typeof heads;
  /** Where the heads point. */
  readonly ends: "left" | "right" | "both";
  /** Between the arrow's box and the value, in em: over low letters, and over others. */
  readonly margins: readonly [low: number, other: number];
}

export const arrowAccents: Readonly<Record<string, ArrowAccent>> = {
  "\\overleftarrow": { char: "←", head: "arrow", ends: "left", margins: [-0.38, -0.17] },
  "\\overrightarrow": { char: "→", head: "arrow", ends: "right", margins: [-0.38, -0.17] },
  "\\over-left-right-arrow": { char: "↔", head: "arrow", ends: "both", margins: [-0.38, -0.17] },
  "\\overrightharpoondown": { char: "⇁", head: "lower", ends: "right", margins: [-0.38, -0.17] },
  "\\overrightharpoonup": { char: "⇀", head: "upper", ends: "right", margins: [-0.48, -0.27] },
};

type Point = readonly [x: number, y: number];

/** In thousandths of an em, from the tip of a head that points right. */
const heads = {
  arrow: [
    [0, 317],
    [-206, 100],
    [-238, 134],
    [-112, 286],
    [-112, 345],
    [-238, 497],
    [-206, 531],
  ],
  lower: [
    [0, 284],
    [-266, 551],
    [-298, 517],
    [-142, 289],
  ],
  upper: [
    [0, 342],
    [-266, 75],
    [-298, 109],
    [-142, 337],
  ],
} as const satisfies Record<string, readonly Point[]>;
const [barTop, barBottom] = [283, 342];
/** The bar ends inside a head, and keeps off the side that has none. */
const [insideHead, openEnd] = [100, 60];

/** All in pixels. Over a narrow value the arrow stands out on both sides. */
export function arrowAccentPath(
  { ends, head }: ArrowAccent,
  width: number,
  fontSize: number,
): string {
  const available = (width / fontSize) * 1000;
  const length = Math.max(available, ends === "both" ? 760 : 480);
  const start = (available - length) / 2;
  const end = start + length;
  const left = start + (ends === "right" ? openEnd : insideHead);
  const right = end - (ends === "left" ? openEnd : insideHead);
  const bar: readonly Point[] = [
    [left, barTop],
    [right, barTop],
    [right, barBottom],
    [left, barBottom],
  ];
  const shapes = [bar];
  if (ends !== "left") shapes.push(heads[head].map(([x, y]) => [end + x, y]));
  if (ends !== "right") shapes.push(heads[head].map(([x, y]) => [start - x, y]));
  return shapes
    .map((points) => `M${points.map((point) => write(point, fontSize)).join("L")}Z`)
    .join("");
}

const write = (point: Point, fontSize: number): string =>
  point.map((value) => ((value * fontSize) / 1000).toFixed(2)).join();
