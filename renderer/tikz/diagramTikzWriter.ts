/*
 * Turns a diagram into the source of a `tikzpicture`, either with plain paths or, for a picture
 * that is to be edited, with native nodes and commands where these can be had. The block is
 * normalized first; then shapes, intersection marks, texts and connections become regions, which
 * hold a description, drawing commands and the counters they raise. The picture joins the commands
 * in the order of the regions, and the summary adds up their counters and assets. In editable
 * output one NativeTikzWriter serves all steps, and its definitions are fetched after the regions
 * are written.
 */
import { fitIntoLine, writeFloat } from "../conversion/writing/latexFloats.ts";
import { diagramEditorKeys } from "../diagram/diagramEditorKeys.ts";
import { diagramNeighbours } from "../diagram/diagramNeighbours.ts";
import { entityClassifier } from "../diagram/entities/entityClassifier.ts";
import { entitySettings } from "../diagram/entities/entitySettings.ts";
import { entityStyleInfo } from "../diagram/entities/entityStyleInfo.ts";
import { shapeInteriors } from "../diagram/entities/shapeInteriors.ts";
import {
  findIntersectionPoints,
  getIntersectionMarker,
} from "../diagram/paths/intersectionMarkers.ts";
import type {
  ConnectionEntity,
  DiagramBlock,
  GroupMember,
  IntersectionsRecord,
  LabelEditorModel,
  ShapeEntity,
} from "../diagram/types.ts";
import type { FigureShape } from "../figures/types.ts";
import { logService } from "../model/environment/logService.ts";
import type { CubicBezierData } from "../model/geometry/genericLines.ts";
import { geometry } from "../model/geometry/geometry.ts";
import { textOnlyConverter } from "../model/records/textOnlyConverter.ts";
import type { ConvertOptions, LatexWriter } from "../symbols/types.ts";
import { NativeTikzWriter } from "./NativeTikzWriter.ts";
import { getBezierArrow, getStraightArrow } from "./tikzArrows.ts";
import { tikzExportSummary } from "./tikzExportSummary.ts";
import { writeFigure } from "./tikzFigures.ts";
import { writeFrame, writeLabel } from "./tikzLabels.ts";
import { tikzNodeNames } from "./tikzNodeNames.ts";
import { toPoints } from "./tikzOptions.ts";
import { circleTikz, pathsTikz, pointD } from "./tikzPaths.ts";
import { type TikzShape, toTikzName, writeShape } from "./tikzShapes.ts";
import { drawWithD } from "./tikzStyles.ts";
import { writeXyMatrix } from "./tikzXyMatrix.ts";
import type { TikzCounter, TikzExportSummary, TikzNodeSettings } from "./types.ts";

/** Writes a diagram as a picture of TikZ that looks as the diagram does on the page. */
export const diagramTikzWriter = {
  /** For the place of the diagram in a document. */
  convertModel(block: DiagramBlock, options: ConvertOptions, writer: LatexWriter): string {
    // No settings are passed, so a document gets the plain paths and not the editable form.
    const { latex, summary } = diagramTikzWriter.exportPicture(block, options, writer);
    // The LaTeX refers to images by file name, so the caller has to get each name with the URL of
    // its content. Without `options.files` the references stay, but nothing is collected.
    for (const { filename, url } of summary.assets) options.files?.set(filename, url);
    // The place of a plot stays visible, and with it its caption and its number.
    const missing = summary.plots ? omittedPlots(summary) : "";
    if (missing) options.omissions?.add("Plots are left out; a line in a frame says where.");
    if (summary.omitted) options.omissions?.add("Some objects of drawings could not be exported.");
    // For a diagram that holds nothing but a plot `latex` is empty, and the frame alone is the
    // drawing. If there are both, the blank line puts the frame into a paragraph of its own.
    const drawing = [latex, missing && `\\fbox{${missing}}`].filter(Boolean).join("\n\n");
    // Within a line or a formula LaTeX accepts neither a float nor a `center` environment, so the
    // bare drawing goes back. An empty drawing leaves here too, or an empty environment would take
    // up room.
    if (!drawing || block.isInline || options.inMathExpression) return drawing;
    const picture = fitIntoLine(drawing);
    if (block.elements.caption) return writeFloat("figure", block, picture, options, writer);
    return options.inTable ? picture : `\\begin{center}\n${picture}\n\\end{center}`;
  },

  /** The picture alone, and what became of the diagram's parts in it. */
  exportPicture(
    given: DiagramBlock,
    options: ConvertOptions,
    writer: LatexWriter,
    settings: TikzNodeSettings = {},
  ): { readonly latex: string; readonly summary: TikzExportSummary } {
    // From here on only the normalized block is used, so that labels, shapes and connections come
    // from the same state.
    const block = diagramNeighbours.normalizeDiagram(given);
    const labels = diagramEditorKeys.getDiagramEditors(block.elements);
    // Whether this object exists is what the functions below go by when they choose between native
    // commands and paths.
    const native =
      settings.outputMode === "editable"
        ? new NativeTikzWriter(block.shapes ?? [], labels, settings.nodeNames)
        : undefined;
    const regions = writeRegions(labels, { block, options, writer, settings, native });
    // The dialog needs something to call each text by. A third label without any text becomes
    // "Text 3", as the index counts the labels with text as well.
    const nodes = labels.map((label, index) => ({
      id: label.id,
      label: describeLabel(label) || `Text ${index + 1}`,
      automaticName: tikzNodeNames.autoNodeName(label.id),
    }));
    // `nodes` has to follow the spread, because the summary brings an empty list of that name.
    return {
      latex: writePicture(block, regions, native?.definitions() ?? []),
      summary: { ...summarize(regions), nodes },
    };
  },
};

