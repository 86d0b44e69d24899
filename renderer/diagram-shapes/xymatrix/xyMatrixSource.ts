/*
 * Turns a grid of cells and its arrows into the text of an \xymatrix command. The place of each
 * cell is recorded under its key first, because an arrow names its target by steps from the cell
 * in which it is written. Then the rows are written in order, each cell with its own content
 * followed by the arrows that leave it. The text of cells and labels is looked up in the diagram's
 * elements by editor id, so those have to be up to date before.
 */
import { getEditorLatex } from "../../conversion/writing/editorLatex.ts";
import type { DiagramBlock } from "../../diagram/types.ts";
import { getArrowLabels } from "./arrowLabels.ts";
import { getArrowStyle } from "./arrowStyles.ts";
import type {
  ArrowCurve,
  ArrowSlide,
  CellFrame,
  LabelPosition,
  XyMatrixArrow,
  XyMatrixCell,
  XyMatrixShape,
} from "./types.ts";

type Elements = DiagramBlock["elements"];

const labelMarks: Readonly<Record<LabelPosition, string>> = { above: "^", below: "_", middle: "|" };
const slides: Readonly<Record<ArrowSlide, string>> = {
  none: "",
  above: "@<3pt>",
  below: "@<-3pt>",
};
const curves: Readonly<Record<ArrowCurve, string>> = {
  none: "",
  up: "@/^/",
  down: "@/_/",
  "up-1pc": "@/^1pc/",
  "down-1pc": "@/_1pc/",
  "up-2pc": "@/^2pc/",
  "down-2pc": "@/_2pc/",
};
const frames: Readonly<Record<CellFrame, string>> = {
  none: "",
  rectangle: "*+[F]",
  "double-rectangle": "*+[F=]",
  oval: "*+[Fe]",
  dotted: "*+[F.]",
};

/** LaTeX leaves 2pc between cells that the page puts 84 pixels apart. */
export const pixelsPerPica = 42;

/** The diagram for the `xy` package of LaTeX. */
export function generateSource({ data }: XyMatrixShape, elements: Elements): string {
  const { arrows, cells, settings } = data;
  const places = new Map(
    cells.flatMap((row, y) => row.map(({ key }, x) => [key, { x, y }] as const)),
  );
  const writeCell = (cell: XyMatrixCell) =>
    writeContent(cell, elements) +
    arrows
      .filter(({ fromCellKey, hidden }) => fromCellKey === cell.key && !hidden)
      .map((arrow) => writeArrow(arrow, places, elements))
      .join("");
  const rows = cells.map((row) => row.map(writeCell).join(" & "));
  const spacing = writeGap("R", settings?.rowGapPx) + writeGap("C", settings?.colGapPx);
  return `\\xymatrix${spacing}{\n${rows.join(" \\\\\n")}}`;
}

function writeGap(name: "R" | "C", pixels: number | undefined): string {
  if (!pixels) return "";
  return `@${name}=${Number((pixels / pixelsPerPica).toFixed(2))}pc`;
}

/** Marks that would speak to the grid or to its entries are kept inside of braces. */
function writeContent({ editorId, frame = "none" }: XyMatrixCell, elements: Elements): string {
  const latex = getEditorLatex(elements[editorId]);
  const mark = frames[frame] ?? "";
  if (!latex) return `${mark}{}`;
  // A bare & or \\ would start a new cell or row, \ar a new arrow, and a leading *, @ or [ would
  // be read as an option. The lookahead lets commands such as \arctan pass without braces.
  return mark || /&|\\\\|\\ar(?![a-z])|^[*@[]/i.test(latex) ? `${mark}{${latex}}` : latex;
}

type Places = ReadonlyMap<string, { readonly x: number; readonly y: number }>;

function writeArrow(arrow: XyMatrixArrow, places: Places, elements: Elements): string {
  const from = places.get(arrow.fromCellKey);
  const to = places.get(arrow.toCellKey);
  // An arrow with an end that is not in the grid is left out, as there are no steps to write for
  // it.
  if (!from || !to) return "";
  const labels = getArrowLabels(arrow).map(({ editorId, position }) => {
    const latex = getEditorLatex(elements[editorId]);
    return latex && `${labelMarks[position] ?? "^"}{${latex}}`;
  });
  // From column 0, row 0 to column 2, row 1 this gives right = 2 and down = 1, and the hop below
  // becomes [drr].
  const [right, down] = [to.x - from.x, to.y - from.y];
  const corner = arrow.style === "corner" ? `|<<{${getCorner(right, down)}}` : "";
  const { source } = getArrowStyle(arrow);
  // An empty source still writes @{}, which differs from writing nothing: without it xy draws its
  // usual arrow.
  const look = source === undefined ? "" : `@{${source}}`;
  const start = `\\ar${labels.join("")}${corner}${look}`;
  // Both ends are the same object when the keys are equal. A loop has no hop, and its slide and
  // curve are not written; without directions of its own it becomes @(ul,ur)[].
  if (from === to) {
    const { loopEndDir = "ur", loopStartDir = "ul" } = arrow;
    return `${start}@(${loopStartDir},${loopEndDir})[]`;
  }
  const aside = (slides[arrow.slide ?? "none"] ?? "") + (curves[arrow.curve ?? "none"] ?? "");
  const hop = step(down, "d", "u") + step(right, "r", "l");
  return `${start}${aside}[${hop}]`;
}

const step = (count: number, forward: string, back: string): string =>
  (count > 0 ? forward : back).repeat(Math.abs(count));

/** Its sides run back to the cell that is the pullback. */
const getCorner = (right: number, down: number): string =>
  `\\${down < 0 ? "u" : "l"}${right < 0 ? "l" : "r"}corner`;
