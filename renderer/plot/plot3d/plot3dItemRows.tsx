/*
 * Draws the row that edits one item of a 3D plot, choosing the row component by the item's type.
 * Each of these configures the shared `PlotExpressionRow` with an error text, an indicator fill
 * and functions that draw its inputs. What the user changes goes up through `onExpressionChange`
 * as a copy of the item with the changed field replaced; nothing is kept here. Shared parts at the
 * end read and write fields by name: ranges through `RangeLines`, groups of three formulas through
 * `ThreeModels`.
 */
import type { CSSProperties, ReactNode } from "react";
import type { ColorValue } from "../../model/records/types.ts";
import { colorUtils } from "../../model/styles/colorUtils.ts";
import { NumericInput } from "../../ui/controls/NumericInput.tsx";
import { SelectBox } from "../../ui/controls/SelectBox.tsx";
import { ColorSelect } from "../../ui/pickers/ColorSelect.tsx";
import { ModelLines } from "../settings/ModelLines.tsx";
import { PlotExpressionRow, type PlotRowProps } from "../settings/PlotExpressionRow.tsx";
import { PlotNumberField } from "../settings/PlotNumberFields.tsx";
import { PlotTextInput } from "../settings/PlotTextInput.tsx";
import { ColorScalePicker } from "./ColorScalePicker.tsx";
import { colorScaleSwatches } from "./colorScaleSwatches.ts";
import { PlotRangeInput } from "./PlotRangeInput.tsx";
import { StyleLine } from "./StyleLine.tsx";
import { SurfaceStyleInputs } from "./SurfaceStyleInputs.tsx";
import type {
  ImplicitSurfaceItem,
  ParametricCurveItem,
  ParametricSurfaceItem,
  Plot3dColorScale,
  Plot3dExpression,
  Plot3dMarker,
  Plot3dRange,
  PointListItem,
  SurfaceItem,
  VectorFieldItem,
  VectorItem,
} from "./types.ts";

const invalid = "Invalid Expression";
/**
 * Stands in for an unset colour in both the row's indicator and the colour picker, so the two
 * agree.
 */
const green: ColorValue = [0, 255, 0];

/** The row of an item's kind. One of a kind that nobody knows has none. */
export function Plot3dRow(props: PlotRowProps<Plot3dExpression>): ReactNode {
  // Checking the type of the expression doesn't narrow the props around it, so each case needs a
  // cast. A new kind needs a case here, or its items get no row.
  switch (props.expression.type) {
    case "surface":
      return <SurfaceItemRow {...(props as PlotRowProps<SurfaceItem>)} />;
    case "implicit":
      return <ImplicitItemRow {...(props as PlotRowProps<ImplicitSurfaceItem>)} />;
    case "parametric":
      return <ParametricSurfaceItemRow {...(props as PlotRowProps<ParametricSurfaceItem>)} />;
    case "parametric-curve":
      return <ParametricCurveItemRow {...(props as PlotRowProps<ParametricCurveItem>)} />;
    case "point-list":
      return <PointListItemRow {...(props as PlotRowProps<PointListItem>)} />;
    case "vector":
      return <VectorItemRow {...(props as PlotRowProps<VectorItem>)} />;
    case "vector-field":
      return <VectorFieldItemRow {...(props as PlotRowProps<VectorFieldItem>)} />;
    default:
      return null;
  }
}

// Surfaces

const SurfaceItemRow = (props: PlotRowProps<SurfaceItem>): ReactNode => (
  <PlotExpressionRow
    {...props}
    prefixText="z(x,y) = "
    genericErrorMessage={invalid}
    overrideIndicatorStyle={scaleFill(props.expression.colorScale)}
    renderSettings={() => <RangeLines {...props} names={["x", "y"]} maxStep={100} />}
    renderStylesInput={() => <SurfaceStyleInputs {...props} />}
  />
);

/**
 * Steps multiply over the variables: at the limit of 50, three of them make 125,000 combinations,
 * against 10,000 for the two variables of a graph at 100.
 */
const ImplicitItemRow = (props: PlotRowProps<ImplicitSurfaceItem>): ReactNode => (
  <PlotExpressionRow
    {...props}
    prefixText="0 = "
    genericErrorMessage={invalid}
    overrideIndicatorStyle={scaleFill(props.expression.colorScale)}
    renderSettings={() => <RangeLines {...props} names={["x", "y", "z"]} maxStep={50} />}
    renderStylesInput={() => <SurfaceStyleInputs {...props} />}
  />
);

/**
 * There is no prefix, as each of the three formulas brings its own label. `models` names the
 * fields in the order of the lines.
 */
const ParametricSurfaceItemRow = (props: PlotRowProps<ParametricSurfaceItem>): ReactNode => (
  <PlotExpressionRow
    {...props}
    genericErrorMessage={invalid}
    overrideIndicatorStyle={scaleFill(props.expression.colorScale)}
    renderMathInput={() => (
      <ThreeModels
        {...props}
        models={{ model: "x(u,v) =", ymodel: "y(u,v) =", zmodel: "z(u,v) =" }}
      />
    )}
    renderSettings={() => <RangeLines {...props} names={["u", "v"]} maxStep={100} />}
    renderStylesInput={() => <SurfaceStyleInputs {...props} />}
  />
);

