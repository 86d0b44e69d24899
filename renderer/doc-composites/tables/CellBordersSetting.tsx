/*
 * Edits the borders of cells, either with one row for all four sides or with a row for each side.
 * The borders come in through props, and a change from a row's `BorderStyleEditor` is merged into
 * the sides that the row stands for and passed on whole to `onChange`. The component's own state
 * is just whether the sides are folded together.
 */
import { Component, type ReactNode } from "react";
import type { BorderStyle, CellBorders, CellSide } from "../../model/tables/tableBlock.ts";
import { Icon } from "../../ui/icons/icons.tsx";
import type { ColorPickerSettings } from "../../ui/pickers/PresetColorPicker.tsx";
import { BorderStyleEditor } from "./BorderStyleEditor.tsx";
import { type Mixable, mixedValues } from "./mixedValues.ts";

/**
 * Leaves out the symbol that `Mixable` allows in place of the whole value, so that sides can be
 * read by name.
 */
type MixableBorders = Exclude<Mixable<CellBorders>, symbol>;

interface CellBordersSettingProps {
  readonly cellBorders: MixableBorders | undefined;
  readonly onChange: (borders: MixableBorders) => void;
  readonly requestPickerSettings: () => ColorPickerSettings;
}

const sides = ["left", "top", "right", "bottom"] as const satisfies readonly CellSide[];
const sideNames = { left: "Left", top: "Top", right: "Right", bottom: "Bottom" } as const;

/** How the four sides are drawn: together, or each for itself. */
export class CellBordersSetting extends Component<
  CellBordersSettingProps,
  { readonly isTogether: boolean }
> {
  /**
   * Read once, when the component is created. Later changes of the borders neither fold nor unfold
   * the rows; the button does that.
   */
  override state = { isTogether: areSidesEqual(this.props.cellBorders) };

  private change(changedSides: readonly CellSide[], change: BorderStyle): void {
    const { cellBorders = {}, onChange } = this.props;
    // A side without a style starts from an empty one. With `["left"]` and `{ thickness: 2 }` only
    // the left side is merged; with all of `sides` the same change goes into four styles.
    const changed = changedSides.map((side) => [
      side,
      mixedValues.merge<unknown>(cellBorders[side] ?? {}, change),
    ]);
    // Sides that weren't changed are carried over as they were, so the owner gets a complete set.
    onChange({ ...cellBorders, ...Object.fromEntries(changed) });
  }

  override render(): ReactNode {
    const { cellBorders = {} } = this.props;
    const { isTogether } = this.state;
    return (
      <div className="cell-borders">
        <button
          type="button"
          aria-expanded={!isTogether}
          onClick={() => this.setState({ isTogether: !isTogether })}
        >
          <Icon name={isTogether ? "caret-right" : "caret-down"} />
          Borders
        </button>
        {isTogether
          ? this.renderRow(
              "4 Edges",
              sides,
              mixedValues.mixArr(sides.map((side) => cellBorders[side])) as Mixable<BorderStyle>,
            )
          : sides.map((side) => this.renderRow(sideNames[side], [side], cellBorders[side]))}
      </div>
    );
  }

  private renderRow(
    label: string,
    changedSides: readonly CellSide[],
    borderStyle: Mixable<BorderStyle | undefined>,
  ): ReactNode {
    // The `{}` fallback gives the editor an object to read its three fields from, even where the
    // side has no single style.
    return (
      <div className="cell-border-row" key={label}>
        <svg width="35" height="24" fill="none" stroke="var(--ui-border-strong)" aria-hidden="true">
          <path d="M14.5 2v10h12" />
        </svg>
        <span>{label}</span>
        <BorderStyleEditor
          label={label}
          borderStyle={mixedValues.specificValue(borderStyle, {})}
          onBorderStyleChange={(change) => this.change(changedSides, change)}
          requestPickerSettings={this.props.requestPickerSettings}
        />
      </div>
    );
  }
}

function areSidesEqual(borders: MixableBorders | undefined): boolean {
  // Comparing with the left side is enough: if three sides equal it, they equal one another.
  // Without borders there is nothing to tell apart, so the sides start folded.
  return !borders || sides.every((side) => mixedValues.compare(borders.left, borders[side]));
}
