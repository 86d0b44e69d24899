/*
 * Edits the four margins of a page and the unit they share, and keeps no state of its own. An edit
 * builds a whole new PageMargin from the current props and hands it to onMarginInfoChanged; the
 * fields show it once the parent passes it back as marginInfo. A field reported as undefined
 * counts as 0.
 */
import type { LengthUnit, PageMargin } from "../../model/records/types.ts";
import { lengthUnits } from "../../model/styles/lengthUnits.ts";
import { NumericInput } from "../../ui/controls/NumericInput.tsx";
import "./documentSettings.css";
import { LengthUnitSelect } from "./LengthUnitSelect.tsx";

interface PageMarginEditorProps {
  readonly marginInfo: PageMargin;
  readonly onMarginInfoChanged: (margin: PageMargin) => void;
  readonly title?: string;
  readonly disabled?: boolean;
}

/**
 * The names serve as keys of PageMargin as well as endings of the CSS class names, so a renamed
 * side must change in the stylesheet too.
 */
const sides = ["left", "top", "right", "bottom"] as const;

/** A picture of a page with a field at each side. The numbers are in the margin's own unit. */
export function PageMarginEditor(props: PageMarginEditorProps) {
  const { marginInfo, onMarginInfoChanged, title = "Page Margin", disabled } = props;
  // The four numbers are converted together with the unit and reported in one call. A record with
  // the new unit beside an old number would describe a margin of another width.
  const changeUnit = (unit: LengthUnit) => {
    const convert = (value: number) => lengthUnits.convert(value, marginInfo.unit, unit);
    onMarginInfoChanged({
      left: convert(marginInfo.left),
      top: convert(marginInfo.top),
      right: convert(marginInfo.right),
      bottom: convert(marginInfo.bottom),
      unit,
    });
  };
  return (
    <div className="page-margins">
      <div className="page-margins-title">
        {title}
        <LengthUnitSelect
          ariaLabel={`${title} Unit`}
          unit={marginInfo.unit}
          disabled={disabled}
          onUnitChange={changeUnit}
        />
      </div>
      <div className="page-margins-picture">
        <div className="page-margins-content" />
        {sides.map((side) => (
          <NumericInput
            key={side}
            className={`page-margin-${side}`}
            ariaLabel={`${title} ${side}`}
            min={0}
            max={1000}
            step={1}
            decimals={2}
            disableSlider
            disabled={disabled}
            style={{ width: 52 }}
            value={marginInfo[side]}
            onValueChanged={(value = 0) => onMarginInfoChanged({ ...marginInfo, [side]: value })}
          />
        ))}
      </div>
    </div>
  );
}
