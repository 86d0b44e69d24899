// What the panels offer: an attribute, its label and its control. The engine knows hundreds of
// attributes; here stand those that change how a chart in a document looks.

import type { ChartTrace } from "../../renderer/plot/charts/types.ts";

/**
 * The type tells the variants apart. Only numbers and choices carry settings; the other controls
 * need nothing but their name.
 */
type FieldControl =
  | { readonly type: "text" | "axis-end" | "color" | "check" | "color-scale" }
  | {
      readonly type: "number";
      /**
       * A missing bound leaves that side open, as with the margins, which have a minimum of 0 and
       * no maximum.
       */
      readonly min?: number;
      readonly max?: number;
      readonly step?: number;
    }
  | { readonly type: "choice"; readonly options: readonly FieldOption[] };

interface FieldOption {
  /**
   * Keeps the type that the attribute has in the chart, so a comparison with the current value
   * must not turn it into text: false and "false" are different choices.
   */
  readonly value: string | number | boolean;
  readonly label: string;
}

export interface Field {
  /** Below the record that the panel shows. */
  readonly path: string;
  readonly label: string;
  readonly control: FieldControl;
}

export interface FieldGroup {
  /**
   * Not unique within a list: "Points", "Lines" and "Contours" each occur twice among the trace
   * groups, for different kinds of traces. With traces of both kinds, both groups pass
   * isForTraces, so a title alone can't serve as a key.
   */
  readonly title: string;
  readonly fields: readonly Field[];
  /** Kinds of traces that have these attributes; all when absent. */
  readonly traceTypes?: readonly string[];
}

const text = (path: string, label: string): Field => ({ path, label, control: { type: "text" } });
/**
 * Has a control type of its own because the entered text needs interpreting: axisRange.change
 * reads it by the type of the axis, so that 1000 on a logarithmic axis is stored as 3.
 */
const axisEnd = (path: string, label: string): Field => ({
  path,
  label,
  control: { type: "axis-end" },
});
/**
 * The default label serves where the title of the group already says what is coloured, such as
 * "marker.color" under "Points".
 */
const color = (path: string, label = "Color"): Field => ({
  path,
  label,
  control: { type: "color" },
});
const check = (path: string, label: string): Field => ({ path, label, control: { type: "check" } });
const scale = (path: string): Field => ({
  path,
  label: "Color Scale",
  control: { type: "color-scale" },
});
/**
 * Bounds come before the step, so a field with its own step has to name both, as in 0, 20, 0.5 for
 * border widths. Without a step the control counts in whole numbers.
 */
const number = (path: string, label: string, min?: number, max?: number, step = 1): Field => ({
  path,
  label,
  control: { type: "number", min, max, step },
});
/**
 * For attributes that are a fraction of a whole, such as the opacity: from 0 to 1 in hundredths.
 */
const share = (path: string, label: string): Field => number(path, label, 0, 1, 0.01);

/** From a text such as "solid: Solid, dot: Dotted". */
const choice = (path: string, label: string, options: string): Field => ({
  path,
  label,
  control: {
    type: "choice",
    options: options.split(", ").map((option) => {
      // The separators are ", " between options and ": " within one, so neither may occur in a
      // value or a label. "0.05: Left, 0.5: Center" gives the values 0.05 and 0.5 with the labels
      // Left and Center.
      const [value = "", name = ""] = option.split(": ");
      return { value: readValue(value), label: name };
    }),
  },
});

/**
 * Gives the value of an option the type that its text suggests: "0.5" becomes the number 0.5,
 * "false" the boolean, and "h" stays text. An option whose value must remain the text of a number
 * can't be written through choice.
 */
const readValue = (value: string): string | number | boolean => {
  if (value === "true" || value === "false") return value === "true";
  // Number turns an empty text into 0, hence the separate test that keeps it a text.
  return value !== "" && !Number.isNaN(Number(value)) ? Number(value) : value;
};

/**
 * Uses ";" between typefaces and "|" before the label, because the font lists themselves contain
 * ", ", at which choice would cut them apart.
 */
const fonts =
  "Arial, Helvetica, sans-serif|Sans Serif;Georgia, Times New Roman, serif|Serif;Courier New, monospace|Monospaced";
const fontFamily = (path: string): Field => ({
  path,
  label: "Typeface",
  control: {
    type: "choice",
    options: fonts.split(";").map((font) => {
      // The part before "|" is kept whole as the value, fallbacks included: "Georgia, Times New
      // Roman, serif" is one value labelled Serif. It doesn't pass through readValue and so is
      // always text.
      const [value = "", label = ""] = font.split("|");
      return { value, label };
    }),
  },
});
/**
 * Expects the path of the font record, not of one of its attributes: "title.font" gives fields for
 * "title.font.family", "title.font.size" and "title.font.color". The result is a list, to be
 * spread among other fields or used as the whole group.
 */
const font = (path: string): readonly Field[] => [
  fontFamily(`${path}.family`),
  number(`${path}.size`, "Font Size", 1, 100),
  color(`${path}.color`, "Font Color"),
];

