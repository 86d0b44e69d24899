// How numbers are read from what users type, and rounded. Half the world writes 2,5 for 2.5.

const leadingNumber = /^\s*[+-]?(\d+[.,]?\d*|[.,]\d+)(e[+-]?\d+)?/i;

/** Whether a text says a number already; one that ends with a point is still being typed. */
export function isNumericInput(value: unknown): boolean {
  if (typeof value === "number") return true;
  return typeof value === "string" && !/[.,]$/.test(value) && leadingNumber.test(value);
}

/** The number that a text begins with, whatever follows it. */
export function parseNumberOr(value: unknown, fallback = 0, decimals?: number): number {
  const number = typeof value === "number" ? value : parseText(value, fallback);
  return decimals === undefined ? number : roundTo(number, decimals);
}

/** The number that the text is as a whole, or NaN. */
export const readNumber = (text: string): number =>
  text.trim() ? Number(text.replace(",", ".")) : Number.NaN;

function parseText(value: unknown, fallback: number): number {
  const text = typeof value === "string" ? leadingNumber.exec(value)?.[0] : undefined;
  return text === undefined ? fallback : Number(text.replace(",", "."));
}

/**
 * A tie goes away from zero: 0.125 gives 0.13 and -2.5 gives -3. What is stored counts, so 1.005,
 * which is a little less, gives 1.
 */
export function roundTo(value: number, decimals: number): number {
  // Adding 0 turns -0, which a field would show, into 0.
  return Number(value.toFixed(decimals)) + 0;
}
