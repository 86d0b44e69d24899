/*
 * Collects rotations, scalings, skews and translations in an immutable chain and folds them into
 * one affine matrix on demand. Adding a step copies the list into a new chain with the same
 * origin, so a chain can be kept and extended in several ways. Nothing is calculated until the
 * result is asked for: then each step becomes one matrix, or three where it turns about the
 * origin, and these are multiplied from left to right.
 */
import type { Point } from "../records/types.ts";
import { toRadians } from "./pointGeometry.ts";

/** Maps (x, y) to (a·x + c·y + e, b·x + d·y + f). */
export interface AffineMatrix {
  readonly a: number;
  readonly b: number;
  readonly c: number;
  readonly d: number;
  readonly e: number;
  readonly f: number;
}

type TransformStep =
  | { readonly type: "rotation"; readonly value: number }
  | { readonly type: "scale"; readonly x: number; readonly y?: number | undefined }
  | { readonly type: "skew"; readonly x: number; readonly y: number }
  | { readonly type: "translate"; readonly x: number; readonly y: number };

/**
 * A transform built step by step, for a style or an SVG attribute. As there, the last step acts
 * first on a point. A step that changes nothing returns the same chain.
 */
export class TransformChain {
  readonly originValue: Point | undefined;
  readonly transforms: readonly TransformStep[];

  constructor(origin?: Point, transforms: readonly TransformStep[] = []) {
    this.originValue = origin;
    this.transforms = transforms;
  }

  /**
   * Only zero counts as no change: a full turn of 360 still adds a step.
   */
  rotate(value = 0): TransformChain {
    return value ? this.with({ type: "rotation", value }) : this;
  }

  skew(x = 0, y = 0): TransformChain {
    return x || y ? this.with({ type: "skew", x, y }) : this;
  }

  translate(x = 0, y = 0): TransformChain {
    return x || y ? this.with({ type: "translate", x, y }) : this;
  }

  /**
   * Without `y` both axes take `x`, so `scale(2)` doubles both, while `scale(1, 3)` stretches the
   * height alone. The missing `y` is stored as such and filled in when the matrix is built.
   */
  scale(x = 1, y?: number): TransformChain {
    return x !== 1 || (y ?? 1) !== 1 ? this.with({ type: "scale", x, y }) : this;
  }

  transformResult(): AffineMatrix | undefined {
    const matrices = this.transforms.flatMap((step) => this.getMappedMatrix(step));
    // `reduce` has no start value and would throw on an empty list, hence the check. Steps that
    // cancel each other, such as turns by 90 and -90, still give a matrix; only a chain without
    // steps gives undefined.
    return matrices.length > 0 ? matrices.reduce(multiply) : undefined;
  }

  toCssStyle(): string | undefined {
    const matrix = this.transformResult();
    if (!matrix) return undefined;
    const { a, b, c, d, e, f } = matrix;
    return `matrix(${[a, b, c, d, e, f].join(",")})`;
  }

  toSVG(): string | undefined {
    return this.toCssStyle();
  }

  private with(step: TransformStep): TransformChain {
    return new TransformChain(this.originValue, [...this.transforms, step]);
  }

  private getMappedMatrix(step: TransformStep): readonly AffineMatrix[] {
    const matrix = toMatrix(step);
    // Holds the origin itself rather than a boolean. Translations skip it because moving to the
    // origin and back around them would cancel out.
    const isMovable = step.type !== "translate" && this.originValue;
    return isMovable ? wrapAroundOrigin(matrix, isMovable) : [matrix];
  }
}

/**
 * Read from the last matrix to the first: the origin goes to zero, the step acts there, and the
 * origin goes back. For a quarter turn about (10, 10), the point (11, 10) becomes (1, 0), then (0,
 * 1), then (10, 11).
 */
const wrapAroundOrigin = (matrix: AffineMatrix, { x, y }: Point): readonly AffineMatrix[] => [
  translation(x, y),
  matrix,
  translation(-x, -y),
];

function toMatrix(step: TransformStep): AffineMatrix {
  switch (step.type) {
    case "rotation": {
      const [sin, cos] = [Math.sin(toRadians(step.value)), Math.cos(toRadians(step.value))];
      return { a: cos, b: sin, c: -sin, d: cos, e: 0, f: 0 };
    }
    case "scale":
      return { a: step.x, b: 0, c: 0, d: step.y ?? step.x, e: 0, f: 0 };
    // The x angle goes into `c`, so it shifts x by the height: at 45 degrees (0, 1) lands on (1,
    // 1).
    case "skew":
      return {
        a: 1,
        b: Math.tan(toRadians(step.y)),
        c: Math.tan(toRadians(step.x)),
        d: 1,
        e: 0,
        f: 0,
      };
    case "translate":
      return translation(step.x, step.y);
  }
}

const translation = (e: number, f: number): AffineMatrix => ({ a: 1, b: 0, c: 0, d: 1, e, f });

/** The second acts first on a point. */
const multiply = (m: AffineMatrix, n: AffineMatrix): AffineMatrix => ({
  a: m.a * n.a + m.c * n.b,
  b: m.b * n.a + m.d * n.b,
  c: m.a * n.c + m.c * n.d,
  d: m.b * n.c + m.d * n.d,
  e: m.a * n.e + m.c * n.f + m.e,
  f: m.b * n.e + m.d * n.f + m.f,
});
