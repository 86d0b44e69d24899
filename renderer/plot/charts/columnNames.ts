import { areTimes, readDates } from "./readDates.ts";
import { spreadsheetColumns } from "./spreadsheetColumns.ts";
import type { ColumnValues } from "./types.ts";

type Values = readonly unknown[];

/** Data from elsewhere mostly begin with a row of names. These may be years or ages. */
export const columnNames = {
  /** What stands above the numbers of a column, if the first row is one of names: where one of its texts
   * stands above nothing but measured values.
   * @param data what is drawn with it
   * @param sheet with the names beside this one */
  find(
    data: Readonly<Record<string, Values>>,
    column: Values,
    sheet: ColumnValues,
  ): string | undefined {
    const [name, ...values] = column;
    if (!isGiven(name) || !columnNames.areNumeric(values)) return undefined;
    const isName = isNumber(name)
      ? isWithoutPlace(data) || isInRowOfNames(data, column, sheet)
      : Object.values(data).every(mayHaveName) && Object.values(sheet).some(isNamed);
    return isName ? `${columnNames.clean(name)}` : undefined;
  },

  /** Whether it is a column of numbers, also with "n.d." or "< 5" where one is missing. The engine doesn't
   * draw these unless there are more than twice as many texts as numbers, each counted once. */
  areNumeric(values: Values): boolean {
    const given = [...new Set(values)].filter(isGiven);
    const count = given.filter(isNumber).length;
    return count > 0 && given.length <= 3 * count;
  },

  /** Without the sign by which spreadsheets mark a number as a text. */
  clean: (name: unknown): unknown =>
    typeof name === "string" ? name.replace(/^'(?=[-+.\d])/, "") : name,

  /** Whether the numbers along one edge of a table are names, by what stands along the other one. Beside
   * words only a run of years is clear: "Rent, 400, 500" are data. */
  areNumbers(edge: Values, [corner, ...others]: Values): boolean {
    const numbers = edge.filter((value) => isGiven(value) && isNumber(value)).map(Number);
    if (numbers.length < 2 || (isGiven(corner) && isNumber(corner))) return false;
    const [first = 0, second = 0] = numbers;
    if (others.every(isNumber)) {
      return numbers.every((value, index) => index === 0 || value > Number(numbers[index - 1]));
    }
    const step = second - first;
    const isRun = numbers.every((value, index) => value === first + index * step);
    const isOfYears = Number.isInteger(first) && first >= 1800 && first <= 2100;
    return isRun && isOfYears && step > 0 && step <= (numbers.length > 2 ? 10 : 1);
  },
};

/** Not where a number, a date or a time begins others. */
const mayHaveName = (column: Values): boolean =>
  !isGiven(column[0]) || (typeof column[0] === "string" && !areMoments(column));

/** Whether its first text can't be a value. Where "sick" stands among numbers, "absent" may be one, too. */
function isNamed(column: Values): boolean {
  const [name, ...values] = column;
  if (!isGiven(name) || isNumber(name)) return false;
  if (areMoments(values)) return !areMoments(column);
  const texts = values.filter((value) => !isNumber(value));
  const isSign = (text: unknown) => missing.test(`${text}`) || limit.test(`${text}`);
  const mayBeValue = texts.length > 0 ? isSign(name) : missing.test(`${name}`);
  return !mayBeValue && texts.every(isSign) && columnNames.areNumeric(values);
}

/** In place of a number that is missing. */
const missing = /^\s*(?:[-–—?*…]+|n[./]?\s?[abdn]\.?|k\.\s?A\.|#?N\/?A|N\/?D|NaN)\s*$/;
/** In place of one that can't be measured. Above nothing but numbers it is rather a group of ages. */
const limit = /^\s*[<>≤≥]/;

const areMoments = (values: Values): boolean => areTimes(values) || readDates(values).size > 0;

/** Along an axis a value without one isn't drawn. */
const isWithoutPlace = ({ x, y }: Readonly<Record<string, Values>>): boolean =>
  [x, y].some((places) => places && !isGiven(places[0]) && places.some(isGiven));

function isInRowOfNames(
  { labels, x, y }: Readonly<Record<string, Values>>,
  column: Values,
  sheet: ColumnValues,
): boolean {
  const places = [x, y, labels].find((other) => other && other !== column);
  const others = Object.values(sheet).filter((other) => other !== places);
  const row = others.map(([name]) => name);
  return places !== undefined && columnNames.areNumbers(row, places);
}

export const isGiven = (value: unknown): boolean => (value ?? "") !== "";
export const isNumber = (value: unknown): boolean =>
  !isGiven(value) || spreadsheetColumns.isNumber(`${value}`);
