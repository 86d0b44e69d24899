// What program code says is only shown, whatever it would mean in LaTeX.

/** Environments that hold it. */
export const codes = new Set(["verbatim", "Verbatim", "lstlisting", "minted"]);
export const codeBeginning = new RegExp(`\\\\begin\\s*\\{(?<code>${[...codes].join("|")})\\*?\\}`);

/** Code within a line, between two equal signs. */
export const inlineCode =
  /\\(?:verb[ \t]*|lstinline)\*?(?<mark>[^a-zA-Z*\s{[])[^\n]{0,1000}?\k<mark>/;
/** Commands that show their argument, or what stands behind them, letter by letter. */
export const shownLetters = [
  /\\(?:lstinline|url|href|path|mintinline\s*\{[^{}\n]*\})\s*\{[^{}\n]*\}/,
  /\\(?:string|cmd)\s*\\[a-zA-Z]+/,
];

const beginning = new RegExp(`${codeBeginning.source}|${inlineCode.source}`, "g");

export const programCode = {
  remove: (text: string): string => change(text, keep, () => ""),
  /** Whole lines of it. */
  removeLines: (text: string): string =>
    change(text, keep, (code) => (code.startsWith("\\begin") ? "" : code)),
  /** Everything else stays in its place. */
  blank: (text: string): string => change(text, keep, (code) => " ".repeat(code.length)),
  /** Changes all but the code. */
  changeOthers: (text: string, changeProse: Change): string => change(text, changeProse, keep),
};

type Change = (text: string) => string;
const keep: Change = (text) => text;

function change(text: string, changeProse: Change, changeCode: Change): string {
  const pattern = new RegExp(beginning);
  let [output, next] = ["", 0];
  for (let found = pattern.exec(text); found; found = pattern.exec(text)) {
    const { groups: { code: environment } = {}, index } = found;
    const end = environment
      ? text.indexOf("}", text.indexOf(`\\end{${environment}`, pattern.lastIndex)) + 1
      : pattern.lastIndex;
    if (end <= index) break;
    output += changeProse(text.slice(next, index)) + changeCode(text.slice(index, end));
    next = end;
    pattern.lastIndex = end;
  }
  return output + changeProse(text.slice(next));
}
