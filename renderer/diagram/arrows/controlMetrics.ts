import { appEnvironment } from "../../model/environment/appEnvironment.ts";

const metric = (desktop: number, touch: number) => () =>
  appEnvironment.isMobileOrTablet() ? touch : desktop;

/** Sizes and distances of handles in screen pixels; a finger needs more than a mouse. */
export const controlMetrics = {
  skewControlDistance: metric(12, 26),
  rotateControlDistance: metric(20, 28),
  hiddenSelectLineWidth: metric(6, 10),
  getRotationRadius: metric(5, 7),
  getRectControlSize: metric(8, 16),
};
