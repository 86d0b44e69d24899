/*
 * Asks the environment at each call, so nothing is remembered; outside the touch layout the scale
 * is 1 and the transform undefined.
 */
import { appEnvironment } from "../../model/environment/appEnvironment.ts";
import { classNames } from "./classNames.ts";

/** The larger sizes of the touch layout. */
export const mobileTabletScale = {
  addMobileTabletClssIfRequired: (names?: string) =>
    classNames(names, appEnvironment.isMobileOrTablet() && "mobile-tablet"),
  autocompleteItemsScale: () => (appEnvironment.isMobileOrTablet() ? 1.2 : 1),
  getSettingScaleTransform: () => (appEnvironment.isMobileOrTablet() ? "scale(1.3)" : undefined),
};
