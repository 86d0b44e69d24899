/*
 * Holds the catalogue of insertable shapes as plain data, grouped into palettes with rows, numbers
 * and separators. Small helpers turn compact texts into entries, so that most shapes take one
 * short line. The lists are built once when the module loads and say nothing about which types are
 * registered; the views filter them when they render. An entry travels unchanged from here through
 * a palette button to the insertion callback, so its type, variant and sides are all that
 * identifies the shape.
 */
import { appEnvironment } from "../../model/environment/appEnvironment.ts";
import type { LineKind } from "../insertion/newEntities.ts";

/** A shape that can be inserted. */
export interface PaletteEntry {
  /** Of the shape library, or a line. */
  readonly type: string;
  /**
   * Serves as tooltip, accessible name and, in palettes with captions, visible text. The label of
   * a row's first shape is also the React key of that row, so first labels have to differ within a
   * palette.
   */
  readonly label: string;
  /** Which of a type's symbols. */
  readonly variant?: string | undefined;
  /**
   * Set for regular polygons only. It tells entries of that one type apart in the React key, and
   * from six up it is drawn beside the icon.
   */
  readonly sides?: number | undefined;
}

/**
 * Rendered in two ways, as an open section in the full view and behind a button in the normal bar,
 * so nothing here may depend on the layout.
 */
export interface Palette {
  /**
   * Has to be unique among the palettes, as it is their React key. It is also the key under which
   * the full view remembers an open section.
   */
  readonly title: string;
  /** The number that opens it while Alt is held. */
  readonly hotkey: string;
  /** On the button until another one is chosen; the first shape when absent. */
  readonly icon?: PaletteEntry;
  /**
   * The position of a row matters: separators refer to it, and with numbersRows it gives the digit
   * of the row. Only the first ten rows, and the first ten shapes of a row, can get a digit.
   */
  readonly rows: readonly (readonly PaletteEntry[])[];
  /** Lines between the rows, by the index of the row below them, some with a text. */
  readonly separators?: { readonly [row: number]: string };
  /** Numbers lead to a row and then to a shape in it; otherwise to one of the first ten shapes. */
  readonly numbersRows?: boolean;
  /** The names stand below the icons, which alone don't tell enough. */
  readonly hasCaptions?: boolean;
}

/** From texts such as "doc-can Can". */
const row = (...entries: readonly string[]): readonly PaletteEntry[] =>
  entries.map((entry) => {
    // Everything up to the first space is the type, so a type can't contain one, while a label
    // can: "doc-rounded-rect Rounded Rectangle" gives the type "doc-rounded-rect" and two words.
    // The split yields at least one part, so the empty default only satisfies the type checker.
    const [type = "", ...words] = entry.split(" ");
    // Joining restores the spaces inside the label, here "Rounded Rectangle". A text without a
    // space would give an empty label, and with it a button without a name.
    return { type, label: words.join(" ") };
  });

/**
 * These entries share one type and differ by sides, which the short text form can't express; hence
 * a helper of their own.
 */
const polygon = (sides: number, label: string): PaletteEntry => ({
  type: "regular-polygon",
  sides,
  label,
});

/**
 * The first word becomes the variant, and the type is the same for all: "and And Gate" turns into
 * type "generic-shape", variant "and", label "And Gate". Labels may repeat, as with the two
 * resistors, but variants have to differ within a row because the React key is built from type and
 * variant.
 */
const symbols = (...entries: readonly string[]): readonly PaletteEntry[] =>
  row(...entries).map(({ label, type }) => ({ type: "generic-shape", variant: type, label }));

/**
 * Works like symbols, but for charts: "pie Pie Plot" becomes type "plotly" with the variant "pie".
 * The function plot and the commutative diagram are types of their own and therefore use row
 * instead.
 */
const charts = (...entries: readonly string[]): readonly PaletteEntry[] =>
  row(...entries).map(({ label, type }) => ({ type: "plotly", variant: type, label }));

/**
 * The tuple type lets the compiler check each kind against LineKind, which the free texts given to
 * row don't allow. The order is that of the buttons and of their digits, from 1 for "Line" to 6
 * for "Curved Polygon".
 */
