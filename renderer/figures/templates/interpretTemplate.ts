/*
 * Turns a template and its parameter values into raw figure data: paths, labels, snap points,
 * bounds and the keys of the labels in use. The template's own values are computed first, then its
 * nodes are walked in order, with groups and loops walking their children in turn. Expressions
 * read their names from one map that values, loops and sampled curves write to, so the order of
 * nodes matters. Shapes are computed in local coordinates and then passed through a frame
 * function, which nests with each group.
 */
import { mapLinePoints } from "../../model/geometry/genericLines.ts";
import { geometry } from "../../model/geometry/geometry.ts";
import type { Point } from "../../model/records/types.ts";
import type {
  DrawingTemplate,
  Expression,
  FigureMathPart,
  FigurePath,
  FigureSegment,
  LabelMode,
  LabelNode,
  MathPart,
  MathRowNode,
  NamedValues,
  PathNode,
  PathNodeStyle,
  RawFigureGeometry,
  RawFigureLabel,
  SampleNode,
  TemplateNode,
  TemplatePoint,
  TextNode,
} from "../types.ts";
import { getArc, getArrowHead, getSpring } from "./templateCurves.ts";
import { compileTemplateExpression, type LabelTexts } from "./templateExpressions.ts";

/** All that a figure's drawing depends on besides its template. */
export interface EvaluationContext extends LabelTexts {
  /**
   * These enter the scope after the built-in names, so a parameter named "scale" would replace the
   * built-in one.
   */
  readonly parameters: { readonly [key: string]: number };
  /** Pixels for each unit of the template. */
  readonly scale: number;
  /** Of math labels, computed numbers and math rows, in pixels. */
  readonly fontSize: number;
  /**
   * For labels whose mode is "text"; captionScale is derived from it, too.
   */
  readonly textFontSize: number;
  /**
   * When false, no label is put out, but the keys of the labels that the walk reaches are still
   * gathered.
   */
  readonly showLabels: boolean;
}

/** Label offsets are given for a label of this size. */
export const offsetFontSize = 13;

/** Enough for the largest recipe many times over; it ends loops that would stop the page. */
const maxSteps = 1_000_000;

/** Walks the nodes of a template and draws them in the template's own coordinates. */
export const interpretTemplate = (
  template: DrawingTemplate,
  context: EvaluationContext,
): RawFigureGeometry => new Interpreter(template, context).run();

/** Draws a point of the group that is being walked. */
type Frame = (point: Point) => Point;

/**
 * Serves one drawing: the lists, the scope and the step count fill up during run and are not
 * reset, so a second run would add to the first.
 */
class Interpreter {
  private readonly template: DrawingTemplate;
  private readonly context: EvaluationContext;
  private readonly paths: FigurePath[] = [];
  private readonly labels: RawFigureLabel[] = [];
  private readonly points: Point[] = [];
  /**
   * A set, because a label drawn in several places or loop passes is reported once.
   */
  private readonly activeLabelKeys = new Set<string>();
  /**
   * Names stay after their group or loop has ended: a later node still sees the last value that
   * was set.
   */
  private readonly scope: Map<string, number>;
  private readonly modes: ReadonlyMap<string, LabelMode>;
  private readonly evaluateExpression;
  private steps = 0;

  constructor(template: DrawingTemplate, context: EvaluationContext) {
    this.template = template;
    this.context = context;
    const { fontSize, parameters, scale, textFontSize } = context;
    this.evaluateExpression = compileTemplateExpression(template);
    this.modes = new Map(template.labels.map(({ key, mode = "math" }) => [key, mode]));
    this.scope = new Map([
      ["scale", scale],
      ["fontSize", fontSize],
      ["textFontSize", textFontSize],
      ["textScale", fontSize / offsetFontSize],
      ["captionScale", textFontSize / offsetFontSize],
      ...Object.entries(parameters),
    ]);
  }

  run(): RawFigureGeometry {
    this.define(this.template.values);
    // The outermost frame changes nothing, so nodes outside any group keep their coordinates.
    this.walk(this.template.nodes, (point) => point, "");
    const { activeLabelKeys, labels, paths, points } = this;
    // Only paths count; labels and snap points may lie outside these bounds.
    const bounds = geometry.genericLinesBbox(paths.flatMap(({ lines }) => lines));
    return { paths, bounds, labels, points, activeLabelKeys: [...activeLabelKeys] };
  }

  // Expressions

  private readonly step = (): void => {
    // The count covers nodes, loop passes and every evaluated part of an expression, so nested
    // loops and large expressions draw on the same limit.
    this.steps += 1;
    if (this.steps > maxSteps) throw new Error("Drawing template takes too many steps");
  };

  private readonly evaluate = (expression: Expression): number =>
    this.evaluateExpression(expression, this.scope, this.context, this.step);

  /**
   * An arrow property, so that it keeps its `this` when it is handed to map as a bare function.
   */
  private readonly place = ([x, y]: TemplatePoint): Point => ({
    x: this.evaluate(x),
    y: this.evaluate(y),
  });

