/*
 * Holds the fixed tables for entering bibliography items: the kinds of input, the data formats of
 * each, and an example text per format. A kind leads to its formats, and the key of a format leads
 * to the example through `getExampleText`. Nothing here reads or checks an input.
 */
import type { BibInputType } from "../../model/records/citationRecords.ts";

/**
 * Has values both in braces and as bare numbers, as BibTeX allows either for a number.
 */
const bibtex = `@book{book,
  author    = {Jane Example},
  title     = {The title of the work},
  publisher = {The name of the publisher},
  year      = 1993,
  volume    = 4,
  series    = 10,
  address   = {The address},
  edition   = 3,
  month     = 7,
  note      = {An optional note},
  isbn      = {3257227892}
}`;

const bibtxt = `[book]
  author: Jane Example
  title: The title of the work
  publisher: The name of the publisher
  year: 1993
  address: The address`;

/**
 * Built from an object so that it is valid JSON, and indented by two blanks to be readable over
 * several lines.
 */
const bibjson = JSON.stringify(
  {
    title: "The title of the work",
    author: [{ name: "Jane Example" }],
    type: "article",
    year: "2011",
    journal: { name: "The name of the journal" },
    link: [{ url: "https://example.org/work" }],
    identifier: [{ type: "doi", id: "10.1000/182" }],
  },
  null,
  2,
);

/** By data format. */
const examples: Readonly<Record<string, string>> = {
  "@bibtex/text": bibtex,
  "@bibtxt/text": bibtxt,
  "@wikidata/list+text": "Q21972834",
  "@doi/list+text": "10.1000/182",
  "@bibjson/record+object": bibjson,
  "@isbn/isbn-10": "3-16-148410-X",
  "@isbn/isbn-13": "978-3-16-148410-0",
  "@pubmed/id": "17170002",
  "@pubmed/pmcid": "PMC1702560",
};

interface BibInputFormat {
  readonly key: string;
  readonly value: string;
}

/**
 * The tuple type demands at least one format, so `formats[0]` can be used as the default without a
 * check.
 */
export interface BibInputKind {
  readonly key: BibInputType;
  readonly value: string;
  readonly formats: readonly [BibInputFormat, ...BibInputFormat[]];
}

/** How items can be entered. The keys of the formats are stored in documents. */
export const bibInputKinds: readonly BibInputKind[] = [
  {
    key: "bibtex",
    value: "BibTex",
    formats: [
      { key: "@bibtex/text", value: "BibTeX Text" },
      { key: "@bibtxt/text", value: "Bib.TXT Text" },
    ],
  },
  { key: "wiki", value: "Wiki Data", formats: [{ key: "@wikidata/list+text", value: "Wiki Ids" }] },
  { key: "doi", value: "DOI", formats: [{ key: "@doi/list+text", value: "DOI Ids" }] },
  {
    key: "bibjson",
    value: "Bib Json",
    formats: [{ key: "@bibjson/record+object", value: "BibJson" }],
  },
  { key: "csl-json", value: "CSL-JSON", formats: [{ key: "@csl/object", value: "CSL-JSON" }] },
  {
    key: "isbn",
    value: "ISBN",
    formats: [
      { key: "@isbn/isbn-10", value: "ISNB-10" },
      { key: "@isbn/isbn-13", value: "ISNB-13" },
    ],
  },
  {
    key: "pubmed",
    value: "PubMed",
    formats: [
      { key: "@pubmed/id", value: "ID" },
      { key: "@pubmed/pmcid", value: "PMC ID" },
    ],
  },
  {
    key: "tolvane-json",
    value: "Tolvane JSON",
    formats: [{ key: "tolvane-json", value: "Tolvane JSON" }],
  },
];

export const bibExampleTexts = {
  getExampleText: (dataFormat: string): string => examples[dataFormat] ?? "",
};
