/*
 * Lays clickable strips over a rendered array, one for each place where a rule can stand, and
 * reports the new list of rules when one is clicked. It keeps no list of its own: the rules come
 * in as props and go out through the callbacks, so a click shows only once the parent passes the
 * new list back. Places are measured from the live table at each render, which means the array has
 * to be in the document first.
 */
import { Component, type ReactNode } from "react";
import type { DocZoomContainer } from "../../editor-view/types.ts";
import { zoomRectGeometry } from "../../editor-view/zoomRectGeometry.ts";
import { classNames } from "../../ui/dom/classNames.ts";
import { getComputedFontSize } from "../../ui/dom/elementGeometry.ts";
import { type KeyInfo, keydownStack } from "../../ui/dom/keydownStack.ts";
import { onPressOutside } from "../../ui/dom/onPressOutside.ts";
import { pointerEvents } from "../../ui/dom/pointerEvents.ts";
import "../elements.ts";
import "./arrayBorderDesign.css";

interface ArrayBorderDesignProps {
  readonly matrix: HTMLElement;
  readonly zoom: DocZoomContainer;
  readonly hLines: readonly number[];
  readonly vLines: readonly number[];
  readonly onHLineChanged: (rules: readonly number[]) => void;
  readonly onVLineChanged: (rules: readonly number[]) => void;
  readonly onClose: () => void;
}

/** A place for a rule, in pixels from the corner of the grid. */
interface Strip {
  readonly left: number;
  readonly top: number;
  readonly width: number;
  readonly height: number;
}

/** Covers an array with a strip for each possible rule; a click switches the rule. A press beside
 * the array or Escape ends it. */
export class ArrayBorderDesign extends Component<ArrayBorderDesignProps> {
  private stopWatching: (() => void) | undefined;

  override componentDidMount(): void {
    // Mounting and unmounting pass the same function, which an arrow function in a field
    // guarantees; a new closure at either place could not be matched with the other.
    keydownStack.stack(this.closeOnEscape);
    // The watcher gets the array and callback as they are at mounting, whereas the Escape handler
    // reads the current props on each key.
    this.stopWatching = onPressOutside(this.props.matrix, this.props.onClose);
  }

  override componentWillUnmount(): void {
    keydownStack.remove(this.closeOnEscape);
    this.stopWatching?.();
  }

  private readonly closeOnEscape = (info: KeyInfo): void => {
    if (info.event.key !== "Escape") return;
    // Set for Escape alone; other keys leave before this line and stay available to other
    // handlers.
    info.stopOther = true;
    this.props.onClose();
  };

  override render(): ReactNode {
    const { hLines, onHLineChanged, onVLineChanged, vLines } = this.props;
    const { horizontal, vertical } = this.measureStrips();
    return (
      <border-design
        className="no-print"
        {...pointerEvents.getStopPropagationForFocusClickMouseDown()}
      >
        {horizontal.map((strip, rule) =>
          renderStrip("horizontal-line", strip, rule, hLines, onHLineChanged),
        )}
        {vertical.map((strip, rule) =>
          renderStrip("vertical-line", strip, rule, vLines, onVLineChanged),
        )}
      </border-design>
    );
  }

  private measureStrips(): { horizontal: readonly Strip[]; vertical: readonly Strip[] } {
    const { matrix, zoom } = this.props;
    // The strips are placed relative to the array's own corner, so the rows and cells are measured
    // against this rectangle.
    const origin = zoomRectGeometry.getBCRect(matrix, zoom);
    const measure = (element: Element) => zoomRectGeometry.getBCRectToRect(element, origin);
    const thickness = getComputedFontSize(matrix) / 3;
    const rows = [...(matrix.querySelector("tbody")?.children ?? [])].map(measure);
    // The cells of the first row stand for all columns.
    const cells = [...(matrix.querySelector("tr")?.children ?? [])].map(measure);
    const [firstRow, lastRow] = [rows[0], rows.at(-1)];
    const lastCell = cells.at(-1);
    // A table without rows or cells has nothing to measure, so no strips are drawn.
    if (!firstRow || !lastRow || !lastCell) return { horizontal: [], vertical: [] };
    // There is one more strip than rows or columns, for the far edge, and each is centred on its
    // line. With a font size of 12 the thickness is 4; rows with tops 0 and 20 and a last bottom
    // of 40 give strips at -2, 18 and 38, as rules 0, 1 and 2.
    return {
      horizontal: [...rows.map(({ top }) => top), lastRow.bottom].map((top) => ({
        left: firstRow.left,
        top: top - thickness / 2,
        width: firstRow.right - firstRow.left,
        height: thickness,
      })),
      vertical: [...cells.map(({ left }) => left), lastCell.right].map((left) => ({
        left: left - thickness / 2,
        top: firstRow.top,
        width: thickness,
        height: lastRow.bottom - firstRow.top,
      })),
    };
  }
}

function renderStrip(
  className: string,
  strip: Strip,
  rule: number,
  rules: readonly number[],
  onChanged: (rules: readonly number[]) => void,
): ReactNode {
  const isOn = rules.includes(rule);
  // A new rule goes to the end, so the list is not sorted: switching on 1 in [0, 2] gives [0, 2,
  // 1], and switching off 0 gives [2]. A new array is made each time, and the one from the props
  // stays unchanged.
  const toggled = isOn ? rules.filter((other) => other !== rule) : [...rules, rule];
  return (
    <border-line
      key={`${className}${rule}`}
      className={classNames(className, isOn && "enabled")}
      style={strip}
      onClick={() => onChanged(toggled)}
    />
  );
}
