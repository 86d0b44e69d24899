import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { modelFactory } from "../model/modelFactory.ts";
import { createRandom } from "../model/randomEdits.ts";
import type { CursorRoute, EditorModel } from "../model/types.ts";
import type { ColEditor } from "./BufferedMathType.ts";
import { ColResponseHandler } from "./ColResponseHandler.ts";
import { MtStateHandler } from "./MtStateHandler.ts";
import type { SessionStatus, StateEvent } from "./sessionTypes.ts";
import { CollaborationService } from "./test-server/CollaborationService.ts";
import { createLinkedWebSocket } from "./test-server/linkedWebSocket.ts";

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

const participants: Participant[] = [];

/** Somebody with a session, and with an editor that is a record only. */
class Participant {
  model: EditorModel | undefined;
  selected: CursorRoute = { lineIndex: 0, charIndex: 0 };
  hidden = false;
  status: SessionStatus = { type: "ok" };
  isClosed = false;
  readonly bridge = new MtStateHandler(500, (event) => {
    if (event.type === "provide-model") this.session.setMtModel(event.model);
    else if (event.type === "provide-col-controller") {
      this.session.setColController(event.controller);
    } else this.session.requestReloadPage(String(event.error), event.error);
  });
  readonly session: ColResponseHandler;

  constructor() {
    participants.push(this);
    const ticket = { token: "t", docUniqId: "d" };
    this.session = new ColResponseHandler("ws://service", ticket, (event) => this.#handle(event));
  }

  get text(): string | undefined {
    return this.model?.lines.map(({ blocks }) => blocks.map(({ text }) => text).join("")).join("|");
  }

  write(text: string, index: number): void {
    const before = this.text ?? "";
    const line = this.model?.lines[0];
    const [block] = line?.blocks ?? [];
    if (!this.model || !line || !block) throw new Error("Nothing to write in");
    const changed = { ...block, text: before.slice(0, index) + text + before.slice(index) };
    this.model = { ...this.model, lines: [{ ...line, blocks: [changed as typeof block] }] };
    this.selected = { lineIndex: 0, charIndex: index + text.length };
  }

  leave(): void {
    this.session.endSession();
    this.bridge.end();
  }

  readonly #editor: ColEditor = {
    getModel: () => this.model as EditorModel,
    getSafeSelected: () => this.selected,
    getSafeExtendedSelected: () => undefined,
    isColBusy: () => false,
    isHidden: () => this.hidden,
    colIncrementUpdate: ({ model, selection }) => {
      this.model = model ?? this.model;
      this.selected = selection?.selected ?? this.selected;
    },
  };

  #handle(event: StateEvent): void {
    switch (event.type) {
      case "data-state-received":
        this.model = event.data.model;
        this.bridge.setMathType(this.#editor);
        break;
      case "require-current-model":
        this.bridge.request("model-request");
        break;
      case "require-col-controller":
        this.bridge.request("col-controller-request");
        break;
      case "require-raw-model-json":
        this.session.setRawModelJson({ status: "empty" });
        break;
      case "session-status-change":
        this.status = event.sessionStatus;
        break;
      case "connection-state-change":
        this.isClosed = event.state.type === "close-state";
    }
  }
}

async function join(count: number): Promise<readonly Participant[]> {
  const joined = Array.from({ length: count }, () => new Participant());
  await pass(2);
  return joined;
}

const pass = (seconds: number) => vi.advanceTimersByTimeAsync(seconds * 1000);
const textsOf = (list: readonly Participant[]) => list.map(({ text }) => text);

test("what was written while the connection was gone arrives, once and everywhere", async () => {
  const all = await join(3);
  const [a, b] = all as [Participant, Participant];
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

test("a change that the service lost on its way is asked for", async () => {
  const [a, b] = (await join(2)) as [Participant, Participant];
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

test("undo and redo keep what others wrote, also in text that was brought back", async () => {
  const all = await join(2);
  const [a, b] = all as [Participant, Participant];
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
  const [a, b] = (await join(2)) as [Participant, Participant];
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
  const [late] = (await join(1)) as [Participant];
  expect(late.text).toBe("seen later -");
  late.write("c", 0);
  await pass(1);
  expect(textsOf([a, b])).toEqual(["cseen later -", "cseen later -"]);
});

test("a failing editor or a service that is gone for good ends the session, and nothing is confirmed", async () => {
  const [a, b] = (await join(2)) as [Participant, Participant];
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
