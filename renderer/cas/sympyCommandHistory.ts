const storageKey = "sympy-cmd-history";
const maxLines = 55;

const presets: readonly string[] = [
  "from sympy import *",
  "x, y, z, t = symbols('x y z t')",
  "k, m, n = symbols('k m n', integer=True)",
  "f, g, h = symbols('f g h', cls=Function)",
];

/** The lines run in the terminal, oldest first, as the page's storage keeps them. */
export const sympyCommandHistory = {
  read(): readonly string[] {
    try {
      const lines: unknown = JSON.parse(localStorage.getItem(storageKey) ?? "null");
      return Array.isArray(lines) ? lines.filter((line) => typeof line === "string") : presets;
    } catch {
      return presets;
    }
  },

  /** A line that is there already becomes the newest. */
  add(lines: readonly string[], code: string): readonly string[] {
    if (!code.trim()) return lines;
    const all = [...lines.filter((line) => line !== code), code];
    // Five at once, so that not every line has to push one out.
    return all.length > maxLines ? all.slice(5) : all;
  },

  write(lines: readonly string[]): void {
    try {
      localStorage.setItem(storageKey, JSON.stringify(lines));
    } catch (error) {
      console.warn("The terminal's history could not be stored", error);
    }
  },
};
