/*
 * Shows a dialog with a row of colour swatches and a picker that edits the chosen one. Edits
 * collect in the component's state and reach the owner only when Ok hands the whole list to
 * onSave; Cancel drops them. The status field drives the progress display and the failure message
 * while that promise runs.
 */
import { Component, type ReactNode } from "react";
import { HexColorPicker } from "react-colorful";
import { colorUtils } from "../model/styles/colorUtils.ts";
import { Button } from "../ui/controls/Button.tsx";
import { DialogFrame } from "../ui/dialogs/DialogFrame.tsx";
import { modalService } from "../ui/dialogs/modalService.tsx";
import { defaultPresetColors } from "../ui/pickers/PresetColorPicker.tsx";
import "./ColorPresetManager.css";

interface ColorPresetManagerProps {
  /** The default ones when left out. */
  readonly presetColors: readonly string[] | undefined;
  /**
   * A rejection keeps the dialog open with a message, so the edited colours aren't lost.
   */
  readonly onSave: (colors: readonly string[]) => Promise<void>;
  readonly onCancel: () => void;
}

interface ColorPresetManagerState {
  readonly colors: readonly string[];
  /** The swatch that the picker changes. */
  readonly selectedPos: number;
  /**
   * Absent until the first save; "failed" stays until the next attempt sets "saving" again.
   */
  readonly status?: "saving" | "failed";
}

/** Replaces preset colours one by one; their number stays. */
export class ColorPresetManager extends Component<
  ColorPresetManagerProps,
  ColorPresetManagerState
> {
  /**
   * The props are read once, at creation; a later change of presetColors doesn't replace what is
   * being edited.
   */
  override state: ColorPresetManagerState = {
    colors: this.props.presetColors ?? defaultPresetColors,
    selectedPos: 0,
  };

  /**
   * The array is copied by with(), never written to, because it may be the shared default list or
   * the owner's own. With selectedPos 2, only the third colour differs in the copy.
   */
  private readonly changeColor = (color: string) =>
    this.setState(({ colors, selectedPos }) => ({ colors: colors.with(selectedPos, color) }));

  private readonly save = async () => {
    this.setState({ status: "saving" });
    try {
      // After success the status stays "saving", and nothing here closes the dialog: that is left
      // to the owner.
      await this.props.onSave(this.state.colors);
    } catch (error) {
      console.error(error);
      this.setState({ status: "failed" });
    }
  };

  override render(): ReactNode {
    const { colors, selectedPos, status } = this.state;
    // The picker works on hex text, while a preset may be written in another notation, so it is
    // converted for each render. The stored preset itself stays as it was until the picker changes
    // it.
    const color = colorUtils.colorToHex(colors[selectedPos] ?? "#000000", colorUtils.blackArr);
    return (
      <DialogFrame
        show
        title="Change Preset Color"
        size="medium"
        okLabel="Ok"
        style={{ ...modalService.getCenterStyle(), width: "auto", minWidth: 200, minHeight: 150 }}
        isProgressing={status === "saving"}
        message={status === "failed" && "The colors could not be saved. Please try again."}
        isMessageWarning
        onOk={this.save}
        onCancel={this.props.onCancel}
      >
        <div className="color-preset-manager">
          <div className="preset-swatches">
            {colors.map((preset, index) => (
              <button
                // biome-ignore lint/suspicious/noArrayIndexKey: a swatch is its place in the list
                key={index}
                type="button"
                title={preset}
                aria-pressed={index === selectedPos}
                style={{ background: preset }}
                onClick={() => this.setState({ selectedPos: index })}
              />
            ))}
          </div>
          <div className="preset-color-picker">
            <HexColorPicker color={color} onChange={this.changeColor} />
          </div>
          <Button compact onClick={() => this.setState({ colors: defaultPresetColors })}>
            Reset
          </Button>
        </div>
      </DialogFrame>
    );
  }
}
