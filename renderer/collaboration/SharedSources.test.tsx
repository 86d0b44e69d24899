import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { composite, editorOf } from "../model/edit/editorFixture.ts";
import { blockContents } from "../model/records/blockContents.ts";
import type { BibliographyBlock } from "../model/records/citationRecords.ts";
import { cslNodeTextRenderer } from "../model/records/cslNodeTextRenderer.ts";
import type { EditorModel } from "../model/records/types.ts";
import { CollaborationService } from "./test-server/CollaborationService.ts";
import { createLinkedWebSocket } from "./test-server/linkedWebSocket.ts";
import { RecordParticipant } from "./test-server/RecordParticipant.ts";

const participants: RecordParticipant[] = [];

beforeEach(() => {
  vi.useFakeTimers();
});
afterEach(() => {
  for (const participant of participants.splice(0)) participant.leave();
  vi.useRealTimers();
  vi.unstubAllGlobals();
});

const pass = (seconds: number) => vi.advanceTimersByTimeAsync(seconds * 1000);

const toItem = (title: string) => ({ id: title, cslObj: { id: title, type: "book", title } });

function listOf({ model }: RecordParticipant): BibliographyBlock {
  return model?.lines[0]?.blocks.find(({ type }) => type === "composite") as BibliographyBlock;
}

/** As with OK in the manager: what stays in the list stays the same object. */
function save(participant: RecordParticipant, ...titles: readonly string[]): void {
  const list = listOf(participant);
  const known = new Map(list.bibDb?.items?.map((item) => [item.id, item]));
  const items = titles.map((title) => known.get(title) ?? toItem(title));
  participant.model = blockContents.mapBlocks(participant.model as EditorModel, (block) =>
    block === list ? { ...block, bibDb: { ...list.bibDb, items } } : block,
  );
}

test("of two who save a bibliography at once, neither loses a source, and deleted ones stay away", async () => {
  const bibDb = { name: "main", items: ["Old", "Gone"].map(toItem) };
  const service = new CollaborationService(
    editorOf(composite("\\bibliography", {}, { bibDb } as object)),
  );
  vi.stubGlobal("WebSocket", createLinkedWebSocket(service));
  participants.push(...Array.from({ length: 3 }, () => new RecordParticipant()));
  await pass(2);
  const [a, b, c] = participants as [RecordParticipant, RecordParticipant, RecordParticipant];
  const readTitles = () =>
    participants.map((one) => [
      listOf(one)
        .bibDb?.items?.map(({ id }) => id)
        .toSorted(),
      cslNodeTextRenderer.render(listOf(one).cslInfo?.nodes ?? []).match(/\w{3,}/g),
    ]);
  const expectAll = (...titles: readonly string[]) =>
    vi.waitFor(
      () => expect(readTitles()).toEqual(participants.map(() => [titles, titles])),
      10_000,
    );

  service.delay = 1500;
  save(a, "Old", "Gone", "First");
  await pass(1);
  save(b, "Old", "Second");
  await pass(10);
  await expectAll("First", "Old", "Second");

  save(b, "Old", "Second");
  await pass(1);
  save(a, "First", "Old", "Second", "Third");
  await pass(10);
  await expectAll("Old", "Second", "Third");
  const { changeCount } = service;
  await pass(60);
  expect(service.changeCount).toBe(changeCount);

  // A third one saves before they know of what was taken over.
  save(a, "Old", "Second", "Third", "Fourth");
  save(b, "Old", "Second", "Third", "Fifth");
  await pass(3.3);
  save(c, ...(listOf(c).bibDb?.items ?? []).map(({ id }) => id), "Sixth");
  await pass(10);
  await expectAll("Fifth", "Fourth", "Old", "Second", "Sixth", "Third");

  // Nobody is there any more to take the first one's source over.
  save(a, "Fifth", "Old", "Last");
  await pass(0.5);
  save(b, "Fifth", "Old");
  await pass(1);
  b.leave();
  service.dismiss(2);
  participants.splice(1, 1);
  await pass(20);
  await expectAll("Fifth", "Last", "Old");
});