  private define(values: NamedValues | undefined): void {
    if (!values) return;
    for (const name of Object.keys(values)) {
      // Each value is in scope before the next is computed: with a = 2 first, b = a * 3 gives 6. A
      // name that is used before it was ever set throws.
      this.scope.set(name, this.evaluate(values[name] as Expression));
    }
  }

  private readonly isShown = ({ when }: { readonly when?: Expression }): boolean =>
    when === undefined || this.evaluate(when) !== 0;

  // Nodes. A node's id is its way down from the top, with the number of the pass in a loop.

  private walk(nodes: readonly TemplateNode[], frame: Frame, path: string): void {
    nodes.forEach((node, index) => {
      this.step();
      // The index counts hidden nodes too, so switching one off leaves the ids of its siblings as
      // they are. The first child of node 2 is "2-0"; in the second pass of a loop it is "2-1-0".
      if (this.isShown(node)) this.draw(node, frame, `${path}${index}`);
    });
  }

  private draw(node: TemplateNode, frame: Frame, id: string): void {
    switch (node.type) {
      case "group": {
        const { at, nodes, rotation = 0, scale = 1, values } = node;
        const turn = this.evaluate(rotation);
        const size = this.evaluate(scale);
        // The group's place, turn and size are computed before its own values are defined, so they
        // can't rely on those.
        const inner = nestFrame(frame, this.place(at), turn, size);
        this.define(values);
        this.walk(nodes, inner, `${id}-`);
        break;
      }
      case "repeat": {
        const { from, index, nodes, step = 1, to, values } = node;
        // The end is computed once, before the first pass, and is itself left out: from 0 to 3
        // with a step of 1 gives 0, 1 and 2. Values that the body changes don't move it.
        const end = this.evaluate(to);
        let pass = 0;
        for (let value = this.evaluate(from); value < end; value += step) {
          // Counts even a pass without nodes, so a step of 0 ends in an error instead of an
          // endless loop.
          this.step();
          this.scope.set(index, value);
          // Computed anew in each pass, after the index is set, because these values may depend on
          // it.
          this.define(values);
          this.walk(nodes, frame, `${id}-${pass}-`);
          pass += 1;
        }
        break;
      }
      case "snap":
        this.points.push(...node.points.map((point) => frame(this.place(point))));
        break;
      case "label":
        this.activeLabelKeys.add(node.key);
        if (this.context.showLabels) this.labels.push(this.getLabel(node, frame));
        break;
      case "text":
        if (this.context.showLabels) this.labels.push(this.getAnnotation(node, frame, id));
        break;
      case "math-row": {
        // Built even when labels are hidden, since building it is what records the label keys of
        // its parts.
        const row = this.getMathRow(node, frame, id);
        if (this.context.showLabels) this.labels.push(row);
        break;
      }
      default:
        this.paths.push({
          lines: this.getLines(node).map((line) => mapLinePoints(line, frame)),
          ...(node.style && { style: this.getStyle(node.style) }),
          ...(node.type === "polyline" && node.auxiliary && { auxiliary: true }),
        });
    }
  }

  // Paths

  private getStyle({ brightness, fillOpacity, ...style }: PathNodeStyle): FigurePath["style"] {
    // Brightness is replaced by a fill colour: exactly 1 is white and any other number black. Only
    // the opacity is an expression; the other fields pass through unchanged.
    return {
      ...style,
      ...(brightness !== undefined && { fillColor: brightness === 1 ? "#fff" : "#000" }),
      ...(fillOpacity !== undefined && { fillOpacity: this.evaluate(fillOpacity) }),
    };
  }

  private getLines(node: PathNode): readonly FigureSegment[] {
    switch (node.type) {
      case "polyline":
        return geometry.pointsToLines(node.points.map(this.place));
      case "circle":
        return getArc(this.place(node.center), this.evaluate(node.radius), 0, 360);
      case "arc": {
        const center = this.place(node.center);
        const radius = this.evaluate(node.radius);
        // These angles are in degrees, whereas the rotation of a group is in radians.
        return getArc(center, radius, this.evaluate(node.from), this.evaluate(node.to));
      }
      case "arrow": {
        const [from, to] = [this.place(node.from), this.place(node.to)];
        const heads = [...getArrowHead(from, to), ...(node.both ? getArrowHead(to, from) : [])];
        return [{ p1: from, p2: to }, ...heads];
      }
      case "cubic":
        return node.segments.map(({ cp, cp2, from, to }) => ({
          p1: this.place(from),
          cp: this.place(cp),
          cp2: this.place(cp2),
          p2: this.place(to),
        }));
      case "spring": {
        const { from, radius, to, turns } = node;
        // An undefined radius or number of turns lets getSpring use its own defaults, 10 and 8.
        return getSpring(
          this.place(from),
          this.place(to),
          radius === undefined ? undefined : this.evaluate(radius),
          turns === undefined ? undefined : this.evaluate(turns),
        );
      }
      case "sample":
        return geometry.pointsToLines(this.getSamples(node));
    }
  }

