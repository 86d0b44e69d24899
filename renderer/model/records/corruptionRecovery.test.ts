/*
 * Puts damaged or excessive documents through repairDocument and checks what is left, whether a
 * warning was logged, and the error for nesting that goes too deep. Repairs are written into the
 * record that is passed in, so a test that compares with its input passes a clone. The log is
 * replaced by a silent spy before each test and restored after it, so the calls that are seen
 * belong to the running test. The first table compares compact texts from show, with ⏎ between
 * lines and · between blocks; later tests look at the records themselves.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from "vitest";
import { show } from "../edit/editorFixture.ts";
import { logService } from "../environment/logService.ts";
import { corruptionRecovery } from "./corruptionRecovery.ts";
import { nestsTooDeep } from "./nesting.ts";
import type { CompositeBlock, EditorModel } from "./types.ts";

beforeEach(() => {
  vi.spyOn(logService, "warn").mockImplementation(() => {});
});
afterEach(() => {
  vi.restoreAllMocks();
});

/**
 * As the shape of a label it only has to be there; as the data of a figure its corners are finite,
 * so the box check leaves them alone.
 */
const shape = { p1: { x: 0, y: 0 }, p2: { x: 9, y: 9 } };
const line = { id: "n0.2", blocks: [{ id: "n0.3", text: "kept" }] };

// In the row with records of the wrong type, 7 becomes an empty line, blocks that are a record
// become an empty list, and both "x" and the block with the text 3 become a single blank: "⏎⏎ ·
// ⏎kept". In the diagram, de2 goes for want of a shape and other for its key, while the caption
// needs neither and just gets an empty line.
test.each([
  ["a missing first line loses no other", { lines: [null, line] }, "⏎kept"],
  ["no lines at all", {}, ""],
  [
    "a missing line and a missing block",
    { lines: [line, null, { id: "n0.4", blocks: [null] }] },
    "kept⏎⏎ ",
  ],
  ["a line without blocks", { lines: [{ id: "n0.4" }, line] }, "⏎kept"],
  ["lines that are a text", { lines: "lost" }, ""],
  [
    "records of the wrong type, and keeps the others",
    { lines: [7, { id: "n0.4", blocks: {} }, { id: "n0.5", blocks: ["x", { text: 3 }] }, line] },
    "⏎⏎ · ⏎kept",
  ],
  [
    "elements of the wrong type",
    {
      lines: [
        {
          id: "n0.4",
          blocks: [
            { type: "composite", text: "\\frac", elements: [] },
            {
              type: "composite",
              text: "\\frac",
              elements: { value: "x", sub1: { id: "n0.6", lines: 5 } },
            },
          ],
        },
      ],
    },
    "[\\frac]·[\\frac sub1:]",
  ],
  [
    "a block without command",
    { lines: [{ id: "n0.4", blocks: [{ type: "composite", elements: {} }] }] },
    " ",
  ],
  [
    "what is wrong inside a composite",
    {
      lines: [
        {
          id: "n0.4",
          blocks: [
            {
              type: "composite",
              text: "\\frac",
              elements: { value: { id: "n0.5" }, off: undefined },
            },
          ],
        },
      ],
    },
    "[\\frac value: off:]",
  ],
  [
    "labels that no diagram can show",
    {
      lines: [
        {
          id: "n0.4",
          blocks: [
            {
              type: "composite",
              text: "\\diagram",
              elements: {
                caption: { id: "n0.6" },
                de1: { id: "de1", lines: [line], shape },
                dexy_a_1: { id: "dexy_a_1", lines: [line], shape },
                de2: { id: "de2", lines: [line] },
                other: { id: "de3", lines: [line], shape },
              },
            },
          ],
        },
      ],
    },
    "[\\diagram caption: de1:kept dexy_a_1:kept]",
  ],
])("repairs %s", (_name, stored, expected) => {
  // Two repairs are compared, so each needs its own damaged copy; a second run over the first
  // result would find nothing left to repair.
  const read = () => structuredClone({ id: "n0.1", ...stored }) as unknown as EditorModel;
  const repaired = corruptionRecovery.repairDocument(read());
  expect(show(repaired)).toBe(expected);
  expect(logService.warn).toHaveBeenCalled();
  // Copies of a shared document must not part.
  expect(corruptionRecovery.repairDocument(read())).toEqual(repaired);
});

