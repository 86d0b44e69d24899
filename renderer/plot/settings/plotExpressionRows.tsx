/*
 * Chooses a row by the type of a plot expression and fills in what differs between the types:
 * prefix, error message, math or text input, style controls and settings. PlotRow is the entry;
 * the rows it picks pass their props on to PlotExpressionRow and override some of them with render
 * functions. Edits travel the other way, as a copy of the expression with the changed fields,
 * handed to onExpressionChange. The rows keep no state, so RangeButton and RangeFields, which
 * appear in different places of one row, work together only through expression.range.
 */
import type { MouseEvent, ReactNode } from "react";
import type { ArrowTipName } from "../../diagram/types.ts";
import type { EditorModel } from "../../model/records/types.ts";
import { colorUtils } from "../../model/styles/colorUtils.ts";
import { Button } from "../../ui/controls/Button.tsx";
import { NumericInput } from "../../ui/controls/NumericInput.tsx";
import { SelectBox } from "../../ui/controls/SelectBox.tsx";
import { batchedUpdates } from "../../ui/dom/batchedUpdates.ts";
import { ArrowHeadPicker, ArrowTailPicker } from "../../ui/pickers/ArrowTipPickers.tsx";
import { pointMarkerDrawer } from "../pointMarkerDrawer.tsx";
import type {
  BoundedExpression,
  CurveExpression,
  ParametricExpression,
  PlotComparison,
  PlotExpression,
  PlotMarkerType,
  PointListExpression,
  VectorExpression,
  VectorFieldExpression,
} from "../types.ts";
import { ModelLines } from "./ModelLines.tsx";
import { PlotExpressionRow, type PlotRowProps } from "./PlotExpressionRow.tsx";
import { PlotIntervalFields, PlotNumberField } from "./PlotNumberFields.tsx";
import { PlotTextInput } from "./PlotTextInput.tsx";
import { PoincareRow } from "./PoincareRow.tsx";

type RowProps<Expression extends PlotExpression> = PlotRowProps<Expression>;

const invalid = "Invalid Expression";

/** The row of an expression's kind. One of a kind that nobody knows has none. */
export function PlotRow(props: RowProps<PlotExpression>): ReactNode {
  // Testing props.expression.type narrows the expression but not the props object around it, hence
  // the casts. Each cast must name the expression type that belongs to its case, since the
  // compiler will not notice a mismatch.
  switch (props.expression.type) {
    // A curve is the expression without a type, so an object whose type got lost is shown as a
    // curve and not as an unknown kind.
    case undefined:
      return <CurveRow {...(props as RowProps<CurveExpression>)} />;
    case "parametric":
      return <ParametricRow {...(props as RowProps<ParametricExpression>)} />;
    // The prefix already states one side of the equation, so the user enters only the other one:
    // 2x-y=4 is typed as 2x-y-4. The standard input of PlotExpressionRow is enough for that, so
    // there is no separate component.
    case "implicit":
      return (
        <PlotExpressionRow
          {...props}
          prefixText="0 ="
          genericErrorMessage={`${invalid}, please make sure input has both x,y: 2x-y-4`}
        />
      );
    case "point-list":
      return <PointListRow {...(props as RowProps<PointListExpression>)} />;
    case "vector":
      return <VectorRow {...(props as RowProps<VectorExpression>)} />;
    case "vector-field":
      return <VectorFieldRow {...(props as RowProps<VectorFieldExpression>)} />;
    case "bounded-inequality":
      return <BoundedRow {...(props as RowProps<BoundedExpression>)} />;
    case "poincare-disc":
      return <PoincareRow {...(props as Parameters<typeof PoincareRow>[0])} />;
    default:
      return null;
  }
}

// Curves

const comparisons = (["<", ">", "=", "≤", "≥"] as const).map((key) => ({ key, value: key }));

/**
 * Serves equations and inequalities alike; a missing comparison counts as "=". The fill colour is
 * offered only for the other four comparisons, and switchXToY changes just the label here and the
 * variable named in the range fields.
 */
function CurveRow(props: RowProps<CurveExpression>): ReactNode {
  const { expression, onExpressionChange } = props;
  const { comparison = "=", style, switchXToY } = expression;
  // Sends the comparison and the fill in a single change, because a second call would start from
  // the old expression again and undo the first.
  const compare = (next: PlotComparison) => {
    // An inequality always has an area.
    const stroke = colorUtils.colorToArr(style?.strokeColor ?? "#000", colorUtils.blackArr);
    // A fill chosen earlier wins. Without one it is derived from the stroke at an alpha of 0.15,
    // so a curve with no style gets a faint black area.
    const fillColor = style?.fillColor ?? colorUtils.setAlpha(stroke, 0.15);
    // Going back to "=" leaves the style alone, so a stored fill stays in the expression, and a
    // later switch from "=" to ">" picks it up again.
    const styled = next === "=" ? {} : { style: { ...style, fillColor } };
    onExpressionChange({ ...expression, comparison: next, ...styled });
  };
  return (
    <PlotExpressionRow
      {...props}
      genericErrorMessage={invalid}
      showFillColor={comparison !== "="}
      renderPrefix={() => (
        <>
          {switchXToY ? "x(y)" : "y(x)"}
          <SelectBox<PlotComparison>
            data={comparisons}
            value={comparison}
            width={30}
            title="Comparison"
            variant="compact"
            hideCaret
            standoutOnHover
            className="plot-comparison"
            onChange={compare}
          />
        </>
      )}
      renderMoreStyleInput={() => <RangeButton {...props} />}
      renderSettings={() => <RangeFields {...props} />}
    />
  );
}