const dashes =
  "solid: Solid, dot: Dotted, dash: Dashed, longdash: Long Dashes, dashdot: Dash and Dot";
const symbols =
  "circle: Circle, square: Square, diamond: Diamond, cross: Cross, x: X, triangle-up: Triangle, " +
  "star: Star, circle-open: Open Circle, square-open: Open Square, diamond-open: Open Diamond";
/**
 * The shorter list for scatter3d traces, without the triangle and the star that scatter traces are
 * offered. A symbol added to one list doesn't appear in the other.
 */
const spaceSymbols =
  "circle: Circle, square: Square, diamond: Diamond, cross: Cross, x: X, " +
  "circle-open: Open Circle, square-open: Open Square, diamond-open: Open Diamond";

/**
 * Paths start at the layout. The group for bars is the only one here tied to a kind of trace: its
 * attributes belong to the layout, yet they matter only when there are bars to arrange.
 */
export const layoutGroups: readonly FieldGroup[] = [
  {
    title: "Title",
    fields: [
      text("title.text", "Text"),
      ...font("title.font"),
      choice("title.x", "Position", "0.05: Left, 0.5: Center, 0.95: Right"),
    ],
  },
  { title: "All Texts", fields: font("font") },
  {
    title: "Background",
    fields: [color("paper_bgcolor", "Chart"), color("plot_bgcolor", "Plot Area")],
  },
  {
    title: "Margins",
    fields: [
      number("margin.l", "Left", 0),
      number("margin.r", "Right", 0),
      number("margin.t", "Top", 0),
      number("margin.b", "Bottom", 0),
    ],
  },
  {
    title: "Bars",
    traceTypes: ["bar"],
    fields: [
      choice("barmode", "Arrangement", "group: Side by Side, stack: Stacked, overlay: Overlaid"),
      share("bargap", "Gap"),
    ],
  },
];

/**
 * Paths start at a single trace. The same path may stand in several groups with other limits or
 * labels: "line.width" goes up to 50 for the lines of a scatter trace and up to 20 for contours.
 * Each such group needs its traceTypes, or a trace would show the attribute twice. A new kind of
 * trace gets just the groups without traceTypes until it is named in others.
 */
export const traceGroups: readonly FieldGroup[] = [
  {
    title: "Trace",
    fields: [text("name", "Name"), share("opacity", "Opacity")],
  },
  {
    title: "Legend",
    traceTypes: ["scatter", "bar", "scatter3d", "mesh3d", "pie"],
    fields: [check("showlegend", "Show in Legend")],
  },
  {
    title: "Points and Lines",
    traceTypes: ["scatter", "scatter3d"],
    fields: [
      choice(
        "mode",
        "Show",
        "markers: Points, lines: Lines, lines+markers: Points and Lines, text: Text, markers+text: Points and Text",
      ),
    ],
  },
  {
    title: "Points",
    traceTypes: ["scatter"],
    fields: [
      choice("marker.symbol", "Symbol", symbols),
      number("marker.size", "Size", 1, 100),
      color("marker.color"),
      color("marker.line.color", "Border Color"),
      number("marker.line.width", "Border Width", 0, 20, 0.5),
    ],
  },
  {
    title: "Points",
    traceTypes: ["scatter3d"],
    fields: [
      choice("marker.symbol", "Symbol", spaceSymbols),
      number("marker.size", "Size", 1, 100),
      color("marker.color"),
    ],
  },
  {
    title: "Lines",
    traceTypes: ["scatter"],
    fields: [
      color("line.color"),
      number("line.width", "Width", 0, 50, 0.5),
      choice("line.dash", "Type", dashes),
      choice(
        "line.shape",
        "Shape",
        "linear: Straight, spline: Curved, hv: Steps, vhv: Middle Steps",
      ),
      check("connectgaps", "Connect Gaps"),
    ],
  },
  {
    title: "Lines",
    traceTypes: ["scatter3d"],
    fields: [
      color("line.color"),
      number("line.width", "Width", 0, 50, 0.5),
      choice("line.dash", "Type", dashes),
    ],
  },
  {
    title: "Filled Area",
    traceTypes: ["scatter"],
    fields: [
      choice(
        "fill",
        "Fill to",
        "none: None, tozeroy: Zero, tonexty: Previous Trace, toself: Itself",
      ),
      color("fillcolor"),
    ],
  },
  {
    title: "Bars",
    traceTypes: ["bar"],
    fields: [
      choice("orientation", "Direction", "v: Vertical, h: Horizontal"),
      color("marker.color"),
      color("marker.line.color", "Border Color"),
      number("marker.line.width", "Border Width", 0, 20, 0.5),
      choice(
        "textposition",
        "Text",
        "auto: Automatic, inside: Inside, outside: Outside, none: None",
      ),
    ],
  },
  {
    title: "Slices",
    traceTypes: ["pie"],
    fields: [
      choice(
        "textinfo",
        "Text",
        "percent: Percent, label: Label, value: Value, label+percent: Label and Percent, none: None",
      ),
      choice("textposition", "Text Position", "auto: Automatic, inside: Inside, outside: Outside"),
      share("hole", "Hole"),
      number("rotation", "Rotation", -360, 360),
      choice("sort", "Order", "true: By Size, false: As in the Data"),
      color("marker.line.color", "Border Color"),
      number("marker.line.width", "Border Width", 0, 20, 0.5),
    ],
  },
  {
    title: "Colors",
    traceTypes: ["contour", "heatmap", "surface"],
    fields: [scale("colorscale"), check("reversescale", "Reversed")],
  },
  {
    title: "Heatmap",
    traceTypes: ["heatmap"],
    fields: [
      choice("zsmooth", "Smoothing", "false: None, fast: Fast, best: Best"),
      number("xgap", "Horizontal Gap", 0, 50),
      number("ygap", "Vertical Gap", 0, 50),
    ],
  },
  {
    title: "Contours",
    traceTypes: ["contour"],
    fields: [
      choice(
        "contours.coloring",
        "Coloring",
        "fill: Filled, heatmap: Heatmap, lines: Lines, none: None",
      ),
      check("contours.showlabels", "Labels"),
      number("ncontours", "Levels at Most", 1, 100),
      number("line.width", "Line Width", 0, 20, 0.5),
      share("line.smoothing", "Smoothing"),
    ],
  },
  {
    title: "Contours",
    traceTypes: ["surface"],
    fields: [
      check("contours.z.show", "Height Lines"),
      check("contours.z.project.z", "Project to the Floor"),
      check("contours.x.show", "Lines along Y"),
      check("contours.y.show", "Lines along X"),
    ],
  },
  {
    title: "Mesh",
    traceTypes: ["mesh3d"],
    fields: [
      color("color"),
      check("flatshading", "Flat Shading"),
      number("alphahull", "Hull", -1, 50),
    ],
  },
];