  private getSamples({ baseline, from, index, point, samples, to, values }: SampleNode) {
    const [start, end] = [this.evaluate(from), this.evaluate(to)];
    const base = baseline === undefined ? undefined : this.evaluate(baseline);
    const curve: Point[] = [];
    for (let sample = 0; sample < samples; sample++) {
      // Both ends are sampled: from 0 to 10 with 5 samples gives 0, 2.5, 5, 7.5 and 10. It takes
      // at least 2 samples, as a single one would divide by zero.
      this.scope.set(index, start + ((end - start) * sample) / (samples - 1));
      this.define(values);
      curve.push(this.place(point));
    }
    const [first, last] = [curve[0], curve.at(-1)];
    if (base === undefined || !first || !last) return curve;
    // With a baseline the curve becomes a closed outline: from its last point straight to the
    // baseline, along it to below or above the first point, and back to that point.
    return [...curve, { x: last.x, y: base }, { x: first.x, y: base }, first];
  }

  // Labels

  private getLabel(node: LabelNode, frame: Frame): RawFigureLabel {
    const { anchor = "middle", inside = false, instance, key, prefix, suffix } = node;
    const mode = this.modes.get(key) ?? "math";
    return {
      key,
      text: this.context.label(key),
      mode,
      anchor,
      fontSize: mode === "text" ? this.context.textFontSize : this.context.fontSize,
      ...this.getPlace(node, frame),
      inside,
      ...(prefix !== undefined && { prefix }),
      ...(suffix !== undefined && { suffix: this.evaluate(suffix) }),
      ...(instance !== undefined && { instance: this.evaluate(instance) }),
    };
  }

  private getAnnotation(node: TextNode, frame: Frame, generatedId: string): RawFigureLabel {
    const { anchor = "middle", append = "", fontScale = 1, value } = node;
    return {
      generatedId,
      text: formatNumber(this.evaluate(value)) + append,
      mode: "math",
      anchor,
      fontSize: this.context.fontSize * fontScale,
      ...this.getPlace(node, frame),
      inside: false,
    };
  }

  private getMathRow(node: MathRowNode, frame: Frame, generatedId: string): RawFigureLabel {
    const mathParts = node.parts.flatMap((part, index) =>
      this.isShown(part) ? [this.getMathPart(part, String(index))] : [],
    );
    return {
      generatedId,
      text: mathParts.map(getPartText).join(""),
      mode: "math",
      anchor: "middle",
      fontSize: this.context.fontSize,
      ...this.getPlace(node, frame),
      inside: false,
      mathParts,
    };
  }

  private getMathPart(part: MathPart, id: string): FigureMathPart {
    switch (part.type) {
      case "value":
        return {
          id,
          type: "value",
          text: formatNumber(this.evaluate(part.value)) + (part.append ?? ""),
        };
      case "literal":
        return { id, type: "literal", text: part.text };
      case "label": {
        const { key } = part;
        // Reached only for parts that are shown, so a label in a hidden part doesn't count as
        // active.
        this.activeLabelKeys.add(key);
        const mode = this.modes.get(key) ?? "math";
        return { id, type: "label", key, text: this.context.label(key), mode };
      }
      case "fraction":
        return {
          id,
          type: "fraction",
          numerator: formatNumber(this.evaluate(part.numerator)),
          denominator: formatNumber(this.evaluate(part.denominator)),
        };
    }
  }

  private getPlace(
    { at, offset }: { readonly at: TemplatePoint; readonly offset?: TemplatePoint },
    frame: Frame,
  ): Pick<RawFigureLabel, "p" | "offset"> {
    // Only the point goes through the frame. The offset is neither turned nor scaled by the group,
    // so a label keeps the same distance and direction from its point.
    return { p: frame(this.place(at)), offset: offset ? this.place(offset) : { x: 0, y: 0 } };
  }
}

/** Scaled and turned about its own origin, which lies at `at` in the outer frame. */
function nestFrame(outer: Frame, at: Point, radians: number, scale: number): Frame {
  // Scales and turns first, then moves to `at`, then applies the outer frame. With `at` (10, 0), a
  // quarter turn and scale 2, the point (1, 0) lands on (10, 2).
  const [cos, sin] = [scale * Math.cos(radians), scale * Math.sin(radians)];
  return ({ x, y }) => outer({ x: at.x + cos * x - sin * y, y: at.y + sin * x + cos * y });
}

/**
 * For example, 0.1 + 0.2 reads "0.3", 12345 has no comma, and negative zero reads "0" without a
 * sign.
 */
const numberFormat = new Intl.NumberFormat("en", {
  useGrouping: false,
  // What lies behind is the noise of binary fractions.
  maximumSignificantDigits: 12,
  signDisplay: "negative",
});

export const formatNumber = (value: number): string => numberFormat.format(value);

/**
 * Gives the plain text of a row, where a fraction of 1 and 2 reads "1/2".
 */
const getPartText = (part: FigureMathPart): string =>
  part.type === "fraction" ? `${part.numerator}/${part.denominator}` : part.text;
