/*
 * Draws boxes over the elements that a pending removal would take away and, in a table that can
 * lose columns too, a "Tab" label for the other choice. The route in the props leads to marks
 * found in the rendered document; their measured boxes go into the state, and render reads only
 * that state. Measuring needs elements that are already in the page, so it runs after mounting and
 * again after each change of the route. For a table, the settings bulb is hidden on mounting and
 * the function kept from that call runs on unmounting.
 */
import { Component, type ReactNode } from "react";
import type { MathEditor } from "../../editor-view/editor/MathEditor.tsx";
import { reverseZoomStyles } from "../../editor-view/reverseZoomStyles.ts";
import type { ZoomRect } from "../../editor-view/types.ts";
import { zoomRectGeometry } from "../../editor-view/zoomRectGeometry.ts";
import { modelQueries } from "../../model/records/modelQueries.ts";
import type { CursorRoute } from "../../model/records/types.ts";
import { classNames } from "../../ui/dom/classNames.ts";
import "./ConfirmDeleteOverlay.css";
import "../elements.ts";
import { hideSettingsBulb } from "./hideSettingsBulb.ts";
import { findRemovalMarks, type RemovalMark } from "./pendingRemovalMarks.ts";

interface ConfirmDeleteOverlayProps {
  readonly editor: MathEditor;
  readonly confirmDeleteInfo: CursorRoute;
  readonly isTabular: boolean;
  /** The table offers no removal of columns. */
  readonly rowOnly: boolean;
}

interface ConfirmDeleteOverlayState {
  readonly marks: readonly (RemovalMark & { readonly rect: ZoomRect })[];
}

/** Marks what the next Backspace or Delete removes. */
export class ConfirmDeleteOverlay extends Component<
  ConfirmDeleteOverlayProps,
  ConfirmDeleteOverlayState
> {
  override state: ConfirmDeleteOverlayState = { marks: [] };
  /**
   * Does nothing until a table's overlay has mounted, so unmounting can call it in every case.
   */
  private showBulb = () => {};

  override componentDidMount(): void {
    // The marks come from the return value because the state set in there may not be applied yet.
    const [first] = this.measure();
    if (this.props.isTabular) this.showBulb = hideSettingsBulb(first?.element);
  }

  override shouldComponentUpdate(
    next: ConfirmDeleteOverlayProps,
    nextState: ConfirmDeleteOverlayState,
  ): boolean {
    // Routes are compared by identity: a new object with equal content is measured again, while a
    // change of the other props alone draws nothing.
    return next.confirmDeleteInfo !== this.props.confirmDeleteInfo || nextState !== this.state;
  }

  override componentDidUpdate(previous: ConfirmDeleteOverlayProps): void {
    // Without this condition the state set by measuring would cause an update that measures again,
    // without end.
    if (previous.confirmDeleteInfo !== this.props.confirmDeleteInfo) this.measure();
  }

  override componentWillUnmount(): void {
    this.showBulb();
  }

  private measure(): readonly RemovalMark[] {
    const { confirmDeleteInfo, editor, rowOnly } = this.props;
    const root = editor.getEditorHtmlElement();
    const anchor = editor.getMathTypeHtmlElement();
    // The state is left alone here, so boxes drawn earlier stay.
    if (!root || !anchor) return [];
    const origin = zoomRectGeometry.getBCRect(anchor, editor.getDocZoomContainer());
    const marks = findRemovalMarks(root, confirmDeleteInfo, rowOnly).map((mark) => ({
      ...mark,
      rect: zoomRectGeometry.getBCRectToRect(mark.element, origin),
    }));
    this.setState({ marks });
    return marks;
  }

  override render(): ReactNode {
    const { marks } = this.state;
    if (marks.length === 0) return null;
    return (
      <remove-confirm-container>
        {marks.map(({ isPrimary, rect }, index) => (
          <confirm
            // biome-ignore lint/suspicious/noArrayIndexKey: a box has no identity but its place.
            key={index}
            className={classNames(isPrimary && "primary")}
            style={{
              left: rect.left,
              top: rect.top,
              width: zoomRectGeometry.widthOf(rect),
              height: zoomRectGeometry.heightOf(rect),
            }}
          >
            {" "}
          </confirm>
        ))}
        {this.renderSwitchKey()}
      </remove-confirm-container>
    );
  }

  /** Beside the row or over the column that would go in place of what is marked. */
  private renderSwitchKey(): ReactNode {
    const { confirmDeleteInfo, isTabular, rowOnly } = this.props;
    const alternative = this.state.marks.find(({ isAlternative }) => isAlternative)?.rect;
    if (!isTabular || rowOnly || !alternative) return null;
    // With a column marked, the alternative is a row: a box at left 100, top 50 puts the label at
    // 60, 50. With a row marked, it is a column, and the label goes to 100, 23.
    const isColumn = modelQueries.findLeafSelected(confirmDeleteInfo).columnDeleteSelected;
    const { left, top, zc } = alternative;
    const place = isColumn ? { left: left - 40, top } : { left, top: top - 27 };
    const origin = isColumn ? "right top" : "left bottom";
    return (
      <span
        className="row-column-key"
        style={reverseZoomStyles.applyReverseZoomStyle(place, zc, origin)}
      >
        Tab
      </span>
    );
  }
}
