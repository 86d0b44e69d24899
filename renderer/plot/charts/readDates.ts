const clockTime = /^\s*([01]?\d|2[0-3])(:[0-5]\d(?::[0-5]\d(?:\.\d+)?)?)\s*$/;

/** Whether nothing but clock times stands along an axis. */
export function areTimes(values: readonly unknown[]): boolean {
  const texts = getTexts(values);
  return texts.length > 0 && texts.every((text) => clockTime.test(`${text}`));
}

/**
 * The clock times of a series as the engine knows them: of some day. One that was logged overnight,
 * with 0:10 behind 23:50, goes on in the next one.
 */
export function readTimes(
  values: readonly unknown[],
  isLog: boolean,
): readonly (string | undefined)[] {
  const times = values.map((value) => {
    const [, hour, rest = ""] = clockTime.exec(`${value}`) ?? [];
    return hour && hour.padStart(2, "0") + rest;
  });
  const midnight = isLog ? findMidnight(times) : times.length;
  return times.map((time, index) => time && `2000-01-0${index < midnight ? 1 : 2} ${time}`);
}

/** Where the only step back is, when it leads from an afternoon to a morning and the times go around the
 * clock no more than once. All others are times of day in any order. */
function findMidnight(times: readonly (string | undefined)[]): number {
  const told = times.flatMap((time, index) => (time ? [{ time, index }] : []));
  const steps = told.flatMap((morning, at) => {
    const evening = told[at - 1];
    return evening && morning.time < evening.time ? [{ evening, morning }] : [];
  });
  const [{ evening, morning } = {}, other] = steps;
  const isNight = evening && morning && evening.time >= "12" && morning.time < "12";
  const isAround = (told.at(-1)?.time ?? "") <= (told[0]?.time ?? "");
  return isNight && isAround && !other ? morning.index : times.length;
}

/**
 * The dates among the texts along an axis, as the engine knows them: 2026-03-14. None unless one way to
 * write dates fits all: nobody can tell the month of 05/03/2026 alone.
 */
export function readDates(values: readonly unknown[]): ReadonlyMap<unknown, string> {
  const texts = getTexts(values);
  const [form, other] = dateForms.filter((each) => texts.every((text) => toIsoDate(text, each)));
  if (texts.length === 0 || !form || other) return new Map();
  return new Map(texts.map((text) => [text, toIsoDate(text, form) as string]));
}

const getTexts = (values: readonly unknown[]) =>
  [...new Set(values)].filter((value) => (value ?? "") !== "");

function toIsoDate(text: unknown, form: RegExp): string | undefined {
  const { day = "", month = "", time = "", year = "" } = form.exec(`${text}`)?.groups ?? {};
  const monthNumber = Number(month) || monthNames.indexOf(month.slice(0, 3).toLowerCase()) + 1;
  const parts = [year.padStart(4, Number(year) < 50 ? "20" : "19"), monthNumber, day];
  const date = parts.map((part) => `${part}`.padStart(2, "0")).join("-");
  // The 31st of a shorter month is no date.
  return new Date(date).getUTCDate() === Number(day) ? date + time : undefined;
}

const monthNames = "jan feb mar apr may jun jul aug sep oct nov dec".split(" ");

const dateParts: Readonly<Record<string, string>> = {
  d: "(?<day>\\d\\d?)",
  D: "(?<day>\\d\\d)",
  m: "(?<month>\\d\\d?)",
  M: "(?<month>\\d\\d)",
  N: "(?<month>[a-z]{3,9})",
  y: "(?<year>\\d\\d)",
  Y: "(?<year>\\d{4})",
};

/** As spreadsheets write them. 1.2.10 is a section or a version. */
const dateForms = [
  ...["d.m.Y", "D.M.y", "Y.m.d"],
  ...["d/m/Y", "m/d/Y", "Y/m/d", "d/m/y", "m/d/y", "y/m/d"],
  ...["d-m-Y", "m-d-Y", "Y-m-d", "d-N-Y", "d-N-y", "d N Y", "N d, Y"],
].map((form) => {
  const date = form.replaceAll(".", "\\.").replace(/[a-z]/gi, (letter) => dateParts[letter] ?? "");
  return new RegExp(`^\\s*${date}(?<time> \\d\\d?:\\d\\d(:\\d\\d)?)?\\s*$`, "i");
});
