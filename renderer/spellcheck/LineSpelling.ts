import type { LineModel } from "../model/records/types.ts";
import { followSpelling } from "./followSpelling.ts";
import type { SpellCheckLineResult } from "./types.ts";

interface CheckedLine {
  readonly line: LineModel;
  readonly result: SpellCheckLineResult;
}

/**
 * What the checker said of each line. A line's record never changes, so an answer holds for it
 * wherever it moves, and again after an undo; an edited line is a new record that nobody has
 * checked.
 */
export class LineSpelling {
  private readonly results = new WeakMap<LineModel, SpellCheckLineResult | undefined>();
  /** By the line's id, which it keeps over an edit. Only lines with misspelt words. */
  private readonly newest = new Map<string, CheckedLine>();

  isChecked = (line: LineModel): boolean => this.results.has(line);

  set(line: LineModel, result: SpellCheckLineResult | undefined): void {
    this.results.set(line, result);
    if (result) this.newest.set(line.id, { line, result });
    else this.newest.delete(line.id);
  }

  /** For an edited line, what is left of the last answer. */
  get(line: LineModel): SpellCheckLineResult | undefined {
    if (this.results.has(line)) return this.results.get(line);
    const last = this.newest.get(line.id);
    return last && followSpelling(last.result, last.line, line);
  }
}
