import { beforeAll, expect, test, vi } from "vitest";
import { composite, editorOf, pathOf, show, stateOf } from "../../model/edit/editorFixture.ts";
import { insertRemoveOps } from "../../model/edit/insertRemoveOps.ts";
import {
  createRandom,
  pickRoutes,
  registerTestSymbols,
  table,
} from "../../model/edit/randomEdits.ts";
import { modelQueries } from "../../model/records/modelQueries.ts";
import type {
  CursorRoute,
  EditorModel,
  LineModel,
  TabularBlock,
} from "../../model/records/types.ts";
import { tableOps } from "../../model/tables/tableOps.ts";
import type { ChangeMessage } from "../types.ts";
import { connectTwo, SharedSite } from "./sharedSites.ts";

beforeAll(() => {
  registerTestSymbols();
  vi.spyOn(console, "warn").mockImplementation(() => {});
  vi.spyOn(console, "debug").mockImplementation(() => {});
});

const walks = Number(process.env.WALKS ?? 60);

const characterOf = (index: number) => String.fromCodePoint(0x4e00 + index);

test.each(Array.from({ length: walks }, (_, index) => index + 1))(
  "walk %i: carets stay at their text",
  (seed) => {
    const random = createRandom(seed * 104_729);
    let written = 0;
    /** No character comes twice, so each can be found again. */
    const nextCharacter = () => characterOf(written++);
    const authors = new Map<string, SharedSite>();
    const document = editorOf(
      Array.from({ length: 6 }, nextCharacter).join(""),
      composite("\\frac", { value: nextCharacter() + nextCharacter(), sub1: nextCharacter() }),
      "",
    );
    const sites: SharedSite[] = [];
    const send = (message: ChangeMessage) => {
      for (const [index, site] of sites.entries()) {
        if (index + 1 !== message.siteId) site.inbox.push(message);
      }
    };
    for (const id of [1, 2, 3])
      sites.push(new SharedSite(id, { editor: structuredClone(document), crdt: undefined }, send));
    for (let step = 0; step < 60; step += 1) {
      const site = random.pick(sites);
      site.selected = pickRoutes(site.editor, random)[0];
      const state = stateOf(site.editor, site.selected);
      const edit = random.next();
      const count = written;
      const result =
        edit < 0.6
          ? insertRemoveOps.insertInput(nextCharacter(), state)
          : edit < 0.8 && modelQueries.findLeafSelected(site.selected).charIndex > 0
            ? insertRemoveOps.removeCurrent(state)
            : edit < 0.9
              ? insertRemoveOps.insertNewLine(state)
              : undefined;
      if (result && "editorModel" in result) {
        site.editor = result.editorModel;
        site.selected = result.editorSelected;
      }
      for (let code = count; code < written; code += 1) authors.set(characterOf(code), site);
      const other = random.pick(sites);
      const before = other.selected && lookAround(other.editor, other.selected);
      other.tick();
      if (!before || !other.selected) continue;
      const after = lookAround(other.editor, other.selected);
      const where = `seed ${seed}, step ${step}`;
      const text = show(other.editor);
      const isThere = (letter = "#") => letter !== "#" && text.includes(letter);
      const { left, right } = before;
      const isOwn = !!left && authors.get(left) === other;
      // Whoever goes on behind their own letter isn't parted from it, and stays there when it is gone.
      const beside = [left, isOwn ? undefined : right].filter(isThere);
      if (beside.length === 0) continue;
      expect(
        [after.left, after.right].some((text) => beside.includes(text)),
        where,
      ).toBe(true);
    }
  },
);

interface Surroundings {
  readonly left: string | undefined;
  readonly right: string | undefined;
}

function lookAround(editor: EditorModel, route: CursorRoute): Surroundings {
  const { lineIndex, charIndex, key, selected } = route;
  const line = editor.lines[lineIndex] as LineModel;
  const block = modelQueries.blockFromIndex(line, charIndex)?.block;
  const inner = block?.type === "composite" ? block.elements[key ?? ""] : undefined;
  if (inner && selected) return lookAround(inner, selected);
  const characters = [...textOf(line)];
  return { left: characters[charIndex - 1], right: characters[charIndex] };
}

/** One character for each place of the caret; a block counts as one. */
const textOf = ({ blocks }: LineModel): string =>
  blocks.map((block) => (block.type ? "#" : block.text)).join("");

test.each([
  ["a row above", "0/0/0_1/0/1", insertRow, "0/0/1_1/0/1"],
  ["text before it", "1/2", (editor: EditorModel) => type(editor, "1/0", "xy"), "1/4"],
  ["text at the end of its line", "1/3", (editor: EditorModel) => type(editor, "1/3", "xy"), "1/3"],
  ["the loss of what was behind it", "1/1", (editor: EditorModel) => erase(editor, "1/2"), "1/1"],
  [
    "the loss of its line",
    "2/2",
    (editor: EditorModel) => ({ ...editor, lines: editor.lines.slice(0, 2) }),
    "1/0",
  ],
])("a caret stays through %s", (_name, caret, edit, expected) => {
  const document = editorOf(table("a", "b"), "abc", "last");
  const [one, two] = connectTwo(document);
  one.selected = stateOf(document, caret).cursorSelected;
  two.editor = edit(document);
  two.tick();
  one.tick();
  expect(show(one.editor)).toBe(show(two.editor));
  expect(pathOf(one.selected as CursorRoute)).toBe(expected);
});

function insertRow(editor: EditorModel): EditorModel {
  const [line, ...lines] = editor.lines as [LineModel, ...LineModel[]];
  const grown = tableOps.insertNewRowAbove(line.blocks[0] as TabularBlock, "0_0");
  return { ...editor, lines: [{ ...line, blocks: [grown] }, ...lines] };
}

const type = (editor: EditorModel, place: string, text: string): EditorModel =>
  insertRemoveOps.insertInput(text, stateOf(editor, place))?.editorModel as EditorModel;

function erase(editor: EditorModel, place: string): EditorModel {
  const result = insertRemoveOps.removeCurrent(stateOf(editor, place));
  return result && "editorModel" in result ? result.editorModel : editor;
}

test("selected cells stay selected when a row comes above them", () => {
  const document = editorOf(table("a", "b"));
  const place = (keys: string[]): CursorRoute => ({ lineIndex: 0, charIndex: 0, keys });
  const [one, two] = connectTwo(document);
  one.selected = place(["0_0", "0_1"]);
  two.editor = insertRow(document);
  two.tick();
  one.tick();
  expect(one.selected).toEqual(place(["1_0", "1_1"]));
});
