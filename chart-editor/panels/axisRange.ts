// The range of an axis as the user means it. On a logarithmic axis the engine counts in powers of ten:
// there it knows 100 as 2.

import { readNumber, roundTo } from "../../renderer/model/environment/numericText.ts";

interface AxisRange {
  readonly type?: string;
  /** False for one that the user chose. */
  readonly autorange?: boolean | string;
  /** Numbers, or the texts of dates. */
  readonly range?: readonly unknown[];
}

type AttributeChanges = { readonly [path: string]: unknown };

export const axisRange = {
  /** The user's own holds, also while the engine can't draw it, for a new end begins with half a number. */
  find(own: AxisRange, drawn: AxisRange): AxisRange {
    const isCustom = own.range && !own.autorange;
    return isCustom ? { ...drawn, range: own.range, autorange: false } : drawn;
  },

  /** As its fields show them. */
  getEnds(axis: AxisRange): readonly unknown[] {
    const ends = toValues(axis);
    const [first, last] = ends.map(Number) as [number, number];
    const digits = 3 - Math.floor(Math.log10(Math.abs(last - first)));
    return ends.map((end) => {
      if (typeof end !== "number") return end;
      // The power of a logarithm is a little off.
      if (axis.autorange === false) return Number(end.toPrecision(8));
      // An automatic end has more digits than anybody wants to read.
      return axis.type === "log"
        ? Number(end.toPrecision(4))
        : roundTo(end, Math.min(Math.max(digits, 0), 100));
    });
  },

  /** What changes in an axis with one of its attributes. Nothing for half a number. */
  change(axis: AxisRange, path: string, value: unknown): AttributeChanges | undefined {
    // The other end stays where it is drawn.
    const drawn = axisRange.getEnds(axis).map((end) => fromValue(end, axis.type) ?? end);
    const index = ["range[0]", "range[1]"].indexOf(path);
    if (index >= 0) {
      const end = readEnd(axis, String(value));
      return end === undefined ? undefined : { range: drawn.with(index, end), autorange: false };
    }
    if (path === "autorange") {
      return { autorange: value, range: value === false ? drawn : undefined };
    }
    if (path !== "type" || axis.autorange !== false) return { [path]: value };
    const range = toValues(axis).map((end) => fromValue(end, value));
    const isPossible = range.every((end) => Number.isFinite(end));
    return { type: value, ...(isPossible ? { range } : { range: undefined, autorange: true }) };
  },

  /** The engine reports the ends that the user zoomed to, or that the range is automatic again. Each
   * ends the other. */
  readZoom: (changes: AttributeChanges): AttributeChanges =>
    Object.fromEntries(
      Object.entries(changes).flatMap(([path, value]) => {
        const [, axis, attribute] = /^(.*axis\d*)\.(range|autorange)\b/.exec(path) ?? [];
        if (!attribute) return [[path, value]];
        const ended = attribute === "range" ? ["autorange", false] : ["range", undefined];
        return [
          [`${axis}.${ended[0]}`, ended[1]],
          [path, value],
        ];
      }),
    ),
};

const toValues = ({ range = [], type }: AxisRange): readonly unknown[] =>
  type === "log" ? range.map((end) => 10 ** Number(end)) : range;

function fromValue(value: unknown, type: unknown): number | undefined {
  if (typeof value !== "number") return undefined;
  if (type === "log") return Math.log10(value);
  return type === "linear" ? value : undefined;
}

function readEnd({ type }: AxisRange, text: string): unknown {
  if (type === "date") return /^\s*\d{4}(-\d\d?){0,2}(\s|$)/.test(text) ? text.trim() : undefined;
  const end = fromValue(readNumber(text), type === "log" ? "log" : "linear");
  return Number.isFinite(end) ? end : undefined;
}
