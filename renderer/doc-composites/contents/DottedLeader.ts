import { editAreaDom } from "../../editor-view/editAreaDom.ts";
import type { DocZoomContainer } from "../../editor-view/types.ts";
import { zoomRectGeometry } from "../../editor-view/zoomRectGeometry.ts";
import { rounding } from "../../model/geometry/rounding.ts";
import { drawSvgPath } from "../svgPath.ts";

const gap = 5;

/** The dots between an entry of a table of contents and its page number. */
export const DottedLeader = {
  /** From the placeholder to the page number, which is the element behind it. */
  generate(placeholder: HTMLElement, zoom: DocZoomContainer): void {
    const number = placeholder.nextElementSibling;
    if (!number?.parentElement) return;
    const own = zoomRectGeometry.getBCRect(placeholder, zoom);
    const target = zoomRectGeometry.getBCRect(number, zoom);
    const isRtl = editAreaDom.getTextDirection(number.parentElement) === "rtl";
    const start = isRtl ? own.right - own.left - gap : gap;
    const end = rounding.round2((isRtl ? target.right : target.left) - own.left);
    const isWrapped = isRtl ? end >= start : end <= start;
    drawSvgPath(
      placeholder,
      // Without a width nothing would be drawn, not even beside it.
      { width: String(Math.max(1, end)), height: "5" },
      {
        d: isWrapped ? "" : `M${start},5 L${end},5`,
        stroke: "currentColor",
        "stroke-dasharray": "1 2",
      },
    );
  },
};
