import type { PlotAxisSettings, PlotAxisSettingValues } from "../types.ts";

type Key = keyof PlotAxisSettingValues;

/** What can't be seen without another part of the axis: a number stands at a tick. */
const needs: Partial<Record<Key, Key>> = {
  plotAxisNumering: "plotAxisShow",
  minorTickShow: "plotAxisShow",
  minorGridShow: "plotGridShow",
};

/** Showing a part shows what it needs, and hiding that hides the part. */
export function writeAxisSetting<Name extends Key>(
  axis: PlotAxisSettings | undefined,
  key: Name,
  value: PlotAxisSettingValues[Name],
): PlotAxisSettings {
  const settings: { [Setting in Key]?: PlotAxisSettingValues[Setting] } & Record<string, unknown> =
    { ...axis?.settings, [key]: value };
  const needed = needs[key];
  if (value === true && needed) Object.assign(settings, { [needed]: true });
  if (value === false) {
    const dependents = (Object.keys(needs) as Key[]).filter((name) => needs[name] === key);
    // What was never touched goes on following its default.
    for (const name of dependents) {
      if (settings[name] === true) Object.assign(settings, { [name]: false });
    }
  }
  return { ...axis, settings };
}
