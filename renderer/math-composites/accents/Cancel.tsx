/*
 * Strikes content through with one or two lines laid over it. `MeasuredSvg` supplies the size,
 * `getStrokes` turns it into end points in pixels, and each stroke becomes a polyline. `Not`
 * reuses the rendering and replaces only the strokes and the stripping.
 */
import type { ReactNode } from "react";
import { CompositeBlockView } from "../../editor-view/CompositeBlockView.tsx";
import { modelQueries } from "../../model/records/modelQueries.ts";
import type { EditorModel, StripInfo } from "../../model/records/types.ts";
import { MeasuredSvg } from "../../symbols/glyphs/MeasuredSvg.tsx";
import { strokeWidthForFontSize } from "../../ui/dom/elementGeometry.ts";
import { ElementArea } from "../ElementArea.tsx";
import "../elements.ts";
import "./cancel.css";

/**
 * From the first point to the second, with y growing downwards as in SVG.
 */
type Stroke = readonly [x1: number, y1: number, x2: number, y2: number];

/** Strokes over the whole content, drawn once it has its size. */
export class Cancel extends CompositeBlockView {
  protected override readonly containerClassName: string = "cancel";

  /**
   * The inset shortens the strokes at top and bottom only; they still span the full width. At 40
   * by 20 with an inset of 5, the rising stroke runs from 40,5 to 0,15. A command other than
   * `\xcancel` and `\bcancel` gets the rising one.
   */
  protected getStrokes(width: number, height: number, fontSize: number): readonly Stroke[] {
    const inset = getInset(this.props.data.elements.value, fontSize);
    const rising: Stroke = [width, inset, 0, height - inset];
    const falling: Stroke = [0, inset, width, height - inset];
    const { text } = this.props.data;
    if (text === "\\xcancel") return [falling, rising];
    return text === "\\bcancel" ? [falling] : [rising];
  }

  /**
   * Stripping on one side is widened to both, so the content is stripped above and below or not at
   * all.
   */
  protected getStripInfo(): StripInfo | undefined {
    const { stripInfo } = this.props;
    const strips = Boolean(stripInfo?.stripUp || stripInfo?.stripDown);
    return { stripUp: strips, stripDown: strips };
  }

  /**
   * The whole block is passed as `changedData`, because the strokes depend on the command and the
   * content as well as on the size.
   */
  protected override renderComponent(): ReactNode {
    const { data, displayMode, fracLevel } = this.props;
    return (
      <cancel-symbol>
        <MeasuredSvg
          fixedContextHandler={this.context.fixedContextHandler}
          changedData={data}
          renderSvg={(width, height, fontSize) =>
            this.getStrokes(width, height, fontSize).map((stroke) => (
              <polyline
                key={stroke.join()}
                points={stroke.join(" ")}
                fill="none"
                stroke="currentColor"
                strokeWidth={strokeWidthForFontSize(fontSize)}
              />
            ))
          }
        />
        <ElementArea
          {...this.buildMetaDataFromName("value")}
          displayMode={displayMode}
          fracLevel={fracLevel}
          stripInfo={this.getStripInfo()}
        />
      </cancel-symbol>
    );
  }
}

/** A short steep stroke through the middle. */
export class Not extends Cancel {
  protected override readonly containerClassName = "not";

  /**
   * The stroke is centred and spans half the font size sideways, however wide the content is. At a
   * font size of 20 and a width of 30, `side` is 10 and the stroke runs from x 20 to x 10,
   * starting and ending 2 from the edges. Content narrower than half the font size makes `side`
   * negative, and the stroke then reaches out on both sides.
   */
  protected override getStrokes(width: number, height: number, fontSize: number): Stroke[] {
    const end = fontSize / 10;
    const side = (width - fontSize / 2) / 2;
    return [[width - side, end, side, height - end]];
  }

  protected override getStripInfo(): StripInfo | undefined {
    return this.getMergedStripInfoWithProps({ stripUp: true, stripDown: true });
  }
}

/** The strokes of longer content keep off the corners, where they would miss the letters. */
function getInset(editor: EditorModel | undefined, fontSize: number): number {
  // A single character is struck from corner to corner, and so is a missing value.
  if (!editor || modelQueries.isSingleCharEditor(editor)) return 0;
  // At a font size of 20, text of two characters gets an inset of 4, while longer text or other
  // content gets 5.
  const isShort =
    modelQueries.isEmptyOrOneTextEditor(editor) &&
    modelQueries.getTotalChar(editor.lines[0]?.blocks ?? []) <= 2;
  return fontSize / (isShort ? 5 : 4);
}
