// What program code says is only shown, whatever it would mean in LaTeX.

const beginning =
  /\\begin\s*\{(verbatim|Verbatim|lstlisting|minted)\*?\}|\\(?:verb|lstinline)\*?([^a-zA-Z*\s{[])[^\n]{0,1000}?\2/g;

export const programCode = {
  remove: (text: string): string => change(text, (prose) => prose, false),

  /** Changes all but the code. */
  changeOthers: (text: string, changeProse: (prose: string) => string): string =>
    change(text, changeProse, true),
};

function change(text: string, changeProse: (prose: string) => string, keepsCode: boolean): string {
  const pattern = new RegExp(beginning);
  let [output, next] = ["", 0];
  for (let found = pattern.exec(text); found; found = pattern.exec(text)) {
    const { 1: environment, index } = found;
    const end = environment
      ? text.indexOf("}", text.indexOf(`\\end{${environment}`, pattern.lastIndex)) + 1
      : pattern.lastIndex;
    if (end <= index) break;
    output += changeProse(text.slice(next, index)) + (keepsCode ? text.slice(index, end) : "");
    next = end;
    pattern.lastIndex = end;
  }
  return output + changeProse(text.slice(next));
}
