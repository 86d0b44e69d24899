/*
 * Tests the two kinds of counting: words, which arrive some time after a model is set, and rows,
 * which are read from the drawn page. The first test mounts two counters at once and gives them
 * models that share line ids, to show that neither disturbs the other's result.
 */
import { createRef } from "react";
import { afterEach, expect, test, vi } from "vitest";
import { line, mountLines, unmountEditor } from "../editor-tests/mountedEditor.tsx";
import { modelFactory } from "../model/records/modelFactory.ts";
import { renderForTest } from "../ui/dom/renderForTest.tsx";
import { DocLangElementCountingInfo } from "./DocLangElementCountingInfo.tsx";
import { domLineCounter } from "./domLineCounter.ts";

afterEach(() => unmountEditor());

test("two documents count beside each other while both are edited", async () => {
  const counters = [0, 1].map(() => createRef<DocLangElementCountingInfo>());
  renderForTest(
    counters.map((counter, index) => (
      <DocLangElementCountingInfo
        key={String(index)}
        ref={counter}
        lang="none"
        isReadonly={false}
        hidden={false}
        requestRootEditArea={() => null}
        requestOpenPageSettings={() => {}}
      />
    )),
  );
  // Waits until both counters show the expected numbers, because the counts are not there yet when
  // setDocumentModel returns.
  const expectWords = (...words: number[]) =>
    vi.waitFor(() =>
      expect(counters.map(({ current }) => current?.state.counts?.words)).toEqual(words),
    );
  // A copy of a document has its ids.
  const model = modelFactory.createEditorWith([line("one"), line("two words"), line("one")]);
  // Both get the same model: 1 + 2 + 1 words make 4.
  for (const { current } of counters) current?.setDocumentModel(model);
  await expectWords(4, 4);
  const [first, , last] = model.lines;
  const shorter = { ...model, lines: [first ?? line(), last ?? line()] };
  counters[0]?.current?.setDocumentModel(shorter);
  await expectWords(2, 4);
  counters[1]?.current?.setDocumentModel({ ...model, lines: [...model.lines, line("new")] });
  // Follows the other change without waiting, so both counts are under way together. This one
  // gives 3 + 1 + 1 and the other 4 + 1, so both end at 5.
  counters[0]?.current?.setDocumentModel({ ...shorter, lines: [line("a b c"), ...shorter.lines] });
  await expectWords(5, 5);
});

test("a line has as many rows as it is drawn in", async () => {
  const editor = await mountLines([line("word ".repeat(10)), line("word"), line()]);
  const area = editor.getEditorHtmlElement() as HTMLElement;
  // With one row each for the short and the empty line, three are left for the ten words.
  expect(domLineCounter.countLinesOnDom(area)).toBe(5);
});
