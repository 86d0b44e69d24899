import { beforeAll, expect, test, vi } from "vitest";
import { modelFactory } from "../../model/records/modelFactory.ts";
import { createMerge } from "./AnyDataMs.ts";
import type { CrdtNode, CrdtOperation, EntityListNode, ItemPosition } from "./types.ts";

beforeAll(() => {
  vi.spyOn(console, "warn").mockImplementation(() => {});
});

const item = (id: string) => ({ id });
const place = (index: number): ItemPosition => [0, [index, 0]];
const list = (count: number): EntityListNode => [
  "enl",
  Array.from({ length: count }, (_, index) => ({ pos: place(index) })),
];
const deletion = (index: number, lamport: number): CrdtOperation => ({
  type: "elu",
  ops: [{ type: "itd", pos: place(index), ca: [lamport, 1] }],
});

function merge(data: unknown, crdt: CrdtNode, op: CrdtOperation) {
  return createMerge(500)({ data, crdt, parent: [0, 0], op });
}

test("what finds nothing to change waits until it is too old", () => {
  const data = [item("a")];
  expect(merge(data, list(1), deletion(7, 380)).crdt?.[2]).toEqual(deletion(7, 380));
  expect(merge(data, list(1), deletion(7, 379)).crdt?.[2]).toBeUndefined();
});

test("what a change lacks may be null, as JSON writes it", () => {
  const blocks = { type: "blocks", su: null, tu: { ins: null, del: null, up: null } } as const;
  const text = modelFactory.createTextBlock("a");
  const chars: CrdtNode = ["blocks", { chars: [place(1) as [number, number[]]] }];
  const op: CrdtOperation = { ...blocks, tu: { ...blocks.tu, del: [[...place(7), 450]] } };
  expect(merge([text], chars, op).data).toMatchObject([{ text: "a" }]);
});

test("an operation for another kind of value is refused", () => {
  const op = { type: "mu", mk: 1, ops: [] } as const;
  expect(() => merge([], list(0), op)).toThrow(
    'expect operation is "mu", but data/crdt type is "enl"',
  );
});

test("a list that doesn't fit its positions is reported with the way to it", () => {
  const lines = list(2);
  const editor: CrdtNode = ["map", [{ pos: [0, "lines", 0], vl: lines }]];
  const op: CrdtOperation = {
    type: "mu",
    mk: 7,
    ops: [{ type: "awf", key: "lines", dvl: [], vl: deletion(0, 400), ca: [400, 1] }],
  };
  const lineList = { lines: ["a", "b", "c"].map(item) };
  expect(() => merge(lineList, editor, op)).toThrow(
    expect.objectContaining({
      diagnostic: expect.objectContaining({
        code: "CRDT_LIST_LENGTH_MISMATCH",
        dataLength: 3,
        crdtLength: 2,
        scopes: [
          expect.objectContaining({ name: "map" }),
          { kind: "field", name: "lines" },
          expect.objectContaining({ name: "enl" }),
        ],
      }),
    }),
  );
});
