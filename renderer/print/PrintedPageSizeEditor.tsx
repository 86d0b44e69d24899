/*
 * Edits a page size that the caller holds: each control reports a whole new size through the
 * callback and keeps nothing itself. A size without a preset counts as custom, and one without a
 * unit as pixels. The two number fields show the stored sides of a custom size, and otherwise the
 * page size that the print context gives, converted to the chosen unit.
 */
import type { ReactNode } from "react";
import { LengthUnitSelect } from "../format/documentSettings/LengthUnitSelect.tsx";
import type { PageOrientation, PrintedPageSize } from "../model/records/types.ts";
import { lengthUnits } from "../model/styles/lengthUnits.ts";
import { pageSizePresets } from "../model/styles/pageSizePresets.ts";
import { FormField, FormLayout } from "../ui/controls/formParts.tsx";
import { NumericInput } from "../ui/controls/NumericInput.tsx";
import { SelectBox } from "../ui/controls/SelectBox.tsx";
import type { PrintContext } from "./PrintContext.ts";

interface PrintedPageSizeEditorProps {
  readonly size: PrintedPageSize;
  readonly context: PrintContext;
  readonly onPrintedPageSizeChanged: (size: PrintedPageSize) => void;
}

const orientations: readonly { readonly key: PageOrientation; readonly value: string }[] = [
  { key: "portrait", value: "Portrait" },
  { key: "landscape", value: "Landscape" },
];
const presets = pageSizePresets.getSelectBoxItemsForPrint();

/** Paper and its orientation; the numbers can be changed where no preset gives them. */
export function PrintedPageSizeEditor(props: PrintedPageSizeEditorProps) {
  const { size, context, onPrintedPageSizeChanged } = props;
  const { presetSize = "custom", sizeUnit = "px" } = size;
  const isCustom = presetSize === "custom";
  // Merging over the old size keeps what a control doesn't touch: picking a preset leaves the
  // stored width and height in the object, so they show again after a return to custom.
  const change = (changed: Partial<PrintedPageSize>) =>
    onPrintedPageSizeChanged({ ...size, ...changed });
  // Both sides are converted from the old unit along with the change, so the paper keeps its real
  // size. A side that is missing or 0 is passed on as it is.
  const changeUnit = (unit: PrintedPageSize["sizeUnit"]) =>
    change({
      sizeUnit: unit,
      width: size.width && lengthUnits.convert(size.width, sizeUnit, unit),
      height: size.height && lengthUnits.convert(size.height, sizeUnit, unit),
    });
  const shown = context.pageSizePixel();
  // A custom size with a missing side falls back to the context's page, while a stored 0 is kept,
  // as only null and undefined fall through. An edit stores just its own side.
  const renderSide = (label: string, side: "width" | "height"): ReactNode => (
    <FormField label={label} labelWidth={90}>
      <NumericInput
        min={0}
        max={10_000}
        step={1}
        decimals={2}
        disableSlider
        disabled={!isCustom}
        style={{ width: 90 }}
        value={
          (isCustom ? size[side] : undefined) ?? lengthUnits.convert(shown[side], "px", sizeUnit)
        }
        onValueChanged={(value) => change({ [side]: value })}
      />
    </FormField>
  );
  // Orientation is locked for a custom size and for "whole-doc", yet still shows the stored
  // choice, or portrait if there is none.
  return (
    <div className="printed-page-size">
      <FormLayout>
        <FormField label="Paper:" labelWidth={90}>
          <SelectBox
            width={200}
            data={presets}
            value={presetSize}
            onChange={(key) => change({ presetSize: key })}
          />
        </FormField>
        <FormField label="Orientation:" labelWidth={90}>
          <SelectBox
            width={200}
            disabled={isCustom || presetSize === "whole-doc"}
            data={orientations}
            value={size.orientation ?? "portrait"}
            onChange={(orientation) => change({ orientation })}
          />
        </FormField>
        {renderSide("Width:", "width")}
        {renderSide("Height:", "height")}
        <FormField label="Unit:" labelWidth={90}>
          <LengthUnitSelect ariaLabel="Unit" unit={sizeUnit} onUnitChange={changeUnit} />
        </FormField>
      </FormLayout>
    </div>
  );
}
