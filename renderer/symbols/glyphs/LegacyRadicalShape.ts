// The root sign of the families without glyph data: a polygon that is fitted to the radicand.
export interface Point {
  x: number;
  y: number;
}

const unitsPerEm = 774;

/** Point 1 is the top of the thick stroke, 2 the inner valley, 3 and 4 the top edge of the bar, 5
 * and 6 its bottom edge, 7 the foot of the thin stroke. */
export class LegacyRadicalShape {
  readonly #coordinates: readonly number[];

  /** @param coordinates x and y of at least eight points, y down, in units of 1/774 em */
  constructor(coordinates: readonly number[]) {
    this.#coordinates = coordinates;
  }

  /** Sizes in pixels. */
  getPoints(fontSize: number, height: number, width: number): Point[] {
    const scale = fontSize / unitsPerEm;
    const points = [];
    for (let index = 0; index + 1 < this.#coordinates.length; index += 2) {
      const [x = 0, y = 0] = this.#coordinates.slice(index, index + 2);
      points.push({ x: x * scale, y: y * scale });
    }
    const lowest = Math.max(...points.map(({ y }) => y));
    for (const point of points) point.y += height + fontSize / 90 - lowest;

    const [, top, valley, barStart, barEnd, barEndBottom, corner, foot] = points as [
      Point,
      Point,
      Point,
      Point,
      Point,
      Point,
      Point,
      Point,
    ];
    const thickness = barEndBottom.y - barEnd.y;
    barEnd.x = barEndBottom.x = width;
    barStart.y = barEnd.y = 0;
    barEndBottom.y = corner.y = thickness;
    corner.x += height / fontSize / 15;

    // The thin stroke's left edge runs parallel to its right one, as far away as the bar is thick
    const right = lineThrough(foot, corner);
    const left = {
      slope: right.slope,
      intercept: right.intercept - thickness * Math.hypot(1, right.slope),
    };
    Object.assign(valley, intersection(lineThrough(top, valley), left));
    barStart.x = -left.intercept / left.slope;
    return points;
  }
}

interface Line {
  readonly slope: number;
  readonly intercept: number;
}

function lineThrough(a: Point, b: Point): Line {
  const slope = (b.y - a.y) / (b.x - a.x);
  return { slope, intercept: a.y - slope * a.x };
}

function intersection(a: Line, b: Line): Point {
  const x = (b.intercept - a.intercept) / (a.slope - b.slope);
  return { x, y: a.slope * x + a.intercept };
}
