interface SolvedFunction {
  /** The "f" of "f(x) = …". */
  readonly name: string;
  readonly args: readonly string[];
  /** All letters of its value. */
  readonly letters: readonly string[];
}

/**
 * Who solves f(x) = x² − 4 for x looks for the zeros. But T(t) = a − bt is a quantity, and the time
 * is asked for at which it has its value.
 */
export const meansZeros = (
  { args, letters, name }: SolvedFunction,
  wanted: readonly string[],
): boolean =>
  wanted.every((letter) => args.includes(letter)) &&
  (/^[fgh]$/.test(name) || letters.every((letter) => args.includes(letter)));
