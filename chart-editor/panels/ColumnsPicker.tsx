/*
 * Offers the columns as check boxes in a menu that stays open, and reports the complete new
 * selection at each click.
 */
import type { ChartDataSources } from "../../renderer/plot/charts/types.ts";
import { MenuButton } from "../../renderer/ui/menus/MenuButton.tsx";

interface ColumnsPickerProps {
  readonly ariaLabel: string;
  readonly disabled: boolean;
  readonly columns: readonly string[];
  readonly options: ChartDataSources["dataSourceOptions"];
  readonly onChange: (columns: readonly string[]) => void;
}

/** Several columns, in the order of the spreadsheet. */
export function ColumnsPicker(props: ColumnsPickerProps) {
  const { ariaLabel, columns, disabled, onChange, options } = props;
  // The selection is filtered from the options, which gives it their order and drops columns no
  // longer among them. With A and C chosen, clicking B gives A, B, C; clicking A instead gives C
  // alone.
  const toggle = (column: unknown) =>
    onChange(
      options
        .map(({ value }) => value)
        .filter((value) => columns.includes(value) !== (value === column)),
    );
  return (
    <MenuButton
      ariaLabel={ariaLabel}
      className="columns-picker"
      variant="normal"
      disabled={disabled}
      preventCloseOnSelect
      label={describe(columns)}
      containerStyle={{ maxHeight: 300, overflowY: "auto" }}
      items={options.map(({ label, value }) => ({
        value,
        display: label,
        isCheckBox: true,
        checked: columns.includes(value),
      }))}
      onItemSelect={toggle}
    />
  );
}

function describe(columns: readonly string[]): string {
  if (columns.length === 0) return "None";
  // Four or more columns show only the two ends, so A, B, C, D becomes "A … D".
  return columns.length > 3 ? `${columns[0]} … ${columns.at(-1)}` : columns.join(", ");
}