// Curves and points

function ParametricCurveItemRow(props: PlotRowProps<ParametricCurveItem>): ReactNode {
  const { expression, onExpressionChange, requestPickerSettings } = props;
  // The fallbacks apply field by field, also when `lineStyle` is missing altogether. They are
  // shown but not stored.
  const { colorScale = "RdBu", width = 5 } = expression.lineStyle ?? {};
  // `lineStyle` is nested, so it is merged by itself; using `part` alone as the new style would
  // drop the width when the scale changes.
  const change = (part: ParametricCurveItem["lineStyle"]) =>
    onExpressionChange({ ...expression, lineStyle: { ...expression.lineStyle, ...part } });
  return (
    <PlotExpressionRow
      {...props}
      genericErrorMessage={invalid}
      overrideIndicatorStyle={scaleFill(colorScale)}
      renderMathInput={() => (
        <ThreeModels {...props} models={{ model: "x(u) =", ymodel: "y(u) =", zmodel: "z(u) =" }} />
      )}
      renderSettings={() => <RangeLines {...props} names={["u"]} maxStep={100} />}
      renderStylesInput={() => (
        <div className="plot-item-style">
          <StyleLine label="Line Width:">
            <NumericInput
              ariaLabel="Line Width"
              style={{ width: 40 }}
              min={0}
              max={1000}
              decimals={0}
              value={width}
              onValueChanged={(value) => change({ width: value })}
            />
          </StyleLine>
          <StyleLine label="Color Scale:">
            <ColorScalePicker
              colorScale={colorScale}
              requestPickerSettings={requestPickerSettings}
              onColorScaleChange={(scale) => change({ colorScale: scale })}
            />
          </StyleLine>
        </div>
      )}
    />
  );
}

/**
 * The first part is what is stored in `markerSymbol`, the second is what the select box shows.
 */
const markers: readonly (readonly [Plot3dMarker, sign: string])[] = [
  ["circle", "●"],
  ["circle-open", "○"],
  ["square", "■"],
  ["square-open", "□"],
  ["diamond", "◆"],
  ["diamond-open", "◇"],
  ["cross", "+"],
  ["x", "x"],
  ["line", "line"],
];

function PointListItemRow(props: PlotRowProps<PointListItem>): ReactNode {
  const { expression, onExpressionChange } = props;
  // The input is a text field, in line with `toRequest`, which reads this kind with
  // `editorModelToPlainText`. Unset fields show a circle of size 6 in green. This kind has no
  // ranges, so no `renderSettings` is given.
  return (
    <PlotExpressionRow
      {...props}
      prefixText="x,y,z = "
      genericErrorMessage={invalid}
      overrideIndicatorStyle={colorFill(expression.color)}
      renderMathInput={({ model }, onModelChange) => (
        <PlotTextInput
          model={model}
          onModelChange={onModelChange}
          startsSelected={props.startsSelected}
        />
      )}
      renderStylesInput={() => (
        <div className="plot-item-style">
          <div className="plot-item-controls">
            <SelectBox<Plot3dMarker>
              title="Marker"
              width={50}
              data={markers.map(([key, value]) => ({ key, value }))}
              value={expression.markerSymbol ?? "circle"}
              onChange={(markerSymbol) => onExpressionChange({ ...expression, markerSymbol })}
            />
            <NumericInput
              ariaLabel="Size"
              style={{ width: 40 }}
              min={0}
              max={100}
              decimals={0}
              value={expression.size ?? 6}
              onValueChanged={(size) => onExpressionChange({ ...expression, size })}
            />
            <ItemColor {...props} />
          </div>
        </div>
      )}
    />
  );
}

// Vectors

function VectorItemRow(props: PlotRowProps<VectorItem>): ReactNode {
  const { expression, onExpressionChange } = props;
  // The two points are read as plain text too, as in the row for point lists. An undefined arrow
  // size is stored as 0, while an item without a stored size shows 1.
  return (
    <PlotExpressionRow
      {...props}
      prefixText="(p1) (p2) ="
      genericErrorMessage="Invalid Expression, please make sure input in correct format: (10,20) (30,50)"
      overrideIndicatorStyle={colorFill(expression.color)}
      renderMathInput={({ model }, onModelChange) => (
        <PlotTextInput
          model={model}
          onModelChange={onModelChange}
          startsSelected={props.startsSelected}
        />
      )}
      renderSettings={() => (
        <div className="plot-item-settings">
          <div className="plot-range">
            Arrow Size:{" "}
            <PlotNumberField
              label="Arrow Size"
              start={expression.size ?? 1}
              onNumberChange={(size = 0) => onExpressionChange({ ...props.expression, size })}
            />
          </div>
        </div>
      )}
      renderStylesInput={() => (
        <div className="plot-item-style">
          <ItemColor {...props} />
        </div>
      )}
    />
  );
}

