/*
 * Builds one table of tooltips when the module loads and looks texts up in it by the name of a
 * control. Shortcuts that have a label come from the key tables, so a label changed there changes
 * here too; the other texts are written out below.
 */
import { appEnvironment } from "../../model/environment/appEnvironment.ts";
import { commandKeyName, editorKeys, pageKeys } from "./commandKeys.ts";

const isMac = appEnvironment.isMac();

/**
 * Keys without a label add no entry. If two entries name the same control the later one wins, so a
 * text written out below would replace a label from the key tables.
 */
const texts: Readonly<Record<string, string>> = {
  ...Object.fromEntries(
    [...editorKeys, ...Object.values(pageKeys)].flatMap(({ label }) =>
      label ? [[label.control, isMac ? label.mac : label.other]] : [],
    ),
  ),

  "strike-through": "StrikeThrough",
  "font-size": "Font Sizes",
  "font-name": "Font Names",
  "math-font": "Math Font",
  displayStyle: "\\displaystyle mode",
  textStyle: "\\textstyle mode",
  "hyper-link": `Hyper Link (${commandKeyName}+K)`,

  mathnormal: "Font \\mathnormal",
  mathrm: "Font \\mathrm",
  mathit: "Font \\mathit",
  "math-boldsymbol": "Font \\boldsymbol",
  mathscr: "Font \\mathscr",
  mathfrak: "Font \\mathfrak",
  mathsf: "Font \\mathsf",
  mathtt: "Font \\mathtt",

  "decrease-indent": "Outdent",
  "increase-indent": "Indent",

  "find-replace": isMac ? "⌘+⌥+F" : "Ctrl+H",
  layout: "Layout",
  export: "Export To Latex",
  "open-autocomplete": "Open Suggestion Box (Shortcut: \\ )",
  "insert-diagram": "Add Diagram/Graph",
  "mx-align-left": "Align Left (Ctrl+Shift+L)",
  "mx-align-middle": "Align Middle (Ctrl+Shift+E)",
  "mx-align-right": "Align Right (Ctrl+Shift+R)",
};

/** What toolbars and menus tell of their keyboard shortcuts, as the user's system writes them. */
export const toolbarTooltips = {
  // An unknown control gets an empty text, so callers always have a string to show.
  getToolTipByKey: (key: string): string => texts[key] ?? "",
};
