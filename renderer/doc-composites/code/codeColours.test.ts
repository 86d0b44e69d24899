/*
 * Checks that colouring only the lines around an edit gives what reading the whole text would. One
 * test makes many pseudo-random edits in several languages and compares the two after each. The
 * other counts how much is read after a letter, and checks that a second call on the same lines
 * mends what the first left as it was.
 */
import { beforeAll, expect, test, vi } from "vitest";
import type { CodeGrammar } from "../../model/records/codeLanguageRecords.ts";
import { modelFactory } from "../../model/records/modelFactory.ts";
import type { LineModel } from "../../model/records/types.ts";
import { type CodeColours, codeColours } from "./codeColours.ts";
import { codeHighlighterLoader } from "./codeHighlighterLoader.ts";

beforeAll(() => codeHighlighterLoader.load(), 30_000);

const linesOf = (code: string) =>
  code.split("\n").map((text) => modelFactory.createPureTextLine(text));

/** The text of a line after `change`. */
function edit(lines: readonly LineModel[], at: number, change: (text: string) => string) {
  // The first line keeps its id, as a typed line does, because `codeColours` takes the short way
  // only if the ids match. A line break in the new text adds lines with ids of their own.
  const line = lines[at] as LineModel;
  const [first = line, ...more] = linesOf(change(line.blocks[0]?.text ?? ""));
  return lines.toSpliced(at, 1, { ...first, id: line.id }, ...more);
}

async function createColouring(language: string) {
  const { allLanguages, tokenize } = await codeHighlighterLoader.load();
  // A spy around the real tokenizer, so that a test can see which texts were read.
  const read = vi.fn(tokenize);
  const grammar = allLanguages[language] as CodeGrammar;
  const colour = (lines: readonly LineModel[], before?: CodeColours) =>
    codeColours.colour(lines, grammar, read, before);
  return { colour, read };
}

test.each([
  ["javascript", "/** Doc\n * of it */\nlet a = `b\nd`;\nif (a / 2 > 1 / b) f('x', /r+/g);"],
  ["python", 'def f(a):\n  """Doc\n  of it"""\n  x = f"{a} b" # end\n  return 0x1f'],
  ["bash", "cat <<EOF\none $a two\nEOF\nif [ -f \"$a\" ]; then\n  echo 'x\ny' # end\nfi"],
  ["markup", "<!-- one\ntwo -->\n<p class='a'>x &amp; y</p>\n<script>let a = 1;\nlet b;</script>"],
  ["cpp", '/* one\ntwo */\nauto s = R"x(one\ntwo)x";\n#define A 1 \\\n  + 2\nint b; // end'],
  ["latex", "\\begin{verbatim}\none \\two\n\\end{verbatim}\n% end\n$a + b$ \\[ x\n = y \\]"],
])(
  "%s has the colours of the whole text after each edit",
  async (language, code) => {
    const { colour } = await createColouring(language);
    const typed = [
      "",
      "a",
      "E",
      "x",
      "7",
      " ",
      "é",
      "`",
      "'",
      '"',
      "/*",
      "*/",
      "<",
      "$",
      "}",
      "\n",
    ];
    // A fixed seed makes each run do the same edits, so a failure can be repeated. The products
    // stay below 2 to the 53rd and are therefore exact.
    let seed = 5;
    const random = (end: number) => {
      seed = (seed * 48_271) % 2_147_483_647;
      return seed % end;
    };
    // Fifteen copies give at least 75 lines. With 40 or fewer, `codeColours` reads everything at
    // once and the short way would go untested.
    const original = linesOf(Array.from({ length: 15 }, () => code).join("\n"));
    let lines = original;
    let colours = colour(lines);
    let partial = 0;
    for (let count = 0; count < 200; count++) {
      // Every twentieth edit starts from the original, so that the damage does not pile up. No
      // edit removes a line, so the index exists in the longer texts too.
      lines = edit(count % 20 === 0 ? original : lines, random(original.length), (text) => {
        const at = random(text.length + 1);
        const insert = typed[random(typed.length)] as string;
        // An empty `insert` deletes the character at `at` instead, or nothing at the end of the
        // line.
        return text.slice(0, at) + insert + text.slice(insert ? at : at + 1);
      });
      colours = colour(lines, colours);
      expect(colours.lines).toEqual(colour(lines).lines);
      if (colours.isPartial) partial++;
    }
    // Without this the test would also pass if every edit led to a full reading.
    expect(partial).toBeGreaterThan(10);
  },
  30_000,
);

test("a letter reads the lines around it, and a pause what it has changed far away", async () => {
  const { colour, read } = await createColouring("bash");
  const filling = "echo a\n".repeat(500);
  const lines = linesOf(`cat <<EO\n${filling}EOF\n${filling}`);
  const before = colour(lines);
  read.mockClear();
  const next = edit(lines, 800, (text) => `${text}b`);
  const after = colour(next, before);
  // Ten lines on either side and the line itself make 21 lines, about 147 characters.
  expect(Math.max(...read.mock.calls.map(([text]) => text.length))).toBeLessThan(200);
  expect(after.lines.filter((line, index) => line !== before.lines[index])).toHaveLength(1);

  const opened = edit(next, 0, (text) => `${text}F`);
  // The inner call stands for the key, the outer for the pause: it finds no changed line and so
  // reads them all.
  const late = colour(opened, colour(opened, after));
  expect(late).toMatchObject({ isPartial: false, lines: colour(opened).lines });
  expect(late.lines[100]?.blocks[0]?.tokenClasses).toContain("string");
  expect(late.lines[800]).toBe(after.lines[800]);
});
