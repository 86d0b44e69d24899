/*
 * Lets three simulated sites edit the same document at random and checks that they end alike. In
 * each step the sites edit and tick, then a part of the messages underway is delivered in random
 * order. Halfway one site is replaced by a newcomer, and at the end everything is delivered before
 * the documents are compared. The second test adds a stranger, whose messages are partly spoiled
 * and whose own document isn't compared. Choices are drawn from one seeded generator, so the order
 * of the calls to `random` is part of a walk: another draw changes all that follow.
 */
import { beforeAll, expect, test, vi } from "vitest";
import { editorOf, lineOf, stateOf } from "../../model/edit/editorFixture.ts";
import {
  createRandom,
  edits,
  formula,
  pickRoutes,
  type Random,
  registerTestSymbols,
  table,
} from "../../model/edit/randomEdits.ts";
import type { Block, EditorModel, ElementMap, TabularBlock } from "../../model/records/types.ts";
import { readSyncMessage } from "../serverCommands.ts";
import type { ChangeMessage } from "../types.ts";
import { createSharedBlocks, editBlocks } from "./blockEdits.ts";
import { isSameValue } from "./charSlots.ts";
import { SharedSite } from "./sharedSites.ts";

// Several people edit one document. Their messages come late, in any order and some of them twice,
// and all must end with the same document. SEED=7 WALKS=1 repeats a walk that failed.

const first = Number(process.env.SEED ?? 1);
const walks = Number(process.env.WALKS ?? 60);
/**
 * By default the seeds are 1 to 60; SEED=7 WALKS=1 gives just 7.
 */
const seeds = Array.from({ length: walks }, (_, index) => first + index);
const steps = 24;

beforeAll(() => {
  registerTestSymbols();
  // Merging warns about each operation that has to wait, which is common here as messages come out
  // of order.
  vi.spyOn(console, "warn").mockImplementation(() => {});
  vi.spyOn(console, "debug").mockImplementation(() => {});
});

test.each(seeds)("walk %i: sites that edit at once end with the same document", (seed) =>
  walk(seed),
);

test.each(seeds)("walk %i: a stranger who sends anything can't keep the others apart", (seed) =>
  walk(seed, 2),
);

/** @param stranger whose messages may hold anything */
function walk(seed: number, stranger?: number): void {
  const random = createRandom(seed * 7919);
  const { sites, deliver } = connectSites(random, stranger);
  // A document that only one site edits must come out at the others as it is there.
  const isWriter = ({ siteId }: SharedSite) => siteId === 1 || seed % 5 > 0 || siteId === stranger;
  // Earlier documents of all sites but the stranger, from which an undo picks one, maybe that of
  // another site.
  const past: EditorModel[] = [];
  // A tick can send new messages, so one round isn't enough. It ends when all sites have ticked
  // and nothing is underway.
  const deliverAll = () => {
    do {
      for (const site of sites) site.tick();
    } while (deliver(1) > 0);
  };
  for (let step = 0; step < steps; step += 1) {
    for (const site of sites) {
      if (site.siteId !== stranger) past.push(site.editor);
      for (let count = isWriter(site) ? random.below(3) : 0; count > 0; count -= 1) {
        editSite(site, random, `seed ${seed}, step ${step}`);
      }
      site.tick();
      if (!isWriter(site) || random.next() > 0.05) continue;
      // An undo brings back what was deleted, maybe at several sites at once.
      site.editor = random.pick(past);
      site.tick(true);
    }
    deliver(0.4);
    // With 24 steps this goes on once, after step 12.
    if (step !== steps / 2) continue;
    // The newcomer starts from the state of the first site. Messages still underway to the site
    // that leaves would be lost to it.
    deliverAll();
    // Somebody leaves, and somebody else comes and gets the document from the first site.
    sites[2] = (sites[0] as SharedSite).join(4);
  }
  deliverAll();
  // The stranger's own document may differ, as the others can refuse what it sends or get it in
  // another form.
  const honest = sites.filter(({ siteId }) => siteId !== stranger);
  const [one, ...others] = honest.map(({ editor }) => describeEditor(editor));
  // The seed in the message is what is needed to repeat the walk.
  for (const other of others) expect(other, `seed ${seed}`).toEqual(one);
}

/** Three sites, and what delivers some of the messages on their way between them. */
function connectSites(
  random: Random,
  stranger?: number,
): { sites: SharedSite[]; deliver: (share: number) => number } {
  const text = ["The first line", lineOf("with ", formula(), " inside"), table("a", "b")];
  const document = {
    ...editorOf(...text, ...createSharedBlocks()),
    pageSettings: { fontSize: 12 },
  };
  const sites: SharedSite[] = [];
  let underway: { readonly to: SharedSite; readonly message: ChangeMessage }[] = [];
  const send = (sent: ChangeMessage) => {
    // About half of the stranger's messages are spoiled. They must pass `receive` as from outside,
    // and those that it refuses reach nobody.
    const isTampered = sent.siteId === stranger && random.next() < 0.5;
    const message = isTampered ? receive(tamper(sent, random)) : sent;
    if (!message) return;
    for (const to of sites.filter(({ siteId }) => siteId !== message.siteId)) {
      underway.push({ to, message });
      // About one message in ten is sent twice to the same site, and the second copy must change
      // nothing.
      if (random.next() < 0.1) underway.push({ to, message });
    }
  };
  for (const id of [1, 2, 3]) {
    // Each site gets its own copy; with a common object, an edit at one could show at the others
    // without a message.
    sites.push(new SharedSite(id, { editor: structuredClone(document), crdt: undefined }, send));
  }
  const deliver = (share: number) => {
    const shuffled = underway.sort(() => random.next() - 0.5);
    // Rounding up delivers at least one message if there are any: of 3 messages, a share of 0.4
    // takes 2. So 0 means that nothing was underway, which ends `deliverAll`.
    const count = Math.ceil(shuffled.length * share);
    for (const { to, message } of shuffled.slice(0, count)) to.inbox.push(message);
    underway = shuffled.slice(count);
    return count;
  };
  return { sites, deliver };
}

