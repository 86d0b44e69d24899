const invalid = "Invalid date";
const minute = 60;
const hour = 60 * minute;
const day = 24 * hour;
const daysOfMonth = 30.436875;

/** Times of the course's documents in words, in the time zone of the page. */
export const ltiTimeFormat = {
  /** As "2024-03-05 07:08:09". */
  formatTimestamp(time: number | string): string {
    const date = new Date(time);
    if (!Number.isFinite(date.getTime())) return invalid;
    const two = (value: number) => String(value).padStart(2, "0");
    const days = [date.getFullYear(), two(date.getMonth() + 1), two(date.getDate())];
    const hours = [date.getHours(), date.getMinutes(), date.getSeconds()].map(two);
    return `${days.join("-")} ${hours.join(":")}`;
  },

  /** As "3 days ago" or "in 3 days". */
  fromNow(time: number | string, now = Date.now()): string {
    const told = Number(time);
    const start = new Date(Math.min(told, now));
    const end = new Date(Math.max(told, now));
    if (!Number.isFinite(start.getTime()) || !Number.isFinite(end.getTime())) return invalid;
    const words = describeSpan(start, end);
    return told > now ? `in ${words}` : `${words} ago`;
  },
};

function describeSpan(start: Date, end: Date): string {
  let wholeMonths =
    12 * (end.getFullYear() - start.getFullYear()) + end.getMonth() - start.getMonth();
  if (addMonths(start, wholeMonths) > end) wholeMonths--;
  const rest = (end.getTime() - addMonths(start, wholeMonths).getTime()) / 1000;
  const seconds = rest + day * Math.round(wholeMonths * daysOfMonth);
  const months = wholeMonths + rest / day / daysOfMonth;
  if (Math.round(seconds) <= 44) return "a few seconds";

  // Each unit holds up to its limit, and "a" or "an" of it stands for one.
  const units = [
    { count: seconds / minute, below: 45, one: "a minute", many: "minutes" },
    { count: seconds / hour, below: 22, one: "an hour", many: "hours" },
    { count: seconds / day, below: 26, one: "a day", many: "days" },
    { count: months, below: 11, one: "a month", many: "months" },
    { count: months / 12, below: Number.POSITIVE_INFINITY, one: "a year", many: "years" },
  ];
  for (const { count, below, one, many } of units) {
    const rounded = Math.round(count);
    if (rounded <= 1) return one;
    if (rounded < below) return `${rounded} ${many}`;
  }
  return invalid;
}

/** The same day of a later month, or the last one that it has. */
function addMonths(date: Date, months: number): Date {
  const shifted = new Date(date);
  shifted.setDate(1);
  shifted.setMonth(shifted.getMonth() + months);
  const daysInMonth = new Date(shifted.getFullYear(), shifted.getMonth() + 1, 0).getDate();
  shifted.setDate(Math.min(date.getDate(), daysInMonth));
  return shifted;
}
