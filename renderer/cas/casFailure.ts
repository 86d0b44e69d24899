/** A failure as the panel shows it: one line on the card, the whole text on request. */
export interface CasFailureText {
  /**
   * Built from a single line of the message, so it holds no line break.
   */
  readonly summary: string;
  /**
   * The message without its blank lines, still with the indentation and the name of the error;
   * empty for an empty message.
   */
  readonly text: string;
}

/**
 * Picks the line that names the failure, strips the error's class name and looks the rest up in
 * the explanations. A traceback that ends in "ValueError: No zeros:x+1" gives the reason "No
 * zeros:x+1", and the summary becomes "“x+1” has no zeros. Write “x+1 = …” to solve it for other
 * values." The text keeps the traceback. A message without a traceback takes the same path, as its
 * own last line.
 */
export function describeCasFailure(message: string): CasFailureText {
  // Only the ends of the lines are trimmed. The indentation has to stay, because the search below
  // tells the lines of a traceback from the final report by it: "  File …" is passed over,
  // "ValueError: …" is taken. Where no line starts at the margin, as in an empty message, the
  // summary is "Unknown error".
  const lines = message
    .split("\n")
    .map((line) => line.trimEnd())
    .filter(Boolean);
  // Python ends its report with what went wrong.
  const last = lines.findLast((line) => !/^\s/.test(line)) ?? "Unknown error";
  // Takes off a prefix such as "ValueError: ", so the patterns can be anchored to the bare
  // message. It needs the colon and the blank: a class name alone, such as "NonSquareMatrixError",
  // stays and is matched by that name. A dotted name stays too, since \w doesn't match the dots.
  const reason = last.replace(/^\w*(Error|Exception): /, "");
  const text = lines.join("\n");
  // The first match wins, so special patterns must stand before general ones. "Unclear
  // argument:asin" has to meet the entry for arc functions, which suggests “arcsin”, before the
  // one that takes every unclear argument. Likewise "Unsupported operation:%" comes before the
  // other operations, and adding a matrix to a number before the other operand errors with a
  // matrix.
  for (const [pattern, explanation] of explanations) {
    // The patterns run from ^ to $, so replace() swaps the whole reason and leaves none of the
    // original wording around the explanation. $1 brings in the captured part, which means that a
    // literal dollar sign in an explanation would have to be written as $$. A pattern must not get
    // the g flag: test() would then move its lastIndex, and the replace() and later calls would
    // depend on it.
    if (pattern.test(reason)) return { summary: reason.replace(pattern, explanation), text };
  }
  // An unknown failure keeps its own words: "ZeroDivisionError: division by zero" is shown as
  // "division by zero".
  return { summary: reason, text };
}

