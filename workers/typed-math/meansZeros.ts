interface SolvedFunction {
  /** The "f" of "f(x) = …". */
  readonly name: string;
  readonly args: readonly string[];
  /** All letters of its value. */
  readonly letters: readonly string[];
}

/**
 * Who solves f(x) = x² − 4 or P(λ) = λ² − aλ looks for the zeros. But A(r) = πr² is a quantity, and the
 * radius is asked for at which it has its value.
 */
export const meansZeros = (
  { args, letters, name }: SolvedFunction,
  wanted: readonly string[],
): boolean =>
  wanted.every((letter) => args.includes(letter)) &&
  (/^[fgh]$/.test(name) ||
    letters.every((letter) => /^[xz]$/.test(letter)) ||
    wanted.every((letter) => /^[λ𝜆]$/u.test(letter)));
