/** A text of the user's as a constant of Python: whatever it is stays inside the quotes. */
export function pythonText(text: string): string {
  const escaped = text
    .replace(/[\\']/g, "\\$&")
    .replace(/\n/g, "\\n")
    .replace(/\r/g, "\\r")
    .replace(/\0/g, "\\0");
  return `'${escaped}'`;
}
