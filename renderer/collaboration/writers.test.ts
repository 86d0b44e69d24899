import { afterEach, beforeEach, expect, test, vi } from "vitest";
import { composite, editorOf, lineOf, show, stateOf } from "../model/edit/editorFixture.ts";
import { insertRemoveOps } from "../model/edit/insertRemoveOps.ts";
import {
  createRandom,
  edits,
  type Random,
  registerTestSymbols,
  table,
} from "../model/edit/randomEdits.ts";
import type { CursorRoute, EditorModel } from "../model/records/types.ts";
import { CollaborationService } from "./test-server/CollaborationService.ts";
import { createLinkedWebSocket } from "./test-server/linkedWebSocket.ts";
import { RecordParticipant } from "./test-server/RecordParticipant.ts";

// Two to four people with bad connections write words into one document, each letter by letter, and
// split, join and move its lines, insert formulas and tables and undo meanwhile. In the end every word
// is there, once and whole. SEED=7 WALKS=1 repeats a walk. In three to six of a thousand a word is
// still torn or stands twice: somebody has split, joined or undone a line again before the others knew
// of the first time. Very rarely both copies of a line go that three people have moved and joined.

const first = Number(process.env.SEED ?? 1);
const walks = Number(process.env.WALKS ?? 20);

beforeEach(() => {
  registerTestSymbols();
  vi.useFakeTimers();
  for (const name of ["info", "warn", "log", "debug"] as const) {
    vi.spyOn(console, name).mockReturnValue();
  }
});
afterEach(() => {
  vi.useRealTimers();
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

const pass = (milliseconds: number) => vi.advanceTimersByTimeAsync(milliseconds);

/** No letter comes twice: which of two equal ones is new can't be seen. */
let written = 0;
const firstLetter = 0x4e00;
const wordLength = 4;
const createWord = (): string =>
  String.fromCodePoint(...Array.from({ length: wordLength }, () => firstLetter + written++));

/** By the rest of its word. */
const isFollowed = (letter: string): boolean => {
  const index = letter.charCodeAt(0) - firstLetter;
  return index >= 0 && index % wordLength < wordLength - 1;
};

/** Edits that take no text away. */
const additions = edits.filter(([name]) =>
  ["insert", "row", "column", "style", "colour"].includes(name),
);

class Writer extends RecordParticipant {
  readonly words: string[] = [];
  /** Their own words may be missing then. */
  hasUndone = false;
  hasLeft = false;
  #rest = "";
  /** Nobody breaks and moves lines several times in a second. */
  #pause = 0;

  act(random: Random): void {
    if (this.#rest) {
      for (let count = 1 + random.below(3); count > 0 && this.#rest; count -= 1) this.#type();
      return;
    }
    this.#pause -= 1;
    if (this.#pause > 0) return;
    const gaps = findGaps(this.model as EditorModel);
    const place = random.pick(gaps);
    if (random.next() < 0.06) {
      const [name, edit] = random.pick(additions);
      const end = ["style", "colour"].includes(name) ? random.pick(gaps) : undefined;
      const state = stateOf(this.model as EditorModel, place, end);
      this.edit(() => edit(state, random));
      return;
    }
    const action = random.next();
    if (action >= 0.88) this.#pause = 8;
    if (action < 0.88) {
      if (random.next() < 0.4) this.selected = place;
      this.words.push(createWord());
      this.#rest = this.words.at(-1) as string;
    } else if (action < 0.92) {
      this.selected = place;
      this.edit((state) => insertRemoveOps.insertNewLine(state, true));
    } else if (action < 0.96) {
      this.selected = toLineStart(place);
      this.edit((state) => insertRemoveOps.removeCurrent(state));
    } else if (action < 0.98) this.#moveLine(random);
    else {
      this.hasUndone = true;
      this.bridge.handleMtColEvent({ type: random.pick(["undo", "undo", "redo"]) });
    }
  }

  finish(): void {
    while (this.#rest) this.#type();
  }

  #type(): void {
    const [letter = ""] = this.#rest;
    this.#rest = this.#rest.slice(1);
    this.edit((state) => insertRemoveOps.insertInput(letter, state));
  }

  #moveLine(random: Random): void {
    const { lines } = this.model as EditorModel;
    const from = random.below(lines.length);
    const to = random.below(lines.length);
    const moved = lines.toSpliced(from, 1).toSpliced(to, 0, ...lines.slice(from, from + 1));
    this.model = { ...(this.model as EditorModel), lines: moved };
    this.selected = { lineIndex: to, charIndex: 0 };
  }
}

const toLineStart = (route: CursorRoute): CursorRoute =>
  route.selected ? { ...route, selected: toLineStart(route.selected) } : { ...route, charIndex: 0 };

/** Carets that stand in no word. */
function findGaps(editor: EditorModel): CursorRoute[] {
  return editor.lines.flatMap((line, lineIndex) => {
    const gaps: CursorRoute[] = [];
    let charIndex = 0;
    let isInWord = false;
    for (const block of line.blocks) {
      if (block.type === "composite") {
        if (!isInWord) gaps.push({ lineIndex, charIndex });
        for (const [key, inner] of Object.entries(block.elements)) {
          const routes = inner ? findGaps(inner) : [];
          gaps.push(...routes.map((selected) => ({ lineIndex, charIndex, key, selected })));
        }
        charIndex += 1;
        continue;
      }
      for (const letter of block.text) {
        if (!isInWord) gaps.push({ lineIndex, charIndex });
        isInWord = isFollowed(letter);
        charIndex += 1;
      }
    }
    return isInWord ? gaps : [...gaps, { lineIndex, charIndex }];
  });
}

test.each(Array.from({ length: walks }, (_, index) => first + index))(
  "walk %i: no word is lost, torn or there twice",
  async (seed) => {
    const random = createRandom(seed * 7907);
    const formula = composite("\\inline-math", { mathValue: "" });
    const document = editorOf(
      "one two three",
      lineOf("with ", formula, " inside"),
      table("a", "b"),
      "last",
    );
    const service = new CollaborationService(document);
    vi.stubGlobal("WebSocket", createLinkedWebSocket(service));
    written = 0;
    const writers = Array.from({ length: 2 + (seed % 3) }, () => new Writer());
    await pass(2000);
    service.delay = random.pick([60, 60, 400, 1500]);
    for (let step = 0; step < 150; step += 1) {
      random.pick(writers.filter(({ hasLeft }) => !hasLeft)).act(random);
      await pass(random.below(300));
      if (random.next() < 0.02) service.breakConnections();
      if (step === 75 && seed % 4 === 0) {
        // Somebody loads the page again; the others write on without a connection for a while.
        const [leaving] = writers as [Writer];
        leaving.finish();
        await pass(5000);
        leaving.leave();
        leaving.hasLeft = true;
        writers.push(new Writer());
        await pass(2000);
        service.isDown = true;
        service.breakConnections();
      }
      if (step === 100) service.isDown = false;
    }
    const present = writers.filter(({ hasLeft }) => !hasLeft);
    for (const writer of present) writer.finish();
    await pass(30_000);
    const texts = present.map(({ model }) => show(model).replaceAll("·", ""));
    for (const writer of present) writer.leave();
    expect(new Set(texts).size, texts.join("\n---\n")).toBe(1);
    const [text = ""] = texts;
    const faults = writers.flatMap(({ hasUndone, words }) =>
      words.flatMap((word) => {
        const count = text.split(word).length - 1;
        return count === 1 || (hasUndone && count === 0) ? [] : `${word}: ${count}`;
      }),
    );
    expect(faults, `delay ${service.delay}\n${text}`).toEqual([]);
  },
);