function VectorFieldItemRow(props: PlotRowProps<VectorFieldItem>): ReactNode {
  const { expression, onExpressionChange, requestPickerSettings } = props;
  // `model` holds the i part, `jmodel` and `kmodel` the others, and the id of `model` alone names
  // the item. Scale and ratio show "RdBu" and 0.5 when unset; new items come with a ratio of 1.
  return (
    <PlotExpressionRow
      {...props}
      genericErrorMessage={invalid}
      overrideIndicatorStyle={scaleFill(expression.colorScale)}
      renderMathInput={() => (
        <ThreeModels
          {...props}
          models={{ model: "i(x,y,z) =", jmodel: "j(x,y,z) =", kmodel: "k(x,y,z) =" }}
        />
      )}
      renderSettings={() => <RangeLines {...props} names={["x", "y", "z"]} maxStep={30} />}
      renderStylesInput={() => (
        <div className="plot-item-style">
          <StyleLine label="Color Scale:">
            <ColorScalePicker
              colorScale={expression.colorScale ?? "RdBu"}
              requestPickerSettings={requestPickerSettings}
              onColorScaleChange={(colorScale) => onExpressionChange({ ...expression, colorScale })}
            />
          </StyleLine>
          <StyleLine label="Size Ratio:">
            <PlotNumberField
              label="Size Ratio"
              start={expression.sizeRatio ?? 0.5}
              onNumberChange={(sizeRatio = 0) => onExpressionChange({ ...expression, sizeRatio })}
            />
          </StyleLine>
        </div>
      )}
    />
  );
}

// Parts

const scaleFill = (scale: Plot3dColorScale = "RdBu"): CSSProperties => ({
  backgroundImage: colorScaleSwatches.toBackgroundImageGradient(scale),
});

/**
 * The rows above can use this constant because they run only after the module has been evaluated.
 */
const colorFill = (color: ColorValue = green): CSSProperties => ({
  backgroundColor: colorUtils.getHtmlColor(color),
});

/**
 * Serves points and vectors alike, since both keep their colour in the same field. If the picker
 * answers with no colour, the answer is ignored and the old colour stays.
 */
function ItemColor<Item extends PointListItem | VectorItem>(props: PlotRowProps<Item>) {
  const { expression, onExpressionChange, requestPickerSettings } = props;
  return (
    <ColorSelect
      disableNoColor
      value={expression.color ?? green}
      requestPickerSettings={requestPickerSettings}
      onItemSelect={(color) => color && onExpressionChange({ ...expression, color })}
    />
  );
}

interface RangeLinesProps<Item extends Plot3dExpression> extends PlotRowProps<Item> {
  /** Of the variables; the range of x is kept as `xRange`. */
  readonly names: readonly string[];
  readonly maxStep: number;
}

function RangeLines<Item extends Plot3dExpression>(props: RangeLinesProps<Item>): ReactNode {
  const { expression, maxStep, names, onExpressionChange } = props;
  // The field name is built at run time, so the item is read as a plain dictionary. The compiler
  // no longer checks the names: "u" on an item without `uRange` would show the default range.
  const ranges = expression as unknown as { readonly [key: string]: Plot3dRange | undefined };
  // For the name "u" this reads and writes `uRange`. A missing range goes down as undefined and
  // `PlotRangeInput` fills in the defaults; the first edit then stores the full range.
  return (
    <div className="plot-item-settings">
      {names.map((name) => (
        <PlotRangeInput
          key={name}
          varName={name}
          maxStep={maxStep}
          range={ranges[`${name}Range`]}
          onRangeChange={(range) => onExpressionChange({ ...expression, [`${name}Range`]: range })}
        />
      ))}
    </div>
  );
}

interface ThreeModelsProps<Item extends Plot3dExpression> extends PlotRowProps<Item> {
  /** The field of each model and what stands before its input. */
  readonly models: { readonly [Key in keyof Item]?: string };
}

/**
 * Shows a line for each entry of `models`. `Object.entries` keeps the order in which these keys
 * were written, so that is the order on screen. It gives the keys as plain strings, hence the cast
 * to "model", which stands for whichever model field is meant.
 */
function ThreeModels<Item extends Plot3dExpression>(props: ThreeModelsProps<Item>): ReactNode {
  const { expression, MathTypeClss, models, onExpressionChange } = props;
  // An edit replaces the one field it belongs to: typing in the line of `ymodel` leaves `model`
  // and `zmodel` as they are, and with them the id that errors and row keys depend on.
  return (
    <ModelLines
      MathTypeClss={MathTypeClss}
      startsSelected={props.startsSelected}
      lines={Object.entries(models).map(([field, label]) => [
        String(label),
        expression[field as "model"],
        (model) => onExpressionChange({ ...expression, [field]: model }),
      ])}
    />
  );
}