/**
 * Copies nothing but the number of plots into an empty summary, so the sentence in the frame is
 * silent about images and other objects. Two plots and one image give "2 plots are omitted from
 * this export."
 */
const omittedPlots = ({ plots }: TikzExportSummary): string =>
  tikzExportSummary.describeSummary({ ...tikzExportSummary.createEmptySummary(), plots });

interface PictureContext {
  readonly block: DiagramBlock;
  readonly options: ConvertOptions;
  readonly writer: LatexWriter;
  readonly settings: TikzNodeSettings;
  /** Only for a picture that people will edit. */
  readonly native: NativeTikzWriter | undefined;
}

/**
 * A region without counters is drawn but leaves no trace in the summary, as with ordinary shapes
 * in path output.
 */
interface Region extends TikzShape {
  readonly counters?: readonly TikzCounter[];
}

/**
 * Texts are written before the connections in both outputs; only their place in the result
 * differs. TikZ knows a node's name only after the node itself, so attached connections must come
 * later in the picture.
 */
function writeRegions(
  labels: readonly LabelEditorModel[],
  context: PictureContext,
): readonly Region[] {
  const { connections = [], intersections, shapes = [] } = context.block;
  const drawn = shapes.flatMap((shape) => writeOrOmit(shape, context));
  const marks = intersections?.items.length ? [writeIntersections(intersections, shapes)] : [];
  const texts = labels.map((label) => writeText(label, context));
  // Found only for editable output. Otherwise it is undefined and no connection counts as fixed,
  // which does no harm, since without a native writer the labels passed on are not used.
  const outlined = context.native && shapeInteriors.findOutlines(context.block);
  const lines = connections.map((connection) => {
    // What ends at the outline of a shape can't follow the text in it.
    const isFixed = [connection.fromEditorId, connection.toEditorId].some((id) =>
      outlined?.has(id),
    );
    // Without labels `writeConnection` can't attach the line and falls back to the path measured
    // on the page.
    return writeConnection(connection, isFixed ? undefined : labels, context);
  });
  // As the layers of the page lie upon each other; but what follows a node comes behind it.
  return context.native
    ? [...drawn, ...marks, ...texts, ...lines]
    : [...drawn, ...marks, ...lines, ...texts];
}

/** One damaged shape keeps no picture out. */
function writeOrOmit(shape: ShapeEntity, context: PictureContext): readonly Region[] {
  // The guard is around the outermost shape. If one member of a group throws, the whole group is
  // replaced by a single region without commands, and `omitted` rises by 1.
  try {
    return writeEntity(shape, context);
  } catch (error) {
    logService.error(error);
    return [{ regionDescription: "A damaged shape", commands: [], counters: ["omitted"] }];
  }
}

