/*
 * Turns each requested expression into regions, which are lists of points, or into an error
 * message. The type of the expression decides the way: formulas become evaluators, and a tracer
 * calls these for the places it chooses, while point lists are parsed directly. Items are worked
 * through one after the other, because they share one sampling budget that is started again for
 * each. Whatever is thrown on the way down ends in runWithRequest.
 */
import type { Point } from "../../renderer/model/records/types.ts";
import type {
  BoundedExpression,
  CurveExpression,
  ParametricExpression,
  PlotRange,
  VectorFieldExpression,
} from "../../renderer/plot/types.ts";
import type {
  MathPlotSettings,
  Plot2dResponse,
  PlotDomain,
  PlotRegion,
  PlotRequestItem,
  PlotResult,
} from "../../renderer/plot/worker/types.ts";
import { traceBand } from "./bandTracer.ts";
import { CurveTracer, type CurveWindow, curveWindow } from "./CurveTracer.ts";
import { explainFailure } from "./explainFailure.ts";
import { PlotExpressionEvaluator } from "./formula/PlotExpressionEvaluator.ts";
import { samplingBudget } from "./formula/samplingBudget.ts";
import { ImplicitCurveTracer } from "./ImplicitCurveTracer.ts";
import { numberListParser } from "./numberListParser.ts";
import { PoincareDiscProcessor } from "./PoincareDiscProcessor.ts";
import { spacedValues } from "./spacedValues.ts";

/** Of a plot that anybody means to look at, an item takes a few milliseconds. */
const millisecondsPerItem = 3000;
const samplesPerPixel = 2;
/**
 * For each axis. A view 400 pixels wide gets 300 cells, and a full grid has 301 × 301 = 90,601
 * corners to compute.
 */
const maxImplicitCells = 300;
/**
 * For each axis as well, so a field has at most 40,000 vectors.
 */
const maxVectors = 200;

/** Samples the expressions of a plot in the plane. One that fails leaves the others as they are. */
export const Plot2dProcessor = {
  handleMessageData: (items: readonly PlotRequestItem[]): Plot2dResponse => ({
    responseType: "plot",
    expressions: items.map(Plot2dProcessor.runWithRequest),
  }),

  runWithRequest(item: PlotRequestItem): PlotResult {
    // Started for each item, so that a slow one doesn't use up the time of those after it.
    samplingBudget.start(millisecondsPerItem);
    try {
      // The item is spread first, so that type and regions can't be overwritten by fields it
      // brings along, such as those of an earlier result.
      return { ...item, type: "ok", regions: sample(item) };
    } catch (error) {
      return { ...item, type: "error", message: explainFailure(error) };
    }
  },
};

function sample(item: PlotRequestItem): readonly PlotRegion[] {
  const { expression, expStr, expStr2 = "", variables } = item;
  switch (expression.type) {
    case undefined:
      return runRegularExpression(item, expression);
    case "bounded-inequality":
      return runBoundedInequality(item, expression);
    case "parametric":
      return runParametric(item, expression);
    case "implicit":
      return runImplicit(item);
    case "point-list":
    case "vector":
      // Both types are one list of points and give a single region.
      return [numberListParser.numbersToPoints(numberListParser.runPoints(expStr, variables))];
    case "vector-field":
      return runVectorField(item, expression);
    case "poincare-disc":
      return PoincareDiscProcessor.runSingle(expStr, expStr2, variables, expression);
    // An unknown type draws nothing and is no error.
    default:
      return [];
  }
}

// Curves

function runRegularExpression(
  { expStr, settings, variables }: PlotRequestItem,
  expression: CurveExpression,
): readonly PlotRegion[] {
  const { window, count, interval, variable } = getFreeAxis(settings, expression);
  const formula = new PlotExpressionEvaluator(variable, expStr, variables);
  // The free variable is always in x, also when it is y: for the formula y^2, y = 3 gives the
  // point (3, 9). That is why the window has its axes exchanged then. The branch belongs to the
  // latest value, so it has to be read after evaluate.
  const curve = (t: number) => ({ x: t, y: formula.evaluate(t), branch: formula.branch });
  return new CurveTracer(curve, window).trace(interval, count);
}

function runBoundedInequality(
  { expStr, expStr2 = "", settings, variables }: PlotRequestItem,
  expression: BoundedExpression,
): readonly PlotRegion[] {
  const { count, interval, variable } = getFreeAxis(settings, expression);
  const lower = new PlotExpressionEvaluator(variable, expStr, variables);
  const upper = new PlotExpressionEvaluator(variable, expStr2, variables);
  // Both formulas are computed for the same t, so each sample can be compared directly.
  return traceBand(
    (t) => ({ t, lower: lower.evaluate(t), upper: upper.evaluate(t) }),
    interval,
    count,
  );
}

interface FreeAxis {
  readonly variable: "x" | "y";
  /** With the two axes exchanged where y is the free one. */
  readonly window: CurveWindow;
  readonly interval: PlotDomain;
  readonly count: number;
}

