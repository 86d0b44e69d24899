/*
 * Offers the layouts of a division as a grid of pictures behind a settings bulb. Choosing takes
 * two steps: selecting moves a highlight kept in the panel's state, and only a commit hands the
 * layout to the owner through onSelect. The new layout then returns as a prop, which the highlight
 * follows.
 */
import { Component, type ReactNode } from "react";
import { SettingsBulb } from "../../editor-view/SettingsBulb.tsx";
import type { DocZoomContainer } from "../../editor-view/types.ts";
import { GroupedItemGrid } from "../../ui/controls/GroupedItemGrid.tsx";
import { pointerEvents } from "../../ui/dom/pointerEvents.ts";
import "../elements.ts";
import { LongDivisionLayoutIcon } from "./LongDivisionLayoutIcon.tsx";
import { type LayoutName, layoutNames } from "./longDivisionNames.ts";
import "./longDivision.css";

/**
 * The applied layout belongs to the owner; the panel never changes it itself.
 */
interface LongDivisionLayoutPickerProps {
  readonly layout: LayoutName;
  readonly zoom: DocZoomContainer;
  readonly onSelect: (layout: LayoutName) => void;
}

/**
 * The same object stands in the list of groups and in the selection.
 */
const group = { name: "root", items: layoutNames };

/** The bulb that offers the ways to write a division. */
export function LongDivisionLayoutPicker(props: LongDivisionLayoutPickerProps): ReactNode {
  return (
    <SettingsBulb
      smaller
      closeOnClickOutside
      appliedDzContainer={props.zoom}
      reversedScaleDZOrigin="right bottom"
      style={{ top: -20, left: -24 }}
    >
      <LayoutPanel {...props} />
    </SettingsBulb>
  );
}

class LayoutPanel extends Component<
  LongDivisionLayoutPickerProps,
  { readonly highlighted: LayoutName }
> {
  /**
   * The highlight starts on the applied layout.
   */
  override state = { highlighted: this.props.layout };

  override componentDidUpdate({ layout }: LongDivisionLayoutPickerProps): void {
    // Compares the old prop with the new one, not with the highlight, which would otherwise jump
    // back with each step through the grid.
    if (layout !== this.props.layout) this.setState({ highlighted: this.props.layout });
  }

  override render(): ReactNode {
    // The panel is scaled against the zoom: at a zoomRatio of 2 it gets the scale 0.5.
    const { onSelect, zoom } = this.props;
    return (
      <setting
        className="grid-settings division-layouts no-print"
        style={{ scale: 1 / zoom.zoomRatio }}
        onMouseDown={pointerEvents.focusAndCursorSelectAcquired}
        onDoubleClick={pointerEvents.onDoubleClickStopPropagation}
      >
        <GroupedItemGrid
          ariaLabel="Layout of the division"
          groups={[group]}
          numberOfItemsPerLine={5}
          selected={{ group, item: this.state.highlighted }}
          onSelect={({ item }) => this.setState({ highlighted: item })}
          onCommit={({ item }) => onSelect(item)}
          renderItem={(item) => <LongDivisionLayoutIcon layout={item} />}
        />
      </setting>
    );
  }
}
