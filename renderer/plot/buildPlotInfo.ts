import { entitySettings } from "../diagram/entities/entitySettings.ts";
import type { ColorValue } from "../model/records/types.ts";
import { colorUtils } from "../model/styles/colorUtils.ts";
import type { AxisInfo, PlotInfo } from "./plotInfo.ts";
import type {
  PlotAxes,
  PlotAxesSettingValues,
  PlotAxisSettings,
  PlotAxisSettingValues,
} from "./types.ts";

interface Drawing {
  readonly width: number;
  readonly height: number;
  /** Whether the page is dark. */
  readonly isDark: boolean;
}

/** Between two numbers of an axis whose steps are "auto", at least about so many pixels. */
const roomPerStep = { x: 60, y: 40 };

/** The axes of a plot as they are drawn at this size. */
export function buildPlotInfo(axes: PlotAxes | undefined, drawing: Drawing): PlotInfo {
  return {
    axes: {
      axisType: getAxesSetting(axes, "axisType"),
      axisArrangement: getAxesSetting(axes, "axisArrangement"),
    },
    arrowMode: getAxesSetting(axes, "arrowMode"),
    xAxis: buildAxisInfo(axes?.xAxis, drawing.width / roomPerStep.x, drawing.isDark),
    yAxis: buildAxisInfo(axes?.yAxis, drawing.height / roomPerStep.y, drawing.isDark),
  };
}

export const getAxesSetting = <Key extends keyof PlotAxesSettingValues>(
  axes: PlotAxes | undefined,
  key: Key,
) => entitySettings.getPlotSettings(axes, key) as PlotAxesSettingValues[Key];

export const getAxisSetting = <Key extends keyof PlotAxisSettingValues>(
  axis: PlotAxisSettings | undefined,
  key: Key,
) => entitySettings.getPlotSettings(axis, key) as PlotAxisSettingValues[Key];

function buildAxisInfo(
  axis: PlotAxisSettings | undefined,
  autoSteps: number,
  isDark: boolean,
): AxisInfo {
  const get = <Key extends keyof PlotAxisSettingValues>(key: Key) => getAxisSetting(axis, key);
  const majorSteps = get("majorSteps");
  const scale = get("scale");
  const toShown = isDark ? lightenNeutral : (color: ColorValue) => color;
  return {
    // A foreign record may have any; without one the axis would be endless.
    scale: scale > 0 ? scale : getAxisSetting(undefined, "scale"),
    plotAxisShow: get("plotAxisShow"),
    plotAxisNumering: get("plotAxisNumering"),
    plotGridShow: get("plotGridShow"),
    minorStep: get("minorStep"),
    minorTickShow: get("minorTickShow"),
    minorGridShow: get("minorGridShow"),
    unitType: get("unitType"),
    majorTextColor: toShown(get("majorTextColor")),
    majorTextFontSize: get("majorTextFontSize"),
    axisColor: toShown(get("axisColor")),
    axisThickness: get("axisThickness"),
    majorTickThickness: get("majorTickThickness"),
    minorTickThickness: get("minorTickThickness"),
    majorStepsResolved:
      majorSteps === "auto" ? Math.max(1, Math.floor(autoSteps)) : Math.max(1, majorSteps),
  };
}

/** Every new plot has dark grey axes. On a dark page they are as light as they are dark otherwise. */
function lightenNeutral(color: ColorValue): ColorValue {
  const [red, green, blue, alpha = 1] = colorUtils.colorToArr(color, colorUtils.blackArr);
  const isDarkGrey = Math.max(red, green, blue) - Math.min(red, green, blue) < 12 && red < 128;
  return isDarkGrey ? [255 - red, 255 - green, 255 - blue, alpha] : color;
}