/** The band between two curves. */
function BoundedRow(props: RowProps<BoundedExpression>): ReactNode {
  const { expression, MathTypeClss, onExpressionChange } = props;
  const name = expression.switchXToY ? "x(y)" : "y(x)";
  // The lower bound lives in model and is edited through the row's onModelChange; the upper one
  // lives in upperModel and is written here. The order of the lines matters to the reader only, as
  // each line carries its own callback.
  return (
    <PlotExpressionRow
      {...props}
      genericErrorMessage={invalid}
      showFillColor
      renderMathInput={(_expression, onModelChange) => (
        <ModelLines
          MathTypeClss={MathTypeClss}
          startsSelected={props.startsSelected}
          lines={[
            [`${name} >`, expression.model, onModelChange],
            [
              `${name} <`,
              expression.upperModel,
              (upperModel) => onExpressionChange({ ...expression, upperModel }),
            ],
          ]}
        />
      )}
      renderMoreStyleInput={() => <RangeButton {...props} />}
      renderSettings={() => <RangeFields {...props} />}
    />
  );
}

type RangedRowProps = RowProps<CurveExpression> | RowProps<BoundedExpression>;

/**
 * Adds or removes the range of a curve or a band. The range computed here is the next value, not
 * the current one, and so it also selects the label: an expression without a range gets {} and the
 * text "Specify Range".
 */
function RangeButton({ expression, onExpressionChange }: RangedRowProps): ReactNode {
  // An empty object is truthy, and that is what makes RangeFields appear before either end has
  // been entered.
  const range = expression.range ? undefined : {};
  const toggle = ({ currentTarget }: MouseEvent) => {
    // The button and the interval fields have no reference to each other; they meet through the
    // class names plot-item-content and plot-interval. If one of these is renamed, the range still
    // toggles but the focus is silently not set.
    const row = currentTarget.closest(".plot-item-content");
    // The next statement searches the page for an input that this change brings in, so the fields
    // must be rendered by the time batchedUpdates.in returns. The cast is needed because spreading
    // a union of expressions no longer matches the parameter of either callback.
    batchedUpdates.in(() => onExpressionChange({ ...expression, range } as never));
    // The ends are typed next.
    if (range) row?.querySelector<HTMLInputElement>(".plot-interval input")?.focus();
  };
  return (
    <Button compact onClick={toggle}>
      {range ? "Specify Range" : "Remove Range"}
    </Button>
  );
}

/**
 * A missing range means there is nothing to edit, whereas {} gives the fields with no ends set. An
 * edit replaces the range object as a whole.
 */
function RangeFields({ expression, onExpressionChange }: RangedRowProps): ReactNode {
  if (!expression.range) return null;
  return (
    <div className="plot-item-settings">
      <PlotIntervalFields
        variable={expression.switchXToY ? "y" : "x"}
        interval={expression.range}
        onIntervalChange={(range) => onExpressionChange({ ...expression, range } as never)}
      />
    </div>
  );
}

function ParametricRow(props: RowProps<ParametricExpression>): ReactNode {
  const { expression, onExpressionChange } = props;
  // These defaults are for display until the first edit, which then writes both ends: lo becomes
  // t1 and hi becomes t2.
  const { t1 = -1, t2 = 1 } = expression;
  return (
    <PlotExpressionRow
      {...props}
      prefixText="x(t),y(t) ="
      genericErrorMessage={`${invalid}, please make sure input in correct format: 2t,3t`}
      renderSettings={() => (
        <div className="plot-item-settings">
          <PlotIntervalFields
            variable="t"
            interval={{ lo: t1, hi: t2 }}
            fallback={0}
            onIntervalChange={({ hi, lo }) => onExpressionChange({ ...expression, t1: lo, t2: hi })}
          />
        </div>
      )}
    />
  );
}

// Points and vectors

const markers = (["o", "r", "x", "+", "-", "|", "line"] as const).map((key) => ({
  key,
  value: <MarkerSample type={key} />,
}));

/**
 * The list above can use this component before its declaration because function declarations are
 * hoisted. "line" joins points and has no marker shape to show, so it gets a fixed zigzag, while
 * the others go through pointMarkerDrawer. The stroke is currentColor, so a sample follows the
 * text colour around it.
 */
