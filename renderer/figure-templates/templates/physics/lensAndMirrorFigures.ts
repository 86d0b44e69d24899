/*
 * Builds the two ray diagrams, one for thin lenses and one for spherical mirrors, from a single
 * template function. The caller supplies the texts, the outline of the element and whether light
 * turns back; the function adds the sliders, the derived quantities and the drawing. Choices made
 * in TypeScript are settled once, when the strings are built, while the quoted expressions depend
 * on the slider values and refer to one another by name. Renaming a derived value therefore means
 * changing the strings that use it, which the type checker will not point out.
 */
import type { DrawingTemplate, TemplateNode } from "../../../figures/types.ts";
import {
  choiceParameter,
  defineTemplate,
  labelDefinition,
  numberParameter,
  textLabelDefinition,
} from "../../kit/defineTemplate.ts";
import {
  arrowNode,
  auxiliaryPolylineNode,
  cubicNode,
  dashedStyle,
  labelNode,
  nodesWhen,
  polylineNode,
  snapNode,
  withCondition,
} from "../../kit/nodes.ts";

interface OpticalElement {
  readonly key: string;
  readonly name: string;
  readonly description: string;
  /**
   * Caption of the choice, not the chosen value. Inside expressions `kind` is the index into the
   * pair below, so 0 is the converging or concave case and counts as false.
   */
  readonly kind: string;
  /** The second has a negative focal length. */
  readonly kinds: readonly [string, string];
  /** Light goes on to the right through a lens, and back to the left from a mirror. */
  readonly isMirror: boolean;
  /**
   * Placed after the axis and before the object and rays. The expressions may use `kind`, and the
   * shape has to sit around x = 160, because the rays bend there whatever is drawn.
   */
  readonly nodes: readonly TemplateNode[];
}

/** The element stands at x = 160 on the axis y = 120, and the object on its left. */
function mirrorLensTemplate(element: OpticalElement): DrawingTemplate {
  const { isMirror } = element;
  // Sign of the direction in which light leaves the element. With v = 81.8 and no shrinking, a
  // lens puts the image at x = 241.8 and a mirror at 78.2; a negative v lands on the opposite
  // side.
  const forward = isMirror ? -1 : 1;
  // Below the axis, and below the ray through the middle where that passes the focus
  const focusOffset = [
    0,
    "max(19, height * focus * fit * scale * 13 / (distance * fontSize) + 18)",
  ];
  const focusNodes = (label: string, x: string): readonly TemplateNode[] => [
    polylineNode([x, 116], [x, 124]),
    labelNode(label, [x, 120], focusOffset as [number, string]),
  ];
  // With focus 45, distance 100 and height 25, the first kind gives v = 4500 / 55 = 81.8 and image
  // height -20.5, so the inverted tip lies at (241.8, 140.5) with fit = 1. When distance equals f,
  // v becomes 0 to avoid a division by zero, and `visible` keeps that placeholder from being
  // drawn. One fit scales both directions, leaving slopes unchanged, so the ray ends can use
  // height / f and height / distance directly. The cap of 250 in fit belongs with the limit of 251
  // in `visible`.
  return defineTemplate(
    element.key,
    element.name,
    "Physics",
    element.description,
    [
      choiceParameter("kind", element.kind, element.kinds),
      numberParameter("focus", "Focal length magnitude", 30, 65, 45, 1),
      numberParameter("distance", "Object distance", 25, 160, 100, 1),
      numberParameter("height", "Object height", 10, 30, 25, 1),
    ],
    [
      labelDefinition("object", "O", "Object"),
      labelDefinition("image", "I", "Image"),
      labelDefinition("focusNear", "F", "Focus"),
      ...(isMirror ? [] : [labelDefinition("focusFar", "F′", "Opposite focus")]),
      textLabelDefinition("infinity", "Image at infinity", "Image-at-focus annotation"),
      textLabelDefinition("outside", "Image beyond view", "Distant-image annotation"),
    ],
    {
      f: "kind ? -focus : focus",
      atFocus: "distance == f",
      // The image's distance, positive when the image is real
      v: "atFocus ? 0 : f * distance / (distance - f)",
      imageHeight: "-(v / distance) * height",
      visible: "!atFocus && abs(v) < 251",
      fit: `min(1, 115 / max(distance, min(abs(v), 250)),
        65 / max(height, min(abs(imageHeight), 100)))`,
      focusX: `160 - ${isMirror ? "f" : "focus"} * fit`,
      farFocusX: "160 + focus * fit",
      ox: "160 - distance * fit",
      oy: "120 - height * fit",
      ix: `160 + ${forward} * v * fit`,
      iy: "120 - imageHeight * fit",
      // A real image beside a focus has its name on the other side.
      imageFocusGap: `abs(ix - ${isMirror ? "focusX" : "farFocusX"}) * scale`,
      realImageLabelX: `imageFocusGap < 1.25 * fontSize ? ${10 * forward} : 0`,
      real: "v > 0",
      // The rays go on as far as they stay in the figure.
      reach: "min(90, 45 / (abs(height / f) + 0.001))",
      endX: `160 + ${forward} * reach`,
      endParallelY: "oy + height / f * reach",
      endCenterY: "120 + height / distance * reach",
    },
    [
      auxiliaryPolylineNode([20, 120], [300, 120]),
      ...element.nodes,
      arrowNode(["ox", 120], ["ox", "oy"]),
      labelNode("object", ["ox", "oy"], [-12, -12]),
      polylineNode(["ox", "oy"], [160, "oy"]),
      polylineNode(["ox", "oy"], [160, 120]),
      polylineNode([160, "oy"], ["endX", "endParallelY"]),
      polylineNode([160, 120], ["endX", "endCenterY"]),
      ...nodesWhen(
        "visible && real",
        polylineNode([160, "oy"], ["ix", "iy"]),
        polylineNode([160, 120], ["ix", "iy"]),
        arrowNode(["ix", 120], ["ix", "iy"]),
      ),
      ...nodesWhen(
        "visible && !real",
        auxiliaryPolylineNode([160, "oy"], ["ix", "iy"]),
        auxiliaryPolylineNode([160, 120], ["ix", "iy"]),
        dashedStyle(arrowNode(["ix", 120], ["ix", "iy"])),
      ),
      withCondition(
        "visible",
        labelNode(
          "image",
          ["ix", "iy"],
          [`real ? realImageLabelX : ${isMirror ? 16 : "kind ? 16 : -16"}`, "real ? 14 : -16"],
        ),
      ),
      ...focusNodes("focusNear", "focusX"),
      ...(isMirror ? [] : focusNodes("focusFar", "farFocusX")),
      withCondition("atFocus", labelNode("infinity", [235, 185])),
      withCondition("!atFocus && !visible", labelNode("outside", [235, 185])),
      snapNode([160, 120], ["ox", "oy"]),
    ],
    "optics focal length real virtual image magnification ray tracing lens mirror",
  );
}

