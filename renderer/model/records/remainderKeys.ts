// A long division keeps its remainders as elements "r_0", "r_1", and so on: two for each step,
// the product that is taken away and what is left.

export const remainderKeys = {
  buildRemainderKey,
  isRemainderKey,
  parseRemainderIndex,
  getRemaindersSortedKeys1: (keys: readonly string[]): string[] =>
    keys.filter(isRemainderKey).sort((a, b) => parseRemainderIndex(a) - parseRemainderIndex(b)),
  /** The two remainders of the step to which the index belongs. */
  getRemainderPairFromIndex(index: number): string[] {
    const first = index - (index % 2);
    return [buildRemainderKey(first), buildRemainderKey(first + 1)];
  },
};

function buildRemainderKey(index: number): string {
  return `r_${index}`;
}

function isRemainderKey(key: string): boolean {
  return key.startsWith("r_");
}

function parseRemainderIndex(key: string): number {
  return Number.parseInt(key.slice(2), 10);
}
