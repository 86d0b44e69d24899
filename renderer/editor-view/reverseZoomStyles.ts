// Keeps small controls inside the zoomed document at their own size on the screen.
import type { CSSProperties } from "react";
import { appEnvironment } from "../model/environment/appEnvironment.ts";
import { mobileTabletScale } from "../ui/dom/mobileTabletScale.ts";

interface ReverseZoomOptions {
  /** Ratios, both ends included, at which the control zooms with the document. */
  readonly zoomIgnoreRange?: readonly [min: number, max: number];
  /** Added to the ratio when the document is zoomed in. */
  readonly zoomInDelta?: number;
}

type Zoom = { readonly zoomRatio: number };

export const reverseZoomStyles = {
  applyReverseZoomStyle(
    style: CSSProperties | undefined,
    zoom: Zoom,
    origin = "left top",
    { zoomIgnoreRange, zoomInDelta = 0 }: ReverseZoomOptions = {},
  ): CSSProperties | undefined {
    const ratio = zoom.zoomRatio;
    const [min, max] = zoomIgnoreRange ?? [1, 1];
    if (ratio === 1 || (min <= ratio && ratio <= max)) return style;
    const scale = 1 / (ratio > 1 ? ratio + zoomInDelta : ratio);
    return {
      ...style,
      transform: `${style?.transform ?? ""} scale(${scale})`,
      transformOrigin: origin,
    };
  },

  /** On a touch screen the unzoomed control is drawn larger. */
  applyReverseZoomStyleConsiderMobileScale(
    zoom: Zoom,
    origin?: string,
    options?: ReverseZoomOptions,
  ): CSSProperties | undefined {
    if (zoom.zoomRatio === 1 && appEnvironment.isMobileOrTablet()) {
      return { transform: mobileTabletScale.getSettingScaleTransform() };
    }
    return reverseZoomStyles.applyReverseZoomStyle(undefined, zoom, origin, options);
  },
};