function MarkerSample({ type }: { readonly type: PlotMarkerType }): ReactNode {
  const style = { fill: "none", stroke: "currentColor", strokeWidth: 1.5 };
  return (
    <svg width="20" height="14" style={{ verticalAlign: "middle" }}>
      <title>{type === "line" ? "Line" : type}</title>
      {type === "line" ? (
        <path d="M2 11L7 4L12 10L18 3" style={style} />
      ) : (
        pointMarkerDrawer.draw({ x: 10, y: 7 }, 8, type, type, style)
      )}
    </svg>
  );
}

function PointListRow(props: RowProps<PointListExpression>): ReactNode {
  const { expression, onExpressionChange } = props;
  const { style } = expression;
  // Merges inside style, one level deeper than the other rows do. With { pType: "x", pSize: 6 }, a
  // change of { pSize: 8 } keeps the "x" and any colours. Spreading an undefined style is harmless
  // and starts a new one.
  const changeStyle = (part: typeof style) =>
    onExpressionChange({ ...expression, style: { ...style, ...part } });
  return (
    <PlotExpressionRow
      {...props}
      prefixText="x,y ="
      genericErrorMessage={`${invalid}, please make sure input in correct format: 10,20 30,50`}
      showFillColor
      renderMathInput={renderTextInput(props)}
      renderMoreStyleInput={() => (
        <div className="plot-item-controls">
          <SelectBox<PlotMarkerType>
            data={markers}
            value={style?.pType ?? "o"}
            width={50}
            title="Marker"
            onChange={(pType) => changeStyle({ pType })}
          />
          <NumericInput
            value={style?.pSize ?? 6}
            min={0}
            max={100}
            step={1}
            decimals={0}
            ariaLabel="Marker size"
            style={{ width: 40 }}
            onValueChanged={(pSize) => changeStyle({ pSize })}
          />
        </div>
      )}
    />
  );
}

function VectorRow(props: RowProps<VectorExpression>): ReactNode {
  const { expression, onExpressionChange } = props;
  // A missing tip is shown as "no"; picking one end writes only that end and leaves the other as
  // it was.
  const { head = "no", tail = "no" } = expression;
  return (
    <PlotExpressionRow
      {...props}
      prefixText="(p1) (p2) ="
      genericErrorMessage={`${invalid}, please make sure input in correct format: (10,20) (30,50)`}
      renderMathInput={renderTextInput(props)}
      renderMoreStyleInput={() => (
        <div className="plot-item-controls">
          Tail:
          <ArrowTailPicker
            part={tail}
            onItemSelect={(part) =>
              onExpressionChange({ ...expression, tail: part as ArrowTipName })
            }
          />
          Head:
          <ArrowHeadPicker
            part={head}
            onItemSelect={(part) =>
              onExpressionChange({ ...expression, head: part as ArrowTipName })
            }
          />
        </div>
      )}
    />
  );
}

/**
 * Takes the row's props first and returns the function that PlotExpressionRow calls with the
 * expression and its callback. The rows above may refer to this constant because they call it
 * while rendering, after the module has been evaluated; a call at module level above this line
 * would throw.
 */
const renderTextInput =
  ({ startsSelected }: Pick<RowProps<PlotExpression>, "startsSelected">) =>
  ({ model }: PlotExpression, onModelChange: (model: EditorModel) => void): ReactNode => (
    <PlotTextInput model={model} onModelChange={onModelChange} startsSelected={startsSelected} />
  );

function VectorFieldRow(props: RowProps<VectorFieldExpression>): ReactNode {
  const { expression, MathTypeClss, onExpressionChange } = props;
  // Used for everything but the first component, whose model goes through the row's onModelChange.
  // The ranges, the steps and the scale are separate fields, so editing one carries the others
  // over unchanged.
  const change = (part: Partial<VectorFieldExpression>) =>
    onExpressionChange({ ...expression, ...part });
  return (
    <PlotExpressionRow
      {...props}
      genericErrorMessage={invalid}
      renderMathInput={(_expression, onModelChange) => (
        <ModelLines
          MathTypeClss={MathTypeClss}
          startsSelected={props.startsSelected}
          lines={[
            ["i(x,y) =", expression.model, onModelChange],
            ["j(x,y) =", expression.jmodel, (jmodel) => change({ jmodel })],
          ]}
        />
      )}
      renderSettings={() => (
        <div className="plot-item-settings">
          <div>
            <PlotIntervalFields
              variable="x"
              interval={expression.xrange}
              onIntervalChange={(xrange) => change({ xrange })}
            />
            step:
            <PlotNumberField
              label="Columns"
              start={expression.xstep}
              onNumberChange={(xstep) => change({ xstep })}
            />
          </div>
          <div>
            <PlotIntervalFields
              variable="y"
              interval={expression.yrange}
              onIntervalChange={(yrange) => change({ yrange })}
            />
            step:
            <PlotNumberField
              label="Rows"
              start={expression.ystep}
              onNumberChange={(ystep) => change({ ystep })}
            />
          </div>
          <div>
            Scale:
            <PlotNumberField
              label="Scale"
              start={expression.scale}
              onNumberChange={(scale) => change({ scale })}
            />
          </div>
        </div>
      )}
    />
  );
}
