import { expect, test, vi } from "vitest";
import { colMessageCodec } from "./colMessageCodec.ts";
import { readServerCommand, readSyncMessage } from "./serverCommands.ts";

const { bulk, command, parseMessage, syncMessage } = colMessageCodec;

test("frames as they travel", () => {
  const request = command({ type: "c2s-request-sync" });
  expect(request).toBe('#001#0000000027#{"type":"c2s-request-sync"}');
  const texts = ["#0000000003#abc", undefined, "a\u{1f600}b"];
  const message = syncMessage({ type: "crdt" }, texts);
  expect(message).toMatch(/#0000000004#a\u{1f600}b$/u);
  expect(parseMessage(message)).toEqual({ type: "002", header: { type: "crdt" }, rawTexts: texts });
  expect(parseMessage(bulk([message, request]))).toEqual({
    type: "003",
    messages: [message, request],
  });
  expect(parseMessage(bulk([]))).toEqual({ type: "003", messages: [] });
});

test.each([
  ["no length", '#001#0000000000#{"type":"a"}'],
  ["a length that isn't there", '#001#0000000099#{"type":"a"}'],
  ["no JSON", "#001#0000000003#abc"],
  ["a text that was cut off", "#003#0000000009#abc"],
  ["another type", "#009#0000000002#{}"],
])("a frame with %s is unknown", (_name, frame) => {
  vi.spyOn(console, "warn").mockReturnValue();
  expect(parseMessage(frame)).toEqual({ type: "unknown" });
});

const header = { type: "crdt", siteId: 1, lamport: 2 };
const withColor = (vl: unknown, lamport = 2) => ({
  ...header,
  operations: {
    pageSettings: {
      type: "mu",
      mk: 1,
      ops: [{ type: "fip", pos: [lamport, "color", 1], vl, ca: [lamport, 1] }],
    },
  },
});

test.each([
  ["a change", withColor("red"), withColor("red")],
  ["a value that makes the page load something", withColor("url(http://a)"), withColor(undefined)],
  ["a change of another time", withColor("red", 7), undefined],
  ["an operation that is none", { ...header, operations: { editor: "mu" } }, undefined],
  ["another sender", { ...withColor("red"), siteId: 3 }, undefined],
  ["a caret behind the header of a change", { type: "cursor-crdt", siteId: 1 }, undefined],
])("of others is taken, repaired or dropped: %s", (_name, body, taken) => {
  const read = () => readSyncMessage(header, JSON.stringify(body));
  if (taken) expect(read()).toEqual(taken);
  else expect(read).toThrow();
});

test("a command without what it should say is none", () => {
  vi.spyOn(console, "warn").mockReturnValue();
  const party = { siteId: 1, displayName: "Ada", anonymous: false };
  const added = { type: "s2c-party-added", party };
  expect(readServerCommand(added)).toBe(added);
  expect(readServerCommand({ ...added, party: { ...party, siteId: "1" } })).toBeUndefined();
  for (const type of ["constructor", [added.type]]) {
    expect(readServerCommand({ ...added, type })).toBeUndefined();
  }
});
