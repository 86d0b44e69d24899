// The arc over or under a formula, as a path that fits the measured box.
export interface ArcPath {
  readonly path: string;
  readonly strokeWidth: number;
  /** An open arc isn't filled; a crescent takes the stroke's colour. */
  readonly fill?: "none";
}

export const arcPathBuilder = {
  /** Sizes in pixels; `strokeWidth` comes back in em. */
  getPathInfo(
    width: number,
    height: number,
    fontSize: number,
    upsideDown: boolean,
    thinAtEnd: boolean,
  ): ArcPath {
    const margin = fontSize / 18;
    const arcBottom = Math.max(Math.min(width / 4, height / 1.1), fontSize / 9) + margin;
    const shift = Math.max(height - arcBottom - margin, 0);
    const place = (y: number) => (upsideDown ? height - y - shift : y + shift);
    const [end, bend] = [place(arcBottom), place(margin)];

    const curve = `M${0},${end}C ${width / 4} ${bend}, ${0.75 * width} ${bend}, ${width} ${end}`;
    if (height > width) return { path: curve, strokeWidth: 0.07, fill: "none" };

    const thickness = fontSize / 14;
    const back = thinAtEnd
      ? `C${0.75 * width} ${bend + thickness}, ${width / 4} ${bend + thickness}, 0 ${end} Z`
      : `l0,${thickness}C${0.75 * width} ${bend + thickness}, ${width / 4} ${bend + thickness}, 0 ${end + thickness}L0 ${end}`;
    return { path: curve + back, strokeWidth: 0.03 };
  },
};
