/*
 * Supplies three made-up works on which a citation style can be previewed. Each call reads the
 * BibTeX text anew and gives the items fresh random ids, so ids from two calls must not be
 * compared.
 */
import type { BibItem } from "../../model/records/citationRecords.ts";
import { readBibtex } from "./bibtexReader.ts";

/**
 * The keys "book", "booklet" and "conference" have to stay distinct, as citations tell items apart
 * by key. Numbers such as 1993 need no braces in BibTeX.
 */
const cslSampleBibtex = `
@book{book,
  author    = {Mara Lindholt},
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
}
@booklet{booklet,
  title        = {The title of the booklet},
  author       = {Tomas Veldrin},
  howpublished = {How it was published},
  address      = {The address},
  month        = 7,
  year         = 1994,
  note         = {An optional note}
}
@conference{conference,
  author       = {Ilse Korvath},
  title        = {The title of the paper},
  booktitle    = {The title of the book},
  year         = 1995,
  editor       = {The editor},
  volume       = 4,
  series       = 5,
  pages        = 213,
  address      = {The address},
  month        = 7,
  organization = {The organization},
  publisher    = {The publisher},
  note         = {An optional note}
}`;

/** What a style is tried on before it is chosen. */
export const createSampleItems = (): readonly BibItem[] =>
  readBibtex(cslSampleBibtex).entries.map(({ obj }) => ({
    id: `rd${Math.random()}`,
    cslObj: obj,
  }));
