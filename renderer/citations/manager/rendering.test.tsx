// From items to the trees that documents keep.
import { expect, test, vi } from "vitest";
import type {
  BibDb,
  BibItem,
  BibliographyBlock,
  CiteBlock,
  CslNode,
} from "../../model/records/citationRecords.ts";
import { cslNodeTextRenderer } from "../../model/records/cslNodeTextRenderer.ts";
import { modelFactory } from "../../model/records/modelFactory.ts";
import type { CompositeBlock, EditorModel } from "../../model/records/types.ts";
import { bibDocumentHelper } from "../bibDocumentHelper.ts";
import { BibRenderer } from "./BibRenderer.ts";
import { bibAllUpdater } from "./bibAllUpdater.ts";
import { citationEngine } from "./citationEngine.ts";
import { cslHtmlNodeParser } from "./cslHtmlNodeParser.ts";
import { cslLoader } from "./cslLoader.ts";

const book = (key: string, family: string, year = 2001): BibItem => ({
  id: `csl-${key}`,
  cslObj: {
    id: key,
    type: "book",
    title: `Title ${key}`,
    author: [{ family, given: "Ada" }],
    issued: { "date-parts": [[year]] },
  },
});

const database = (items: readonly BibItem[], key = "apa"): BibDb => ({
  ...bibDocumentHelper.fillDefaultDb({ name: "main", items }),
  cslStyle: { key, display: key },
});

const textOf = (nodes: readonly CslNode[]) => cslNodeTextRenderer.render(nodes);

/** Numbers its entries in the order of their authors. */
const sortedNumeric = `<style xmlns="http://purl.org/net/xbiblio/csl" version="1.0" class="in-text">
  <info><title>t</title><id>t</id><updated>2020-01-01T00:00:00Z</updated>
    <category citation-format="numeric"/></info>
  <citation><layout delimiter=","><text variable="citation-number"/></layout></citation>
  <bibliography><sort><key variable="author"/></sort>
    <layout><text variable="citation-number" suffix=". "/><text variable="title"/></layout>
  </bibliography></style>`;

test("citations say what the list says: its numbers, and its letters behind the year", () => {
  cslLoader.addStyleToCache({ key: "sorted", display: "Sorted" }, sortedNumeric);
  const items = [book("a", "Moore"), book("b", "Young"), book("c", "Adams")];
  const numeric = new BibRenderer(database(items, "sorted"));
  expect(textOf(numeric.toBibliography(undefined))).toBe("1. Title c\n2. Title a\n3. Title b");
  expect(textOf(numeric.toCite(["csl-a"]))).toBe("2");
  expect(textOf(numeric.toCite(["csl-c", "csl-b"]))).toBe("3,1");
  expect(numeric.toCite(["csl-a"])[0]?.meta?.citationFormat).toBe("numeric");

  const sameYear = new BibRenderer(database([book("a", "Moore"), book("b", "Moore")]));
  expect(textOf(sameYear.toCite(["csl-b"]))).toBe("(Moore, 2001b)");
  expect(textOf(sameYear.toBibliography(undefined))).toContain("(2001b). Title b");
});

test.each([
  ["apa", "(Moore et al., 2001)", "Moore, A. et al. (2001). Title a."],
  ["vancouver", "(1)", "1. Moore A, et al. Title a. 2001."],
  ["harvard1", "(Moore et al., 2001)", "Moore, A. et al. (2001) Title a."],
])("in %s, authors that a work doesn't name are others", (style, citation, entry) => {
  const item = book("a", "Moore");
  for (const others of [{ family: "others" }, { "non-dropping-particle": "et", family: "al." }]) {
    const author = [...(item.cslObj.author as object[]), others];
    const renderer = new BibRenderer(
      database([{ ...item, cslObj: { ...item.cslObj, author } }], style),
    );
    expect(textOf(renderer.toCite(["csl-a"]))).toBe(citation);
    expect(textOf(renderer.toBibliography(undefined))).toBe(entry);
  }
});

test.each([
  ["გელაშვილი", "ნინო", "(გელაშვილი, 2001)", "გელაშვილი, ნინო. (2001). Title a."],
  ["शर्मा", "सीता", "(शर्मा, 2001)", "शर्मा, सीता. (2001). Title a."],
  ["山田", "太郎", "(山田, 2001)", "山田太郎. (2001). Title a."],
])("the names %s and %s stand as their script wants it", (family, given, citation, entry) => {
  const item = book("a", family);
  const author = [{ family, given }];
  const renderer = new BibRenderer(database([{ ...item, cslObj: { ...item.cslObj, author } }]));
  expect(textOf(renderer.toCite(["csl-a"]))).toBe(citation);
  expect(textOf(renderer.toBibliography(undefined))).toBe(entry);
});

