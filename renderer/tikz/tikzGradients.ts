import type { FillGradient } from "../diagram/types.ts";
import { rounding } from "../model/geometry/rounding.ts";
import { colorUtils } from "../model/styles/colorUtils.ts";

/** A gradient as the options of a path. */
export interface TikzShading {
  readonly options: string;
  /** Lets the translucent stops show what is below. */
  readonly fading?: string | undefined;
  readonly defs: readonly string[];
}

interface Stop {
  readonly at: number;
  readonly color: readonly [red: number, green: number, blue: number, alpha: number];
}

// TikZ lays the middle 50bp of a shading over the box of the path. Shadings are much larger than
// that, so that turned and moved ones still fill it.
const boxSize = 50;
const shadingSize = 400;

/** The names of the definitions begin with the given one. */
export function gradientToTikzShading(gradient: FillGradient, name: string): TikzShading {
  const isRadial = gradient.type === "radial";
  const stops = getStops(gradient, (pos) =>
    isRadial ? (boxSize / 2) * pos : shadingSize / 2 + (boxSize / 2) * (pos - 0.5),
  );
  const declare = (shading: string, write: (stop: Stop) => readonly number[]) => {
    const list = stops
      .map((stop) => `rgb(${rounding.round2(stop.at)}bp)=(${write(stop).map(r3).join(",")})`)
      .join("; ");
    const { x = 0, y = 0 } = gradient.focal ?? {};
    // The focus of a radial shading fades out towards its far rim.
    const [focusX, focusY] = [8 * x, -8 * y].map(rounding.round2);
    return isRadial
      ? `\\pgfdeclareradialshading{${shading}}{\\pgfpoint{${focusX}bp}{${focusY}bp}}{${list}}`
      : `\\pgfdeclarehorizontalshading{${shading}}{${shadingSize}bp}{${list}}`;
  };
  const transform = `\\pgfsetadditionalshadetransform{${getTransforms(gradient, isRadial)}}`;
  const options = `shading=${name},${name}-place`;
  const defs = [
    `\\tikzset{${name}-place/.code={${transform}}}`,
    declare(name, ({ color: [red, green, blue] }) => [red / 255, green / 255, blue / 255]),
  ];
  if (stops.every(({ color }) => color[3] >= 1)) return { options, defs };
  // A fading is a picture whose brightness is the opacity.
  const box = `(0,0) rectangle (${boxSize}bp,${boxSize}bp)`;
  return {
    options,
    fading: `path fading=${name}-fading`,
    defs: [
      ...defs,
      declare(`${name}-alpha`, ({ color: [, , , alpha] }) => [alpha, alpha, alpha]),
      `\\pgfdeclarefading{${name}-fading}{\\tikz \\fill[shading=${name}-alpha,${name}-place] ${box};}`,
    ],
  };
}

const r3 = (value: number): number => Math.round(value * 1000) / 1000;

/** From one end of the shading to the other. */
function getStops({ stops }: FillGradient, place: (pos: number) => number): readonly Stop[] {
  const sorted = [...stops]
    .sort((a, b) => a.pos - b.pos)
    .map(({ color, pos }): Stop => {
      const [red, green, blue, alpha = 1] = colorUtils.colorToArr(color, colorUtils.blackArr);
      return { at: place(pos), color: [red, green, blue, alpha] };
    });
  const [first, last] = [sorted[0], sorted.at(-1)];
  if (!first || !last) return [];
  const start = first.at > 0 ? [{ ...first, at: 0 }] : [];
  return [...start, ...sorted, { ...last, at: shadingSize }];
}

function getTransforms(
  { center = { x: 50, y: 50 }, focal = { x: 0, y: 0 }, rotation = 0, scale = 1 }: FillGradient,
  isRadial: boolean,
): string {
  const [x, y] = [(center.x - 50) / 2, (center.y - 50) / 2];
  const shift = (dx: number, dy: number) =>
    `\\pgftransformshift{\\pgfpoint{${rounding.round2(dx * scale)}bp}{${rounding.round2(dy * scale)}bp}}`;
  return isRadial
    ? `${shift(x - 7.5 * focal.x, 7.5 * focal.y - y)}\\pgftransformscale{${r3(scale)}}`
    : `${shift(x, -y)}\\pgftransformrotate{${-rounding.round2(rotation)}}\\pgftransformscale{${r3(2 * scale)}}`;
}
