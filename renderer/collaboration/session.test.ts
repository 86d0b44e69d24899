import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { composite, editorOf, lineOf, show, stateOf } from "../model/edit/editorFixture.ts";
import { insertRemoveOps } from "../model/edit/insertRemoveOps.ts";
import { createRandom, table } from "../model/edit/randomEdits.ts";
import { modelFactory } from "../model/records/modelFactory.ts";
import type { Block, CursorRoute, EditorModel, LineModel } from "../model/records/types.ts";
import { CollaborationService } from "./test-server/CollaborationService.ts";
import { createLinkedWebSocket } from "./test-server/linkedWebSocket.ts";
import { RecordParticipant } from "./test-server/RecordParticipant.ts";

let service: CollaborationService;

beforeEach(() => {
  vi.useFakeTimers();
  for (const name of ["info", "warn", "log"] as const) vi.spyOn(console, name).mockReturnValue();
  service = new CollaborationService(modelFactory.createOneTextEditor("-"));
  vi.stubGlobal("WebSocket", createLinkedWebSocket(service));
});
afterEach(() => {
  for (const participant of participants.splice(0)) participant.leave();
  vi.useRealTimers();
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

const participants: RecordParticipant[] = [];

async function join(count: number): Promise<readonly RecordParticipant[]> {
  const joined = Array.from({ length: count }, () => new RecordParticipant());
  participants.push(...joined);
  await pass(2);
  return joined;
}

const pass = (seconds: number) => vi.advanceTimersByTimeAsync(seconds * 1000);
const textsOf = (list: readonly RecordParticipant[]) => list.map(({ text }) => text);

test("what was written while the connection was gone arrives, once and everywhere", async () => {
  const all = await join(3);
  const [a, b] = all as [RecordParticipant, RecordParticipant];
  a.write("a", 0);
  // The messages of this tick go into connections that are gone already.
  await pass(0.5);
  service.breakConnections();
  service.isDown = true;
  a.write("A", 1);
  b.write("b", 1);
  await pass(10);
  expect(a.session.hasUnconfirmedChanges()).toBe(true);
  service.isDown = false;
  await pass(20);
  expect(textsOf(all)).toEqual(["aA-b", "aA-b", "aA-b"]);
  expect(a.session.hasUnconfirmedChanges()).toBe(false);
  expect(await a.session.requestSave()).toBe(true);
});

test("what the service never took is sent again, and a silent connection is given up", async () => {
  const all = await join(2);
  const [a, b] = all as [RecordParticipant, RecordParticipant];
  service.isDeaf = true;
  for (const letter of "abcd") {
    a.write(letter, 0);
    await pass(1);
  }
  service.isDeaf = false;
  await pass(20);
  expect(textsOf(all)).toEqual(["dcba-", "dcba-"]);

  service.isDeaf = true;
  b.write("!", 5);
  await pass(32);
  service.isDeaf = false;
  await pass(20);
  expect(textsOf(all)).toEqual(["dcba-!", "dcba-!"]);
  expect(a.session.hasUnconfirmedChanges()).toBe(false);
});

test("a change that the service lost on its way is asked for", async () => {
  const [a, b] = (await join(2)) as [RecordParticipant, RecordParticipant];
  service.losses = 1;
  a.write("lost ", 0);
  await pass(1);
  a.write("late ", 5);
  service.delay = 3000;
  await pass(2);
  expect(b.text).toBe("-");
  await pass(20);
  expect(b.text).toBe("lost late -");
});

test("somebody who came later deletes a line that was written since", async () => {
  const [a] = (await join(1)) as [RecordParticipant];
  const [b] = (await join(1)) as [RecordParticipant];
  for (const letter of "gone") {
    a.write(letter, 0);
    await pass(1);
  }
  b.selected = { lineIndex: 0, charIndex: 0 };
  await pass(1);
  b.model = { ...(b.model as EditorModel), lines: editorOf("new").lines };
  await pass(2);
  expect(textsOf([a, b])).toEqual(["new", "new"]);
});

test("what two people take away at once comes back when both undo it", async () => {
  service = new CollaborationService(editorOf("one", "two", "three"));
  vi.stubGlobal("WebSocket", createLinkedWebSocket(service));
  const all = await join(2);
  const deleteLine = (one: RecordParticipant) => {
    const model = one.model as EditorModel;
    one.model = { ...model, lines: model.lines.toSpliced(1, 1) };
  };
  const joinLines = (one: RecordParticipant) => {
    one.selected = { lineIndex: 1, charIndex: 0 };
    one.edit((state) => insertRemoveOps.removeCurrent(state));
  };
  for (const take of [deleteLine, joinLines]) {
    for (const one of all) take(one);
    await pass(3);
    expect(textsOf(all)).toEqual(
      take === deleteLine ? ["one|three", "one|three"] : ["onetwo|three", "onetwo|three"],
    );
    for (const one of all) {
      one.bridge.handleMtColEvent({ type: "undo" });
      await pass(2);
    }
    expect(textsOf(all)).toEqual(["one|two|three", "one|two|three"]);
  }
});

test.each<[string, (model: EditorModel) => object | undefined, string, number?]>([
  ["joins the first half", (model) => removeBefore(model, "1/0"), "-one two three"],
  [
    "moves the first half",
    ({ lines: [one, two, ...rest], ...model }) => ({
      editorModel: { ...model, lines: [two, one, ...rest] },
    }),
    "two three|-one ",
  ],
  ["splits the line, too", (model) => split(model, "1/6"), "-one |two th|ree", 1500],
])("an undone Enter loses nothing when somebody else %s", async (_, change, text, delay = 0) => {
  service = new CollaborationService(editorOf("one ", "two three"));
  vi.stubGlobal("WebSocket", createLinkedWebSocket(service));
  const all = await join(2);
  const [b, a] = all as [RecordParticipant, RecordParticipant];
  b.edit((state) => insertRemoveOps.insertInput("-", state));
  await pass(2);
  a.edit(() => split(a.model as EditorModel, "1/4"));
  service.delay = delay;
  await pass(1.2);
  b.edit(() => change(b.model as EditorModel));
  await pass(1.2);
  a.bridge.handleMtColEvent({ type: "undo" });
  await pass(8);
  expect(textsOf(all)).toEqual([text, text]);
});

const split = (model: EditorModel, place: string) =>
  insertRemoveOps.insertNewLine(stateOf(model, place));
const removeBefore = (model: EditorModel, place: string) =>
  insertRemoveOps.removeCurrent(stateOf(model, place));

test("undo and redo keep what others wrote, also in text that was brought back", async () => {
  const all = await join(2);
  const [a, b] = all as [RecordParticipant, RecordParticipant];
  const undo = async (type: "undo" | "redo") => {
    a.bridge.handleMtColEvent({ type });
    await pass(2);
  };
  a.write("one", 0);
  await pass(2);
  a.write("two", 3);
  await pass(2);
  b.write("B", 0);
  await pass(2);
  await undo("undo");
  expect(textsOf(all)).toEqual(["Bone-", "Bone-"]);
  await undo("redo");
  b.write("!", 6);
  await pass(2);
  expect(textsOf(all)).toEqual(["Bonetw!o-", "Bonetw!o-"]);
  await undo("undo");
  expect(textsOf(all)).toEqual(["Bone!-", "Bone!-"]);
  await undo("undo");
  await undo("undo");
  expect(textsOf(all)).toEqual(["B!-", "B!-"]);
  await undo("redo");
  b.write("?", 0);
  await pass(2);
  // A change of one's own ends what can be done again.
  a.write("A", 0);
  await undo("redo");
  expect(textsOf(all)).toEqual(["A?Bone!-", "A?Bone!-"]);
});

test("undo keeps what others wrote in a line, a half or a table that goes with it", async () => {
  const all = await join(2);
  const [a, b] = all as [RecordParticipant, RecordParticipant];
  const undo = async (type: "undo" | "redo") => {
    a.bridge.handleMtColEvent({ type });
    await pass(2);
    return all.map(({ model }) => show(model));
  };
  const write = async (one: RecordParticipant, place: string, content: string | Block) => {
    one.selected = stateOf(one.model as EditorModel, place).cursorSelected as CursorRoute;
    one.edit((state) =>
      content === "\n"
        ? insertRemoveOps.insertNewLine(state)
        : insertRemoveOps.insertInput(content, state),
    );
    await pass(2);
  };
  await write(a, "0/0", "one two");
  await write(a, "0/3", "\n");
  await write(b, "1/4", "!");
  expect(await undo("undo")).toEqual(["one two!-", "one two!-"]);
  await write(a, "0/9", "\n");
  await write(b, "1/0", "B");
  expect(await undo("undo")).toEqual(["one two!-⏎B", "one two!-⏎B"]);
  await write(a, "1/1", table("", ""));
  await write(b, "2/0/0_0/0/0", "C");
  const filled = "one two!-⏎B⏎[\\table 0_0:C 0_1: 1_0: 1_1:]";
  expect(await undo("undo")).toEqual([filled, filled]);
  // Only the first words are the user's own by now.
  for (let step = 0; step < 5; step++) await undo("undo");
  expect(await undo("undo")).toEqual(Array(2).fill(filled.replace("one two", "")));
});

test("undo takes no letters out of the text that it brings back", async () => {
  const all = await join(2);
  const [a, b] = all as [RecordParticipant, RecordParticipant];
  const write = async (one: RecordParticipant, lines: EditorModel["lines"]) => {
    one.model = { ...(one.model as EditorModel), lines };
    await pass(2);
  };
  await write(a, editorOf("alpha ", "beta ", "gamma delta epsilon").lines);
  await write(a, editorOf("first half", "second half").lines);
  const [first, second] = (b.model as EditorModel).lines as [LineModel, LineModel];
  await write(b, [first, { ...second, blocks: lineOf("second half by Y").blocks }]);
  a.bridge.handleMtColEvent({ type: "undo" });
  await pass(2);
  const texts = all.map(({ model }) => show(model));
  expect(texts[0]).toBe(texts[1]);
  expect(texts[0]?.replace(" by Y", "").replace(/^⏎|⏎$/, "")).toBe(
    "alpha ⏎beta ⏎gamma delta epsilon",
  );
});

test.each([1, 3, 4])("undoing all leaves exactly what the others wrote (%i)", async (seed) => {
  const random = createRandom(seed);
  const all = await join(3);
  const [a] = all as [RecordParticipant];
  const count = (letter: string) => a.text?.split(letter).length ?? 0;
  for (let round = 0; round < 60; round++) {
    const index = random.below(3);
    const one = all[index] as RecordParticipant;
    const place = random.below((one.text?.length ?? 0) + 1);
    if (index > 0 || random.next() < 0.6) one.write("abc".charAt(index), place);
    else one.bridge.handleMtColEvent({ type: random.pick(["undo", "redo"]) });
    await pass(random.next() * 2);
  }
  await pass(2);
  const [letters, others] = [count("a"), count("b") + count("c")];
  expect(letters).toBeGreaterThan(1);
  for (let step = 0; step < 60; step++) a.bridge.handleMtColEvent({ type: "undo" });
  await pass(2);
  expect([count("a"), count("b") + count("c")]).toEqual([1, others]);
  expect(new Set(textsOf(all)).size).toBe(1);
});

test("whatever happens, all have the same text in the end", async () => {
  const random = createRandom(7);
  const all = await join(3);
  for (let round = 0; round < 300; round++) {
    const one = random.pick(all);
    const length = one.text?.length ?? 0;
    const kind = random.below(20);
    if (kind < 12) one.write(String.fromCharCode(97 + random.below(26)), random.below(length + 1));
    else if (kind < 15) one.bridge.handleMtColEvent({ type: "undo" });
    else if (kind < 17) one.bridge.handleMtColEvent({ type: "redo" });
    else if (kind === 17) service.breakConnections();
    else if (kind === 18) service.losses = 2;
    else service.delay = random.pick([0, 0, 2500]);
    await pass(random.next());
  }
  Object.assign(service, { losses: 0, delay: 0 });
  await pass(60);
  expect(all.map(({ status }) => status)).toEqual([{ type: "ok" }, { type: "ok" }, { type: "ok" }]);
  expect(all[0]?.text?.length).toBeGreaterThan(10);
  expect(new Set(textsOf(all)).size).toBe(1);
});

test("a hidden tab changes when it shows again; a newcomer gets a copy that somebody gave", async () => {
  const [a, b] = (await join(2)) as [RecordParticipant, RecordParticipant];
  b.hidden = true;
  a.write("seen ", 0);
  await pass(2);
  a.write("later ", 5);
  await pass(2);
  expect(b.text).toBe("-");
  b.hidden = false;
  await pass(1);
  expect(b.text).toBe("seen later -");

  service.requestDocument();
  await pass(1);
  expect(JSON.parse(service.getDocument().meta).messageIds).toHaveLength(2);
  const [late] = (await join(1)) as [RecordParticipant];
  expect(late.text).toBe("seen later -");
  late.write("c", 0);
  await pass(1);
  expect(textsOf([a, b])).toEqual(["cseen later -", "cseen later -"]);
});

test.each<[string, LineModel, (text: string) => string, string]>([
  [
    "a table of a billion rows",
    lineOf(table("a", "b")),
    (text) => text.replace('"row":2', '"row":1000000000'),
    "-⏎[\\table 0_0:a 0_1:b 1_0: 1_1:]",
  ],
  [
    "a line without content",
    lineOf("x"),
    (text) => text.replace(/,"blocks":\[\{"id":"[^"]*","text":"x"\}\]/, ""),
    "-⏎",
  ],
  [
    "500 fractions in one another",
    lineOf("x"),
    (text) => text.replace(/\{"id":"[^"]*","text":"x"\}/, JSON.stringify(nestFractions(500))),
    "-",
  ],
  ["no operation", lineOf("x"), (text) => text.replace('"elu"', '"constructor"'), "-"],
])("nobody is stopped by a stranger who sends %s", async (_, line, change, text) => {
  const [stranger, ...present] = (await join(3)) as [RecordParticipant, ...RecordParticipant[]];
  const model = stranger.model as EditorModel;
  stranger.model = { ...model, lines: [...model.lines, line] };
  service.tamper = change;
  await pass(2);
  service.tamper = undefined;
  const late = await join(1);
  stranger.leave();
  await pass(1);
  service.requestDocument();
  await pass(1);
  expect(JSON.parse(service.getDocument().meta).messageIds).toHaveLength(1);
  const others = [...present, ...late, ...(await join(1))];
  expect(others.map(({ model }) => show(model))).toEqual(Array(4).fill(text));
  for (const each of others) each.edit((state) => insertRemoveOps.insertInput("!", state));
  await pass(3);
  expect(others.map(({ model }) => show(model))).toEqual(Array(4).fill(`!!!!${text}`));
  expect(others.map(({ status }) => status.type)).toEqual(Array(4).fill("ok"));
});

const nestFractions = (levels: number): Block =>
  levels === 0
    ? composite("\\frac", { value: "", sub1: "" })
    : composite("\\frac", { value: editorOf(lineOf(nestFractions(levels - 1))), sub1: "" });

test("what others wouldn't take as it is doesn't stay with its sender either", async () => {
  const all = await join(2);
  const [a, b] = all as [RecordParticipant, RecordParticipant];
  const add = async (block: Block) => {
    const model = a.model as EditorModel;
    a.model = { ...model, lines: [...model.lines, lineOf(block)] };
    await pass(2);
  };
  await add(Object.assign(table("a", "b"), { row: 1e9 }));
  const texts = all.map(({ model }) => JSON.stringify(model?.lines[1]));
  expect(texts[0]).toContain('"row":2');
  expect(texts[0]).toBe(texts[1]);
  // Nobody can take this one: the session ends for its sender alone.
  await add(nestFractions(500));
  expect([a.status.type, b.status.type]).toEqual(["reload", "ok"]);
  expect(b.model?.lines).toHaveLength(2);
});

test("a failing editor or a service that is gone for good ends the session, and nothing is confirmed", async () => {
  const [a, b] = (await join(2)) as [RecordParticipant, RecordParticipant];
  a.model = { ...(a.model as EditorModel), lines: "damaged" as never };
  await pass(2);
  expect(a.status.type).toBe("reload");
  expect(a.isClosed).toBe(true);
  expect(service.log.join()).toContain("LogType:InternalError");

  service.isDown = true;
  service.breakConnections();
  b.write("kept ", 0);
  await pass(120);
  expect(b.isClosed).toBe(true);
  expect(b.session.hasUnconfirmedChanges()).toBe(true);
  expect(b.text).toBe("kept -");
});
