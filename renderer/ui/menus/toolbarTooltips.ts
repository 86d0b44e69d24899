import { appEnvironment } from "../../model/environment/appEnvironment.ts";

const isMac = appEnvironment.isMac();

const texts: Readonly<Record<string, string>> = {
  copy: isMac ? "⌘+C" : "Ctrl+C",
  cut: isMac ? "⌘+X" : "Ctrl+X",
  paste: isMac ? "⌘+V" : "Ctrl+V",
  undo: isMac ? "⌘+Z" : "Ctrl+Z",
  redo: isMac ? "⌘+⇧+Z" : "Ctrl+Y",

  bold: isMac ? "Bold (⌘+B)" : "Bold (Ctrl + B)",
  italic: isMac ? "Italic (⌘ + I)" : "Italic (Ctrl + I)",
  underline: isMac ? "Underline (⌘+U)" : "Underline (Ctrl + U)",
  "strike-through": "StrikeThrough",
  "font-size": "Font Sizes",
  "font-name": "Font Names",
  "math-font": "Math Font",
  displayStyle: "\\displaystyle mode",
  textStyle: "\\textstyle mode",
  "hyper-link": isMac ? "Hyper Link (Cmd+K)" : "Hyper Link (Ctrl+K)",

  mathnormal: "Font \\mathnormal",
  mathrm: "Font \\mathrm",
  mathbf: isMac ? "Font \\mathbf (⌘+B)" : "Font \\mathbf (Ctrl+B)",
  mathit: "Font \\mathit",
  mathbb: isMac ? "Font \\mathbb (⌘+Shift+B)" : "Font \\mathbb (Ctrl+Shift+B)",
  "math-boldsymbol": "Font \\boldsymbol",
  mathcal: isMac ? "Font \\mathcal (⌘+Shift+C)" : "Font \\mathcal (Ctrl+Shift+C)",
  mathscr: "Font \\mathscr",
  mathfrak: "Font \\mathfrak",
  mathsf: "Font \\mathsf",
  mathtt: "Font \\mathtt",

  section: isMac ? "Section (⌘+Option+1)" : "Section (Ctrl+Alt+1)",
  "ordered-list": isMac ? "Ordered List (⌘+Shift+7)" : "Ordered List (Ctrl+Shift+7)",
  "unordered-list": isMac ? "UnOrdered List (⌘+Shift+8)" : "UnOrdered List (Ctrl+Shift+8)",
  "decrease-indent": "Outdent",
  "increase-indent": "Indent",
  "align-left": isMac ? "Align Left (⌘+Shift+L)" : "Align Left (Ctrl+Shift+L)",
  "align-middle": isMac ? "Align Middle (⌘+Shift+E)" : "Align Middle (Ctrl+Shift+E)",
  "align-right": isMac ? "Align Right (⌘+Shift+R)" : "Align Right (Ctrl+Shift+R)",
  "align-justify": isMac ? "Align Justify (⌘+Shift+J)" : "Align Justify (Ctrl+Shift+J)",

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
  getToolTipByKey: (key: string): string => texts[key] ?? "",
};
