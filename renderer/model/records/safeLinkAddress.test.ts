/*
 * Two tables pin the address that a typed text opens, and which texts count as addresses at all.
 */
import { expect, test } from "vitest";
import { isLinkAddress, safeLinkAddress } from "./safeLinkAddress.ts";

test.each([
  ["https://example.org/a?b=c#d", "https://example.org/a?b=c#d"],
  [" example.org/a ", "https://example.org/a"],
  ["example.org:8080/a", "https://example.org:8080/a"],
  ["//example.org", "https://example.org/"],
  ["mailto:ada@example.org", "mailto:ada@example.org"],
  ["ada@example.org", "mailto:ada@example.org"],
  ["javascript:alert(1)", undefined],
  ["java\tscript:alert(1)", undefined],
  ["file:///etc/passwd", undefined],
  ["math-server://fserver/doc", undefined],
  ["Sheet 1", undefined],
  ["", undefined],
])("a link to %j opens %j", (text, address) => {
  expect(safeLinkAddress(text)).toBe(address);
});

test.each([
  ["Analysis", false],
  ["Sheet 1", false],
  ["localhost", true],
  ["wiki/start", true],
  ["file:///home/notes.pdf", true],
])("%j can be typed as an address: %j", (text, expected) => {
  expect(isLinkAddress(text)).toBe(expected);
});
