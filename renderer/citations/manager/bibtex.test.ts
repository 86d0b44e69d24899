// What BibTeX and BibLaTeX say comes in as it is printed, and goes out without loss.
import { expect, test } from "vitest";
import { docCompositeDefinitions } from "../../doc-composites/docCompositeDefinitions.ts";
import { mathCompositeDefinitions } from "../../math-composites/mathCompositeDefinitions.ts";
import type { CslObject } from "../../model/records/citationRecords.ts";
import { symbolRegistry } from "../../symbols/symbolRegistry.ts";
import { readBibtex, readBibtxt } from "./bibtexReader.ts";
import { bibtexWriter } from "./bibtexWriter.ts";
import { itemTitles } from "./itemTitles.ts";

// Runs while the module loads, and so before any test body. The tables below hold plain data, and
// nothing is parsed until the tests run.
symbolRegistry.initAll([...mathCompositeDefinitions, ...docCompositeDefinitions]);

/**
 * Looks at the first entry alone. If none was read, the empty object lets an expectation fail on a
 * missing field instead of throwing here.
 */
const read = (text: string): CslObject => readBibtex(text).entries[0]?.obj ?? {};
const readFields = (fields: string) => read(`@article{k, ${fields}}`);

test.each([
  [String.raw`$L^\infty$ bounds on $\mathbb{R}^n$`, "L<sup>∞</sup> bounds on ℝⁿ"],
  [String.raw`$\mathrm{SL}_2(\mathbb{Z})$ and $H_2O$`, "SL₂(ℤ) and H₂O"],
  [String.raw`{\noopsort{1973}}A {\&}amp; B on $\widehat{\mathfrak{sl}}_2$`, "A & B on ŝl̂₂"],
  [String.raw`The \(p\)-adic \(f(x)\)`, "The p-adic f(x)"],
  [String.raw`Sorting in $O(n\log n)$ with {\LaTeX}`, "Sorting in O(n log n) with LaTeX"],
  [String.raw`$\mathcal{N}=4$ at $\sqrt{s}=13$ TeV`, "N=4 at √s=13 TeV"],
  ["Bounds in $L_p$ and $H_s$", "Bounds in Lₚ and Hₛ"],
  ["`quote', \\underline{dressed}", "‘quote’, dressed"],
  [
    String.raw`Maps $f: X \to Y$, \ldots\ a\kern.06em nd $\frac{a+b}{2}$`,
    "Maps f: X → Y, … and (a+b)/2",
  ],
  [
    String.raw`Costs \$5 \& 50\%: \emph{by} {ETH} Z{\"u}rich`,
    "Costs $5 & 50%: <i>by</i> ETH Zürich",
  ],
])("the title %s is %s", (tex, title) => {
  // The title is put in braces, so those within a case have to balance, or they would end the
  // field early.
  expect(readFields(`title={${tex}}`).title).toBe(title);
});

// The family name is the last word unless a comma puts it first, and a lower-case "van" becomes a
// particle of its own. Accents are tried inside a word and at its start, where a command in braces
// must not be taken for a separate part.
test.each([
  [String.raw`{\'E}tienne Ghys`, { given: "Étienne", family: "Ghys" }],
  [String.raw`{\O}ystein {\O}re`, { given: "Øystein", family: "Øre" }],
  [String.raw`Paul Erd{\H o}s`, { given: "Paul", family: "Erdős" }],
  [
    "Ludwig van Beethoven",
    { given: "Ludwig", "non-dropping-particle": "van", family: "Beethoven" },
  ],
  [String.raw`V. I. Arnol{\cprime}d`, { given: "V. I.", family: "Arnol'd" }],
  ["Толстой, Лев", { given: "Лев", family: "Толстой" }],
])("the author %s is known by the family's name", (tex, name) => {
  // Compares the whole list, so a second author or an extra name part fails as well.
  expect(readFields(`author={${tex}}`).author).toEqual([name]);
});

