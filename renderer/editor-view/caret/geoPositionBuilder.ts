// Derives a position from a rectangle or another position, and takes it to screen coordinates.
import type { AbsZoomPos, ZoomPos, ZoomRect } from "../types.ts";

export const geoPositionBuilder = {
  fromPos({ left, top, zc }: ZoomPos) {
    // `extra` is added before scaling, so it is in the position's own units: a top of 10 with 5
    // extra, a ratio of 2 and a container top of 100 gives 130.
    const toTopAbsolute = (extra = 0) => (top + extra) * zc.zoomRatio + zc.getMtLefTop().top;
    return {
      get: (): ZoomPos => ({ left, top, zc }),
      deltaBuild: (dx: number, dy: number): ZoomPos => ({ left: left + dx, top: top + dy, zc }),
      toAbsolute: (): AbsZoomPos => ({
        absLeft: left * zc.zoomRatio + zc.getMtLefTop().left,
        absTop: toTopAbsolute(),
        zc,
      }),
      toTopAbsolute,
    };
  },

  fromRect(rect: ZoomRect) {
    return {
      pickBuild(
        horizontal: "left" | "middle" | "right",
        vertical: "top" | "middle" | "bottom",
        offset = { x: 0, y: 0 },
      ): ZoomPos {
        // The offset comes on top of the chosen edge: from 10 to 30, "middle" with an x of 3 gives
        // 23.
        const left = horizontal === "middle" ? (rect.left + rect.right) / 2 : rect[horizontal];
        const top = vertical === "middle" ? (rect.top + rect.bottom) / 2 : rect[vertical];
        return { left: left + offset.x, top: top + offset.y, zc: rect.zc };
      },
    };
  },
};
