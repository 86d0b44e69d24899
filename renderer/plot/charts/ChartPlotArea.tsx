import type { ChartEngine, PlotElement } from "plotly.js/lib/core";
import { Component, createRef, type ReactNode } from "react";
import { logService } from "../../model/environment/logService.ts";
import "./charts.css";
import { chartFigure } from "./chartFigure.ts";
import { loadChartEngine } from "./loadChartEngine.ts";
import type { ChartLayout, ChartTrace } from "./types.ts";

interface ChartPlotAreaProps {
  readonly traces: readonly ChartTrace[];
  readonly layout: ChartLayout;
  readonly isDark?: boolean | undefined;
  /** The texts of the chart can be changed in it, and its legend moved. */
  readonly isEditable?: boolean | undefined;
  /** What the user changed in the chart, by paths such as "scene.camera". */
  readonly onRelayout?: ((changes: ChartChanges) => void) | undefined;
  readonly onRestyle?:
    | ((changes: ChartChanges, traceIndexes: readonly number[]) => void)
    | undefined;
  readonly onDrawn?: ((element: PlotElement) => void) | undefined;
}

export type ChartChanges = { readonly [path: string]: unknown };

/** A live chart that fills its container and can be turned, zoomed and read with the pointer. */
export class ChartPlotArea extends Component<ChartPlotAreaProps> {
  private readonly root = createRef<HTMLDivElement>();
  private readonly observer = new ResizeObserver(() => this.refresh());
  private isDrawing = false;
  private isStale = false;
  private isMounted = false;
  private hasListeners = false;

  override componentDidMount(): void {
    this.isMounted = true;
    // It reports the first size at once.
    if (this.root.current) this.observer.observe(this.root.current);
  }

  override componentDidUpdate(previous: ChartPlotAreaProps): void {
    const isSame = (["traces", "layout", "isDark"] as const).every(
      (name) => previous[name] === this.props[name],
    );
    if (!isSame) this.refresh();
  }

  override componentWillUnmount(): void {
    const root = this.root.current;
    this.isMounted = false;
    this.observer.disconnect();
    if (root && this.hasListeners && !this.isDrawing) {
      loadChartEngine().then((engine) => dispose(engine, root));
    }
  }

  private refresh(): void {
    this.isStale = true;
    if (this.isDrawing) return;
    this.isDrawing = true;
    this.draw()
      .catch((error) => logService.warn(error))
      .finally(() => {
        this.isDrawing = false;
      });
  }

  private async draw(): Promise<void> {
    const engine = await loadChartEngine();
    const root = this.root.current;
    while (root && this.isStale && this.isMounted) {
      this.isStale = false;
      const { clientHeight: height, clientWidth: width } = root;
      if (width === 0 || height === 0) return;
      const { isDark = false, isEditable = false, layout, traces } = this.props;
      const figure = chartFigure.forEngine({ traces, layout }, isDark);
      try {
        const element = await engine.react(root, {
          data: figure.data,
          layout: { ...keepRanges(figure.layout, root), width, height },
          config: { displayModeBar: false, editable: isEditable },
        });
        this.listen(element);
        this.props.onDrawn?.(element);
      } catch (error) {
        // The next change may be one that can be drawn.
        logService.warn(error);
      }
    }
    if (root && !this.isMounted) dispose(engine, root);
  }

  private listen(element: PlotElement): void {
    if (this.hasListeners) return;
    this.hasListeners = true;
    element.on("plotly_relayout", (changes: ChartChanges) => this.props.onRelayout?.(changes));
    element.on("plotly_restyle", ([changes, indexes]: [ChartChanges, readonly number[]]) =>
      this.props.onRestyle?.(changes, indexes),
    );
  }

  override render(): ReactNode {
    return <div ref={this.root} className="chart-plot-area" />;
  }
}

/**
 * The engine looks for the range of an automatic axis only when the data change. It writes it into the
 * layout and after any other change, such as of a colour, wants it from there.
 */
function keepRanges(layout: ChartLayout, drawn: Partial<PlotElement>): ChartLayout {
  const axes = Object.entries(drawn._fullLayout ?? {}).flatMap(([name, axis]) => {
    if (!/^[xy]axis\d*$/.test(name)) return [];
    const { autorange, range } = axis as ChartAxis;
    const own = (layout[name] ?? {}) as ChartAxis;
    const isAutomatic = own.autorange ?? own.range === undefined;
    const isKept = isAutomatic !== false && isAutomatic === autorange;
    return isKept ? [[name, { ...own, autorange, range }]] : [];
  });
  return { ...layout, ...Object.fromEntries(axes) };
}

interface ChartAxis {
  readonly autorange?: boolean | string;
  readonly range?: readonly unknown[];
}

/** A page has only a few drawing surfaces for scenes. One that nobody gives back takes that of another
 * chart away. */
function dispose(engine: ChartEngine, root: HTMLElement): void {
  const canvases = [...root.querySelectorAll("canvas")];
  engine.purge(root);
  for (const canvas of canvases) {
    canvas.getContext("webgl")?.getExtension("WEBGL_lose_context")?.loseContext();
  }
}
