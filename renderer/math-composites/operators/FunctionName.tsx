/*
 * Renders a function name as upright text in the raw math font, with an optional lowered part
 * behind it. Both come from the name table, looked up by the text of the block.
 */
import type { ReactNode } from "react";
import { CompositeBlockView } from "../../editor-view/CompositeBlockView.tsx";
import { layoutConstants } from "../../editor-view/layoutConstants.ts";
import { lineMetricInfo } from "../../editor-view/lines/lineMetricInfo.ts";
import { mathFontTables } from "../../model/fonts/mathFontTables.ts";
import { functionNames } from "./functionNames.ts";
import "../elements.ts";
import "./names.css";

/** An upright name without elements. */
export class FunctionName extends CompositeBlockView {
  protected override readonly containerClassName = "constant-text";

  protected override renderComponent(): ReactNode {
    const { customDataStr, data, stripInfo } = this.props;
    // A command not in the table shows an empty name instead of failing.
    const { lowered, shown = "" } = functionNames.get(data.text) ?? {};
    const metrics = lineMetricInfo.fillMetricsForTextBlock(shown);
    const { lowerSmallMarginBottomEm, upperSmallMarginTopEm } = layoutConstants;
    // A side gets its special margin only if stripping is requested there and no character reaches
    // that way. A lowered part occupies the space below, so it rules out the bottom margin
    // whatever the letters are.
    const isTopFree = stripInfo?.stripUp && !metrics.haveUpperChar;
    const isBottomFree = stripInfo?.stripDown && !metrics.haveLowerChar && !lowered;
    return (
      <constant-text
        className={customDataStr}
        style={{
          fontFamily: mathFontTables.mathFontFamilyFromKey(
            "raw",
            this.context.baseMathModeFontFamily,
          ),
          fontStyle: "normal",
          ...(isTopFree && { marginTop: this.getRoundEmStr(upperSmallMarginTopEm) }),
          ...(isBottomFree && { marginBottom: this.getRoundEmStr(lowerSmallMarginBottomEm) }),
        }}
      >
        {shown}
        {lowered && <ct-index>{lowered}</ct-index>}
      </constant-text>
    );
  }
}
