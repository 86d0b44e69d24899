/*
 * Turns a kind of expression and a running index into a ready example with formula, style and
 * colour. The index picks a colour from a fixed cycle, which then styles a plain line or a
 * translucent area, and the formula text becomes an editor model. For a list that already has
 * expressions, findFreeIndex gives the index to pass to create, so that the new colour differs
 * from those in use as long as the cycle has one left.
 */
import { LatexParser } from "../conversion/reading/LatexParser.ts";
import { modelFactory } from "../model/records/modelFactory.ts";
import type { ColorValue, EditorModel } from "../model/records/types.ts";
import { colorUtils } from "../model/styles/colorUtils.ts";
import type { PlotExpression, PlotExpressionKind } from "./types.ts";

type Color = ReturnType<typeof colorUtils.setAlpha>;

/**
 * There are 22 colours and the index wraps around, so index 22 gives the colour of index 0 again.
 */
const colorCycle = [
  ..."#4480c2 #3cb44b #f58231 #9d28c0 #d64366 #f032e6 #46f0f0 #bcf60c #fabebe".split(" "),
  ..."#008080 #e6beff #9a6324 #fffac8 #800000 #aaffc3 #808000 #ffd8b1 #000075".split(" "),
  ..."#808080 #ffe119 #4363d8 #000000".split(" "),
];

/** Makes the expressions that the plot settings offer to add. */
export const plotExpressionFactory = {
  latexParser: new LatexParser(),

  create(kind: PlotExpressionKind, index: number): PlotExpression {
    const { wrapMathModel } = plotExpressionFactory;
    const strokeColor = plotExpressionFactory.pickColor(index);
    const line = { thickness: 2, strokeColor };
    const area = {
      thickness: 2,
      strokeColor: colorUtils.setAlpha(strokeColor, 0.8),
      fillColor: colorUtils.setAlpha(strokeColor, 0.15),
    };
    // There is no default, so the compiler reports a kind that is added without a case here.
    switch (kind) {
      // This kind and the next two carry no type; comparison and switchXToY tell them apart.
      case "regular":
        return { model: wrapMathModel("2x"), style: area };
      case "inequality":
        return { model: wrapMathModel("2x"), comparison: ">", style: area };
      case "xtermy":
        return { model: wrapMathModel("2y"), switchXToY: true, style: area };
      case "bounded-inequality":
        return {
          type: kind,
          model: wrapMathModel("x^2", true),
          upperModel: wrapMathModel("x+2"),
          style: area,
        };
      case "parametric":
        return { type: kind, model: wrapMathModel("5sin(2t),5cos(2t)"), style: line };
      case "implicit":
        return { type: kind, model: wrapMathModel("x+cos(2y)"), style: line };
      case "point-list":
        return {
          type: kind,
          model: wrapMathModel("3,5 -6,8"),
          style: { ...area, thickness: 3, pSize: 8 },
        };
      case "vector":
        return { type: kind, model: wrapMathModel("(1,1) (6,9)"), head: "f>", style: line };
      case "vector-field":
        return {
          type: kind,
          model: wrapMathModel("x+y"),
          jmodel: wrapMathModel("x+y"),
          xstep: 10,
          ystep: 10,
          xrange: { lo: -5, hi: 5 },
          yrange: { lo: -5, hi: 5 },
          scale: 0.05,
          style: line,
        };
      case "poincare-disc":
        return {
          type: kind,
          model: wrapMathModel("y"),
          qmodel: wrapMathModel("-x-x^3", true),
          stepSize: 0.01,
          maxSteps: 2000,
          showEquilibria: true,
          arrowStyle: "mid",
          trajectories: [],
          style: line,
        };
    }
  },

  /** For another expression: the next colour in turn that none of them has. */
  findFreeIndex(expressions: readonly PlotExpression[]): number {
    // Compares the #rrggbb part alone, because area strokes carry an opacity of 0.8. A missing
    // colour stays undefined and blocks none of the cycle.
    const toText = (color: ColorValue | undefined) =>
      color && colorUtils.colorToHex(color, colorUtils.blackArr).slice(0, 7);
    const used = new Set(expressions.map(({ style }) => toText(style?.strokeColor)));
    // Starts at the colour that the length of the list points to and tries each of the 22 at most
    // once. With two expressions in colours 0 and 2, step 0 meets colour 2, which is taken, and
    // step 1 leads to index 3.
    const next = colorCycle.findIndex(
      (_, step) => !used.has(toText(plotExpressionFactory.pickColor(expressions.length + step))),
    );
    // With no colour free the search gives -1, which becomes 0 here, so the colours simply repeat
    // in turn.
    return expressions.length + Math.max(next, 0);
  },

  /** The colours come in turn, so that neighbours differ. */
  pickColor: (index: number): Color =>
    colorUtils.colorToArr(colorCycle[index % colorCycle.length] as string, colorUtils.blackArr),

  /** As one block of text, or read as mathematics, so that powers stand high. */
  wrapMathModel(text: string, isParsed = false): EditorModel {
    // An empty list, whether parsing was not asked for or found nothing, makes the plain text the
    // content.
    const lines = isParsed ? plotExpressionFactory.latexParser.parse(text, "MathExpression") : [];
    return modelFactory.createEditorWith(lines.length > 0 ? lines : text);
  },
};
