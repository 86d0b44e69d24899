/*
 * Lets the user pick one of nine anchor positions for a label. The closed control draws the
 * current anchor as a dot in a small box, and the expanded part shows a three by three grid of the
 * same drawings. Opening, closing and reporting the choice are left to the base class, which gets
 * the pressed anchor through `onItemSelect`. The `anchors` table drives both the grid and the
 * place of the dot.
 */
import type { MouseEvent, ReactNode } from "react";
import type { LabelAnchor } from "../diagram/types.ts";
import {
  ExpandableComponent,
  type ExpandableProps,
  type ExpandableState,
} from "../ui/controls/ExpandableComponent.tsx";
import { ItemOptions } from "../ui/controls/ItemOptions.tsx";

/**
 * Rows run from top to bottom and names from left to right. `AnchorCell` finds its dot by these
 * positions, so moving a name here moves its dot as well.
 */
const anchors: readonly (readonly LabelAnchor[])[] = [
  ["left-top", "top", "top-right"],
  ["left", "center", "right"],
  ["bottom-left", "bottom", "right-bottom"],
];

interface TextAnchorPickerProps extends ExpandableProps<LabelAnchor> {
  readonly anchor: LabelAnchor;
}

/** The spot of a label that stays in place while its text grows. */
export class TextAnchorPicker extends ExpandableComponent<TextAnchorPickerProps> {
  override closedOnEscape = true;
  override title = "Text Anchor";

  override shouldComponentUpdate(
    props: Readonly<TextAnchorPickerProps>,
    state: Readonly<ExpandableState>,
  ): boolean {
    // The anchor is a prop added by this class, so it is compared here besides the base check.
    // Without it a changed anchor could leave the old dot on screen.
    return super.shouldComponentUpdate(props, state) || props.anchor !== this.props.anchor;
  }

  override renderComponent(): ReactNode {
    return (
      <item className="setting" style={{ width: 36 }}>
        <AnchorCell anchor={this.props.anchor} />
      </item>
    );
  }

  override renderExpandComponent(): ReactNode {
    return (
      <ItemOptions onHtmlRef={this.registerExpandContainer} style={this.getSuggestExpandStyle()}>
        <div className="anchor-choices">
          Select Text Anchor:
          {anchors.map((row) => (
            <pair-option key={row[0]}>
              {row.map((anchor) => (
                <item-option
                  key={anchor}
                  role="button"
                  aria-label={anchor}
                  className={anchor === this.props.anchor ? "selected" : ""}
                  style={{ width: 36, height: 26 }}
                  onMouseDown={(event: MouseEvent) => this.onItemSelect(anchor, event)}
                >
                  <AnchorCell anchor={anchor} />
                </item-option>
              ))}
            </pair-option>
          ))}
        </div>
      </ItemOptions>
    );
  }
}

function AnchorCell({ anchor }: { readonly anchor: LabelAnchor }): ReactNode {
  // `findIndex` gives -1 for a name in none of the rows, and `Math.max` turns that into the first
  // row.
  const row = Math.max(
    0,
    anchors.findIndex((names) => names.includes(anchor)),
  );
  // Row and column pick the centre of the dot: "right-bottom" is row 2, column 2, so the circle
  // stands at 25.5, 15.4.
  const column = anchors[row]?.indexOf(anchor) ?? 0;
  return (
    <svg className="anchor-cell" width="30" height="20" aria-hidden="true">
      <rect x="0.5" y="0.5" width="29" height="19" rx="2" />
      <circle cx={[4.5, 15, 25.5][column]} cy={[4.6, 10, 15.4][row]} r="4" />
    </svg>
  );
}