const lines: readonly (readonly [LineKind, string])[] = [
  ["straight-no-head", "Line"],
  ["cubic-no-head", "Curve"],
  ["straight", "Arrow"],
  ["cubic", "Curved Arrow"],
  ["polygon", "Polygon"],
  ["polygon-curve", "Curved Polygon"],
];

/**
 * The environment is asked once, when the module loads. The complex line comes last, so the digits
 * of the six lines before it are the same with and without it. Its label equals that of the first
 * line; only the type tells them apart. As it isn't one of the built-in line pictures, it also has
 * to be registered to be shown.
 */
export const linePalette: Palette = {
  title: "Lines, Polygons",
  hotkey: "3",
  rows: [
    [
      ...lines.map(([type, label]) => ({ type, label })),
      ...(appEnvironment.supportComplexShape() ? row("complex Line") : []),
    ],
  ],
};

/**
 * Separator indices count the rows as written here, from 0: in the first palette an untitled line
 * stands above the second row and "Flowchart" above the sixth. A row inserted before them shifts
 * both, so the indices have to be moved along. Rows of palettes with numbersRows hold at most ten
 * shapes, since an eleventh would get no digit. The hotkeys continue from the lines' 3, and the
 * order here is the order in the bar.
 */
export const shapePalettes: readonly Palette[] = [
  {
    title: "Document Shapes, Flow Chart",
    hotkey: "4",
    numbersRows: true,
    separators: { 1: "", 5: "Flowchart" },
    rows: [
      row(
        "rectangle Rectangle",
        "doc-rounded-rect Rounded Rectangle",
        "doc-rounded-single-corner-rect Rounded Single Corner Rectangle",
        "doc-rounded-same-side-corner-rect Rounded Same Side Corner Rectangle",
        "doc-rounded-diagonal-corner-rect Rounded Diagonal Corner Rectangle",
        "doc-snip-single-corner-rect Snip Single Corner Rectangle",
        "doc-snip-same-side-corner-rect Snip Same Side Corner Rectangle",
        "doc-snip-diagonal-corner-rect Snip Diagonal Corner Rectangle",
        "doc-snip-round-single-corner-rect Snip Round Single Corner Rectangle",
      ),
      [
        ...row(
          "square Square",
          "parallelogram Parallelogram",
          "doc-triangle Triangle",
          "doc-right-triangle Right Triangle",
          "doc-trapezoid Trapezoid",
          "doc-diamond Diamond",
        ),
        polygon(5, "Regular Pentagon"),
        polygon(6, "Hexagon"),
        polygon(8, "Octagon"),
        polygon(10, "Decagon"),
      ],
      row(
        "ellipse Ellipse",
        "circle Circle",
        "doc-arc Arc",
        "doc-chord Chord",
        "doc-pie Pie",
        "doc-frame Frame",
        "doc-half-frame Half Frame",
        "doc-l-shape L Shape",
        "doc-diagonal-stripe Diagonal Stripe",
        "doc-cross Cross",
      ),
      row(
        "doc-plaque Plaque",
        "doc-can Can",
        "doc-cube Cube",
        "doc-bevel Bevel",
        "doc-donut Donut",
        "doc-block-arc Block Arc",
        "doc-folded-corner Folded Corner Document",
        "doc-moon Moon",
        "doc-tear-drop Tear Drop",
        "doc-cloud Cloud",
      ),
      row(
        "doc-smiley-face Smiley Face",
        "doc-right-angle Right Angle",
        "star Star",
        "spiral Spiral",
      ),
      row(
        "flow-process Process",
        "flow-alternative-process Alternative Process",
        "flow-decision Decision",
        "flow-data Data",
        "flow-predefined-process Predefined Process",
        "flow-internal-storage Internal Storage",
        "flow-document Document",
        "flow-multidocument Multidocument",
        "flow-terminator Terminator",
        "flow-preparation Preparation",
      ),
      row(
        "flow-manual-input Manual Input",
        "flow-manual-operation Manual Operation",
        "flow-connector Connector",
        "flow-off-page-connector Off-page Connector",
        "flow-card Card",
        "flow-punched-tape Punched Tape",
        "flow-summing-junction Summing Junction",
        "flow-or Or",
        "flow-collate Collate",
        "flow-sort Sort",
      ),
      row(
        "flow-extract Extract",
        "flow-merge Merge",
        "flow-stored-data Stored Data",
        "flow-delay Delay",
        "flow-sequential-access-storage Sequential Access Storage",
        "flow-magnetic-disk Magnetic Disk",
        "flow-direct-access-storage Direct Access Storage",
        "flow-display Display",
      ),
    ],
  },
  {
    title: "Electrical, Grid,...",
    hotkey: "5",
    icon: { type: "generic-shape", variant: "and", label: "And Gate" },
    numbersRows: true,
    separators: { 1: "" },
    rows: [
      row(
        "grid Grid",
        "axis2d Axes",
        "wave Wave",
        "parabola Parabola",
        "polynomial Polynomial",
        "spring Spring",
      ),
      symbols(
        "and And Gate",
        "nand Nand Gate",
        "or Or Gate",
        "nor Nor Gate",
        "xor Xor Gate",
        "inverter Inverter",
        "resistor-1 Resistor",
        "resistor-2 Resistor",
        "memristor-1 Memristor",
        "capacitor-1 Capacitor",
      ),
      symbols(
        "inductor Inductor",
        "inductor-3 Inductor (Air Core)",
        "monocell-battery Battery",
        "fuse-1 Fuse",
        "diode Diode",
        "2-way-switch 2 Way Switch",
        "simple-switch Simple Switch",
        "stay-put Stay Put",
        "contact Contact",
        "not-contact Not Contact",
      ),
      symbols(
        "output-1 Output",
        "output-2 Output",
        "light-bulb Light Bulb",
        "lamp Lamp",
        "loudspeaker Speaker",
        "headphones Headphone",
        "aerial---antenna-1 Antenna",
        "signal-ground Ground",
        "inductor-5 Inductor (Air Core)",
      ),
      symbols(
        "pulse-1 Pulse Wave Form",
        "pulse-2 Pulse Wave Form",
        "sawtooth Sawtooth Wave Form",
        "sine-wave Sine Wave Form",
        "square-wave Square Wave Form",
        "slow-square-wave Chopped Wave Form",
      ),
    ],
  },
  {
    title: "Arrow Shapes",
    hotkey: "6",
    icon: { type: "right-arrow", label: "Right Arrow" },
    numbersRows: true,
    rows: [
      row(
        "arrow-head-1 Arrow Head",
        "arrow-head-2 Arrow Head",
        "arrow-head-3 Arrow Head",
        "arrow-head-4 Arrow Head",
        "arrow-head-6 Circle Plus",
        "arrow-head-7 Plus",
        "right-arrow Right Arrow",
        "left-arrow Left Arrow",
        "up-arrow Up Arrow",
        "down-arrow Down Arrow",
      ),
      row(
        "left-right-arrow Left Right Arrow",
        "up-down-arrow Up Down Arrow",
        "quad-arrow Quad Arrow",
        "left-top-right-arrow Left Top Right Arrow",
        "bend-arrow Bend Arrow",
        "u-turn-arrow U Turn Arrow",
        "left-up-arrow Left Up Arrow",
        "bend-up-arrow Bend Up Arrow",
        "curve-left-arrow Curve Left Arrow",
        "curve-right-arrow Curve Right Arrow",
      ),
      row(
        "striped-right-arrow Striped Right Arrow",
        "notched-right-arrow Notched Right Arrow",
        "pentagon-arrow Pentagon Arrow",
        "chevron-arrow Chevron Arrow",
        "callout-right-arrow Callout Right Arrow",
        "callout-left-right-arrow Callout Left Right Arrow",
        "callout-quad-arrow Callout Quad Arrow",
      ),
    ],
  },
  {
    title: "Plots and Charts",
    hotkey: "7",
    hasCaptions: true,
    rows: [
      [
        ...row("plot Function Plot"),
        ...charts("3d-func Function 3d Plot"),
        ...row("xymatrix XyMatrix (Comm.)"),
      ],
      charts(
        "scatter Scatter Plot",
        "line Line Plot",
        "area Area Plot",
        "contour Contour Plot",
        "heatmap Heatmap Plot",
      ),
      charts(
        "pie Pie Plot",
        "bar Bar Plot",
        "surface Surface 3d",
        "scatter3d Scatter 3d",
        "mesh3d Mesh 3d",
      ),
    ],
  },
];
