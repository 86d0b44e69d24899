/*
 * Reserves a rectangle in the diagram for a chart and tells a separate layer what to draw there. A
 * new shape gets its box and its chart content together, and from then on the view reports the
 * whole shape after mounting and after each update, and its id when it unmounts. The SVG itself
 * holds only a hit outline and a transparent area. While graphing is disabled no notices go out,
 * and a message at the centre takes the chart's place.
 */
import { Component, type ReactNode } from "react";
import { svgPathData } from "../diagram/paths/svgPathData.ts";
import { shapePlacement } from "../diagram/shapePlacement.ts";
import type { CompositeShapeEntity, ShapeCreationInfo, ShapeViewProps } from "../diagram/types.ts";
import { appEnvironment } from "../model/environment/appEnvironment.ts";
import { geometry } from "../model/geometry/geometry.ts";
import { chartIcons } from "./chartIcons.ts";
import { GraphingDisabled } from "./plotShape.tsx";
import { getSides, RectShapeManagement } from "./RectShapeManagement.ts";
import { HitOutline, ShapeGroup } from "./ShapeView.tsx";
import type { ChartContent, ChartNotice } from "./shapeContents.ts";
import { drawIcon } from "./shapeIcon.tsx";

/** The place of a chart, which a layer over the diagram draws. */
export class ChartManagement extends RectShapeManagement {
  private readonly content: ChartContent;

  constructor(content: ChartContent) {
    super();
    this.content = content;
  }

  getType(): string {
    return "plotly";
  }

  getComponent() {
    return ChartView;
  }

  /**
   * The kind is a key of chartIcons, the same word that createShape takes as custom data.
   */
  override getIcon(kind = "scatter") {
    return drawIcon(`plotly-${kind}`, <path d={chartIcons[kind]} />);
  }

  override styleSupports(): readonly string[] {
    return ["rotation", "skewX"];
  }

  /** In the corner of what is seen of the diagram. The custom data tell which kind of chart. */
  override createShape(info: ShapeCreationInfo): CompositeShapeEntity {
    const { left, right, top } = shapePlacement.extractBoundary(info);
    // The visible width less 10 on both sides, held between 100 and 340: 300 visible gives 280,
    // 1000 gives 340, and 90 gives 100, which then reaches past the edge.
    const width = Math.max(100, Math.min(340, right - left - 20));
    const kind = typeof info.customData === "string" ? info.customData : "scatter";
    // The box made by the base class is replaced, while its other fields stay. The height is 240
    // whatever the room.
    return Object.assign(super.createShape(info), {
      data: { p1: { x: left + 10, y: top + 10 }, p2: { x: left + 10 + width, y: top + 250 } },
      plotlyData: this.content.create(kind),
    });
  }
}

interface ChartLayer {
  notifyPlotly(notice: ChartNotice): void;
}

/** Keeps the layer's charts in step with the shapes. */
class ChartView extends Component<ShapeViewProps> {
  override componentDidMount(): void {
    this.notify({ type: "change", plotly: this.props.shape });
  }

  /**
   * Runs after every update, whatever caused it, so the layer must accept repeated changes for a
   * shape it already has.
   */
  override componentDidUpdate(): void {
    this.notify({ type: "change", plotly: this.props.shape });
  }

  override componentWillUnmount(): void {
    this.notify({ type: "remove", id: this.props.shape.id });
  }

  private notify(notice: ChartNotice): void {
    // Being the one way out for all three lifecycle methods, this check covers them together.
    if (appEnvironment.graphingDisabled()) return;
    // Without a handler the notice is dropped silently.
    (this.props.diagramFixedCtxHandler as ChartLayer | undefined)?.notifyPlotly(notice);
  }

  override render(): ReactNode {
    const { shape } = this.props;
    const d = svgPathData.pathsD(getSides(shape.data));
    return (
      <ShapeGroup view={this.props}>
        <HitOutline view={this.props} d={d} />
        <path className="real" d={d} fill="transparent" stroke="none" />
        {appEnvironment.graphingDisabled() && (
          <GraphingDisabled {...geometry.getCenterPoint(shape.data)} />
        )}
      </ShapeGroup>
    );
  }
}
