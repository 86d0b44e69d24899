/** An optional argument of LaTeX, which would end at its first "]". */
export const writeLatexOption = (text: string): string =>
  text.includes("]") ? `[{${text}}]` : `[${text}]`;
