/** A character as the picker shows it. */
export interface SpecialCharInfo {
  readonly value: number;
  readonly char: string;
  /** Its Unicode name. */
  readonly description: string;
  /** The code in lowercase hexadecimal digits, without leading zeros. */
  readonly unicode: string;
}

/** By code, in ascending order. */
export type CharacterNames = ReadonlyMap<number, SpecialCharInfo>;

/** Reads what `scripts/characterNames.mjs` writes: a name keeps the beginning of the one before. */
export function readCharacterNames(text: string): CharacterNames {
  const names = new Map<number, SpecialCharInfo>();
  let description = "";
  let value = -1;
  for (const line of text.split("\n")) {
    const jumpEnd = line.indexOf(":");
    // At the very start it counts ten kept letters.
    const hasJump = jumpEnd > 0;
    value = hasJump ? Number.parseInt(line.slice(0, jumpEnd), 16) : value + 1;
    const start = hasJump ? jumpEnd + 1 : 0;
    description = description.slice(0, line.charCodeAt(start) - 48) + line.slice(start + 1);
    const char = String.fromCodePoint(value);
    names.set(value, { value, char, description, unicode: value.toString(16) });
  }
  return names;
}
