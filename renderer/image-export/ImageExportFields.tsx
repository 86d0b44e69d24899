/*
 * Draws the controls for the options of a picture and keeps no state of its own. Values come in
 * through the state, and each control reports just the key it changes, which the owner merges into
 * its state. Which controls appear depends on the image type and on whether the picture is of a
 * diagram.
 */
import type { ReactNode } from "react";
import { CheckBox } from "../ui/controls/CheckBox.tsx";
import { NumericInput } from "../ui/controls/NumericInput.tsx";
import { RadioButton } from "../ui/controls/RadioButton.tsx";
import type { ImageExportState } from "./types.ts";

interface ImageExportFieldsProps {
  readonly state: ImageExportState;
  /**
   * Swaps the padding field for the grid choice and adds a line to the PDF note.
   */
  readonly isDiagram?: boolean;
  /**
   * Gets a partial state, such as { scale: 2 }. The owner must merge it, because replacing the
   * whole state would lose the other options.
   */
  readonly onChange: (change: Partial<ImageExportState>) => void;
}

const imageTypes = ["SVG", "PNG", "PDF"] as const;
/**
 * Offered for PNG only. The chosen scale stays in the state while another type is selected, so it
 * is back when the user returns to PNG.
 */
const scales = [1, 2, 3, 4];
/**
 * Padding runs from 0 to this, in whole pixels; a missing value is reported as 0.
 */
const largestPadding = 500;

/** What the user can choose for a picture. */
export function ImageExportFields({
  isDiagram,
  onChange,
  state,
}: ImageExportFieldsProps): ReactNode {
  const { imageType, padding, scale, transparent } = state;
  // The one check box at the end stands for two separate options. Ticking it under PDF leaves the
  // value for SVG and PNG alone, so the tick can change when the user switches the type.
  const thicknessKey =
    imageType === "PDF" ? "vectorTextNoExtraBorderForPdf" : "vectorTextNoExtraBorder";
  return (
    <>
      <div className="image-export-row">
        <div role="radiogroup" aria-label="Image type" className="image-export-choices">
          {imageTypes.map((type) => (
            <RadioButton
              key={type}
              name="image-type"
              value={type}
              label={type}
              checked={imageType === type}
              onSelect={() => onChange({ imageType: type })}
            />
          ))}
        </div>
        {imageType === "PNG" && (
          <div role="radiogroup" aria-label="Scale" className="image-export-choices">
            {scales.map((factor) => (
              <RadioButton
                key={factor}
                name="image-scale"
                value={factor}
                label={`${factor}x`}
                checked={scale === factor}
                onSelect={() => onChange({ scale: factor })}
              />
            ))}
          </div>
        )}
        {imageType === "PDF" && (
          <div className="image-export-note">
            Note:
            <br />- Pdf Export only supports text in alphabet;
            {isDiagram && (
              <>
                <br />- Drop Shadow effect does not support;
              </>
            )}
          </div>
        )}
      </div>
      <div className="image-export-row">
        <CheckBox
          name="Background Transparent"
          checked={transparent}
          onValueChanged={(checked) => onChange({ transparent: checked })}
        />
        {isDiagram ? (
          <CheckBox
            name="No Grid"
            checked={state.noGrid}
            onValueChanged={(checked) => onChange({ noGrid: checked })}
          />
        ) : (
          <span className="image-export-padding">
            Padding:
            <NumericInput
              ariaLabel="Padding"
              value={padding}
              min={0}
              max={largestPadding}
              decimals={0}
              defaultUnableToParseValue={0}
              disableSlider
              style={{ width: 40 }}
              onValueChanged={(value = 0) => onChange({ padding: value })}
            />
            px
          </span>
        )}
      </div>
      <CheckBox
        name="Disable Thicker Math Text (should check this option for PDF)"
        checked={state[thicknessKey]}
        onValueChanged={(checked) => onChange({ [thicknessKey]: checked })}
      />
    </>
  );
}
