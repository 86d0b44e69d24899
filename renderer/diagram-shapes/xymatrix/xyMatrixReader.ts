/*
 * Parses the notation of `\xymatrix` into a diagram block. One reader serves one matrix and takes
 * everything from a shared position in the source, so its steps must run in the order of the text:
 * spacing, opening brace, rows, closing brace. Reading the cells also collects their arrows, and
 * puts the editors of cells and labels into `elements`. Only when the rows are complete can they
 * be made equally long and the targets of arrows be checked against the grid.
 */
import { getEditorLatex } from "../../conversion/writing/editorLatex.ts";
import type { DiagramBlock, LabelEditorModel, ShapeEntity } from "../../diagram/types.ts";
import { idGenerator } from "../../model/records/idGenerator.ts";
import { modelFactory } from "../../model/records/modelFactory.ts";
import type { LineModel, Mutable } from "../../model/records/types.ts";
import type { FormulaReader, LatexInput } from "../../symbols/types.ts";
import { arrowStyles } from "./arrowStyles.ts";
import type {
  ArrowCurve,
  ArrowLabel,
  ArrowStyle,
  CellFrame,
  LabelPosition,
  LoopDirection,
  XyMatrixArrow,
  XyMatrixShape,
  XyMatrixSpacing,
} from "./types.ts";
import { createCell, withCells } from "./xyMatrixEdits.ts";
import { xyMatrixService } from "./xyMatrixService.ts";
import { pixelsPerPica } from "./xyMatrixSource.ts";

/**
 * A cell's content stops at a separator, a line break, a closing brace or an arrow. The lookahead
 * keeps longer commands such as `\arccos` in the content.
 */
const contentEnd = /&|\\\\|\}|\\ar(?![a-z])/iy;
const mostCells = 1000;

/** Reads what follows `\xymatrix` as a drawing that stands in its line. */
export function readXyMatrix(source: LatexInput, formulas: FormulaReader): DiagramBlock {
  return new XyMatrixReader(source, formulas).read();
}

class XyMatrixReader {
  private readonly source: LatexInput;
  private readonly formulas: FormulaReader;
  /**
   * Needed before anything is read, because the editor ids of cells and labels are requested with
   * it.
   */
  private readonly id = idGenerator.nextDiagramCompositeShapeId();
  private readonly elements: Record<string, LabelEditorModel> = {};
  private readonly arrows: XyMatrixArrow[] = [];

  constructor(source: LatexInput, formulas: FormulaReader) {
    this.source = source;
    this.formulas = formulas;
  }

  read(): DiagramBlock {
    const { source } = this;
    const settings = readSpacing(source);
    source.expect(/\s*\{/y);
    const rows = this.readRows();
    source.expect(/\s*\}/y);

    const columns = Math.max(...rows.map((row) => row.length));
    // `readRows` compares each row only with the rows so far. One row of 30 cells and 39 of one
    // cell pass there, but would be filled up to 1200 here.
    if (columns * rows.length > mostCells) source.fail();
    const cells = rows.map((row) =>
      Array.from({ length: columns }, (_, x) => row[x] ?? this.createCell([])),
    );
    const origin = { x: 0, y: 0 };
    // The arrows are left out at first: the new cells have no old keys yet, so `withCells` would
    // drop every arrow. They are added once the grid has its keys.
    const data = { p1: origin, p2: origin, cells: [], arrows: [], settings };
    const empty: XyMatrixShape = { id: this.id, type: "xymatrix", data };
    const grid = withCells(empty, cells);
    const keys = new Set(grid.data.cells.flatMap((row) => row.map(({ key }) => key)));
    const arrows = this.arrows.filter(({ toCellKey }) => keys.has(toCellKey));
    const shape: XyMatrixShape = { ...grid, data: { ...grid.data, arrows } };
    const diagram = xyMatrixService.normalizeDiagram({
      ...modelFactory.createComposite("\\diagram"),
      isInline: true,
      connections: [],
      elements: this.elements,
      shapes: [shape as ShapeEntity],
    });
    // The box was started at the origin, so its far corner can be read as width and height.
    const { x: diagramWidth, y: diagramHeight } = diagram.shapes?.[0]
      ? (xyMatrixService.getShape(diagram, this.id)?.data.p2 ?? origin)
      : origin;
    return { ...diagram, settings: { grid: false, diagramWidth, diagramHeight } };
  }

