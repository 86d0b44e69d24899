/*
 * Turns a diagram block into the source of a tikzpicture and, where the block stands on its own,
 * wraps it for the LaTeX document. The normalized block becomes a list of regions from bottom to
 * top: shapes, intersections, connections, labels. Each region carries commands, whose definitions
 * are gathered at the head of the picture while their drawing code stays in region order.
 * Connections are taken from the path cached when the page last drew them, so one that was never
 * drawn is left out.
 */
import { convertCaption } from "../../doc-composites/tableLatexWriter.ts";
import type { FigureShape } from "../../figures/types.ts";
import type { CubicBezierData } from "../../model/genericLines.ts";
import { geometry } from "../../model/geometry.ts";
import type { ConvertOptions, LatexWriter } from "../../symbols/types.ts";
import { diagramEditorKeys } from "../diagramEditorKeys.ts";
import { diagramNeighbours } from "../diagramNeighbours.ts";
import { entitySettings } from "../entitySettings.ts";
import { entityStyleInfo } from "../entityStyleInfo.ts";
import { findIntersectionPoints, getIntersectionMarker } from "../intersectionMarkers.ts";
import type { ConnectionEntity, DiagramBlock, IntersectionsRecord, ShapeEntity } from "../types.ts";
import { getBezierArrow, getStraightArrow } from "./tikzArrows.ts";
import { writeFigure } from "./tikzFigures.ts";
import { writeFrame, writeLabel } from "./tikzLabels.ts";
import { circleTikz, pathsTikz, pointD } from "./tikzPaths.ts";
import { type TikzShape, toTikzName, writeShape } from "./tikzShapes.ts";
import { drawWithD } from "./tikzStyles.ts";
import { writeXyMatrix } from "./tikzXyMatrix.ts";

/** Writes a diagram as a picture of TikZ that looks as the diagram does on the page. */
export const diagramTikzWriter = {
  convertModel(block: DiagramBlock, options: ConvertOptions, writer: LatexWriter): string {
    const drawing = writePicture(block, options, writer);
    // Floats and centred blocks can't stand within a line, a table cell or a formula, so the bare
    // picture is returned there and the caption isn't written.
    if (!drawing || block.isInline || options.inTable || options.inMathExpression) return drawing;
    // The percent sign after the brace swallows the line break, which would otherwise add a space
    // to the width being measured.
    const picture = `${fitIntoLine}{%\n${drawing}}`;
    const caption = convertCaption(block.elements.caption, options, writer);
    if (!caption) return `\\begin{center}\n${picture}\n\\end{center}`;
    // Any position other than "above", an absent one included, puts the caption below.
    const content = block.capPos === "above" ? [caption, picture] : [picture, caption];
    return ["\\begin{figure}[!h]", "\\centering", ...content, "\\end{figure}"].join("\n");
  },
};

// Lines of the page may be longer than those of the LaTeX document.
const fitIntoLine = "\\resizebox{\\ifdim\\width>\\linewidth\\linewidth\\else\\width\\fi}{!}";

/** Nothing for a diagram that shows nothing. */
function writePicture(given: DiagramBlock, options: ConvertOptions, writer: LatexWriter): string {
  const block = diagramNeighbours.normalizeDiagram(given);
  const labels = diagramEditorKeys.getDiagramEditors(block.elements);
  const { connections = [], intersections, shapes = [] } = block;
  // As the layers of the page lie upon each other
  const regions: readonly TikzShape[] = [
    ...shapes.flatMap((shape) =>
      writeShape(shape, {
        "scientific-figure": (figure) => writeFigure(figure as FigureShape, options, writer),
        xymatrix: ({ id }) => writeXyMatrix(block, id, options),
      }),
    ),
    ...(intersections ? [writeIntersections(intersections, shapes)] : []),
    ...connections.map(writeConnection),
    ...labels.map((label) => ({
      regionDescription: "Text Node",
      commands: [...writeFrame(label), ...writeLabel(label, options, writer)],
    })),
  ];
  // The flat list serves the test for emptiness and the definitions. Several commands may need the
  // same definition; the Set compares the strings and keeps the first of each.
  const commands = regions.flatMap((region) => region.commands);
  // An empty inline diagram is still written, because its bounding box keeps its room in the line.
  if (commands.length === 0 && !block.isInline) return "";
  return [
    `\\begin{tikzpicture}[${getPictureOptions(block)}]`,
    ...new Set(commands.flatMap(({ defs }) => defs)),
    ...(block.isInline ? [getBoundingBox(block)] : []),
    ...regions.flatMap((region) => [
      `% ${region.regionDescription}`,
      ...region.commands.map(({ d }) => d),
    ]),
    "\\end{tikzpicture}",
  ].join("\n");
}

/** A pixel is 0.75pt long, and y grows downwards as on the page. Corners are those of SVG. */
function getPictureOptions({ isInline }: DiagramBlock): string {
  const canvas = "x=0.75pt,y=0.75pt,yscale=-1,line width=0.75pt,miter limit=4";
  // The baseline is taken from the centre of the bounding box, which getBoundingBox fixes for
  // inline diagrams, so their set height decides how they sit in the line.
  return isInline ? `${canvas},baseline={([yshift=-0.5ex]current bounding box.center)}` : canvas;
}

/** Within a line a drawing takes the room that it has on the page. */
function getBoundingBox(block: DiagramBlock): string {
  const x = entitySettings.getSettings(block, "diagramWidth");
  const y = entitySettings.getSettings(block, "diagramHeight");
  // Must come before the drawing commands: paths after it no longer enlarge the picture, and what
  // sticks out takes no room. A diagram of 100 by 40 pixels takes 75pt by 30pt.
  return `\\useasboundingbox (0,0) rectangle ${pointD({ x, y })};`;
}

function writeConnection(connection: ConnectionEntity): TikzShape {
  // Labels are measured on the page, where the line between them was drawn last.
  const { ___path: path, id } = connection;
  // Without commands the region doesn't count as content, so a diagram with nothing but such
  // connections comes out empty.
  if (!path) return { regionDescription: "A connection that isn't visible", commands: [] };
  const style = entityStyleInfo.getShownStyle(connection);
  const arrow = { look: connection, style, name: toTikzName(id) };
  // A quadratic curve is raised to a cubic, the only kind of curve handed to getBezierArrow. A
  // straight line passes through unchanged and is sorted out below, which is what makes the cast
  // hold.
  const cubic = geometry.isQuadraticBezierData(path) ? geometry.quadraticToCubic(path) : path;
  return {
    regionDescription: "Connection",
    commands: geometry.isLineData(path)
      ? getStraightArrow([path.p1, path.p2], arrow)
      : getBezierArrow([cubic as CubicBezierData], arrow),
  };
}

/**
 * The record names the entities that cross but holds no positions, so the points are worked out
 * from the shapes at the time of writing.
 */
function writeIntersections(
  intersections: IntersectionsRecord,
  shapes: readonly ShapeEntity[],
): TikzShape {
  const type = entitySettings.getSettings(intersections, "shapeType");
  const radius = entitySettings.getSettings(intersections, "radius");
  const style = entityStyleInfo.getShownStyle(intersections);
  const commands = findIntersectionPoints(intersections, shapes).map((point) => {
    const { circle, lines = [] } = getIntersectionMarker(point, type, radius);
    // A marker may have a circle, lines or both; the filter drops the absent part so that no stray
    // space is joined in.
    const path = [circle && circleTikz(circle), pathsTikz(lines)].filter(Boolean).join(" ");
    return drawWithD(path, style, toTikzName(intersections.id));
  });
  return { regionDescription: "Intersections", commands };
}