function getFreeAxis(
  settings: MathPlotSettings,
  { switchXToY, range }: CurveExpression | BoundedExpression,
): FreeAxis {
  const window = curveWindow.of(settings);
  const { viewWidth, viewHeight } = settings.view;
  // The number of samples follows the side of the view along which the free variable runs.
  return switchXToY
    ? {
        variable: "y",
        window: curveWindow.exchange(window),
        interval: resolveLowHigh(range, window.y),
        count: viewHeight * samplesPerPixel,
      }
    : {
        variable: "x",
        window,
        interval: resolveLowHigh(range, window.x),
        count: viewWidth * samplesPerPixel,
      };
}

/** The part of the range that is seen. A range that ends before it begins is its end alone. */
function resolveLowHigh(range: PlotRange | undefined, visible: PlotDomain): PlotDomain {
  // A bound of 0 counts as given, since only a missing one is replaced.
  const to = Math.min(range?.hi ?? visible.to, visible.to);
  const from = Math.max(range?.lo ?? visible.from, visible.from);
  // In a view from -5 to 5, a range from 10 to 20 has to = 5 and from = 10. The smaller of the two
  // makes it 5 to 5, which the tracer samples once.
  return { from: Math.min(from, to), to };
}

function runParametric(
  { expStr, settings, variables }: PlotRequestItem,
  { t1 = -1, t2 = 1 }: ParametricExpression,
): readonly PlotRegion[] {
  const [x, y] = splitInto2(expStr).map(
    (text) => new PlotExpressionEvaluator("t", text, variables),
  );
  // Reached when splitInto2 returns an empty list. The message ends up in the item's result.
  if (!x || !y) throw new Error("missing ,");
  // Both branches go into one number, so that a change in either formula ends the piece: 1 and 2
  // give 33, 2 and 1 give 63. Pairs stay distinct while y's branch is from 0 to 30.
  const curve = (t: number) => ({
    x: x.evaluate(t),
    y: y.evaluate(t),
    branch: x.branch * 31 + y.branch,
  });
  // The interval of t isn't cut to the view, and its length doesn't change the number of samples.
  const count = settings.view.viewWidth * samplesPerPixel;
  return new CurveTracer(curve, curveWindow.of(settings)).trace({ from: t1, to: t2 }, count);
}

/** At the first comma that stands in no parentheses, since functions have commas, too. */
function splitInto2(text: string): readonly string[] {
  let depth = 0;
  for (let index = 0; index < text.length; index++) {
    const sign = text[index];
    // In "atan2(sin(t), 2), max(cos(t), 0)" the first comma is met at depth 1 and passed over; the
    // one after the closing parenthesis is at depth 0.
    if (sign === "(") depth++;
    else if (sign === ")") depth--;
    else if (sign === "," && depth === 0) {
      const parts = [text.slice(0, index), text.slice(index + 1)];
      // A blank half counts as missing, so "sin(t)," gives an empty list. Further commas stay in
      // the second part.
      return parts.every((part) => part.trim() !== "") ? parts : [];
    }
  }
  return [];
}

function runImplicit({ expStr, settings, variables }: PlotRequestItem): readonly PlotRegion[] {
  const formula = new PlotExpressionEvaluator("xy", expStr, variables);
  const { domain, view } = settings;
  // Rounded up, so that a view of 250.5 pixels gets 251 whole cells.
  const countCells = (pixels: number) => Math.min(Math.ceil(pixels), maxImplicitCells);
  return new ImplicitCurveTracer(
    (x, y) => formula.evaluate(x, y),
    domain.xDomain,
    domain.yDomain,
    countCells(view.viewWidth),
    countCells(view.viewHeight),
  ).trace();
}

// Vector fields

function runVectorField(
  { expStr, expStr2 = "", settings, variables }: PlotRequestItem,
  { scale = 1, xstep, ystep, xrange, yrange }: VectorFieldExpression,
): readonly PlotRegion[] {
  const p = new PlotExpressionEvaluator("xy", expStr, variables);
  const q = new PlotExpressionEvaluator("xy", expStr2, variables);
  const { xDomain, yDomain } = settings.domain;
  const places: Point[] = [];
  const vectors: Point[] = [];
  for (const x of getPositions(xrange, xDomain, xstep)) {
    for (const y of getPositions(yrange, yDomain, ystep)) {
      places.push({ x, y });
      // A place without a value gets a zero vector instead of being left out, because places and
      // vectors belong together by their index.
      vectors.push({ x: (p.evaluate(x, y) || 0) * scale, y: (q.evaluate(x, y) || 0) * scale });
    }
  }
  return [places, vectors];
}

/**
 * The default of 20 stands in only for a missing count; 0 becomes 1. Unlike the range of a curve,
 * this one isn't cut to what is visible.
 */
const getPositions = (range: PlotRange | undefined, visible: PlotDomain, count = 20) =>
  spacedValues(
    range?.lo ?? visible.from,
    range?.hi ?? visible.to,
    Math.min(Math.max(count, 1), maxVectors),
  );
