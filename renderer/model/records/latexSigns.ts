/** Makes a name stand in LaTeX text as it is. */
export function escapeLatexSigns(name: string): string {
  return name.replace(/[\\{}$&#%_^~]/g, (sign) => commands[sign] ?? `\\${sign}`);
}

const commands: Readonly<Record<string, string>> = {
  "\\": "\\textbackslash{}",
  "^": "\\textasciicircum{}",
  "~": "\\textasciitilde{}",
};
