/*
 * Supplies the words of exercises and worksheets, from the document's settings where they are
 * stored there and from defaults otherwise. Labels are templates: the format methods first resolve
 * them through getWorksheetLabels and then put the number in through fillLabel. Validation works
 * on a label alone and changes nothing.
 */
import type { PageSettings } from "./types.ts";

/**
 * The heading may hold {number} and the two marks labels {count}; the hint and solution headings
 * are used as they are.
 */
export interface WorksheetLabels {
  readonly exerciseHeading: string;
  readonly hintHeading: string;
  readonly solutionHeading: string;
  readonly marks: { readonly one: string; readonly other: string };
}

/**
 * undefined is allowed, so a document without page settings simply gets the defaults.
 */
type Settings = Pick<PageSettings, "worksheetLabels"> | undefined;

const maximumLength = 160;

const defaultWorksheetLabels: WorksheetLabels = {
  exerciseHeading: "Exercise {number}",
  hintHeading: "Hint",
  solutionHeading: "Solution",
  marks: { one: "{count} mark", other: "{count} marks" },
};

/** The words that exercises and worksheets of a document use. */
export const worksheetLabelsModule = {
  defaultWorksheetLabels,
  getWorksheetLabels,
  /** Without a number its placeholder is left out. */
  formatExerciseHeading: (settings: Settings, number?: number): string =>
    fillLabel(getWorksheetLabels(settings).exerciseHeading, { number }),
  // Only exactly 1 takes the singular; 0 and 1.5 take the plural.
  formatMarks(settings: Settings, value: number): string {
    const { one, other } = getWorksheetLabels(settings).marks;
    return fillLabel(value === 1 ? one : other, { count: value });
  },

  /** What is wrong with a label, if anything; the placeholder is the one name it may hold. */
  validateWorksheetLabel(label: string, placeholder?: "number" | "count"): string | undefined {
    // The checks run in order and the first that fails gives the message; undefined means that the
    // label is fine.
    if (!label.trim()) return "Enter a label.";
    if (label.length > maximumLength) return `Use at most ${maximumLength} characters.`;
    // A label without braces gives null here, hence the optional call. With "number" as
    // placeholder, "{number} {count}" is answered with {count}, the first name that differs.
    const foreign = label.match(/\{[^{}]*\}/g)?.find((found) => found !== `{${placeholder}}`);
    return foreign && `Unsupported placeholder ${foreign}.`;
  },
};

/**
 * Falls back label by label, and within marks form by form, so storing one label does not lose the
 * others. Only missing values are replaced: a stored empty string stays empty.
 */
function getWorksheetLabels(settings: Settings): WorksheetLabels {
  const stored = (settings?.worksheetLabels ?? {}) as Partial<WorksheetLabels>;
  const defaults = defaultWorksheetLabels;
  return {
    exerciseHeading: stored.exerciseHeading ?? defaults.exerciseHeading,
    hintHeading: stored.hintHeading ?? defaults.hintHeading,
    solutionHeading: stored.solutionHeading ?? defaults.solutionHeading,
    marks: {
      one: stored.marks?.one ?? defaults.marks.one,
      other: stored.marks?.other ?? defaults.marks.other,
    },
  };
}

/**
 * A value that is not given becomes an empty string, while 0 is kept and printed. Trimming removes
 * the space left at an end: "Exercise {number}" without a number becomes "Exercise".
 */
function fillLabel(label: string, values: { number?: number | undefined; count?: number }): string {
  return label
    .replace(/\{(number|count)\}/g, (_match, name: "number" | "count") =>
      String(values[name] ?? ""),
    )
    .trim();
}