/** What the engine says in the words of its makers, in those of who wrote the formula. */
const explanations: readonly (readonly [RegExp, string])[] = [
  [
    /^Unsupported Tolvane block .*: text="(.*)", type=.*$/,
    "“$1” can't be computed with. Select a part without it.",
  ],
  [
    /^Unsupported operation:%$/,
    "“%” can't be computed with here. Write 0.15 for 15 %, and mod(5, x) for a remainder.",
  ],
  [/^Unsupported (?:operation|relation):(.*)$/, "“$1” can't be computed with."],
  [/^Unrecognized function:(.*)$/, "The function “$1” isn't known."],
  [/^One side of "(.*)" is empty$/, "Something is missing beside “$1”."],
  [/^(End input unexpected|Unexpected end input for parsing .*)$/, "A bracket isn't closed."],
  [
    /^(invalid syntax|.*star(?:red)? expression.*|Unexpected end input|Unavailable token to get).*$/i,
    "The expression isn't complete: something is missing, perhaps at its end.",
  ],
  [
    /^Unclear argument:a((?:sin|cos|tan|cot|sec|csc)h?)$/,
    "“a$1” may be the arc function or a product. Write “arc$1”, or put a blank behind the “a”.",
  ],
  [
    /^Unclear argument:(.*)$/,
    "It isn't clear how far “$1” reaches. Put what belongs to it in brackets.",
  ],
  [
    /^Unclear product:(.*)$/,
    "“$1” may be a product or not. If it is one, put a “⋅” between its factors.",
  ],
  [
    /^Unclear mixed number$/,
    "A number before a fraction may be a sum or a product. Put a “+” or a “⋅” between them.",
  ],
  [
    /^Unclear number:(.*)$/,
    "“$1” may be a number or a difference. Write its power of ten, or put blanks beside the sign.",
  ],
  [
    /^Unclear power$/,
    "A number behind a power may belong to it. Put it up there, or a “⋅” before it.",
  ],
  [
    /^Product of vectors$/,
    "Letters with arrows can't be multiplied. Put columns with their elements in their place.",
  ],
  [
    /^Unknown derivative$/,
    "A derivative is written as d/dx, with an expression in x behind it. Differential equations can't be solved here.",
  ],
  [/^Maximum call stack size exceeded$/, "The formula is too long."],
  [/^Factorial requires a previous expression$/, "Nothing stands before a “!”."],
  [
    /^Unclear exponent:(.*)$/,
    "“$1” may be a power or count derivatives. Write a power without brackets.",
  ],
  [
    /^Unclear transpose$/,
    "“T” may be a power or mean a transposed matrix. Write matrices with their elements, or another letter for the power.",
  ],
  [
    /^Unknown matrix$/,
    "A letter can't stand for a matrix here. Write the matrix with its elements.",
  ],
  [/^Missing base for power$/, "Nothing stands before a power."],
  [
    /^Unclear bar$/,
    "A bar over a calculation may mean the mean or the conjugate. Write a letter for the mean, or “conjugate(…)”.",
  ],
  [/^Unclear bars$/, "It isn't clear which bars belong together. Put a “⋅” between the factors."],
  [
    /^Unexpected set-builder separator outside a set$/,
    "A single bar can't be computed with. If it begins an absolute value, close it.",
  ],
  [/^Unclear bounds$/, "It isn't clear which letter has these values. Write it, as in “x = 0”."],
  [/^Unsupported subscript$/, "Only a letter can have a subscript here."],
  [/^Unknown value:(.*)$/, "“$1” has no value here."],
  [/^Unexpected "\." character$/, "A point stands where no number is."],
  [/^Umatched bracket found$/, "A bracket is closed that was never opened."],
  [
    /^Unsupported Token$/,
    "This takes one expression, without commas. Select a part of it, write thousands as 250000, or type a decimal comma as {,}.",
  ],
  [
    /^Unclear comma:(.*)$/,
    "It isn't clear whether “$1” has thousands or decimals. Write thousands without a comma, as 250000.",
  ],
  [/^.* object has no attribute '(inv|transpose|rref|charpoly)'$/, "This needs a matrix."],
  [/^Input to Determinant, .*, not a matrix$/, "This needs a matrix."],
  [
    /^(Det of a non-square matrix|.*must be square.*|.*NonSquareMatrixError)$/i,
    "This needs a square matrix.",
  ],
  [/^Matrix det == 0; not invertible\.$/, "This matrix has no inverse: its determinant is 0."],
  [/^Matrix size mismatch.*$/, "The sizes of these matrices don't fit together."],
  [/^unsupported operand type\(s\) for [+-].*Matrix.*$/, "A matrix and a number can't be added."],
  [/^unsupported operand type.*Matrix.*$/, "This can't be computed with a matrix."],
  [
    /^(multivariate partial fraction decomposition|.* contains an element of the set of generators\.)$/,
    "This has no partial fractions: their denominators can only hold one letter and its powers.",
  ],
  [
    /^unsupported operand type.*(Implies|Equivalent).*$/,
    "Several statements can't be solved at once. Select one beside the arrow.",
  ],
  [
    /^unsupported operand type.*(Less|Greater|Equal|And|Or).*$/,
    "A comparison is no number: it can't be added or multiplied.",
  ],
  [
    /^(unsupported operand type.*Set.*|'(Tuple|\w*Set)' object has no attribute .*)$/,
    "Braces make a set, which can't be calculated with. Write round brackets.",
  ],
  [/^Don't know how to calculate the mrv.*$/, "No exact limit can be found."],
  [/^Exceeds the limit \((\d+) digits\).*$/, "The result has more than $1 digits."],
  [/^No zeros:(.*)$/, "“$1” has no zeros. Write “$1 = …” to solve it for other values."],
  [/^Empty place$/, "A place of the formula is empty, such as one in a fraction or a root."],
  [
    /^(resolved with simplification of the Piecewise conditions\.|solve cannot represent interval solutions)$/,
    "Whole ranges of values are solutions, which can't be listed.",
  ],
  [/^mismatched dimensions$/, "A cell of the matrix is empty."],
  [
    /^(No algorithms are implemented to solve.*|solve_univariate_inequality\.|Unable to find critical.*|could not solve .*|.*use nroots\.|.*expressible in radicals.*)$/,
    "No exact solution can be found.",
  ],
  [/^First variable cannot be a number: (.*)$/, "“$1” is no variable."],
  [
    /^Unknown function:(.*)$/,
    "What “$1” stands for isn't known here. Put its formula in its place.",
  ],
  [/^No variable$/, "The variable can only be a letter, with or without a subscript."],
  [
    /^(proposition|assumptions) must be a valid logical expression$/,
    "This needs a statement, such as positive(x) or x > 0.",
  ],
];
