/*
 * Shows checkboxes and font size selects for the settings that the labels of one figure share. It
 * keeps no state: the controls take their values from the data, and a change hands a copy of that
 * data with one field replaced to the parent.
 */
import type { ReactNode } from "react";
import { FontSizeSelect } from "../../fields/FontSizeSelect.tsx";
import type { MergedPageSettings } from "../../model/styles/pageSettingsDefaults.ts";
import { CheckBox } from "../../ui/controls/CheckBox.tsx";
import { figureLabelSizeSetting } from "../figureSettings.ts";
import type { ScientificFigureData } from "../types.ts";

interface FigureLabelSettingsProps {
  readonly data: ScientificFigureData;
  /**
   * Gives the selects their base sizes: mathFontSize for formulas, fontSize for text.
   */
  readonly pageSettings: MergedPageSettings;
  /**
   * Gets the whole data rather than a patch, so fields without a control here are carried over.
   */
  readonly onChange: (data: ScientificFigureData) => void;
}

/** What holds for all labels of a figure. */
export function FigureLabelSettings(props: FigureLabelSettingsProps): ReactNode {
  // Showing labels and leaving them unturned are stored as undefined, so showLabels becomes false
  // or undefined here and never true. The automatic layout is stored as the boolean itself and
  // counts as on only if it is exactly true; missing means off.
  const { data, onChange, pageSettings } = props;
  return (
    <div className="scientific-figure-label-settings">
      <CheckBox
        name="Show labels"
        checked={data.showLabels !== false}
        onValueChanged={(isShown) => onChange({ ...data, showLabels: isShown ? undefined : false })}
      />
      <CheckBox
        name="Keep labels apart automatically"
        checked={data.autoLabelLayout === true}
        onValueChanged={(autoLabelLayout) => onChange({ ...data, autoLabelLayout })}
      />
      <CheckBox
        name="Turn labels with the figure"
        checked={data.labelOrientation === "figure"}
        onValueChanged={(isTurned) =>
          onChange({ ...data, labelOrientation: isTurned ? "figure" : undefined })
        }
      />
      <div className="scientific-figure-control">
        <span aria-hidden="true">Size of formulas</span>
        <FontSizeSelect
          ariaLabel="Size of formulas"
          value={figureLabelSizeSetting(data, "math")}
          fontBaseSize={pageSettings.mathFontSize}
          requestFontSizeRatio={() => 1}
          onChange={(mathFontSize) => onChange({ ...data, mathFontSize })}
        />
      </div>
      <div className="scientific-figure-control">
        <span aria-hidden="true">Size of text</span>
        <FontSizeSelect
          ariaLabel="Size of text"
          value={figureLabelSizeSetting(data, "text")}
          fontBaseSize={pageSettings.fontSize}
          requestFontSizeRatio={() => 1}
          onChange={(textFontSize) => onChange({ ...data, textFontSize })}
        />
      </div>
    </div>
  );
}
