/*
 * Turns the visible items of a 3D plot into requests for the plot worker, builds chart traces from
 * its answer and gives them, joined with the scene layout, to the render function in `children`.
 * The first request goes out on mount; later ones follow only a new `expressions` array, by way of
 * a delayed run that unmounting cancels. Errors go to the owner after the traces are set.
 */
import { Component, type ReactNode } from "react";
import { logService } from "../../model/environment/logService.ts";
import { scheduler } from "../../model/environment/scheduler.ts";
import type { WorkerRpcResult } from "../../model/environment/WorkerRpcClient.ts";
import { batchedUpdates } from "../../ui/dom/batchedUpdates.ts";
import { picturesUnderWay } from "../../ui/dom/picturesUnderWay.ts";
import type { ChartFigure } from "../charts/chartFigure.ts";
import type { ChartTrace, Function3dPlot } from "../charts/types.ts";
import { editorModelToExpression, editorModelToPlainText } from "../editorModelToExpression.ts";
import { PlotWorkerClient } from "../worker/PlotWorkerClient.ts";
import type { Plot3dRequestItem, Plot3dResponse } from "../worker/types.ts";
import { buildSceneLayout } from "./buildSceneLayout.ts";
import { build3dTraces } from "./traces/build3dTraces.ts";
import type { Plot3dExpression, Plot3dItemError } from "./types.ts";

interface Function3dPlotViewProps {
  readonly plotlyData: Function3dPlot;
  readonly onRendered: (errors: readonly Plot3dItemError[]) => void;
  /** Draws the chart; there is no figure before the first answer. */
  readonly children: (figure: ChartFigure | undefined) => ReactNode;
}

interface Function3dPlotViewState {
  /** Of the last answer. */
  readonly traces?: readonly ChartTrace[];
}

/**
 * Has the items of a 3D plot sampled and makes a figure of the answer. Axes and camera are the
 * figure's own, so a change of them asks for no samples.
 */
export class Function3dPlotView extends Component<
  Function3dPlotViewProps,
  Function3dPlotViewState
> {
  override state: Function3dPlotViewState = {};
  private readonly plotRun = new PlotWorkerClient();
  private readonly delayRun = scheduler.createLaterRunObject("latest", 1);
  private figure: ChartFigure | undefined;
  private isMounted = false;

  override componentDidMount(): void {
    this.isMounted = true;
    this.requestPlot();
  }

  /**
   * Compared by identity, so items must be edited by replacing the array; a change in place would
   * go unnoticed.
   */
  override componentDidUpdate(previous: Function3dPlotViewProps): void {
    const { expressions } = this.props.plotlyData;
    if (previous.plotlyData.expressions !== expressions) this.delayRun.later(this.requestPlot);
  }

  override componentWillUnmount(): void {
    this.isMounted = false;
    this.delayRun.cancel();
  }

  /**
   * The catch comes before the tracking, so a failed request is logged and doesn't reach the
   * tracker as a rejection. The promise settles only after the answer has been handled, because
   * that is the last step of `sample`.
   */
  private readonly requestPlot = (): void =>
    picturesUnderWay.track(this.sample().catch((error) => logService.warn(error)));

  private async sample(): Promise<void> {
    const items = this.props.plotlyData.expressions.filter(({ hidden }) => !hidden).map(toRequest);
    this.handlePlotFinish(await this.plotRun.plot3d(items));
  }

  private handlePlotFinish({ data, status }: WorkerRpcResult<Plot3dResponse>): void {
    // An answer can arrive after unmounting; it must then touch neither the state nor the owner.
    if (status === "running" || !this.isMounted) return;
    const errors = data.expressions.flatMap((result) =>
      result.type === "error"
        ? [{ modelId: result.expression.model.id, message: result.message }]
        : [],
    );
    // At once, so that whoever waits for the charts also waits for this one's picture.
    batchedUpdates.in(() => this.setState({ traces: build3dTraces(data.expressions) }));
    // Called with an empty list too, so that the owner can drop the errors of the previous answer.
    this.props.onRendered(errors);
  }

  /** The same one as long as nothing in it has changed. */
  private getFigure(): ChartFigure | undefined {
    const { traces } = this.state;
    if (!traces) return undefined;
    const layout = buildSceneLayout(this.props.plotlyData);
    // The order of the two tests matters: `traces` is set here, so if the first test is false,
    // `this.figure` exists and the second can read its layout without `?.`.
    if (traces !== this.figure?.traces || layout !== this.figure.layout) {
      this.figure = { traces, layout };
    }
    return this.figure;
  }

  override render(): ReactNode {
    return this.props.children(this.getFigure());
  }
}

/**
 * Points and vectors are sent as plain text, the other kinds as expressions, with three strings
 * for those that have three formulas. The item itself travels along, so that `handlePlotFinish`
 * can trace an error back to its model id.
 */
function toRequest(expression: Plot3dExpression): Plot3dRequestItem {
  const { model, type } = expression;
  switch (type) {
    case "point-list":
    case "vector":
      return { expression, expStr: editorModelToPlainText(model) };
    case "parametric":
    case "parametric-curve":
      return {
        expression,
        expStr: editorModelToExpression(model),
        expStr2: editorModelToExpression(expression.ymodel),
        expStr3: editorModelToExpression(expression.zmodel),
      };
    case "vector-field":
      return {
        expression,
        expStr: editorModelToExpression(model),
        expStr2: editorModelToExpression(expression.jmodel),
        expStr3: editorModelToExpression(expression.kmodel),
      };
    default:
      return { expression, expStr: editorModelToExpression(model) };
  }
}
