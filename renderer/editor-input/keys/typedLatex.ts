/**
 * The LaTeX that a formula was typed as. Nothing for one with signs that the editor understands and LaTeX
 * doesn't, or not so: "x^10", "20 %", "{0,1}". Blanks around words and units stay.
 */
export function findTypedLatex(typed: string): string | undefined {
  const latex = typed.replace(numbers, "");
  const isLatex = /\\|[{}]/.test(latex) && !otherWays.test(latex.replace(names, "x"));
  return isLatex ? latex.replace(gaps, (_blank, kept) => kept ?? "\\ ") : undefined;
}

/** What the number of the equation has already. */
const numbers = /\\(?:nonumber|notag)(?![a-zA-Z])|\\(?:label|tag\*?)\s*\{(?:[^{}]|\{[^{}]*\})*\}/g;

/** Commands with words in their braces. */
const names =
  /\\(?:text[a-z]*|[mh]box|math(?:rm|sf|tt)|operatorname\*?|SI|si|begin|end)\s*\{[^{}$]*\}/g;

/** Any of the parts. */
const join = (flags: string, ...parts: readonly RegExp[]) =>
  new RegExp(parts.map(({ source }) => source).join("|"), flags);

const otherWays = join(
  "u",
  // More than one sign in a script or a root without braces, or an equation below an operator.
  /[\^_](?:\d\d|-[\p{L}\p{N}\\]|\()|\\sqrt\(/u,
  /\\(?:sum|prod|coprod|int|lim|max|min|sup|inf|big[a-z]+)_[^{\s\\][=<>+-]/u,
  // The percent sign would begin a comment, and "~" in "X ~ N" is a relation. Two blanks are meant.
  /(?<!\\)[%#]| ~|~ | {2}/u,
  // "sin \alpha", but "dx \le"
  /(?<![\\\p{L}])(?!d\p{L} )\p{Ll}{2,} \\/u,
  // A set. Other groups are arguments, or hold only a sign or what is set in another way.
  /(?<!\\|[\p{L}\p{N}^_}\]]\s*)\{(?![,=<>+-]?\}|\\[a-z]*arrow\}|\\(?:bf|cal|it|rm|sf|tt|[a-z]+style)(?![a-z])|[^{}]*\\(?:over|choose|atop)(?![a-z])|[^{},]*\}\s*[\^_'])/u,
  /\\(?:in|notin|cup|cap|setminus|subset(?:eq)?|to)\s*\{/u,
);

const gaps = join(
  "gu",
  // Blanks that end the name of a command mean nothing, nor do those between its arguments.
  new RegExp(
    `(${names.source}|\\\\[dt]?(?:frac|binom)\\s*[\\p{L}\\p{N}]+\\s*|\\\\[a-zA-Z]+\\s*)`,
    "u",
  ),
  // "x for", "sin x", but "x^2 dx"
  /(?<=[\p{L})]) (?=\p{L}{2})|(?<=[\p{N}}'°]) (?=(?!d\p{L}(?!\p{L}))\p{L}{2})/u,
  /(?<=\p{L}{2}) (?=[\p{L}\p{N}(])/u,
  // "5 m", but "\log_2 n"
  /(?<=(?<![\^_][\p{N}.,]*)\p{N}) (?=[\p{L}°]|\\(?:mu|Omega)(?![a-zA-Z]))|(?<=\p{L}) (?=\p{N})/u,
  // "\{x | x > 0\}"
  / (?=\| [\p{L}\p{N}\\])|(?<= \|) (?=[\p{L}\p{N}\\])/u,
);