/** Below an axis, such as "xaxis" or "scene.zaxis". */
export const axisGroups: readonly FieldGroup[] = [
  {
    title: "Axis",
    fields: [
      text("title.text", "Title"),
      ...font("title.font"),
      choice("type", "Type", "linear: Linear, log: Logarithmic, date: Date, category: Categories"),
      choice("autorange", "Range", "true: Automatic, reversed: Reversed, false: Custom"),
      axisEnd("range[0]", "From"),
      axisEnd("range[1]", "To"),
    ],
  },
  {
    title: "Numbers",
    fields: [
      check("showticklabels", "Show"),
      ...font("tickfont"),
      number("nticks", "At Most", 0, 100),
      number("tickangle", "Angle", -90, 90),
      text("tickprefix", "Prefix"),
      text("ticksuffix", "Suffix"),
    ],
  },
  {
    title: "Lines",
    fields: [
      check("showline", "Axis Line"),
      color("linecolor", "Line Color"),
      check("showgrid", "Grid"),
      color("gridcolor", "Grid Color"),
      check("zeroline", "Zero Line"),
      color("zerolinecolor", "Zero Line Color"),
    ],
  },
];

/**
 * Paths start at the layout and not at its legend record, because "showlegend" stands beside that
 * record while the other attributes lie within it.
 */
export const legendGroups: readonly FieldGroup[] = [
  {
    title: "Legend",
    fields: [
      check("showlegend", "Show"),
      choice("legend.orientation", "Direction", "v: Vertical, h: Horizontal"),
      number("legend.x", "Horizontal Position", -2, 3, 0.01),
      number("legend.y", "Vertical Position", -2, 3, 0.01),
    ],
  },
  { title: "Text", fields: font("legend.font") },
  {
    title: "Box",
    fields: [
      color("legend.bgcolor", "Background"),
      color("legend.bordercolor", "Border Color"),
      number("legend.borderwidth", "Border Width", 0, 20),
    ],
  },
];

/** Of a trace. */
export const colorBarGroups: readonly FieldGroup[] = [
  {
    title: "Color Bar",
    fields: [
      check("showscale", "Show"),
      text("colorbar.title.text", "Title"),
      choice("colorbar.orientation", "Direction", "v: Vertical, h: Horizontal"),
      number("colorbar.thickness", "Thickness", 1, 100),
      share("colorbar.len", "Length"),
      number("colorbar.x", "Horizontal Position", -2, 3, 0.01),
      number("colorbar.y", "Vertical Position", -2, 3, 0.01),
    ],
  },
  { title: "Numbers", fields: font("colorbar.tickfont") },
];

/**
 * One matching trace is enough: with a bar and a pie trace, the groups of both kinds pass. Without
 * traces, only groups that name no kinds remain.
 */
export const isForTraces = (
  { traceTypes }: FieldGroup,
  traces: readonly Pick<ChartTrace, "type">[],
): boolean => !traceTypes || traces.some(({ type }) => traceTypes.includes(type));
