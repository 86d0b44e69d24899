/*
 * Turns plot expressions into formulas, has a worker sample them and draws the answer as SVG.
 * Mounting sends the first request; later ones follow a change of expressions, variables or
 * settings, after a short delay. The answer is kept in the state, which causes the next drawing,
 * while the settings for drawing come from the current props. Errors of single expressions go to
 * the parent through a callback.
 */
import { Component, type ReactNode } from "react";
import { logService } from "../model/environment/logService.ts";
import { scheduler } from "../model/environment/scheduler.ts";
import type { WorkerRpcResult } from "../model/environment/WorkerRpcClient.ts";
import { batchedUpdates } from "../ui/dom/batchedUpdates.ts";
import { picturesUnderWay } from "../ui/dom/picturesUnderWay.ts";
import {
  editorModelToExpression,
  editorModelToPlainText,
  toPlainLetters,
} from "./editorModelToExpression.ts";
import { renderRegions } from "./regionRenderers.tsx";
import type { PlotError, PlotExpression, PlotVariable } from "./types.ts";
import { PlotWorkerClient } from "./worker/PlotWorkerClient.ts";
import type {
  MathPlotSettings,
  Plot2dResponse,
  PlotRequestItem,
  PlotScope,
} from "./worker/types.ts";

interface FunctionPlotRequesterProps {
  readonly settings: MathPlotSettings;
  readonly expressions: readonly PlotExpression[];
  readonly variables: readonly PlotVariable[];
  readonly onRendered?: ((errors: readonly PlotError[]) => void) | undefined;
  readonly styleId: string;
  readonly inSettingArea?: boolean | undefined;
}

interface FunctionPlotRequesterState {
  /** The last answer. */
  readonly plotResult: Plot2dResponse;
}

/**
 * Has the expressions sampled and draws the newest answer. Until the next one comes, the old curves
 * are drawn with the new settings: they move at once while the plot is dragged.
 */
export class FunctionPlotRequester extends Component<
  FunctionPlotRequesterProps,
  FunctionPlotRequesterState
> {
  override state: FunctionPlotRequesterState = {
    plotResult: { responseType: "plot", expressions: [] },
  };
  private readonly plotRun = new PlotWorkerClient();
  private readonly delayRun = scheduler.createLaterRunObject("latest", 10);
  /**
   * Set on mounting and cleared on unmounting, because an answer can arrive after the component
   * has gone.
   */
  private isMounted = false;

  override componentDidMount() {
    this.isMounted = true;
    this.requestPlot();
  }

  override shouldComponentUpdate(
    props: FunctionPlotRequesterProps,
    state: FunctionPlotRequesterState,
  ): boolean {
    // A new `styleId`, `inSettingArea` or `onRendered` alone draws nothing anew.
    return state.plotResult !== this.state.plotResult || hasOtherContent(props, this.props);
  }

  override componentDidUpdate(previous: FunctionPlotRequesterProps) {
    // An answer updates the component too, through its state. Without this comparison each answer
    // would ask for the next one, without end.
    if (hasOtherContent(previous, this.props)) this.delayRun.later(this.requestPlot);
  }

  override componentWillUnmount() {
    this.isMounted = false;
    this.delayRun.cancel();
  }

  /**
   * Reads the props when it runs, so a delayed call sends the newest ones. It is a field with an
   * arrow function so that it can be handed over without losing `this`.
   */
  private readonly requestPlot = () => {
    const { expressions, settings } = this.props;
    const variables = buildVariableScope(this.props.variables);
    // Hidden expressions are not sampled. If all are hidden, the request still goes out with an
    // empty list.
    const items = expressions
      .filter(({ hidden }) => !hidden)
      .map((expression) => ({ ...getFormulas(expression), expression, settings, variables }));
    // The tracked promise covers the handling of the answer as well as the sampling. The catch
    // stands last, so it also logs what the handler throws, and the old curves stay after a failed
    // request.
    picturesUnderWay.track(
      this.plotRun
        .plot(items)
        .then(this.handlePlotFinish)
        .catch((error) => logService.warn(error)),
    );
  };

  private readonly handlePlotFinish = ({ data, status }: WorkerRpcResult<Plot2dResponse>) => {
    if (status === "running" || !this.isMounted) return;
    // One faulty expression doesn't spoil the others: its message is collected here, and `render`
    // skips it.
    const errors = data.expressions.flatMap((result) =>
      result.type === "error"
        ? [{ modelId: result.expression.model.id, message: result.message }]
        : [],
    );
    // At once, so that whoever waits for the pictures of a page finds the curves in it.
    batchedUpdates.in(() => this.setState({ plotResult: data }));
    // Called for an answer without errors too, with an empty list, so the parent can drop earlier
    // messages.
    this.props.onRendered?.(errors);
  };

  override render(): ReactNode {
    const { inSettingArea, settings, styleId } = this.props;
    const { p1, viewHeight, viewWidth } = settings.view;
    // One pixel inside the view on each side: a view of 200 by 100 at (10, 20) gives 198 by 98 at
    // (11, 21). The same numbers serve as the `viewBox`, so coordinates inside need no conversion.
    const box = { x: p1.x + 1, y: p1.y + 1, width: viewWidth - 2, height: viewHeight - 2 };
    // A drawing of its own cuts off what is outside. A clip path would be found by its id, and in the
    // copy that is printed the browser finds the one of the hidden original.
    return (
      <g className="test-plot-expression">
        <svg {...box} viewBox={`${box.x} ${box.y} ${box.width} ${box.height}`} aria-hidden="true">
          <g strokeLinejoin="round">
            {this.state.plotResult.expressions.map(
              (result) =>
                result.type === "ok" &&
                renderRegions({
                  plotExpressionResponse: result,
                  containerSettings: settings,
                  styleId,
                  inSettingArea,
                }),
            )}
          </g>
        </svg>
      </g>
    );
  }
}

/**
 * Compares by identity: a parent that builds an equal array or record anew on each drawing causes
 * a new request each time.
 */
const hasOtherContent = (a: FunctionPlotRequesterProps, b: FunctionPlotRequesterProps): boolean =>
  a.expressions !== b.expressions || a.variables !== b.variables || a.settings !== b.settings;

/**
 * Point lists and vectors are sent as plain text, the other types as expressions. Three types need
 * a second formula from a model of their own.
 */
function getFormulas(expression: PlotExpression): Pick<PlotRequestItem, "expStr" | "expStr2"> {
  const { model, type } = expression;
  switch (type) {
    case "point-list":
    case "vector":
      return { expStr: editorModelToPlainText(model) };
    case "bounded-inequality":
      return withSecond(expression.upperModel);
    case "vector-field":
      return withSecond(expression.jmodel);
    case "poincare-disc":
      return withSecond(expression.qmodel);
    default:
      return { expStr: editorModelToExpression(model) };
  }

  function withSecond(second: typeof model) {
    return { expStr: editorModelToExpression(model), expStr2: editorModelToExpression(second) };
  }
}

/** Of two variables with one name the last one counts. */
const buildVariableScope = (variables: readonly PlotVariable[]): PlotScope =>
  Object.fromEntries(
    variables
      .filter(({ name, type }) => type === "value" && name)
      .map(({ name, value }) => [toPlainLetters(name), value]),
  );
