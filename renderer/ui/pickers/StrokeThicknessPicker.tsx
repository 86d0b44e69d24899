/*
 * Shows the current thickness as a sample line between two chevrons, and a list of lines to choose
 * from. The class fills in the drawing hooks of its expandable base class, which also supplies the
 * handling of a selected item. Sample and list read the value through the same method, so they
 * agree on what a missing value means.
 */
import {
  ExpandableComponent,
  type ExpandableProps,
  type ExpandableState,
} from "../controls/ExpandableComponent.tsx";
import "./ColorPicker.css";
import { ItemOptions } from "../controls/ItemOptions.tsx";
import { classNames } from "../dom/classNames.ts";
import "./StrokeThicknessPicker.css";

interface StrokeThicknessPickerProps extends ExpandableProps<number> {
  /** In pixels; 1 when left out. */
  value?: number | undefined;
  /** A selection of several thicknesses: none is shown. */
  showEmpty?: boolean;
  /**
   * Puts 0.5 in front of the whole thicknesses.
   */
  supportHalfPixel?: boolean;
}

const thicknesses = [1, 2, 3, 4, 5, 6, 7, 8];

export class StrokeThicknessPicker extends ExpandableComponent<StrokeThicknessPickerProps> {
  override closedOnEscape = true;
  override title = "Stroke Thickness";

  override getComponentClassName() {
    return "thickness";
  }

  /**
   * Adds the props of this picker to what the base class compares. A new prop that affects the
   * drawing belongs here too, or a change of it alone may leave the old picture.
   */
  override shouldComponentUpdate(
    props: Readonly<StrokeThicknessPickerProps>,
    state: Readonly<ExpandableState>,
  ): boolean {
    return (
      super.shouldComponentUpdate(props, state) ||
      props.showEmpty !== this.props.showEmpty ||
      props.value !== this.props.value
    );
  }

  getThickness(): number {
    // `||` makes 0 count as 1 as well, not just a missing value.
    return this.props.value || 1;
  }

  override renderExpandComponent() {
    const choices = this.props.supportHalfPixel ? [0.5, ...thicknesses] : thicknesses;
    return (
      <ItemOptions onHtmlRef={this.registerExpandContainer} style={this.getSuggestExpandStyle()}>
        {choices.map((thickness) => (
          <item-option
            key={thickness}
            role="button"
            aria-label={`${thickness} px`}
            className={this.getItemOptionClss(thickness)}
            onMouseDown={(event) => this.onItemSelect(thickness, event)}
          >
            <svg width="40" height="20" aria-hidden="true">
              <path d="M3 10h34" stroke="currentColor" strokeWidth={thickness} />
            </svg>
          </item-option>
        ))}
      </ItemOptions>
    );
  }

  private getItemOptionClss(thickness: number) {
    // A mixed selection marks nothing even if a value is given. A value outside the list, such as
    // 2.5, marks nothing either.
    const isSelected = !this.props.showEmpty && thickness === this.getThickness();
    return classNames("thickness-option", isSelected && "selected");
  }

  override renderComponent() {
    const thickness = this.getThickness();
    const { showEmpty } = this.props;
    // Both chevrons touch the line, so they part as it grows.
    const gap = Math.max(thickness / 2, 1);
    // At thickness 8 the gap is 4: the line covers y 8 to 16 and the chevrons have their points at
    // 7 and 17. Up to thickness 2 the gap stays 1, with the points at 10 and 14.
    return (
      <item className="setting" style={{ width: 26 }}>
        <thickness>
          <svg className="thickness" width="26" height="24" fill="none" aria-hidden="true">
            <path
              d="M2 12h22"
              stroke={showEmpty ? "transparent" : "currentColor"}
              strokeWidth={showEmpty ? 3 : thickness}
            />
            <path
              d={`M9 ${7 - gap}L13 ${11 - gap}L17 ${7 - gap}M9 ${17 + gap}L13 ${13 + gap}L17 ${17 + gap}`}
              stroke="var(--ui-text-muted)"
            />
          </svg>
        </thickness>
      </item>
    );
  }
}
