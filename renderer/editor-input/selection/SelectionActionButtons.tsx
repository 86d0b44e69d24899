/*
 * Shows one button beside a selection made in math mode. Mounting or a new list of boxes starts a
 * timer of 300 milliseconds; when it runs, the place is worked out and stored in the state, and
 * the button is drawn there. Until then an earlier place stays in use.
 */
import { Component, type ReactNode } from "react";
import type { MathEditor } from "../../editor-view/editor/MathEditor.tsx";
import type { ZoomRect } from "../../editor-view/types.ts";
import { zoomRectGeometry } from "../../editor-view/zoomRectGeometry.ts";
import { scheduler } from "../../model/environment/scheduler.ts";
import { mathFontTables } from "../../model/fonts/mathFontTables.ts";
import { clamp } from "../../model/geometry/clamp.ts";
import { Button } from "../../ui/controls/Button.tsx";
import { domQuery } from "../../ui/dom/domQuery.ts";

interface SelectionActionButtonsProps {
  readonly editor: MathEditor;
  readonly rects: readonly ZoomRect[];
  readonly onEvaluate: () => void;
}

interface ButtonPlace {
  readonly left: number;
  readonly top: number;
}

/** How near to the edges of the visible page the button may come, in screen pixels. */
const pageMargin = 50;

/** Offers to compute the selected mathematics, once the selection has come to rest. */
export class SelectionActionButtons extends Component<
  SelectionActionButtonsProps,
  { readonly place: ButtonPlace | undefined }
> {
  override state = { place: undefined as ButtonPlace | undefined };
  private readonly timer = scheduler.createLaterRunObject("latest", 300);

  override componentDidMount(): void {
    this.placeLater();
  }

  override componentDidUpdate(previous: SelectionActionButtonsProps): void {
    // Lists are compared by identity, so drawing the parent again with the same list does not
    // start the timer.
    if (previous.rects !== this.props.rects) this.placeLater();
  }

  override componentWillUnmount(): void {
    this.timer.cancel();
  }

  private placeLater(): void {
    // The place is worked out when the timer runs, so it rests on the props and the layout of that
    // moment.
    this.timer.later(() => this.setState({ place: this.findPlace() }));
  }

  private findPlace(): ButtonPlace | undefined {
    const { editor, rects } = this.props;
    const [first] = rects;
    const [container] = domQuery.toElements(editor.getScrollSelector());
    // Storing undefined as the place hides the button.
    if (!first || !container || !editor.getContainerModel().isMathModeSelected()) return undefined;
    const page = container.getBoundingClientRect();
    const onScreen = rects.map(zoomRectGeometry.toAbsoluteRect);
    // With a page from 100 to 900, a value is kept between 150 and 850.
    const keepInside = (value: number, start: number, end: number) =>
      clamp(value, start + pageMargin, end - pageMargin);
    const anchor = {
      left: keepInside(zoomRectGeometry.toAbsoluteRect(first).right, page.left, page.right),
      top: keepInside(Math.min(...onScreen.map(({ top }) => top)), page.top, page.bottom),
    };
    // The limits are applied in screen coordinates, like the bounds of the page, and only then is
    // the point made relative again for the style. The shift by 20 and 25 below follows the limits
    // and is not limited itself.
    const { left, top } = zoomRectGeometry.toLeftTopRelative(anchor, first.zc);
    return { left: left - 20, top: top - 25 };
  }

  override render(): ReactNode {
    const { place } = this.state;
    // The boxes are checked too: they vanish at once when the selection is cleared, while the
    // stored place lasts until the timer runs.
    if (!place || this.props.rects.length === 0) return null;
    const fontFamily = mathFontTables.defaultMathUsageFamily();
    return (
      <div className="selection-actions" style={place}>
        <Button compact style={{ fontFamily }} title="Evaluate" onClick={this.props.onEvaluate}>
          fx
        </Button>
      </div>
    );
  }
}
