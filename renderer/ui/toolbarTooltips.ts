import { appEnvironment } from "../model/appEnvironment.ts";

const isMac = appEnvironment.isMac();

const texts: Readonly<Record<string, string>> = {
  copy: isMac ? "⌘+C" : "Ctrl+C",
  cut: isMac ? "⌘+X" : "Ctrl+X",
};

/** What toolbars and menus tell of their keyboard shortcuts, as the user's system writes them. */
export const toolbarTooltips = {
  getToolTipByKey: (key: string): string => texts[key] ?? "",
};
