interface Accumulation {
  readonly styleValue: unknown;
  readonly isDifferent: boolean;
}

/** More say nothing new about a selection and would cost time at every caret move. */
const maximumStyles = 50;

/** Finds the style that a run of blocks shares. */
export class StyleAccumulator {
  readonly #requiredKeys: readonly string[];
  readonly #accumulations = new Map<string, Accumulation>();
  #count = 0;

  /** A required key is reported as "" when its values differ; others are left out then. */
  constructor(requiredKeys: readonly string[] = []) {
    this.#requiredKeys = requiredKeys;
  }

  next(style: object | null | undefined): "next" | "stop" {
    this.#count += 1;
    if (this.#count > maximumStyles) return "stop";
    const values = new Map(Object.entries(style ?? {}));
    for (const key of new Set([...this.#accumulations.keys(), ...values.keys()])) {
      const known = this.#accumulations.get(key);
      const value = values.get(key);
      // An explicit "no" is a value like others: it stands against what a table or theorem hands on.
      const isDifferent = this.#count > 1 && !(known && isSame(known.styleValue, value));
      this.#accumulations.set(key, {
        styleValue: known ? known.styleValue : value,
        isDifferent: isDifferent || known?.isDifferent === true,
      });
    }
    return "next";
  }

  end(): Record<string, unknown> {
    const shared: [string, unknown][] = [];
    for (const [key, { styleValue, isDifferent }] of this.#accumulations) {
      if (!isDifferent) shared.push([key, styleValue]);
      else if (this.#requiredKeys.includes(key)) shared.push([key, ""]);
    }
    return Object.fromEntries(shared);
  }
}

/** Colours are lists, font sizes may be records. */
function isSame(a: unknown, b: unknown): boolean {
  if (a === b) return true;
  if (typeof a !== "object" || typeof b !== "object" || !a || !b) return false;
  const [left, right] = [Object.entries(a), new Map(Object.entries(b))];
  return left.length === right.size && left.every(([key, value]) => isSame(value, right.get(key)));
}