test("BibLaTeX keeps its dates and journals, a preprint its number", () => {
  // The names BibLaTeX has for fields that BibTeX calls differently or lacks. The date has to come
  // as numbers, 2019-05-01 as [2019, 5, 1], and the subtitle joins the title after a colon.
  const fields = `date={2019-05-01}, journaltitle={J}, title={T}, subtitle={S}, location={P}`;
  expect(readFields(fields)).toMatchObject({
    issued: { "date-parts": [[2019, 5, 1]] },
    "container-title": "J",
    title: "T: S",
    "publisher-place": "P",
  });
  expect(readFields("eprint={2101.00001}, archivePrefix={arXiv}").URL).toBe(
    "https://arxiv.org/abs/2101.00001",
  );
  // The entry has no `type` field, so the genre has to come from the kind of entry.
  expect(read("@phdthesis{k, title={T}}").genre).toBe("PhD thesis");
});

test.each([
  ["misc", "howpublished={Talk}, publisher={P}, number={7}"],
  ["inproceedings", "organization={IEEE}, publisher={Sand}, eventtitle={E}"],
  ["patent", "holder={Wheel Corp}, number={US 1}"],
  ["article", "month={Spring}, year=2001, pubstate={inpress}, titleaddon={Letter}"],
  ["audio", "year=1977"],
  ["mastersthesis", "type={Diploma thesis}, school={MIT}"],
])("no field of @%s{k, %s} is lost", (type, fields) => {
  const item = read(`@${type}{k, title={T}, subtitle={S}, ${fields}}`);
  const written = bibtexWriter.toBibTex([item]);
  // Equality alone isn't enough: a field that the reader drops is missing from both objects, and
  // they would still be equal. The search for the values below catches that.
  expect(read(written)).toEqual(item);
  // Splits the fields of the case at ", ", so no value in the table may contain a comma with a
  // blank. Just the value is looked for, not the name of the field it is written under.
  const missing = fields.split(", ").filter((field) => !written.includes(toValue(field)));
  // Both results are in one expectation so that a failure shows them together. The kind of entry
  // has to survive too, for instance a master's thesis as such.
  expect([written.startsWith(`@${type}{`), missing]).toEqual([true, []]);
});

/**
 * Turns `number={7}` into `7` and `year=1977` into `1977`. It may stand below the test because the
 * callbacks run after the module has loaded.
 */
const toValue = (field: string): string => field.replace(/^\w+=\{?|\}$/g, "");

// BibTeX joins strings and month names with "#", and "~" is a blank, so `may # "~5"` is "May 5".
// The day may come before or after the month. Two months make a range, with the year repeated at
// both ends: June to July gives [2001, 6] and [2001, 7].
test.each([
  ["{Sept.}", [[2001, 9]]],
  ['may # "~5"', [[2001, 5, 5]]],
  ['"10~" # jan', [[2001, 1, 10]]],
  [
    'jul # "/" # aug',
    [
      [2001, 7],
      [2001, 8],
    ],
  ],
  [
    "{June--July}",
    [
      [2001, 6],
      [2001, 7],
    ],
  ],
])("the month %s is read", (month, parts) => {
  expect(readFields(`year=2001, month=${month}`).issued).toEqual({ "date-parts": parts });
});

test("addresses that were written for BibTeX lead to the work, and journals have their names", () => {
  // The escapes are for TeX and have to go, but the percent code of the address has to stay:
  // `{\%}2F` becomes `%2F` and not a slash.
  const fields = String.raw`doi={10.1/a\_b}, url={https://example.org/\~{}me?a={\%}2F{\&}b}`;
  // The command `\aap` is a journal abbreviation, which is to come out as the name that is
  // printed.
  expect(readFields(`${fields}, journal={\\aap}`)).toMatchObject({
    "container-title": "A&A",
    DOI: "10.1/a_b",
    URL: "https://example.org/~me?a=%2F&b",
  });
});

test("an entry in parentheses may have others in its texts", () => {
  // The entry ends at its own closing parenthesis. Neither the pair in `f(x)` nor the single one
  // in braces may be counted towards it, or the year would be cut off.
  expect(read('@book(k, title = "On f(x) and {(}", year = 2001)').title).toBe("On f(x) and (");
});

test("a chapter is read although its book names no author", () => {
  // The chapter stands before the book it refers to, so the reference can't be resolved until the
  // later entry is known.
  const { entries, unread } = readBibtex(
    "@inbook{a, title={A}, crossref={b}} @book{b, title={B}, booktitle={B}, year=2001}",
  );
  expect(unread).toEqual([]);
  expect(entries.map(({ obj }) => obj)).toMatchObject([
    { title: "A", "container-title": "B" },
    { title: "B" },
  ]);
  // `toMatchObject` ignores additional properties, so what must be absent is tested on its own.
  // The book has a `booktitle` for its chapters to inherit, which must not make it part of another
  // book.
  expect(entries[1]?.obj).not.toHaveProperty("author");
  expect(entries[1]?.obj).not.toHaveProperty("container-title");
});

