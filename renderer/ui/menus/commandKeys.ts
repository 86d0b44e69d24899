// The keys that do something while Ctrl is held, or Cmd on macOS, each with its command and with what
// toolbars and menus say of it. `editor-input` and `shell` carry the commands out.
import { appEnvironment } from "../../model/environment/appEnvironment.ts";

/** The key that is held, as a text calls it. The labels below are those of controls. */
export const commandKeyName = appEnvironment.isMac() ? "Cmd" : "Ctrl";

interface CommandKey {
  /** Names the key, whatever the keyboard's language puts on it. */
  readonly keyCode: number;
  /** What the user reads, under the name of the control that shows it. */
  readonly label?: { readonly control: string; readonly mac: string; readonly other: string };
}

interface EditorKey extends CommandKey {
  readonly command: string;
  /** These must be held, too; without them it doesn't matter. */
  readonly shift?: true;
  readonly alt?: true;
  /** Where the caret has to be. Without a caret it is in no text, and in no mathematics either. */
  readonly place?: "text" | "math" | "no text";
  readonly system?: "mac" | "other";
}

const label = (control: string, mac: string, other: string) => ({ control, mac, other });

const rows = [
  {
    command: "redo",
    keyCode: 90,
    shift: true,
    system: "mac",
    label: label("redo", "⌘+⇧+Z", "Ctrl+Y"),
  },
  { command: "undo", keyCode: 90, label: label("undo", "⌘+Z", "Ctrl+Z") },
  { command: "redo", keyCode: 89, system: "other" },
  {
    command: "toggle-mathcal",
    keyCode: 67,
    shift: true,
    place: "no text",
    label: label("mathcal", "Font \\mathcal (⌘+Shift+C)", "Font \\mathcal (Ctrl+Shift+C)"),
  },
  { command: "copy", keyCode: 67, label: label("copy", "⌘+C", "Ctrl+C") },
  { command: "cut", keyCode: 88, label: label("cut", "⌘+X", "Ctrl+X") },
  { command: "paste", keyCode: 86, label: label("paste", "⌘+V", "Ctrl+V") },
  { command: "select-all", keyCode: 65 },

  {
    command: "toggle-bold",
    keyCode: 66,
    place: "text",
    label: label("bold", "Bold (⌘+B)", "Bold (Ctrl + B)"),
  },
  {
    command: "toggle-mathbb",
    keyCode: 66,
    shift: true,
    place: "no text",
    label: label("mathbb", "Font \\mathbb (⌘+Shift+B)", "Font \\mathbb (Ctrl+Shift+B)"),
  },
  {
    command: "toggle-mathbf",
    keyCode: 66,
    place: "no text",
    label: label("mathbf", "Font \\mathbf (⌘+B)", "Font \\mathbf (Ctrl+B)"),
  },
  {
    command: "toggle-italic",
    keyCode: 73,
    place: "text",
    label: label("italic", "Italic (⌘ + I)", "Italic (Ctrl + I)"),
  },
  {
    command: "toggle-underline",
    keyCode: 85,
    place: "text",
    label: label("underline", "Underline (⌘+U)", "Underline (Ctrl + U)"),
  },
  { command: "toggle-mathrm", keyCode: 82, shift: true, place: "math" },

  {
    command: "align-left",
    keyCode: 76,
    shift: true,
    place: "text",
    label: label("align-left", "Align Left (⌘+Shift+L)", "Align Left (Ctrl+Shift+L)"),
  },
  {
    command: "align-middle",
    keyCode: 69,
    shift: true,
    place: "text",
    label: label("align-middle", "Align Middle (⌘+Shift+E)", "Align Middle (Ctrl+Shift+E)"),
  },
  {
    command: "align-right",
    keyCode: 82,
    shift: true,
    place: "text",
    label: label("align-right", "Align Right (⌘+Shift+R)", "Align Right (Ctrl+Shift+R)"),
  },
  {
    command: "align-justify",
    keyCode: 74,
    shift: true,
    place: "text",
    label: label("align-justify", "Align Justify (⌘+Shift+J)", "Align Justify (Ctrl+Shift+J)"),
  },
  {
    command: "order-list",
    keyCode: 55,
    shift: true,
    label: label("ordered-list", "Ordered List (⌘+Shift+7)", "Ordered List (Ctrl+Shift+7)"),
  },
  {
    command: "unorder-list",
    keyCode: 56,
    shift: true,
    label: label("unordered-list", "UnOrdered List (⌘+Shift+8)", "UnOrdered List (Ctrl+Shift+8)"),
  },
  {
    command: "section-level-1",
    keyCode: 49,
    alt: true,
    label: label("section", "Section (⌘+Option+1)", "Section (Ctrl+Alt+1)"),
  },
  { command: "section-level-2", keyCode: 50, alt: true },
  { command: "section-level-3", keyCode: 51, alt: true },
] as const satisfies readonly EditorKey[];

export type EditorKeyCommand = (typeof rows)[number]["command"];

/** The first one that fits counts. */
export const editorKeys: readonly (EditorKey & { readonly command: EditorKeyCommand })[] = rows;

/** They work wherever the focus is. */
export const pageKeys = {
  save: { keyCode: 83, label: label("save", "⌘+S", "Ctrl+S") },
  print: { keyCode: 80, label: label("print", "⌘+P", "Ctrl+P") },
} satisfies Record<string, CommandKey>;
