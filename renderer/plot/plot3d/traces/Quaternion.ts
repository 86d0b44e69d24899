/*
 * Finds the shortest turn between two directions and applies it to points. The quaternions from
 * fromBetweenVectors have unit length whatever the lengths of its inputs, and rotateVector relies
 * on that: any other length would also scale the point.
 */
import type { Point3d } from "../../worker/types.ts";

const EPSILON = 1e-9;

/** A turn in space. */
export class Quaternion {
  readonly w: number;
  readonly x: number;
  readonly y: number;
  readonly z: number;

  constructor(w: number, x: number, y: number, z: number) {
    this.w = w;
    this.x = x;
    this.y = y;
    this.z = z;
  }

  /** Turns the direction of a onto that of b. */
  static fromBetweenVectors(a: Point3d, b: Point3d): Quaternion {
    const dot = a.x * b.x + a.y * b.y + a.z * b.z;
    const cross = {
      x: a.y * b.z - a.z * b.y,
      y: a.z * b.x - a.x * b.z,
      z: a.x * b.y - a.y * b.x,
    };
    // Equals |a| * |b|, since dot carries the cosine of the angle and cross the sine. Near zero
    // there is no direction to turn, hence the identity.
    const length = Math.hypot(dot, cross.x, cross.y, cross.z);
    if (length < EPSILON) return new Quaternion(1, 0, 0, 0);
    // Opposite directions say nothing of an axis: half a turn about any that is across a will do.
    if (length + dot < EPSILON * length) {
      const across = Math.abs(a.x) < Math.abs(a.y) ? [0, 0, -a.z, a.y] : [0, -a.z, 0, a.x];
      return new Quaternion(...(across as [number, number, number, number])).normalize();
    }
    // Adding length to dot halves the angle. From (0, 1, 0) to (8, 0, 0) the sum is (8, 0, 0, -8),
    // normalized a quarter turn about -z.
    return new Quaternion(dot + length, cross.x, cross.y, cross.z).normalize();
  }

  normalize(): Quaternion {
    const length = Math.hypot(this.w, this.x, this.y, this.z);
    return new Quaternion(this.w / length, this.x / length, this.y / length, this.z / length);
  }

  rotateVector({ x: vx, y: vy, z: vz }: Point3d): Point3d {
    const { w, x, y, z } = this;
    // The product of the quaternion and the vector; the return multiplies it by the conjugate,
    // which is the inverse only at unit length.
    const [t0, t1, t2, t3] = [
      -x * vx - y * vy - z * vz,
      w * vx + y * vz - z * vy,
      w * vy + z * vx - x * vz,
      w * vz + x * vy - y * vx,
    ];
    return {
      x: t1 * w - t0 * x - t2 * z + t3 * y,
      y: t2 * w - t0 * y - t3 * x + t1 * z,
      z: t3 * w - t0 * z - t1 * y + t2 * x,
    };
  }
}
