/*
 * Runs regrouping on letters, with each case giving the old groups, the new items and the expected
 * groups as strings. The size is 2 and the limit takes its default of twice that.
 */
import { expect, test } from "vitest";
import { regroup } from "./stableGroups.ts";

// Groups of two letters that may grow to four. Capital letters are the keys that the groups had.
test.each([
  ["a letter that is typed joins the group before it", "ab cd", "abxcd", "A:abx C:cd"],
  ["the first one opens a group", "ab cd", "xabcd", "new:x A:ab C:cd"],
  ["a removed group leaves the others", "ab cd ef", "abef", "A:ab E:ef"],
  ["many at once fill groups", "ab cd", "ab123456cd", "A:ab12 new:3456 C:cd"],
  ["a full group ends behind a new item", "abcd ef", "axbcdef", "A:ax new:bcd E:ef"],
  ["… and begins the next one at its end", "abcd ef", "abcdxef", "A:abcd new:x E:ef"],
  ["nothing is there yet", "", "abcde", "new:ab new:cd new:e"],
])("%s", (_what, before, items, expected) => {
  const old = before
    .split(" ")
    .filter(Boolean)
    .map((group) => ({ key: group.slice(0, 1).toUpperCase(), items: [...group] }));
  const groups = regroup([...items], old, 2);
  expect(new Set(groups.map(({ key }) => key)).size).toBe(groups.length);
  // Kept groups have one-letter keys here; generated keys are longer and their counter runs on
  // from case to case, so they are shown only as "new".
  const show = (key: string) => (key.length === 1 ? key : "new");
  expect(groups.map((group) => `${show(group.key)}:${group.items.join("")}`).join(" ")).toBe(
    expected,
  );
});
