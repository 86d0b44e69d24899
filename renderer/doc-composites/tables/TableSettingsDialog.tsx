/*
 * Lets the user edit borders, padding and background of the selected cells together. The common
 * look is read once into the state, the controls change it only there, and the table itself stays
 * as it is until "OK", when `apply` builds a changed one and hands it to `onClose`. Fields in
 * which the cells differ hold the marker of `mixedValues` throughout, until the user sets them.
 */
import { Component, type ReactNode } from "react";
import { defaultCellPadding, type TableBlock } from "../../model/tables/tableBlock.ts";
import { NumericSlider } from "../../ui/controls/NumericSlider.tsx";
import { DialogFrame } from "../../ui/dialogs/DialogFrame.tsx";
import { modalService } from "../../ui/dialogs/modalService.tsx";
import { ColorSelect } from "../../ui/pickers/ColorSelect.tsx";
import type { ColorPickerSettings } from "../../ui/pickers/PresetColorPicker.tsx";
import { CellBordersSetting } from "./CellBordersSetting.tsx";
import { type CommonLook, cellStyles } from "./cellStyles.ts";
import { mixedValues } from "./mixedValues.ts";
import "./TableSettingsDialog.css";

interface TableSettingsDialogProps {
  readonly table: TableBlock;
  /** At least one. */
  readonly selectedKeys: readonly string[];
  readonly requestPickerSettings: () => ColorPickerSettings;
  /** With the changed table, or with nothing after "Cancel". */
  readonly onClose: (table?: TableBlock) => void;
}

interface TableSettingsDialogState {
  readonly cellStyle: CommonLook;
}

/**
 * Taken once for the module, so that each render uses the same component type and React keeps what
 * is mounted inside.
 */
const Modal = modalService.getModalDialog();
const { isMixedValue, specificValue } = mixedValues;

/** The look of one or many cells. A field in which they differ is empty and changes nothing. */
export class TableSettingsDialog extends Component<
  TableSettingsDialogProps,
  TableSettingsDialogState
> {
  /**
   * Later props don't reach this state, whereas `apply` reads the table and the keys of the moment
   * in which it runs.
   */
  override state: TableSettingsDialogState = {
    cellStyle: cellStyles.getCommonLook(this.props.table, this.props.selectedKeys),
  };

  /**
   * Replaces whole fields: new `borders` take the place of the old ones, so they must include the
   * sides that are to be kept. The updater form lets two changes in one batch both count.
   */
  private change(changed: CommonLook): void {
    this.setState(({ cellStyle }) => ({ cellStyle: { ...cellStyle, ...changed } }));
  }

  /**
   * With paddings of 0.5 and 1 the field is mixed, and each cell keeps its own; after entering 2,
   * both get 2. A common field is written even if nobody touched it, so when none of the cells has
   * a style, they receive the plain borders and the default padding explicitly.
   */
  private readonly apply = (): void => {
    const { onClose, selectedKeys, table } = this.props;
    onClose(cellStyles.applyLook(table, selectedKeys, this.state.cellStyle));
  };

  override render(): ReactNode {
    // Each may be undefined, mixed or a value. `specificValue` gives the controls a usable
    // fallback for the first two, and `showEmpty` keeps a mixed padding or background from looking
    // like that fallback. "No colour" is null, since undefined would count as no change when the
    // look is merged and leave the old colour in place.
    const { backgroundColor, borders, padding } = this.state.cellStyle;
    const { onClose, requestPickerSettings } = this.props;
    return (
      <Modal show>
        <DialogFrame
          show
          title="Table settings"
          size="medium"
          scroll="body"
          style={modalService.getCenterStyle()}
          okLabel="OK"
          onOk={this.apply}
          onCancel={() => onClose()}
        >
          <div className="table-settings">
            <CellBordersSetting
              cellBorders={specificValue(borders, undefined)}
              requestPickerSettings={requestPickerSettings}
              onChange={(changed) => this.change({ borders: changed })}
            />
            <div className="table-settings-row">
              <span>Padding: </span>
              <NumericSlider
                title="Padding"
                unit="em"
                value={specificValue(padding, defaultCellPadding)}
                showEmpty={isMixedValue(padding)}
                min={0}
                max={50}
                step={0.1}
                decimals={2}
                style={{ width: 36 }}
                disableSlider
                onValueChanged={(value) => value !== undefined && this.change({ padding: value })}
              />
            </div>
            <div className="table-settings-row">
              <span>Background: </span>
              <ColorSelect
                title="Background"
                value={specificValue(backgroundColor, "#FFF")}
                showEmpty={isMixedValue(backgroundColor)}
                noColorValue={null}
                requestPickerSettings={requestPickerSettings}
                preventCloseOnSelect
                onItemSelect={(color) => this.change({ backgroundColor: color })}
              />
            </div>
          </div>
        </DialogFrame>
      </Modal>
    );
  }
}
