/*
 * Shows the width of the table and of one selected column, and lets the user change both. It holds
 * no table: notifiy puts what the bus delivers into the state, and every control publishes a full
 * set of properties back to the bus. The table's view subscribes to the same bus and does the
 * actual edit.
 */
import { Component, type ReactNode } from "react";
import { CheckBox } from "../../ui/controls/CheckBox.tsx";
import { NumericSlider } from "../../ui/controls/NumericSlider.tsx";
import { RadioButton } from "../../ui/controls/RadioButton.tsx";
import {
  type TableProperties,
  type TablePropertiesHandler,
  tablePropertiesBus,
} from "./tablePropertiesBus.ts";

/** In centimetres, of a column that has had none. */
const firstWidth = 2;

const tableWidths = [
  { value: "grow", label: "Growing" },
  { value: "full-width", label: "Full Width" },
] as const;

/** The widths of the table and its selected column. */
export class LatexTablePropertiesPanel
  extends Component<object, TableProperties>
  implements TablePropertiesHandler
{
  /**
   * Stands until the first notification arrives with the real values.
   */
  override state: TableProperties = { tableWidth: "grow", columnWidth: "auto", columnIndex: 0 };

  override componentDidMount(): void {
    tablePropertiesBus.subscribeTablePropertiesHandler(this);
  }

  override componentWillUnmount(): void {
    tablePropertiesBus.unsubscribeTablePropertiesHandler();
  }

  notifiy(properties: TableProperties): void {
    if (properties !== this.state) this.setState(properties);
  }

  /**
   * The state isn't written here, only in notifiy. The merge keeps columnIndex, which tells the
   * table's view which column the width is for.
   */
  private change(changed: Partial<TableProperties>): void {
    tablePropertiesBus.changeData({ ...this.state, ...changed });
  }

  override render(): ReactNode {
    const { columnIndex, columnWidth, tableWidth } = this.state;
    // An undefined or zero width is ignored, so clearing the number changes nothing; the way back
    // to "auto" is the check box, and unticking that starts at 2 cm.
    const setWidth = (width: number | undefined) => width && this.change({ columnWidth: width });
    return (
      <div className="latex-table-properties">
        <b>Table Width:</b>
        {tableWidths.map(({ label, value }) => (
          <RadioButton
            key={value}
            name="latex-table-width"
            value={value}
            label={label}
            checked={tableWidth === value}
            onSelect={() => this.change({ tableWidth: value })}
          />
        ))}
        <b>Column Width:</b>
        <CheckBox
          name="Auto"
          checked={columnWidth === "auto"}
          onValueChanged={(isAuto) => this.change({ columnWidth: isAuto ? "auto" : firstWidth })}
        />
        {columnWidth !== "auto" && (
          <NumericSlider
            title="Column width"
            unit="cm"
            value={columnWidth}
            min={0.1}
            max={10}
            step={0.5}
            decimals={2}
            disableSlider
            style={{ width: 30, fontSize: 13 }}
            onValueChanging={setWidth}
            onValueChanged={setWidth}
          />
        )}
        <span>
          <b>Selected Column: </b>
          {columnIndex + 1}
        </span>
      </div>
    );
  }
}