function writeEntity(entity: GroupMember, context: PictureContext): readonly Region[] {
  // Groups may hold groups, so this goes down to the single entities and keeps their order, on
  // which it depends what covers what.
  if (entityClassifier.isGroupedEntity(entity)) {
    return entity.entities.flatMap((member) => writeEntity(member, context));
  }
  const { type = "" } = entity as { readonly type?: string };
  if (type === "plot" || type === "plotly") {
    // No commands, but a counter: this is how `convertModel` learns that it has to write the
    // frame.
    return [{ regionDescription: "A plot", commands: [], counters: ["plots"] }];
  }
  const { block, native, options, writer } = context;
  // Undefined in path output, and falsy where the native writer has no command for the entity;
  // then the paths of `writeShape` stay.
  const command = native?.shape(entity);
  return writeShape(entity, {
    "scientific-figure": (figure) => writeFigure(figure as FigureShape, options, writer),
    xymatrix: ({ id }) => writeXyMatrix(block, id, options),
  }).map((region): Region => {
    // The native command replaces the paths and also the definitions that only they needed. The
    // description still comes from `writeShape`.
    if (command) {
      return { ...region, commands: [{ d: command, defs: [] }], counters: ["nativeShapes"] };
    }
    // The order of the checks decides the counter: an image counts as an image first, then a
    // region without commands as omitted. What is left is an ordinary path, which is counted only
    // in editable output.
    if (region.asset) return { ...region, counters: ["images"] };
    if (region.commands.length === 0) return { ...region, counters: ["omitted"] };
    return native ? { ...region, counters: ["pathShapes"] } : region;
  });
}

function writeText(label: LabelEditorModel, context: PictureContext): Region {
  const { native, options, settings, writer } = context;
  const { nodeDelta: delta, nodeScale: scale = 1 } = settings;
  // If the node can draw its own frame, no separate outline is written, or the frame would appear
  // twice. An outline that is still needed comes before the label, so that the text lies on top,
  // and in editable output it counts as a fixed frame.
  const frame = native?.nodeFrame(label, scale);
  const outline = frame ? [] : writeFrame(label);
  const name = native?.nodeName(label.id);
  return {
    regionDescription: "Text Node",
    commands: [...outline, ...writeLabel(label, options, writer, { delta, frame, name, scale })],
    counters: native && outline.length > 0 ? ["fixedFrames"] : [],
  };
}

/**
 * White space shrinks to single blanks. A text of 40 characters stays whole; one of 41 keeps its
 * first 39 and gets an ellipsis, so the result has at most 40. An empty result makes the caller
 * number the text.
 */
const describeLabel = (label: LabelEditorModel): string => {
  const text = textOnlyConverter.toLatexFromEditor(label).replace(/\s+/g, " ").trim();
  return text.length > 40 ? `${text.slice(0, 39)}…` : text;
};

/**
 * Counters that no region raised keep the zero of the empty summary. Two connections of which one
 * has tips give `attachedConnections` 2 and `nativeArrows` 1.
 */
function summarize(regions: readonly Region[]): TikzExportSummary {
  const counts = new Map<TikzCounter, number>();
  for (const counter of regions.flatMap(({ counters = [] }) => counters)) {
    counts.set(counter, (counts.get(counter) ?? 0) + 1);
  }
  const assets = regions.flatMap(({ asset }) => asset ?? []);
  return { ...tikzExportSummary.createEmptySummary(), ...Object.fromEntries(counts), assets };
}

/** Nothing for a diagram that shows nothing. */
function writePicture(
  block: DiagramBlock,
  regions: readonly Region[],
  definitions: readonly string[],
): string {
  // Commands decide, not regions: a diagram with only a plot has a region but yields no picture.
  // An inline diagram is written even when empty, because its bounding box still holds its room in
  // the line.
  const commands = regions.flatMap((region) => region.commands);
  if (commands.length === 0 && !block.isInline) return "";
  // Inside the picture a fading, which is a picture too, would enlarge it. Line ends would be blanks.
  const shared = new Set(commands.flatMap(({ defs }) => defs));
  // The set writes a definition once, however many commands share it. Definitions of the native
  // writer go inside the picture, ahead of the commands that use their names.
  return [
    ...Array.from(shared, (definition) => `${definition}%`),
    `\\begin{tikzpicture}[${getPictureOptions(block)}]`,
    ...definitions,
    ...(block.isInline ? [getBoundingBox(block)] : []),
    ...regions.flatMap((region) => [
      `% ${region.regionDescription}`,
      ...region.commands.map(({ d }) => d),
    ]),
    "\\end{tikzpicture}",
  ].join("\n");
}