/** An x of the first kind, and of the second. */
const byKind = (first: number, second: number) => `kind ? ${second} : ${first}`;

/**
 * Two curves form the faces. The converging faces meet at x = 160 at both tips and are 30 apart on
 * the axis; the diverging ones are 30 apart at the tips, so only that kind needs the two flat caps
 * to close the outline.
 */
const thinLens = mirrorLensTemplate({
  key: "thin-lens",
  name: "Thin-lens rays",
  description:
    "Principal rays for converging or diverging thin lenses. Image position follows the thin-lens equation; dashed extensions locate virtual images.",
  kind: "Lens type",
  kinds: ["Converging", "Diverging"],
  isMirror: false,
  nodes: [
    cubicNode(
      [
        [byKind(160, 145), 42],
        [byKind(140, 158), 85],
        [byKind(140, 158), 155],
        [byKind(160, 145), 198],
      ],
      [
        [byKind(160, 175), 42],
        [byKind(180, 162), 85],
        [byKind(180, 162), 155],
        [byKind(160, 175), 198],
      ],
    ),
    ...nodesWhen("kind", polylineNode([145, 42], [175, 42]), polylineNode([145, 198], [175, 198])),
  ],
});

/**
 * The control points are chosen so that the curve crosses the axis exactly where the rays turn:
 * (145 + 3 * 165 + 3 * 165 + 145) / 8 = 160 for concave, and 175 with 155 gives 160 too. Moving
 * one without the other separates the surface from the rays.
 */
const sphericalMirror = mirrorLensTemplate({
  key: "spherical-mirror",
  name: "Spherical mirror rays",
  description:
    "Paraxial rays for concave or convex mirrors. Solid rays show real paths; dashed extensions locate virtual images. Distances use one scale.",
  kind: "Mirror type",
  kinds: ["Concave", "Convex"],
  isMirror: true,
  nodes: [
    cubicNode([
      [byKind(145, 175), 42],
      [byKind(165, 155), 94],
      [byKind(165, 155), 146],
      [byKind(145, 175), 198],
    ]),
  ],
});

export const lensAndMirrorFigures: readonly DrawingTemplate[] = [thinLens, sphericalMirror];
