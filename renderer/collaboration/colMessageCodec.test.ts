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
const withBlocks = (blocks: unknown) => ({
  ...header,
  operations: { editor: { type: "mu", mk: 5, ops: [{ vl: { blocks } }] } },
});

test.each([
  ["a change", withBlocks([{ id: "a", text: "b" }]), true],
  ["a text that is none", withBlocks([{ id: "a", text: { no: "text" } }]), false],
  ["an operation that is none", { ...header, operations: { editor: "mu" } }, false],
  ["another sender", { ...withBlocks([]), siteId: 3 }, false],
  ["a caret behind the header of a change", { type: "cursor-crdt", siteId: 1 }, false],
])("of others is taken or not: %s", (_name, body, isTaken) => {
  expect(readSyncMessage(header, body)).toBe(isTaken ? body : undefined);
});

test("a command without what it should say is none", () => {
  vi.spyOn(console, "warn").mockReturnValue();
  const party = { siteId: 1, displayName: "Ada", anonymous: false };
  const added = { type: "s2c-party-added", party };
  expect(readServerCommand(added)).toBe(added);
  expect(readServerCommand({ ...added, party: { ...party, siteId: "1" } })).toBeUndefined();
  expect(readServerCommand({ type: "constructor" })).toBeUndefined();
});
