// LaTeX that was kept and can't be set is shown as it is written. The command around it tells the
// import that it is no text of the document.

const signs: Readonly<Record<string, string>> = {
  "\\": "\\textbackslash{}",
  "~": "\\textasciitilde{}",
  "^": "\\textasciicircum{}",
  "`": "\\textasciigrave{}",
  "\n": "\\newline{}",
};
const written = new Map(Object.entries(signs).map(([sign, command]) => [command, sign]));

export const keptSource = {
  command: "\\keptlatex",

  /** In text and in formulas. */
  write(source: string): string {
    const escaped = source
      .replace(/[\\~^`\n]|[$&%#_{}]/g, (sign) => signs[sign] ?? `\\${sign}`)
      // Several blanks would be one, and two of some signs another one
      .replace(/(?<= ) |^ | (?=\\newline)|(?<=\\newline\{\}) /g, "\\ ")
      .replace(/([-',<>?!])(?=[-',<>`\\])/g, "$1{}");
    return `${keptSource.command}{${escaped}}`;
  },

  /** What stands in the braces behind the command. */
  read: (escaped: string): string =>
    escaped.replace(/\\[a-z]+\{\}|\\([\s\S])|\{\}/g, (found, sign?: string) =>
      sign === undefined ? (written.get(found) ?? "") : sign,
    ),
};
