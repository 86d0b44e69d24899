/*
 * Runs real grammars and converted custom languages through the tokenizer and `codeTokensToLines`,
 * and looks at the blocks that come out. The first test checks that no text is lost and no visible
 * character is cut in two. The second checks which pieces of text each rule of a custom language
 * colours.
 */
import { beforeAll, expect, test } from "vitest";
import type { CodeGrammar, CustomLanguage } from "../../model/records/codeLanguageRecords.ts";
import { modelFactory } from "../../model/records/modelFactory.ts";
import { codeHighlighterLoader } from "./codeHighlighterLoader.ts";
import { codeTokensToLines } from "./codeTokensToLines.ts";
import { customLanguageGrammar } from "./customLanguageGrammar.ts";

// The first load prepares the files of all languages.
beforeAll(() => codeHighlighterLoader.load(), 30_000);

const linesOf = (code: string) =>
  code.split("\n").map((text) => modelFactory.createPureTextLine(text));

/**
 * The lines are made from the same code that is tokenized, since `toLines` needs both to agree.
 */
async function highlight(code: string, grammar: CodeGrammar) {
  const { tokenize } = await codeHighlighterLoader.load();
  return codeTokensToLines.toLines(tokenize(code, grammar), linesOf(code));
}

test.each([
  ["markup", "<b class='a'>x</b>\n<!-- 1\n2 -->", 9],
  ["python", 'def f():\n  """a\n\n  b"""\n', 5],
  ["latex", "\\😀 \\frac{é}{2} % ½", 3],
  ["javascript", "a =\u0301 `b\n` + '👨‍👩‍👧'", 4],
])("lines of %s have the characters of the stored ones", async (language, code, leastBlocks) => {
  const { allLanguages } = await codeHighlighterLoader.load();
  const lines = await highlight(code, allLanguages[language] as CodeGrammar);
  expect(lines.map(({ blocks }) => blocks.map(({ text }) => text).join(""))).toEqual(
    code.split("\n"),
  );
  // Counts characters as a reader sees them. An equals sign with a combining accent is one, but
  // cut into two blocks it would count as two, and the sum would exceed that of the whole line.
  const segmenter = new Intl.Segmenter();
  const count = (text: string) => [...segmenter.segment(text)].length;
  for (const [index, { blocks }] of lines.entries()) {
    const total = blocks.reduce((sum, { text }) => sum + count(text), 0);
    expect(total).toBe(count(code.split("\n")[index] as string));
  }
  // Lines left whole would pass the checks above. The markup sample has three lines, so nine
  // blocks show that it was really split.
  expect(lines.flatMap(({ blocks }) => blocks).length).toBeGreaterThanOrEqual(leastBlocks);
});

test.each<[fields: Partial<CustomLanguage>, code: string, tokens: Record<string, string[]>]>([
  [{ mullineComments: "/* */ (*" }, "a /* b\nc */ d (* e", { comment: ["/* b", "c */"] }],
  [{ singlelineComments: "//" }, "http://a \\// // b // c", { comment: ["// b // c"] }],
  [{ string: "\" '" }, `"a'\\"b" 'c\n' "d"`, { string: [`"a'\\"b"`, `"d"`] }],
  [{ keywords: { source: "If", caseInsensitive: true } }, "IF iff if", { keyword: ["IF", "if"] }],
  [{ keywords: { source: "If" } }, "IF If", { keyword: ["If"] }],
  [{ numbers: { separator: "comma" } }, "1 12 1,5", { number: ["12", "1,5"] }],
  [{ numbers: { separator: "dot" } }, "1.354 2|3", { number: ["1.354", "2", "3"] }],
  [{ numbers: { separator: "both" } }, "1,345.42", { number: ["1,345.42"] }],
  // Tried with every cut between its digits, it would stop the window.
  [{ numbers: { separator: "both" } }, `${"1".repeat(40_000)}a 2`, { number: ["2"] }],
  [{ numbers: { prefix: "0x", suffix: "em px" } }, "0x12 5px 6pt", { number: ["0x12", "5px"] }],
  [{ numbers: { disabled: true } }, "12", {}],
  [
    { operators: "< <= =", punctuations: ". (" },
    "a<=b.(",
    { operator: ["<="], punctuation: [".", "("] },
  ],
])("a language of %o colours %s", async (fields, code, expected) => {
  const lines = await highlight(code, customLanguageGrammar.convert({ id: "n1", ...fields }));
  const found: Record<string, string[]> = {};
  for (const { text, tokenClasses } of lines.flatMap(({ blocks }) => blocks)) {
    // Only the first class is looked at, and blocks without one are plain text.
    const [token] = tokenClasses;
    if (token) found[token] = [...(found[token] ?? []), text];
  }
  // Compares the whole record, so a piece coloured by mistake fails as much as a missing one. That
  // is how the row with disabled numbers expects nothing at all.
  expect(found).toEqual(expected);
});
