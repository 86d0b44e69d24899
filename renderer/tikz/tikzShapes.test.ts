/*
 * Checks the exact TikZ text that writeShape gives for lines, boxes, groups and images, then the
 * definitions behind a fading gradient and the conversion of Unicode signs. The shapes come from
 * small fixtures, and most expectations are whole commands, so a change in option order or
 * rounding shows up here.
 */
import { beforeAll, expect, test } from "vitest";
import { at, box, line } from "../diagram/diagramFixture.ts";
import type { EntityStyle, ShapeEntity } from "../diagram/types.ts";
import { registerShapeLibrary } from "../diagram-shapes/shapeLibrary.ts";
import { writeShape } from "./tikzShapes.ts";
import { unicodeToTex } from "./unicodeToTex.ts";

// Parts of composite shapes come from the library, so it has to be registered before any box is
// written.
beforeAll(() => registerShapeLibrary());

const read = (shape: ShapeEntity) => writeShape(shape).flatMap(({ commands }) => commands);
/**
 * The type is replaced after the box is made, so one fixture of 40 by 20 pixels serves each
 * composite type, and extra data is laid over its own.
 */
const boxOf = (type: string, style?: EntityStyle, data?: object): ShapeEntity => {
  const shape = box("dp0.1", at(0, 0), at(40, 20));
  return { ...shape, type, style, data: { ...shape.data, ...data } };
};
const square = "(0,0) -- (40,0) -- (40,20) -- (0,20) -- cycle";
const red = "{rgb, 255:red, 255; green, 0; blue, 0}";

test.each<[string, ShapeEntity, readonly string[]]>([
  ["a plain box", boxOf("rectangle"), [`\\draw ${square};`]],
  [
    "a translucent fill and dashes",
    boxOf("rectangle", { fillColor: [255, 0, 0, 0.5], strokeType: "--", thickness: 2 }),
    [
      `\\draw[dash pattern={on 6pt off 4.5pt}][line width=1.5pt][fill=${red},fill opacity=0.5] ${square};`,
    ],
  ],
  [
    "no outline",
    boxOf("rectangle", { strokeColor: "none" }),
    [`\\draw[draw opacity=0] ${square};`],
  ],
  [
    "lines inside that aren't filled",
    boxOf("flow-predefined-process", { fillColor: "#f00" }),
    [`\\draw[fill=${red}] ${square};`, "\\draw (5,0) -- (5,20);", "\\draw (35,0) -- (35,20);"],
  ],
  [
    "an arrow, whose tip has the colour of its line",
    { ...line("da0.1", at(0, 0), at(50, 0)), head: "f>", style: { strokeColor: "#f00" } },
    [
      `\\draw[color=${red}] (0,0) -- (43,0);`,
      `\\draw[draw opacity=0][line join=round][line cap=round][fill=${red}] [shift={(50,0)},rotate=180] (0,0) -- (10,4) -- (10,-4) -- cycle;`,
    ],
  ],
  [
    "a group, and a type that only a later version knows",
    { id: "dg0.1", entities: [boxOf("rectangle"), boxOf("hologram\n\\input{a}")] },
    [`\\draw ${square};`],
  ],
  [
    "a turned image, which may be missing",
    boxOf("image", undefined, { url: "a.PDF?x=1", rotation: 90, flipX: true }),
    [
      "\\draw (20,10) node[inner sep=0pt,rotate=-90,xscale=-1] {\\IfFileExists{images/image-dp0-1.pdf}" +
        "{\\includegraphics[width=30pt,height=15pt]{images/image-dp0-1.pdf}}" +
        "{\\framebox[30pt]{\\rule{0pt}{15pt}Image}}};",
    ],
  ],
])("%s", (_, shape, commands) => {
  // Only the path text is compared here; the definitions have their own test below.
  expect(read(shape).map(({ d }) => d)).toEqual(commands);
});

test("a gradient that fades out is defined under names of its own, and leaves the outline", () => {
  // The stops are given in reverse to show that they get sorted by position.
  const stops = [
    { pos: 1, color: [255, 0, 0, 0] as const },
    { pos: 0, color: "#f00" },
  ];
  const [{ d, defs }] = read(boxOf("rectangle", { fillColor: { stops, rotation: 90 } })) as [
    { d: string; defs: readonly string[] },
  ];
  expect(d).toBe(
    `\\path[shading=dp0-1,dp0-1-place,path fading=dp0-1-fading] ${square};\n\\draw ${square};`,
  );
  // Takes the first name in braces that begins with the entity's id, whose dot has become a
  // hyphen.
  const declared = defs.map((text) => /\{(dp0-1[a-z-]*)/.exec(text)?.[1]);
  expect(declared).toEqual(["dp0-1-place", "dp0-1", "dp0-1-alpha", "dp0-1-fading"]);
  // Positions 0 and 1 land at 200 - 12.5 and 200 + 12.5, and the brightness is the alpha: 1 where
  // the red is opaque, 0 where it is gone.
  expect(defs[2]).toContain("rgb(187.5bp)=(1,1,1); rgb(212.5bp)=(0,0,0)");
});

test("signs that LaTeX only has in formulas", () => {
  // Neighbouring raised digits share one exponent, and a combining dot wraps the letter before it.
  expect(unicodeToTex("H₂O, x²³ ≤ α, x\u0307")).toBe(
    "H\\ensuremath{_{2}}O, x\\ensuremath{^{23}} \\ensuremath{\\leq{}} \\ensuremath{\\alpha{}}, " +
      "\\ensuremath{\\dot{x}}",
  );
});
