/** What LaTeX prints for signs that keyboards don't have. */
const printed: Readonly<Record<string, string>> = {
  "~": "\u00a0",
  "---": "—",
  "--": "–",
  "``": "“",
  "''": "”",
  "?`": "¿",
  "!`": "¡",
  ",,": "„",
  "<<": "«",
  ">>": "»",
};

/** Behind a quote in German texts. */
const german: Readonly<Record<string, string>> = {
  ...{ a: "ä", o: "ö", u: "ü", A: "Ä", O: "Ö", U: "Ü", s: "ß", z: "ß", S: "SS" },
  ...{ "`": "„", "'": "“", "<": "«", ">": "»", "=": "-", "~": "-", "-": "", "|": "", '"': "" },
};

export function toPrinted(text: string, isGerman: boolean): string {
  // Before the other signs: otherwise the single quotes below would match from the backquote to
  // the apostrophe in "`Wort"'.
  const plain = isGerman
    ? text.replace(/"([aouAOUszS`'<>=~\-|"])/g, (_, sign: string) => german[sign] as string)
    : text;
  // Double quotes go first, or ``a'' would lose its inner pair to the single ones. Three hyphens
  // are preferred to two.
  return plain
    .replace(/~|---?|,,|``|''|[?!]`|<<|>>/g, (sign) => printed[sign] as string)
    .replace(/`([^`']+)'/g, "‘$1’");
}
