/*
 * Shows the page width next to a button that opens a dialog for preset, unit, height and margin.
 * The component holds no copy of the size: each input merges its change into pageSizeSettings and
 * passes the result to onPageSizeChange, and the display follows when the owner sends the new
 * settings back. getShownSize fills in what the settings leave open, and both the display and the
 * changes of preset and unit start from its numbers. Closing merely hides the dialog, as there is
 * nothing left to save.
 */
import { Component, type ReactNode } from "react";
import type { LengthUnit, PageSize } from "../../model/records/types.ts";
import { lengthUnits } from "../../model/styles/lengthUnits.ts";
import { pageSizePresets, pageSizeValidator } from "../../model/styles/pageSizePresets.ts";
import { Button } from "../../ui/controls/Button.tsx";
import { NumericInput } from "../../ui/controls/NumericInput.tsx";
import { SelectBox } from "../../ui/controls/SelectBox.tsx";
import { DialogFrame } from "../../ui/dialogs/DialogFrame.tsx";
import { modalService } from "../../ui/dialogs/modalService.tsx";
import "./documentSettings.css";
import { LengthUnitSelect } from "./LengthUnitSelect.tsx";
import { PageMarginEditor } from "./PageMarginEditor.tsx";

interface DocumentSizeDialogProps {
  readonly pageSizeSettings: PageSize;
  /** What the page measures in pixels while the settings name no width. */
  readonly unsetWidth: number;
  readonly onPageSizeChange: (pageSize: PageSize) => void;
}

/**
 * Fetched once, outside render, so the component type stays the same; a changed type would make
 * React mount the dialog's content anew.
 */
const SizeLayer = modalService.getModalDialog();
/**
 * In pixels, like unsetWidth; it stands in while the settings name no height.
 */
const defaultHeight = 1122;
const presets = pageSizePresets.getSelectBoxItemsForDocumentWidth();

/** The page's width with a button for the dialog, which hands on each change at once. */
export class DocumentSizeDialog extends Component<
  DocumentSizeDialogProps,
  { readonly isOpen: boolean }
> {
  override state = { isOpen: false };

  private readonly close = () => this.setState({ isOpen: false });

  /** With the numbers as they show, in the page's own unit. */
  private getShownSize() {
    const { pageSizeSettings: size, unsetWidth } = this.props;
    // A page without a unit counts as measured in px.
    const { presetSize, sizeUnit: unit = "px" } = size;
    const ownWidth = size.width ?? lengthUnits.convert(unsetWidth, "px", unit);
    return {
      unit,
      width: pageSizePresets.widthFromKey(presetSize, ownWidth, unit, unit),
      height: pageSizePresets.heightFromKey(
        presetSize,
        size.height ?? lengthUnits.convert(defaultHeight, "px", unit),
        unit,
        unit,
      ),
    };
  }

  private change(changed: Partial<PageSize>) {
    // The changed fields win over the old ones, and fields not named keep their values. A field
    // given as undefined does overwrite, which is how renderNumber removes the preset.
    this.props.onPageSizeChange({ ...this.props.pageSizeSettings, ...changed });
  }

  private readonly changePreset = (presetSize: string) => {
    // The numbers on display go along with the new key, and the results are stored beside it, so
    // the settings name a width and a height even if they had none before.
    const { unit, width, height } = this.getShownSize();
    this.change({
      presetSize,
      width: pageSizePresets.widthFromKey(presetSize, width, unit, unit),
      height: pageSizePresets.heightFromKey(presetSize, height, unit, unit),
    });
  };

  private readonly changeUnit = (sizeUnit: LengthUnit) => {
    // Read before the change, because width and height must be converted from the old unit. Unit
    // and numbers go out in one change; separately, the old numbers would for a moment be read in
    // the new unit. From "px" to "cm" the page keeps its size and just the figures differ.
    const { unit, width, height } = this.getShownSize();
    this.change({
      sizeUnit,
      width: lengthUnits.convert(width, unit, sizeUnit),
      height: lengthUnits.convert(height, unit, sizeUnit),
    });
  };

  override render(): ReactNode {
    const { width, unit } = this.getShownSize();
    return (
      <>
        <span className="settings-value">
          Width: {width} {unit}
        </span>
        <Button
          aria-label="Configure Document Size"
          onClick={() => this.setState({ isOpen: true })}
        >
          Configure
        </Button>
        <SizeLayer show={this.state.isOpen}>{this.renderDialog()}</SizeLayer>
      </>
    );
  }

  private renderDialog(): ReactNode {
    const { pageSizeSettings: size } = this.props;
    const { width, height, unit } = this.getShownSize();
    // A missing preset, or one that the list doesn't offer, appears as "custom". That also decides
    // whether width and height can be typed: a listed preset locks both fields.
    const preset = presets.some(({ key }) => key === size.presetSize) ? size.presetSize : "custom";
    const problems = pageSizeValidator.validate({ ...size, width, height });
    return (
      <DialogFrame
        show
        title="Document size"
        size="medium"
        style={{ ...modalService.getCenterStyle(), width: 400 }}
        okLabel="Close"
        showCancel={false}
        isOkDisabled={problems.length > 0}
        onOk={this.close}
        onCancel={this.close}
      >
        <div className="settings-rows document-size">
          <div className="settings-row">
            <span>Preset:</span>
            <SelectBox
              width={202}
              ariaLabel="Preset"
              data={presets}
              value={preset}
              onChange={this.changePreset}
            />
          </div>
          <div className="settings-row">
            <span>Width:</span>
            {this.renderNumber("width", width, preset !== "custom")}
            <LengthUnitSelect ariaLabel="Unit" unit={unit} onUnitChange={this.changeUnit} />
          </div>
          <div className="settings-row">
            <span>Height:</span>
            {this.renderNumber("height", height, preset !== "custom")}
            <span>{unit}</span>
            <small>(specified for Print)</small>
          </div>
          <PageMarginEditor
            title="Document Margin"
            marginInfo={pageSizePresets.getMaringOrDefault(size.margin)}
            onMarginInfoChanged={(margin) => this.change({ margin })}
          />
          <div className="size-problems" role="status">
            {problems.slice(0, 2).map((problem) => (
              <div key={problem}>- {problem}</div>
            ))}
          </div>
        </div>
      </DialogFrame>
    );
  }

  /**
   * The number is stored as typed, in the page's current unit. Typing 500 as the width sends
   * presetSize undefined and width 500, while a stored height stays as it was. Dropping the preset
   * matters, since getShownSize passes its key along when it works out the numbers.
   */
  private renderNumber(side: "width" | "height", value: number, disabled: boolean): ReactNode {
    return (
      <NumericInput
        ariaLabel={side === "width" ? "Width" : "Height"}
        min={0}
        max={10_000}
        step={1}
        decimals={2}
        disableSlider
        disabled={disabled}
        style={{ width: 90 }}
        value={value}
        onValueChanged={(changed) => this.change({ presetSize: undefined, [side]: changed })}
      />
    );
  }
}