test("leaves a sound document as it is", () => {
  // Each record has its id already, so not even an id is filled in.
  const editor = { id: "n0.1", lines: [line] };
  expect(corruptionRecovery.repairDocument(structuredClone(editor))).toEqual(editor);
  expect(logService.warn).not.toHaveBeenCalled();
});

test("labels of figures are repaired as documents are, also in groups", () => {
  const labelModels = { rod: { id: "n0.5" }, ball: 5 };
  const figure = { id: "dp0.1", type: "scientific-figure", data: { ...shape, labelModels } };
  const diagram = {
    id: "n0.2",
    type: "composite",
    text: "\\diagram",
    elements: {},
    shapes: [{ id: "dg0.1", entities: [figure] }],
  };
  const lines = [{ id: "n0.1", blocks: [diagram] }];
  // The result is not used: labelModels above is the very record that gets repaired. The 5 is no
  // editor and is deleted, while rod gets one empty line.
  corruptionRecovery.repairDocument({ id: "n0.0", lines } as unknown as EditorModel);
  expect(Object.keys(labelModels)).toEqual(["rod"]);
  expect(labelModels.rod).toHaveProperty("lines", [expect.objectContaining({ blocks: [] })]);
});

// The names of the tests inside read on from this one, as in "no document stops the page by its
// depth".
describe("no document", () => {
  const documentWith = (...blocks: readonly object[]) =>
    ({ id: "n0.0", lines: [{ id: "n0.1", blocks }] }) as unknown as EditorModel;
  // Keys are row and column, counted from 0: "0_0" and "0_1" need 1 row and 2 columns, whatever
  // numbers the block itself gives.
  const cells = (...keys: readonly string[]) =>
    Object.fromEntries(keys.map((key) => [key, { id: key, lines: [line] }]));
  const grid = (row: unknown, column: unknown, elements: object) =>
    documentWith({ id: "n0.2", type: "composite", text: "\\matrix", row, column, elements });
  const drawing = (shape: object) =>
    documentWith({
      id: "n0.2",
      type: "composite",
      text: "\\diagram",
      elements: {},
      shapes: [{ id: "dp0.1", ...shape }],
    });

  test.each([
    ["asks for more rows and columns than it has", grid(1e9, 1e9, cells("0_0", "1_1")), [2, 2]],
    ["has no number of rows", grid("many", null, cells("0_0", "0_1")), [1, 2]],
    ["names cells far away", grid(1e9, 1e9, cells("0_0", "99999999_99999999")), [104, 1]],
  ])("fills a grid without end that %s", (_name, document, size) => {
    const [block] = corruptionRecovery.repairDocument(document).lines[0]?.blocks ?? [];
    const { column, row } = block as CompositeBlock;
    expect([row, column]).toEqual(size);
  });

  test("draws a shape without end", () => {
    const contours = { x: { start: 0, end: 1, size: 1e-9 } };
    // The data of a drawn path is a list, which the box check passes over, so the far point is cut
    // by the limits on sizes: -1e9 becomes -20000.
    const line = drawing({ id: "da0.1", data: [{ x: 5, y: -1e9 }], shaft: "~" });
    expect(JSON.stringify(corruptionRecovery.repairDocument(line))).toContain('"y":-20000');
    // The missing p1 becomes 0, 0, and p2 keeps its x of 3 and takes y from p1: 0 + 100. A step
    // has its own limit in each place: 80 would pass in xRange, but is cut to 50 in zRange.
    const repaired = corruptionRecovery.repairDocument(
      drawing({
        data: { p1: null, p2: { x: 3 } },
        xRange: { from: 0, to: 1, step: 1e9 },
        contours,
        contoursSteps: 1e9,
        space: { zRange: { from: 0, to: 1, step: 80 } },
      }),
    );
    expect(repaired.lines[0]?.blocks[0]).toMatchObject({
      shapes: [
        {
          data: { p1: { x: 0, y: 0 }, p2: { x: 3, y: 100 } },
          xRange: { from: 0, to: 1, step: 100 },
          contours: { x: { size: undefined } },
          contoursSteps: 1000,
          space: { zRange: { step: 50 } },
        },
      ],
    });
  });

  const command = "/api/commands/window-close";
  // The rows write the same path in different ways: as a full address, by climbing out of
  // data-resources, and inside colours. In CSS \75 is the letter u, so the second colour reads as
  // url( too.
  test.each([
    ["a picture", "url", command],
    ["a picture", "url", `http://fserver.tolvane.localhost${command}`],
    ["a picture", "url", `data-resources/../..${command}`],
    ["a colour", "color", `url(${command})`],
    ["a colour", "color", `\\75rl(${command})`],
    ["a colour", "bgColor", `image-set("${command}" 1x)`],
  ])("loads a file: %s with %s %s", (_name, key, address) => {
    // The address stands in the style and on the block itself, and the whole document is searched
    // for it, so both places must be cleared.
    const block = { id: "n0.2", text: "a", style: { [key]: address }, [key]: address };
    const repaired = corruptionRecovery.repairDocument(documentWith(block));
    expect(JSON.stringify(repaired)).not.toContain("api");
  });

  test("is kept from its reader by entities that aren't there", () => {
    const group = { id: "dg0.1", entities: [null, { id: "dl0.1", linkedId: "de1" }] };
    // Here the entities are ids, not records. Only groups have their entities filtered for
    // records, so this list must come through whole.
    const crossings = { id: "di0.1", items: [{ id: "di0.2", entities: ["da1", "da2"] }] };
    const block = { id: "n0.2", type: "composite", text: "\\diagram", elements: {} };
    const drawn = { shapes: [7, group], connections: "x", intersections: crossings };
    const repaired = corruptionRecovery.repairDocument(documentWith({ ...block, ...drawn }));
    expect(repaired.lines[0]?.blocks).toEqual([
      {
        ...block,
        shapes: [{ id: "dg0.1", entities: [{ id: "dl0.1", linkedId: "de1" }] }],
        connections: [],
        intersections: crossings,
      },
    ]);
  });

  test("is kept from its reader by wrong settings and styles", () => {
    const style = { fontName: 7, color: {}, bgColor: 5, isBold: true };
    const root = { pageSettings: "x", theoremInfo: [], annotations: { a: null, b: { id: "b" } } };
    const document = { ...documentWith({ id: "n0.2", text: "a", style }), ...root };
    const repaired = corruptionRecovery.repairDocument(document as unknown as EditorModel);
    // Going through JSON drops the fields that were set to undefined. The mark for losses comes
    // from the style values, since wrong settings are dropped without a warning.
    expect(JSON.parse(JSON.stringify(repaired))).toEqual({
      ...JSON.parse(
        JSON.stringify(documentWith({ id: "n0.2", text: "a", style: { isBold: true } })),
      ),
      annotations: { b: { id: "b", text: "" } },
      // The reader is told.
      ___hasLost: true,
    });
  });

  function nested(levels: number): EditorModel {
    let block: object = { id: "n0.2", text: "a", style: { color: "red" } };
    // Each turn puts six more records around the block: blocks, line, lines, value, elements and
    // the new block. The depth limit of the check counts in the same unit.
    for (let level = 0; level < levels; level++) {
      const value = { id: "n0.3", lines: [{ id: "n0.4", blocks: [block] }] };
      block = { id: "n0.2", type: "composite", text: "\\frac", elements: { value } };
    }
    return documentWith(block);
  }

  test("stops the page by its depth", () => {
    // The limit is 6 * (100 + 20) = 720 records. 200 levels take about 1,200 and fail.
    expect(() => corruptionRecovery.repairDocument(nested(200))).toThrow(/100 levels/);
    // An edit goes no further than what can be opened again.
    expect(nestsTooDeep(nested(100))).toBe(false);
    expect(nestsTooDeep(nested(101))).toBe(true);
    // There is nothing to expect but that it doesn't throw: 101 levels take a little over 606
    // records, within the 20 spare levels.
    corruptionRecovery.repairDocument(nested(101));
  });
});

test("pictures, colours and texts that are no danger stay", () => {
  // What counts is the field: url( is refused in a colour, but stays in a text or in the query of
  // a link.
  const kept = [
    { id: "a", text: "url(/api/x)", style: { color: "rgba(1, 2, 3, 0.5)", fontSize: "\\large" } },
    { id: "b", text: "b", style: { hyperLink: "https://example.org/?q=url(1)" } },
    ...["data-resources/0a-1.b", "data:image/png;base64,AA==", "https://example.org/a.png"].map(
      (url) => ({ id: "c", type: "composite", text: "\\image-container", elements: {}, url }),
    ),
  ];
  const document = { id: "n0.0", lines: [{ id: "n0.1", blocks: kept }] } as unknown as EditorModel;
  // Without the clone the document would be compared with itself, and any change would go
  // unnoticed.
  expect(corruptionRecovery.repairDocument(structuredClone(document))).toEqual(document);
});