/**
 * Each item has something that is easily lost on the way: signs with a meaning in TeX, text that
 * looks like markup or a formula, a no-break space, a comma within a family name, dates given as
 * words or as a range, and custom fields.
 */
const items: readonly CslObject[] = [
  {
    id: "толстой",
    type: "book",
    title: "Война и мир, 50% {1} & <i>x_2</i>",
    author: [{ family: "Толстой", given: "Лев" }, { family: "others" }],
    translator: [{ family: "Özgür", given: "Ünal" }],
    issued: { "date-parts": [[1869]] },
    publisher: "Русский вестник",
  },
  {
    id: "li",
    type: "article-journal",
    title: String.raw`数学 and x² in ℝ, α-stable, <i> and $\binom{n}{k}$`,
    author: [{ family: "李", given: "明" }],
    "container-title": "数学学报",
    issued: { "date-parts": [[2001, 5, 3]] },
    volume: "3",
    issue: "4",
    page: "1-5",
    DOI: "10.1/a_b",
    PMCID: "PMC12",
    abstract: "مرحبا",
    language: "zh",
    custom: {
      mrnumber: String.raw`MR1 (2000a:1) {\bf x}`,
      eprint: "2101.1",
      archiveprefix: "arXiv",
    },
    URL: "https://example.org",
  },
  {
    id: "web",
    type: "webpage",
    title: "Σελίδα",
    author: [{ family: "Αριστοτέλης" }],
    issued: { literal: "in press" },
    URL: "https://example.org/a_b~c",
    accessed: { "date-parts": [[2020, 1, 2]] },
  },
  {
    id: "firm",
    type: "book",
    title: "Vol.\u00a02",
    author: [{ family: "van der Fell, Printer", given: "C." }],
    issued: { "date-parts": [[1984], [1986]] },
    publisher: "Sand and Sons",
    URL: "https://example.org",
    accessed: { literal: "one day in May" },
  },
];

// The writers are passed on without their object, so they must work without `this`. The BibTeX
// reader gives entries, from which the items are taken first, while the Bib.TXT reader gives the
// items directly.
test.each([
  [
    "BibTeX",
    (text: string) => readBibtex(text).entries.map(({ obj }) => obj),
    bibtexWriter.toBibTex,
  ],
  ["Bib.TXT", readBibtxt, bibtexWriter.toBibTxt],
])("items in any script go out as %s and come back", (_format, readText, write) => {
  // The source items have no `citation-key`, so it is dropped before comparing. The `id` stays in,
  // which also tests keys that aren't in Latin letters.
  const back = readText(write(items)).map(({ "citation-key": _, ...obj }) => obj);
  expect(back).toEqual(items);
});

test("written BibTeX names letters by their commands, since it shortens names by bytes", () => {
  expect(bibtexWriter.toBibTex(items)).toContain(String.raw`{\"{O}}zg{\"{u}}r, {\"{U}}nal`);
});

test("BibTeX prints what is written", () => {
  const item = { id: "k", type: "thesis", title: "Über α", genre: "Dissertation", edition: "2" };
  const written = bibtexWriter.toBibTex([item]);
  expect(written).toContain("@phdthesis{k,");
  expect(written).toContain(String.raw`title = {{\"{U}}ber \ensuremath{\alpha}}`);
  expect(written).toContain("type = {Dissertation}");
  expect(written).toContain("edition = {2nd}");
  expect(read(written)).toMatchObject({ title: "Über α", genre: "Dissertation", edition: "2" });
});

test("lists show what a work is known by, then its fields without commands", () => {
  // The default satisfies the type check for an empty list. The item taken has an author "others"
  // at the end, which the line has to show as "et al.".
  const [russian = {}] = items;
  expect(itemTitles.toLine(russian)).toContain("Толстой, Лев et al. (1869): Война и мир");
  expect(bibtexWriter.toPlainText(russian)).toContain("translator: Özgür, Ünal");
});
