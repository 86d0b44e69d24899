/*
 * Draws a number as tally strokes in one SVG path and, while selected and editable, shows an input
 * for changing it. The stored number passes through getTallyCount and a clamp before layOutMarks
 * turns it into pixels; the input sends its value back as new block data.
 */
import type { ReactNode } from "react";
import { CompositeBlockView } from "../editor-view/CompositeBlockView.tsx";
import { reverseZoomStyles } from "../editor-view/reverseZoomStyles.ts";
import type { CompositeBlock } from "../model/records/types.ts";
import { NumericInput } from "../ui/controls/NumericInput.tsx";
import { pointerEvents } from "../ui/dom/pointerEvents.ts";
import "./grids/gridSettings.css";
import "./tallyMarks.css";

export interface TallyBlock extends CompositeBlock {
  readonly value?: number | undefined;
}

/**
 * Bounds both the input and the drawing, so a larger number from a document is still drawn as 50
 * strokes.
 */
const mostMarks = 50;

/** Older documents may lack the number. */
export const getTallyCount = (block: TallyBlock): number => block.value || 1;

export class TallyMarks extends CompositeBlockView<TallyBlock> {
  protected override readonly containerClassName = "tally-marks-symbols";

  protected override renderComponent(): ReactNode {
    // The stored number may be fractional or out of range: 2.7 draws 2 strokes, -3 draws 1 and 80
    // draws 50. The data itself is left as it was.
    const count = Math.min(Math.max(Math.floor(getTallyCount(this.props.data)), 1), mostMarks);
    const { height, path, stroke, width } = layOutMarks(count, this.getMathFontSizePixel());
    return (
      <>
        <svg width={width} height={height} aria-hidden="true">
          <path d={path} fill="none" stroke="currentColor" strokeWidth={stroke} />
        </svg>
        {this.isSelected() && this.getMtFuncs().allowEdit() && this.renderSettings()}
      </>
    );
  }

  /**
   * Mouse, focus and key events are stopped here, so that typing in the input does not also reach
   * the handlers of the surrounding editor.
   */
  private renderSettings(): ReactNode {
    const { data, onDataChanged } = this.props;
    return (
      <div
        className="grid-settings no-print"
        style={reverseZoomStyles.applyReverseZoomStyle(
          undefined,
          this.getDzContainer(),
          "left bottom",
        )}
        {...pointerEvents.getStopPropagationForFocusClickMouseDown()}
        onKeyDown={(event) => event.stopPropagation()}
      >
        Value:{" "}
        <NumericInput
          ariaLabel="Value"
          value={getTallyCount(data)}
          // Typed, it means the least that there is.
          min={0}
          max={mostMarks}
          decimals={0}
          defaultUnableToParseValue={1}
          disableSlider
          reportsTypedAtEnd
          style={{ width: 30 }}
          onValueChanged={(value) =>
            onDataChanged({ ...data, value: value || 1 }, { focusAcquired: true })
          }
        />
      </div>
    );
  }
}

/** All in pixels. Every fifth stroke crosses the four before it. */
function layOutMarks(count: number, fontSize: number) {
  // Rounded to steps of 0.2 pixels. A font size of 14 gives a stroke of 1, a spacing of 3.5, a
  // margin of 3 and a height of 13.
  const stroke = Math.round(fontSize / 14 / 0.2) * 0.2;
  const spacing = 3.5 * stroke;
  const margin = Math.round(fontSize / 5);
  const height = Math.round(0.9 * fontSize);
  // A group is four spacings wide, followed by a gap of a third of the font size. At size 14 the
  // first group starts at 3 and the second at 3 + 14 + 5 = 22.
  const startOf = (group: number) =>
    margin + 4 * spacing * group + Math.round((group * fontSize) / 3);
  const marks = Array.from({ length: count }, (_, index) => {
    const start = startOf(Math.floor(index / 5));
    const place = index % 5;
    if (place < 4) return `M${start + spacing * (place + 0.5)},0V${height}`;
    return `M${start - spacing / 2},${0.8 * height}L${start + 4.5 * spacing},${0.2 * height}`;
  });
  const last = count - 1;
  // The crossing stroke adds no column, hence the cap of 4. At size 14, seven marks end in the
  // second group with two columns: 22 + 7 + 3 = 32.
  const width = startOf(Math.floor(last / 5)) + spacing * Math.min(4, (last % 5) + 1) + margin;
  return { height, path: marks.join(""), stroke, width };
}
