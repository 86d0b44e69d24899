/*
 * Checks the LaTeX that whole lines of text blocks turn into, from models built by hand to the
 * text of the converter. The definitions are registered before the tests run, so a block may be
 * looked up by name only inside a test.
 */
import { beforeAll, expect, test } from "vitest";
import { fullLatexConverter } from "../conversion/writing/FullLatexConverter.ts";
import { modelFactory } from "../model/records/modelFactory.ts";
import type { Block, LineModel } from "../model/records/types.ts";
import { symbolRegistry } from "../symbols/symbolRegistry.ts";
import { docCompositeDefinitions } from "./docCompositeDefinitions.ts";

beforeAll(() => symbolRegistry.initAll(docCompositeDefinitions));

const line = (...blocks: Block[]): LineModel => ({ ...modelFactory.createEmptyLine(), blocks });
const text = (content: string) => modelFactory.createTextBlock(content);
const write = (...lines: LineModel[]) => fullLatexConverter.toLatex(lines, {});

test.each(["\\exercise", "\\underline-section"])("%s stands in paragraphs of its own", (name) => {
  const block = symbolRegistry.getModelByName(name) as Block;
  // The middle of the pattern asks for an empty line between the two equal blocks as well, not
  // just around the pair.
  expect(write(line(text("before")), line(block), line(block), line(text("after")))).toMatch(
    /^before\n\n[\s\S]+[^\n]\n\n+[^\n][\s\S]+\n\nafter$/,
  );
});

test("a broken line keeps its words apart", () => {
  const lineBreak = modelFactory.createComposite("\\line-break");
  // The space after `\newline` ends the command's name; without it LaTeX would read `\newlinetwo`.
  expect(write(line(text("one"), lineBreak, text("two")))).toBe("one~\\newline two");
});
