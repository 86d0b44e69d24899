/*
 * Draws the style inputs for the three kinds of item that are shaded surfaces: colour scale,
 * opacity, frame and lighting, with more for the graph of a function. Values come from the item,
 * with fallbacks for unset fields, and an edit goes up as a copy of the item with the changed
 * part. Frame settings are nested one level deeper, so they have a merge of their own.
 */
import type { ReactNode } from "react";
import { CheckBox } from "../../ui/controls/CheckBox.tsx";
import { NumericInput } from "../../ui/controls/NumericInput.tsx";
import { SelectBox } from "../../ui/controls/SelectBox.tsx";
import { ColorSelect } from "../../ui/pickers/ColorSelect.tsx";
import type { ColorPickerSettings } from "../../ui/pickers/PresetColorPicker.tsx";
import { ColorScalePicker } from "./ColorScalePicker.tsx";
import { LightingInputs } from "./LightingInputs.tsx";
import { StyleLine } from "./StyleLine.tsx";
import type { ImplicitSurfaceItem, ParametricSurfaceItem, SurfaceItem } from "./types.ts";

type ShadedItem = SurfaceItem | ImplicitSurfaceItem | ParametricSurfaceItem;

interface SurfaceStyleInputsProps<Item extends ShadedItem> {
  readonly expression: Item;
  readonly requestPickerSettings: () => ColorPickerSettings;
  readonly onExpressionChange: (expression: Item) => void;
}

/**
 * Stored in `frameColor` in place of a colour while Scale Colors is ticked.
 */
const scaleColor = "use-colorscale";

/** How a surface looks. The graph of a function has more to it than other surfaces. */
export function SurfaceStyleInputs<Item extends ShadedItem>(
  props: SurfaceStyleInputsProps<Item>,
): ReactNode {
  const { expression, onExpressionChange, requestPickerSettings } = props;
  // Typed for the graph of a function, so the compiler doesn't stop a field that the other kinds
  // lack. The inputs for such fields are therefore drawn only if `graph` is set.
  const change = (part: Partial<SurfaceItem>) => onExpressionChange({ ...expression, ...part });
  // Checking the type doesn't narrow the generic `Item`, hence the cast.
  const graph = expression.type === "surface" ? (expression as SurfaceItem) : undefined;
  const { colorScale = "RdBu", lighting = {}, opacity = 1, solidTypeProps } = expression;
  // The fallback frame follows the kind: a graph takes the colours of the scale, other surfaces
  // plain green. So a graph with no `solidTypeProps` shows Scale Colors ticked and no colour
  // picker.
  const { frameColor = graph ? scaleColor : [0, 255, 0], showFrame = true } = solidTypeProps ?? {};
  // Spreads the old frame settings first: a gray frame that is switched off and on again is still
  // gray.
  const changeFrame = (part: SurfaceItem["solidTypeProps"]) =>
    change({ solidTypeProps: { ...solidTypeProps, ...part } });
  // For the other kinds `graph?.subType` is undefined, so they get the frame line; only a
  // wireframe graph goes without it. Unticking Scale Colors stores [74, 74, 74, 1], which brings
  // up the colour picker. If that picker answers with no colour, the frame keeps the one it has.
  // Floor contours count as shown only for "z", and their number reads 40 until one is stored.
  return (
    <div className="plot-item-style">
      {graph && (
        <StyleLine label="Surface:">
          <SelectBox
            ariaLabel="Surface"
            width={100}
            data={[
              { key: "solid", value: "Solid" },
              { key: "wireframe", value: "Wireframe" },
            ]}
            value={graph.subType ?? "solid"}
            onChange={(subType) => change({ subType: subType as SurfaceItem["subType"] })}
          />
        </StyleLine>
      )}
      <StyleLine label="Color Scale:">
        <ColorScalePicker
          colorScale={colorScale}
          requestPickerSettings={requestPickerSettings}
          onColorScaleChange={(scale) => change({ colorScale: scale })}
        />
      </StyleLine>
      <StyleLine label="Opacity:">
        <NumericInput
          ariaLabel="Opacity"
          style={{ width: 40 }}
          min={0}
          max={1}
          step={0.01}
          value={opacity}
          onValueChanged={(value) => change({ opacity: value })}
        />
      </StyleLine>
      {graph?.subType !== "wireframe" && (
        <StyleLine label="Frame:">
          <CheckBox
            ariaLabel="Frame"
            checked={showFrame}
            onValueChanged={(isShown) => changeFrame({ showFrame: isShown })}
          />
          {showFrame && frameColor !== scaleColor && (
            <ColorSelect
              disableNoColor
              value={frameColor}
              requestPickerSettings={requestPickerSettings}
              onItemSelect={(color) => color && changeFrame({ frameColor: color })}
            />
          )}
          {showFrame && graph && (
            <CheckBox
              name="Scale Colors"
              checked={frameColor === scaleColor}
              onValueChanged={(usesScale) =>
                changeFrame({ frameColor: usesScale ? scaleColor : [74, 74, 74, 1] })
              }
            />
          )}
        </StyleLine>
      )}
      {graph && (
        <>
          <StyleLine label="Color Bar:">
            <CheckBox
              ariaLabel="Color Bar"
              checked={graph.showscale ?? false}
              onValueChanged={(showscale) => change({ showscale })}
            />
          </StyleLine>
          <StyleLine label="Floor Contours:">
            <CheckBox
              ariaLabel="Floor Contours"
              checked={graph.contours === "z"}
              onValueChanged={(isShown) => change({ contours: isShown ? "z" : "none" })}
            />
            {graph.contours === "z" && (
              <NumericInput
                ariaLabel="Number of Contours"
                style={{ width: 40 }}
                min={1}
                max={200}
                decimals={0}
                value={graph.contoursSteps ?? 40}
                onValueChanged={(contoursSteps) => change({ contoursSteps })}
              />
            )}
          </StyleLine>
        </>
      )}
      <LightingInputs
        lighting={lighting}
        onLightingChange={(changed) => change({ lighting: changed })}
      />
    </div>
  );
}
