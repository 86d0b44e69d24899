import type { Point } from "../../model/records/types.ts";
import type { LabelAnchor, LabelEditorModel } from "../types.ts";
import { anchorGeometry, anchorSides, type LabelBox } from "./anchorGeometry.ts";

/** How a label's element is placed so that its anchor stands on the label's point. */
export const anchorLayout = {
  getAnchorTranslate(anchor: LabelAnchor | undefined): string {
    const [sideX, sideY] = anchorSides[anchor ?? "center"] ?? anchorSides.center;
    return `translate(${-50 * (sideX + 1)}%, ${-50 * (sideY + 1)}%)`;
  },

  /** The point for another anchor with which the label stays where it is. */
  repositionForAnchorChange(
    { shape }: Pick<LabelEditorModel, "shape">,
    anchor: LabelAnchor | undefined,
    { offsetWidth, offsetHeight }: LabelBox,
  ): Point {
    const size = [offsetWidth, offsetHeight] as const;
    const { data } = shape;
    const center = anchorGeometry.calculateCenterPointWithWh(data.p, shape.anchor, ...size, data);
    return anchorGeometry.getSamplePosition(anchor, ...size, data, center);
  },
};
