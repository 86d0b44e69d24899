import type { Box } from "../model/records/types.ts";
import { axisTickGeometry } from "./axisTickGeometry.ts";
import type { PlotAxisType } from "./types.ts";
import type { MathPlotSettings } from "./worker/types.ts";

/** The scientific styles have their ticks and numbers outside the frame, which is drawn one pixel
 * inside the plot's box. */
const labelRoom = { left: 14, right: 8, top: 3, bottom: 14 };
const noRoom: typeof labelRoom = { left: 0, right: 0, top: 0, bottom: 0 };

type Inputs = Parameters<PlotSettingsBuilder["build"]>;

/**
 * Works out where a plot stands and what it shows. One for each view: while nothing changes it gives
 * the same record again, so that a view that is merely drawn anew asks for no new samples.
 */
export class PlotSettingsBuilder {
  private last: { readonly inputs: Inputs; readonly settings: MathPlotSettings } | undefined;

  build(
    shapeView: Box,
    axisType: PlotAxisType,
    xScale: number,
    yScale: number,
    deltaX: number,
    deltaY: number,
  ): MathPlotSettings {
    const inputs: Inputs = [shapeView, axisType, xScale, yScale, deltaX, deltaY];
    if (!this.last || !areSameInputs(this.last.inputs, inputs)) {
      this.last = { inputs, settings: createSettings(...inputs) };
    }
    return this.last.settings;
  }
}

const areSameInputs = ([boxA, ...a]: Inputs, [boxB, ...b]: Inputs) =>
  boxA.p1.x === boxB.p1.x &&
  boxA.p1.y === boxB.p1.y &&
  boxA.p2.x === boxB.p2.x &&
  boxA.p2.y === boxB.p2.y &&
  a.every((value, index) => value === b[index]);

function createSettings(
  ...[shapeView, axisType, xScale, yScale, deltaX, deltaY]: Inputs
): MathPlotSettings {
  const room = axisType === "school" ? noRoom : labelRoom;
  const p1 = { x: shapeView.p1.x + room.left, y: shapeView.p1.y + room.top };
  const p2 = { x: shapeView.p2.x - room.right, y: shapeView.p2.y - room.bottom };
  const viewWidth = p2.x - p1.x;
  const viewHeight = p2.y - p1.y;
  const centerDelta = { x: deltaX, y: deltaY };
  return {
    view: { p1, p2, viewWidth, viewHeight, centerDelta },
    shapeView,
    domainToViewScale: { x: xScale, y: yScale },
    domain: {
      xDomain: axisTickGeometry.getXMinMax(centerDelta, xScale, viewWidth),
      yDomain: axisTickGeometry.getYMinMax(centerDelta, yScale, viewHeight),
    },
  };
}
