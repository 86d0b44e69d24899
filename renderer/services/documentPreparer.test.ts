/*
 * Runs real documents through the parser and the preparer and looks at the model that comes out,
 * with only the font loader replaced. The preparer works in place, so the tests read their results
 * from the same root that they passed in. Between them they cover settings, damaged lines,
 * bibliographies and list styles.
 */
import { expect, test, vi } from "vitest";
import type { EditorModel } from "../model/records/types.ts";
import { documentPreparer } from "./documentPreparer.ts";
import { fetchedDocumentParser } from "./fetchedDocumentParser.ts";

vi.mock("./fonts/documentFontsLoader.ts", () => ({
  documentFontsLoader: { fetch: async () => [] },
}));

/** A centred list line, and a list inside a theorem; the last line has lost its blocks. */
const text = (version?: number) =>
  JSON.stringify({
    id: "root",
    version,
    lines: [
      { id: "1", style: { listType: "number", align: "center" }, blocks: [] },
      { id: "2", style: { align: "center" }, blocks: [] },
      {
        id: "3",
        blocks: [
          {
            id: "b",
            type: "composite",
            text: "\\theorem",
            elements: {
              value: {
                id: "v",
                lines: [{ id: "4", style: { listType: "number", align: "right" }, blocks: [] }],
              },
            },
          },
        ],
      },
      { id: "5" },
    ],
  });

async function prepare(version?: number) {
  // The print settings are JSON inside JSON, so the parser has to decode twice to reach the scale
  // of 2.
  const document = fetchedDocumentParser.handleDocumentResponse({
    id: "d",
    name: "d",
    data: text(version),
    settings: '{"print":"{\\"scale\\":2}"}',
  });
  expect(document.settings).toEqual({ print: { scale: 2 } });
  await documentPreparer.run(document.data);
  const [list, plain, theorem, damaged] = document.data.lines;
  const block = theorem?.blocks[0] as unknown as { elements: Record<string, EditorModel> };
  // Line "5" came without blocks; the repair must give it an empty array.
  expect(damaged?.blocks).toEqual([]);
  return [list?.style, plain?.style, block.elements.value?.lines[0]?.style];
}

test("an old document's bibliography takes over the database of the page settings", async () => {
  const list = { id: "b", type: "composite", text: "\\bibliography", elements: {} };
  const bibDatabase = { items: [], cslLocale: "de-DE" };
  const root = {
    id: "root",
    pageSettings: { cites: { bibDatabase, lineStyle: { padLeftEm: 2 } } },
    lines: [{ id: "1", blocks: [list, { ...list, bibDb: { name: "own" } }] }],
  } as unknown as EditorModel;
  // The first bibliography has no database and takes the page's, while the second must keep its
  // own.
  await documentPreparer.run(root);
  expect(root.lines.flatMap(({ blocks }) => blocks)).toMatchObject([
    { bibDb: { name: "main", cslLocale: "de-DE" }, bibLineStyle: { padLeftEm: 2 } },
    { bibDb: { name: "own" } },
  ]);
  // The name "main" may only appear on a copy; the settings' own object stays as it was.
  expect(bibDatabase).not.toHaveProperty("name");
});

test("old documents lose list styles that lists no longer take, newer ones keep theirs", async () => {
  // Without a version, the outer list loses its alignment, while the line inside the theorem loses
  // its list type and keeps its alignment.
  expect(await prepare()).toEqual([
    { listType: "number" },
    { align: "center" },
    { align: "right" },
  ]);
  expect(await prepare(2)).toEqual([
    { listType: "number", align: "center" },
    { align: "center" },
    { listType: "number", align: "right" },
  ]);
});