/** A pixel is 0.75pt long, and y grows downwards as on the page. Corners are those of SVG. */
function getPictureOptions(block: DiagramBlock): string {
  // The point (100,50) of the page thus lies 75pt to the right of the origin and 37.5pt below it,
  // and the writers can use page coordinates as they are.
  const canvas = "x=0.75pt,y=0.75pt,yscale=-1,line width=0.75pt,miter limit=4";
  // The braces keep the brackets and commas of the coordinate from ending the picture's options
  // early. `getBaseLine` returns only what stands between the parentheses.
  return block.isInline ? `${canvas},baseline={(${getBaseLine(block)})}` : canvas;
}

/** The height of the drawing at which it stands in its line. */
function getBaseLine(block: DiagramBlock): string {
  const place = entitySettings.getSettings(block, "verticalAlign");
  // The setting is either an object with a number or a keyword. The number shifts from the lower
  // edge of the picture; a keyword other than "middle" or one ending in "top" also takes the lower
  // edge.
  if (typeof place === "object") {
    return `[yshift=${toPoints(-place.value)}]current bounding box.south`;
  }
  if (place === "middle") return "[yshift=-0.5ex]current bounding box.center";
  return place.endsWith("top")
    ? "[yshift=-1.6ex]current bounding box.north"
    : "[yshift=0.5ex]current bounding box.south";
}

/** Within a line a drawing takes the room that it has on the page. */
function getBoundingBox(block: DiagramBlock): string {
  const x = entitySettings.getSettings(block, "diagramWidth");
  const y = entitySettings.getSettings(block, "diagramHeight");
  // TikZ lets no later path enlarge the picture after this command, so what sticks out of the
  // canvas doesn't push the line apart.
  return `\\useasboundingbox (0,0) rectangle ${pointD({ x, y })};`;
}

/**
 * Tries an attached connection first, if `followed` is given and the output is editable, and
 * otherwise draws an arrow along the stored path.
 */
function writeConnection(
  connection: ConnectionEntity,
  followed: readonly LabelEditorModel[] | undefined,
  { native }: PictureContext,
): Region {
  // Labels are measured on the page, where the line between them was drawn last.
  const { ___path: path, id } = connection;
  // Without a stored path there is nothing to draw. No counter is raised, so the summary doesn't
  // report it as omitted.
  if (!path) return { regionDescription: "A connection that isn't visible", commands: [] };
  const style = entityStyleInfo.getShownStyle(connection);
  const arrow = { look: connection, style, name: toTikzName(id) };
  const command = followed && native?.connection(connection, followed);
  if (command) {
    // Raised once for a connection, whether it has one tip or two.
    const hasTips = tikzExportSummary.hasArrowTips(connection);
    return {
      regionDescription: "Connection",
      commands: [{ d: command, defs: [] }],
      counters: ["attachedConnections", ...(hasTips ? (["nativeArrows"] as const) : [])],
    };
  }
  // The arrow writer takes only cubic curves. For a straight path `cubic` is just the line, and
  // the check below keeps it from being used as a curve.
  const cubic = geometry.isQuadraticBezierData(path) ? geometry.quadraticToCubic(path) : path;
  return {
    regionDescription: "Connection",
    commands: geometry.isLineData(path)
      ? getStraightArrow([path.p1, path.p2], arrow)
      : getBezierArrow([cubic as CubicBezierData], arrow),
    counters: native ? ["pathConnections"] : [],
  };
}

function writeIntersections(
  intersections: IntersectionsRecord,
  shapes: readonly ShapeEntity[],
): TikzShape {
  const type = entitySettings.getSettings(intersections, "shapeType");
  const radius = entitySettings.getSettings(intersections, "radius");
  const style = entityStyleInfo.getShownStyle(intersections);
  // Each point gets its own command, while all share the look, radius and name of the one record.
  // A marker may have a circle, lines or both; the filter drops the part that is absent.
  const commands = findIntersectionPoints(intersections, shapes).map((point) => {
    const { circle, lines = [] } = getIntersectionMarker(point, type, radius);
    const path = [circle && circleTikz(circle), pathsTikz(lines)].filter(Boolean).join(" ");
    return drawWithD(path, style, toTikzName(intersections.id));
  });
  return { regionDescription: "Intersections", commands };
}
