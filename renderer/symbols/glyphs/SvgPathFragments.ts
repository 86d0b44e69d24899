// An SVG path as a list of commands with their numbers, so that an outline can be fitted to a size.
// Every change gives a new path.
interface Fragment {
  readonly command: string;
  /**
   * In the order written. For point commands x and y alternate, starting with x.
   */
  readonly numbers: readonly number[];
}

const pointCommands = "mltqsc";
const curveCommands = "tqsc";

export class SvgPathFragments {
  #fragments: readonly Fragment[] = [];

  constructor(fragments: readonly string[] = []) {
    this.pushArr(fragments);
  }

  /**
   * Changes this path itself, unlike the transforms, but puts a new array in place of the old one.
   */
  push(text: string): void {
    this.#fragments = [...this.#fragments, this.parse(text)];
  }

  pushArr(texts: readonly string[]): void {
    for (const text of texts) this.push(text);
  }

  /**
   * Takes one command per text, with its numbers set apart by spaces or commas: "c1,2 3,4" becomes
   * c with 1, 2, 3, 4. Numbers joined only by a minus sign would be read as one.
   */
  parse(text: string): Fragment {
    const trimmed = text.trim();
    const numbers = trimmed.slice(1).split(/[\s,]+/);
    return {
      command: trimmed.charAt(0),
      numbers: numbers.filter(Boolean).map((number) => Number.parseFloat(number)),
    };
  }

  /** Moves the absolute fragments; the others follow them. */
  shift(dx: number, dy: number): SvgPathFragments {
    // Only capital M and T are offset, so a path to be shifted must have its other commands
    // relative.
    return this.#mapped((command, number, isX) =>
      command === "M" || command === "T" ? number + (isX ? dx : dy) : number,
    );
  }

  scale(sx: number, sy: number): SvgPathFragments {
    return this.#mapped((_command, number, isX) => number * (isX ? sx : sy));
  }

  /** Scales the curves alone. */
  curveScaleX(sx: number, sy: number): SvgPathFragments {
    return this.#mapped((command, number, isX) =>
      curveCommands.includes(command.toLowerCase()) ? number * (isX ? sx : sy) : number,
    );
  }

  /**
   * Mirrors about y = 0, so a point at 5 lands at -5. A shift is needed to bring the outline back
   * into a box that starts at 0.
   */
  flipY(): SvgPathFragments {
    return this.scale(1, -1);
  }

  flipX(): SvgPathFragments {
    return this.scale(-1, 1);
  }

  path(): string {
    return this.#fragments
      .map(({ command, numbers }) =>
        [` ${command}`, ...numbers.map((number) => number.toFixed(2))].join(" "),
      )
      .join("");
  }

  #mapped(change: (command: string, number: number, isX: boolean) => number): SvgPathFragments {
    const result = new SvgPathFragments();
    result.#fragments = this.#fragments.map(({ command, numbers }) => {
      const kind = command.toLowerCase();
      const isPoint = pointCommands.includes(kind);
      // Other commands, such as z, pass through unchanged. The single numbers of h and v count as
      // x and y.
      if (!isPoint && kind !== "h" && kind !== "v") return { command, numbers };
      return {
        command,
        numbers: numbers.map((number, index) =>
          change(command, number, isPoint ? index % 2 === 0 : kind === "h"),
        ),
      };
    });
    return result;
  }
}
