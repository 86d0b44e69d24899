import { beforeAll, expect, test, vi } from "vitest";
import { editorOf, lineOf, stateOf } from "../../model/editorFixture.ts";
import {
  createRandom,
  edits,
  formula,
  pickRoutes,
  type Random,
  registerTestSymbols,
  table,
} from "../../model/randomEdits.ts";
import type { Block, EditorModel } from "../../model/types.ts";
import type { ChangeMessage } from "../types.ts";
import { isSameValue } from "./charSlots.ts";
import { SharedSite } from "./sharedSites.ts";

beforeAll(() => {
  registerTestSymbols();
  vi.spyOn(console, "warn").mockImplementation(() => {});
  vi.spyOn(console, "debug").mockImplementation(() => {});
});

const walks = Number(process.env.WALKS ?? 60);
const first = Number(process.env.SEED ?? 1);

test.each(Array.from({ length: walks }, (_, index) => first + index))(
  "walk %i: sites that edit at once end with the same document",
  (seed) => {
    const random = createRandom(seed * 7919);
    const document = editorOf("The first line", lineOf("with ", formula(), " inside"), table("a", "b"));
    const sites: SharedSite[] = [];
    const late: { to: number; message: ChangeMessage }[] = [];
    const send = (message: ChangeMessage) => {
      sites.forEach((_, to) => {
        if (to + 1 === message.siteId) return;
        late.push({ to, message });
        if (random.next() < 0.1) late.push({ to, message });
      });
    };
    for (const siteId of [1, 2, 3]) {
      sites.push(new SharedSite(siteId, structuredClone(document), send));
    }
    const log: string[] = [];
    const deliver = (share: number) => {
      for (const letter of late.splice(0)) {
        if (random.next() < share) sites[letter.to]?.inbox.push(letter.message);
        else late.push(letter);
      }
      late.sort(() => random.next() - 0.5);
    };
    try {
      for (let step = 0; step < 25; step += 1) {
        for (const site of sites) {
          for (let count = random.below(3); count > 0; count -= 1) log.push(editSite(site, random));
          site.tick();
        }
        deliver(0.4);
      }
      for (let round = 0; round < 10 && (round === 0 || late.length > 0); round += 1) {
        deliver(1);
        for (const site of sites) site.tick();
      }
    } catch (error) {
      throw new Error(`seed ${seed}: ${(error as Error).stack}\n${log.slice(-5).join("\n")}`);
    }
    const [one, ...others] = sites.map(({ editor }) => describeEditor(editor));
    for (const other of others) expect(other, `seed ${seed}`).toEqual(one);
  },
);

function editSite(site: SharedSite, random: Random): string {
  const [name, edit] = random.pick(edits);
  const [caret, other] = pickRoutes(site.editor, random);
  const result = edit(stateOf(site.editor, caret, other), random);
  if (result) {
    site.editor = result.editorModel;
    site.selected = result.editorSelected;
  }
  return `${name} at ${JSON.stringify([caret, other])}`;
}

/** What a reader sees: how text is cut into blocks may differ between sites. */
function describeEditor(editor: EditorModel): unknown {
  return JSON.parse(
    JSON.stringify({
      ...editor,
      lines: editor.lines.map((line) => ({ ...line, blocks: describeBlocks(line.blocks) })),
    }),
  );
}

function describeBlocks(blocks: readonly Block[]): object[] {
  const described: { text?: string; style?: unknown; type?: string }[] = [];
  for (const block of blocks) {
    const last = described.at(-1);
    const styles = Object.entries(block.style ?? {}).sort(([a], [b]) => (a < b ? -1 : 1));
    const style = styles.length > 0 ? Object.fromEntries(styles) : undefined;
    if (block.type) {
      const elements = Object.entries("elements" in block ? block.elements : {}).map(
        ([key, editor]) => [key, editor && describeEditor(withoutSpans(editor, block))],
      );
      described.push({ ...block, style, ...{ elements: Object.fromEntries(elements) } });
    } else if (last && !last.type && isSameValue(last.style, style)) last.text += block.text;
    else described.push({ text: block.text, style });
  }
  return described;
}

/** Only tables can merge cells; the edits of the walk don't ask. */
function withoutSpans(editor: EditorModel, { text }: Block): EditorModel {
  if (text !== "\\matrix") return editor;
  const { colSpan: _columns, rowSpan: _rows, hidden: _hidden, ...cell } = editor;
  return cell;
}
