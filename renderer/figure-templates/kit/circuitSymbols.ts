import { pathVisitor } from "../../diagram/paths/pathVisitor.ts";
import type { PathSegment } from "../../diagram/types.ts";
import { symbolLibrary } from "../../diagram-shapes/symbolLibrary.ts";
import type {
  Expression,
  GroupNode,
  PolylineNode,
  TemplateLabel,
  TemplatePoint,
} from "../../figures/types.ts";
import { choiceParameter, labelDefinition } from "./defineTemplate.ts";
import { groupNode, nodesWhen, polylineNode } from "./nodes.ts";

// Symbols of the diagram's library inside figures. They are 100 wide, centred, and their wires end
// 50 left and right of the centre.

/** Straight lines only; handles of curves are dropped. */
function symbolLibraryPolylines(name: string): readonly PolylineNode[] {
  const symbol = symbolLibrary.find(name);
  if (!symbol) throw new Error(`No such symbol: ${name}`);
  const { h, paper, w } = symbol;
  return pathVisitor.getSimplePaths(paper).map(([, { closed, segments }]) => {
    const corners = segments.map((segment) => {
      const [x, y] = getCorner(segment);
      return [x - w / 2, y - h / 2] as const;
    });
    return polylineNode(...corners, ...(closed ? corners.slice(0, 1) : []));
  });
}

const getCorner = (segment: PathSegment) =>
  typeof segment[0] === "number" ? (segment as readonly [number, number]) : segment[0];

export const capacitorSymbolPolylines = symbolLibraryPolylines("capacitor-1");

export const resistorSymbolParameter = choiceParameter("symbol", "Resistor symbol", [
  "Rectangle (IEC)",
  "Zigzag (ANSI)",
]);

const resistorPolylines = [
  ...nodesWhen("symbol == 0", ...symbolLibraryPolylines("resistor-1")),
  ...nodesWhen("symbol", ...symbolLibraryPolylines("resistor-2")),
];

/** Needs `resistorSymbolParameter`, or a value of that name. */
export const resistorSymbolNode = (
  at: TemplatePoint,
  scale: Expression = 0.7,
  rotation: Expression = 0,
): GroupNode => groupNode(at, resistorPolylines, rotation, scale);

const batteryPolylines = symbolLibraryPolylines("monocell-battery");

/** Upright, 60 high. The long plate is its positive pole and stands above. */
export const batterySymbolNode = (x: Expression = 55, y: Expression = 110): GroupNode =>
  groupNode([x, y], batteryPolylines, Math.PI / 2, 0.6);

export const supplyLabels: readonly TemplateLabel[] = [
  labelDefinition("voltage", "V", "Supply voltage"),
  labelDefinition("current", "I", "Current"),
];

export const resistorLabels: readonly TemplateLabel[] = ["₁", "₂", "₃", "₄"].map((digit, index) =>
  labelDefinition(`r${index}`, `R${digit}`, `Resistor ${index + 1}`),
);