  private readRows() {
    const { source } = this;
    // The first cell is read in any case, so an empty matrix still has one.
    const rows = [[this.readCell(0, 0)]];
    for (;;) {
      const row = rows.at(-1) as (typeof rows)[number];
      if (source.take(/\s*&/y)) row.push(this.readCell(rows.length - 1, row.length));
      // A last line break ends the last row only.
      else if (source.take(/\s*\\\\(?!\s*\})/y)) rows.push([this.readCell(rows.length, 0)]);
      else break;
      // Checked after each cell, so that an oversized matrix stops early instead of being read to
      // its end.
      if (rows.length * row.length > mostCells) source.fail();
    }
    // Skips the closing line break that the loop left alone, since `read` expects the brace next.
    source.take(/\s*\\\\/y);
    return rows;
  }

  private readCell(row: number, column: number) {
    const { source } = this;
    const frame = readFrame(source);
    const lines: LineModel[] = [];
    for (;;) {
      // Arrows may stand before, between or after the parts of the content, so both are tried in
      // turn.
      if (source.take(/\s*\\ar(?![a-z])/iy)) this.readArrow(row, column);
      else {
        const content = this.formulas.readLines(contentEnd);
        // Content can be empty just because an arrow comes next; then the loop goes on. Otherwise
        // nothing is left to take, and without this exit it wouldn't end.
        if (content.length === 0 && !source.sees(/\s*\\ar(?![a-z])/iy)) break;
        lines.push(...content);
      }
    }
    return this.createCell(lines, frame);
  }

  private createCell(lines: readonly LineModel[], frame?: CellFrame) {
    // The cell has no key yet; its place is counted from the rows when `withCells` runs.
    const cell = createCell(this.id);
    this.addEditor(cell.editorId, lines);
    return frame ? { ...cell, frame } : cell;
  }

  private addEditor(id: string, lines: readonly LineModel[]): void {
    this.elements[id] = { ...modelFactory.createEditorWith(lines), id } as LabelEditorModel;
  }

  // Arrows

  /** Its parts come in any order. */
  private readArrow(row: number, column: number): void {
    const { source } = this;
    const look: Partial<Mutable<XyMatrixArrow>> = {};
    const labels = new Map<LabelPosition, readonly LineModel[]>();
    // If no target is written, or an empty one as in `\ar@(ul,ur)[]`, the arrow ends where it
    // starts.
    let hop = "";
    let isReversed = false;
    for (;;) {
      // One level of braces may be nested inside, as `@{^{(}->}` needs.
      const style = source.take(/\s*@([23])?\{((?:[^{}]|\{[^{}]*\})*)\}/y);
      const curve = source.take(/\s*@\/\s*([\^_])\s*([\d.]*)\s*([a-z]{2})?[^/]{0,40}\//y);
      const slide = source.take(/\s*@<\s*(-?)[^>]{0,40}>/y);
      const loop = source.take(/\s*@\(\s*([udlr]+)\s*,\s*([udlr]+)\s*\)/y);
      const target = source.take(/\s*'?\[([udlr]*)\]/y);
      // Tried last, because the label's text follows right where this match ends and another
      // pattern could take its beginning. Marks of placement such as `-` or `(.6)` are skipped.
      const label = source.take(/\s*([\^_|])\s*(?:[-<>]+|\([.\d]+\)|!\{[^{}]*\})?\s*/y);
      if (style) {
        const found = findStyle(style[2] as string, style[1] !== undefined);
        look.style = found.style;
        isReversed = found.isReversed;
      }
      // A curve without a size counts as 0 points and becomes the slightest one.
      if (curve) look.curve = findCurve(curve[1] === "^", toPoints(curve[2], curve[3]));
      // Only the side is kept, not the distance.
      if (slide) look.slide = slide[1] ? "below" : "above";
      if (loop) {
        look.loopStartDir = toDirection(loop[1] as string);
        look.loopEndDir = toDirection(loop[2] as string);
      }
      if (target) hop = target[1] as string;
      if (label) {
        // A second label at the same position replaces the first, before any editor is made for
        // it.
        labels.set(
          positions[label[1] as keyof typeof positions],
          this.formulas.readArgument() ?? [],
        );
      }
      // The arrow ends with the first round in which none of the six patterns matches.
      if (!style && !curve && !slide && !loop && !target && !label) break;
    }
    const count = (letter: string) => hop.split(letter).length - 1;
    const here = `${row}_${column}`;
    // Each letter is one step: from 0_1 the hop "dl" leads to 1_0. A step above the first row
    // gives a key like -1_0, which names no cell.
    const there = `${row + count("d") - count("u")}_${column + count("r") - count("l")}`;
    const arrow: XyMatrixArrow = {
      ...look,
      id: idGenerator.nextXyMatrixArrowId(),
      fromCellKey: here,
      toCellKey: there,
      labels: this.createLabels(labels),
    };
    const marked = this.readCorner(arrow);
    this.arrows.push(isReversed ? reverse(marked) : marked);
  }

  private createLabels(texts: ReadonlyMap<LabelPosition, readonly LineModel[]>) {
    return [...texts].map(([position, lines]): ArrowLabel => {
      const editorId = idGenerator.nextDiagramControlledEditorId(this.id);
      this.addEditor(editorId, lines);
      return { position, editorId };
    });
  }

  /** LaTeX writes the mark of a pullback as the label of an invisible arrow. */
  private readCorner(arrow: XyMatrixArrow): XyMatrixArrow {
    const corner = arrow.labels?.find(({ editorId }) =>
      /^\\[lu][lr]corner$/.test(getEditorLatex(this.elements[editorId])),
    );
    // With a visible line the same command stays an ordinary label.
    if (arrow.style !== "none" || !corner) return arrow;
    // The style now stands for the mark, so the label and its editor both go.
    delete this.elements[corner.editorId];
    const labels = arrow.labels?.filter((label) => label !== corner);
    return { ...arrow, style: "corner", labels };
  }
}

const positions = { "^": "above", _: "below", "|": "middle" } as const;

/**
 * Lengths in points, partly rounded; an unknown unit is taken as points. "2pc" becomes 24.
 */
const pointsPerUnit: Readonly<Record<string, number>> = {
  pc: 12,
  em: 10,
  ex: 4.3,
  mm: 2.85,
  cm: 28.5,
  in: 72.3,
};
const toPoints = (size = "", unit = "pt"): number => Number(size) * (pointsPerUnit[unit] ?? 1);

/** Behind the name of the command; what can't be shown here is passed over. */
function readSpacing(source: LatexInput): XyMatrixSpacing {
  const spacing: { -readonly [Gap in keyof XyMatrixSpacing]: XyMatrixSpacing[Gap] } = {};
  const option = /\s*@([!\dRCMWHL]*)\s*([=+-])?\s*([\d.]*)\s*([a-z]{2})?/y;
  for (let found = source.take(option); found; found = source.take(option)) {
    const [, names = "", sign, size, unit] = found;
    // An option without a size, such as `@!C`, is taken from the source but changes nothing.
    if (!size) continue;
    const picas = toPoints(size, unit) / 12;
    const whole = sign === "=" ? picas : 2 + (sign === "-" ? -picas : picas);
    // Kept between 40 and 240 pixels, however small or large the given size is.
    const gap = Math.round(Math.min(Math.max(whole * pixelsPerPica, 40), 240));
    // "R" changes the rows alone and "C" the columns alone; without a letter both gaps are set.
    if (!names.includes("C")) spacing.rowGapPx = gap;
    if (!names.includes("R")) spacing.colGapPx = gap;
  }
  return spacing;
}

const frames: Readonly<Record<string, CellFrame>> = {
  "F=": "double-rectangle",
  Fe: "oval",
  Fo: "oval",
  "F-:": "oval",
  "F.": "dotted",
  "F--": "dotted",
};

/** "*+[F]" and the like before the content of a cell. */
function readFrame(source: LatexInput): CellFrame | undefined {
  // The lookahead demands a brace after the modifiers, so a star in ordinary content isn't taken
  // for a frame.
  const object = source.take(/\s*\*{1,2}[+\-=!]*(?:<[^>]{0,40}>)?((?:\[[^\]]{0,40}\])*)(?=\s*\{)/y);
  // Reads up to a "<" or the bracket: `[F-:<3pt>]` gives "F-:" and so an oval. Any other code that
  // starts with F becomes a plain rectangle.
  const frame = object?.[1] && /\[(F[^\]<]*)/.exec(object[1])?.[1];
  return frame ? (frames[frame] ?? "rectangle") : undefined;
}

/**
 * Looks up styles by their notation. Where a notation occurs twice, the later entry from
 * `arrowStyles` wins over the spellings listed first.
 */
const stylesBySource = new Map<string, ArrowStyle>([
  ["->", "normal"],
  ["", "none"],
  ["..>", "dotted"],
  ["^(->", "inclusion"],
  ["_(->", "inclusion-below"],
  ...Object.entries(arrowStyles).flatMap(([style, { source }]) =>
    source ? [[source, style as ArrowStyle] as const] : [],
  ),
]);

/**
 * What isn't known as written is tried in mirror image: "<-" turned around is "->", so it is a
 * normal arrow with its ends exchanged. What is known neither way becomes a normal arrow that
 * isn't reversed.
 */
function findStyle(text: string, isDouble: boolean) {
  const written = text.replace(/\s+/g, "");
  const mirrored = [...written]
    .reverse()
    .join("")
    .replace(/[<>]/g, (tip) => (tip === "<" ? ">" : "<"));
  const style = stylesBySource.get(written) ?? stylesBySource.get(mirrored);
  const isReversed = !stylesBySource.has(written) && stylesBySource.has(mirrored);
  return { style: isDouble && written === "->" ? "implies" : (style ?? "normal"), isReversed };
}

function findCurve(isUp: boolean, points: number): ArrowCurve {
  const side = isUp ? "up" : "down";
  // "1pc" is 12 points and gives the middle step, "2pc" is 24 and gives the widest.
  return points < 9 ? side : points < 18 ? `${side}-1pc` : `${side}-2pc`;
}

/**
 * Puts the vertical letter first, so that "lu" and "ul" are the same direction.
 */
const toDirection = (letters: string): LoopDirection =>
  letters.replace(/^([lr])([ud])$/, "$2$1") as LoopDirection;

/** The same line with its head at the other end, where left and right are exchanged. */
function reverse(arrow: XyMatrixArrow): XyMatrixArrow {
  const { curve = "none", slide = "none" } = arrow;
  // Above and below are seen along the arrow, so they swap when it turns: `\ar@{<-}[r]^f` from A
  // to B becomes an arrow from B to A with its label below.
  const turned = { above: "below", below: "above", middle: "middle", none: "none" } as const;
  return {
    ...arrow,
    fromCellKey: arrow.toCellKey,
    toCellKey: arrow.fromCellKey,
    slide: turned[slide],
    curve: (curve.startsWith("up")
      ? curve.replace("up", "down")
      : curve.replace("down", "up")) as ArrowCurve,
    labels: arrow.labels?.map((label) => ({ ...label, position: turned[label.position] })),
  };
}
