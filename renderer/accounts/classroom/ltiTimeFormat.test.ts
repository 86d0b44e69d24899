/*
 * Pins the wording of `ltiTimeFormat` at the spans where one unit gives way to the next, then the
 * counting of months, then input that is no date. Dates are built from local parts because the
 * formatter reads local parts as well.
 */
import { expect, test } from "vitest";
import { ltiTimeFormat } from "./ltiTimeFormat.ts";

const { fromNow, formatTimestamp } = ltiTimeFormat;
const second = 1000;
const minute = 60 * second;
const hour = 60 * minute;
const day = 24 * hour;

test.each([
  [44 * second, "a few seconds"],
  [44.5 * second, "a minute"],
  [90 * second, "2 minutes"],
  [44 * minute + 29 * second, "44 minutes"],
  [44 * minute + 30 * second, "an hour"],
  [90 * minute, "2 hours"],
  [21 * hour + 30 * minute, "a day"],
  [36 * hour, "2 days"],
  [25 * day + 11 * hour, "25 days"],
  [25 * day + 12 * hour, "a month"],
])("%d ms are %s", (span, words) => {
  // A fixed `now` keeps the clock out of the result. Swapping the two arguments turns the same
  // span from past to future.
  const now = new Date(2024, 2, 31, 12).getTime();
  expect([fromNow(now - span, now), fromNow(now, now - span)]).toEqual([
    `${words} ago`,
    `in ${words}`,
  ]);
});

// Months are counted by the calendar, so 45 days are one or two of them.
test.each([
  [new Date(2024, 1, 4, 12), new Date(2024, 2, 20, 12), "2 months ago"],
  [new Date(2024, 2, 20, 12), new Date(2024, 4, 4, 12), "a month ago"],
  [new Date(2023, 0, 1), new Date(2023, 10, 16), "10 months ago"],
  [new Date(2023, 0, 1), new Date(2023, 10, 16, 12), "a year ago"],
  [new Date(2022, 0, 1), new Date(2023, 5, 16), "a year ago"],
  [new Date(2022, 0, 1), new Date(2023, 6, 1), "2 years ago"],
])("from %s to %s", (start, end, words) => {
  // From 4 February to 20 March is one month and 16 days, about 1.53, so two. From 20 March to 4
  // May is one month and 14 days, about 1.46, so one.
  expect(fromNow(start.getTime(), end.getTime())).toBe(words);
});

test("a date is written with two digits, and what is none is said to be invalid", () => {
  expect(formatTimestamp(new Date(2024, 2, 5, 7, 8, 9).getTime())).toBe("2024-03-05 07:08:09");
  // `fromNow` converts with `Number`, which makes NaN of an ISO text.
  expect([formatTimestamp("soon"), fromNow("2024-03-05T07:08:09Z")]).toEqual([
    "Invalid date",
    "Invalid date",
  ]);
});