test.each([
  [{ URL: "https://example.org/don't" }, "https://example.org/don%27t"],
  [{ DOI: "10.1/a'b" }, "https://doi.org/10.1/a%27b"],
])("an apostrophe leaves the address %o the same", (fields, address) => {
  const item = book("a", "O'Neil");
  const renderer = new BibRenderer(database([{ ...item, cslObj: { ...item.cslObj, ...fields } }]));
  expect(textOf(renderer.toBibliography(undefined))).toBe(`O’Neil, A. (2001). Title a. ${address}`);
});

test("only what may be shown survives of the processor's HTML", () => {
  const html = `<span style="font-variant:small-caps">A</span> <b onclick="x()">B</b>
    <script>alert(1)</script><i class="csl-entry other">see www.example.org</i>`;
  const [entry] = cslHtmlNodeParser.toBibliography([[html], ["k"]], [], { detectUrl: true });
  expect(textOf(entry ? [entry] : [])).toBe("A Balert(1)see www.example.org");
  const stored = JSON.stringify(entry);
  expect(stored).toContain('{"text":"www.example.org","href":"http://www.example.org"}');
  for (const lost of ["small-caps", "onclick", "script", "csl-entry"]) {
    expect(stored).not.toContain(lost);
  }
});

test.each([
  ["<style/>", /./],
  ["no style", /./],
  ['<!DOCTYPE s [<!ENTITY a "b">]><style>&a;</style>', /document type/],
  ["<html/>", /no CSL style/],
  [" ".repeat(2_000_000), /too large/],
])("%.30s is refused as a style", (xml, reason) => {
  expect(() => citationEngine.validateXml(xml)).toThrow(reason);
});

test("a style that was entered is accepted", () => {
  expect(() => citationEngine.validateXml(sortedNumeric)).not.toThrow();
});

test("a journal without a style of its own gets the one of its publisher", async () => {
  const dependent = `<style xmlns="http://purl.org/net/xbiblio/csl"><info>
    <link href="http://www.zotero.org/styles/publisher" rel="independent-parent"/></info></style>`;
  const fetched = vi
    .spyOn(globalThis, "fetch")
    .mockImplementation(
      async (url) =>
        new Response(String(url).endsWith("/publisher.csl") ? sortedNumeric : dependent),
    );
  const style = { key: "journal", display: "Journal" };
  expect(await cslLoader.fetchCsl(style)).toBe(sortedNumeric);
  expect(await cslLoader.fetchCsl(style)).toBe(sortedNumeric);
  expect(fetched).toHaveBeenCalledTimes(2);
  expect(cslLoader.getCacheBibData()).toContainEqual(style);
  fetched.mockRestore();
});

test("a changed database renews its list and its citations, wherever they stand", () => {
  const cite = (bibDbName: string, bibIds: readonly string[]): CiteBlock => ({
    ...modelFactory.createComposite("\\cite"),
    cslInfo: { bibDbName, bibIds, nodes: [] },
  });
  const footnote = (block: CompositeBlock): CompositeBlock => ({
    ...modelFactory.createComposite("\\footnote"),
    fnLines: [modelFactory.createLineFromBlock(block)],
  });
  const list: BibliographyBlock = modelFactory.createComposite("\\bibliography");
  const old = cite("old", ["csl-a", "csl-gone"]);
  const other = cite("new", ["csl-a"]);
  const inNote = cite("old", ["csl-gone"]);
  const lines = [old, other, footnote(inNote), list].map(modelFactory.createLineFromBlock);
  const model: EditorModel = { id: "root", lines };

  const bibDb = { ...database([book("a", "Moore")]), name: "new" };
  const updated = bibAllUpdater.updateAll(model, { ...list, bibDb }, "old");
  const blocks = updated.lines.map((line) => line.blocks[0] as CompositeBlock & BibliographyBlock);
  const [citation, untouched, note, bibliography] = blocks;
  expect(citation?.cslInfo).toMatchObject({ bibDbName: "new", bibIds: ["csl-a", "csl-gone"] });
  expect(textOf(citation?.cslInfo?.nodes ?? [])).toBe("(Moore, 2001)");
  expect(untouched).toBe(other);
  expect(updated.lines[1]).toBe(lines[1]);
  expect(note?.fnLines?.[0]?.blocks[0]).toMatchObject({ cslInfo: { bibDbName: "new", nodes: [] } });
  expect(bibliography?.bibDb).toBe(bibDb);
  expect(textOf(bibliography?.cslInfo?.nodes ?? [])).toBe("Moore, A. (2001). Title a.");
});