function receive(message: ChangeMessage): ChangeMessage | undefined {
  try {
    return readSyncMessage(message, JSON.stringify(message)) as ChangeMessage;
  } catch {
    // A refused message counts as lost, not as a failure of the test.
    return undefined;
  }
}

const wrongValues = [
  null,
  "",
  "x",
  "\\table",
  "\\frac",
  "lines",
  "mu",
  -1,
  3,
  1e9,
  {},
  [],
  { id: "n1" },
];

/** Some parts are gone or stand where others belong. */
function tamper(message: ChangeMessage, random: Random): ChangeMessage {
  // The copy keeps the sender's own message as it was.
  const { cursor, operations } = structuredClone(message);
  const places: { owner: Record<string, unknown>; key: string }[] = [];
  // Lists every key at every depth with the object that holds it, so whole operations are as
  // likely to be picked as single numbers.
  const collect = (owner: Record<string, unknown>) => {
    for (const [key, value] of Object.entries(owner)) {
      places.push({ owner, key });
      if (typeof value === "object" && value) collect(value as typeof owner);
    }
  };
  collect({ cursor, operations });
  for (let count = 1 + random.below(3); count > 0; count -= 1) {
    const { key, owner } = random.pick(places);
    const other = random.pick(places);
    const part = random.next() < 0.4 ? other.owner[other.key] : random.pick(wrongValues);
    // The part is copied because an object put inside itself would form a circle, which JSON can't
    // write. Undefined becomes null, as it has no JSON form either.
    owner[key] = JSON.parse(JSON.stringify(part ?? null));
  }
  // The site stays that of the sender, so the message isn't sent back to it.
  return { ...message, cursor, operations };
}

function editSite(site: SharedSite, random: Random, where: string): void {
  if (random.next() < 0.3) {
    site.editor = editBlocks(site.editor, random);
    return;
  }
  if (random.next() < 0.05) {
    const pageSettings = { ...site.editor.pageSettings, fontSize: random.below(20) };
    site.editor = { ...site.editor, pageSettings };
    return;
  }
  const [name, edit] = random.pick(edits);
  const [caret, other] = pickRoutes(site.editor, random);
  try {
    const result = edit(stateOf(site.editor, caret, other), random);
    if (!result) return;
    site.editor = result.editorModel;
    site.selected = result.editorSelected;
  } catch (error) {
    // Names the seed, step, edit and carets, and keeps the original error as the cause.
    throw new Error(`${where}, ${name} at ${JSON.stringify([caret, other])}`, { cause: error });
  }
}

/** What a reader sees: how text is cut into blocks may differ between sites. */
function describeEditor(editor: EditorModel): object {
  const lines = editor.lines.map((line) => ({ ...line, blocks: describeBlocks(line.blocks) }));
  // JSON leaves out undefined fields, so an absent field and an undefined one compare as equal.
  return JSON.parse(JSON.stringify({ ...editor, lines }));
}

function describeBlocks(blocks: readonly Block[]): object[] {
  const described: { text?: string; style?: object; type?: string }[] = [];
  for (const block of blocks) {
    // Sites may have set the styles in another order, so they are sorted by name.
    const styles = Object.entries(block.style ?? {}).sort(([a], [b]) => (a < b ? -1 : 1));
    const style = styles.length > 0 ? Object.fromEntries(styles) : undefined;
    const last = described.at(-1);
    // Blocks with a type stay separate. Neighbouring texts of the same style are joined, so "ab"
    // and "c" at one site equal "abc" at another.
    if (block.type) described.push({ ...block, style, ...describeParts(block as SharedBlock) });
    else if (last && !last.type && isSameValue(last.style, style)) last.text += block.text;
    else described.push({ text: block.text, style });
  }
  return described;
}

interface SharedBlock extends TabularBlock {
  readonly ___tempElements?: ElementMap;
}

function describeParts(block: SharedBlock): object {
  const { elements, ___tempElements, hiddenData, columnWidths } = block;
  const describeAll = (map: ElementMap = {}) =>
    Object.fromEntries(
      Object.entries(map).map(([key, each]) => [key, each && describeCell(each, block)]),
    );
  // A list of widths in which none is set counts as no list at all.
  return {
    elements: describeAll(elements),
    ___tempElements: describeAll(___tempElements),
    hiddenData: hiddenData && describeEditor(hiddenData),
    columnWidths: columnWidths?.some((width) => width) ? columnWidths : undefined,
  };
}

/** Only tables can merge cells; the edits of the walk don't ask. */
function describeCell(editor: EditorModel, { text }: Block): object {
  if (text !== "\\matrix") return describeEditor(editor);
  const { colSpan: _columns, rowSpan: _rows, hidden: _hidden, ...cell } = editor;
  return describeEditor(cell);
}