test("a changed list leaves the citations alone that aren't its own", () => {
  const cite = (id: string, text: string, citationFormat?: "numeric"): CiteBlock => ({
    ...modelFactory.createComposite("\\cite"),
    cslInfo: {
      bibDbName: "main",
      bibIds: [id],
      nodes: [{ node: { type: "text", text }, meta: { type: "cite", citationFormat } }],
    },
  });
  const list = (author: string): BibliographyBlock => ({
    ...modelFactory.createComposite("\\bibliography"),
    bibDb: { ...database([book("a", author)]), name: "main" },
  });
  const cites = [
    cite("csl-a", "old"),
    cite("csl-b", "(Lang, 2002)"),
    cite("csl-b", "1", "numeric"),
  ];
  const update = (changed: BibliographyBlock, ...others: readonly BibliographyBlock[]) => {
    const lines = [...cites, ...others, changed].map(modelFactory.createLineFromBlock);
    const updated = bibAllUpdater.updateAll({ id: "root", lines }, changed, "main");
    return updated.lines
      .slice(0, 3)
      .map(({ blocks }) => textOf((blocks[0] as CiteBlock).cslInfo?.nodes ?? []));
  };
  // A number of a work that it never had would name another one
  expect(update(list("Moore"))).toEqual(["(Moore, 2001)", "(Lang, 2002)", ""]);
  // Older documents may have two lists of one name
  expect(update(list("Second"), list("First"))).toEqual(["old", "(Lang, 2002)", "1"]);
});

test("citations that an import kept as LaTeX are joined to sources that come later", () => {
  const keep = (text: string) => ({ type: "unknown-command", id: text, text }) as const;
  const inFormula = {
    ...modelFactory.createComposite("\\math-container"),
    elements: { mathValue: modelFactory.createEditorWithSingleLineBlocks([keep("\\cite{a}")]) },
  };
  const list: BibliographyBlock = {
    ...modelFactory.createComposite("\\bibliography"),
    cslInfo: { nodes: [{ node: { type: "text", text: "refs.bib" } }] },
  };
  const withPage = { ...keep("\\parencite[see][p.~3]{a}"), style: { isBold: "yes" } } as const;
  const blocks = [keep("\\cite{b, a}"), keep("\\cite{a,lost}"), inFormula, list, withPage];
  const model = { id: "root", lines: blocks.map(modelFactory.createLineFromBlock) };
  const update = (items: readonly BibItem[]) =>
    bibAllUpdater
      .updateAll(model, { ...list, bibDb: database(items) }, undefined)
      .lines.map((line) => line.blocks[0] as BibliographyBlock);

  const [both, one, formula] = update([book("a", "Moore"), book("b", "Young")]);
  expect(textOf(both?.cslInfo?.nodes ?? [])).toBe("(Moore, 2001; Young, 2001)");
  expect([one, formula]).toEqual([blocks[1], inFormula]);
  expect(textOf(update([])[3]?.cslInfo?.nodes ?? [])).toBe("refs.bib");

  const paged = bibAllUpdater.updateAll(
    model,
    { ...list, bibDb: database([book("a", "Moore")]) },
    undefined,
  ).lines[4]?.blocks;
  expect(paged?.map(({ style, text }) => [text, style?.isBold])).toEqual([
    ["see\u00a0", "yes"],
    ["\\cite", "yes"],
    ["\u00a0(p.\u00a03)", "yes"],
  ]);
});

test("an edition that BibTeX names by a word is counted", () => {
  const item = book("a", "Moore");
  const items = [{ ...item, cslObj: { ...item.cslObj, edition: "Second" } }];
  const [entry] = new BibRenderer(database(items)).toBibliography(undefined);
  expect(textOf(entry ? [entry] : [])).toBe("Moore, A. (2001). Title a (2nd ed.).");
});

test("an entry that came as a text is printed as it was written, in every style", () => {
  cslLoader.addStyleToCache({ key: "sorted", display: "Sorted" }, sortedNumeric);
  const issued = { "date-parts": [[1964]] };
  const cslObj = {
    ...{ id: "a", type: "document", issued, "available-date": issued, "title-short": "Moore" },
    title: "A. Moore, <i>On a<b & c</i>, J. <b>16</b> (1964), 151–158.",
  };
  const text = "A. Moore, On a<b & c, J. 16 (1964), 151–158.";
  const render = (key: string) => new BibRenderer(database([{ id: "csl-a", cslObj }], key));
  expect(textOf(render("apa").toBibliography(undefined))).toBe(text);
  expect(textOf(render("apa").toCite(["csl-a"]))).toBe("(Moore, 1964)");
  expect(textOf(render("sorted").toBibliography(undefined))).toBe(`1. ${text}`);
});
